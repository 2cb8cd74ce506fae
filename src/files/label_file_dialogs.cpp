#include "files/label_file_dialogs.h"

#include <array>
#include <utility>
#include <vector>

#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/label_file_kinds.h"
#include "doc/named_files.h"
#include "doc/open_document.h"
#include "files/document_files.h"
#include "files/element_import.h"
#include "files/label_preview.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/controls/files.h"
#include "ui/dialog_parts.h"
#include "ui/file_dialog.h"
#include "ui/file_errors.h"
#include "ui/list_rows.h"
#include "ui/questions.h"

static constexpr DialogLook open_look = {
    .position_key = "LoadDialog", .help_page = "Datei_laden.htm", .movie = "IM0103.SCM"};
static constexpr DialogLook template_look = {
    .position_key = "LoadDialog", .help_page = "VariableDialogbox___Vorlage_laden.htm", .movie = "IM0120.SCM"};
static constexpr DialogLook import_look = {
    .position_key = "LoadDialog", .help_page = "aus_Datei_importieren.htm", .movie = "IM041001.SCM"};
static constexpr DialogLook delete_look = {
    .position_key = "LoadDialog", .help_page = "Datei_löschen.htm", .movie = "IM0111.SCM"};
static constexpr DialogLook save_look = {
    .position_key = "SaveDialog", .help_page = "Datei_speichern_unter.htm", .movie = "IM0104.SCM"};

// ---- What is marked is shown

struct LabelDialog {
    const DialogLook& look;
    int confirm;
    PreviewedFile marked = nullptr;
};
static bool with_preview = true;  // as long as the program runs

static void list_labels(HWND page, const PreviewedFile& file)
{
    const int count = file ? static_cast<int>(file->labels.size()) : 0;
    ui_clear_rows(GetDlgItem(page, id_label_of_sheet));
    for (int label = 0; label < count && count > 1; ++label) {
        const std::string text = fill_in("%d. %s", {std::to_string(label + 1), ui_string(txt::aufkleber_karte)});
        ui_add_row(GetDlgItem(page, id_label_of_sheet), text);
    }
    ui_enable(page, id_label_of_sheet, count > 1);
}

static void doc_preview_file(HWND page)
{
    auto& dialog = dialog_record<LabelDialog>(page);
    const std::string path = ui_marked_file(page);
    dialog.marked = with_preview ? file_read_preview(path) : nullptr;
    const bool is_single = doc_is_single_label_file(path);
    list_labels(page, is_single ? nullptr : dialog.marked);
    file_show_preview(GetDlgItem(page, id_label_file_preview), dialog.marked, is_single ? 0 : whole_sheet);
}

static void on_command(HWND page, int control, int notice)
{
    if (control == id_label_file_with_preview) {
        with_preview = ui_is_checked(page, id_label_file_with_preview);
        doc_preview_file(page);
    } else if (control == id_label_of_sheet && notice == CBN_SELCHANGE) {
        file_show_preview(GetDlgItem(page, id_label_file_preview), dialog_record<LabelDialog>(page).marked,
                          ui_chosen_row(GetDlgItem(page, id_label_of_sheet)));
    }
}

static UINT_PTR CALLBACK LabelOpenHookProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (!ui_begin_file_page(page, message, lparam))
        return FALSE;
    const auto& dialog = dialog_record<LabelDialog>(page);
    if (auto done = dialog_look(page, dialog.look, message, wparam, lparam))
        return *done;
    switch (message) {
    case WM_INITDIALOG:
        ui_set_checked(page, id_label_file_with_preview, with_preview);
        doc_preview_file(page);
        return TRUE;
    case WM_COMMAND:
        on_command(page, LOWORD(wparam), HIWORD(wparam));
        return TRUE;
    case WM_NOTIFY:
        if (const UINT code = reinterpret_cast<NMHDR*>(lparam)->code; code == CDN_INITDONE)
            ui_name_file_dialog(page, dialog.confirm, txt::dateiformat);
        else if (code == CDN_SELCHANGE)
            doc_preview_file(page);
    }
    return FALSE;
}

static std::optional<std::string> choose_label_file(HWND owner, FileChoice choice, LabelDialog dialog)
{
    choice.dialog = "LOADDLG32";
    choice.procedure = LabelOpenHookProc;
    choice.record = &dialog;
    return ui_choose_open_file(owner, choice);
}

// ---- Open

// All together first: nobody needs to know in which kind of file a label lies.
static std::string all_kinds_of_labels()
{
    std::string patterns;
    for (const LabelFileKind& kind : label_file_kinds)
        patterns += std::string("*") + kind.extension + ";";
    for (const char* extension : old_label_files)
        patterns += std::string("*") + extension + ";";
    patterns.pop_back();
    constexpr std::array kinds = {kind_label,          kind_sheet,          kind_series,
                                  kind_label_template, kind_sheet_template, kind_form};
    return ui_string(txt::alle_aufkleber) + "|" + patterns + "|" + label_file_filter(kinds) +
           "Lurdo (*.vit)|*.vit;*.vms|Label (*.lab)|*.lab;*.lms|Card (*.car)|*.car|Kuvert (*.kuv)|*.kuv|"
           "CD Label (*.clb)|*.clb|";
}

std::string file_open_by_dialog(HWND owner, bool with_preview)
{
    FileChoice choice;
    choice.title = ui_string(txt::datei_oeffnen);
    choice.filter = all_kinds_of_labels();
    choice.folder = folders.data, choice.last_folder = "Load";
    const auto path = with_preview ? choose_label_file(owner, choice, {open_look, txt::oeffnen_32849})
                                   : ui_choose_open_file(owner, choice);
    return path && file_open_document(*path) ? *path : "";
}

bool doc_open_dsv_file(HWND owner, bool with_preview)
{
    FileChoice choice;
    choice.title = ui_string(txt::vorlage_laden);
    choice.filter = label_file_filter(std::array{kind_sheet_template});
    choice.folder = folders.data, choice.last_folder = "DSVLoad";
    const auto path = with_preview ? choose_label_file(owner, choice, {template_look, txt::oeffnen_32849})
                                   : ui_choose_open_file(owner, choice);
    return path && file_load_document(*path);
}

// ---- Import

bool doc_import_from_file(HWND owner)
{
    FileChoice choice;
    choice.title = ui_string(txt::datei_oeffnen);
    choice.filter = label_file_filter(std::array{kind_label});
    choice.folder = folders.data, choice.last_folder = "Load";
    const auto path = choose_label_file(owner, choice, {import_look, txt::oeffnen_32849});
    if (!path)
        return false;
    LabelFile file = doc_read_label_file(*path);
    if (!file) {
        ui_tell_load_error(owner, *path);
        return false;
    }
    FileFinder search;
    if (doc_complete_opened(file, *path, search).cancelled)
        return false;
    if (doc_has_fields(file.document.elements()))
        search.find_table(file.document, *path);
    search.tell_missing(owner);
    for (ElementRecord& element : file.document.elements())  // what was fixed there takes the new place and size, too
        element.set_state(state_locked, false);
    const bool has_elements = file_take_elements(owner, std::move(file.document));
    if (!has_elements)
        ui_message(owner, txt::nichts_gefunden);
    return has_elements;
}

// ---- Save

static std::vector<int> kinds_to_save(int first)
{
    std::vector<int> kinds = {first};
    for (const int kind : {kind_label, kind_label_template, kind_sheet, kind_sheet_template, kind_series})
        if (kind != first && (kind != kind_series || !g_open.document.database.path.empty()))
            kinds.push_back(kind);
    return kinds;
}

// Among the templates nobody looks for labels, and most users may not write there.
static std::string folder_to_save_in()
{
    const std::string folder = g_open.path.empty() ? ini_read("Path", "Load") : file_home_of_document();
    const bool is_of_templates = lies_in(with_backslash(folder), folders.templates);
    return is_of_templates || !folder_exists(folder) ? folders.data : folder;
}

bool file_save_by_dialog(HWND owner, int kind)
{
    FileChoice choice;
    choice.filter = label_file_filter(kinds_to_save(kind));
    choice.folder = folder_to_save_in();
    choice.name = file_stem(g_open.path);

    const auto path = ui_show_save_dialog(owner, choice, save_look);
    return path && file_may_be_written_again(owner, *path) && file_save_document(*path);
}

// ---- Delete

void file_delete_label_file(HWND owner)
{
    FileChoice choice;
    choice.title = ui_string(txt::datei_loeschen);
    choice.filter = all_kinds_of_labels();
    choice.folder = g_open.path.empty() ? folders.data : app_get_folder(g_open.path);
    choice.last_folder = "Delete";
    const auto path = choose_label_file(owner, choice, {delete_look, txt::loeschen});
    if (!path)
        return;
    const std::string question = ui_string(txt::wollen_sie_die_datei_wirklich_3700) + "\n\n" + app_get_file_name(*path);
    if (ui_may_be_lost(owner, question, txt::datei_loeschen))
        file_delete(owner, *path);
}
