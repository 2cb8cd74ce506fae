#include "format_dialogs/format_chooser.h"

#include <windowsx.h>

#include <algorithm>

#include "barcode/series.h"
#include "canvas/canvas_state.h"
#include "canvas/work_windows.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "doc/saved_state.h"
#include "doc/undo.h"
#include "format_dialogs/chooser_window.h"
#include "formats/format_lookup.h"
#include "formats/own_formats.h"
#include "formats/product.h"
#include "formats/recent_formats.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/handles.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/controls/formats.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/questions.h"

using namespace chooser_id;

// As the user has last set it; sheets of one label and of several parts know better.
static bool wants_whole_sheet = false;

// ---- The document behind the dialog

static void show_document(FormatChooser& chooser, bool with_template)
{
    chooser.template_shown = with_template;
    canvas_hide_windows(false);
    RedrawWindow(g_canvas.desk, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN);
}

static void open_candidate(FormatChooser& chooser)
{
    const HWND focus = GetFocus();
    fmt_open_candidate(*chooser.candidate, ui_is_checked(chooser.dialog, id_larger_surface),
                       ui_is_checked(chooser.dialog, id_whole_sheet));
    show_document(chooser, false);
    SetFocus(focus);
}

// ---- Templates

// A brand without templates for these measures takes those of sheets that have no brand.
static std::string find_templates(const std::string& subfolder)
{
    const std::string all = folders.templates.substr(0, folders.templates.find_last_not_of('\\') + 1);
    const std::string measures = subfolder.substr(subfolder.rfind('\\') + 1);
    return folder_exists(all + subfolder) ? all + subfolder : all + "\\Standard\\" + measures;
}

static void list_templates(FormatChooser& chooser, const std::string& subfolder)
{
    const std::string folder = find_templates(subfolder);
    HWND list = GetDlgItem(chooser.dialog, id_templates);
    if (folder == chooser.template_folder) {
        ListBox_SetCurSel(list, -1);
        return;
    }
    ListBox_ResetContent(list);
    chooser.template_folder = folder;
    for (const FolderEntry& entry : list_folder(folder, "*.dv1"))
        if (!entry.is_folder && !subfolder.empty())  // above lie those of no format
            ListBox_AddString(list, file_stem(entry.name).c_str());
    const bool any = ListBox_GetCount(list) > 0;
    EnableWindow(list, any);
    ui_enable(chooser.dialog, id_take_template, any);
}

static std::string selected_template(const FormatChooser& chooser)
{
    HWND list = GetDlgItem(chooser.dialog, id_templates);
    const int row = ListBox_GetCurSel(list);
    if (row < 0)
        return "";
    std::string name(ListBox_GetTextLen(list, row) + 1, '\0');
    name.resize(std::max(ListBox_GetText(list, row, name.data()), 0));
    return name;
}

static std::string template_path(const FormatChooser& chooser)
{
    return join_path(chooser.template_folder, selected_template(chooser) + ".dv1");
}

// A template is a single label, whose series go on over the sheet.
static void fill_whole_sheet(const FormatChooser& chooser)
{
    if (ui_is_checked(chooser.dialog, id_whole_sheet))
        ser_spread_all(g_open.document);
}

static void preview_template(FormatChooser& chooser)
{
    if (selected_template(chooser).empty())
        return;
    const HWND focus = GetFocus();
    if (fmt_preview_template(template_path(chooser), chooser.candidate,
                             ui_is_checked(chooser.dialog, id_whole_sheet))) {
        fill_whole_sheet(chooser);
        show_document(chooser, true);
    }
    SetFocus(focus);
    ui_repaint(chooser.dialog, id_format_picture);
}

static void end_with_choice(FormatChooser& chooser)
{
    const SheetFormat& format = g_open.document.format;
    undo_clear_all();  // those of the document before
    fmt_add_recent_format(fmt_settings_key(format.code, format.name));
    chooser.chosen = true;
    EndDialog(chooser.dialog, IDOK);
}

static void take_selected_template(FormatChooser& chooser)
{
    if (selected_template(chooser).empty()) {
        ui_message(chooser.dialog, txt::bitte_markieren_sie_eine_datei);
        return;
    }
    const bool sheet_view = ui_is_checked(chooser.dialog, id_whole_sheet);
    if (fmt_load_template_document(template_path(chooser), chooser.candidate, sheet_view)) {
        fill_whole_sheet(chooser);
        end_with_choice(chooser);
    }
}

// ---- Choosing

static void update_sheet_options(const FormatChooser& chooser)
{
    const SheetFormat format = chooser.candidate ? chooser.candidate->format : SheetFormat();
    const bool may_enlarge = chooser.candidate && fmt_may_enlarge_surface(format);
    ui_enable(chooser.dialog, id_larger_surface, may_enlarge);
    ui_set_checked(chooser.dialog, id_larger_surface, may_enlarge && g_wants_larger_surface);
    const bool single = format.columns * format.rows + format.extra_labels == 1;
    const bool has_parts = !fmt_product(format.code).parts.empty();  // which only the whole sheet shows
    ui_enable(chooser.dialog, id_whole_sheet, !single);
    ui_set_checked(chooser.dialog, id_whole_sheet, !single && (has_parts || wants_whole_sheet));
}

void fmt_preview_list_item(FormatChooser& chooser, const FormatListItem* item)
{
    chooser.template_shown = false;
    if (item) {
        chooser.candidate = {item->sheet_format(), format_list_groups()[item->list_group].doc_kind};
        list_templates(chooser, item->template_subfolder);
    } else {
        chooser.candidate.reset();
        list_templates(chooser, "");
    }
    update_sheet_options(chooser);
    ui_repaint(chooser.dialog, id_format_picture);
}

// A template that is looked at comes again for the next format when that has one of the same name.
static void on_row_selected(FormatChooser& chooser)
{
    const std::string shown = selected_template(chooser), folder = chooser.template_folder;
    fmt_preview_list_item(chooser, fmt_selected_item(chooser.list));
    if (!shown.empty() && folder == chooser.template_folder &&
        ListBox_SelectString(GetDlgItem(chooser.dialog, id_templates), -1, shown.c_str()) >= 0)
        preview_template(chooser);
    else if (chooser.candidate)
        open_candidate(chooser);
}

bool fmt_take_candidate(FormatChooser& chooser)
{
    if (!chooser.candidate) {
        ui_message(chooser.dialog, txt::bitte_markieren_sie_ein_format);
        return false;
    }
    if (!g_format_printer.accept_losses(chooser.dialog, chooser.candidate->format))
        return false;
    open_candidate(chooser);
    end_with_choice(chooser);
    return true;
}

bool fmt_take_marked(FormatChooser& chooser)
{
    const HWND focus = GetFocus();
    if (focus == chooser.list.window)
        fmt_take_candidate(chooser);
    else if (focus == GetDlgItem(chooser.dialog, id_templates))
        take_selected_template(chooser);
    else
        return false;
    return true;
}

// The main window already shows the format that he has marked: he may think that this is enough.
static bool wants_marked_format(const FormatChooser& chooser)
{
    const auto key = [](const SheetFormat& format) { return fmt_settings_key(format.code, format.name); };
    const std::string shown = key(g_open.document.format);
    if (chooser.is_for_upkeep || !chooser.candidate || key(chooser.candidate->format) != shown ||
        key(chooser.format_before) == shown)
        return false;
    const int question = chooser.sheet_only ? txt::format_uebernehmen_frage : txt::mit_format_neu_beginnen;
    return ui_ask_yes_no(chooser.dialog, fill_in(question, {fmt_shown_name(chooser.candidate->format.name)}),
                         txt::auswahl_formate_260);
}

static void close(FormatChooser& chooser)
{
    if (!wants_marked_format(chooser))
        EndDialog(chooser.dialog, IDCANCEL);
    else if (chooser.template_shown)
        take_selected_template(chooser);
    else
        fmt_take_candidate(chooser);
}

// ---- Messages

static void show_list_menu(FormatChooser& chooser, int column)
{
    const UniqueMenu menu(LoadMenuA(GetModuleHandleA(nullptr), "IDR_MENU_AUSW"));
    POINT pointer;
    GetCursorPos(&pointer);
    const int command = TrackPopupMenu(GetSubMenu(menu.get(), 0), TPM_RETURNCMD | TPM_RIGHTBUTTON, pointer.x, pointer.y,
                                       0, chooser.dialog, nullptr);
    if (command == sort)
        fmt_sort_list_as_clicked(chooser.list, std::max(column, 0));
    else if (command)
        PostMessageA(chooser.dialog, WM_COMMAND, command, 0);
}

static std::optional<INT_PTR> on_list_notice(FormatChooser& chooser, NMHDR& notice)
{
    if (const auto answer = fmt_list_notify(chooser.list, notice)) {
        SetWindowLongPtrA(chooser.dialog, DWLP_MSGRESULT, *answer);
        return TRUE;
    }
    switch (notice.code) {
    case LVN_ITEMCHANGED: {
        const auto& change = reinterpret_cast<const NMLISTVIEW&>(notice);
        if (change.uNewState & ~change.uOldState & LVIS_SELECTED)
            on_row_selected(chooser);
        return TRUE;
    }
    case NM_RCLICK:
        show_list_menu(chooser, reinterpret_cast<const NMITEMACTIVATE&>(notice).iSubItem);
        return TRUE;
    case LVN_ITEMACTIVATE:
        fmt_take_candidate(chooser);
        return TRUE;
    }
    return std::nullopt;
}

static std::optional<INT_PTR> on_command(FormatChooser& chooser, int control, int code)
{
    switch (control) {
    case id_print_area:
        chooser.shown_margins = {};
        if (ui_is_checked(chooser.dialog, id_print_area))
            chooser.shown_margins = g_format_printer.margins(chooser.dialog).value_or(PrinterMargins());
        ui_repaint(chooser.dialog, id_format_picture);
        return TRUE;
    case id_larger_surface:
    case id_whole_sheet: {
        bool& wanted = control == id_whole_sheet ? wants_whole_sheet : g_wants_larger_surface;
        wanted = ui_is_checked(chooser.dialog, control);
        if (chooser.candidate && !chooser.template_shown)
            open_candidate(chooser);
        return TRUE;
    }
    case id_templates:
        if (code == LBN_SELCHANGE)
            preview_template(chooser);
        else if (code == LBN_DBLCLK)
            take_selected_template(chooser);
        return TRUE;
    case id_take_template:
        take_selected_template(chooser);
        return TRUE;
    case take:
        fmt_take_candidate(chooser);
        return TRUE;
    case IDCANCEL:
        close(chooser);
        return TRUE;
    }
    return std::nullopt;
}

bool fmt_run_chooser(HWND owner, const char* dialog, DLGPROC procedure, const FormatChooser& chooser, void* record)
{
    const KeptDocument before;
    const bool was_hidden = g_canvas.work_hidden;
    canvas_hide_windows(true);
    run_dialog(owner, dialog, procedure, record);
    if (chooser.chosen) {
        const bool is_in_use = !before.open.path.empty() && doc_has_table_values(before.open.document);
        if (DatabaseLink& link = g_open.document.database; link.path.empty() && !is_in_use)
            link = before.open.document.database;  // many open their table first and then choose the sheet
        doc_note_saved();
    } else {
        doc_put_back(before);
    }
    canvas_hide_windows(was_hidden);
    return chooser.chosen;
}

void fmt_set_up_chooser(FormatChooser& chooser, HWND dialog)
{
    chooser.dialog = dialog;
    chooser.format_before = g_open.document.format;
    fmt_load_own_library();  // colleagues may have changed it
    chooser.list.items = fmt_list_all_formats();
    fmt_set_up_list(chooser.list, GetDlgItem(dialog, id_formats));
    ui_set_checked(dialog, id_whole_sheet, wants_whole_sheet);
    if (chooser.sheet_only)
        for (const int control : {id_templates, id_take_template})
            ui_show(dialog, control, false);
    fmt_set_up_chooser_window(chooser);
    fmt_preview_list_item(chooser, nullptr);
}

std::optional<INT_PTR> fmt_chooser_message(FormatChooser& chooser, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_NOTIFY: {
        NMHDR& notice = *reinterpret_cast<NMHDR*>(lparam);
        return notice.idFrom == id_formats && chooser.dialog ? on_list_notice(chooser, notice) : std::nullopt;
    }
    case WM_COMMAND:
        return on_command(chooser, LOWORD(wparam), HIWORD(wparam));
    case WM_DESTROY:
        fmt_save_list_columns(chooser.list);
        return std::nullopt;
    }
    return std::nullopt;
}
