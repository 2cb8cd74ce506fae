#pragma once
#include <windows.h>

#include <optional>
#include <span>
#include <string>

// A grid with a row for each field of a table: its name, and what a record has there.
constexpr int record_value_column = 2;
void dbs_begin_record_grid(HWND grid, std::span<const std::string> fields);
void dbs_show_record_in_grid(HWND grid, std::span<const std::string> texts);  // none = all are empty

// The buttons and the field with which a dialog goes from record to record
void dbs_show_record_number(HWND dialog, int record);
// The record that the user goes to, if the control is one of these; 1 in an empty table. A wrong number beeps.
std::optional<int> dbs_next_record(HWND dialog, int control, int notice, int shown, int count);
