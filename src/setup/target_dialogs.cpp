#include "setup/target_dialogs.h"

#include <algorithm>

#include "setup/controls.h"
#include "support/path_root.h"
#include "support/paths.h"
#include "ui/choosers.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

constexpr int most_letters_of_folder = 99, most_letters_of_group = 49;

static bool has_plain_parts(std::string_view folder)
{
    while (!folder.empty()) {
        const size_t end = std::min(folder.find('\\'), folder.size());
        const std::string_view part = folder.substr(0, end);
        if (!is_plain_file_name(part) || part.find('.') != std::string_view::npos)
            return false;
        folder.remove_prefix(std::min(end + 1, folder.size()));
    }
    return true;
}

FolderFault inst_check_folder(const std::string& folder, const std::string& windows_folder)
{
    const std::string whole = with_backslash(folder), root = path_root(folder);
    if (root.empty() || folder.size() > most_letters_of_folder)
        return FolderFault::incomplete;
    const bool is_drive = whole == root && !root.starts_with("\\\\");  // on which all else lies
    const bool is_in_windows = lies_in(whole, with_backslash(windows_folder));
    return is_drive || is_in_windows || !has_plain_parts(std::string_view(whole).substr(root.size()))
               ? FolderFault::forbidden
               : FolderFault::none;
}

static void browse(HWND dialog)
{
    const auto folder = ui_choose_folder(dialog, ui_get_text(dialog, id_entry));
    if (!folder)
        return;
    if (drive_type(folder->substr(0, 3)) == DRIVE_CDROM)
        ui_message(dialog, setup_txt::laufwerk_hat_nicht_genug_freien, setup_txt::installation_216);
    else
        ui_set_text(dialog, id_entry, *folder);
}

static bool take_folder(HWND dialog, InstallRun& run)
{
    const std::string folder = ui_get_text(dialog, id_entry);
    const FolderFault fault = inst_check_folder(folder, run.windows_folder);
    if (fault == FolderFault::incomplete)
        MessageBeep(MB_OK);
    else if (fault == FolderFault::forbidden)
        ui_message(dialog, setup_txt::waehlen_sie_bitte_ein_anderes, setup_txt::hinweis, MB_OK | MB_ICONERROR);
    else if (!is_within_reach(folder))
        ui_message(dialog, fill_in(setup_txt::prozent_s_ist_nicht_erreichbar, {folder}), setup_txt::hinweis,
                   MB_OK | MB_ICONERROR);
    else {
        run.program_folder = with_backslash(folder);
        return true;
    }
    ui_focus(dialog, id_entry);
    return false;
}

static bool take_group(HWND dialog, InstallRun& run)
{
    const std::string name = trimmed(ui_get_text(dialog, id_entry));
    const bool is_good = name.size() >= 3 && is_plain_file_name(name);
    if (is_good)
        run.group_name = name;
    else
        MessageBeep(MB_OK);
    return is_good;
}

constexpr DialogLook entry_look = {.title = setup_txt::installation_216};

static void set_up_folder(HWND dialog)
{
    SendDlgItemMessageA(dialog, id_entry, EM_LIMITTEXT, most_letters_of_folder, 0);
    ui_set_text(dialog, id_entry, app_get_folder(dialog_record<InstallRun>(dialog).program_folder));
    ui_focus(dialog, id_entry);
}

static void on_folder_command(HWND dialog, int control, int)
{
    if (control == id_entry_browse)
        browse(dialog);
    else if (control == IDCANCEL || (control == IDOK && take_folder(dialog, dialog_record<InstallRun>(dialog))))
        EndDialog(dialog, control);
}

static void set_up_group(HWND dialog)
{
    SendDlgItemMessageA(dialog, id_entry, EM_LIMITTEXT, most_letters_of_group, 0);
    ui_set_text(dialog, id_entry, dialog_record<InstallRun>(dialog).group_name);
    ui_focus(dialog, id_entry);
}

static void on_group_command(HWND dialog, int control, int)
{
    if (control == IDCANCEL || (control == IDOK && take_group(dialog, dialog_record<InstallRun>(dialog))))
        EndDialog(dialog, control);
}

void choose_program_folder(HWND owner, InstallRun& run)
{
    run_dialog(owner, "PROGRAM_FOLDER", dialog_procedure<entry_look, set_up_folder, on_folder_command>, &run);
}
void choose_group_name(HWND owner, InstallRun& run)
{
    run_dialog(owner, "GROUP_NAME", dialog_procedure<entry_look, set_up_group, on_group_command>, &run);
}
