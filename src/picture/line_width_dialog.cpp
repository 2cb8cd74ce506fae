#include "doc/live_change.h"
#include "picture/line_sheet.h"
#include "picture/shape_style.h"
#include "ui/dialog_parts.h"

constexpr DialogControl controls[] = {{id_filled, txt::ausgefuellt}};
constexpr DialogLook look = {.position_key = "LiniestDialog",
                             .title = txt::linienstaerke_auswaehlen_32516,
                             .banner = txt::linienstaerke,
                             .help_page = "linienstärke.htm",
                             .movie = "IT0302.SCM",
                             .controls = controls};

static INT_PTR CALLBACK LineWidthDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (const auto result = dialog_look(dialog, look, message, wparam, lparam))
        return *result;
    switch (message) {
    case WM_INITDIALOG:
        shape_set_up_style(dialog);
        shape_show_style(dialog);
        return TRUE;
    case WM_COMMAND:
        if (LOWORD(wparam) == IDOK || LOWORD(wparam) == IDCANCEL)
            EndDialog(dialog, LOWORD(wparam));
        else
            shape_change_style(dialog, LOWORD(wparam), HIWORD(wparam));
        return TRUE;
    }
    return FALSE;
}

void shape_show_line_width_dialog(HWND owner)
{
    const ElementRecord next_before = g_next_shape;
    LiveChange change;
    if (run_dialog(owner, "LINES", LineWidthDialogProc) == IDOK)
        change.keep();
    else
        g_next_shape = next_before;
}
