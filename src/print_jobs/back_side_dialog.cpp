#include "print_jobs/back_side_dialog.h"

#include <commctrl.h>

#include <algorithm>
#include <iterator>

#include "doc/label_file_kinds.h"
#include "files/result_list.h"
#include "formats/format_strip.h"
#include "strings_main.h"
#include "support/folders.h"
#include "ui/choosers.h"
#include "ui/controls/print.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/opening_list.h"

constexpr DialogLook look = {.position_key = "RueckseiteDialog",
                             .banner = txt::rueckseite,
                             .help_page = "Datei_Rueckseite.htm",
                             .movie = "ID080402.SCM"};

static std::string chosen_folder;

struct BackSideDialog {
    const SheetFormat& format;
    std::string folder = {};
    ResultList files = {};
    std::string chosen = {};
};

static void list_files(HWND dialog)
{
    auto& state = dialog_record<BackSideDialog>(dialog);
    ui_set_text(dialog, id_folder, state.folder);
    FileFilter filter;
    filter.format = &state.format;
    std::vector<FileListEntry> files;
    // Labels with fields of a table are usually saved as templates or series.
    for (const int kind : {kind_label, kind_label_template, kind_sheet, kind_series})
        std::ranges::move(file_walk_folder(state.folder, label_file_kinds[kind].extension, filter),
                          std::back_inserter(files));
    file_show_results(state.files, std::move(files));
}

static void set_up(HWND dialog)
{
    auto& state = dialog_record<BackSideDialog>(dialog);
    fmt_show_format_strip(GetDlgItem(dialog, id_back_side_format), state.format.name);
    file_init_result_list(state.files, GetDlgItem(dialog, id_files));
    ui_let_enter_open(state.files.window);
    list_files(dialog);
    ListView_SetColumnWidth(state.files.window, 1, LVSCW_AUTOSIZE_USEHEADER);
}

static void choose_folder(HWND dialog, const std::string& shown_first)
{
    if (const auto folder = ui_choose_folder(dialog, shown_first)) {
        dialog_record<BackSideDialog>(dialog).folder = chosen_folder = *folder;
        list_files(dialog);
    }
}

static void accept(HWND dialog)
{
    auto& state = dialog_record<BackSideDialog>(dialog);
    const std::vector<FileListEntry> files = file_some_selected(state.files);
    if (files.empty())
        return;
    state.chosen = files.back().path();
    EndDialog(dialog, IDOK);
}

static void on_command(HWND dialog, int control, int)
{
    switch (control) {
    case IDOK:
        return accept(dialog);
    case id_folder_button:
        return choose_folder(dialog, dialog_record<BackSideDialog>(dialog).folder);
    case id_data_button:
        return choose_folder(dialog, folders.data);
    case id_back_side_none:
        EndDialog(dialog, IDOK);
        return;
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

static bool on_notice(HWND dialog, NMHDR& notice)
{
    if (notice.idFrom == id_files && notice.code == NM_DBLCLK)
        accept(dialog);
    else if (notice.idFrom == id_files && notice.code == LVN_COLUMNCLICK)
        file_sort_results(dialog_record<BackSideDialog>(dialog).files,
                          reinterpret_cast<const NMLISTVIEW&>(notice).iSubItem);
    return false;
}

std::optional<std::string> prt_show_back_side_dialog(HWND owner, const SheetFormat& format,
                                                     const std::string& folder_of_front)
{
    BackSideDialog state = {format};
    state.folder = folder_exists(chosen_folder)     ? chosen_folder
                   : folder_exists(folder_of_front) ? folder_of_front
                                                    : folders.data;
    const bool chosen = run_dialog(owner, "DATEI_Rueckseite_holen",
                                   dialog_procedure<look, set_up, on_command, on_notice>, &state) == IDOK;
    return chosen ? std::optional(state.chosen) : std::nullopt;
}
