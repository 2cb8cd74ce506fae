#pragma once
#include <vector>

#include "doc/document.h"
#include "doc/field_alignment.h"

// How the database fields of a label lie while records of different length fill them. The numbers are indices into
// document.elements(). Each gives false when the elements do not suit; then nothing has changed.

bool dbs_align(Document& document, const std::vector<int>& elements, FieldAlign align);

bool dbs_pair_fields(Document& document, const std::vector<int>& elements);  // two: the second follows the first
bool dbs_free_fields(Document& document, const std::vector<int>& elements);

// `sub_kind` of picture fields: 0 fills the frame, 1 keeps the picture's proportions in it
bool dbs_fit_pictures(Document& document, const std::vector<int>& elements, int fit);
