#include "print_jobs/composition_wizard.h"

#include <commctrl.h>

#include <algorithm>
#include <iterator>
#include <span>

#include "doc/label_file_kinds.h"
#include "doc/open_document.h"
#include "files/chosen_files.h"
#include "files/label_folders.h"
#include "format_dialogs/format_selection_dialog.h"
#include "formats/format_lookup.h"
#include "formats/format_strip.h"
#include "formats/own_formats.h"
#include "print/run_files.h"
#include "print_jobs/back_side_dialog.h"
#include "print_jobs/job_contents_page.h"
#include "print_jobs/job_files.h"
#include "strings_main.h"
#include "support/folders.h"
#include "ui/choosers.h"
#include "ui/controls/print.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/list_columns.h"
#include "ui/list_rows.h"
#include "ui/opening_list.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

struct Composition {
    SheetFormat format;
    std::string folder = file_last_folder();
    std::string text = {};  // that listed files contain
    ResultList found = {}, chosen = {};
    bool is_dragging = false;  // found files on their way to the chosen ones
};

static constexpr DialogLook wizard_look = {.position_key = "DruckenGespeichertDialog",
                                           .banner = txt::drucken_4100,
                                           .help_page = "Druckbogen_-_individuell_zusammenstellen.htm",
                                           .movie = "IM011301.SCM"};

// ---- The sheet

static void show_format(HWND page, const SheetFormat& format)
{
    fmt_show_format_strip(GetDlgItem(page, id_composition_format), format.name);
}

static void change_format(HWND page, Composition& composition)
{
    const auto sheet = fmt_choose_sheet(page);
    if (!sheet)
        return;
    if (sheet->format != composition.format && composition.chosen.window)
        file_show_results(composition.chosen, {});  // they lie on the other sheet
    composition.format = sheet->format;
    show_format(page, composition.format);
}

static INT_PTR CALLBACK ComposeFormatPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(page, wizard_look, message, wparam, lparam))
        return *done;
    auto& composition = dialog_record<Composition>(page);
    if (message == WM_INITDIALOG)
        return show_format(page, composition.format), TRUE;
    if (message == WM_COMMAND && LOWORD(wparam) == id_change_format)
        return change_format(page, composition), wizard_focus_next(page), TRUE;
    if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lparam)->code == PSN_SETACTIVE) {
        wizard_offer(page, false, WizardStep::next);
        wizard_focus_next(page);
    }
    return FALSE;
}

// ---- The files

static void list_files(HWND page, Composition& composition)
{
    const WaitCursor wait;
    ui_set_text(page, id_shown_folder, composition.folder);
    ui_set_text(page, id_filter_text, composition.text);
    file_show_results(composition.found,
                      file_walk_folder(composition.folder, chosen_extension(GetDlgItem(page, id_kind)),
                                       {.text = composition.text, .format = &composition.format}));
}

static void set_up_files(HWND page, Composition& composition)
{
    offer_label_file_kinds(GetDlgItem(page, id_kind), std::array{kind_sheet, kind_label}, &LabelFileKind::short_title,
                           g_open.sheet_view ? 0 : 1);  // of the kind that was just designed
    file_init_result_list(composition.found, GetDlgItem(page, id_files));
    file_init_result_list(composition.chosen, GetDlgItem(page, id_chosen));
    for (HWND list : {composition.found.window, composition.chosen.window})
        ui_let_enter_open(list);
    ListView_SetColumnWidth(composition.chosen.window, 0, 140);
    ListView_SetColumnWidth(composition.chosen.window, 1, 220);
    ui_add_column(composition.chosen.window, 2, txt::rueckseite_datei, 140);
    ui_add_column(composition.chosen.window, 3, txt::rueckseite_verzeichnis, 220);
}

static void choose_folder(HWND page, Composition& composition, const std::string& shown_first)
{
    if (const auto folder = ui_choose_folder(page, shown_first)) {
        composition.folder = *folder;
        list_files(page, composition);
    }
}

static void choose_filter(HWND page, Composition& composition)
{
    if (const auto text = prt_show_search_dialog(page, composition.text)) {
        composition.text = *text;
        list_files(page, composition);
    }
}

static void choose_back_side(HWND page, ResultList& chosen, const SheetFormat& format)
{
    const std::vector<FileListEntry> marked = file_some_selected(chosen);
    if (marked.empty())
        return;
    const auto back = prt_show_back_side_dialog(page, format, marked.front().folder);
    if (!back)
        return;
    std::vector<FileListEntry> entries = chosen.entries;
    for (const int row : ui_selected_rows(chosen.window))
        entries[row].back = *back;
    file_show_results(chosen, std::move(entries));
}

static void on_file_command(HWND page, Composition& composition, int control)
{
    switch (control) {
    case id_composition_folder:
        return choose_folder(page, composition, composition.folder);
    case id_composition_data_folder:
        return choose_folder(page, composition, folders.data);
    case id_filter:
        return choose_filter(page, composition);
    case id_add:
        prt_add_chosen_files(composition.found, composition.chosen);
        return;
    case id_composition_remove:
        prt_remove_chosen_files(composition.chosen);
        return;
    case id_back_side:
        return choose_back_side(page, composition.chosen, composition.format);
    }
}

// ---- Files are dragged to the chosen ones; the page has the mouse for so long

static HWND list_below_pointer(const Composition& composition)
{
    POINT pointer;
    GetCursorPos(&pointer);
    HWND window = WindowFromPoint(pointer);
    for (HWND list : {composition.found.window, composition.chosen.window})
        if (window == list || IsChild(list, window))
            return list;
    return nullptr;
}

static void show_drag_cursor(const Composition& composition)
{
    HWND list = list_below_pointer(composition);
    const char* name = !list ? "NOTDROP" : list == composition.chosen.window ? "DROP" : "DRAG";
    SetCursor(LoadCursorA(GetModuleHandleA(nullptr), name));
}

static void on_drag(HWND page, Composition& composition, UINT message)
{
    if (message == WM_MOUSEMOVE)
        return show_drag_cursor(composition);
    const bool is_dropped = message == WM_LBUTTONUP && list_below_pointer(composition) == composition.chosen.window;
    composition.is_dragging = false;  // first: giving the mouse back ends here again
    if (GetCapture() == page)
        ReleaseCapture();
    if (is_dropped)
        prt_add_chosen_files(composition.found, composition.chosen);
}

static void tell_old_measures(HWND page, const Composition& composition)
{
    std::vector<std::string> paths;
    std::ranges::transform(composition.chosen.entries, std::back_inserter(paths), &FileListEntry::path);
    prt_tell_together(page, {prt_old_measures(composition.format.code, paths)});
}

static INT_PTR on_file_notice(HWND page, Composition& composition, const NMHDR& notice)
{
    switch (notice.code) {
    case PSN_SETACTIVE:
        wizard_offer(page, true, WizardStep::next);
        sheet_focus(page, id_files);
        show_format(page, composition.format);
        list_files(page, composition);
        return FALSE;
    case PSN_WIZNEXT:
        if (composition.chosen.entries.empty())
            ui_message(page, txt::bitte_fuegen_sie_eine_datei_hinzu);
        else
            tell_old_measures(page, composition);
        return sheet_answer(page, notice, !composition.chosen.entries.empty());
    case PSN_QUERYCANCEL:
        return sheet_answer(page, notice, composition.chosen.entries.empty() || ui_may_drop_entries(page));
    case LVN_BEGINDRAG:
        if (notice.idFrom == id_files) {
            composition.is_dragging = true;
            SetCapture(page);
        }
        return TRUE;
    case NM_DBLCLK:
        if (reinterpret_cast<const NMITEMACTIVATE&>(notice).iItem >= 0)
            on_file_command(page, composition, notice.idFrom == id_files ? id_add : id_composition_remove);
        return TRUE;
    }
    return FALSE;
}

static INT_PTR CALLBACK ComposeFilesPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(page, wizard_look, message, wparam, lparam))
        return *done;

    auto& composition = dialog_record<Composition>(page);
    switch (message) {
    case WM_INITDIALOG:
        return set_up_files(page, composition), TRUE;
    case WM_COMMAND:
        if (LOWORD(wparam) == id_kind && HIWORD(wparam) == CBN_SELCHANGE)
            list_files(page, composition);
        else if (HIWORD(wparam) == BN_CLICKED)
            on_file_command(page, composition, LOWORD(wparam));
        return TRUE;
    case WM_NOTIFY:
        return on_file_notice(page, composition, *reinterpret_cast<NMHDR*>(lparam));
    case WM_MOUSEMOVE:
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
        if (composition.is_dragging)
            on_drag(page, composition, message);
        return TRUE;
    }
    return FALSE;
}

// ---- The wizard

// `before`: what the user said of them before he went back
static std::vector<JobLabel> labels_of_chosen(const Composition& composition, LabelJob before,
                                              std::vector<std::string>& unreadable)
{
    std::vector<JobLabel> labels;
    for (const FileListEntry& file : composition.chosen.entries) {
        const size_t first = labels.size();
        if (!prt_add_job_labels(labels, file.path(), before, 1))
            unreadable.push_back(file.path());
        for (JobLabel& label : std::span(labels).subspan(first))
            label.back = file.back;
    }
    return labels;
}

// The open label, whose format is proposed, may have the measures from before its own format was corrected.
static SheetFormat with_corrections(const SheetFormat& format)
{
    if (!format.is_own())
        return format;
    fmt_load_own_library();  // a colleague may have done that
    const auto present = fmt_select_by_code(fmt_settings_key(format.code, format.name), kind_label);
    return present ? present->format : format;
}

void prt_show_composition_wizard(HWND owner, const SheetFormat& format)
{
    Composition composition = {with_corrections(format)};
    JobContents contents = {.look = wizard_look};
    contents.list = [&](std::vector<std::string>& unreadable) {
        contents.format = composition.format.code;
        return labels_of_chosen(composition, prt_job_of(contents.grid.labels), unreadable);
    };
    const SheetPage pages[] = {{"#2017", 0, ComposeFormatPageProc},
                               {"#2018", 0, ComposeFilesPageProc},
                               prt_job_contents_page(contents, "#2019", 0)};
    run_wizard(owner, txt::drucken_650, pages, 0, &composition);
}
