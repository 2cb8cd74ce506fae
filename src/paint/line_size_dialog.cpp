#include "paint/line_size_dialog.h"

#include "paint/paint_tools.h"
#include "strings_main.h"
#include "ui/dialog_look.h"

constexpr int id_widths = 100, widest_px = 98;

constexpr DialogLook look = {.title = txt::linienstaerke_auswaehlen_32236, .help_page = "Malen.htm"};

static void list_widths(HWND list)
{
    for (int width_px = 0; width_px <= widest_px; width_px++) {
        const std::string text = width_px ? std::to_string(width_px) : "0.5";
        SendMessageA(list, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text.c_str()));
    }
    SendMessageA(list, LB_SETCURSEL, g_paint_tools.line_width_px, 0);
}

static INT_PTR CALLBACK PaintLineSizeProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (const auto result = dialog_look(dialog, look, message, wparam, lparam))
        return *result;
    if (message == WM_INITDIALOG)
        list_widths(GetDlgItem(dialog, id_widths));
    const bool chosen = wparam == MAKEWPARAM(id_widths, LBN_DBLCLK) || LOWORD(wparam) == IDOK;
    if (message == WM_COMMAND && chosen)
        g_paint_tools.line_width_px = static_cast<int>(SendDlgItemMessageA(dialog, id_widths, LB_GETCURSEL, 0, 0));
    if (message == WM_COMMAND && (chosen || LOWORD(wparam) == IDCANCEL))
        EndDialog(dialog, chosen ? IDOK : IDCANCEL);
    return message == WM_INITDIALOG;
}

void pic_show_line_size_dialog(HWND owner) { run_dialog(owner, "LINESIZE", PaintLineSizeProc); }
