#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "kits/dbase/dbase_table.h"

// The table loader. Records count from 1, fields from 0; texts are Windows-1252.

// A whole table as texts: records[0] is the first one. All of them have a text for each field.
struct TableRows {
    std::vector<std::string> fields;
    std::vector<std::vector<std::string>> records;
    int lost = 0;             // further ones, of which a damaged file only tells
    int hidden = 0;           // of them, such as by a filter in Excel
    int missing_results = 0;  // fields that are empty because the file has a formula there but not what it gives
    // By field, the days that its texts mean, such as 19280315 for "15.03.28" where somebody was born then, or
    // 315 for "15.03." of any year. 0: a time
    std::map<size_t, std::map<std::string, int>> dates = {};
    std::wstring missing_characters = {};  // the words that have some in the file, but not here

    bool operator==(const TableRows&) const = default;
};
// The record of the n-th match, n from 0, of a text that a field contains in any case; -1 = no further one.
int dbf_get_field_filter(const TableRows& table, int field, const std::string& text, int n);

// ---- dBase tables by their path: read and written. The table last used is kept in memory as long as its file stays
// the same, so that asking for one field after the other is cheap.

int dbf_test_auf_dbf(const std::string& path);  // number of fields; 0 = no usable table
std::vector<DbFieldEntry> dbf_get_fields(const std::string& path);
int dbf_get_anz_records(const std::string& path);
std::string dbf_get_field(const std::string& path, int record, int field);
std::vector<std::string> dbf_get_record(const std::string& path, int record);  // none = there is no such record
std::shared_ptr<const TableRows> dbf_get_rows(const std::string& path);        // nullptr = no usable table

bool dbf_takes_text(const std::string& path, int field, const std::string& text);  // it fits and suits the type

// False when the table cannot hold it or the file cannot be written; nothing has changed then. Whoever says what he saw
// of a record changes that one alone: it is refused as well when a colleague has changed or moved it meanwhile.
bool dbf_put_field(const std::string& path, int record, int field, const std::string& text);
// All fields of a record at once. The number after the last one appends a record.
bool dbf_put_record(const std::string& path, int record, std::span<const std::string> texts,
                    std::span<const std::string> seen = {});
// In all records. Longer ones widen the field.
bool dbf_replace_texts(const std::string& path, int field,
                       const std::function<std::string(const std::string&)>& new_text);
int dbf_append_record(const std::string& path, std::span<const std::string> texts);  // its number; 0 = refused
bool dbf_delete_record(const std::string& path, int record,
                       std::span<const std::string> seen = {});                    // later ones move up
bool dbf_add_field(const std::string& path, const std::string& name, int length);  // or makes that of texts longer
bool dbf_widen_field(const std::string& path, const std::string& name, const std::string& text);  // to have room for it
bool dbf_delete_field(const std::string& path, const std::string& name);
bool dbf_createDB(const std::string& path, std::span<const DbFieldEntry> fields);  // of texts; replaces a file

// ---- Foreign sources, only read: the sheets of Excel 5.0 to 2003 (.xls), and what Windows has drivers for.

std::vector<std::string> Tablora_gettabelle(const std::string& path);  // names of the tables; none = unreadable

// The names of the fields stand in the first filled row from the given one on, counted from 1; what lies above is left
// out. 0: there are none, and all rows are records.
std::optional<TableRows> Tablora_GetDB(const std::string& path, const std::string& table, int heading_row);

// How a table begins, each row with the cells that it has, also those without any
std::vector<std::vector<std::string>> Tablora_first_rows(const std::string& path, const std::string& table);
// That with the names of the fields, below titles, which fill few columns; 0 = none
int likely_heading_row(std::span<const std::vector<std::string>> rows);
