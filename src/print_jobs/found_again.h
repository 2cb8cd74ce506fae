#pragma once
#include <vector>

#include "kits/tables/tables.h"

struct FoundAgain {
    int record = -1;  // its number now; -1 = it is gone
    bool is_changed = false;
};
// Where each record of a table is in what the table has become: sorted, with others between them, other columns. A
// changed one is still the same when most of what was told of it is so: its texts, and beside whom it stands.
std::vector<FoundAgain> prt_find_again(const TableRows& then, const TableRows& now);
