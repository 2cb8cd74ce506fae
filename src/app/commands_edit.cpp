#include "app/commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "app/copying.h"
#include "app/main_frame.h"
#include "barcode/series.h"
#include "canvas/canvas_state.h"
#include "canvas/counterparts.h"
#include "canvas/element_clipboard.h"
#include "canvas/element_commands.h"
#include "canvas/go_on_typing.h"
#include "canvas/label_change.h"
#include "canvas/label_choice_dialog.h"
#include "canvas/mouse.h"
#include "canvas/selecting.h"
#include "canvas/sheet_overview.h"
#include "database/fill_label.h"
#include "doc/element_kinds.h"
#include "doc/linked_elements.h"
#include "doc/series_company.h"
#include "doc/undo.h"
#include "format_dialogs/format_selection_dialog.h"
#include "geometry/orientation.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/text.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"
#include "ui/questions.h"

static void take_step(void (*step)())
{
    auto typing = canvas_present_typing();
    Tool tool = g_canvas.tool;
    g_document_events.leave_tool_mode();
    step();
    if (tool.shape.is_drawn() && tool.picture < 0)  // who takes back what he has drawn draws it again
        canvas_set_tool(std::move(tool));
    if (typing)
        canvas_type_after_step(std::move(*typing));
}
static void undo(int) { take_step(undo_step_back); }
static void redo(int) { take_step(undo_step_forward); }

static void delete_selection(int)
{
    canvas_delete_selection();
    app_finish_command();
}

static void select_everything(int)
{
    canvas_set_tool(ToolMode::select);
    canvas_select(canvas_all_elements());
    SetFocus(g_canvas.canvas);
}
static void select_nothing(int) { canvas_select({}); }

static void clear_work_area(int command)
{
    select_everything(command);
    delete_selection(command);
}

static void switch_to_selecting(int)
{
    canvas_set_tool(ToolMode::select);
    app_finish_command();
}

static void switch_to_typing(int)
{
    canvas_set_tool(ToolMode::type_text);
    canvas_select({});
    app_finish_command();
}

static void arm_scale_tool(int)
{
    if (g_open.selection.empty())
        canvas_select(canvas_all_elements());
    canvas_set_tool(ToolMode::scale_tool);
    app_finish_command();
}

static void copy_to_this_label(int)
{
    app_take_selection();
    canvas_set_tool(ToolMode::put_clipboard_down);
    SetFocus(g_canvas.canvas);
}

// A series is on the other labels already, and what is copied with it comes beside it. Who wants to copy a field is
// told that the table does it.
static bool suits_other_labels(const ElementRecord& element) { return !element.is_edit_box(); }

static constexpr Needed clipboard_elements = or_typed_text(one_element),
                        copied_elements = {txt::bitte_markieren_sie_ein_element, 1, INT_MAX, app_can_be_copied},
                        any_copied_elements = {0, 0, INT_MAX, suits_other_labels},
                        elements_for_any_format = {0, 0, INT_MAX, app_suits_any_format};

// The copies are put down by the next click, as much larger or smaller as the label has become. It is shown turned as
// the old one was, or level texts would stand upright.
static void copy_to_other_format(int)
{
    if (!app_confirm_discard() ||
        !app_has_selected_or_all(elements_for_any_format, txt::die_zu_kopierenden_elemente_muessen))
        return;
    app_take_selection();
    ElementClipboard carried = g_element_clipboard;
    carried.label = {g_open.view.label_width(), g_open.view.label_height()};
    for (ElementRecord& copy : carried.elements)  // help lines stay behind
        copy.help_line = copy.help_line_align = 0;
    const int orientation = g_open.view.orientation;
    {
        const CommandDialog dialog;
        if (!fmt_show_selection_dialog(g_hwnd_main))
            return;
    }
    g_open.document.orientation = g_open.view.orientation = orientation;
    g_document_events.layout();
    g_element_clipboard = std::move(carried);
    app_store_format_choice();
    canvas_set_tool(ToolMode::put_clipboard_down);
}

static bool works_on_sheet()
{
    const Document& document = g_open.document;
    if (document.labels.size() + document.parts.size() <= 1) {
        ui_message(g_canvas.canvas, txt::diese_funktion_wird_fuer_dieses_32843, txt::bedienungsfehler);
        return false;
    }
    return view_work_on_sheet();
}

// With all series of the label: they are not copied, but tell which copies lie below their numbers.
static Selection copied_with_series()
{
    const Elements& elements = g_open.document.elements();
    Selection copied = g_open.selection;
    if (std::ranges::none_of(copied, [&](int index) { return app_can_be_copied(elements[index]); }))
        return {};
    for (int index = 0; index < static_cast<int>(elements.size()); ++index)
        if (ser_is_spread(elements[index]) && !std::ranges::count(copied, index))
            copied.push_back(index);
    return copied;
}

// What was made last is still selected. When the first copies go to other labels, the whole label may be meant, and so
// it may when labels are still empty and nothing else of this one stands elsewhere.
static bool is_doubtful_alone(int selected)
{
    const Document& document = g_open.document;
    const Elements& elements = document.elements();
    const auto has_copies = [&](const LabelPosition& label) {
        const std::vector<int> there =
            doc_find_counterparts({document, geo_unit_view(document)}, elements, label.elements);
        return &label.elements != &elements && std::ranges::any_of(there, [](int copy) { return copy >= 0; });
    };
    const auto stands_elsewhere = [&](const ElementRecord& element) {
        return std::ranges::any_of(document.labels, [&](const LabelPosition& label) {
            return &label.elements != &elements && ser_stands_among(label.elements, element);
        });
    };
    const bool has_empty =
        std::ranges::any_of(document.labels, [](const auto& label) { return label.elements.empty(); });
    return app_can_be_copied(elements[selected]) && std::ranges::count_if(elements, app_can_be_copied) > 1 &&
           (std::ranges::none_of(document.labels, has_copies) ||
            (has_empty && std::ranges::none_of(elements, stands_elsewhere)));
}

static void copy_selected_to_labels()
{
    bool marks_all = g_open.selection.empty();
    if (g_open.selection.size() == 1 && is_doubtful_alone(g_open.selection[0])) {
        const std::string name = doc_summary(g_open.document.elements()[g_open.selection[0]]);
        const Answer all = ui_ask_yes_no_cancel(g_hwnd_main, fill_in(txt::nur_eines_markiert, {name}), "Quorvantel");
        if (all == Answer::cancel)
            return;
        if (all == Answer::yes)
            marks_all = true, canvas_select(canvas_all_elements());
    }
    const bool is_single = g_open.selection.size() == 1;  // also where its label has nothing else
    if (!app_has_selected_or_all(any_copied_elements, txt::die_zu_kopierenden_elemente_muessen))
        return;
    const Selection copied = copied_with_series();
    if (copied.empty())
        return app_tell_unsuitable();
    canvas_take_elements(g_open.document, copied);
    const CommandDialog dialog;
    doc_show_label_choice_dialog(g_hwnd_main, LabelChoice::copy,
                                 !is_single && copied.size() == g_open.document.elements().size());
    if (marks_all)  // for the copies alone: the next click marks what it hits
        canvas_select({});
}

// A single label that becomes a sheet for it is one again when the user takes it back.
static void change_sheet(void (*change_labels)())
{
    LabelChange change;
    if (!works_on_sheet())
        return;
    change_labels();
    change.keep();
}

static void copy_to_other_labels(int)
{
    if (dbs_has_fields(g_open.document))
        return app_refuse(txt::tabelle_fuellt_alle_aufkleber);
    change_sheet(copy_selected_to_labels);
}

static void clear_labels(int)
{
    change_sheet([] {
        const CommandDialog dialog;
        doc_show_label_choice_dialog(g_hwnd_main, LabelChoice::clear);
    });
}

static void copy_to_system_clipboard(int)
{
    app_take_selection();
    app_fill_system_clipboard(g_hwnd_main);
}

// What other programs take as a picture alone would not come back.
static void cut_to_system_clipboard(int)
{
    app_take_selection();
    if (!app_fill_system_clipboard(g_hwnd_main))
        return app_tell_unsuitable();
    delete_selection(command_delete);
}

static void save_as_picture(int) { app_save_label_picture(g_hwnd_main); }

static constexpr Command commands[] = {
    {command_undo, "Rückgängig.htm", "IM0201.SCM", undo},
    {command_redo, "Wiederherstellen.htm", "IM0201.SCM", redo},
    {command_duplicate, "VariableKlonen.htm", "IM020300.SCM", does<app_duplicate_selection>, &one_element},
    {command_copy_to_this_label, "Text_auf_aktuelle_Arbeitsfläche_kopieren.htm", "IM020302.SCM", copy_to_this_label,
     &copied_elements},
    {command_copy_to_other_labels, "Text_auf_andere_Aufkleber_kopieren.htm", "IM020301.SCM", copy_to_other_labels,
     &any_copied_elements, needs_elements | not_for_parts},
    {command_copy_to_other_format, "Text_auf_ein_anderes_Format_kopieren.htm", "IM020303.SCM", copy_to_other_format,
     &elements_for_any_format, needs_elements},
    {command_copy_to_library, "Text_in_die_Bibliothek_kopieren.htm", "IM041003.SCM", nullptr, nullptr, needs_elements},
    {command_copy, "Text_in_die_Zwischenablage_kopieren.htm", "IM020305.SCM", copy_to_system_clipboard,
     &clipboard_elements},
    {command_picture_copy, "Grafik_in_die_Zwischenablage_kopieren.htm", "IM020305.SCM"},
    {command_barcode_copy, "Grafik_in_die_Zwischenablage_kopieren.htm", "IM020305.SCM"},
    {command_cut, "Text_in_die_Zwischenablage_kopieren.htm", "IM020305.SCM", cut_to_system_clipboard, &one_element},
    {command_delete, "Text_löschen.htm", "IM060703.SCM", delete_selection},
    {command_clear_work_area, "Aktuelle_Arbeitsfläche_löschen.htm", "IM020402.SCM", clear_work_area, nullptr,
     needs_elements},
    {command_clear_labels, "Zu_löschende_Arbeitsfläche_auswählen.htm", "IM020403.SCM", clear_labels},
    {command_select_all, "Markieren.htm", "IM0205.SCM", select_everything, nullptr, needs_elements},
    {command_select_nothing, "Markierung_aufheben.htm", "IM0206.SCM", select_nothing},
    {command_save_as_picture, "willkommen.htm", "IM0208.SCM", save_as_picture},
    {command_select, "Texteingabe.htm", nullptr, switch_to_selecting, nullptr, ends_typing},
    {command_type, "willkommen.htm", nullptr, switch_to_typing},
    {command_scale_by_mouse, nullptr, nullptr, arm_scale_tool},
};
const std::span<const Command> edit_commands = commands;
