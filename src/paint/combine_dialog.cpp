#include "paint/combine_dialog.h"

#include "ui/controls/paint_dialogs.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"

constexpr DialogLook look = {.help_page = "Effekte.htm"};

struct CombineDialog {
    const std::vector<std::string>& names;
    CombinedPicture choice = {};
};

static void set_up(HWND dialog)
{
    for (const std::string& name : dialog_record<CombineDialog>(dialog).names)
        ui_add_row(GetDlgItem(dialog, id_combine_pictures), name);
    ui_choose_row(GetDlgItem(dialog, id_combine_pictures), 0);
    ui_set_checked(dialog, id_stretched, true);
}

static void on_command(HWND dialog, int control, int)
{
    if (control == IDOK)
        dialog_record<CombineDialog>(dialog).choice = {ui_chosen_row(GetDlgItem(dialog, id_combine_pictures)),
                                                       ui_is_checked(dialog, id_repeated)};
    if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
}

std::optional<CombinedPicture> pic_ask_combined_picture(HWND owner, const std::vector<std::string>& names)
{
    CombineDialog record = {names};
    const bool chosen =
        run_dialog(owner, "PICTURE_COMBINE", dialog_procedure<look, set_up, on_command>, &record) == IDOK;
    return chosen ? std::optional(record.choice) : std::nullopt;
}
