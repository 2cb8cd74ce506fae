#include "canvas/orientation_dialog.h"

#include "strings_main.h"
#include "ui/controls/change.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

constexpr int angles[] = {0, 90, 180, 270};

constexpr DialogControl controls[] = {{IDOK, txt::hiermit_uebernehmen_sie_die_32447},
                                      {id_picture_0, 0, "ARBEIT_0"},
                                      {id_picture_90, 0, "ARBEIT_90"},
                                      {id_picture_180, 0, "ARBEIT_180"},
                                      {id_picture_270, 0, "ARBEIT_270"}};
constexpr DialogLook look = {.position_key = "BannerDialog",
                             .title = txt::arbeitsflaeche_drehen,
                             .banner = txt::arbeitsflaeche,
                             .help_page = "Arbeitsfläche_drehen.htm",
                             .movie = "IM070502.SCM",
                             .controls = controls};

static int button_of(int angle) { return angle == 0 ? id_orientation_upright : angle; }

static void set_up(HWND dialog) { ui_set_checked(dialog, button_of(dialog_record<int>(dialog)), true); }

static void on_command(HWND dialog, int control, int)
{
    for (const int angle : angles)
        if (control == button_of(angle))
            dialog_record<int>(dialog) = angle;
    if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
}

std::optional<int> geo_show_orientation_dialog(HWND owner, int present)
{
    int chosen = present;
    return run_dialog(owner, "VERTHORZDLG", dialog_procedure<look, set_up, on_command>, &chosen) == IDOK
               ? std::optional(chosen)
               : std::nullopt;
}
