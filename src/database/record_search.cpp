#include "database/record_search.h"

#include "database/record_grid.h"
#include "strings_main.h"
#include "ui/controls/database.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"
#include "ui/quick_clicks.h"
#include "ui/wait_cursor.h"

constexpr DialogLook look = {.position_key = "DBsucheDialog",
                             .title = txt::suche_in_datenbank,
                             .banner = txt::suche_in_datenbank,
                             .help_page = "DB_Suche.htm",
                             .movie = "IM080405.SCM"};

struct FieldSearch {
    std::shared_ptr<const TableRows> table;
    int hit = 0;      // which of the matches is shown, from 0
    int record = -1;  // -1 = none found
};

static void enable_buttons(HWND dialog)
{
    const auto& search = dialog_record<FieldSearch>(dialog);
    ui_enable(dialog, id_search, GetWindowTextLengthA(GetDlgItem(dialog, id_record_search_text)) > 0);
    ui_enable(dialog, id_record_search_next, search.record > 0);
    ui_enable(dialog, id_record_search_previous, search.record > 0 && search.hit > 0);
    ui_enable(dialog, IDOK, search.record > 0);
    SendMessageA(dialog, DM_SETDEFID, search.record > 0 ? IDOK : id_search, 0);
}

static void forget(HWND dialog)
{
    auto& search = dialog_record<FieldSearch>(dialog);
    search.hit = 0;
    search.record = -1;
    dbs_show_record_in_grid(GetDlgItem(dialog, id_grid), {});
    enable_buttons(dialog);
}

// Shows a match; what was found before stays when there is none.
static void find(HWND dialog, int hit)
{
    auto& search = dialog_record<FieldSearch>(dialog);
    const int field = ui_chosen_row(GetDlgItem(dialog, id_searched_fields));
    const std::string text = ui_get_text(dialog, id_record_search_text);
    if (field < 0 || text.empty())
        return;
    const int record = [&] {
        const WaitCursor wait;
        return dbf_get_field_filter(*search.table, field, text, hit);
    }();
    if (record < 0) {
        ui_message(dialog, txt::nichts_gefunden, txt::suche_in_datenbank);
        return;
    }
    search.hit = hit;
    search.record = record;
    dbs_show_record_in_grid(GetDlgItem(dialog, id_grid), search.table->records[record - 1]);
    enable_buttons(dialog);
}

static void set_up(HWND dialog)
{
    for (const int control : {id_record_search_next, id_record_search_previous})
        ui_take_each_click(dialog, control);
    const auto& search = dialog_record<FieldSearch>(dialog);
    HWND fields = GetDlgItem(dialog, id_searched_fields);
    for (const std::string& name : search.table->fields)
        ui_add_row(fields, name);
    ui_choose_row(fields, 0);
    SendDlgItemMessageA(dialog, id_record_search_text, EM_LIMITTEXT, longest_dbase_text, 0);
    dbs_begin_record_grid(GetDlgItem(dialog, id_grid), search.table->fields);
    enable_buttons(dialog);
    ui_focus(dialog, id_record_search_text);
}

static void on_command(HWND dialog, int control, int notice)
{
    const auto& search = dialog_record<FieldSearch>(dialog);
    switch (control) {
    case id_searched_fields:
        if (notice == CBN_SELCHANGE)
            forget(dialog);
        return;
    case id_record_search_text:
        if (notice == EN_CHANGE)
            forget(dialog);
        return;
    case id_search:
        forget(dialog);
        return find(dialog, 0);
    case id_record_search_next:
        return find(dialog, search.hit + 1);
    case id_record_search_previous:
        return find(dialog, search.hit - 1);
    case IDOK:
        if (search.record > 0)
            EndDialog(dialog, IDOK);
        return;
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

std::optional<int> dbs_show_search_dialog(HWND owner, std::shared_ptr<const TableRows> table)
{
    if (!table)
        return std::nullopt;
    FieldSearch search = {std::move(table)};
    const auto procedure = dialog_procedure<look, set_up, on_command>;
    return run_dialog(owner, "DB_SUCHE", procedure, &search) == IDOK ? std::optional(search.record) : std::nullopt;
}
