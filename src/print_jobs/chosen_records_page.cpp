#include "print_jobs/chosen_records_page.h"

#include <commctrl.h>

#include "database/copy_count_dialog.h"
#include "doc/open_document.h"
#include "print_jobs/back_side_dialog.h"
#include "print_jobs/job_files.h"
#include "print_jobs/record_printing.h"
#include "support/paths.h"
#include "ui/controls/print.h"
#include "ui/dialog_parts.h"

static void ask_for_copies(HWND page, RecordList& list)
{
    const std::vector<int> rows = dbs_meant_rows(list);
    if (rows.empty())
        return;
    if (const auto copies = dbs_show_count_dialog(page, list.records[rows.front()].copies))
        dbs_change_meant(list, [&](ChosenRecord& record) { record.copies = *copies; });
}

static void ask_for_back_side(HWND page, RecordList& list, const SheetFormat& format)
{
    if (const auto back = prt_show_back_side_dialog(page, format, app_get_folder(g_open.path)))
        dbs_change_meant(list, [&](ChosenRecord& record) { record.back = *back; });
}

// What is shown, printed or saved starts from the design: the label takes its record off first.
static RecordRun begin_run(const RecordPage& record)
{
    dbs_show_design(record.table.design);
    return {record.table.design, record.table.rows, record.list.records};
}

static void on_command(HWND page, RecordPage& record, int control)
{
    switch (control) {
    case id_chosen_records_copies:
        return ask_for_copies(page, record.list);
    case id_chosen_records_back_side:
        return ask_for_back_side(page, record.list, record.table.design.format);
    case id_chosen_records_save:
        return prt_show_db_job_save_dialog(page, begin_run(record));
    case id_chosen_records_preview:
        return prt_show_db_preview(page, begin_run(record));
    }
}

static INT_PTR on_notice(HWND page, ChosenRecordsPage& record, const NMHDR& notice)
{
    if (notice.code == PSN_SETACTIVE) {
        dbs_show_design(record.page.table.design);
        dbs_show_records(record.page.list, record.records);
        ui_show(page, id_new_are_missing, record.lacks_new);
        wizard_offer(page, true, WizardStep::finish);
        sheet_focus(page, id_records);  // for the keys that select; Enter prints all the same
    } else if (notice.code == PSN_WIZFINISH) {
        if (prt_show_db_print_dialog(page, begin_run(record.page))) {
            record.printed = true;
            wizard_offer_close(page);
        }
        return sheet_answer(page, notice, false);
    }
    return FALSE;
}

static INT_PTR CALLBACK chosen_page_proc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    auto& record = dialog_record<ChosenRecordsPage>(page);
    if (auto done = dialog_look(page, record.look, message, wparam, lparam))
        return *done;
    if (auto done = dbs_record_page(page, record.page, message, wparam, lparam))
        return *done;
    if (message == WM_NOTIFY)
        return on_notice(page, record, *reinterpret_cast<const NMHDR*>(lparam));
    if (message == WM_COMMAND && HIWORD(wparam) == BN_CLICKED)
        on_command(page, record.page, LOWORD(wparam));
    if (message == WM_INITDIALOG)
        dbs_type_copies_into(record.page.list.window, id_chosen_records_copies);
    return message == WM_INITDIALOG;
}

SheetPage dbs_chosen_records_page(ChosenRecordsPage& record, const char* dialog, int title)
{
    return {dialog, title, chosen_page_proc, &record};
}
