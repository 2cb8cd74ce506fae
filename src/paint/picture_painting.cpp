#include "paint/picture_painting.h"

#include "kits/imaging/dib_drawing.h"
#include "support/mouse.h"
#include "support/paint_at_once.h"

// What is drawn then uses pixels of the picture. Pens are centred on their line, which is the middle of a pixel.
static void map_to_picture(HDC dc, const PictureView& view)
{
    const RECT place = view.place();
    SetMapMode(dc, MM_ANISOTROPIC);
    SetWindowExtEx(dc, view.picture.cx, view.picture.cy, nullptr);
    SetViewportExtEx(dc, width_of(place), height_of(place), nullptr);
    const int half_pixel = view.zoom / 200;
    SetViewportOrgEx(dc, place.left + half_pixel, place.top + half_pixel, nullptr);
}

static UniqueRegion on_screen(const Region& region, const PictureView& view, POINT moved = {})
{
    const SIZE size = view.zoomed();
    const RECT place = view.place_of({moved.x, moved.y, 0, 0});
    return region.scaled(static_cast<double>(size.cx) / view.picture.cx, static_cast<double>(size.cy) / view.picture.cy,
                         {place.left, place.top});
}

static void draw_lifted(HDC dc, const PictureWindow& window)
{
    const LiftedSelection& lifted = *window.lifted;
    const POINT distance = window.stroke.distance();
    RECT box = lifted.shape.box();
    OffsetRect(&box, distance.x, distance.y);
    const RECT place = window.view.place();
    IntersectClipRect(dc, place.left, place.top, place.right, place.bottom);
    ExtSelectClipRgn(dc, on_screen(lifted.shape, window.view, distance).get(), RGN_AND);
    draw_dib_stretched(dc, lifted.contents, window.view.place_of(box));
}

static void draw_stroke(HDC dc, const PictureWindow& window)
{
    if (window.stroke.pixels.empty())
        return;
    const SavedDc saved(dc);
    if (window.lifted)
        return draw_lifted(dc, window);
    const RECT place = window.view.place();
    IntersectClipRect(dc, place.left, place.top, place.right, place.bottom);
    map_to_picture(dc, window.view);
    if (draws(window.stroke.tool))
        return pic_draw_stroke_in_color(dc, window.stroke);
    const Selected thin(dc, GetStockObject(WHITE_PEN)), not_filled(dc, GetStockObject(NULL_BRUSH));
    SetROP2(dc, R2_NOT);
    pic_draw_stroke(dc, window.stroke);
}

// Black and white run along it.
void pic_draw_region_outline(HDC dc, const PictureWindow& window)
{
    if (!window.picture.selection)
        return;
    static constexpr WORD stripes[] = {0x0F, 0x87, 0xC3, 0xE1, 0xF0, 0x78, 0x3C, 0x1E};
    static const UniqueBitmap pattern(CreateBitmap(8, 8, 1, 1, stripes));
    static const UniqueBrush brush(CreatePatternBrush(pattern.get()));
    const POINT distance = window.lifted ? window.stroke.distance() : POINT{};
    const UniqueRegion outline = on_screen(window.picture.selection, window.view, distance);
    const SavedDc saved(dc);
    SetTextColor(dc, RGB(0, 0, 0));
    SetBkColor(dc, RGB(255, 255, 255));
    constexpr int step_ms = 100;
    SetBrushOrgEx(dc, GetTickCount() / step_ms % 8, 0, nullptr);
    FrameRgn(dc, outline.get(), brush.get(), 1, 1);
}

static RECT lens_at(POINT pointer)
{
    constexpr int width_px = 150, height_px = 100;
    const int left = pointer.x - width_px / 2, top = pointer.y - height_px / 2;
    return {left, top, left + width_px, top + height_px};
}

static void draw_lens(HDC dc, const PictureWindow& window)
{
    constexpr int factor = 4;
    const POINT pointer = mouse_point_in(window.handle);
    RECT area;
    GetClientRect(window.handle, &area);
    if (!PtInRect(&area, pointer))
        return;
    const RECT lens = lens_at(pointer), place = window.view.place();
    const auto away = [](LONG from, LONG side) { return from + (side - from) * factor; };
    const RECT magnified = {away(pointer.x, place.left), away(pointer.y, place.top), away(pointer.x, place.right),
                            away(pointer.y, place.bottom)};
    FillRect(dc, &lens, GetSysColorBrush(COLOR_BTNFACE));
    {
        const SavedDc saved(dc);
        IntersectClipRect(dc, lens.left, lens.top, lens.right, lens.bottom);
        draw_dib_stretched(dc, window.picture.dib, magnified);
    }
    FrameRect(dc, &lens, static_cast<HBRUSH>(GetStockObject(GRAY_BRUSH)));
}

void pic_paint_picture(const PictureWindow& window)
{
    const PaintAtOnce dc(window.handle);
    FillRect(dc, &dc.area(), GetSysColorBrush(COLOR_BTNFACE));
    draw_dib_stretched(dc, window.lifted ? window.lifted->below : window.picture.dib, window.view.place());
    draw_stroke(dc, window);
    pic_draw_region_outline(dc, window);
    if (window.magnifies)
        draw_lens(dc, window);
}
