#include "files/chosen_files.h"

#include <commctrl.h>

#include <algorithm>

#include "strings_main.h"
#include "ui/controls/files.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

constexpr int longest_text = 511;

bool prt_add_chosen_files(const ResultList& found, ResultList& chosen)
{
    const std::vector<FileListEntry> marked = file_some_selected(found);
    if (marked.empty())
        return false;
    std::vector<FileListEntry> entries = chosen.entries;
    std::ranges::copy(marked, std::back_inserter(entries));
    file_show_results(chosen, std::move(entries));
    return true;
}

void prt_remove_chosen_files(ResultList& chosen)
{
    if (file_some_selected(chosen).empty())
        return;
    std::vector<FileListEntry> left;
    for (int row = 0; row < static_cast<int>(chosen.entries.size()); ++row)
        if (!ListView_GetItemState(chosen.window, row, LVIS_SELECTED))
            left.push_back(chosen.entries[row]);
    file_show_results(chosen, std::move(left));
}

static constexpr DialogLook filter_look = {.position_key = "DruckenFilternDialog",
                                           .title = txt::filtern_40052,
                                           .banner = txt::drucken_4100,
                                           .help_page = "Filter2.htm",
                                           .movie = "ID080401.SCM"};

static void set_up_filter(HWND dialog)
{
    SendDlgItemMessageA(dialog, id_chosen_field, EM_LIMITTEXT, longest_text, 0);
    ui_set_text(dialog, id_chosen_field, dialog_record<std::string>(dialog));
}

static void on_filter_command(HWND dialog, int control, int)
{
    if (control == IDOK)
        dialog_record<std::string>(dialog) = ui_get_text(dialog, id_chosen_field);
    if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
}

std::optional<std::string> prt_show_search_dialog(HWND owner, const std::string& text)
{
    std::string wanted = text;
    if (run_dialog(owner, "IDD_DRK_SUCHE", dialog_procedure<filter_look, set_up_filter, on_filter_command>, &wanted) !=
        IDOK)
        return std::nullopt;
    return wanted;
}
