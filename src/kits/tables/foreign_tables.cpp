#include <algorithm>
#include <functional>
#include <utility>

#include "kits/dbase/column_names.h"
#include "kits/tables/excel_workbook.h"
#include "kits/tables/odbc_tables.h"
#include "kits/tables/tables.h"
#include "support/file_stamp.h"
#include "support/foreign_text.h"
#include "support/text.h"

static std::vector<std::string> table_names(const std::string& path)
{
    std::vector<std::string> names;
    if (const auto sheets = read_excel_sheets(path))
        for (const ExcelSheet& sheet : *sheets)
            names.push_back(sheet.name);
    return names.empty() ? odbc_tables(path) : names;
}

static std::optional<ExcelSheet> read_rows(const std::string& path, const std::string& table)
{
    if (auto sheets = read_excel_sheets(path, table)) {
        const auto sheet = std::ranges::find(*sheets, table, &ExcelSheet::name);
        return sheet == sheets->end() ? std::nullopt : std::optional(std::move(*sheet));
    }
    auto rows = odbc_rows(path, table);
    if (!rows)
        return std::nullopt;
    rows->records.insert(rows->records.begin(), std::move(rows->fields));  // drivers take any first row for names
    return ExcelSheet{table, std::move(rows->records)};
}

struct ReadSheet {
    std::string path;
    FileStamp stamp;
    ExcelSheet sheet;
};
static std::optional<ReadSheet> shown;  // its first rows: who has seen them often wants its records next

static std::optional<ReadSheet> take_sheet(const std::string& path, const std::string& table)
{
    const auto stamp = read_file_stamp(path);
    auto last = std::exchange(shown, std::nullopt);
    if (last && last->path == path && last->sheet.name == table && last->stamp == stamp)
        return last;
    last.reset();  // the next table may need its memory
    TextIntake intake(nullptr);
    auto sheet = stamp ? within_memory([&] { return read_rows(path, table); }) : std::nullopt;
    std::wstring missing = intake.take_missing();  // also of a table that cannot be read, or the user is told them
    if (!sheet)
        return std::nullopt;
    sheet->missing_characters = std::move(missing);
    return ReadSheet{path, *stamp, std::move(*sheet)};
}

static int hidden_records(const ExcelSheet& sheet, size_t titles, bool has_heading)
{
    const auto& rows = sheet.rows;
    const auto first = std::find_if(rows.begin() + titles, rows.end(), [](const auto& row) { return !row.empty(); });
    const size_t start = first - rows.begin() + has_heading;
    return static_cast<int>(std::ranges::count_if(
        sheet.hidden_rows, [&](size_t row) { return row >= start && row < rows.size() && !rows[row].empty(); }));
}

static TableRows rows_of(ExcelSheet& sheet, int heading_row)
{
    TableRows rows;
    const size_t titles = std::min<size_t>(std::max(heading_row - 1, 0), sheet.rows.size());
    rows.hidden = hidden_records(sheet, titles, heading_row > 0);
    sheet.rows.erase(sheet.rows.begin(), sheet.rows.begin() + titles);
    std::erase_if(sheet.rows, [](const auto& row) { return row.empty(); });
    size_t columns = 0;
    for (const auto& row : sheet.rows)
        columns = std::max(columns, row.size());

    if (heading_row > 0 && !sheet.rows.empty()) {
        rows.fields = std::move(sheet.rows.front());
        sheet.rows.erase(sheet.rows.begin());
    }
    rows.fields.resize(columns);
    for (size_t column = 0; column < columns; column++)
        if (trimmed(rows.fields[column]).empty())
            rows.fields[column] = "F" + std::to_string(column + 1);
    for (auto& row : sheet.rows) {
        sheet.memory.take((columns - row.size()) * sizeof(std::string));
        row.resize(columns);
    }
    rows.records = std::move(sheet.rows);
    rows.missing_results = sheet.missing_results;
    rows.dates = std::move(sheet.dates);
    rows.missing_characters = std::move(sheet.missing_characters);
    return rows;
}

std::vector<std::string> Tablora_gettabelle(const std::string& path)
{
    return within_memory([&] { return table_names(path); });
}

std::optional<TableRows> Tablora_GetDB(const std::string& path, const std::string& table, int heading_row)
{
    auto rows = within_memory([&] {
        auto read = take_sheet(path, table);
        return read ? std::optional(rows_of(read->sheet, heading_row)) : std::nullopt;
    });
    if (rows)
        tidy_column_names(rows->fields);
    return rows;
}

std::vector<std::vector<std::string>> Tablora_first_rows(const std::string& path, const std::string& table)
{
    constexpr size_t most = 30;
    shown = within_memory([&] { return take_sheet(path, table); });
    if (!shown)
        return {};
    const auto& rows = shown->sheet.rows;
    return {rows.begin(), rows.begin() + std::min(rows.size(), most)};
}

// Whether a row has a date, postcode or telephone above another one. Years may name columns.
static bool is_record(const std::vector<std::string>& row, const std::vector<std::string>& next)
{
    constexpr size_t longer_than_years = 5;
    const auto is_digit = [](char sign) { return sign >= '0' && sign <= '9'; };
    for (size_t column = 0; column < std::min(row.size(), next.size()); ++column) {
        const std::string& cell = row[column];
        if (cell.size() >= longer_than_years && std::ranges::any_of(cell, is_digit) &&
            std::ranges::equal(cell, next[column], [&](char a, char b) { return is_digit(a) ? is_digit(b) : a == b; }))
            return true;
    }
    return false;
}

int likely_heading_row(std::span<const std::vector<std::string>> rows)
{
    const auto filled = [](const auto& row) { return std::ranges::count_if(row, std::not_fn(&std::string::empty)); };
    std::ptrdiff_t most = 0;  // a remark far to the right makes no column
    for (const auto& row : rows)
        most = std::max(most, filled(row));
    auto heading = std::ranges::find_if(rows, [&](const auto& row) { return 2 * filled(row) > most; });
    if (heading == rows.end())
        return 1;
    const auto below = std::find_if(heading + 1, rows.end(), filled);
    const bool stands_apart = below != rows.end() && below - heading > 1;
    const auto has_number = [](const auto& row) {
        return std::ranges::any_of(row, [](const std::string& cell) { return cell[0] >= '0' && cell[0] <= '9'; });
    };
    if (stands_apart && filled(*below) > filled(*heading) && !has_number(*below))  // a title with its date beside it
        heading = below;
    const bool has_no_names = rows.end() - heading > 1 && is_record(heading[0], heading[1]);
    return has_no_names ? 0 : static_cast<int>(heading - rows.begin()) + 1;
}
