#include "app/catalogue_commands.h"

#include "app/command_steps.h"
#include "app/main_frame.h"
#include "doc/document_operations.h"
#include "files/catalogue_copy_dialog.h"
#include "files/catalogue_dialog.h"
#include "files/catalogue_entry_dialog.h"
#include "ui/main_window.h"

void app_enter_into_catalogue(int)
{
    if (ui_back_to_modeless_dialog())
        return;
    g_document_events.leave_tool_mode();
    if (!doc_has_room_for())
        return;
    if (app_save_changes())
        cat_show_entry_dialog(g_hwnd_main);
}

void app_search_catalogue(int)
{
    if (!app_confirm_discard())
        return;
    const CommandDialog dialog;
    cat_show_catalogue_dialog(g_hwnd_main);
}

void app_copy_catalogue(int)
{
    const CommandDialog dialog;
    cat_show_copy_catalogue_dialog(g_hwnd_main);
}
