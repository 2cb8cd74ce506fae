#pragma once
#include <string>
#include <vector>

#include "formats/sheet_format.h"

constexpr int max_recent_formats = 22;

// The formats chosen last, the newest first: the code, own formats with their number behind it ("@@12").
std::vector<std::string> fmt_load_recent_formats();
void fmt_add_recent_format(const FormatCode& code, int own_number);
