#include <windows.h>
#include <commctrl.h>

#include "files/catalogue_dialog.h"
#include "files/catalogue_list.h"
#include "ui/controls/catalogue.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"
#include "ui/opening_list.h"

constexpr DialogLook look = {.position_key = "KatalogSucheDialog", .help_page = "Suchen.htm", .movie = "ID11003.SCM"};

struct EntrySearch {
    const Catalogue& catalogue;
    const std::function<void(int place)>& show;
    CatalogueList list = {};
};

static void search(HWND dialog)
{
    auto& state = dialog_record<EntrySearch>(dialog);
    const int field = ui_chosen_row(GetDlgItem(dialog, id_catalogue_field));
    cat_fill_list(state.list, cat_find_entries(state.catalogue, {field, ui_get_text(dialog, id_text)}));
}

static void set_up(HWND dialog)
{
    auto& state = dialog_record<EntrySearch>(dialog);
    HWND fields = GetDlgItem(dialog, id_catalogue_field);
    ui_list_rows(fields, cat_field_names());
    ui_choose_row(fields, 0);
    cat_init_list_columns(state.list, GetDlgItem(dialog, id_list), state.catalogue);
    ui_let_enter_open(state.list.window);
    search(dialog);
    ui_focus(dialog, id_text);
}

static void on_command(HWND dialog, int control, int)
{
    if (control == IDOK)
        search(dialog);
    else if (control == IDCANCEL)
        EndDialog(dialog, IDCANCEL);
}

static bool on_notice(HWND dialog, NMHDR& notice)
{
    auto& state = dialog_record<EntrySearch>(dialog);
    if (const auto place = cat_newly_selected(state.list, notice))
        state.show(*place);
    if (notice.code == NM_DBLCLK && reinterpret_cast<const NMITEMACTIVATE&>(notice).iItem >= 0)
        EndDialog(dialog, IDOK);
    return cat_answer_list(state.list, notice);
}

void cat_show_search_dialog(HWND owner, const Catalogue& catalogue, const std::function<void(int place)>& show)
{
    EntrySearch state = {catalogue, show};
    run_dialog(owner, "MEMOFELD_SUCHE", dialog_procedure<look, set_up, on_command, on_notice>, &state);
}
