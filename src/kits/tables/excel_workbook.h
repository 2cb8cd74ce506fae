#pragma once
#include <optional>
#include <string>
#include <vector>

// The sheets of an Excel file (.xls, from Excel 5.0 to 2003), with the texts that Excel shows.
struct ExcelSheet {
    std::string name;
    std::vector<std::vector<std::string>> rows;  // each up to its last filled cell
};

std::optional<std::vector<ExcelSheet>> read_excel_sheets(const std::string& path);  // none of a protected file
