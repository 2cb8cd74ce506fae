#include "files/search_change_dialog.h"

#include <algorithm>

#include "doc/complete_elements.h"
#include "doc/label_file.h"
#include "doc/label_file_kinds.h"
#include "doc/open_document.h"
#include "doc/undo.h"
#include "files/change_files.h"
#include "files/document_files.h"
#include "files/file_manager.h"
#include "files/text_replacement.h"
#include "strings_main.h"
#include "ui/controls/files.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"
#include "ui/name_dialog.h"

static constexpr DialogLook look = {.position_key = "SucheChgDialog",
                                    .title = txt::aendern_32798,
                                    .banner = txt::suche,
                                    .help_page = "Datei_suche_-_Text_ändern.htm",
                                    .movie = "ID010502.SCM"};

struct SearchChange {
    const std::vector<StoredLabel>& labels;
    std::string text;
    bool match_case;
    bool changed = false;
};

static bool years_chosen(HWND dialog) { return ui_chosen_row(GetDlgItem(dialog, id_search_change_kind)) == 1; }

static void suit_fields(HWND dialog)
{
    for (const int field : {id_search_change_from, id_search_change_to})
        if (years_chosen(dialog)) {
            ui_attach_numeric_edit(dialog, field, {4, false, true, 0, 9999});
        } else {
            ui_detach_numeric_edit(dialog, field);
            SendDlgItemMessageA(dialog, field, EM_LIMITTEXT, max_text_length, 0);
        }
}

static void set_up(HWND dialog)
{
    const auto& record = dialog_record<SearchChange>(dialog);
    for (const int kind : {txt::text_32955, txt::jahrgang})
        ui_add_row(GetDlgItem(dialog, id_search_change_kind), ui_string(kind));
    ui_choose_row(GetDlgItem(dialog, id_search_change_kind), 0);
    suit_fields(dialog);
    ui_set_text(dialog, id_search_change_from, record.text);
    ui_set_text(dialog, id_search_change_to, record.text);
    ui_set_checked(dialog, id_match_case, record.match_case);
    ui_focus(dialog, id_search_change_to);
}

// Each file once, in the order of the labels
static std::vector<FileToChange> files_of(const std::vector<StoredLabel>& labels)
{
    std::vector<FileToChange> files;
    for (const StoredLabel& label : labels)
        if (std::ranges::find(files, label.path, &FileToChange::path) == files.end())
            files.push_back({label.path, label.path});
    return files;
}

// The user names the new file where he saves all others.
static bool save_as_new(HWND owner, Document document, const std::string& path)
{
    const UndoPause pause;
    const KeptDocument before;
    complete_elements(document, "");  // its files were found when it was changed
    const bool sheet_view = doc_opens_as_sheet(document, path);
    doc_show(std::move(document), path, sheet_view);
    const bool saved = file_save_manager(owner, label_file_kind(path, kind_sheet));
    const std::string saved_as = g_open.path;
    doc_put_back(before);
    if (saved && equal_ignoring_case(saved_as, before.open.path) && !before.open.modified)
        file_load_document(saved_as);  // the user has replaced what is open
    return saved;
}

// Gives the number of changed files.
static int save_each_as_new(HWND dialog, const std::vector<FileToChange>& files, const DocumentChange& change)
{
    FileChanges noted;
    bool found = false;
    for (const FileToChange& file : files)
        if (auto changed = file_change_document(file.path, change, noted)) {
            found = true;
            noted.changed += save_as_new(dialog, std::move(*changed), file.path);
        }
    if (!found || !noted.failures.empty() || !noted.lacking_room.empty())
        file_tell_changes(dialog, noted);
    return noted.changed;
}

static int change_labels(HWND dialog, TextReplacement replacement)
{
    const std::vector<StoredLabel>& labels = dialog_record<SearchChange>(dialog).labels;
    const auto change = [&](Document& document, const std::string& path) {
        std::vector<int> in_file;
        for (const StoredLabel& label : labels)
            if (label.path == path)
                in_file.push_back(label.label);
        return file_replace_on_labels(document, in_file, replacement);
    };
    const std::vector<FileToChange> files = files_of(labels);
    if (!file_settle_numbers(dialog, files, change, replacement))
        return 0;
    if (ui_is_checked(dialog, id_search_change_new_name))
        return save_each_as_new(dialog, files, change);
    const FileChanges changes = file_change_each(dialog, files, change);
    file_tell_changes(dialog, changes);
    return changes.changed;
}

static void on_ok(HWND dialog)
{
    const auto from = ui_read_text(dialog, id_search_change_from);
    const auto to = from ? ui_read_text(dialog, id_search_change_to) : std::nullopt;
    if (!to)
        return;
    TextReplacement replacement;
    replacement.from = *from, replacement.to = *to;
    replacement.kind = years_chosen(dialog) ? ElementKind::year : ElementKind::text;
    replacement.match_case = ui_is_checked(dialog, id_match_case);
    if (change_labels(dialog, replacement) == 0)
        return;  // the user looks for something else
    dialog_record<SearchChange>(dialog).changed = true;
    EndDialog(dialog, IDOK);
}

static void on_command(HWND dialog, int control, int notice)
{
    if (control == id_search_change_kind && notice == CBN_SELCHANGE)
        suit_fields(dialog);
    else if (control == IDOK)
        on_ok(dialog);
    else if (control == IDCANCEL)
        EndDialog(dialog, IDCANCEL);
}

bool doc_show_search_change_dialog(HWND owner, const std::vector<StoredLabel>& labels, const std::string& text,
                                   bool match_case)
{
    SearchChange record = {labels, text, match_case};
    run_dialog(owner, "SUCHEAENDERN", dialog_procedure<look, set_up, on_command>, &record);
    return record.changed;
}
