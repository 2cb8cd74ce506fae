#pragma once
#include <string>

#include "doc/document.h"

// Values of tables may have several lines, texts on labels have one each.
std::string dbs_on_one_line(const std::string& value);

// A field that shows such a value gets a text for each line, one below the other. So does one whose text the label's
// edge would cut off, if there is room for the lines.
void dbs_break_text(Document& label, int field, const std::string& value);
