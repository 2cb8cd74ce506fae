#include <algorithm>

#include "kits/dbase/column_names.h"
#include "kits/tables/excel_workbook.h"
#include "kits/tables/odbc_tables.h"
#include "kits/tables/tables.h"

static std::vector<std::string> table_names(const std::string& path)
{
    std::vector<std::string> names;
    if (const auto sheets = read_excel_sheets(path))
        for (const ExcelSheet& sheet : *sheets)
            names.push_back(sheet.name);
    return names.empty() ? odbc_tables(path) : names;
}

static std::string column_name(size_t column) { return "F" + std::to_string(column + 1); }

// Drivers take the first row for names whatever it holds.
static std::optional<TableRows> foreign_rows(const std::string& path, const std::string& table, bool names_in_first_row)
{
    auto rows = odbc_rows(path, table);
    if (rows && !names_in_first_row) {
        rows->records.insert(rows->records.begin(), rows->fields);
        for (size_t column = 0; column < rows->fields.size(); column++)
            rows->fields[column] = column_name(column);
    }
    return rows;
}

static TableRows rows_of(ExcelSheet& sheet, bool names_in_first_row)
{
    std::erase_if(sheet.rows, [](const auto& row) { return row.empty(); });
    size_t columns = 0;
    for (const auto& row : sheet.rows)
        columns = std::max(columns, row.size());

    TableRows rows;
    if (names_in_first_row && !sheet.rows.empty()) {
        rows.fields = sheet.rows.front();
        sheet.rows.erase(sheet.rows.begin());
    }
    rows.fields.resize(columns);
    for (size_t column = 0; column < columns; column++)
        if (rows.fields[column].empty())
            rows.fields[column] = column_name(column);
    for (auto& row : sheet.rows) {
        sheet.memory.take((columns - row.size()) * sizeof(std::string));
        row.resize(columns);
    }
    rows.records = std::move(sheet.rows);
    rows.missing_results = sheet.missing_results;
    return rows;
}

static std::optional<TableRows> read_rows(const std::string& path, const std::string& table, bool names_in_first_row)
{
    auto sheets = read_excel_sheets(path, table);
    if (!sheets)
        return foreign_rows(path, table, names_in_first_row);
    const auto sheet = std::ranges::find(*sheets, table, &ExcelSheet::name);
    return sheet == sheets->end() ? std::nullopt : std::optional(rows_of(*sheet, names_in_first_row));
}

std::vector<std::string> Tablora_gettabelle(const std::string& path)
{
    return within_memory([&] { return table_names(path); });
}

std::optional<TableRows> Tablora_GetDB(const std::string& path, const std::string& table, bool names_in_first_row)
{
    auto rows = within_memory([&] { return read_rows(path, table, names_in_first_row); });
    if (rows)
        number_same_columns(rows->fields);
    return rows;
}
