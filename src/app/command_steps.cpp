#include "app/command_steps.h"

#include <algorithm>

#include "app/main_frame.h"
#include "app/status_bar.h"
#include "canvas/canvas_state.h"
#include "canvas/selecting.h"
#include "canvas/work_windows.h"
#include "doc/document_operations.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

CommandDialog::CommandDialog(Work work) : work_(work)
{
    if (work_ != typing || !g_canvas.caret_shown)
        g_document_events.leave_tool_mode();
    EnableWindow(g_modeless_dialog, FALSE);  // it works on the same label
    if (work_ == hidden)
        canvas_hide_windows(true);
}

CommandDialog::~CommandDialog()
{
    if (work_ == hidden)
        canvas_hide_windows(false);
    EnableWindow(g_modeless_dialog, TRUE);
    app_forget_printer_offset();
    app_finish_command();
}

void app_finish_command()
{
    g_document_events.repaint();
    g_document_events.update_menus();
    SetFocus(g_canvas.canvas);
}

std::vector<ElementRecord*> app_selected_elements()
{
    std::vector<ElementRecord*> elements;
    for (int index : g_open.selection)
        elements.push_back(&g_open.document.elements()[index]);
    return elements;
}

void app_refuse(int text)
{
    ui_message(g_canvas.canvas, text);
    SetFocus(g_canvas.canvas);
}

bool app_something_selected()
{
    if (!g_open.selection.empty())
        return true;
    app_refuse(txt::bitte_markieren_sie_ein_element);
    return false;
}

void app_tell_unsuitable() { app_refuse(txt::diese_funktion_wird_fuer_dieses_32508); }

bool app_selection_suits(bool (*suits)(const ElementRecord&))
{
    const auto elements = app_selected_elements();
    if (std::all_of(elements.begin(), elements.end(), [&](const ElementRecord* e) { return suits(*e); }))
        return true;
    app_tell_unsuitable();
    return false;
}

bool app_select_suitable(bool (*suits)(const ElementRecord&))
{
    const Elements& elements = g_open.document.elements();
    Selection suitable;
    std::ranges::copy_if(g_open.selection, std::back_inserter(suitable), [&](int i) { return suits(elements[i]); });
    if (suitable.empty() && !g_open.selection.empty()) {
        app_tell_unsuitable();
        return false;
    }
    if (suitable.size() < g_open.selection.size())
        canvas_select(suitable);
    return true;
}

bool app_start_afresh()
{
    g_document_events.leave_tool_mode();
    if (!app_confirm_discard())
        return false;
    g_open.path.clear();
    g_canvas.filling_in = false;
    doc_reset_document();
    return true;
}

bool app_save_changes()
{
    const auto is_saved = [] { return !g_open.modified && file_exists(g_open.path); };
    if (!is_saved())
        ui_run_command(command_save);
    return is_saved();
}
