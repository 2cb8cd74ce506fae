#include "print_jobs/records_dialog.h"

#include <commctrl.h>

#include <algorithm>

#include "canvas/label_change.h"
#include "canvas/selecting.h"
#include "database/data_source.h"
#include "database/document_link.h"
#include "database/fill_label.h"
#include "database/find_records.h"
#include "database/open_database.h"
#include "database/record_editor.h"
#include "database/record_lists.h"
#include "database/record_page.h"
#include "doc/label_file.h"
#include "doc/label_file_kinds.h"
#include "doc/open_document.h"
#include "files/file_manager.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/settings.h"
#include "ui/controls/database.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/growing_window.h"
#include "ui/questions.h"
#include "ui/within_reach.h"

constexpr DialogLook look = {
    .position_key = "DBDataanzeigenDialog", .help_page = "Datensätze_anzeigen.htm", .movie = "IM080404.SCM"};

struct ShownRecords {
    LabelChange change = {};
    Document design = {};
    RecordList list = {};
    FileFinder pictures = {};
};

static void fill_label(HWND dialog, int record)
{
    auto& shown = dialog_record<ShownRecords>(dialog);
    const TableRows& table = *shown.list.table;
    dbs_ask_for_pictures(shown.design, table, record, shown.pictures);
    dbs_show_on_label(shown.design, table, record);
}

static std::vector<int> selected_records(HWND dialog)
{
    const RecordList& list = dialog_record<ShownRecords>(dialog).list;
    return dbs_something_selected(list) ? dbs_selected_records(list) : std::vector<int>();
}

// The table as it is now. False when it cannot be read or has no records; the user is told.
static bool show_table(HWND dialog)
{
    auto& shown = dialog_record<ShownRecords>(dialog);
    shown.design = shown.change.before();
    const auto table = dbs_read_records(dialog, shown.design);
    if (!table)
        return false;
    dbs_tell_missing_fields(dialog, dbs_find_fields(shown.design));
    dbs_show_table(shown.list, table, 0);
    dbs_show_records(shown.list, dbs_all_records(*table));
    return true;
}

static void select_record(HWND dialog, int record)
{
    constexpr int state = LVIS_SELECTED | LVIS_FOCUSED;
    const RecordList& list = dialog_record<ShownRecords>(dialog).list;
    const auto place = std::ranges::find(list.records, record, &ChosenRecord::record);
    ListView_SetItemState(list.window, static_cast<int>(place - list.records.begin()), state, state);
}

static void edit_selected(HWND dialog)
{
    const auto& shown = dialog_record<ShownRecords>(dialog);
    const DatabaseLink& link = shown.change.before().database;
    if (!dbs_check_dbase(dialog, link))
        return;
    const std::vector<int> records = selected_records(dialog);
    const auto is_as_listed = [&](int record) {  // else the number may mean another one by now
        return dbf_get_record(link.path, record) == shown.list.table->records[record - 1];
    };
    if (!std::ranges::all_of(records, is_as_listed)) {
        if (!show_table(dialog))
            return;
        select_record(dialog, 1);
        ui_error(dialog, txt::dieser_datensatz_wurde_inzwischen_an);
        return;
    }
    constexpr int many = 10;
    if (records.size() > many &&
        !ui_ask_yes_no(dialog,
                       fill_in(txt::moechten_sie_wirklich_datensaetze_nacheinander, {std::to_string(records.size())}),
                       txt::hinweis))
        return;
    const int count = dbf_get_anz_records(link.path);
    const auto some_deleted = [&] { return dbf_get_anz_records(link.path) < count; };  // then numbers mean others
    for (auto record = records.begin(); record != records.end() && !some_deleted(); ++record)
        dbs_show_record_edit_dialog(dialog, link.path, *record);
    if (records.empty() || !show_table(dialog))
        return;
    if (some_deleted())
        return select_record(dialog, 1);
    for (const int record : records)  // the label shows the last one
        select_record(dialog, record);
}

// An ordinary label has one record. Who has selected more may have meant to print them.
static bool wants_shown_record(HWND dialog)
{
    const size_t count = selected_records(dialog).size();
    return count == 1 ||
           (count > 1 &&
            ui_ask_yes_no(dialog, fill_in(txt::nur_der_gezeigte_datensatz, {std::to_string(count)}), txt::hinweis));
}

// The file gets an ordinary label; the open one stays the design with its name.
static void save_selected(HWND dialog)
{
    if (!wants_shown_record(dialog))
        return;
    const KeptDocument before;
    dbs_make_ordinary(g_open.document);
    g_open.path.clear();
    file_save_manager(dialog, kind_label);
    doc_put_back(before);
}

static void take_selected(HWND dialog)
{
    if (!wants_shown_record(dialog))
        return;
    dbs_make_ordinary(g_open.document);
    g_open.path.clear();
    dialog_record<ShownRecords>(dialog).change.keep();
    EndDialog(dialog, IDOK);
}

// ---- The dialog

// The first time it leaves the label free.
static void place_below_label(HWND dialog)
{
    if (ini_read_int(look.position_key, "XPos", -1, dialogs_ini) >= 0)
        return;
    RECT window, owner;
    GetWindowRect(dialog, &window);
    GetWindowRect(GetWindow(dialog, GW_OWNER), &owner);
    const RECT room = ui_room_for(dialog);
    const LONG y = std::min(owner.bottom, room.bottom) - height_of(window);  // a maximized owner ends below it
    SetWindowPos(dialog, nullptr, window.left, std::max(y, room.top), 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

static void let_grow(HWND dialog)
{
    std::vector<GrowingPart> parts = {{GetDlgItem(dialog, id_list), Follow::grows, Follow::grows}};
    for (const int control : {id_found_records_edit, id_found_records_save, id_found_records_take})
        parts.push_back({GetDlgItem(dialog, control), Follow::stays, Follow::moves});
    for (const int control : {id_help, id_movie, static_cast<int>(IDCANCEL)})
        parts.push_back({GetDlgItem(dialog, control), Follow::moves, Follow::moves});
    ui_let_grow(dialog, parts);
}

static void on_command(HWND dialog, int control, int)
{
    switch (control) {
    case id_found_records_edit:
        return edit_selected(dialog);
    case id_found_records_save:
        return save_selected(dialog);
    case id_found_records_take:
        return take_selected(dialog);
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

static void set_up(HWND dialog)
{
    place_below_label(dialog);
    let_grow(dialog);
    dbs_set_up_record_list(dialog_record<ShownRecords>(dialog).list, GetDlgItem(dialog, id_list));
    if (show_table(dialog))
        select_record(dialog, 1);
    else
        EndDialog(dialog, IDCANCEL);
}

static bool on_notice(HWND dialog, NMHDR& notice)
{
    RecordList& list = dialog_record<ShownRecords>(dialog).list;
    if (const auto record = dbs_newly_selected(list, notice))
        fill_label(dialog, *record);
    return dbs_answer_list(list, notice);
}

void dbs_show_records_dialog(HWND owner)
{
    canvas_select({});
    if (!dbs_choose_other_table(owner, g_open.document.database))
        return;
    dbs_offer_to_join_lines(owner);
    ShownRecords shown;
    run_dialog(owner, "DB_DATENSATZ_ANZEIGEN", dialog_procedure<look, set_up, on_command, on_notice>, &shown);
}
