#include "canvas/orientation_dialog.h"

#include "strings_main.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

constexpr int id_upright = 99;  // the others have the number of their angle
constexpr int angles[] = {0, 90, 180, 270};

constexpr DialogControl controls[] = {{IDOK, txt::uebernehmen_32970, txt::hiermit_uebernehmen_sie_die_32447},
                                      {IDCANCEL, txt::schliessen},
                                      {199, 0, 0, "ARBEIT_0"},
                                      {200, 0, 0, "ARBEIT_90"},
                                      {201, 0, 0, "ARBEIT_180"},
                                      {202, 0, 0, "ARBEIT_270"}};
constexpr DialogLook look = {.position_key = "BannerDialog",
                             .title = txt::arbeitsflaeche_drehen,
                             .banner_text = "Arbeitsfläche",
                             .help_page = "Arbeitsfläche_drehen.htm",
                             .movie = "IM070502.SCM",
                             .controls = controls};

static int button_of(int angle) { return angle == 0 ? id_upright : angle; }

static INT_PTR CALLBACK VerthorzDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (const auto result = dialog_look(dialog, look, message, wparam, lparam))
        return *result;
    int& chosen = dialog_record<int>(dialog);
    if (message == WM_INITDIALOG)
        return ui_set_checked(dialog, button_of(chosen), true), TRUE;
    if (message != WM_COMMAND)
        return FALSE;
    for (const int angle : angles)
        if (LOWORD(wparam) == button_of(angle))
            chosen = angle;
    if (LOWORD(wparam) == IDOK || LOWORD(wparam) == IDCANCEL)
        EndDialog(dialog, LOWORD(wparam));
    return TRUE;
}

std::optional<int> geo_show_orientation_dialog(HWND owner, int present)
{
    int chosen = present;
    return run_dialog(owner, "VERTHORZDLG", VerthorzDialogProc, &chosen) == IDOK ? std::optional(chosen) : std::nullopt;
}
