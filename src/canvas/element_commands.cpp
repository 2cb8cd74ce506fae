#include "canvas/element_commands.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "barcode/series.h"
#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/caret_keys.h"
#include "canvas/element_clipboard.h"
#include "canvas/label_change.h"
#include "canvas/mouse.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "canvas/text_place.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "geometry/aligning.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/element_sets.h"
#include "geometry/element_size.h"
#include "geometry/free_place.h"
#include "geometry/groups.h"
#include "geometry/label_shape.h"
#include "geometry/making_room.h"
#include "geometry/matching_size.h"
#include "geometry/new_element_fit.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/resizing.h"
#include "geometry/seen_place.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/message.h"
#include "ui/questions.h"

void canvas_delete_selection()
{
    canvas_drop_gesture();
    if (canvas_caret_key(VK_DELETE))
        return;
    Document& document = g_open.document;
    Selection deleted = g_open.selection;
    std::erase_if(deleted, [&](int index) { return document.elements()[index].has_state(state_locked); });
    if (deleted.empty())
        return;
    std::ranges::sort(deleted, std::greater());
    // Numbers alone mean their series, whatever other labels have beside it.
    const bool empties = document.current_part < 0 && deleted.size() == document.elements().size() &&
                         !std::ranges::all_of(document.elements(), ser_is_spread);
    const std::vector<bool> alike = ser_find_alike_labels(document);
    int labels = empties ? std::ranges::count(alike, true) : 0;
    int behind_sheet = 0;
    for (const int index : deleted) {
        if (!empties)
            labels = std::max(labels, ser_count_labels(document, document.elements()[index]));
        behind_sheet = std::max(behind_sheet, ser_count_behind_sheet(document, document.elements()[index]));
    }
    const Answer everywhere =
        labels < 2 ? Answer::no
                   : ui_ask_yes_no_cancel(g_canvas.canvas,
                                          fill_in(txt::ueberall_loeschen, {std::to_string(labels + behind_sheet)}),
                                          txt::hinweis, /*about_loss=*/empties);
    if (everywhere == Answer::cancel)
        return;
    LabelChange change;
    if (empties && everywhere == Answer::yes)
        ser_clear_labels(document, alike);
    else
        for (const int index : deleted) {
            if (everywhere == Answer::yes)
                canvas_delete_copies_on_labels(document, ElementRecord(document.elements()[index]));
            ser_remove_from_label(document, index);
        }
    g_open.selection.clear();
    g_open.current_element = std::max(static_cast<int>(document.elements().size()) - 1, 0);
    change.keep();
}

void canvas_maximize_element()
{
    const bool has_grown = change_label([](Document& document) {
        return geo_maximize_element(g_open.scene(), document.elements()[g_open.selection.front()]);
    });
    if (!has_grown)
        ui_error(g_canvas.canvas, txt::diese_funktion_wird_fuer_dieses_32508);
}

void canvas_make_same_size(int reference_element, SameSize in)
{
    LabelChange change;
    Elements& elements = g_open.document.elements();
    const ElementRecord reference = elements[reference_element];
    const bool all_fit = std::ranges::all_of(
        g_open.selection, [&](int index) { return geo_match_size(g_open.scene(), elements[index], reference, in); });
    change.keep();
    if (!all_fit)
        ui_error(GetFocus(), txt::mindestens_ein_element_passt_nicht_in);
}

// ---- Edit boxes and their captions

// Both stay where they are seen.
static ElementRecord take_caption_off(const Scene& scene, ElementRecord& box)
{
    const int width = rounded(geo_get_caption_size(scene, box).cx * scene.view.zoom);
    box.set_style(style_framed, false);
    box.set_state(state_centred | state_centred_vertically, false);  // both would lie in the middle
    ElementRecord caption = box;
    caption.kind = ElementKind::text;
    caption.text = box.column_name();
    caption.set_column_name("");
    caption.box_width = caption.box_height = 0;
    caption.group_number = 0;
    caption.set_state(state_grouped, false);
    const POINT way = geo_get_turned_corners({0, 0}, {width, 0}, box.angle)[1];
    geo_move_element(box, way.x, way.y);
    return caption;
}

bool canvas_split_editbox_texts()
{
    Elements& elements = g_open.document.elements();
    const auto has_caption = [&](int index) {
        return elements[index].is_edit_box() && elements[index].has_style(style_framed);
    };
    if (std::ranges::none_of(g_open.selection, [&](int index) { return elements[index].is_edit_box(); }))
        return false;
    const auto captions = std::ranges::count_if(g_open.selection, has_caption);
    if (captions == 0 || !doc_has_room_for(static_cast<int>(captions)))
        return true;
    LabelChange change;
    const View units = geo_unit_view(g_open.document, g_open.view.orientation);
    for (const int index : g_open.selection)
        if (has_caption(index))
            elements.push_back(take_caption_off({g_open.document, units}, elements[index]));
    change.keep();
    return true;
}

// ---- The element clipboard

void canvas_take_elements(const Document& document, Selection selection)
{
    const View units = geo_unit_view(document);
    const RECT box = geo_update_selection_box({document, units}, selection);
    g_element_clipboard = {geo_copy_elements(document.elements(), selection), box, {}};
}

static RECT box_around(const Elements& copies)  // as it is seen
{
    const Scene scene = g_open.scene();
    RECT box = geo_get_seen_box(scene, copies[0]);
    for (const ElementRecord& copy : copies)
        box = geo_unite(box, geo_get_seen_box(scene, copy));
    return box;
}

static void move_to(LabelPoint place, Elements& copies)
{
    const View units = geo_unit_view(g_open.document, g_open.view.orientation);
    const RECT seen = box_around(copies);
    const POINT way = geo_label_direction(units, {place.x - seen.left, place.y - seen.top});
    for (ElementRecord& copy : copies)
        geo_move_element(copy, way.x, way.y);
}

// What comes from another label gets the size and place that it has on one like this.
static void scale_to_label(ElementClipboard& taken)
{
    const View units = geo_unit_view(g_open.document);
    const double factor = std::min(units.label_width_px / std::max(1.0, double(taken.label.cx)),
                                   units.label_height_px / std::max(1.0, double(taken.label.cy)));
    for (ElementRecord& element : taken.elements)
        geo_scale_element({g_open.document, units}, element, factor, {0, 0});
    taken.label = {units.label_width(), units.label_height()};
}

static bool come_from_larger_label(Elements copies)
{
    return g_element_clipboard.label.cx != 0 && !geo_bring_onto_label(g_open.scene(), copies);
}

bool canvas_may_repeat(const Elements& copies)
{
    const bool may_repeat = g_open.document.current_part < 0 || std::ranges::none_of(copies, ser_is_spread);
    if (!may_repeat)
        ui_message(GetFocus(), txt::diese_funktion_wird_fuer_dieses_32508);
    return may_repeat;
}

static bool has_copies()
{
    const Elements& copies = g_element_clipboard.elements;
    return canvas_may_repeat(copies) && !copies.empty() && doc_has_room_for(static_cast<int>(copies.size()));
}

static bool put_down(Elements copies)
{
    if (!geo_bring_onto_label(g_open.scene(), copies)) {
        const bool from_other_format = g_element_clipboard.label.cx != 0;
        if (!from_other_format) {
            ui_error(GetFocus(), txt::mindestens_ein_element_passt_nicht_in);
            return false;
        }
        scale_to_label(g_element_clipboard);
        copies = g_element_clipboard.elements;
    }
    canvas_insert_copies(copies);
    return true;
}

bool canvas_paste_at_point(POINT point)
{
    canvas_set_tool(ToolMode::select);
    if (!has_copies())
        return false;
    Elements copies = g_element_clipboard.elements;
    const double zoom = g_open.view.zoom;
    move_to({rounded(point.x * zoom), rounded(point.y * zoom)}, copies);
    return put_down(std::move(copies));
}

static ElementRecord frame_of_size(const RECT& box, LabelPoint place)
{
    ElementRecord frame;
    frame.kind = ElementKind::text_box;
    frame.box_width = width_of(box), frame.box_height = height_of(box);
    geo_place_rotated(g_open.scene(), frame);
    geo_set_seen_place(g_open.scene(), frame, place);
    return frame;
}

// Below or beside what lies there; the same place where there is no room
static LabelPoint free_place_from(const RECT& box)
{
    ElementRecord frame = frame_of_size(box, {box.left, box.top});
    geo_find_free_place(g_open.scene(), frame);
    return geo_get_seen_place(g_open.scene(), frame);
}

// The lines below make room for all of it and typing goes on in the last, as in letters from other programs.
static bool paste_lines(LabelPoint begun, Elements lines)
{
    const Scene scene = g_open.scene();
    ElementRecord all = frame_of_size(box_around(lines), begun);
    move_to(begun, lines);
    geo_leave_cut_corner(scene, lines);

    LabelChange change;
    const int last = static_cast<int>(g_open.document.elements().size());
    g_open.document.elements().push_back(std::move(all));
    if (!geo_make_room_for_line(g_open.document, g_open.view, last, begun.y)) {
        ui_error(GetFocus(), doc_no_room_for(lines.front()));
        return false;
    }
    g_open.document.elements().pop_back();
    if (!put_down(std::move(lines)))
        return false;
    change.keep();
    const int lowest = g_open.selection.back();
    canvas_place_caret(lowest, static_cast<int>(g_open.document.elements()[lowest].text.size()));
    return true;
}

bool canvas_paste_as_new(std::optional<LabelPoint> begun)
{
    if (!has_copies())
        return false;
    const Scene scene = g_open.scene();
    if (come_from_larger_label(g_element_clipboard.elements))
        scale_to_label(g_element_clipboard);
    Elements copies = g_element_clipboard.elements;
    if (begun && std::ranges::all_of(copies, canvas_takes_letters))
        return paste_lines(*begun, std::move(copies));

    geo_bring_onto_label(scene, copies);
    if (!begun && std::ranges::none_of(copies, canvas_covers_twin))
        return put_down(std::move(copies));  // as on the label that they come from
    const RECT box = box_around(copies),
               room = geo_get_room_for_new(scene.document, geo_unit_view(scene.document, scene.view.orientation));
    const int right = box.left + box.right < room.left + room.right ? step_beside_twin : -step_beside_twin,
              down = box.top + box.bottom < room.top + room.bottom ? step_beside_twin : -step_beside_twin;
    LabelPoint place = begun ? *begun : free_place_from(box);
    constexpr int most_steps = 20;
    const auto are_unseen = [&] { return std::ranges::all_of(copies, canvas_covers_twin); };
    for (int i = 0; i == 0 || (i < most_steps && are_unseen()); ++i) {
        move_to(place, copies);
        geo_leave_cut_corner(scene, copies);
        geo_settle_elements(scene.document, copies);
        place.x += right, place.y += down;
    }
    return put_down(std::move(copies));
}

// ---- Nudging

void canvas_change_by_key(Document changed)
{
    static Document left_by_key;  // nothing else has changed since: this press belongs to the same step
    static Selection moved_by_key;
    static int offered_then;  // what was rescued after a crash; more has come by an undo since
    Document& document = g_open.document;
    const bool goes_on = document == left_by_key && g_open.selection == moved_by_key;
    const bool is_new_step = !goes_on || undo_step_count() == 0 || redo_step_count() != offered_then;
    LabelChange change;
    document = std::move(changed);
    change.keep(is_new_step ? LabelChange::own_step : LabelChange::last_step);
    left_by_key = document;
    moved_by_key = g_open.selection;
    offered_then = redo_step_count();
}

bool canvas_nudge_selection(int right, int down)
{
    Document moved = g_open.document;
    if (!geo_shift_selection(moved, g_open.view, g_open.selection, {right, down})) {
        MessageBeep(MB_OK);
        return false;
    }
    canvas_change_by_key(std::move(moved));
    return true;
}
