#include "paint/line_size_dialog.h"

#include "paint/paint_tools.h"
#include "strings_main.h"
#include "ui/controls/paint.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"

constexpr int widest_px = 98;

constexpr DialogLook look = {.title = txt::linienstaerke_auswaehlen_32236, .help_page = "Malen.htm"};

static void set_up(HWND dialog)
{
    HWND list = GetDlgItem(dialog, id_widths);
    for (int width_px = 0; width_px <= widest_px; width_px++) {
        const std::string text = width_px ? std::to_string(width_px) : "0,5";
        ui_add_row(list, text);
    }
    ui_choose_row(list, g_paint_tools.line_width_px);
}

static void on_command(HWND dialog, int control, int notice)
{
    const bool is_chosen = control == IDOK || (control == id_widths && notice == LBN_DBLCLK);
    if (is_chosen)
        g_paint_tools.line_width_px = ui_chosen_row(GetDlgItem(dialog, id_widths));
    if (is_chosen || control == IDCANCEL)
        EndDialog(dialog, is_chosen ? IDOK : IDCANCEL);
}

void pic_show_line_size_dialog(HWND owner)
{
    run_dialog(owner, "LINESIZE", dialog_procedure<look, set_up, on_command>);
}
