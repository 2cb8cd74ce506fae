#include <algorithm>
#include <cstdlib>
#include <numeric>

#include "canvas/box_gesture.h"
#include "canvas/canvas_state.h"
#include "canvas/element_clipboard.h"
#include "canvas/element_commands.h"
#include "canvas/gestures.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "doc/document_operations.h"
#include "geometry/element_box.h"
#include "geometry/element_sets.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "picture/cutouts.h"
#include "support/gdi.h"
#include "support/measure.h"

// ---- Work areas

static void set_work_area(Document& document, POINT start, POINT end)
{
    const RECT box = box_between(start, end);
    const double zoom = g_open.view.zoom;
    WorkArea area;
    area.extra = 1;
    area.x = static_cast<int16_t>(cut(box.left * zoom)), area.y = static_cast<int16_t>(cut(box.top * zoom));
    area.width = static_cast<int16_t>(cut(width_of(box) * zoom));
    area.height = static_cast<int16_t>(cut(height_of(box) * zoom));
    geo_place_rotated(g_open.scene(), area);
    document.set_work_area(area);
}

static void add_work_area(POINT start, POINT end)
{
    g_canvas.tool = {g_canvas.saved_mode};
    change_label([=](Document& document) {
        if (document.work_area_count < max_work_areas)
            document.labels[document.current_label].work_area_kind = document.work_area_count++;
        set_work_area(document, start, end);
    });
}

GesturePtr begin_changing_work_area(POINT fixed_corner)
{
    return std::make_unique<BoxGesture>(fixed_corner, [](POINT start, POINT end) {
        change_label([=](Document& document) { set_work_area(document, start, end); });
    });
}

// ---- Text boxes and pictures

static void frame_text_box(POINT start, POINT end)
{
    g_canvas.tool = {ToolMode::select};
    g_canvas_events.text_box_framed(box_between(start, end));
}

static void crop_picture(POINT start, POINT end)
{
    Elements& elements = g_open.document.elements();
    const int picture = std::exchange(g_canvas.tool, {ToolMode::select}).picture;
    if (picture < 0 || picture >= static_cast<int>(elements.size()))
        return;
    ElementRecord frame;
    frame.kind = ElementKind::shape;
    frame.set_shape_code(form_rectangle);
    frame.set_ends(geo_get_line_end_at(g_open.view, start), geo_get_line_end_at(g_open.view, end));
    ElementRecord cropped = elements[picture];
    if (!shape_crop_picture(g_open.view, cropped, frame)) {
        MessageBeep(0);
        return;
    }
    change_label([&](Document&) { elements[picture] = std::move(cropped); });
    canvas_select({picture});
}

// ---- Elements from a file

static Selection add_imported()
{
    const Document& document = g_open.document;
    Selection taken(g_element_clipboard.elements.size());
    std::iota(taken.begin(), taken.end(), 0);
    if (!doc_has_room_for(static_cast<int>(taken.size())))  // what there is room for comes all the same
        taken.resize(std::max(document.capacity() - static_cast<int>(document.elements().size()), 0));
    return canvas_add_copies(geo_copy_elements(g_element_clipboard.elements, taken));
}

static void place_import(POINT start, POINT end)
{
    g_canvas.tool = {ToolMode::select};
    if (!canvas_may_repeat(g_element_clipboard.elements))
        return;
    const RECT place = box_between(start, end);
    LabelChange change;
    Selection added;
    change_label([&](Document&) { added = add_imported(); });  // series are on all labels before they move
    if (added.empty())
        return;
    const RECT box = geo_orient_rect(g_open.view, geo_update_selection_box(g_open.scene(), added));
    const double zoom = g_open.view.zoom;
    const POINT way = geo_label_direction(
        g_open.view, {nearest((place.left - box.left) * zoom), nearest((place.top - box.top) * zoom)});
    for (const int index : added)
        geo_move_element(g_open.document.elements()[index], way.x, way.y);
    canvas_select(added);
    const double factor = std::min(width_of(place) / std::max(1.0, double(width_of(box))),
                                   height_of(place) / std::max(1.0, double(height_of(box))));
    if (factor > 0)
        canvas_scale_selection(factor, {place.left, place.top});
    change.keep();
}

// A click puts them there as large as they are, also when the hand moves a little.
class PlacingImport : public BoxGesture {
public:
    explicit PlacingImport(POINT press) : BoxGesture(press, place_import) {}
    bool finish() override
    {
        constexpr int smallest_frame = 5;
        if (std::min(std::abs(end_.x - start_.x), std::abs(end_.y - start_.y)) >= smallest_frame)
            return BoxGesture::finish();
        canvas_paste_at_point(start_);
        return true;
    }
};

GesturePtr begin_framing(ToolMode tool, POINT press)
{
    switch (tool) {
    case ToolMode::crop_picture:
        return std::make_unique<BoxGesture>(press, crop_picture);
    case ToolMode::frame_text_box:
        return std::make_unique<BoxGesture>(press, frame_text_box);
    case ToolMode::frame_work_area:
        return std::make_unique<BoxGesture>(press, add_work_area);
    case ToolMode::place_import:
        return std::make_unique<PlacingImport>(press);
    default:
        return nullptr;
    }
}
