#include "canvas/caret.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

#include "canvas/canvas_state.h"
#include "canvas/work_windows.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "support/gdi.h"

bool canvas_takes_letters(const ElementRecord& element)
{
    if (g_canvas.filling_in)  // the box of a form stays at its place when it is locked, but can be filled in
        return element.is_edit_box() && geo_add_orientation(g_open.view, element.angle) == 0;
    return element.kind == ElementKind::text && element.arc_amount == 0 && !element.has_state(state_locked);
}

ElementRecord* canvas_edited_text()
{
    Elements& elements = g_open.document.elements();
    const int index = g_open.current_element;
    const bool is_there = g_canvas.caret_shown && index >= 0 && index < static_cast<int>(elements.size());
    return is_there && canvas_takes_letters(elements[index]) ? &elements[index] : nullptr;
}

struct CaretLine {
    POINT top, bottom;
};

static CaretLine caret_line(const Scene& scene, const ElementRecord& text, int caret_index)
{
    const bool in_box = text.is_edit_box();
    const POINT start = in_box ? geo_get_edit_text_start(scene, text) : geo_get_text_outline(scene, text)[0];
    SIZE size = in_box ? text_measure_main_text(scene, text) : geo_get_element_size(scene, text);
    const int way = geo_sum_char_advances(scene, text, caret_index);
    size.cx = text.has_style(style_mirrored) && !in_box ? size.cx - way : way;
    const auto corners = geo_get_turned_corners(start, size, geo_add_orientation(scene.view, text.angle));
    return {corners[1], corners[3]};
}

static RECT box_of(const CaretLine& line)
{
    constexpr int width_px = 2;
    return {std::min(line.top.x, line.bottom.x), std::min(line.top.y, line.bottom.y),
            std::max(line.top.x, line.bottom.x) + width_px, std::max(line.top.y, line.bottom.y) + 1};
}

// The system inverts the screen under the picture of a caret: a white line on black stands as askew as its text.
static UniqueBitmap caret_picture(const CaretLine& line, const RECT& box)
{
    const WindowDc screen(g_canvas.canvas);
    UniqueBitmap picture(CreateCompatibleBitmap(screen, width_of(box), height_of(box)));
    const MemoryDc dc(screen, picture.get());
    PatBlt(dc, 0, 0, width_of(box), height_of(box), BLACKNESS);
    const UniquePen pen(CreatePen(PS_SOLID, 2, RGB(255, 255, 255)));
    const Selected selected(dc, pen.get());
    MoveToEx(dc, line.top.x - box.left, line.top.y - box.top, nullptr);
    LineTo(dc, line.bottom.x - box.left, line.bottom.y - box.top);
    return picture;
}

POINT canvas_caret_place(const Scene& scene, const ElementRecord& text, int caret_index)
{
    return caret_line(scene, text, caret_index).top;
}

int canvas_caret_nearest(const Scene& scene, const ElementRecord& text, POINT point)
{
    const auto distance = [&](int caret_index) {
        const POINT there = canvas_caret_place(scene, text, caret_index);
        return std::hypot(there.x - point.x, there.y - point.y);
    };
    const int length = static_cast<int>(text.text.size());
    return std::ranges::min(std::views::iota(0, length + 1), {}, distance);
}

void canvas_update_caret()
{
    static UniqueBitmap picture;             // belongs to the caret while there is one
    if (std::exchange(g_canvas.at_edge, 0))  // the text may have got another font
        doc_show_again();
    if (GetFocus() == g_canvas.canvas)
        DestroyCaret();
    picture.reset();
    const ElementRecord* text = canvas_edited_text();
    if (!text || GetFocus() != g_canvas.canvas)
        return;
    const CaretLine line = caret_line(g_open.scene(), *text, g_canvas.caret_index);
    const RECT box = box_of(line);
    if (line.top.x != line.bottom.x)
        picture = caret_picture(line, box);
    CreateCaret(g_canvas.canvas, picture.get(), width_of(box), height_of(box));
    SetCaretPos(box.left, box.top);
    ShowCaret(g_canvas.canvas);
}

void canvas_show_caret_at(int index)
{
    constexpr int around_px = 60;
    g_canvas.caret_index = index;
    const ElementRecord* text = canvas_edited_text();
    if (!text)
        return;
    RECT seen = box_of(caret_line(g_open.scene(), *text, index)), canvas;
    InflateRect(&seen, around_px, around_px / 3);
    GetClientRect(g_canvas.canvas, &canvas);
    if (IntersectRect(&seen, &seen, &canvas))
        canvas_scroll_to_show(seen);
    canvas_update_caret();
}
