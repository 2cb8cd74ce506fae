#pragma once
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "kits/tables/table_memory.h"

// The sheets of an Excel file (.xls, from Excel 5.0 to 2003), with the texts that Excel shows.
struct ExcelSheet {
    std::string name;
    std::vector<std::vector<std::string>> rows;  // each up to its last filled cell
    TableMemory memory = {};
    std::set<size_t> hidden_rows = {};  // as by a filter; perhaps also empty ones
    int missing_results = 0;            // of formulas whose program has not calculated them; their cells are empty
    std::map<size_t, std::map<std::string, int>> dates = {};  // see TableRows
    std::wstring missing_characters = {};                     // see TableRows
};

// The names of all, and the rows of the one that is wanted. None of a protected file.
std::optional<std::vector<ExcelSheet>> read_excel_sheets(const std::string& path, const std::string& wanted = {});
bool excel_is_protected(const std::string& path);
