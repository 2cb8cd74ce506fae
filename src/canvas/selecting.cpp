#include "canvas/selecting.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "canvas/canvas_state.h"
#include "canvas/gestures.h"
#include "canvas/new_element.h"
#include "canvas/text_click.h"
#include "canvas/text_place.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/resizing.h"
#include "geometry/seen_place.h"
#include "geometry/selection.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/new_text.h"
#include "ui/painting.h"
#include "ui/questions.h"

static Selection dropped, dragged;

void canvas_select(Selection selection)
{
    dropped.clear(), dragged.clear();
    g_canvas.at_edge = 0;
    const bool any = !selection.empty();
    g_open.selection = std::move(selection);
    if (any)
        canvas_end_typing();
    if (g_open.selection.size() == 1) {
        g_open.current_element = g_open.selection.front();
        const ElementRecord& element = g_open.document.elements()[g_open.current_element];
        if (element.is_text() && !canvas_has_symbols(element))
            text_take_look_of(element);
    }
    doc_show_again();
}

void canvas_select_dropped(Selection selection)
{
    canvas_select(std::move(selection));
    dropped = g_open.selection;
}

bool canvas_ask_to_replace_selected(HWND owner, int question)
{
    const Answer answer = ui_ask_yes_no_cancel(owner, question, txt::hinweis);
    if (answer == Answer::no)
        canvas_select({});
    return answer != Answer::cancel;
}

void canvas_select_dragged(Selection selection)
{
    canvas_select(std::move(selection));
    dragged = g_open.selection;
}

bool canvas_is_dragged_selected() { return !dragged.empty() && g_open.selection == dragged; }

void canvas_mark(POINT point)
{
    Selection selection = g_open.selection == dropped ? Selection() : g_open.selection;
    geo_toggle_selection_at_point(g_open.scene(), selection, point);
    canvas_select(std::move(selection));
}

static bool is_seen(const ElementRecord& element)
{
    return element.kind != ElementKind::memo && !element.has_state(state_background) && !element.has_only_begun();
}

Selection canvas_all_elements()
{
    const Document& document = g_open.document;
    const RECT room = geo_get_room(document, geo_unit_view(document, g_open.view.orientation));
    const auto begins_there = [&](const ElementRecord& element) {
        const LabelPoint place = geo_get_seen_place(g_open.scene(), element);
        return PtInRect(&room, {place.x, place.y}) != 0;  // new elements lie in its very corner
    };
    const Elements& elements = document.elements();
    Selection all;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i)
        if (is_seen(elements[i]) && (!document.work_area() || begins_there(elements[i])))
            all.push_back(i);
    return all;
}

bool canvas_is_on_selection(POINT point)
{
    if (g_open.selection.empty())
        return false;
    const Scene scene = g_open.scene();
    RECT box = geo_orient_rect(g_open.view, geo_update_selection_box(scene, g_open.selection));
    InflateRect(&box, 3, 3);
    const auto topmost = geo_find_element_at(scene, point);
    const bool is_covered =  // a selected element there, by one that is not
        topmost && std::ranges::find(g_open.selection, *topmost) == g_open.selection.end() &&
        std::ranges::any_of(g_open.selection, [&](int selected) {
            return selected < *topmost && geo_is_element_at(scene, scene.document.elements()[selected], point);
        });
    return PtInRect(&box, point) && !is_covered;
}

Elements canvas_scaled_selection(double factor, POINT pivot, int group)
{
    Elements elements = g_open.document.elements();
    const POINT label = geo_label_point(g_open.view, pivot);
    const double zoom = g_open.view.zoom;
    for (const int index : g_open.selection) {
        ElementRecord& element = elements[index];
        const bool is_meant = group == 0 || element.group_number == group;
        if (!is_meant || element.has_state(state_locked | state_background))
            continue;
        geo_scale_element(g_open.scene(), element, factor, {cut(label.x * zoom), cut(label.y * zoom)});
    }
    geo_update_group_offsets(elements);
    return elements;
}

void canvas_scale_selection(double factor, POINT pivot, int group)
{
    g_open.document.elements() = canvas_scaled_selection(factor, pivot, group);
}

static Selection elements_inside(const RECT& frame)
{
    const Scene scene = g_open.scene();
    const LONG right = scene.view.shown_width_px(), bottom = scene.view.shown_height_px();
    const Elements& elements = scene.document.elements();
    Selection inside;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i) {
        const RECT box = geo_get_exact_box(scene, elements[i]);
        const bool is_hidden = box.right < 0 || box.bottom < 0 || box.left > right || box.top > bottom;
        const bool is_inside =  // as far as it lies on the label: no frame can be drawn beyond
            std::max(box.left, 0L) >= frame.left && std::max(box.top, 0L) >= frame.top &&
            std::min(box.right, right) <= frame.right && std::min(box.bottom, bottom) <= frame.bottom;
        if (is_inside && !is_hidden && is_seen(elements[i]) && !elements[i].has_state(state_locked))
            inside.push_back(i);
    }
    geo_extend_selection_to_groups(elements, inside);
    return inside;
}

class FrameSelection : public Gesture {
public:
    FrameSelection(POINT press, Selection more) : start_(press), end_(press), more_(std::move(more)) {}

    void move(POINT pointer) override { end_ = pointer; }
    void draw(HDC dc) const override { ui_draw_drag_frame(dc, start_, end_, false); }
    std::optional<RECT> outline() const override { return RECT{start_.x, start_.y, end_.x, end_.y}; }
    bool finish() override
    {
        Selection selection = more_;
        std::ranges::copy_if(elements_inside(box_between(start_, end_)), std::back_inserter(selection),
                             [this](int element) { return std::ranges::count(more_, element) == 0; });
        canvas_select(std::move(selection));
        return true;
    }
    bool finish_over(ReleasedOver) override { return finish(); }
    const char* cursor() const override { return "MARK_RAHMEN"; }

private:
    POINT start_, end_;
    Selection more_;
};

GesturePtr begin_frame(POINT press, Selection more, void (*click)(POINT))
{
    const auto begin = [=] {
        canvas_select(more);
        return std::make_unique<FrameSelection>(press, more);
    };
    return begin_drag_after_click(press, DragKind::coarse, begin, click);
}

class Marking : public Gesture {
public:
    explicit Marking(POINT press) : press_(press) {}

    void move(POINT pointer) override
    {
        Selection selection = g_open.selection;
        if (geo_select_at_point(g_open.scene(), selection, pointer))
            canvas_select(selection);
    }
    void draw(HDC) const override {}
    bool finish() override
    {
        if (g_open.selection.empty())
            canvas_text_click(press_);  // there was nothing to mark: a click after all, if a slow one
        return true;
    }
    bool finish_over(ReleasedOver) override { return true; }
    const char* cursor() const override { return "MARK"; }

private:
    POINT press_;
};

GesturePtr begin_marking(POINT press)
{
    return begin_drag_after_click(press, DragKind::coarse, [=] {
        canvas_end_typing();
        return std::make_unique<Marking>(press);
    });
}
