#include "setup/target_dialogs.h"

#include <algorithm>

#include "support/paths.h"
#include "ui/choosers.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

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

static INT_PTR CALLBACK FolderDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogControl controls[] = {{id_label, setup_txt::verzeichnis},
                                                 {id_browse, setup_txt::durchsuchen}};
    static constexpr DialogLook look = {.title = setup_txt::installation_216, .controls = controls};
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    auto& run = dialog_record<InstallRun>(dialog);
    if (message == WM_INITDIALOG) {
        SendDlgItemMessageA(dialog, id_text, EM_LIMITTEXT, most_letters_of_folder, 0);
        ui_set_text(dialog, id_text, app_get_folder(run.program_folder));
        return ui_focus(dialog, id_text), FALSE;
    }
    if (message != WM_COMMAND)
        return FALSE;
    switch (LOWORD(wparam)) {
    case id_browse:
        return browse(dialog), TRUE;
    case IDOK:
        return take_folder(dialog, run) && EndDialog(dialog, IDOK), TRUE;
    case IDCANCEL:
        return EndDialog(dialog, IDCANCEL), TRUE;
    }
    return FALSE;
}

static INT_PTR CALLBACK GroupDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogControl controls[] = {{id_label, setup_txt::gruppenname}};
    static constexpr DialogLook look = {.title = setup_txt::installation_216, .controls = controls};
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    auto& run = dialog_record<InstallRun>(dialog);
    if (message == WM_INITDIALOG) {
        SendDlgItemMessageA(dialog, id_text, EM_LIMITTEXT, most_letters_of_group, 0);
        ui_set_text(dialog, id_text, run.group_name);
        return ui_focus(dialog, id_text), FALSE;
    }
    if (message == WM_COMMAND && (LOWORD(wparam) == IDCANCEL || (LOWORD(wparam) == IDOK && take_group(dialog, run))))
        return EndDialog(dialog, LOWORD(wparam)), TRUE;
    return FALSE;
}

void choose_program_folder(HWND owner, InstallRun& run)
{
    run_dialog(owner, MAKEINTRESOURCEA(317), FolderDialogProc, &run);
}
void choose_group_name(HWND owner, InstallRun& run) { run_dialog(owner, MAKEINTRESOURCEA(156), GroupDialogProc, &run); }
