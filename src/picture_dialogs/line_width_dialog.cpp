#include "canvas/label_change.h"
#include "picture_dialogs/line_sheet.h"
#include "picture_dialogs/shape_style.h"
#include "strings_main.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

constexpr DialogLook look = {.position_key = "LiniestDialog",
                             .title = txt::linienstaerke_auswaehlen_32516,
                             .banner = txt::linienstaerke,
                             .help_page = "linienstärke.htm",
                             .movie = "IT0302.SCM"};

static void set_up(HWND dialog)
{
    shape_set_up_style(dialog);
    shape_show_style(dialog);
}

static void on_command(HWND dialog, int control, int notice)
{
    if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
    else
        shape_change_style(dialog, control, notice);
}

void shape_show_line_width_dialog(HWND owner)
{
    const ElementRecord next_before = g_next_shape;
    LabelChange change;
    if (run_dialog(owner, "LINES", dialog_procedure<look, set_up, on_command>) != IDOK) {
        g_next_shape = next_before;
        return;
    }
    if (const auto width = shape_common([](const ElementRecord& shape) { return shape.pen_width(); }))
        g_next_shape.set_pen_width(*width);
    if (const auto style = shape_common([](const ElementRecord& shape) { return shape.pen_style(); }))
        g_next_shape.set_pen_style(*style);
    change.keep();
}
