#pragma once
#include <optional>
#include <string>
#include <vector>

#include "kits/tables/tables.h"

// Tables of other programs, read by the drivers that Windows has for their files (ODBC).

// While one lives no driver is asked, and what needs one seems to have no tables: somebody only opens a label and has
// not asked for the records that it names.
class NoDrivers {
public:
    NoDrivers() { ++count_; }
    ~NoDrivers() { --count_; }
    NoDrivers(const NoDrivers&) = delete;
    NoDrivers& operator=(const NoDrivers&) = delete;
    static bool any() { return count_ > 0; }

private:
    static inline int count_ = 0;
};

std::vector<std::string> odbc_tables(const std::string& path);  // none = unreadable, or there is no driver
std::optional<TableRows> odbc_rows(const std::string& path, const std::string& table);

// The driver that such a file needs and this computer does not have; empty when there is one or none is known.
std::string odbc_missing_driver(const std::string& path);
