#include "print/not_printed_dialog.h"

#include <algorithm>

#include "canvas/label_change.h"
#include "strings_main.h"
#include "ui/controls/change.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

constexpr DialogLook look = {.position_key = "NoprintDialog",
                             .banner = txt::nicht_drucken,
                             .help_page = "nicht_drucken.htm",
                             .movie = "IM0605.SCM"};

static void set_up(HWND dialog)
{
    const Elements& elements = g_open.document.elements();
    const auto is_left_out = [&](int index) { return elements[index].has_state(state_not_printed); };
    ui_set_checked(dialog, id_not_printed, std::ranges::any_of(g_open.selection, is_left_out));
}

static void leave_out(bool left_out)
{
    change_label([=](Document& document) {
        for (const int index : g_open.selection)
            document.elements()[index].set_state(state_not_printed, left_out);
    });
}

static void on_command(HWND dialog, int control, int)
{
    if (control == id_not_printed)
        leave_out(ui_is_checked(dialog, id_not_printed));
    else if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
}

void prt_show_no_print_dialog(HWND owner)
{
    LabelChange change;
    if (run_dialog(owner, "NotPrintDlg", dialog_procedure<look, set_up, on_command>) == IDOK)
        change.keep();
}
