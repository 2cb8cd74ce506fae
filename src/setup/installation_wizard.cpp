#include "setup/installation_wizard.h"

#include "setup/wizard_pages.h"
#include "support/paths.h"

static void show_parting_help(const InstallRun& run)
{
    if (const std::string file = run.setup_folder + "n1.hlp"; file_exists(file))
        WinHelpA(run.main_window, file.c_str(), HELP_CONTEXT, 0);
}

static bool may_leave(const InstallRun& run)
{
    if (run.ends_unasked)
        return true;
    if (ui_message(GetFocus(), setup_txt::wollen_sie_wirklich_abbrechen, setup_txt::installation_105,
                   MB_YESNO | MB_ICONQUESTION) != IDYES)
        return false;
    show_parting_help(run);
    return true;
}

std::optional<INT_PTR> setup_page(HWND page, int title, UINT message, WPARAM wparam, LPARAM lparam)
{
    const auto& run = dialog_record<InstallRun>(page);
    if (message == WM_INITDIALOG)
        wizard_page_title(page, fill_in(title, {run.product.display_name}));
    if (notice_code(message, lparam) == PSN_QUERYCANCEL)
        return sheet_answer(page, *reinterpret_cast<NMHDR*>(lparam), may_leave(run));
    return wizard_page(page, message, wparam, lparam);
}

int clicked_control(UINT message, WPARAM wparam)
{
    return message == WM_COMMAND && HIWORD(wparam) == BN_CLICKED ? LOWORD(wparam) : 0;
}

void inst_run_wizard(InstallRun& run)
{
    constexpr struct {
        const char* dialog;
        DLGPROC procedure;
    } order[] = {{"START_PAGE", StartPageProc},
                 {"WELCOME_PAGE", WelcomePageProc},
                 {"LICENCE_PAGE", LicenceAgreementPageProc},
                 {"USER_PAGE", UserInfoPageProc},
                 {"FOLDER_PAGE", TargetFolderPageProc},
                 {"GROUP_PAGE", ProgramGroupPageProc},
                 {"COPY_PAGE", CopyPageProc},
                 {"FINISH_PAGE", FinishPageProc},
                 {"SERVER_PAGE", ServerNotePageProc},
                 {"DATA_FOLDER_PAGE", DataFolderPageProc}};
    const std::string title = ui_string(setup_txt::fennmoor) + run.product.display_name;
    std::vector<SheetPage> pages;
    for (const auto& [dialog, procedure] : order)
        pages.push_back({dialog, 0, procedure, nullptr, title.c_str()});
    const bool with_start_page = run.setting("START", "CD") == "1";
    run_wizard(run.main_window, setup_txt::installation_125, pages, with_start_page ? 0 : 1, &run, false);
}
