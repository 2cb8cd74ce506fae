#include "files/description_dialog.h"

#include "canvas/label_change.h"
#include "doc/document_operations.h"
#include "strings_main.h"
#include "support/paths.h"
#include "ui/controls/change.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

constexpr int date_item = 2, file_name_item = 5;  // of Description::print_items

constexpr DialogLook look = {.position_key = "BeschreibungDialog",
                             .banner = txt::beschreibung,
                             .help_page = "Beschreibungsdaten.htm",
                             .movie = "IM01017.SCM"};

// The line is printed beside the labels; with less room the printer would cut it off.
static void enable_lines(HWND dialog, const SheetFormat& format)
{
    constexpr double least_margin_mm = 15;
    const double labels =
        (format.pitch_y - format.label_height) * (format.rows - 1) + format.label_height * format.rows;
    const bool has_top = format.top_offset > least_margin_mm;
    const bool has_bottom = format.sheet_height - labels - format.top_offset > least_margin_mm;
    const bool has_line[] = {has_top, has_bottom};
    for (int i = 0; i < 2; ++i) {
        ui_enable(dialog, id_header + i, has_line[i]);
        if (!has_line[i])
            ui_set_checked(dialog, id_header + i, false);
    }
    ui_enable(dialog, id_print_date, has_top && has_bottom);
    ui_enable(dialog, id_print_file_name, has_top && has_bottom);
}

static void set_up(HWND dialog)
{
    const Description& description = g_open.document.description;
    for (const int field : {id_title, id_author, id_description_remark})
        SendDlgItemMessageA(dialog, field, EM_LIMITTEXT, max_side_text_length, 0);
    ui_set_text(dialog, id_title, description.title);
    ui_set_text(dialog, id_author, description.author);
    ui_set_text(dialog, id_file_name, app_get_file_name(g_open.path));
    ui_set_text(dialog, id_created, description.created);
    ui_set_text(dialog, id_today, doc_today());
    ui_set_text(dialog, id_description_remark, description.remark);
    ui_set_checked(dialog, id_print_date, description.print_items[date_item]);
    ui_set_checked(dialog, id_print_file_name, description.print_items[file_name_item]);
    ui_set_checked(dialog, description.print_footer ? id_footer : id_header, true);
    enable_lines(dialog, g_open.document.format);
}

static void store(HWND dialog)
{
    Description& description = g_open.document.description;
    description.title = ui_get_text(dialog, id_title);
    description.author = ui_get_text(dialog, id_author);
    description.remark = ui_get_text(dialog, id_description_remark);
    description.print_items[date_item] = ui_is_checked(dialog, id_print_date);
    description.print_items[file_name_item] = ui_is_checked(dialog, id_print_file_name);
}

static void on_command(HWND dialog, int control, int)
{
    switch (control) {
    case id_header:
    case id_footer:  // holds at once
        g_open.document.description.print_footer = control == id_footer;
        return;
    case IDOK:
        store(dialog);
        [[fallthrough]];
    case IDCANCEL:
        EndDialog(dialog, control);
    }
}

void doc_show_description_dialog(HWND owner)
{
    LabelChange change;
    run_dialog(owner, "Doc_Dlg", dialog_procedure<look, set_up, on_command>);
    change.keep();
}
