#include "app/printing.h"

#include <algorithm>

#include "app/command_steps.h"
#include "app/commands.h"
#include "database/record_sheet.h"
#include "print/adjust_dialogs.h"
#include "print/banner_printing.h"
#include "print/print_dialog.h"
#include "print/print_preview.h"
#include "support/paths.h"
#include "ui/main_window.h"

static bool has_database_fields(const Document& document)
{
    return std::ranges::any_of(document.elements(),
                               [](const ElementRecord& element) { return element.kind == ElementKind::db_field; });
}

void app_print_document(int)
{
    const CommandDialog dialog;
    Document& document = g_open.document;
    if (document.format.is_banner())
        prt_show_simple_print_dialog(g_hwnd_main, {&document, 1});
    else if (has_database_fields(document))
        dbs_show_db_print_sheet(g_hwnd_main);
    else
        prt_show_print_dialog(g_hwnd_main, document, app_get_file_name(g_open.path));
}

static bool show_preview()
{
    const CommandDialog dialog(CommandDialog::hidden);
    return prt_show_preview(g_hwnd_main, g_open.document, app_get_file_name(g_open.path));
}

void app_preview_document(int)
{
    constexpr int print = 650;
    if (show_preview())
        app_run_command(print);
}

void app_adjust_printer(int)
{
    const CommandDialog dialog;
    prt_show_adjust_print_dialog(g_hwnd_main, g_open.document);
}
