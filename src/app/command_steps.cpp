#include "app/command_steps.h"

#include <algorithm>

#include "app/main_frame.h"
#include "app/status_bar.h"
#include "app/view_zoom.h"
#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/selected_elements.h"
#include "canvas/selecting.h"
#include "canvas/work_windows.h"
#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"
#include "ui/questions.h"

CommandDialog::CommandDialog(Work work) : work_(work)
{
    if (work_ != typing || !g_canvas.caret_shown)
        g_document_events.leave_tool_mode();
    if (work_ == hidden)
        canvas_hide_windows(true);
}

CommandDialog::~CommandDialog()
{
    if (work_ == hidden)
        canvas_hide_windows(false);
    app_forget_printer_offset();
    doc_complete_lost(g_open.document);  // the user may have said where its pictures are
    app_finish_command();
}

void app_finish_command()
{
    doc_show_again();
    SetFocus(g_canvas.canvas);
}

void app_refuse(int text)
{
    ui_message(g_canvas.canvas, text);
    SetFocus(g_canvas.canvas);
}

void app_tell_unsuitable() { app_refuse(txt::diese_funktion_wird_fuer_dieses_32508); }

void app_set_state_of_selection(int state, bool on)
{
    LabelChange change;
    for (ElementRecord* element : canvas_selected_elements())
        element->set_state(state, on);
    change.keep();
}

static bool suits(const Needed& needed, const ElementRecord* element)
{
    return !needed.suits || needed.suits(*element);
}

std::optional<int> app_meant_typed_text(const Needed* needed)
{
    const auto typed = canvas_typed_text();
    const bool is_meant = typed && needed && needed->takes_typed && g_open.selection.empty() &&
                          !g_open.document.elements()[*typed].text.empty();
    return is_meant ? typed : std::nullopt;
}

std::optional<int> app_missing_selection(const Needed* needed)
{
    if (!needed)
        return std::nullopt;
    auto elements = canvas_selected_elements();
    if (const auto typed = app_meant_typed_text(needed))
        elements = {&g_open.document.elements()[*typed]};
    const int count = static_cast<int>(elements.size());
    if (count < needed->least || count > needed->most)
        return needed->message;
    const auto suiting = std::ranges::count_if(elements, [=](const ElementRecord* e) { return suits(*needed, e); });
    const bool is_enough = needed->takes_some ? suiting > 0 || count == 0 || needed->makes_new : suiting == count;
    return is_enough ? std::nullopt : std::optional(txt::diese_funktion_wird_fuer_dieses_32508);
}

bool app_has_selected(const Needed* needed)
{
    if (const auto missing = app_missing_selection(needed)) {
        app_refuse(*missing);
        return false;
    }
    if (const auto typed = app_meant_typed_text(needed))
        canvas_select({*typed});
    if (!needed || !needed->takes_some)
        return true;
    const Elements& elements = g_open.document.elements();
    Selection suiting;
    std::ranges::copy_if(g_open.selection, std::back_inserter(suiting),
                         [&](int index) { return suits(*needed, &elements[index]); });
    if (suiting.size() < g_open.selection.size())
        canvas_select(suiting);
    return true;
}

bool app_has_selected_or_all(const Needed& needed, int question)
{
    if (!g_open.selection.empty())
        return true;
    if (!doc_is_filled(g_open.document.elements())) {
        app_refuse(txt::hier_steht_noch_nichts);
        return false;
    }
    if (!ui_ask_yes_no(g_hwnd_main, question, "Quorvantel"))
        return false;
    g_document_events.leave_tool_mode();  // a text that has only begun is not among them
    canvas_select(canvas_all_elements());
    return app_has_selected(&needed);
}

bool app_start_afresh()
{
    g_document_events.leave_tool_mode();
    if (!app_confirm_discard())
        return false;
    doc_reset_document();
    app_show_opened_document();
    return true;
}

bool app_has_file()
{
    if (!file_exists(g_open.path)) {
        ui_message(g_hwnd_main, txt::bitte_speichern_sie_den_aufkleber);  // or the dialog would come for no reason
        ui_run_command(command_save);
    }
    return file_exists(g_open.path);
}

bool app_save_changes()
{
    if (app_has_file() && g_open.modified)
        ui_run_command(command_save);
    return !g_open.modified && file_exists(g_open.path);
}
