#include <algorithm>

#include "canvas/canvas_state.h"
#include "canvas/gestures.h"
#include "canvas/label_change.h"
#include "canvas/picking.h"
#include "canvas/selecting.h"
#include "geometry/aligning.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/selection.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/mouse.h"
#include "ui/painting.h"

static bool stays_in_place(const ElementRecord& element)
{
    return element.has_state(state_locked | state_background | state_kept_in_place);
}

static bool covers_label(const ElementRecord& element)
{
    const int right = g_open.view.label_width() - 1, bottom = g_open.view.label_height() - 1;
    return element.kind == ElementKind::shape && element.left <= 0 && element.top <= 0 && element.right >= right &&
           element.bottom >= bottom;
}

static bool is_centred_lettering(const ElementRecord& element)  // of a CD
{
    return element.has_state(state_centred) && element.is_circle_part();
}

// Elements that other things place leave the selection with their groups.
static void leave_out_unmovable(Selection& selection)
{
    const Elements& elements = g_open.document.elements();
    const Selection all = selection;
    for (const int index : all) {
        const ElementRecord& element = elements[index];
        if (stays_in_place(element) || element.help_line_align & on_help_line || is_centred_lettering(element) ||
            (all.size() == 1 && covers_label(element)))
            geo_unselect_element(elements, selection, index);
    }
}

class MovingSelection : public Gesture {
public:
    MovingSelection(const RECT& box, POINT press)
        : box_(box), press_{press}, pointer_(press), overhang_(geo_get_overhang(g_open.scene(), g_open.selection))
    {
    }

    void move(POINT pointer) override
    {
        const double zoom = g_open.view.zoom;
        pointer_ = pointer;
        way_ = geo_limit_way(overhang_,
                             {nearest((pointer.x - press_.at.x) * zoom), nearest((pointer.y - press_.at.y) * zoom)});
        const RECT box = *outline();
        g_canvas_events.show_place({nearest((box.left + 1) * zoom), nearest((box.top + 1) * zoom)});
    }
    void draw(HDC dc) const override
    {
        const RECT box = *outline();
        ui_draw_drag_frame(dc, {box.left, box.top}, {box.right, box.bottom}, g_canvas.rulers);
    }
    std::optional<RECT> outline() const override
    {
        RECT box = box_;
        OffsetRect(&box, nearest(way_.x / g_open.view.zoom), nearest(way_.y / g_open.view.zoom));
        return box;
    }
    bool finish() override;
    bool finish_over(ReleasedOver window) override  // farther away nothing moves
    {
        return window != ReleasedOver::desk || finish();
    }

private:
    RECT box_;
    Press press_;
    POINT pointer_, way_ = {};  // the way in label units
    Overhang overhang_;
};

bool MovingSelection::finish()
{
    const bool has_moved = way_.x != 0 || way_.y != 0;
    if (!press_.is_drag_to(pointer_) || (!has_moved && !press_.is_far_from(pointer_))) {
        canvas_click(press_.at);  // one of several, or what else lies within their box
        return true;
    }
    change_label([this](Document& document) {
        geo_leave_middle(document, g_open.view, g_open.selection, way_);
        const POINT way = geo_label_direction(g_open.view, way_);
        for (const int index : g_open.selection)
            geo_move_element(document.elements()[index], way.x, way.y);
    });
    return true;
}

GesturePtr begin_moving_selection(POINT press)
{
    Selection movable = g_open.selection;
    leave_out_unmovable(movable);
    const bool is_one = g_open.selection.size() == 1;
    if (is_one && movable.empty() && !g_open.document.elements()[g_open.selection[0]].has_state(state_locked)) {
        if (canvas_stays_selected_at(press))
            return nullptr;  // it stays selected, for a second click opens its dialog
        return canvas_click(press) ? begin_moving_selection(press) : nullptr;  // the lettering of a CD surrounds others
    }
    (canvas_is_dragged_selected() ? canvas_select_dragged : canvas_select)(std::move(movable));
    if (g_open.selection.empty())
        return nullptr;
    const RECT box = geo_orient_rect(g_open.view, geo_update_selection_box(g_open.scene(), g_open.selection));
    return std::make_unique<MovingSelection>(box, press);
}

GesturePtr begin_dragging_text(int text, POINT press)
{
    return begin_drag_after_click(press, DragKind::coarse, [=] {
        Selection selection = {text};
        geo_extend_selection_to_groups(g_open.document.elements(), selection);
        g_canvas.tool = {ToolMode::select};
        canvas_select_dragged(std::move(selection));
        return begin_moving_selection(press);
    });
}
