#include "app/surface_commands.h"

#include "app/command_steps.h"
#include "canvas/help_line_wizard.h"
#include "canvas/register_page.h"
#include "canvas/selecting.h"
#include "canvas/view_aids_sheet.h"
#include "canvas/work_areas.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"
#include "ui/questions.h"

void app_show_view_aids(int command)
{
    const ViewAidsPage page = command == command_grid                ? ViewAidsPage::grid
                              : command == command_points            ? ViewAidsPage::points
                              : command == command_place_card_centre ? ViewAidsPage::card_centre
                                                                     : ViewAidsPage::register_division;
    const CommandDialog dialog;
    if (page == ViewAidsPage::register_division && !view_can_have_register(g_open.document.format))
        ui_message(g_hwnd_main, txt::diese_funktion_wird_nur_beim_a4);
    else
        view_show_view_aids_sheet(g_hwnd_main, page);
}

void app_edit_help_lines(int)
{
    const CommandDialog dialog;
    view_show_view_aids_sheet(g_hwnd_main, ViewAidsPage::help_lines);
}

void app_make_help_lines(int command)
{
    Answer replace = Answer::yes;
    if (!g_open.document.help_lines.empty())
        replace = ui_ask_yes_no_cancel(g_hwnd_main, txt::moechten_sie_die_alten_hilfslinien, txt::hinweis);
    if (replace == Answer::no)
        return app_edit_help_lines(command);
    if (replace == Answer::cancel)
        return;
    canvas_select({});
    const CommandDialog dialog;
    view_run_help_line_wizard(g_hwnd_main);
}

void app_set_up_work_area(int command)
{
    const CommandDialog dialog;
    if (command == command_choose_work_area)
        canvas_show_work_area_activation_dialog(g_hwnd_main);
    else
        canvas_show_work_area_size_dialog(g_hwnd_main);
    canvas_select({});
}
