#include "app/exchange_commands.h"

#include "app/command_steps.h"
#include "app/commands.h"
#include "doc/document_operations.h"
#include "files/archive_dialogs.h"
#include "files/cd_export_wizards.h"
#include "files/document_files.h"
#include "files/email_dialog.h"
#include "files/sibling_programs.h"
#include "files/template_export.h"
#include "support/settings.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

// ---- Labels with all their contents

void app_export_archive(int)
{
    g_document_events.leave_tool_mode();
    if (!doc_any_elements(g_open.document))
        app_run_command(command_open_with_preview);
    if (!doc_any_elements(g_open.document))
        return;
    file_take_saved_label();
    const std::string file = app_save_changes() ? g_open.path : file_take_saved_label();
    if (file.empty())
        return;
    const CommandDialog dialog;
    xchg_show_export_dialog(g_hwnd_main, file);
}

void app_send_by_email(int number)
{
    const CommandDialog dialog;
    xchg_show_email_dialog(g_hwnd_main, number == command_send_to_support ? ini_read("Zor", "email") : "");
}

// ---- Sibling programs

void app_export_template_and_start(int)
{
    opens<fill_show_export_dialog>(0);
    xchg_start_template_program(true);
}

void app_start_template_program(int) { xchg_start_template_program(false); }

void app_export_catalogue_cd(int)
{
    const CommandDialog dialog;
    if (const auto folder = xchg_find_catalogue_program())
        xchg_run_catalogue_export_wizard(g_hwnd_main, *folder);
}

void app_export_template_cd(int)
{
    const CommandDialog dialog;
    if (const auto folder = xchg_find_template_program())
        xchg_run_template_export_wizard(g_hwnd_main, *folder);
}
