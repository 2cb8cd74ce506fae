#include "files/format_change_wizard.h"

#include <commctrl.h>

#include <algorithm>
#include <optional>

#include "database/document_link.h"
#include "doc/label_file_kinds.h"
#include "doc/open_document.h"
#include "files/change_files.h"
#include "files/chosen_files.h"
#include "files/result_list.h"
#include "format_dialogs/format_change.h"
#include "format_dialogs/format_change_dialog.h"
#include "format_dialogs/format_selection_dialog.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/message.h"
#include "ui/choosers.h"
#include "ui/controls/files.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/property_sheet.h"
#include "ui/questions.h"

constexpr DialogLook page_look = {.position_key = "FormatwechselDialog",
                                  .banner = txt::formatwechsel,
                                  .help_page = "gespeichertes_Format_nachträglich_wechseln.htm",
                                  .movie = "IM0106.SCM"};

namespace {
struct FormatWizard {
    SheetFormat from = g_open.document.format;
    std::optional<Document> to;  // an empty document on the new sheet
    std::string folder = folders.data, text;
    ResultList files;
};

void show_names(HWND page)
{
    const auto& wizard = dialog_record<FormatWizard>(page);
    fmt_show_format_names(GetDlgItem(page, id_names), wizard.from.name, wizard.to ? wizard.to->format.name : "");
}

// ---- The two formats

enum class Side { from, to };

template <Side side>
void choose_format(HWND page)
{
    auto& wizard = dialog_record<FormatWizard>(page);
    if (auto sheet = fmt_choose_sheet(page)) {
        if (side == Side::from)
            wizard.from = sheet->format;
        else
            wizard.to = std::move(sheet);
    }
    show_names(page);
}

bool has_two_formats(HWND page)
{
    const auto& wizard = dialog_record<FormatWizard>(page);
    if (!wizard.to)
        choose_format<Side::to>(page);
    // Labels on an own format may still lie as they did before it was corrected.
    if (wizard.to && (wizard.to->format.is_own() || wizard.to->format.name != wizard.from.name))
        return true;
    MessageBeep(0);
    return false;
}

template <Side side>
INT_PTR CALLBACK format_page_proc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(page, page_look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG)
        return TRUE;
    if (message == WM_COMMAND && LOWORD(wparam) == id_choose_format)
        return choose_format<side>(page), wizard_focus_next(page), TRUE;
    if (message != WM_NOTIFY)
        return FALSE;
    const auto& notice = *reinterpret_cast<NMHDR*>(lparam);
    if (notice.code == PSN_SETACTIVE)
        show_names(page), wizard_offer(page, side == Side::to, WizardStep::next);
    else if (notice.code == PSN_WIZNEXT)
        return sheet_answer(page, notice, side == Side::from || has_two_formats(page));
    return FALSE;
}

// ---- The files

void list_files(HWND page)
{
    auto& wizard = dialog_record<FormatWizard>(page);
    ui_set_text(page, id_folder, wizard.folder);
    ui_set_text(page, id_format_change_text, wizard.text);
    file_show_results(wizard.files, file_walk_folder(wizard.folder, chosen_extension(GetDlgItem(page, id_kind)),
                                                     {.text = wizard.text, .format = &wizard.from}));
}

void set_up_files(HWND page)
{
    auto& wizard = dialog_record<FormatWizard>(page);
    file_init_result_list(wizard.files, GetDlgItem(page, id_files));
    ListView_SetColumnWidth(wizard.files.window, 0, 150);
    offer_label_file_kinds(GetDlgItem(page, id_kind), std::array{kind_sheet, kind_label}, &LabelFileKind::short_title,
                           1);
    ui_set_text(page, id_target, wizard.folder);
    ui_enable(page, id_format_change_suffix, false);
}

std::vector<FileToChange> marked_files(HWND page)
{
    const std::string folder = ui_get_text(page, id_target);
    const std::string suffix = ui_is_checked(page, id_append) ? ui_get_text(page, id_format_change_suffix) : "";
    std::vector<FileToChange> files;
    for (const FileListEntry& entry : file_selected_results(dialog_record<FormatWizard>(page).files))
        files.push_back({entry.path(), join_path(folder, file_stem(entry.name) + suffix + file_extension(entry.name))});
    return files;
}

// Files that are carried over in their own place are meant to be replaced.
bool may_replace_others(HWND page, const std::vector<FileToChange>& files)
{
    const bool any = std::ranges::any_of(files, [](const FileToChange& file) {
        return !equal_ignoring_case(file.path, file.saved_as) && file_exists(file.saved_as);
    });
    return !any || ui_may_be_lost(page, txt::den_dateinamen_gibt_es_schon_moechten_32721, txt::hinweis);
}

// False: there is something left to do.
bool fmt_convert_selected_files(HWND page)
{
    const auto& wizard = dialog_record<FormatWizard>(page);
    const std::vector<FileToChange> files = marked_files(page);
    if (files.empty()) {
        ui_message(page, wizard.files.entries.empty() ? txt::bitte_fuegen_sie_eine_datei_hinzu
                                                      : txt::bitte_markieren_sie_eine_datei);
        return false;
    }
    if (!may_replace_others(page, files))
        return false;
    const FileChanges changes = file_change_each(page, files, [&](Document& document, const std::string&) {
        if (!fmt_name_lost_labels(document, wizard.to->format).empty())
            return Change{false, ui_string(txt::hat_mehr_aufkleber_als_das)};
        if (!fmt_has_room_for_elements(document, wizard.to->format))
            return Change{false, ui_string(txt::hat_mehr_elemente_als_ein)};
        dbs_find_fields(document);  // some are barcodes
        document = fmt_convert_document(std::move(document), *wizard.to);
        return Change{true};
    });
    if (changes.changed == static_cast<int>(files.size())) {
        ui_message(page, txt::format_erfolgreich_konvertiert_bitte);
        return true;
    }
    file_tell_changes(page, changes);
    list_files(page);
    return false;
}

void choose_source(HWND page, const std::string& shown_first)
{
    const auto folder = ui_choose_folder(page, shown_first);
    if (!folder)
        return;
    std::string& source = dialog_record<FormatWizard>(page).folder;
    if (ui_get_text(page, id_target) == source)  // files stay in their folder until the user names another one
        ui_set_text(page, id_target, *folder);
    source = *folder;
    list_files(page);
}

void on_file_command(HWND page, int control, int code)
{
    auto& wizard = dialog_record<FormatWizard>(page);
    switch (control) {
    case id_choose_folder:
        return choose_source(page, wizard.folder);
    case id_choose_managed:
        return choose_source(page, folders.data);
    case id_filter:
        if (const auto text = prt_show_search_dialog(page, wizard.text))
            wizard.text = *text, list_files(page);
        return;
    case id_kind:
        if (code == CBN_SELCHANGE)
            list_files(page);
        return;
    case id_append:
        ui_enable(page, id_format_change_suffix, ui_is_checked(page, id_append));
        return;
    case id_format_change_choose_target:
        return ui_browse_folder_to_control(page, id_target);
    case id_choose_managed_target:
        if (const auto folder = ui_choose_folder(page, folders.data))
            ui_set_text(page, id_target, *folder);
    }
}

bool on_files_notice(HWND page, NMHDR& notice)
{
    if (notice.code == PSN_SETACTIVE)
        show_names(page), list_files(page), wizard_offer(page, true, WizardStep::finish);
    else if (notice.code == PSN_WIZFINISH)
        return sheet_answer(page, notice, fmt_convert_selected_files(page));
    else if (notice.code == LVN_COLUMNCLICK)
        file_sort_results(dialog_record<FormatWizard>(page).files,
                          reinterpret_cast<const NMLISTVIEW&>(notice).iSubItem);
    return false;
}

constexpr SheetPage pages[] = {
    {"#2020", txt::auswahl_formate_260, format_page_proc<Side::from>},
    {"#2021", txt::auswahl_formate_260, format_page_proc<Side::to>},
    {"#2022", txt::format_aendern, dialog_procedure<page_look, set_up_files, on_file_command, on_files_notice>}};
}  // namespace

void fmt_show_format_change_wizard(HWND owner)
{
    FormatWizard wizard;
    run_wizard(owner, txt::auswahl_formate_260, pages, 0, &wizard);
}
