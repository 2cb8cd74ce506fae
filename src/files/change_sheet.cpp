#include "files/change_sheet.h"

#include <commctrl.h>

#include <algorithm>
#include <set>

#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/label_file_kinds.h"
#include "files/change_files.h"
#include "files/label_folders.h"
#include "files/result_list.h"
#include "strings_main.h"
#include "support/clock.h"
#include "support/message.h"
#include "ui/choosers.h"
#include "ui/controls/files.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/long_work.h"
#include "ui/name_dialog.h"
#include "ui/property_sheet.h"
#include "ui/questions.h"

static constexpr DialogControl controls[] = {{id_replace_choose_folder, txt::hiermit_wechseln_sie_das_verzeichnis}};
static constexpr DialogLook look = {.position_key = "ChangeElementDialog",
                                    .help_page = "Change_Jahrgang.htm",
                                    .movie = "IM010502.SCM",
                                    .controls = controls};

// ---- Search

static void note_text(FileListEntry& entry, Document& document, const TextReplacement& text, TextSearch& found)
{
    const auto any_element = [&](const auto& holds) {
        return std::ranges::any_of(doc_element_lists(document),
                                   [&](const Elements* elements) { return std::ranges::any_of(*elements, holds); });
    };
    const auto holds_among_others = [&](const ElementRecord& e) {
        return !file_holds_text(e, text) && file_holds_text(e, {.from = text.from, .to = text.to});
    };
    const auto only_shows = [&](const ElementRecord& e) {
        return !e.has_trait(trait_replaced_text) && file_shows_text(e, {.text = text.from});
    };
    if (text.whole && any_element(holds_among_others))
        found.within_texts.push_back(file_name_to_tell(entry.path()));
    if (text.kind == ElementKind::text && any_element(only_shows))
        found.elsewhere.push_back(file_name_to_tell(entry.path()));
    if (any_element([&](const ElementRecord& e) { return file_holds_text(e, text); }))
        found.files.push_back(std::move(entry));
}

TextSearch file_find_text(HWND owner, const std::string& folder, bool with_subfolders, const TextReplacement& text)
{
    TextSearch found;
    LongWork work(owner, txt::suche_in_dateien, txt::suche_abgebrochen);
    const FileFilter filter = {.text = text.from, .with_subfolders = with_subfolders};
    for (const LabelFileKind& kind : label_file_kinds)
        for (FileListEntry& entry : file_walk_folder(folder, kind.extension, filter)) {
            if (!work.go_on())
                return found;
            if (LabelFile file = doc_read_label_file(entry.path()); file.whole)
                note_text(entry, file.document, text, found);
            else
                found.unreadable.push_back(entry.path());
        }
    std::ranges::stable_sort(found.files, [](const FileListEntry& a, const FileListEntry& b) {
        return compare_ignoring_case(a.name, b.name) < 0;
    });
    return found;
}

// ---- The pages

namespace {
// As the user has left them, as long as the program runs
std::string last_folder;
bool with_subfolders = true;  // labels lie in folders of customers, years and the like

struct ChangeSheet {
    ResultList years, texts;
};

bool is_for_years(HWND page) { return !GetDlgItem(page, id_replace_part); }

ResultList& files_of(HWND page)
{
    auto& sheet = dialog_record<ChangeSheet>(page);
    return is_for_years(page) ? sheet.years : sheet.texts;
}

TextReplacement typed(HWND page)
{
    TextReplacement replacement;
    replacement.from = ui_get_text(page, id_replace_from), replacement.to = ui_get_text(page, id_replace_to);
    replacement.kind = is_for_years(page) ? ElementKind::year : ElementKind::text;
    replacement.whole = is_for_years(page) || !ui_is_checked(page, id_replace_part);
    replacement.within_numbers = true;
    return replacement;
}

TextSearch list_files(HWND page, const TextReplacement& text)
{
    TextSearch found = file_find_text(page, last_folder, with_subfolders, text);
    file_show_results(files_of(page), std::move(found.files));
    return found;
}

void search(HWND page);

// A year that is no element of its own is changed on the page for texts, as is a word among others. Years that stand
// alone come first: project numbers may begin with them, and the user is asked about those once they are changed.
void offer_parts_of_texts(HWND page, const std::vector<std::string>& files)
{
    const std::string from = ui_get_text(page, id_replace_from), to = ui_get_text(page, id_replace_to);
    if (!ui_ask_yes_no(page, fill_in(txt::steht_in_einem_text, {from, ui_list_names(files).substr(1)}), txt::suche))
        return;
    const TextReplacement alone = {.from = from, .whole = true};
    const bool some_stand_alone =
        is_for_years(page) && !file_find_text(page, last_folder, with_subfolders, alone).files.empty();
    HWND texts = sheet_show_page(GetParent(page), 1);
    ui_set_text(texts, id_replace_from, from);
    ui_set_text(texts, id_replace_to, to);
    ui_set_checked(texts, id_replace_part, !some_stand_alone);
    search(texts);
    sheet_focus(texts, id_replace_mark_all);  // the next step
}

void search(HWND page)
{
    if (!ui_read_text(page, id_replace_from))
        return;
    TextReplacement wanted = typed(page);
    wanted.to.clear();  // it may be left from the last one
    const TextSearch found = list_files(page, wanted);
    if (files_of(page).entries.empty() && found.unreadable.empty() && !found.within_texts.empty())
        return offer_parts_of_texts(page, found.within_texts);
    if (!found.elsewhere.empty())
        ui_message(page, ui_string(txt::text_steht_anderswo) + ui_list_names(found.elsewhere));
    if (!found.unreadable.empty())
        ui_message(page, ui_string(txt::kann_datei_nicht_laden) + "\n" + ui_list_names(found.unreadable));
    else if (files_of(page).entries.empty() && found.elsewhere.empty())
        ui_message(page, txt::nichts_gefunden, txt::suche);
}

// Copies of the same labels may lie in an archive, and there is no way back.
bool may_change_all(HWND page, const std::vector<FileListEntry>& files)
{
    std::set<std::string> names;
    for (const FileListEntry& file : files)
        names.insert(file.folder);
    const std::string list = ui_list_names({names.begin(), names.end()});
    return names.size() < 2 ||
           ui_may_be_lost(page, fill_in(txt::in_mehreren_ordnern_aendern, {list}), txt::in_datei_aendern);
}

void change(HWND page)
{
    if (files_of(page).entries.empty())
        return;
    const std::vector<FileListEntry> marked = file_some_selected(files_of(page));
    if (marked.empty() || !ui_read_text(page, id_replace_from) || !ui_read_text(page, id_replace_to) ||
        !may_change_all(page, marked))
        return;

    TextReplacement replacement = typed(page);
    replacement.match_case = replacement.whole;
    std::vector<FileToChange> files;
    for (const FileListEntry& entry : marked)
        files.push_back({entry.path(), entry.path()});
    const auto replace = [&](Document& document, const std::string&) {
        return file_replace_everywhere(document, replacement);
    };
    if (!file_settle_numbers(page, files, replace, replacement))
        return;
    const FileChanges changes = file_change_each(page, files, replace);
    const TextSearch left = list_files(page, typed(page));
    file_tell_changes(page, changes);
    if (!left.within_texts.empty())
        offer_parts_of_texts(page, left.within_texts);
}

void choose_folder(HWND page)
{
    if (const auto folder = ui_choose_folder(page, last_folder)) {
        last_folder = *folder;
        ui_set_text(page, id_replace_folder, last_folder);
        file_show_results(files_of(page), {});
    }
}

void set_up(HWND page)
{
    ResultList& files = files_of(page);
    file_init_result_list(files, GetDlgItem(page, id_files));
    ListView_SetColumnWidth(files.window, 0, 230);
    ListView_SetColumnWidth(files.window, 1, 225);
    for (const int field : {id_replace_from, id_replace_to})
        if (is_for_years(page)) {
            ui_attach_numeric_edit(page, field, {4, false, true, 0, 9999});
            ui_set_text(page, field, std::to_string(local_time().wYear));
        } else {
            SendDlgItemMessageA(page, field, EM_LIMITTEXT, max_text_length, 0);
        }
}

void show_folder(HWND page)  // the other page may have changed it
{
    ui_set_text(page, id_replace_folder, last_folder);
    ui_set_checked(page, id_with_subfolders, with_subfolders);
}

void on_command(HWND page, int control, int notice)
{
    if (notice == EN_SETFOCUS)  // Enter does the step that comes after the field
        SendMessageA(page, DM_SETDEFID, control == id_replace_to ? id_replace_change : id_replace_search, 0);
    if (notice != BN_CLICKED)
        return;
    switch (control) {
    case id_replace_choose_folder:
        return choose_folder(page);
    case id_with_subfolders:
        with_subfolders = ui_is_checked(page, id_with_subfolders);
        return;
    case id_replace_search:
        if (with_subfolders && !ui_get_text(page, id_replace_from).empty())
            ui_message(page, txt::die_suche_kann_etwas_laenger_dauern);
        return search(page);
    case id_replace_mark_all:
        ListView_SetItemState(files_of(page).window, -1, LVIS_SELECTED, LVIS_SELECTED);
        return ui_focus(page, id_files);
    case id_replace_change:
        return change(page);
    }
}

bool on_notice(HWND page, NMHDR& notice)
{
    if (notice.code == PSN_SETACTIVE)
        show_folder(page);
    else if (notice.code == LVN_COLUMNCLICK)
        file_sort_results(files_of(page), reinterpret_cast<const NMLISTVIEW&>(notice).iSubItem);
    return false;
}

constexpr SheetPage pages[] = {
    {"Change_Jahr", txt::jahrgang, dialog_procedure<look, set_up, on_command, on_notice>},
    {"Change_Text", txt::text_aendern, dialog_procedure<look, set_up, on_command, on_notice>}};
}  // namespace

void doc_show_change_element_sheet(HWND owner, int first_page)
{
    last_folder = file_first_folder(owner, last_folder);
    ChangeSheet record;
    run_sheet(owner, txt::in_datei_aendern, pages, first_page, false, &record);
}
