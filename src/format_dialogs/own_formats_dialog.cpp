#include "format_dialogs/own_formats_dialog.h"

#include "doc/open_document.h"
#include "format_dialogs/format_chooser.h"
#include "format_dialogs/own_format_edit_dialog.h"
#include "format_dialogs/own_format_exchange.h"
#include "format_dialogs/own_format_wizard.h"
#include "formats/format_applier.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "overlays/sheet_rules.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/file_errors.h"
#include "ui/questions.h"

static constexpr int id_take = 2000, id_new_format = 2001, id_take_over = 2002, id_change = 2003, id_delete = 2004,
                     id_export_formats = 2005, id_import_formats = 2006;

static constexpr ToolbarButton buttons[] = {
    {id_take, 0, 0},
    {},
    {id_new_format, 1, 1},
    {id_take_over, 2, 2},
    {id_change, 3, 3},
    {id_delete, 4, 4},
    {},
    {id_export_formats, 6, 5},
    {id_import_formats, 5, 6},
    {},
    {help_button, 7, 7},
    {movie_button, 7, 8},
};
static constexpr DialogLook look = {
    .title = txt::eigene_formate_32440, .help_page = "Eigene_Formate.htm", .movie = "IM010103.SCM"};

namespace {
void enable_buttons(const FormatChooser& chooser)
{
    const bool any = fmt_selected_item(chooser.list);
    for (const int command : {id_take, id_change, id_delete})
        SendMessageA(chooser.toolbar.window, TB_ENABLEBUTTON, command, any);
    SendMessageA(chooser.toolbar.window, TB_ENABLEBUTTON, id_export_formats, !chooser.list.rows.empty());
}

void list_formats(FormatChooser& chooser)
{
    fmt_fill_format_list(chooser.list, [](const FormatListItem& item) { return item.list_group == own_list_group; });
    fmt_preview_list_item(chooser, nullptr);
}

// Shows the library as it is now.
void refresh(FormatChooser& chooser, bool selects_newest)
{
    chooser.is_for_upkeep = true;
    chooser.list.items = fmt_list_all_formats();
    list_formats(chooser);
    if (selects_newest && !own_formats().empty())
        fmt_select_in_list(chooser.list, own_formats().front());
    enable_buttons(chooser);
}

void set_up(FormatChooser& chooser, HWND dialog)
{
    chooser.toolbar = ui_add_toolbar(dialog, MAKEINTRESOURCEA(406), txt::neu_neues_format_uebernehmen_aendern, buttons);
    fmt_set_up_chooser(chooser, dialog);
    list_formats(chooser);
    fmt_select_in_list(chooser.list, chooser.format_before);
    enable_buttons(chooser);
    SetFocus(chooser.list.window);
}

void take_over_current(FormatChooser& chooser)
{
    const SheetFormat& current = chooser.format_before;
    if (current.is_banner() || !ovl_lies_in_rows(current.code)) {
        ui_message(chooser.dialog, txt::kann_nicht_uebernommen_werden);
        return;
    }
    SheetFormat taken = current;
    taken.code = own_format_code;  // its labels now lie in plain rows
    if (!fmt_show_own_format_take_over(chooser.dialog, taken, chooser.shown_margins, fmt_add_own_format))
        return;
    g_own_format_made(current.code, current.name, own_formats().front().name);
    refresh(chooser, true);
}

void change_selected(FormatChooser& chooser)
{
    const FormatListItem* item = fmt_selected_item(chooser.list);
    if (!item)
        return;
    const bool is_in_use = chooser.format_before.is_own() && chooser.format_before.name == item->record.name;
    bool keeps_other = false;  // that of a colleague
    const auto save = [&keeps_other, seen = item->record](const SheetFormat& format) {
        keeps_other =
            !fmt_has_own_format(seen) &&
            !ui_ask_yes_no(GetActiveWindow(), txt::dieses_format_wurde_inzwischen, txt::eigenes_format_aendern);
        return keeps_other || fmt_replace_own_format(seen, format);
    };
    if (!fmt_show_own_format_change(chooser.dialog, item->sheet_format(), chooser.shown_margins, save))
        return;
    refresh(chooser, true);
    if (is_in_use && !keeps_other &&
        !ovl_is_same_sheet(chooser.format_before, fmt_apply_record(own_formats().front(), format_group_own)))
        ui_message(chooser.dialog, txt::der_offene_aufkleber_behaelt);
}

void delete_selected(FormatChooser& chooser)
{
    const HWND dialog = chooser.dialog;
    const FormatListItem* item = fmt_selected_item(chooser.list);
    if (!item || !ui_may_be_lost(dialog, txt::moechten_sie_wirklich_loeschen_11010, txt::eigene_formate_32440))
        return;
    if (fmt_delete_own_format(item->record))
        refresh(chooser, false);
    else
        ui_tell_save_error(dialog, own_library_path());
}

INT_PTR on_command(FormatChooser& chooser, int command)
{
    switch (command) {
    case IDOK:
    case id_take:
        fmt_take_candidate(chooser);
        return TRUE;
    case id_new_format:
        if (fmt_run_own_format_wizard(chooser.dialog))
            refresh(chooser, true);
        return TRUE;
    case id_take_over:
        take_over_current(chooser);
        return TRUE;
    case id_change:
        change_selected(chooser);
        return TRUE;
    case id_delete:
        delete_selected(chooser);
        return TRUE;
    case id_export_formats:
        fmt_show_own_format_export(chooser.dialog);
        return TRUE;
    case id_import_formats:
        fmt_show_own_format_import(chooser.dialog);
        refresh(chooser, false);
        return TRUE;
    }
    return FALSE;
}

INT_PTR CALLBACK OwnFormatsProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    auto& chooser = dialog_record<FormatChooser>(dialog);
    if (message == WM_INITDIALOG)
        return set_up(chooser, dialog), FALSE;
    const auto done = fmt_chooser_message(chooser, message, wparam, lparam);
    if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lparam)->code == LVN_ITEMCHANGED)
        enable_buttons(chooser);
    if (done)
        return *done;
    return message == WM_COMMAND ? on_command(chooser, LOWORD(wparam)) : FALSE;
}
}  // namespace

bool fmt_show_own_formats_dialog(HWND owner)
{
    FormatChooser chooser;
    return fmt_run_chooser(owner, "EigeneFormateDlg", OwnFormatsProc, chooser, &chooser);
}
