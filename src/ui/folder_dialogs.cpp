#include "ui/folder_dialogs.h"

#include "support/folders.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/controls/app.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/name_dialog.h"

static void set_up(HWND dialog)
{
    const std::string kept = ini_read("Daten", "Path");
    ui_set_text(dialog, id_data_folder, kept.empty() ? folders.data : kept);
    ui_focus(dialog, id_data_browse);
}

static bool take_folder(HWND dialog)
{
    const auto folder = ui_read_text(dialog, id_data_folder);
    if (!folder)
        return false;
    folders.data = *folder;
    ini_write("Daten", "Path", *folder);
    return true;
}

static void on_command(HWND dialog, int control, int)
{
    if (control == id_data_browse)
        ui_browse_folder_to_control(dialog, id_data_folder);
    else if (control == IDCANCEL || (control == IDOK && take_folder(dialog)))
        EndDialog(dialog, control);
}

static constexpr DialogLook look = {.help_page = "Daten_Verzeichnis.htm", .movie = "IM1203.SCM"};

bool app_choose_data_folder()
{
    return run_dialog(GetFocus(), "DIALOG_DATEN_VERZEICHNIS", dialog_procedure<look, set_up, on_command>) == IDOK;
}
