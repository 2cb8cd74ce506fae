#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kits/tables/tables.h"

// What a table holds, without telling it: enough to find its records again
struct TableFingerprint {
    std::vector<std::string> fields = {};             // as dBase names them, for it may be converted
    std::vector<std::vector<uint32_t>> records = {};  // of each text a number that hardly another one has; 0 = empty
};
TableFingerprint prt_take_fingerprint(const TableRows& table);

struct FoundAgain {
    int record = -1;  // its number now; -1 = it is gone
    bool is_changed = false;
};
// Where each record of a table is in what the table has become: sorted, with others between them, other columns.
// Who has the same texts is the same; columns that were written anew, such as prices, do not count. One who has changed
// is known by two texts that only he has together, such as his names, or in a short table by the first that only he
// has. Who is not known for certain is gone.
std::vector<FoundAgain> prt_find_again(const TableFingerprint& then, const TableFingerprint& now);
