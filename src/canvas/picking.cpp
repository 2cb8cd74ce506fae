#include "canvas/picking.h"

#include <algorithm>
#include <array>
#include <span>

#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/element_commands.h"
#include "canvas/label_change.h"
#include "canvas/selecting.h"
#include "canvas/text_click.h"
#include "canvas/text_place.h"
#include "geometry/selection.h"
#include "render/element_drawer.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/message.h"

bool canvas_shows_element_at(const Scene& scene, const ElementRecord& element, POINT point)
{
    if (element.has_picture() && !element.bitmap)
        return true;
    constexpr int reach_px = 2, side = 2 * reach_px + 1;
    PixelBitmap spot(side, side);
    const MemoryDc dc(nullptr, spot.bitmap.get());
    SetViewportOrgEx(dc, reach_px - point.x, reach_px - point.y, nullptr);
    return std::ranges::any_of(std::array{0x000000u, 0xFFFFFFu}, [&](DWORD ground) {
        const std::span pixels(spot.pixels, spot.pixels ? side * side : 0);
        std::ranges::fill(pixels, ground);
        draw_element(dc, scene, scene.document.elements(), element);
        GdiFlush();
        return std::ranges::any_of(pixels, [=](DWORD pixel) { return (pixel & 0xFFFFFF) != ground; });
    });
}

std::optional<int> canvas_find_selectable(POINT pointer)
{
    if (g_canvas.filling_in)
        return std::nullopt;
    const auto hit = geo_find_element_at(g_open.scene(), pointer);
    return hit && !canvas_takes_letters(g_open.document.elements()[*hit]) ? hit : std::nullopt;
}

bool canvas_stays_selected_at(POINT pointer)
{
    const auto hit = canvas_find_selectable(pointer);
    return hit && std::ranges::find(g_open.selection, *hit) != g_open.selection.end();
}

bool canvas_click(POINT pointer)
{
    canvas_select({});
    canvas_end_typing();
    const auto hit = canvas_find_selectable(pointer);
    if (!hit) {
        canvas_text_click(pointer);
        return false;
    }
    Selection selection = {*hit};
    geo_extend_selection_to_groups(g_open.document.elements(), selection);
    g_canvas.tool = {ToolMode::select};
    canvas_select(std::move(selection));
    return true;
}

void canvas_pick_same_size(POINT pointer)
{
    const auto reference = geo_find_element_at(g_open.scene(), pointer, [](const ElementRecord&) { return true; });
    if (!reference)
        return;
    canvas_make_same_size(*reference, g_canvas.tool.same_size);
    g_canvas.tool = {ToolMode::select};
    doc_show_again();
}

void canvas_toggle_lock(POINT pointer)
{
    const auto hit = geo_find_element_at(g_open.scene(), pointer, [](const ElementRecord& element) {
        return element.has_state(state_locked) || element.angle != 0;
    });
    if (!hit) {
        ui_message(g_canvas.canvas, txt::bitte_waehlen_sie_ein_markiertes, txt::grafik_2960);
        return;
    }
    LabelChange change;
    Elements& elements = g_open.document.elements();
    const bool locked = !elements[*hit].has_state(state_locked);
    Selection members = {*hit};
    geo_extend_selection_to_groups(elements, members);
    for (const int member : members)
        elements[member].set_state(state_locked, locked);
    change.keep();
    g_canvas.tool = {ToolMode::select};
    canvas_select(members);
}

void canvas_give_text(POINT pointer)
{
    const auto is_text = [](const ElementRecord& element) { return element.kind == ElementKind::text; };
    if (const auto text = geo_find_element_at(g_open.scene(), pointer, is_text))
        g_canvas.take_text(*text);
}
