// The pages from the welcome to the installed program
#include <windows.h>
#include <mmsystem.h>
#include <shellapi.h>

#include "setup/closing_steps.h"
#include "setup/controls.h"
#include "setup/copy_run.h"
#include "setup/registration.h"
#include "setup/target_dialogs.h"
#include "setup/wizard_pages.h"
#include "support/foreign_text.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/help.h"
#include "ui/movie_player.h"

static void inst_play_video_help(HWND page, const std::string& folder, const char* movie)
{
    if (file_exists(folder + movie))
        help_start_movie(folder, movie);
    else
        ui_message(page, fill_in(setup_txt::die_datei_prozent_s_ist_nicht, {movie}), setup_txt::hinweis);
}

INT_PTR CALLBACK StartPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = setup_page(page, setup_txt::willkommen_zum_installations_wizard, message, wparam, lparam))
        return *done;
    auto& run = dialog_record<InstallRun>(page);
    const std::string videos = run.setup_folder + "Video\\";
    if (message == WM_INITDIALOG) {
        ui_center_window(GetParent(page));
        ui_show(page, id_play_movie, file_exists(videos + movie_player));
    }
    if (notice_code(message, lparam) == PSN_SETACTIVE)
        wizard_offer(page, false, WizardStep::next);
    switch (clicked_control(message, wparam)) {
    case id_play_movie:
        inst_play_video_help(page, videos, "ZORTEST.SCM");
        break;
    case id_install:
        PropSheet_PressButton(GetParent(page), PSBTN_NEXT);
        break;
    case id_leave:
        run.ends_unasked = true;
        PropSheet_PressButton(GetParent(page), PSBTN_CANCEL);
    }
    return FALSE;
}

INT_PTR CALLBACK WelcomePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = setup_page(page, setup_txt::willkommen_zum_installations_wizard, message, wparam, lparam))
        return *done;
    const auto& run = dialog_record<InstallRun>(page);
    if (message == WM_INITDIALOG) {
        ui_set_text(page, id_welcome,
                    fill_in(setup_txt::willkommen_zur_prozent_s_installation, {run.product.display_name}));
        ui_set_text(page, id_program_name, run.product.display_name);
        ui_center_window(GetParent(page));
        PlaySoundA((run.setup_folder + "EXE\\start.wav").c_str(), nullptr, SND_FILENAME | SND_ASYNC | SND_NODEFAULT);
    }
    if (notice_code(message, lparam) == PSN_SETACTIVE) {
        wizard_offer(page, false, WizardStep::next);
        wizard_focus_next(page);
    }
    return FALSE;
}

static std::string licence_text()
{
    const HRSRC resource = FindResourceA(nullptr, "LIZENZTEXT", "TEXTE");
    const auto data = static_cast<const char*>(LockResource(LoadResource(nullptr, resource)));
    std::string text;
    for (const char letter : take_text({data, SizeofResource(nullptr, resource)}, CP_UTF8))
        text += letter == '\n' ? "\r\n" : std::string(1, letter);
    return text;
}

INT_PTR CALLBACK LicenceAgreementPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = setup_page(page, setup_txt::bitte_lesen_sie_die, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG) {
        ui_set_text(page, id_licence, licence_text());
        ui_set_checked(page, id_refuse, true);
    }
    const bool agrees = ui_is_checked(page, id_agree), is_shown = notice_code(message, lparam) == PSN_SETACTIVE;
    if (clicked_control(message, wparam) || is_shown)
        wizard_offer(page, true, agrees ? WizardStep::next : WizardStep::none);
    if (is_shown)
        sheet_focus(page, agrees ? id_agree : id_refuse);  // the focus would choose the other one
    return FALSE;
}

constexpr const char* user_ini = "m_s.ini";

static void propose_user(InstallRun& run)
{
    const std::string ini = run.windows_folder + user_ini, windows_ini = run.windows_folder + "win.ini";
    run.user_name = ini_read("Setup", "Name", "", ini);
    run.company = trimmed(ini_read("Setup", "Firma", "", ini));  // one blank stands for none
    if (!run.user_name.empty())
        return;
    char name[256] = "";
    DWORD size = sizeof name;
    GetUserNameA(name, &size);
    run.user_name = ini_read("MS User Info", "DefName", name, windows_ini);
    run.company = ini_read("MS User Info", "DefCompany", "", windows_ini);
}

INT_PTR CALLBACK UserInfoPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    constexpr int most_letters = 39;
    if (auto done = setup_page(page, setup_txt::geben_sie_bitte_ihre_benutzer, message, wparam, lparam))
        return *done;
    auto& run = dialog_record<InstallRun>(page);
    if (message == WM_INITDIALOG) {
        propose_user(run);
        for (const auto& [control, text] : {std::pair(id_user_name, run.user_name), {id_company, run.company}}) {
            SendDlgItemMessageA(page, control, EM_LIMITTEXT, most_letters, 0);
            ui_set_text(page, control, text.substr(0, most_letters));
        }
    }
    switch (notice_code(message, lparam)) {
    case PSN_SETACTIVE:
        wizard_offer(page, true, WizardStep::next);
        sheet_focus(page, id_user_name);
        break;
    case PSN_WIZNEXT:
        run.user_name = trimmed(ui_get_text(page, id_user_name));
        run.company = ui_get_text(page, id_company);
        if (run.user_name.empty()) {
            ui_message(page, setup_txt::bitte_geben_sie_namen_an, setup_txt::installation_216);
            ui_focus(page, id_user_name);
        } else {
            ini_write("Setup", "Name", run.user_name, run.windows_folder + user_ini);
            ini_write("Setup", "Firma", run.company.empty() ? " " : run.company, run.windows_folder + user_ini);
        }
        return sheet_answer(page, *reinterpret_cast<NMHDR*>(lparam), !run.user_name.empty());
    }
    return FALSE;
}

// The usual folder, or one that the user has just chosen. This computer may have installed the program there, or
// another.
static void show_folder(HWND page, const InstallRun& run)
{
    const std::string folder = app_get_folder(run.program_folder);
    ui_set_text(page, id_program_folder, folder);
    SendDlgItemMessageA(page, id_program_folder, EM_SETSEL, folder.size(), folder.size());
    SendDlgItemMessageA(page, id_program_folder, EM_SCROLLCARET, 0, 0);
    for (const int control : {id_installed_note, id_update, id_this_computer})
        ui_show(page, control, file_exists(run.program_file()));
    const bool is_own = !ini_read("Path", "Execute", "", run.install_log()).empty();
    CheckRadioButton(page, id_update, id_this_computer, is_own ? id_update : id_this_computer);
}

static InstallKind chosen_kind(HWND page, const InstallRun& run)
{
    return !file_exists(run.program_file()) ? InstallKind::first
           : ui_is_checked(page, id_update) ? InstallKind::update
                                            : InstallKind::this_computer;
}

INT_PTR CALLBACK TargetFolderPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = setup_page(page, setup_txt::bitte_waehlen_sie_den_ordner_aus_in, message, wparam, lparam))
        return *done;
    auto& run = dialog_record<InstallRun>(page);
    if (message == WM_INITDIALOG) {
        const std::string usual = ui_string(setup_txt::c_zor) + run.product.program_name,
                          proposed = run.setting("Version", "Path", usual);
        run.program_folder = with_backslash(ini_read("Path", "SETUP", proposed, run.program_ini()));  // to update it
        show_folder(page, run);
    }
    if (clicked_control(message, wparam) == id_other_folder) {
        choose_program_folder(page, run);
        show_folder(page, run);
    }
    switch (notice_code(message, lparam)) {
    case PSN_SETACTIVE:
        wizard_offer(page, true, WizardStep::next);
        wizard_focus_next(page);
        break;
    case PSN_WIZNEXT:
        run.kind = chosen_kind(page, run);
    }
    return FALSE;
}

INT_PTR CALLBACK ProgramGroupPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = setup_page(page, setup_txt::bitte_waehlen_sie_einen_programm, message, wparam, lparam))
        return *done;
    auto& run = dialog_record<InstallRun>(page);
    if (message == WM_INITDIALOG)
        run.group_name =
            ini_read("Gruppe", "Name",
                     run.setting("Version", "Gruppe", ui_string(setup_txt::fennmoor) + run.product.display_name),
                     run.install_log());
    if (clicked_control(message, wparam) == id_other_group)
        choose_group_name(page, run);
    if (message == WM_INITDIALOG || message == WM_COMMAND)
        ui_set_text(page, id_group, run.group_name);
    if (notice_code(message, lparam) == PSN_SETACTIVE) {
        wizard_offer(page, true, WizardStep::next);
        wizard_focus_next(page);
    }
    return FALSE;
}

static void inst_show_summary(HWND page, const InstallRun& run)
{
    const std::string what = run.kind == InstallKind::update          ? ui_string(setup_txt::programm_wird_aktualisiert)
                             : run.kind == InstallKind::this_computer ? ui_string(setup_txt::nur_dieser_rechner)
                                                                      : "";
    ui_set_text(
        page, id_summary,
        fill_in(setup_txt::name_prozent_s_firma_prozent_s,
                {run.user_name, run.company, app_get_folder(run.program_folder), run.group_name, what, "", "", ""}));
}

static bool install(HWND page, InstallRun& run)
{
    if (run.kind == InstallKind::update && is_running(run.program_file())) {
        ui_message(page, setup_txt::programm_laeuft_noch, setup_txt::hinweis);
        return false;
    }
    ui_set_text(page, id_begin_note, setup_txt::kopiere_datei);
    wizard_page_title(page, setup_txt::setup_status_kopiere_dateien);
    wizard_offer(page, false, WizardStep::none);
    InstallLog log(run.install_log());
    FileProgress progress(page, id_copied_strip, id_copied_file, files_to_copy(run));
    const std::string failed = inst_copy_program_files(run, log, progress);
    if (failed.empty()) {
        inst_finish_install(run, log);
        run.ends_unasked = true;
        return true;
    }
    ui_message(page, ui_string(setup_txt::installation_ist_nicht_komplett) + "\n" + failed, setup_txt::installation_216,
               MB_OK | MB_ICONERROR);
    wizard_page_title(page, setup_txt::einstellungen_vor_dem_kopieren);
    wizard_offer(page, true, WizardStep::next);
    return false;
}

INT_PTR CALLBACK CopyPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = setup_page(page, setup_txt::einstellungen_vor_dem_kopieren, message, wparam, lparam))
        return *done;
    auto& run = dialog_record<InstallRun>(page);
    switch (notice_code(message, lparam)) {
    case PSN_SETACTIVE:
        inst_show_summary(page, run);
        wizard_offer(page, true, WizardStep::next);
        wizard_focus_next(page);
        break;
    case PSN_WIZNEXT:
        return sheet_answer(page, *reinterpret_cast<NMHDR*>(lparam), install(page, run));
    }
    return FALSE;
}

static void open_web_page(HWND owner, const std::string& address)
{
    if (address.starts_with("http://") || address.starts_with("https://"))
        ShellExecuteA(owner, "open", address.c_str(), nullptr, nullptr, SW_SHOWMINIMIZED);
}

INT_PTR CALLBACK FinishPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    const auto& run = dialog_record<InstallRun>(page);
    const std::string help_file = run.setup_folder + "start.chm";
    if (clicked_control(message, wparam) == id_first_steps)  // else it would be the help of the page
        return open_help_page(page, help_file, "Erste_Schritte.htm"), TRUE;
    if (auto done = setup_page(page, setup_txt::installation_abgeschlossen, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG) {
        const bool has_engine = run.setting("DB", "HP").size() >= 2;
        for (int movie_note = id_first_movie_note; movie_note <= id_last_movie_note; ++movie_note)
            ui_show(page, movie_note, run.setting("VideoHilfe", "INI") == "1");
        for (const int control : {id_engine, id_engine_note})
            ui_show(page, control, has_engine);
        ui_show(page, id_first_steps, has_engine && file_exists(help_file));
        ui_set_text(page, id_finished_group, run.group_name);
        ui_set_text(page, id_finished_program, run.product.display_name);
    }
    if (clicked_control(message, wparam) == id_engine)
        open_web_page(page, run.setting("DB", "HP"));
    if (notice_code(message, lparam) == PSN_SETACTIVE) {
        wizard_offer(page, false, run.kind == InstallKind::first ? WizardStep::next : WizardStep::finish);
        wizard_focus_next(page);
    }
    return FALSE;
}
