#include "database/record_grid.h"

#include <algorithm>

#include "database/table_size.h"
#include "kits/table/table.h"
#include "strings_main.h"
#include "ui/controls/database.h"
#include "ui/dialog_parts.h"

void dbs_begin_record_grid(HWND grid, std::span<const std::string> fields)
{
    constexpr int small_px[] = {20, 120, 330}, large_px[] = {25, 145, 300};
    CKTBLSetSize(grid, static_cast<int>(fields.size()), 2);
    CKTBLSetText(grid, 0, 1, ui_string(txt::feldname));
    CKTBLSetText(grid, 0, record_value_column, ui_string(txt::feldinhalt));
    int row = 0;
    for (const std::string& name : fields)
        CKTBLSetText(grid, ++row, 1, name);
    dbs_size_grid(grid, dbs_has_large_cells() ? large_px : small_px);
}

void dbs_show_record_in_grid(HWND grid, std::span<const std::string> texts)
{
    for (int row = 1; row <= CKTBLGetRowCount(grid); ++row)
        CKTBLSetText(grid, row, record_value_column, row <= static_cast<int>(texts.size()) ? texts[row - 1] : "");
}

void dbs_show_record_number(HWND dialog, int record)
{
    if (const std::string number = std::to_string(record); ui_get_text(dialog, id_record_number) != number)
        ui_set_text(dialog, id_record_number, number);
}

static std::optional<int> typed_record(HWND dialog, int shown, int count)
{
    const std::string text = ui_get_text(dialog, id_record_number);
    if (text.empty() || text == std::to_string(shown))
        return std::nullopt;
    const bool is_number = text.size() < 9 && text.find_first_not_of("0123456789") == std::string::npos;
    const int typed = is_number ? atoi(text.c_str()) : 0;
    if (typed >= 1 && typed <= count)
        return typed;
    MessageBeep(0);
    return std::nullopt;
}

std::optional<int> dbs_next_record(HWND dialog, int control, int notice, int shown, int count)
{
    switch (control) {
    case id_first_record:
        return 1;
    case id_previous_record:
        return std::max(shown - 1, 1);
    case id_next_record:
        return std::max(std::min(shown + 1, count), 1);
    case id_last_record:
        return std::max(count, 1);
    case id_record_number:
        return notice == EN_CHANGE ? typed_record(dialog, shown, count) : std::nullopt;
    }
    return std::nullopt;
}
