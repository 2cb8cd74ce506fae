#include "database/record_page.h"

#include <commctrl.h>

#include "canvas/label_change.h"
#include "database/data_source.h"
#include "database/field_lines.h"
#include "database/fill_label.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/file_errors.h"
#include "ui/list_rows.h"
#include "ui/property_sheet.h"
#include "ui/questions.h"

void dbs_show_as_chosen(HWND page, RecordPage& record)
{
    dbs_show_in_order(record.list, record.table.order);
    dbs_show_field_first(record.list, record.table.first_field);
    ui_choose_row(GetDlgItem(page, id_records_first_field), record.table.first_field);
}

static void show_table(HWND page, RecordPage& record)
{
    ShownTable& table = record.table;
    ui_set_text(page, id_database, table.design.database.path);
    dbs_show_table(record.list, table.rows, table.first_field);
    table.first_field = record.list.first_field;
    ui_list_rows(GetDlgItem(page, id_records_first_field), table.rows->fields);
    dbs_show_as_chosen(page, record);
}

static std::optional<INT_PTR> on_notice(HWND page, RecordPage& record, NMHDR& notice)
{
    if (const auto selected = dbs_newly_selected(record.list, notice))
        dbs_show_on_label(record.table.design, *record.table.rows, *selected);
    if (dbs_answer_list(record.list, notice)) {
        if (notice.code == LVN_COLUMNCLICK)
            record.table.order = record.list.order;
        return TRUE;
    }
    if (notice.code == PSN_SETACTIVE) {
        wizard_let_grow(page, id_records, record.section);
        if (record.list.table != record.table.rows)
            show_table(page, record);
        dbs_show_as_chosen(page, record);
    }
    return std::nullopt;
}

std::optional<INT_PTR> dbs_record_page(HWND page, RecordPage& record, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_INITDIALOG) {
        dbs_set_up_record_list(record.list, GetDlgItem(page, id_records));
        show_table(page, record);
    }
    if (message == WM_NOTIFY)
        return on_notice(page, record, *reinterpret_cast<NMHDR*>(lparam));
    if (message == WM_COMMAND && wparam == MAKEWPARAM(id_records_first_field, CBN_CLOSEUP) &&
        GetFocus() == GetDlgItem(page, id_records_first_field))
        sheet_focus(page, id_records);  // keys select records again
    if (message != WM_COMMAND || wparam != MAKEWPARAM(id_records_first_field, CBN_SELCHANGE))
        return std::nullopt;
    record.table.first_field = ui_chosen_row(GetDlgItem(page, id_records_first_field));
    dbs_show_as_chosen(page, record);
    return TRUE;
}

void dbs_offer_to_join_lines(HWND owner)
{
    const auto table = dbs_read_table(g_open.document.database);
    if (!table)
        return;
    const std::vector<FieldLine> lines = dbs_find_open_lines(g_open.document, *table);
    if (lines.empty())
        return;
    std::vector<std::string> texts;
    for (const FieldLine& line : lines)
        texts.push_back(line.text(g_open.document.elements()));
    const bool joined =
        ui_ask_yes_no(owner, fill_in(txt::felder_gleich_hintereinander, {ui_list_names(texts)}), txt::hinweis);
    change_label([&](Document& document) {
        for (const FieldLine& line : lines)
            dbs_settle_line(document, line, joined);
    });
}

void dbs_show_design(const Document& design)
{
    g_open.document = design;
    doc_show_again();
}

void dbs_show_on_label(const Document& design, const TableRows& table, int record)
{
    Document label = design;
    if (!dbs_fill_label_from_record(label, table, record))
        return;
    g_open.document = std::move(label);
    doc_show_again();
}
