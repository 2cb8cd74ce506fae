#include "canvas/rulers.h"

#include <optional>
#include <string>

#include "canvas/canvas_state.h"
#include "support/gdi.h"
#include "ui/painting.h"

std::vector<RulerTick> view_ruler_ticks(MeasureUnit unit, double zoom, int label_px)
{
    const bool inches = unit == MeasureUnit::inch;
    const int steps = inches ? 5 : 10;  // from number to number
    const double step_px = mm_to_units(inches ? 25.4 / steps : 1) / zoom;
    constexpr double least_tick_px = 1.5, least_number_px = 18;
    int numbered = steps;  // long labels have no room for each number
    for (const int times : {2, 5, 10, 20, 50, 100})
        if (numbered * step_px < least_number_px)
            numbered = times * steps;
    const int every = step_px >= least_tick_px ? 1 : steps * step_px >= least_tick_px ? steps : numbered;
    std::vector<RulerTick> ticks;
    for (int i = 0; i * step_px < label_px + 2; i += every) {
        const bool is_numbered = i % numbered == 0, is_long = inches || i % 5 == 0;
        ticks.push_back({rounded(i * step_px), is_numbered ? 18 : is_long ? 13 : 8, is_numbered ? i / steps : -1});
    }
    return ticks;
}

static constexpr int first_px = 2;  // ticks and marks begin that far from the desk's edge

static void draw_tick(HDC dc, bool on_top, int at, int length)
{
    const POINT from = on_top ? POINT{at, first_px} : POINT{first_px, at};
    MoveToEx(dc, from.x, from.y, nullptr);
    LineTo(dc, from.x + (on_top ? 0 : length), from.y + (on_top ? length : 0));
}

static void draw_scale(HDC dc, bool on_top)
{
    const POINT label = g_canvas.canvas_corner();
    const int start = on_top ? label.x : label.y;
    const View& view = g_open.view;
    const int extent = on_top ? view.shown_width_px() : view.shown_height_px();
    for (const RulerTick& tick : view_ruler_ticks(measure_unit, view.zoom, extent)) {
        const int at = start + tick.at_px;
        if (at < g_canvas.rulers_px())  // scrolled away
            continue;
        draw_tick(dc, on_top, at, tick.length_px);
        if (tick.number < 0)
            continue;
        const std::string number = std::to_string(tick.number);
        const POINT place = on_top ? POINT{at - 2, 22} : POINT{22, at - 4};
        TextOutA(dc, place.x, place.y, number.c_str(), static_cast<int>(number.size()));
    }
}

// ---- Marks: drawn once more at the same place they are gone

static std::optional<POINT> marked;  // place on the desk

static void invert_marks(HDC dc)
{
    constexpr int length_px = 16;
    if (!marked)
        return;
    const SavedDc saved(dc);
    SetROP2(dc, R2_NOT);
    draw_tick(dc, false, marked->y, length_px);
    draw_tick(dc, true, marked->x, length_px);
}

static void move_marks(std::optional<POINT> place)
{
    const WindowDc dc(g_canvas.desk);
    invert_marks(dc);
    marked = place;
    invert_marks(dc);
}

void view_draw_rulers(HDC dc)
{
    if (!g_canvas.rulers) {
        marked.reset();
        return;
    }
    const SavedDc saved(dc);
    const UniqueFont font = ui_create_font("Arial", 10, FW_NORMAL);
    const Selected selected(dc, font.get());
    SetBkMode(dc, TRANSPARENT);
    draw_scale(dc, true);
    draw_scale(dc, false);
    invert_marks(dc);  // they were painted over
}

void view_ruler_track(POINT pointer, const RECT* outline)
{
    if (!g_canvas.rulers)
        return;
    const POINT label = g_canvas.canvas_corner(), place = outline ? POINT{outline->left, outline->top} : pointer;
    move_marks(POINT{label.x + place.x, label.y + place.y});
}

void view_ruler_hide_marks() { move_marks(std::nullopt); }
