#include "files/copy_dialog.h"

#include <commctrl.h>

#include <algorithm>
#include <cstdio>
#include <functional>
#include <map>
#include <set>

#include "doc/label_file_kinds.h"
#include "files/chosen_files.h"
#include "files/copy_files.h"
#include "files/label_folders.h"
#include "strings_main.h"
#include "support/file_stamp.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/settings.h"
#include "support/text.h"
#include "ui/choosers.h"
#include "ui/controls/files.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/list_columns.h"
#include "ui/long_work.h"
#include "ui/progress_bar.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

constexpr DialogLook look = {.position_key = "CopyFileDialog",
                             .title = txt::kopiere_datei,
                             .banner = txt::datei_kopieren,
                             .help_page = "Datei_kopieren.htm",
                             .movie = "IM0109.SCM"};

constexpr int kinds[] = {kind_label, kind_sheet, kind_sheet_template, kind_label_template, kind_series, kind_form};

struct CopyDialog {
    std::string folder, text = {};  // only files that contain the text are listed
    ResultList found = {}, chosen = {};
    bool is_copied = true;  // all that was chosen
};

static void list_files(HWND dialog)
{
    auto& state = dialog_record<CopyDialog>(dialog);
    ui_set_text(dialog, id_folder, state.folder);
    ui_set_text(dialog, id_copy_text, state.text);
    const auto find = [&](const std::string& extension) {
        return state.text.empty() ? file_names_in_folder(state.folder, extension)
                                  : file_walk_folder(state.folder, extension, {.text = state.text});
    };
    file_show_results(state.found, file_find_in_chosen_kinds(GetDlgItem(dialog, id_kind), kinds, find));
}

// False: the user did not wait for it.
static bool read_sizes(HWND dialog, std::vector<FileListEntry>& files)
{
    LongWork work(dialog, txt::suche_in_dateien, txt::auswahl_abgebrochen);
    const int total = static_cast<int>(files.size());
    for (int i = 0; i < total; ++i) {
        if (!work.go_on(i, total))
            return false;
        if (!files[i].bytes)
            file_read_details(files[i], true);
    }
    return true;
}

static void show_chosen_size(HWND dialog)
{
    uint64_t bytes = 0;
    for (const FileListEntry& file : dialog_record<CopyDialog>(dialog).chosen.entries)
        bytes += file.bytes.value_or(0);
    ui_set_text(dialog, id_copy_size, std::to_string(bytes) + " Byte");
}

// Each is copied once, however often the user adds it.
static void add_marked_files(HWND dialog)
{
    auto& state = dialog_record<CopyDialog>(dialog);
    std::vector<FileListEntry> files = state.chosen.entries;
    if (!prt_add_chosen_files(state.found, state.chosen))
        return;
    std::set<std::string> known;
    std::vector<FileListEntry> all;
    for (const FileListEntry& file : state.chosen.entries)
        if (known.insert(file.path()).second)
            all.push_back(file);
    if (read_sizes(dialog, all)) {
        files = std::move(all);
        state.is_copied = false;
    }
    file_show_results(state.chosen, std::move(files));
    show_chosen_size(dialog);
}

static void set_up_list(ResultList& list, HWND window)
{
    file_init_result_list(list, window);
    ListView_SetColumnWidth(window, 1, 225);
    ui_add_column(window, 2, "Byte", 60);
    list.with_bytes = true;
}

static void set_up(HWND dialog)
{
    auto& state = dialog_record<CopyDialog>(dialog);
    file_offer_all_kinds(GetDlgItem(dialog, id_kind), kinds, &LabelFileKind::short_title);
    set_up_list(state.found, GetDlgItem(dialog, id_found));
    set_up_list(state.chosen, GetDlgItem(dialog, id_chosen));
    show_chosen_size(dialog);
    list_files(dialog);
}

static void choose_folder(HWND dialog, const std::string& shown_first)
{
    if (const auto folder = ui_choose_folder(dialog, shown_first)) {
        dialog_record<CopyDialog>(dialog).folder = *folder;
        list_files(dialog);
    }
}

// ---- Copying

static std::string time_text(uint64_t written)
{
    const FILETIME time = {static_cast<DWORD>(written), static_cast<DWORD>(written >> 32)};
    SYSTEMTIME utc, t;
    if (!FileTimeToSystemTime(&time, &utc) || !SystemTimeToTzSpecificLocalTime(nullptr, &utc, &t))
        return "?";
    char text[32];
    snprintf(text, sizeof text, "%02d.%02d.%d %02d:%02d", t.wDay, t.wMonth, t.wYear, t.wHour, t.wMinute);
    return text;
}

// Without those that the user keeps as they are there: one question for all of them. Somebody else may have changed one
// meanwhile, so it tells when they were written, the last ones first.
static std::vector<FileListEntry> files_to_copy(HWND dialog, const std::string& folder)
{
    std::vector<FileListEntry> files = dialog_record<CopyDialog>(dialog).chosen.entries;
    const auto is_there = [&](const FileListEntry& file) { return file_exists(join_path(folder, file.name)); };
    std::multimap<uint64_t, std::string, std::greater<>> there;
    for (const FileListEntry& file : files)
        if (const std::string target = join_path(folder, file.name); const auto stamp = read_file_stamp(target)) {
            const uint64_t own = read_file_stamp(file.path()).value_or(FileStamp()).written;
            there.emplace(stamp->written,
                          fill_in(txt::dort_vom_ihre_vom, {target, time_text(stamp->written), time_text(own)}));
        }
    std::vector<std::string> names;
    for (const auto& [_, name] : there)
        names.push_back(name);
    const int question =
        names.size() > 1 ? txt::diese_dateien_ueberschreiben : txt::wollen_sie_die_datei_wirklich_32512;
    if (!names.empty() && !ui_may_be_lost(dialog, ui_string(question) + ui_list_names(names), txt::kopiere_datei))
        std::erase_if(files, is_there);
    return files;
}

static bool has_room(const FileListEntry& file, const std::string& folder)
{
    return file_exists(join_path(folder, file.name)) ||
           free_bytes(with_backslash(folder)).value_or(UINT64_MAX) > file.bytes.value_or(0);
}

static void copy_files(HWND dialog)
{
    auto& state = dialog_record<CopyDialog>(dialog);
    if (state.chosen.entries.empty()) {
        ui_message(dialog, txt::bitte_fuegen_sie_eine_datei_hinzu);
        return;
    }
    if (ui_get_text(dialog, id_target).empty())
        ui_browse_folder_to_control(dialog, id_target);
    const std::string folder = ui_get_text(dialog, id_target);
    if (folder.empty())
        return;
    const std::vector<FileListEntry> files = files_to_copy(dialog, folder);
    HWND progress = GetDlgItem(dialog, id_progress);
    ui_start_progress(progress, files.size());
    std::vector<std::string> failures;
    CopyRun run;
    bool is_full = false;
    std::set<std::string> names;
    for (const FileListEntry& file : files) {
        const bool comes_again = !names.insert(upper(file.name)).second;  // from another folder
        if (comes_again && !ui_may_replace(dialog, join_path(folder, file.name), txt::kopiere_datei))
            continue;
        const WaitCursor wait;
        if (!has_room(file, folder)) {
            is_full = true;
            failures.push_back(file.path());
            continue;
        }
        for (std::string& failed : file_copy_label_file(dialog, file.path(), folder, run))
            if (std::ranges::find(failures, failed) == failures.end())  // many labels may show the same picture
                failures.push_back(std::move(failed));
        ui_step_progress(progress);
    }
    state.is_copied = std::ranges::none_of(  // a picture may be gone for good
        files, [&](const FileListEntry& file) { return std::ranges::find(failures, file.path()) != failures.end(); });
    const std::string reason = is_full ? ui_string(txt::nicht_genuegend_platz_auf) + "\n\n" : "";
    if (!failures.empty())
        ui_error(dialog, reason + ui_string(txt::kann_datei_nicht_kopieren) + ui_list_names(failures));
}

// ---- The dialog

static void on_command(HWND dialog, int control, int notice)
{
    auto& state = dialog_record<CopyDialog>(dialog);
    switch (control) {
    case id_choose_folder:
        return choose_folder(dialog, state.folder);
    case id_choose_managed:
        return choose_folder(dialog, folders.data);
    case id_kind:
        if (notice == CBN_SELCHANGE)
            list_files(dialog);
        return;
    case id_filter:
        if (const auto text = prt_show_search_dialog(dialog, state.text)) {
            state.text = *text;
            list_files(dialog);
        }
        return;
    case id_add:
        return add_marked_files(dialog);
    case id_copy_remove:
        prt_remove_chosen_files(state.chosen);
        return show_chosen_size(dialog);
    case id_copy_choose_target:
        return ui_browse_folder_to_control(dialog, id_target);
    case id_start_copy:
        return copy_files(dialog);
    case IDCANCEL:
        if (state.is_copied || state.chosen.entries.empty() || ui_may_drop_entries(dialog))
            EndDialog(dialog, IDCANCEL);
    }
}

static bool on_notice(HWND dialog, NMHDR& notice)
{
    auto& state = dialog_record<CopyDialog>(dialog);
    if (notice.code != LVN_COLUMNCLICK)
        return false;
    ResultList& list = notice.idFrom == id_found ? state.found : state.chosen;
    const int column = reinterpret_cast<const NMLISTVIEW&>(notice).iSubItem;
    if (column != 2 || read_sizes(dialog, list.entries))
        file_sort_results(list, column);
    return false;
}

void file_show_copy_dialog(HWND owner)
{
    CopyDialog state = {file_first_folder(owner, ini_read("Path", "Load"))};
    run_dialog(owner, "DATEI_COPY", dialog_procedure<look, set_up, on_command, on_notice>, &state);
}
