#include "format_dialogs/format_search_dialog.h"

#include <algorithm>

#include "format_dialogs/format_chooser.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/settings.h"
#include "support/text.h"
#include "ui/controls/formats.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/list_rows.h"

static constexpr ToolbarButton buttons[] = {{chooser_id::take, 0, 0}, {}, {help_button, 6, 7}, {movie_button, 6, 8}};
static constexpr DialogLook look = {.title = txt::suche, .help_page = "Formate_suchen.htm", .movie = "ID010107.SCM"};

namespace {
struct SearchDialog {
    const FormatFilter& within;
    FormatChooser chooser;
};

void fill_columns(HWND dialog)
{
    HWND box = GetDlgItem(dialog, id_column);
    for (int i = 0; i < searchable_column_count; ++i)
        ui_add_row(box, fmt_column_title(i));
    ui_choose_row(box, ini_read_int("Auswahl", "Suche", column_article_number, format_list_ini));
}

// What the chosen formats lack is looked for in all formats. The first one that was found is shown at once; the
// document follows when the user picks one.
void search(SearchDialog& record)
{
    const HWND dialog = record.chooser.dialog;
    const int column = ui_chosen_row(GetDlgItem(dialog, id_column));
    FormatListView& list = record.chooser.list;
    FormatFilter found;
    const auto finds = [&](const FormatFilter& matches, bool in_all) {
        found = [&record, matches, in_all](const FormatListItem& item) {
            return (in_all || record.within(item)) && matches(item);
        };
        return std::ranges::any_of(list.items, found);
    };
    const bool all_wanted = ui_is_checked(dialog, id_all);
    for (const FormatFilter& matches : fmt_searches(column, trimmed(ui_get_text(dialog, id_term))))
        if (finds(matches, all_wanted) || (!all_wanted && finds(matches, true)))
            break;
    fmt_fill_format_list(list, found);
    fmt_mark_first_row(list);
    fmt_preview_list_item(record.chooser, fmt_selected_item(list));
}

void set_up(SearchDialog& record, HWND dialog)
{
    FormatChooser& chooser = record.chooser;
    chooser.toolbar = ui_add_toolbar(
        dialog, MAKEINTRESOURCEA(405),
        chooser.sheet_only ? txt::uebernehmen_neu_oeffnen : txt::neu_oeffnen_suchen_drucken_eigene, buttons);
    fmt_set_up_chooser(chooser, dialog);
    fill_columns(dialog);
    SendDlgItemMessageA(dialog, id_term, EM_LIMITTEXT, 511, 0);
    SetFocus(GetDlgItem(dialog, id_term));
}

INT_PTR on_command(SearchDialog& record, int control, int code)
{
    const HWND dialog = record.chooser.dialog;
    switch (control) {
    case id_term:
        if (code == EN_CHANGE)
            search(record);
        return TRUE;
    case id_column:
        if (code == CBN_SELCHANGE) {
            ini_write("Auswahl", "Suche", ui_chosen_row(GetDlgItem(dialog, id_column)), format_list_ini);
            search(record);
        }
        return TRUE;
    case id_format_search:
        if (fmt_take_marked(record.chooser))
            return TRUE;
        search(record);
        if (record.chooser.list.rows.empty())
            ui_message(dialog, txt::nichts_gefunden, txt::suche);
        else  // where the Enter key takes what is marked
            SetFocus(record.chooser.list.window);
        return TRUE;
    case id_all:
        search(record);
        return TRUE;
    case chooser_id::search:  // of the list's menu
        ui_focus(dialog, id_term);
        return TRUE;
    }
    return FALSE;
}

INT_PTR CALLBACK FormatSearchProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    auto& record = dialog_record<SearchDialog>(dialog);
    if (message == WM_INITDIALOG)
        return set_up(record, dialog), FALSE;
    if (auto done = fmt_chooser_message(record.chooser, message, wparam, lparam))
        return *done;
    return message == WM_COMMAND ? on_command(record, LOWORD(wparam), HIWORD(wparam)) : FALSE;
}
}  // namespace

bool fmt_show_search_dialog(HWND owner, const FormatFilter& within, bool sheet_only)
{
    SearchDialog record = {within, {}};
    record.chooser.sheet_only = sheet_only;
    return fmt_run_chooser(owner, "AUSW_SUCH", FormatSearchProc, record.chooser, &record);
}
