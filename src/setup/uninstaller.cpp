#include "setup/uninstaller.h"

#include <shlobj.h>

#include <algorithm>

#include "setup/controls.h"
#include "setup/install_log.h"
#include "setup/registration.h"
#include "setup/shell_links.h"
#include "strings_dismantler.h"
#include "strings_main.h"
#include "support/copy_file.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/instance_folder.h"
#include "support/message.h"
#include "support/path_root.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/file_errors.h"
#include "ui/property_sheet.h"

// The log could name anything: only what lies in the program folder is ours, and no link may lead out of it.
static bool is_inside(const UninstallRun& run, const std::string& path)
{
    const std::string full = full_path(path), &program = run.program_folder;
    if (!lies_in(full, program))
        return false;
    for (std::string folder = app_get_folder(full); folder.size() >= program.size(); folder = app_get_folder(folder))
        if (const DWORD found = GetFileAttributesA(folder.c_str());
            found != INVALID_FILE_ATTRIBUTES && (found & FILE_ATTRIBUTE_REPARSE_POINT))
            return false;
    return true;
}

static void unregister_drivers(const UninstallRun& run, const std::vector<std::string>& files)
{
    const bool were_installed = std::any_of(files.begin(), files.end(), [](const std::string& file) {
        return equal_ignoring_case(app_get_file_name(file), "dao350.dll");
    });
    if (were_installed)
        inst_register_dao_drivers(run.program_folder, DriverStep::unregister_them);
}

static void uninst_delete_logged_files(const UninstallRun& run, const std::vector<std::string>& files,
                                       FileProgress& progress)
{
    for (const std::string& file : files) {
        progress.show(app_get_file_name(file));
        if (is_inside(run, file) && DeleteFileA(file.c_str()))
            progress.file_done();
    }
}

// Folders that hold something stay. Those inside others come first.
static void delete_empty_folders(const UninstallRun& run)
{
    std::vector<std::string> folders = logged_folders(run.log);
    folders.push_back(run.program_folder + "Ordner\\" + ui_string(txt::aktenordner_2846));  // made when first saving
    for (const char* own : {"BackUp", "0#tmps", settings_folder}) {
        folders.push_back(run.program_folder + own);
        for (const FolderEntry& entry : list_folder(folders.back()))
            if (entry.is_folder)
                folders.push_back(run.program_folder + own + "\\" + entry.name);
    }
    for (auto folder = folders.rbegin(); folder != folders.rend(); ++folder) {
        const bool is_above = lies_in(run.program_folder, with_backslash(*folder));
        const bool is_ours = is_inside(run, with_backslash(*folder));
        if (is_ours)
            delete_unfinished_files(*folder);
        if (is_ours || is_above)
            RemoveDirectoryA(folder->c_str());
    }
}

// Where the labels lie that all computers use, the next installation has to know as well.
static void delete_network_ini(const UninstallRun& run)
{
    const std::string ini = run.program_folder + "inst.ini";
    if (!is_absolute_path(ini_read("Daten", "Path", "", ini)))
        DeleteFileA(ini.c_str());
}

static void delete_program_folder(const UninstallRun& run, FileProgress& progress)
{
    InstallLog(run.log).forget_changed_templates();
    const std::vector<std::string> files = logged_files(run.log);
    unregister_drivers(run, files);
    uninst_delete_logged_files(run, files, progress);
    delete_network_ini(run);
    delete_empty_folders(run);
}

static std::string program_file(const std::string& program_folder)
{
    return with_backslash(program_folder) + ui_string(dismantler_txt::quorvantel_server_demo_exe);
}

// Labels open with it from now on.
static void return_to_other_installation(const UninstallRun& run)
{
    for (const FolderEntry& entry : list_folder(run.windows_folder, "Dismantler*.ini")) {
        const std::string folder = ini_read("Path", "Execute", "", run.windows_folder + entry.name);
        if (equal_ignoring_case(folder, run.program_folder) || !file_exists(program_file(folder)))
            continue;
        associate_documents(program_file(folder));
        ini_write("Path", "SETUP", folder, run.windows_folder + run.program_name + ".ini");
        return;
    }
}

// All that Windows knows of the program
static void forget_program(const UninstallRun& run)
{
    const std::string uninstaller = app_set_extension(run.log, ".exe"),
                      ini = run.windows_folder + run.program_name + ".ini";
    const std::string own_desktop = shell_folder(CSIDL_DESKTOPDIRECTORY);  // where older installations put them
    for (const std::string& folder : {desktop_folder(), own_desktop, program_group_folder(run.group_name)})
        delete_program_links(folder, run.program_folder, uninstaller);
    unlist_program(uninstaller);
    if (equal_ignoring_case(ini_read("Path", "SETUP", "", ini),
                            run.program_folder))  // not that of a later installation
        DeleteFileA(ini.c_str());
    if (remove_associations(program_file(run.program_folder)))
        return_to_other_installation(run);
}

bool uninst_delete_program(const UninstallRun& run, FileProgress& progress)
{
    constexpr size_t drive_length = 3;
    if (run.program_folder.size() <= drive_length)
        return false;  // the log is damaged
    if (run.for_all)
        delete_program_folder(run, progress);
    forget_program(run);
    const std::vector<std::string> files = run.for_all ? logged_files(run.log) : std::vector<std::string>();
    if (std::ranges::none_of(files, [&](const std::string& file) { return is_inside(run, file) && file_exists(file); }))
        DeleteFileA(run.log.c_str());  // else it can be tried again
    if (list_folder(run.windows_folder, "Dismantler*.ini").empty())
        DeleteFileA((run.windows_folder + "m_s.ini").c_str());  // the user's name, proposed by the next installation
    progress.all_done();
    const std::string group = program_group_folder(run.group_name);
    return !folder_exists(group) || !list_folder(group).empty() || RemoveDirectoryA(group.c_str());
}

// Whose settings lie in the program folder
static std::vector<std::string> other_computers(const UninstallRun& run)
{
    std::vector<std::string> others;
    for (const FolderEntry& entry : list_folder(run.program_folder + settings_folder))
        if (entry.is_folder && !equal_ignoring_case(entry.name, computer_name()))
            others.push_back(entry.name);
    return others;
}

UninstallRun uninst_read_log(const std::string& log)
{
    UninstallRun run;
    run.windows_folder = with_backslash(app_get_folder(log));
    run.log = log;
    run.program_name = file_stem(ui_string(dismantler_txt::quorvantel_server_demo_exe));
    run.group_name = ini_read("Gruppe", "Name", ui_string(dismantler_txt::fennmoor_quorvantel_server_demo), run.log);
    const std::string folder =
        ini_read("Path", "Execute", ui_string(dismantler_txt::c_zor_quorvantel_server_demo), run.log);
    run.program_folder = with_backslash(full_path(folder));
    run.for_all = !logged_files(log).empty();
    return run;
}

static std::optional<INT_PTR> uninstall_page(HWND page, int title, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_INITDIALOG)
        wizard_page_title(page, title);
    if (notice_code(message, lparam) == PSN_QUERYCANCEL) {
        const bool leaves = ui_message(page, dismantler_txt::wollen_sie_wirklich_abbrechen,
                                       dismantler_txt::deinstallation_103, MB_YESNO | MB_ICONQUESTION) == IDYES;
        return sheet_answer(page, *reinterpret_cast<NMHDR*>(lparam), leaves);
    }
    return wizard_page(page, message, wparam, lparam);
}

// False when the user does not want it after all. On a server others may work with the program, though those who may
// not write there or have yet to start it leave no settings by which they are known.
static bool agrees(HWND page, UninstallRun& run)
{
    const std::string folder = app_get_folder(run.program_folder);
    const std::vector<std::string> others = run.for_all ? other_computers(run) : std::vector<std::string>();
    if (others.empty() && !(run.for_all && lies_on_server(run.program_folder)))
        return ui_message(page,
                          fill_in(run.for_all ? dismantler_txt::wollen_sie_das_programm_wirklich
                                              : dismantler_txt::nur_von_diesem_rechner,
                                  {folder}),
                          dismantler_txt::deinstallation_138, MB_YESNO | MB_ICONEXCLAMATION) == IDYES;
    const int answer =
        ui_message(page,
                   others.empty() ? fill_in(dismantler_txt::liegt_auf_einem_server, {folder})
                                  : fill_in(dismantler_txt::auch_andere_rechner, {folder, ui_list_names(others)}),
                   dismantler_txt::deinstallation_138, MB_YESNOCANCEL | MB_ICONEXCLAMATION | MB_DEFBUTTON2);
    run.for_all = answer == IDYES;
    return answer != IDCANCEL;
}

static bool uninstall(HWND page, UninstallRun& run)
{
    if (!is_within_reach(run.program_folder)) {
        ui_message(page, fill_in(dismantler_txt::prozent_s_ist_nicht_erreichbar, {app_get_folder(run.program_folder)}),
                   dismantler_txt::deinstallation_138);
        return false;
    }
    if (!agrees(page, run))
        return false;
    if (run.for_all && is_running(program_file(run.program_folder))) {
        ui_message(page, dismantler_txt::bitte_beenden_sie_zuerst_das, dismantler_txt::deinstallation_138);
        return false;
    }
    wizard_page_title(page, dismantler_txt::deinstallations_status_bitte_druecken);
    wizard_offer(page, false, WizardStep::none);
    FileProgress progress(page, id_removed_strip, id_removed_file, static_cast<int>(logged_files(run.log).size()));
    if (!uninst_delete_program(run, progress))
        ui_message(page, dismantler_txt::kann_gruppe_nicht_loeschen, dismantler_txt::fehler);
    return true;
}

static INT_PTR CALLBACK UninstallPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = uninstall_page(page, dismantler_txt::programm_entfernen, message, wparam, lparam))
        return *done;
    auto& run = dialog_record<UninstallRun>(page);
    if (message == WM_INITDIALOG) {
        ui_set_text(page, id_removed_program, dismantler_txt::quorvantel_server_demo);
        ui_set_text(page, id_removed_folder_label, dismantler_txt::verzeichnis);
        ui_set_text(page, id_removed_folder, app_get_folder(run.program_folder));
        ui_center_window(GetParent(page));
    }
    switch (notice_code(message, lparam)) {
    case PSN_SETACTIVE:
        wizard_offer(page, false, WizardStep::next);
        wizard_focus_next(page);
        break;
    case PSN_WIZNEXT:
        return sheet_answer(page, *reinterpret_cast<NMHDR*>(lparam), uninstall(page, run));
    }
    return FALSE;
}

static INT_PTR CALLBACK UninstallFinishPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = uninstall_page(page, dismantler_txt::deinstallation_abgeschlossen, message, wparam, lparam))
        return *done;
    if (notice_code(message, lparam) == PSN_SETACTIVE) {
        wizard_offer(page, false, WizardStep::finish);
        wizard_focus_next(page);
    }
    return FALSE;
}

void uninst_run_wizard(HWND owner, UninstallRun& run)
{
    const SheetPage pages[] = {{"REMOVE_PAGE", dismantler_txt::deinstallation_1, UninstallPageProc},
                               {"REMOVED_PAGE", dismantler_txt::deinstallation_1, UninstallFinishPageProc}};
    run_wizard(owner, dismantler_txt::deinstallation_103, pages, 0, &run, false);
}

// Windows deletes it at the next restart. By then a new installation may have put its own uninstaller into this place,
// so this one gives up its name.
void uninst_delete_itself(const std::string& own)
{
    const std::string old = own + ".alt";
    if (MoveFileExA(own.c_str(), old.c_str(), MOVEFILE_REPLACE_EXISTING))
        MoveFileExA(old.c_str(), nullptr, MOVEFILE_DELAY_UNTIL_REBOOT);
}

int uninst_win_main()
{
    constexpr int id_icon = 106;
    InitCommonControls();
    const std::string own = program_path();
    UninstallRun run = uninst_read_log(join_path(system_path(GetWindowsDirectoryA), file_stem(own) + ".ini"));
    uninst_run_wizard(open_ground({"WINSTALL:MAIN", dismantler_txt::deinstallation_1, id_icon, RGB(0, 0, 255)}), run);
    if (!file_exists(run.log))  // all is gone but this program
        uninst_delete_itself(own);
    return 0;
}
