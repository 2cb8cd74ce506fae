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
// It is known by its whole row, or else by the first columns that tell the records apart, such as a customer's number,
// or his names. Who has another text there is gone: only the user can tell whether he is still the same.
std::vector<FoundAgain> prt_find_again(const TableFingerprint& then, const TableFingerprint& now);
