#include "database/value_window.h"

#include "canvas/canvas_state.h"
#include "canvas/drop.h"
#include "database/data_source.h"
#include "database/document_link.h"
#include "database/drag_list.h"
#include "database/fill_label.h"
#include "database/record_grid.h"
#include "database/record_search.h"
#include "ui/controls/database.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"
#include "ui/main_window.h"

constexpr DialogLook look = {.help_page = "Text_aus_Datenbank.htm", .movie = "IM041004.SCM"};

static int shown_record;
static FileFinder pictures;
static std::vector<std::string> shown_values;

static const DatabaseLink& link() { return g_open.document.database; }

static ElementRecord element_of_row(int field)
{
    const std::string& value = shown_values.at(field);
    ElementRecord element = canvas_new_db_field(value, field);
    dbs_give_barcode_box(g_open.document, element);
    return dbs_fill_field(g_open.document, std::move(element), value, pictures);
}

static void show_record(HWND dialog, int record)
{
    shown_record = record;
    HWND list = GetDlgItem(dialog, id_values);
    ui_clear_rows(list);
    const std::vector<std::string> names = dbs_field_names(link());
    shown_values = dbf_get_record(link().path, record);
    shown_values.resize(names.size());
    for (size_t field = 0; field < names.size(); ++field)
        ui_add_row(list, names[field] + ":\t" + shown_values[field]);
    dbs_show_record_number(dialog, record);
}

static void set_up(HWND dialog)
{
    constexpr int tab_stop = 66;
    HWND list = GetDlgItem(dialog, id_values);
    SendMessageA(list, LB_SETTABSTOPS, 1, reinterpret_cast<LPARAM>(&tab_stop));
    dbs_let_drag(list, element_of_row);
    pictures = {};
    ui_set_text(dialog, id_path, link().path);
    show_record(dialog, 1);
}

static void on_command(HWND dialog, int control, int notice)
{
    const int count = dbf_get_anz_records(link().path);
    if (const auto next = dbs_next_record(dialog, control, notice, shown_record, count))
        return show_record(dialog, *next);
    if (control == id_search) {
        if (const auto found = dbs_show_search_dialog(dialog, link().path))
            show_record(dialog, *found);
    } else if (control == IDCANCEL) {
        DestroyWindow(dialog);
    }
}

static INT_PTR CALLBACK DatabaseDlgProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_DESTROY) {
        g_canvas.commands_refused = false;
        SetFocus(g_canvas.canvas);
    }
    return dialog_procedure<look, set_up, on_command>(dialog, message, wparam, lparam);
}

void dbs_open_value_window(HWND owner)
{
    if (!dbs_check_dbase(owner, link()))
        return;
    if (dbf_get_anz_records(link().path) == 0) {
        dbs_tell_empty(owner, link().path);
        return;
    }
    dbs_find_fields(g_open.document);
    g_canvas.commands_refused = true;
    ui_open_modeless_dialog(owner, "DATABASEDLG", DatabaseDlgProc, "DBEinzelauswahl");
}
