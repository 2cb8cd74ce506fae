#pragma once
#include <windows.h>

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "doc/document.h"
#include "kits/tables/tables.h"

// The table behind a label's database fields, with all its records as texts; nothing when it is gone or unreadable. It
// stays in memory until its file changes, so asking again for each record is cheap.
std::shared_ptr<const TableRows> dbs_read_table(const DatabaseLink& link);

// An export names its only table anew each week, such as by the date.
std::string dbs_present_table(const DatabaseLink& link);

// What it cannot show as its program does. Once, when the user begins to work with it: previews read tables as well.
void dbs_tell_shortcomings(HWND owner, const DatabaseLink& link);
void dbs_tell_unreadable(HWND owner, const std::string& path);  // that its file is away, in use or of no known kind
void dbs_tell_empty(HWND owner, const std::string& path);

// `source_kind`: how the user chose the file. Labels keep the number of a kind, from 1.
struct SourceKind {
    const char *name, *pattern;
};
std::span<const SourceKind> dbs_source_kinds();
constexpr int16_t dbase3_kind = 1, last_dbase_kind = 6, excel8_kind = 8, excel3_kind = 11;
bool dbs_is_dbase(const DatabaseLink& link);                 // can be written, not only read
bool dbs_check_dbase(HWND owner, const DatabaseLink& link);  // tells the user when it is none

// `table_pick` tells which of the tables in its file it is and which of its rows holds the names of the fields.
constexpr int last_heading_row = 31;
int16_t dbs_pick_table(int place, int heading_row);
int dbs_heading_row(const DatabaseLink& link);  // as the loader takes it, 0 = none

// However it was chosen and wherever it stands in its file now
bool dbs_is_same_table(const DatabaseLink& a, const DatabaseLink& b);

std::vector<std::string> dbs_field_names(const DatabaseLink& link);

// Their names tell which of them show pictures and barcodes. A text whose name begins like these has none.
void dbs_read_fields(DatabaseLink& link);
bool dbs_names_picture(const std::string& value);  // as the values of such fields do
