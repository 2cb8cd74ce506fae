#include "strings_main.h"
#include "support/folders.h"
#include "support/instance_folder.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

constexpr int id_folder = 1093, id_browse = 111;
constexpr struct {
    int control;
    const char *key, *address;  // the address unless the user's own settings file names another
} links[] = {{1096, "Link3", "https://support.microsoft.com"},
             {1094, "Link1", "https://support.microsoft.com/en-us/kb/896358"},
             {1095, "Link2", "https://support.microsoft.com/de-de/kb/896358"}};

static constexpr DialogLook look = {.help_page = "CHMHilfe_remote.htm"};

static bool copy_help_file(const std::string& file, const std::string& folder)
{
    return CopyFileA(file.c_str(), join_path(folder, app_get_file_name(file)).c_str(), FALSE);
}

static bool help_copy_help_files(HWND dialog)
{
    const std::string folder = ui_get_text(dialog, id_folder);
    if (folder.empty()) {
        ui_message(dialog, txt::bitte_machen_sie_eine_eingabe);
        return false;
    }
    copy_help_file(folders.first_steps_help_file, folder);  // help is useful without it too
    if (!copy_help_file(folders.help_file, folder)) {
        ui_message(dialog, txt::dateien_konnten_nicht_kopiert_werden, txt::hinweis, MB_OK | MB_ICONWARNING);
        return false;
    }
    ini_write("CHM", "Path", folder);
    ini_write("CHM", folders.program, folder);
    if (const std::string computer = computer_name(); !computer.empty())
        ini_write("CHM", computer, folder);
    return true;
}

static INT_PTR CALLBACK RemoteHelpDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG) {
        for (const auto& link : links)
            ui_set_text(dialog, link.control, ini_read("CHM", link.key, link.address, "User.ini"));
        ui_set_text(dialog, id_folder, ini_read("CHM", folders.program));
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
        if (help_copy_help_files(dialog))
            EndDialog(dialog, IDOK);
        return TRUE;
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
        return TRUE;
    }
    return FALSE;
}

bool help_show_remote_help_dialog()
{
    return run_dialog(GetFocus(), "DIALOG_REMOTE_HILFE", RemoteHelpDialogProc) == IDOK;
}
