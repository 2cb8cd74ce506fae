#pragma once
#include <windows.h>

#include <memory>

#include "doc/document.h"
#include "kits/tables/tables.h"

// The table behind a label's database fields, with all its records as texts; nothing when it is gone or unreadable. It
// stays in memory until its file changes, so asking again for each record is cheap.
std::shared_ptr<const TableRows> dbs_read_table(const DatabaseLink& link);
void dbs_tell_unreadable(HWND owner, const std::string& path);      // that its file is away, in use or of no known kind
void dbs_tell_missing_results(HWND owner, const TableRows& table);  // of formulas, if any
void dbs_tell_empty(HWND owner, const std::string& path);

constexpr int last_dbase_kind = 6;            // `source_kind`: how the user chose the file, see open_database.cpp
bool dbs_is_dbase(const DatabaseLink& link);  // can be written, not only read

// In `table_pick` beside the table's place in its file: its first row holds a record, not the names of the fields.
constexpr int16_t table_without_names = 0x4000;

// However it was chosen and wherever it stands in its file now
bool dbs_is_same_table(const DatabaseLink& a, const DatabaseLink& b);

std::vector<std::string> dbs_field_names(const DatabaseLink& link);

// Of a dBase table; those of others have no types, and none of them is special.
void dbs_read_fields(DatabaseLink& link);
