// The pages that set up the installed program for use in a network
#include "setup/controls.h"
#include "setup/copy_run.h"
#include "setup/wizard_pages.h"
#include "support/instance_folder.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"

INT_PTR CALLBACK ServerNotePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = setup_page(page, setup_txt::serverinstallation, message, wparam, lparam))
        return *done;
    const auto& run = dialog_record<InstallRun>(page);
    const UINT notice = notice_code(message, lparam);
    if (clicked_control(message, wparam) == id_goes_on || notice == PSN_SETACTIVE)
        wizard_offer(page, false, ui_is_checked(page, id_goes_on) ? WizardStep::next : WizardStep::finish);
    if (notice == PSN_WIZFINISH)  // from the program folder on, so that copies of it have labels of their own
        ini_write("Daten", "Path", ".\\" + run.product.folder_word, run.network_ini());
    return FALSE;
}

// ---- The folder of the labels that other computers use: the path here, and how the network calls it

static void inst_browse_data_folder(HWND page)
{
    const auto folder = ui_choose_folder(page, ui_get_text(page, id_copy_to));
    if (!folder)
        return;
    ui_set_text(page, id_copy_to, *folder);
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
    const std::string source = run.program_folder + run.product.folder_word, target = ui_get_text(page, id_copy_to);
    if (!is_given(page, id_copy_to, target, setup_txt::bitte_geben_sie_ein_verzeichnis_an))
        return false;
    FileProgress progress(page, id_copy_strip, 0, inst_count_files(source));
    const CopiedFiles copied = inst_copy_data_tree(source, target, progress);
    progress.all_done();
    return tell_result(page, copied);
}

INT_PTR CALLBACK DataFolderPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = setup_page(page, setup_txt::datenverzeichnis_einrichten, message, wparam, lparam))
        return *done;
    const auto& run = dialog_record<InstallRun>(page);
    if (clicked_control(message, wparam) == id_browse_copy)
        inst_browse_data_folder(page);
    switch (notice_code(message, lparam)) {
    case PSN_SETACTIVE:
        wizard_offer(page, true, WizardStep::finish);
        break;
    case PSN_WIZFINISH:
        const std::string share = shared_folder(page);
        const bool is_done = inst_copy_data_folder(page, run) &&
                             is_given(page, id_share, share, setup_txt::bitte_machen_sie_eine_eingabe) &&
                             ini_write("Daten", "Path", share, run.network_ini());
        return sheet_answer(page, *reinterpret_cast<NMHDR*>(lparam), is_done);
    }
    return FALSE;
}
