#pragma once
#include "doc/document.h"
#include "doc/named_files.h"
#include "kits/tables/tables.h"

bool dbs_has_fields(const Document& label);  // on the current label or its parts

// Puts the values of a record (from 1) into the database fields of the current label and its parts. The fields must be
// those of the design: fill a copy of it for each record. False when there is no such record.
//
// Texts keep the kind of a field, with the text of the design in `prefix`, so that they stay aligned as designed.
// Special fields become pictures and barcodes; a value that is no such barcode is shown as text.
bool dbs_fill_label_from_record(Document& label, const TableRows& table, int record);

// A field shows a value; the text of the design goes into `prefix`.
void dbs_show_text(ElementRecord& field, const std::string& value);

// Filling in asks for no picture that is gone: who looks at a record is asked before, and printing asks for those of
// all records at once.
void dbs_ask_for_pictures(Document label, const TableRows& table, int record, FileFinder& search);

// A new field that becomes a barcode gets the box of the largest one in its table. Fields without it are as large as
// older versions made them.
void dbs_give_barcode_box(const Document& label, ElementRecord& field);

// A single value as an ordinary text, picture or barcode that looks like the field. Asks for its picture.
ElementRecord dbs_fill_field(const Document& label, ElementRecord field, const std::string& value, FileFinder& search);

// Makes an ordinary label of a filled one: its texts and pictures stay as they are and need no table any more.
void dbs_make_ordinary(Document& label);
