#include "ui/data_folder_dialog.h"

#include "strings_main.h"
#include "support/folders.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

constexpr int id_folder = 1093, id_browse = 111;

static constexpr DialogLook look = {.help_page = "Daten_Verzeichnis.htm", .movie = "IM1203.SCM"};

static bool take_folder(HWND dialog)
{
    const std::string folder = ui_get_text(dialog, id_folder);
    if (folder.empty()) {
        ui_message(dialog, txt::bitte_machen_sie_eine_eingabe);
        return false;
    }
    folders.data = folder;
    ini_write("Daten", "Path", folder);
    return true;
}

static INT_PTR CALLBACK DataFolderDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG) {
        ui_set_text(dialog, id_folder, ini_read("Daten", "Path", folders.data));
        ui_set_text(dialog, IDCANCEL, "Einstellung später vornehmen");
        return TRUE;
    }
    if (message != WM_COMMAND)
        return FALSE;
    switch (LOWORD(wparam)) {
    case id_browse:
        ui_browse_folder_to_control(dialog, id_folder);
        return TRUE;
    case IDOK:
        if (take_folder(dialog))
            EndDialog(dialog, IDOK);
        return TRUE;
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
        return TRUE;
    }
    return FALSE;
}

bool app_choose_data_folder()
{
    return run_dialog(GetFocus(), "DIALOG_DATEN_VERZEICHNIS", DataFolderDialogProc) == IDOK;
}
