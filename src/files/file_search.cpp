#include "files/file_search.h"

#include <commctrl.h>

#include <algorithm>

#include "database/copy_count_dialog.h"
#include "doc/label_file.h"
#include "doc/label_file_kinds.h"
#include "doc/open_document.h"
#include "files/document_files.h"
#include "files/label_folders.h"
#include "files/result_list.h"
#include "files/search_change_dialog.h"
#include "format_dialogs/format_selection_dialog.h"
#include "kits/table/table.h"
#include "print/job_grid.h"
#include "print/job_print_dialog.h"
#include "print/stored_labels.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/mouse.h"
#include "ui/choosers.h"
#include "ui/controls/files.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/dialog_toolbar.h"
#include "ui/file_errors.h"
#include "ui/list_rows.h"
#include "ui/long_work.h"
#include "ui/opening_list.h"
#include "ui/painted_control.h"
#include "ui/wait_cursor.h"

constexpr int command_folder = 1000, command_open = 1001, command_print = 1002, command_format = 1003;

static constexpr ToolbarButton buttons[] = {{command_folder, 0, 0}, {},          {command_open, 1, 1},   {},
                                            {command_print, 2, 2},  {},          {command_format, 3, 3}, {},
                                            {1038, 4, 4},           {2038, 4, 5}};

static constexpr DialogControl controls[] = {
    {id_as_list, 0, "BT_LIST"},
    {id_as_report, 0, "BT_REPORT"},
};
static constexpr DialogLook look = {.position_key = "SucheDateiDialog",
                                    .title = txt::dateisuche,
                                    .help_page = "Datei_suchen.htm",
                                    .movie = "IM0105.SCM",
                                    .controls = controls};

static constexpr int kinds[] = {kind_label, kind_sheet, kind_label_template, kind_sheet_template, kind_series};

constexpr struct {
    int title, category;
    const char* picture;
} categories[] = {{txt::alle_formate, -1, "BT_GRAY"},
                  {txt::visitenkarten, 0, "T_LURDO"},
                  {txt::aufkleber, 1, "T_AUFKL"},
                  {txt::endlospapier, 2, "T_ENDL"},
                  {txt::cd_beschriftung, 3, "T_CDL"},
                  {txt::datentraeger, 4, "T_DISK"},
                  {txt::aktenordner_2840, 5, "T_FILE"},
                  {txt::video_2850, 6, "T_VIDEO"},
                  {txt::umschlaege, 7, "T_KUV"},
                  {txt::karten_schilder, 8, "T_EINL"},
                  {txt::tischkarten, 9, "T_TISCH"},
                  {txt::photokarten, 10, "T_TRAUER"},
                  {txt::banner_32752, 12, "T_BANNER"},
                  {txt::sonstige, 13, "T_A4"},
                  {txt::eigene_formate_32680, 14, "T_EIGEN"}};

// As the user has left them, as long as the program runs
static bool with_subfolders = true;
static std::string chosen_folder;

struct FileSearch {
    std::string folder;
    SheetFormat format;  // "Aktuelles Format"
    ResultList results;
    JobGrid labels;  // of found files
    DialogToolbar toolbar;
    std::string opened;  // what the dialog ended for
};

static void add_to_list(HWND dialog, int list, const UiText& text) { ui_add_row(GetDlgItem(dialog, list), text.value); }

static int chosen(HWND dialog, int list) { return std::max(ui_chosen_row(GetDlgItem(dialog, list)), 0); }

// ---- Found files

static void show_labels(HWND dialog, std::vector<JobLabel> labels)
{
    for (const int control : {id_file_search_mark_all, id_file_search_copies, id_file_search_change})
        ui_enable(dialog, control, !labels.empty());
    prt_show_job_labels(dialog_record<FileSearch>(dialog).labels, std::move(labels));
}

static void show_found(HWND dialog, std::vector<FileListEntry> files)
{
    ui_enable(dialog, id_show_labels, !files.empty());
    ResultList& results = dialog_record<FileSearch>(dialog).results;
    file_show_results(results, std::move(files));
    if (!results.entries.empty())  // so that it can be opened at once
        file_select_result(results, results.entries.front().name);
    show_labels(dialog, {});
}

static void search(HWND dialog, const std::string& text)
{
    const WaitCursor wait;
    const auto& record = dialog_record<FileSearch>(dialog);
    FileFilter filter;
    filter.text = text;
    filter.match_case = ui_is_checked(dialog, id_match_case);
    filter.with_names = true;
    filter.with_subfolders = with_subfolders;
    if (ui_is_checked(dialog, id_current_format))
        filter.format = &record.format;
    else
        filter.category = categories[chosen(dialog, id_category)].category;
    show_found(dialog, file_find_in_chosen_kinds(GetDlgItem(dialog, id_file_search_kind), kinds,
                                                 [&](const std::string& extension) {
                                                     return file_walk_folder(record.folder, extension, filter);
                                                 }));
    if (record.results.entries.empty())  // perhaps elsewhere
        ui_message(dialog, ui_string(txt::nichts_gefunden) + "\n\n" +
                               ui_string(txt::durchsucht_wurde_in_diesem_ordner) + "\n" + record.folder);
}

static void search_for_text(HWND dialog)
{
    const std::string text = ui_get_text(dialog, id_file_search_text);
    if (text.empty())
        ui_focus(dialog, id_file_search_text);
    else
        search(dialog, text);
}

static void choose_folder(HWND dialog)
{
    auto& record = dialog_record<FileSearch>(dialog);
    if (auto folder = ui_choose_folder(dialog, record.folder)) {
        record.folder = chosen_folder = *folder;
        ui_set_text(dialog, id_file_search_folder, *folder);
        show_found(dialog, {});
    }
}

static void show_as(HWND list, DWORD style)
{
    SetWindowLongA(list, GWL_STYLE, (GetWindowLongA(list, GWL_STYLE) & ~LVS_TYPEMASK) | style);
    InvalidateRect(list, nullptr, TRUE);
}

// ---- Formats

static void show_format_choice(HWND dialog)
{
    const bool any_format = ui_is_checked(dialog, id_any_format);
    const int category = dialog_record<FileSearch>(dialog).format.category;
    const auto row = std::find_if(std::begin(categories), std::end(categories),
                                  [=](const auto& c) { return c.category == category; });
    ui_enable(dialog, id_category, any_format);
    ui_show(dialog, id_category_picture, !any_format);
    const char* picture = row == std::end(categories) ? "BT_GRAY" : row->picture;
    ui_set_painter(GetDlgItem(dialog, id_category_picture),
                   [=](HDC dc, const RECT& area) { ui_draw_picture(dc, picture, area); });
    show_found(dialog, {});
}

static void choose_format(HWND dialog)
{
    const auto sheet = fmt_choose_sheet(dialog);
    if (!sheet)
        return;
    dialog_record<FileSearch>(dialog).format = sheet->format;
    ui_set_checked(dialog, id_any_format, false);
    ui_set_checked(dialog, id_current_format, true);
    show_format_choice(dialog);
}

// ---- Labels of found files

static void show_labels_of_files(HWND dialog)
{
    const std::vector<FileListEntry> files = file_some_selected(dialog_record<FileSearch>(dialog).results);
    if (files.empty())
        return;
    std::vector<JobLabel> labels;
    std::vector<std::string> unreadable;
    {
        LongWork work(dialog, txt::suche_in_dateien, txt::suche_abgebrochen);
        show_labels(dialog, {});
        const int total = static_cast<int>(files.size());
        for (int i = 0; i < total && work.go_on(i, total); ++i)
            if (!prt_add_file_labels(labels, files[i].path(), i))
                unreadable.push_back(files[i].path());
        show_labels(dialog, std::move(labels));
    }
    if (!unreadable.empty())
        ui_message(dialog, ui_string(txt::kann_datei_nicht_laden) + ui_list_names(unreadable));
}

static bool labels_marked(HWND dialog)
{
    if (CKTBLGetSelectionSize(GetDlgItem(dialog, id_found_labels)) > 0)
        return true;
    ui_message(dialog, txt::bitte_markieren_sie_einen_aufkleber);
    return false;
}

// Where the series of a label go on after the last one of the sheet there is nothing stored.
static std::vector<StoredLabel> stored_labels(const std::vector<JobLabel>& marked)
{
    std::vector<StoredLabel> labels;
    for (const auto& [design, path, row, copies, back] : marked)
        if (const int number = atoi(row.position.c_str()); number > 0 && row.position[0] != '+')
            labels.push_back({path, number - 1});
    return labels;
}

// Numbers told one row after the other belong together; a marked row without one is meant alone.
static void print_labels(HWND dialog)
{
    JobGrid& grid = dialog_record<FileSearch>(dialog).labels;
    if (std::ranges::all_of(prt_marked_labels(grid), [](const JobLabel& label) { return label.copies.has_value(); }))
        prt_mark_counted_labels(grid);
    if (labels_marked(dialog))
        prt_show_job_print_dialog(dialog, prt_marked_labels(grid));
}

static void mark_all(HWND grid)
{
    CKTBLSetSelection(grid, {1, 1, CKTBLGetColumnCount(grid), CKTBLGetRowCount(grid)});
    SetFocus(grid);
}

// A press on a marked row leaves the marks, so that all of them can be used. One on its number means this row alone:
// the user may type another there.
static LRESULT CALLBACK MyTabelleSuchProc(HWND grid, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    if (message == WM_LBUTTONDOWN && !(wparam & (MK_CONTROL | MK_SHIFT))) {
        const auto cell = CKTBLHitTest(grid, mouse_point(lparam));
        const std::vector<int> rows = CKTBLGetSelectedRows(grid);
        if (cell && cell->column != job_column::copies && rows.size() > 1 &&
            std::find(rows.begin(), rows.end(), cell->row) != rows.end())
            return 0;
    }
    return DefSubclassProc(grid, message, wparam, lparam);
}

// ---- The dialog

static void set_up(HWND dialog)
{
    auto& record = dialog_record<FileSearch>(dialog);
    record.toolbar = ui_add_toolbar(dialog, MAKEINTRESOURCEA(408), txt::verzeichnis_waehlen_datei_oeffnen, buttons);
    ui_set_text(dialog, id_file_search_folder, record.folder);
    file_offer_all_kinds(GetDlgItem(dialog, id_file_search_kind), kinds, &LabelFileKind::title);
    for (const auto& category : categories)
        add_to_list(dialog, id_category, category.title);
    ui_choose_row(GetDlgItem(dialog, id_category), 0);
    ui_set_checked(dialog, id_any_format, true);
    ui_set_checked(dialog, id_with_subfolders, with_subfolders);
    file_init_result_list(record.results, GetDlgItem(dialog, id_results));
    ui_let_enter_open(record.results.window);
    record.labels.window = GetDlgItem(dialog, id_found_labels);
    SetWindowSubclass(record.labels.window, MyTabelleSuchProc, 1, 0);
    dbs_type_copies_into(record.labels.window, id_file_search_copies);
    SendMessageA(dialog, DM_SETDEFID, id_start_file_search, 0);
    show_format_choice(dialog);
    ui_focus(dialog, id_file_search_text);
}

static void open_found(HWND dialog)
{
    auto& record = dialog_record<FileSearch>(dialog);
    const std::vector<FileListEntry> files = file_some_selected(record.results);
    if (files.empty())
        return;
    record.opened = files.front().path();
    EndDialog(dialog, IDOK);
}

static void on_command(HWND dialog, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    auto& record = dialog_record<FileSearch>(dialog);
    switch (control) {
    case id_start_file_search:
        return search_for_text(dialog);
    case id_all_files:
        return search(dialog, "");
    case id_with_subfolders:
        with_subfolders = ui_is_checked(dialog, id_with_subfolders);
        return;
    case id_any_format:
    case id_current_format:
        return show_format_choice(dialog);
    case id_as_list:
        return show_as(record.results.window, LVS_LIST);
    case id_as_report:
        return show_as(record.results.window, LVS_REPORT);
    case id_show_labels:
        return show_labels_of_files(dialog);
    case id_file_search_mark_all:
        return mark_all(record.labels.window);
    case id_file_search_copies:
        prt_ask_for_copies(dialog, record.labels);
        return;
    case id_file_search_change:
        if (const auto marked = prt_marked_labels(record.labels);
            labels_marked(dialog) && prt_labels_are_as_seen(dialog, marked) &&
            doc_show_search_change_dialog(dialog, stored_labels(marked), ui_get_text(dialog, id_file_search_text),
                                          ui_is_checked(dialog, id_match_case))) {
            show_labels(dialog, {});
            ui_focus(dialog, id_results);
        }
        return;
    case command_folder:
        return choose_folder(dialog);
    case command_open:
        return open_found(dialog);
    case command_print:
        return print_labels(dialog);
    case command_format:
        return choose_format(dialog);
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

static bool on_notice(HWND dialog, NMHDR& notice)
{
    if (notice.idFrom == id_results && notice.code == LVN_COLUMNCLICK)
        file_sort_results(dialog_record<FileSearch>(dialog).results,
                          reinterpret_cast<const NMLISTVIEW&>(notice).iSubItem);
    else if (notice.idFrom == id_results && notice.code == NM_DBLCLK)
        show_labels_of_files(dialog);
    return false;
}

void file_show_search_dialog(HWND owner)
{
    FileSearch record;
    record.folder = file_first_folder(owner, chosen_folder);
    if (record.folder != chosen_folder && !with_subfolders)
        record.folder = file_last_folder();
    record.format = g_open.document.format;
    if (run_dialog(owner, "FileSuch", dialog_procedure<look, set_up, on_command, on_notice>, &record) == IDOK)
        file_open_document(record.opened);
}
