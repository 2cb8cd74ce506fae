#include "app/change_commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "barcode/series.h"
#include "barcode/special_fields.h"
#include "canvas/canvas_state.h"
#include "canvas/element_commands.h"
#include "canvas/selecting.h"
#include "canvas/size_dialogs.h"
#include "canvas/stretch_dialog.h"
#include "doc/linked_elements.h"
#include "doc/live_change.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/resizing.h"
#include "print/not_printed_dialog.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/message.h"
#include "text_dialogs/spacing_sheet.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"
#include "ui/questions.h"

// ---- Size

void app_maximize(int)
{
    if (g_open.selection.size() != 1)
        return app_refuse(txt::bitte_waehlen_sie_ein_element_aus_mit_2952);
    canvas_maximize_element();
    app_finish_command();
}

static std::vector<SeenSide> edges_of(int command)
{
    switch (command) {
    case command_stretch_up_and_down:
        return {SeenSide::top, SeenSide::bottom};
    case command_stretch_to_both_sides:
        return {SeenSide::right, SeenSide::left};
    case command_stretch_down:
        return {SeenSide::bottom};
    case command_stretch_right:
        return {SeenSide::right};
    case command_stretch_left:
        return {SeenSide::left};
    }
    return {SeenSide::top};
}

void app_stretch(int command)
{
    if (g_open.selection.empty())
        return app_refuse(txt::bitte_waehlen_sie_ein_element_aus_mit_2952);
    if (!canvas_stretch_selection(edges_of(command)))
        return app_tell_unsuitable();
    app_finish_command();
}

void app_stretch_by_dialog(int)
{
    const auto can_be_stretched = [](const ElementRecord& element) { return element.has_trait(trait_stretches); };
    if (g_open.selection.size() != 1)
        return app_refuse(txt::bitte_waehlen_sie_ein_element_aus_mit_2952);
    if (!app_selection_suits(can_be_stretched))
        return;
    const CommandDialog dialog;
    text_show_zoom_dialog(g_hwnd_main);
}

// ---- Measures

// The dialogs show those of the first selected element.
static bool first_suits(KindRefusal refusal)
{
    if (g_open.selection.empty()) {
        app_refuse(txt::bitte_markieren_sie_mindestens_ein_32882);
        return false;
    }
    if (!app_selected_elements()[0]->refuses(refusal))
        return true;
    app_tell_unsuitable();
    return false;
}

static bool is_other_field(const ElementRecord& element)  // than one for pictures
{
    return element.kind == ElementKind::db_field &&
           !dbs_is_picture_field(g_open.document.database.field_name(element.db_table));
}

void app_show_size(int)
{
    if (!first_suits(refuses_size))
        return;
    if (is_other_field(*app_selected_elements()[0]))
        return app_tell_unsuitable();
    const CommandDialog dialog;
    pic_show_size_dialog(g_hwnd_main);
}

void app_show_placement(int)
{
    if (!first_suits(refuses_place))
        return;
    const CommandDialog dialog;
    geo_show_placement_dialog(g_hwnd_main);
}

void app_show_spacing(int command)
{
    const bool to_edges = command == command_spacing_to_edges;
    if (to_edges && !app_something_selected())
        return;
    if (!to_edges && g_open.selection.size() < 2) {
        ui_error(g_canvas.canvas, txt::bitte_markieren_sie_mindestens_zwei_2970);
        SetFocus(g_canvas.canvas);
        return;
    }
    const auto is_straight = [](const ElementRecord& element) { return element.arc_amount == 0; };
    if (!to_edges && !app_selection_suits(is_straight))
        return;
    const CommandDialog dialog;
    text_show_spacing_sheet(g_hwnd_main, to_edges                              ? SpacingPage::edges
                                         : command == command_spacing_of_lines ? SpacingPage::lines
                                                                               : SpacingPage::gap);
}

// ---- What may be done with an element

void app_choose_printed(int)
{
    if (!app_something_selected())
        return;
    const CommandDialog dialog;
    prt_show_no_print_dialog(g_hwnd_main);
}

static void set_state_of_selection(int state, bool on)
{
    LiveChange change;
    for (ElementRecord* element : app_selected_elements()) {
        element->set_state(state, on);
        ser_change_copies(g_open.document, *element);
    }
    change.keep();
}

// To the corner of the label; pictures that are larger than it become as large.
static void bring_back(const Scene& units, ElementRecord& element)
{
    const RECT box = geo_get_element_view_box(units, element);
    const RECT fitting = {box.left, box.top, box.left + std::min<LONG>(width_of(box), units.view.shown_width_px()),
                          box.top + std::min<LONG>(height_of(box), units.view.shown_height_px())};
    if (element.has_picture() && !EqualRect(&box, &fitting))
        geo_resize_element(units, element, box, fitting, {1, 1});
    const RECT on_label = geo_get_element_box(units, element);
    geo_move_element(element, -on_label.left, -on_label.top);
}

void app_let_leave_label(int command)
{
    if (g_open.selection.empty()) {
        ui_error(g_canvas.canvas, txt::bitte_markieren_sie_ein_element);
        return;
    }
    if (command == command_may_leave_label) {
        set_state_of_selection(state_may_leave_label, true);
        return ui_show_notice(txt::element_laesst_sich_nun_ausserhalb_der);
    }
    LiveChange change;
    const View units = geo_unit_view(g_open.document, g_open.view.orientation);
    for (ElementRecord* element : app_selected_elements())
        if (element->has_state(state_may_leave_label)) {
            element->set_state(state_may_leave_label, false);
            bring_back({g_open.document, units}, *element);
        }
    change.keep();
    app_finish_command();
}

void app_keep_in_place(int command)
{
    if (g_open.selection.empty()) {
        ui_error(g_canvas.canvas, txt::bitte_waehlen_sie_ein_element_aus_mit_2952);
        return;
    }
    const bool keep = command == command_keep_in_place;
    const bool was_kept = std::ranges::any_of(
        app_selected_elements(), [](const ElementRecord* element) { return element->has_state(state_kept_in_place); });
    set_state_of_selection(state_kept_in_place, keep);
    if (keep || was_kept)
        ui_show_notice(keep ? txt::markierte_texte_koennen_nicht_mehr : txt::texte_koennen_wieder_verschoben);
    canvas_select({});
    app_finish_command();
}

// ---- Joining texts

static std::array<COLORREF, 256> char_colors_of(const ElementRecord& text)
{
    if (text.has_state(state_char_colors) && text.char_colors)
        return *text.char_colors;
    std::array<COLORREF, 256> colors;
    colors.fill(text.color);
    return colors;
}

// Letters that only the rest has keep their colours.
static void append_text(ElementRecord& text, const ElementRecord& rest)
{
    if (text.has_state(state_char_colors) || rest.has_state(state_char_colors)) {
        auto colors = char_colors_of(text);
        const auto added = char_colors_of(rest);
        for (const char letter : rest.text)
            if (text.text.find(letter) == std::string::npos)
                colors[static_cast<uint8_t>(letter)] = added[static_cast<uint8_t>(letter)];
        text.char_colors.set(colors);
        text.set_state(state_char_colors, true);
    }
    text.text += rest.text;
}

void app_join_texts(int)
{
    g_document_events.leave_tool_mode();
    if (g_open.selection.size() < 2)
        return app_refuse(txt::bitte_markieren_sie_mindestens_zwei_2970);
    if (!app_selection_suits([](const ElementRecord& element) { return element.kind == ElementKind::text; }))
        return;
    if (g_open.selection.size() > 2)
        return app_refuse(txt::bitte_markieren_sie_zwei_elemente);

    Elements& elements = g_open.document.elements();
    const auto seen_left = [&](int text) { return geo_get_element_view_box(g_open.scene(), elements[text]).left; };
    int first = g_open.selection[0], second = g_open.selection[1];
    if (seen_left(second) < seen_left(first))
        std::swap(first, second);
    if (elements[first].text.size() + elements[second].text.size() > max_side_text_length) {
        MessageBeep(0);
        return;
    }
    LiveChange change;
    const ElementRecord before = elements[first];
    append_text(elements[first], elements[second]);
    if (!geo_stays_on_label(g_open.scene(), before, elements[first])) {
        ui_error(g_canvas.canvas, txt::passt_nicht_komplett_auf_die_11500);
        return;
    }
    doc_remove_element(elements, second);
    change.keep();
    canvas_select({});
    app_finish_command();
}
