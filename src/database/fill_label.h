#pragma once
#include "doc/document.h"
#include "kits/tables/tables.h"

bool dbs_has_fields(const Document& label);  // on the current label or its parts

// Puts the values of a record (from 1) into the database fields of what the document is editing. The fields must be
// those of the design: fill a copy of it for each record. False when there is no such record.
//
// Texts keep the kind of a field, with the text of the design in `prefix`, so that they stay aligned as designed.
// Special fields become pictures and barcodes; a value that is no such barcode is shown as text.
bool dbs_fill_label_from_record(Document& label, const TableRows& table, int record);

// A value of the record cannot be made into the barcode that its field asks for.
bool dbs_lacks_barcode(const Document& label, const std::vector<std::string>& values);

// Where a picture lies that a record names: at its place or beside the table. Empty when it is in neither.
std::string dbs_find_picture(const std::string& path, const std::string& table_path);

// Folders of pictures that the user did not know are asked for once more: call it before records are printed.
void dbs_ask_again_for_pictures();

// A single value as an ordinary text, picture or barcode that looks like the field.
ElementRecord dbs_fill_field(const Document& label, ElementRecord field, const std::string& value);

// Makes an ordinary label of a filled one: its texts and pictures stay as they are and need no table any more.
void dbs_make_ordinary(Document& label);
