#pragma once
#include <string>
#include <vector>

#include "database/text_values.h"
#include "kits/tables/tables.h"

// What the user looks for in a table
struct RecordSearch {
    int field = -1;  // begins with the text or is a day that it means; -1 = none is searched
    std::string text = {};
    int range_field = -1;  // from the one text to the other, both included; -1 = none. Days without a year: each year
    std::string from = {}, to = {};
    bool match_case = false;
};
// Those of the given records that are found, in the same order. Records count from 1.
std::vector<int> dbs_find_records(const TableRows& table, const RecordSearch& search, const std::vector<int>& among);
// Those that are missing there because nobody can tell whether they lie in the range: "ca. 2019" among dates or "k. A."
// among numbers. Empty fields do not count.
std::vector<int> dbs_doubtful_records(const TableRows& table, const RecordSearch& search,
                                      const std::vector<int>& among);
bool dbs_range_is_of_days(const TableRows& table, const RecordSearch& search);
bool dbs_range_is_backwards(const TableRows& table, const RecordSearch& search);  // so nothing lies in it
std::vector<int> dbs_all_records(const TableRows& table);

ColumnValues dbs_column_values(const TableRows& table, int field);  // by which ranges are found and lists sorted
