#include "app/template_commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "app/commands.h"
#include "canvas/canvas_state.h"
#include "canvas/selected_elements.h"
#include "files/input_fields.h"
#include "strings_main.h"
#include "ui/help.h"
#include "ui/main_window.h"
#include "ui/questions.h"

void app_create_input_fields(int)
{
    if (g_open.selection.empty())
        return app_refuse(txt::bitte_markieren_sie_mindestens_einen_2971);
    if (!std::ranges::all_of(canvas_selected_elements(), [](const auto* e) { return fill_can_be_input_field(*e); }))
        return app_refuse(txt::diese_funktion_gilt_nur_fuer_texte);
    Answer alone = Answer::no;
    if (fill_has_input_fields(g_open.document.elements()))
        alone = ui_ask_yes_no_cancel(g_canvas.canvas, txt::es_gibt_schon_eingabefelder_moechten, txt::hinweis);
    if (alone == Answer::cancel)
        return;
    const std::vector<int> chosen = g_open.selection;
    const CommandDialog dialog;
    fill_show_create_fields_dialog(g_hwnd_main, chosen, alone == Answer::yes);
}

void app_show_own_page(int number) { help_show_topic(g_hwnd_main, app_find_command(number)->page); }
