#include "canvas/drop.h"

#include <algorithm>
#include <climits>

#include "barcode/special_fields.h"
#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/mouse.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "doc/document_operations.h"
#include "geometry/element_size.h"
#include "geometry/new_element_fit.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/message.h"
#include "text/new_text.h"

void canvas_give_picture_box(ElementRecord& field)
{
    constexpr int picture_dots = 200;
    if (field.box_width > 0 || !dbs_is_picture_field(g_open.document.database.field_name(field.db_table)))
        return;
    field.box_width = field.box_height = picture_dots;
    field.size_kept = 1;
    field.set_keeps_proportions(true);
}

ElementRecord canvas_new_db_field(const std::string& text, int field)
{
    ElementRecord element = text_new_element(text);
    element.kind = ElementKind::db_field;
    element.db_table = field;
    element.set_alignment(field_left);
    canvas_give_picture_box(element);
    return element;
}

static void drop_elements(const Elements& dropped, LabelPoint place)
{
    Elements elements = g_open.document.elements();
    Selection added;
    ElementColumn column = {place};
    for (ElementRecord element : dropped) {
        if (!doc_has_room_for(static_cast<int>(added.size()) + 1))
            break;
        if (!geo_add_to_column(g_open.scene(), column, element)) {
            ui_error(GetActiveWindow(), doc_no_room_for(element));
            break;
        }
        added.push_back(static_cast<int>(elements.size()));
        elements.push_back(std::move(element));
    }
    if (added.empty())
        return;
    change_label([&](Document& document) { document.elements() = std::move(elements); });
    canvas_select_dropped(std::move(added));
    SetFocus(g_canvas.canvas);  // keys move, delete or take back what was dropped
}

void canvas_put_below(const Elements& elements)
{
    const Document& document = g_open.document;
    const Selection all = canvas_all_elements();
    LabelPoint place = {INT_MAX, 0};
    if (all.empty()) {
        const POINT first = canvas_first_line(geo_unit_view(document, g_open.view.orientation));
        place = {first.x, first.y};
    }
    for (const int index : all) {
        const RECT box = geo_get_seen_box(g_open.scene(), document.elements()[index]);
        place = {std::min<int>(place.x, box.left), std::max<int>(place.y, box.bottom)};
    }
    drop_elements(elements, place);
}

// The list from which elements are dragged may lie over the label.
static bool is_covered(POINT pointer)
{
    ClientToScreen(g_canvas.canvas, &pointer);
    HWND there = WindowFromPoint(pointer);
    return GetWindowThreadProcessId(there, nullptr) == GetCurrentThreadId() &&
           GetAncestor(there, GA_ROOT) != GetAncestor(g_canvas.canvas, GA_ROOT);
}

class Dropping : public Gesture {
public:
    explicit Dropping(Elements elements) : elements_(std::move(elements)) {}

    void move(POINT pointer) override { pointer_ = pointer; }
    void draw(HDC dc) const override
    {
        if (!pointer_)
            return;
        const Scene scene = g_open.scene();
        int top = pointer_->y;
        for (const ElementRecord& element : elements_) {
            const SIZE size = geo_get_element_size(scene, element);
            Rectangle(dc, pointer_->x, top, pointer_->x + size.cx, top + size.cy);
            top += size.cy;
        }
    }
    bool finish() override
    {
        if (is_over_label())
            drop_elements(elements_, {cut(pointer_->x * g_open.view.zoom), cut(pointer_->y * g_open.view.zoom)});
        return true;
    }
    const char* cursor() const override { return is_over_label() ? "DROP" : "NOTDROP"; }

private:
    bool is_over_label() const { return pointer_ && !is_covered(*pointer_); }

    Elements elements_;
    std::optional<POINT> pointer_;  // none: a click in the list, nothing has been dragged
};

void canvas_begin_drop(Elements elements)
{
    canvas_set_tool(ToolMode::select);
    canvas_begin_gesture(std::make_unique<Dropping>(std::move(elements)));
}
