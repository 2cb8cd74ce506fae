#pragma once
#include <memory>

#include "doc/document.h"
#include "kits/tables/tables.h"

// The table behind a label's database fields, with all its records as texts; nothing when it is gone or unreadable. It
// stays in memory until its file changes, so asking again for each record is cheap.
std::shared_ptr<const TableRows> dbs_read_table(const DatabaseLink& link);

bool dbs_is_dbase(const DatabaseLink& link);  // can be written, not only read
