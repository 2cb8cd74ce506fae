#include "print/not_printed_dialog.h"

#include <algorithm>

#include "doc/live_change.h"
#include "strings_main.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

constexpr int id_not_printed = 100;
constexpr DialogLook look = {.position_key = "NoprintDialog",
                             .banner = txt::nicht_drucken,
                             .help_page = "nicht_drucken.htm",
                             .movie = "IM0605.SCM"};

static INT_PTR CALLBACK NoprintDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (const auto result = dialog_look(dialog, look, message, wparam, lparam))
        return *result;
    Elements& elements = g_open.document.elements();
    if (message == WM_INITDIALOG) {
        const auto is_left_out = [&](int index) { return elements[index].has_state(state_not_printed); };
        ui_set_checked(dialog, id_not_printed, std::ranges::any_of(g_open.selection, is_left_out));
        return TRUE;
    }
    if (message != WM_COMMAND)
        return FALSE;
    if (LOWORD(wparam) == id_not_printed)
        for (const int index : g_open.selection)
            elements[index].set_state(state_not_printed, ui_is_checked(dialog, id_not_printed));
    else if (LOWORD(wparam) == IDOK || LOWORD(wparam) == IDCANCEL)
        EndDialog(dialog, LOWORD(wparam));
    return TRUE;
}

void prt_show_no_print_dialog(HWND owner)
{
    LiveChange change;
    if (run_dialog(owner, "NotPrintDlg", NoprintDialogProc) == IDOK)
        change.keep();
}
