#pragma once
#include <span>
#include <string>

// Columns that have the same name get a number, such as "Straße (1)" and "Straße (2)", and keep it when others are
// inserted before them.
void number_same_columns(std::span<std::string> names);
std::string without_column_number(const std::string& name);
