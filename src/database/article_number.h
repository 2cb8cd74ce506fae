#pragma once
#include "barcode/symbology.h"
#include "kits/tables/tables.h"

// EAN numbers stand in tables with or without their check digit, and spreadsheets take them for amounts and drop a 0 in
// front. Which of it is true of a number follows from the others of its column. Gives what the barcode is made of, the
// text as it is where the symbology has no such digit, and nothing where the column cannot tell.
std::optional<std::string> dbs_article_number(Symbology symbology, const TableRows& table, int column,
                                              const std::string& text);
