#pragma once
#include <vector>

#include "doc/document.h"
#include "doc/field_alignment.h"

// How the database fields of a label lie while records of different length fill them. The numbers are indices into
// document.elements(). Each gives false when the elements do not suit; then nothing has changed.

bool dbs_align(Document& document, const std::vector<int>& elements, FieldAlign align);

bool dbs_pair_fields(Document& document, const std::vector<int>& elements);  // two: the second follows the first
bool dbs_free_fields(Document& document, const std::vector<int>& elements);

// Picture fields: whether a picture keeps its proportions in the frame or fills it
bool dbs_keep_proportions(Document& document, const std::vector<int>& elements, bool keep);
