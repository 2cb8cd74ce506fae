#include "app/catalogue_commands.h"

#include "app/command_steps.h"
#include "app/commands.h"
#include "doc/document_operations.h"
#include "files/catalogue_copy_dialog.h"
#include "files/catalogue_dialog.h"
#include "files/catalogue_entry_dialog.h"
#include "support/paths.h"
#include "ui/main_window.h"

static bool is_saved() { return !g_open.modified && file_exists(g_open.path); }

void app_enter_into_catalogue(int)
{
    constexpr int save = 288;
    if (g_modeless_dialog) {
        SetFocus(g_modeless_dialog);
        return;
    }
    g_document_events.leave_tool_mode();
    if (!doc_has_room_for())
        return;
    if (!is_saved())
        app_run_command(save);
    if (is_saved())
        cat_show_entry_dialog(g_hwnd_main);
}

void app_search_catalogue(int)
{
    if (!app_start_afresh())
        return;
    const CommandDialog dialog;
    cat_show_catalogue_dialog(g_hwnd_main);
}

void app_copy_catalogue(int)
{
    const CommandDialog dialog;
    cat_show_copy_catalogue_dialog(g_hwnd_main);
}
