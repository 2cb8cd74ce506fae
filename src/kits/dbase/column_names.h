#pragma once
#include <span>
#include <string>

// Spreadsheets often have two lines or blanks at the end in them.
std::string column_on_one_line(const std::string& name);

// All on one line. Columns that have the same name get a number, such as "Straße (1)" and "Straße (2)", and keep it
// when others are inserted before them.
void tidy_column_names(std::span<std::string> names);
std::string without_column_number(const std::string& name);
