#include "ui/folder_dialogs.h"

#include <utility>

#include "strings_main.h"
#include "support/folders.h"
#include "support/instance_folder.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/controls/app.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/name_dialog.h"

struct FolderDialog {
    DialogLook look;
    std::string folder;                                    // shown first
    bool (*take)(HWND dialog, const std::string& folder);  // false: it stays open
};

static bool take_shown_folder(HWND dialog)
{
    const auto folder = ui_read_text(dialog, id_data_folder);
    return folder && dialog_record<FolderDialog>(dialog).take(dialog, *folder);
}

static void set_up(HWND dialog)
{
    ui_set_text(dialog, id_data_folder, dialog_record<FolderDialog>(dialog).folder);
    ui_focus(dialog, id_data_browse);
}

static void on_command(HWND dialog, int control, int)
{
    if (control == id_data_browse)
        ui_browse_folder_to_control(dialog, id_data_folder);
    else if (control == IDCANCEL || (control == IDOK && take_shown_folder(dialog)))
        EndDialog(dialog, control);
}

// ---- Where the label files lie

static bool use_data_folder(HWND, const std::string& folder)
{
    folders.data = folder;
    ini_write("Daten", "Path", folder);
    return true;
}

bool app_choose_data_folder()
{
    const std::string kept = ini_read("Daten", "Path");
    FolderDialog record = {.look = {.help_page = "Daten_Verzeichnis.htm", .movie = "IM1203.SCM"},
                           .folder = kept.empty() ? folders.data : kept,
                           .take = use_data_folder};
    return run_dialog(GetFocus(), "DIALOG_DATEN_VERZEICHNIS",
                      dialog_procedure<look_in<FolderDialog>, set_up, on_command>, &record) == IDOK;
}

// ---- A copy of the help files on this computer

constexpr struct {
    int control;
    const char *key, *address;  // the address unless the user's own settings file names another
} links[] = {{id_support_link, "Link3", "https://support.microsoft.com"},
             {id_article_link, "Link1", "https://support.microsoft.com/en-us/kb/896358"},
             {id_german_article_link, "Link2", "https://support.microsoft.com/de-de/kb/896358"}};

static INT_PTR CALLBACK RemoteHelpDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_INITDIALOG)
        for (const auto& link : links)
            ui_set_text(dialog, link.control, ini_read("CHM", link.key, link.address, "User.ini"));
    return dialog_procedure<look_in<FolderDialog>, set_up, on_command>(dialog, message, wparam, lparam);
}

static bool copy_help_file(const std::string& file, const std::string& folder)
{
    return CopyFileA(file.c_str(), join_path(folder, app_get_file_name(file)).c_str(), FALSE);
}

static bool help_copy_help_files(HWND dialog, const std::string& folder)
{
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

bool help_show_remote_help_dialog()
{
    static bool is_open = false;
    if (std::exchange(is_open, true))  // F1 in it needs the very folder that it asks for
        return false;
    FolderDialog record = {.look = {.help_page = "CHMHilfe_remote.htm"},
                           .folder = ini_read("CHM", folders.program),
                           .take = help_copy_help_files};
    const bool copied = run_dialog(GetFocus(), "DIALOG_REMOTE_HILFE", RemoteHelpDialogProc, &record) == IDOK;
    is_open = false;
    return copied;
}
