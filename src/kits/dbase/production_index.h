#pragma once
#include <string>
#include <vector>

#include "kits/dbase/dbase_table.h"

// The production index of a dBase IV table (.MDX beside the .DBF): named orders ("tags") of its records.

std::vector<std::string> dbase_index_tags(const std::string& table_path);

// All records (from 1) in the order of a tag (from 0). Those that the index does not name come last, in the order of
// the file: all of them when there is no such tag or the index is damaged.
std::vector<int> dbase_record_order(const std::string& table_path, const DbaseTable& table, int tag);
