#include "app/change_commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "barcode/special_fields.h"
#include "canvas/canvas_state.h"
#include "canvas/element_commands.h"
#include "canvas/label_change.h"
#include "canvas/selected_elements.h"
#include "canvas/selecting.h"
#include "canvas/size_dialogs.h"
#include "canvas/stretch_dialog.h"
#include "canvas/view_aids.h"
#include "doc/linked_elements.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/resizing.h"
#include "geometry/selection.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/message.h"
#include "text/char_color_presets.h"
#include "text_dialogs/spacing_sheet.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"
#include "ui/questions.h"

// ---- Size

void app_maximize(int)
{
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
    if (!canvas_stretch_selection(edges_of(command)))
        return app_tell_unsuitable();
    app_finish_command();
}

// ---- Measures

bool app_takes_size(const ElementRecord& element)
{
    const bool is_other_field = element.kind == ElementKind::db_field &&  // than one for pictures
                                !dbs_is_picture_field(g_open.document.database.field_name(element.db_table));
    return !element.refuses(refuses_size) && !is_other_field;
}

void app_show_placement(int)
{
    // A group goes as a whole, also with members that are not placed alone.
    geo_extend_selection_to_groups(g_open.document.elements(), g_open.selection);
    const CommandDialog dialog;
    geo_show_placement_dialog(g_hwnd_main);
}

void app_show_spacing(int command)
{
    const CommandDialog dialog;
    text_show_spacing_sheet(g_hwnd_main, command == command_spacing_to_edges   ? SpacingPage::edges
                                         : command == command_spacing_of_lines ? SpacingPage::lines
                                                                               : SpacingPage::gap);
}

// ---- What may be done with an element

static void set_state_of_selection(int state, bool on)
{
    LabelChange change;
    for (ElementRecord* element : canvas_selected_elements())
        element->set_state(state, on);
    change.keep();
}

// To the corner of the label; pictures that are larger than it are made smaller until they fit.
static void bring_back(const Scene& units, ElementRecord& element)
{
    const RECT box = geo_get_element_view_box(units, element);
    const double scale = std::min(units.view.shown_width_px() / double(width_of(box)),
                                  units.view.shown_height_px() / double(height_of(box)));
    if (element.has_picture() && scale < 1)
        geo_resize_element(units, element, box,
                           {box.left, box.top, box.left + std::max(1, cut(width_of(box) * scale)),
                            box.top + std::max(1, cut(height_of(box) * scale))},
                           {1, 1});
    const RECT on_label = geo_get_element_box(units, element);
    geo_move_element(element, -on_label.left, -on_label.top);
}

void app_let_leave_label(int command)
{
    if (command == command_may_leave_label) {
        set_state_of_selection(state_may_leave_label, true);
        return ui_show_notice(txt::element_laesst_sich_nun_ausserhalb_der);
    }
    LabelChange change;
    const View units = geo_unit_view(g_open.document, g_open.view.orientation);
    for (ElementRecord* element : canvas_selected_elements())
        if (element->has_state(state_may_leave_label)) {
            element->set_state(state_may_leave_label, false);
            bring_back({g_open.document, units}, *element);
        }
    change.keep();
    app_finish_command();
}

void app_keep_in_place(int command)
{
    const bool keep = command == command_keep_in_place;
    const bool was_kept = std::ranges::any_of(canvas_selected_elements(), [](const ElementRecord* element) {
        return element->has_state(state_kept_in_place);
    });
    set_state_of_selection(state_kept_in_place, keep);
    if (keep || was_kept)
        ui_show_notice(keep ? txt::markierte_texte_koennen_nicht_mehr : txt::texte_koennen_wieder_verschoben);
    canvas_select({});
    app_finish_command();
}

// ---- Joining texts

// Letters that only the rest has keep their colours.
static void append_text(ElementRecord& text, const ElementRecord& rest)
{
    if (text.has_state(state_char_colors) || rest.has_state(state_char_colors)) {
        auto colors = text_char_colors(text);
        const auto added = text_char_colors(rest);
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
    if (g_open.selection.size() > 2)
        return app_refuse(txt::bitte_markieren_sie_zwei_elemente);

    Elements& elements = g_open.document.elements();
    const auto seen_left = [&](int text) { return geo_get_element_view_box(g_open.scene(), elements[text]).left; };
    int first = g_open.selection[0], second = g_open.selection[1];
    if (seen_left(second) < seen_left(first))
        std::swap(first, second);
    LabelChange change;
    const Document before = g_open.document;
    append_text(elements[first], elements[second]);
    if (elements[first].text.size() > max_side_text_length ||
        !view_settle_text({before, g_open.view}, first, g_open.document, elements[first], TextStays::as_placed)) {
        ui_error(g_canvas.canvas, txt::passt_nicht_komplett_auf_die_11500);
        return;
    }
    doc_remove_element(elements, second);
    change.keep();
    canvas_select({});
    app_finish_command();
}
