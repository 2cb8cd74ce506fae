#include "setup/target_dialogs.h"

#include <algorithm>

#include "support/paths.h"
#include "ui/choosers.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

constexpr int id_label = 100, id_text = 200, id_browse = 999;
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

FolderFault inst_check_folder(std::string& folder, const std::string& windows_folder)
{
    if (folder.size() < 3 || folder.size() > most_letters_of_folder || folder.substr(1, 2) != ":\\")
        return FolderFault::incomplete;
    std::replace(folder.begin(), folder.end(), ' ', '_');
    const bool is_drive = folder.size() == 3;  // on which all else lies
    const bool is_in_windows = upper(with_backslash(folder)).starts_with(upper(with_backslash(windows_folder)));
    return is_drive || is_in_windows || !has_plain_parts(folder.substr(3)) ? FolderFault::forbidden : FolderFault::none;
}

static void browse(HWND dialog)
{
    const auto folder = ui_choose_folder(dialog, ui_get_text(dialog, id_text));
    if (!folder)
        return;
    if (drive_type(folder->substr(0, 3)) == DRIVE_CDROM)
        ui_message(dialog, setup_txt::laufwerk_hat_nicht_genug_freien, setup_txt::installation_216);
    else
        ui_set_text(dialog, id_text, *folder);
}

static bool take_folder(HWND dialog, InstallRun& run)
{
    std::string folder = ui_get_text(dialog, id_text);
    const FolderFault fault = inst_check_folder(folder, run.windows_folder);
    if (fault == FolderFault::incomplete)
        MessageBeep(MB_OK);
    else if (fault == FolderFault::forbidden)
        ui_message(dialog, setup_txt::waehlen_sie_bitte_ein_anderes, setup_txt::hinweis, MB_OK | MB_ICONERROR);
    else
        run.program_folder = with_backslash(folder);
    ui_focus(dialog, id_text);
    return fault == FolderFault::none;
}

static bool take_group(HWND dialog, InstallRun& run)
{
    const std::string name = trimmed(ui_get_text(dialog, id_text));
    const bool is_good = name.size() >= 3 && is_plain_file_name(name);
    if (is_good)
        run.group_name = name;
    else
        MessageBeep(MB_OK);
    return is_good;
}

constexpr DialogControl folder_controls[] = {{id_label, setup_txt::verzeichnis}, {id_browse, setup_txt::durchsuchen}};
constexpr DialogLook folder_look = {.title = setup_txt::installation_216, .controls = folder_controls};

static void set_up_folder(HWND dialog)
{
    SendDlgItemMessageA(dialog, id_text, EM_LIMITTEXT, most_letters_of_folder, 0);
    ui_set_text(dialog, id_text, app_get_folder(dialog_record<InstallRun>(dialog).program_folder));
    ui_focus(dialog, id_text);
}

static void on_folder_command(HWND dialog, int control, int)
{
    if (control == id_browse)
        browse(dialog);
    else if (control == IDCANCEL || (control == IDOK && take_folder(dialog, dialog_record<InstallRun>(dialog))))
        EndDialog(dialog, control);
}

constexpr DialogControl group_controls[] = {{id_label, setup_txt::gruppenname}};
constexpr DialogLook group_look = {.title = setup_txt::installation_216, .controls = group_controls};

static void set_up_group(HWND dialog)
{
    SendDlgItemMessageA(dialog, id_text, EM_LIMITTEXT, most_letters_of_group, 0);
    ui_set_text(dialog, id_text, dialog_record<InstallRun>(dialog).group_name);
    ui_focus(dialog, id_text);
}

static void on_group_command(HWND dialog, int control, int)
{
    if (control == IDCANCEL || (control == IDOK && take_group(dialog, dialog_record<InstallRun>(dialog))))
        EndDialog(dialog, control);
}

void choose_program_folder(HWND owner, InstallRun& run)
{
    run_dialog(owner, MAKEINTRESOURCEA(317), dialog_procedure<folder_look, set_up_folder, on_folder_command>, &run);
}
void choose_group_name(HWND owner, InstallRun& run)
{
    run_dialog(owner, MAKEINTRESOURCEA(156), dialog_procedure<group_look, set_up_group, on_group_command>, &run);
}
