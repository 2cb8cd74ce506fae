#include "database/value_window.h"

#include "canvas/canvas_state.h"
#include "canvas/drop.h"
#include "database/broken_text.h"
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

static std::shared_ptr<const TableRows> shown_table;
static int shown_record;
static FileFinder pictures;

static ElementRecord element_of_row(int field)
{
    const std::string& value = shown_table->records[shown_record - 1].at(field);
    ElementRecord element = canvas_new_db_field(value, field);
    dbs_give_barcode_box(g_open.document, element);
    return dbs_fill_field(g_open.document, std::move(element), value, pictures);
}

static void show_record(HWND dialog, int record)
{
    shown_record = record;
    HWND list = GetDlgItem(dialog, id_values);
    ui_clear_rows(list);
    const std::vector<std::string>& values = shown_table->records[record - 1];
    for (size_t field = 0; field < shown_table->fields.size(); ++field)
        ui_add_row(list, shown_table->fields[field] + ":\t" + dbs_on_one_line(values[field]));
    dbs_show_record_number(dialog, record);
}

static void set_up(HWND dialog)
{
    constexpr int tab_stop = 66;
    HWND list = GetDlgItem(dialog, id_values);
    SendMessageA(list, LB_SETTABSTOPS, 1, reinterpret_cast<LPARAM>(&tab_stop));
    dbs_let_drag(list, element_of_row);
    pictures = {};
    ui_set_text(dialog, id_path, g_open.document.database.path);
    show_record(dialog, 1);
}

static void on_command(HWND dialog, int control, int notice)
{
    const int count = static_cast<int>(shown_table->records.size());
    if (const auto next = dbs_next_record(dialog, control, notice, shown_record, count))
        return show_record(dialog, *next);
    if (control == id_search) {
        if (const auto found = dbs_show_search_dialog(dialog, shown_table))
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
    shown_table = dbs_read_records(owner, g_open.document);
    if (!shown_table)
        return;
    g_canvas.commands_refused = true;
    ui_open_modeless_dialog(owner, "DATABASEDLG", DatabaseDlgProc, "DBEinzelauswahl");
}
