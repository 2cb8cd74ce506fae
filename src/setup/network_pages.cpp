// The pages that set up the installed program for use in a network
#include "setup/copy_run.h"
#include "setup/wizard_pages.h"
#include "support/instance_folder.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"

constexpr int id_goes_on = 501;

// Who needs no more than this computer ends here.
static void offer_way_on(HWND page)
{
    wizard_offer(page, false, ui_is_checked(page, id_goes_on) ? WizardStep::next : WizardStep::finish);
}

static bool is_choice(UINT message, WPARAM wparam, LPARAM lparam)
{
    return clicked_control(message, wparam) == id_goes_on || notice_code(message, lparam) == PSN_SETACTIVE;
}

INT_PTR CALLBACK ServerNotePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = setup_page(page, setup_txt::serverinstallation, message, wparam, lparam))
        return *done;
    const auto& run = dialog_record<InstallRun>(page);
    if (is_choice(message, wparam, lparam))
        offer_way_on(page);
    // From the program folder on, so that copies of it have labels of their own
    if (notice_code(message, lparam) == PSN_WIZFINISH)
        ini_write("Daten", "Path", ".\\" + run.product.folder_word, run.network_ini());
    return FALSE;
}

INT_PTR CALLBACK AppServerNotePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = setup_page(page, setup_txt::applikation_serverinstallation, message, wparam, lparam))
        return *done;
    if (is_choice(message, wparam, lparam))
        offer_way_on(page);
    return FALSE;
}

// ---- Folders that other computers use: the path here, and how the network calls it

constexpr int id_path = 600, id_share = 601, id_browse = 200, id_bar = 2222, id_copy_help = 201;

static void inst_browse_data_folder(HWND page)
{
    const auto folder = ui_choose_folder(page, ui_get_text(page, id_path));
    if (!folder)
        return;
    ui_set_text(page, id_path, *folder);
    if (folder->starts_with("\\\\"))
        ui_set_text(page, id_share, *folder);
    else if (const std::string computer = computer_name(); !computer.empty())
        ui_set_text(page, id_share, "\\\\" + computer);  // the user knows how the folder is shared
}

// Empty as long as only the computer stands there, which is no folder yet.
static std::string shared_folder(HWND page)
{
    const std::string share = trimmed(ui_get_text(page, id_share));
    return share.starts_with("\\\\") && share.find('\\', 2) == std::string::npos ? "" : share;
}

static bool is_given(HWND page, int control, const std::string& folder, int complaint)
{
    if (!folder.empty())
        return true;
    ui_message(page, complaint, setup_txt::hinweis);
    ui_focus(page, control);
    return false;
}

static bool has_target(HWND page)
{
    return is_given(page, id_path, ui_get_text(page, id_path), setup_txt::bitte_geben_sie_ein_verzeichnis_an);
}

static bool tell_result(HWND page, const CopiedFiles& copied)
{
    if (!copied.failed.empty())
        ui_message(page, ui_string(setup_txt::installation_ist_nicht_komplett) + "\n" + copied.failed,
                   setup_txt::hinweis, MB_OK | MB_ICONERROR);
    else if (copied.count)
        ui_message(page, setup_txt::dateien_wurden_kopiert, setup_txt::hinweis);
    return copied.failed.empty();
}

static bool inst_copy_data_folder(HWND page, const InstallRun& run)
{
    if (!has_target(page))
        return false;
    const std::string source = run.program_folder + run.product.folder_word;
    FileProgress progress(page, id_bar, 0, inst_count_files(source));
    const CopiedFiles copied = inst_copy_data_tree(source, ui_get_text(page, id_path), progress);
    progress.all_done();
    return tell_result(page, copied);
}

INT_PTR CALLBACK DataFolderPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = setup_page(page, setup_txt::datenverzeichnis_einrichten, message, wparam, lparam))
        return *done;
    const auto& run = dialog_record<InstallRun>(page);
    if (clicked_control(message, wparam) == id_browse)
        inst_browse_data_folder(page);
    switch (notice_code(message, lparam)) {
    case PSN_SETACTIVE:
        wizard_offer(page, true, WizardStep::next);
        break;
    case PSN_WIZNEXT:
        const std::string share = shared_folder(page);
        const bool is_done = inst_copy_data_folder(page, run) &&
                             is_given(page, id_share, share, setup_txt::bitte_machen_sie_eine_eingabe) &&
                             ini_write("Daten", "Path", share, run.network_ini());
        return sheet_answer(page, *reinterpret_cast<NMHDR*>(lparam), is_done);
    }
    return FALSE;
}

static void copy_help_files(HWND page, const InstallRun& run)
{
    if (!has_target(page))
        return;
    FileProgress progress(page, id_bar, 0, static_cast<int>(list_folder(run.program_folder, "*.chm").size()));
    const CopiedFiles copied = inst_copy_help_files(run, ui_get_text(page, id_path), progress);
    progress.all_done();
    tell_result(page, copied);
}

INT_PTR CALLBACK HelpFilesPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = setup_page(page, setup_txt::hilfedateien_installieren, message, wparam, lparam))
        return *done;
    const auto& run = dialog_record<InstallRun>(page);
    if (const int clicked = clicked_control(message, wparam); clicked == id_browse)
        inst_browse_data_folder(page);
    else if (clicked == id_copy_help)
        copy_help_files(page, run);
    switch (notice_code(message, lparam)) {
    case PSN_SETACTIVE:
        wizard_offer(page, true, WizardStep::finish);
        break;
    case PSN_WIZFINISH:
        const std::string share = shared_folder(page);
        const bool ends = !share.empty() || ui_message(page, setup_txt::bitte_geben_sie_ein_verzeichnis_an,
                                                       setup_txt::hinweis, MB_YESNO | MB_ICONQUESTION) == IDYES;
        if (ends)
            ini_write("CHM", "Path", share, run.network_ini());
        return sheet_answer(page, *reinterpret_cast<NMHDR*>(lparam), ends);
    }
    return FALSE;
}
