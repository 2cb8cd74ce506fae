#include "render/label_surface.h"

#include <vector>

#include "formats/product.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "kits/imaging/dib_drawing.h"
#include "overlays/guide_marks.h"
#include "picture/gradient.h"
#include "render/clip.h"
#include "support/gdi.h"
#include "support/measure.h"

constexpr COLORREF white = RGB(255, 255, 255), grey = RGB(192, 192, 192), magenta = RGB(255, 0, 255);

static int mm_to_px(double mm, const View& view) { return rounded(mm_to_units(mm) / view.zoom); }

static RECT whole_label(const View& view) { return {0, 0, view.shown_width_px(), view.shown_height_px()}; }

void clip_to_label(HDC dc, const Scene& scene)
{
    const RECT label = whole_label(scene.view);
    IntersectClipRect(dc, label.left, label.top, label.right, label.bottom);
    if (UniqueRegion shape = geo_get_label_shape(scene))
        clip_to_region(dc, std::move(shape));
}

constexpr double corner_mm = 5.9;  // width of the ellipse that rounds it

static bool has_round_corners(const SheetFormat& format) { return format.corner_style == 4; }

// Colours and pictures leave the outline of these labels visible on the work area.
static void clip_to_outline(HDC dc, const Scene& scene)
{
    const RECT label = whole_label(scene.view);
    const std::vector<POINT> outline = geo_get_die_cut_outline(scene);
    if (!outline.empty()) {
        clip_to_region(dc, geo_get_region_within(outline));
    } else if (has_round_corners(scene.document.format)) {
        const int corner = mm_to_px(corner_mm, scene.view);
        clip_to_region(dc, UniqueRegion(CreateRoundRectRgn(1, 1, label.right, label.bottom, corner, corner)));
    }
}

static void draw_paper(HDC dc, const Scene& scene, bool filling_in)
{
    const View& view = scene.view;
    const SheetFormat& format = scene.document.format;
    const COLORREF color = scene.document.work_area_picture.color;
    const RECT label = whole_label(view);
    const std::vector<POINT> outline = geo_get_die_cut_outline(scene);
    if (const UniqueRegion shape = outline.empty() ? geo_get_label_shape(scene) : geo_get_region_within(outline)) {
        const UniqueBrush brush(CreateSolidBrush(color));
        fill_area(dc, label, grey);
        FillRgn(dc, shape.get(), brush.get());
        return;
    }
    const bool is_grey = filling_in || !fmt_product(format.code).picture.empty();
    if (!has_round_corners(format))
        return fill_area(dc, label, is_grey ? grey : white);
    fill_area(dc, label, grey);
    const int corner = mm_to_px(corner_mm, view);
    const UniqueBrush brush(CreateSolidBrush(is_grey ? grey : white));
    const Selected selected(dc, brush.get()), pen(dc, GetStockObject(BLACK_PEN));
    RoundRect(dc, 0, 0, label.right, label.bottom, corner, corner);
}

static RECT shown_box(const View& view, double x, double y, double width, double height)  // label units
{
    const double zoom = view.zoom;
    return geo_orient_rect(view,
                           {rounded(x / zoom), rounded(y / zoom), cut((x + width) / zoom), cut((y + height) / zoom)});
}

static void draw_border(HDC dc, bool is_round, const RECT& box)
{
    if (is_round)
        Ellipse(dc, box.left, box.top, box.right, box.bottom);
    else
        Rectangle(dc, box.left, box.top, box.right, box.bottom);
}

// Over all that the label shows below its elements: outside the area in force nothing can be done.
static void draw_work_area(HDC dc, const Scene& scene)
{
    const auto area = scene.document.work_area();
    if (!area)
        return;
    const View& view = scene.view;
    const bool is_round = view.is_round() && area->extra == 2;  // the label itself; others are rectangles on any label
    const RECT label = whole_label(view), box = shown_box(view, area->x, area->y, area->width, area->height);
    const UniqueRegion outside(CreateRectRgnIndirect(&label));
    const UniqueRegion inside(is_round ? CreateEllipticRgnIndirect(&box) : CreateRectRgnIndirect(&box));
    CombineRgn(outside.get(), outside.get(), inside.get(), RGN_DIFF);
    const UniqueBrush hatch(CreateHatchBrush(HS_BDIAGONAL, grey));
    SetBkMode(dc, TRANSPARENT);
    FillRgn(dc, outside.get(), hatch.get());
    const Selected brush(dc, GetStockObject(NULL_BRUSH)), pen(dc, GetStockObject(BLACK_PEN));
    draw_border(dc, is_round, box);
}

void draw_label_background(HDC dc, const Scene& scene)
{
    const LabelBackground& background = scene.document.background;
    if (scene.view.target != View::screen && !background.printed)
        return;
    const RECT label = whole_label(scene.view);
    const int angle = geo_add_orientation(scene.view, 0);
    if (background.kind == LabelBackground::colour)
        fill_area(dc, label, background.color);
    else if (background.kind == LabelBackground::picture)
        draw_picture(dc, background.bitmap, label,
                     {.angle = (angle + background.angle) % 360, .mirrored = background.mirrored});
    else if (background.kind == LabelBackground::gradient)
        color_paint_gradient_box(
            dc, label, Gradient{background.color, background.second_color, background.gradient_dir}.turned(angle));
}

static void draw_on_paper(HDC dc, const Scene& scene)
{
    const SavedDc saved(dc);
    clip_to_label(dc, scene);
    clip_to_outline(dc, scene);
    const RECT label = whole_label(scene.view);
    if (const COLORREF paper = fmt_product(scene.document.format.code).paper; paper != white)
        fill_area(dc, label, paper);
    draw_picture(dc, scene.document.work_area_picture.bitmap, label, {.angle = geo_add_orientation(scene.view, 0)});
    draw_guide_marks(dc, scene, true);
    draw_label_background(dc, scene);
    draw_work_area(dc, scene);
}

void draw_label_surface(HDC dc, const Scene& scene, bool filling_in)
{
    draw_paper(dc, scene, filling_in);
    draw_on_paper(dc, scene);
    if (const std::vector<POINT> outline = geo_get_die_cut_outline(scene); !outline.empty()) {
        const Selected pen(dc, GetStockObject(BLACK_PEN));
        Polyline(dc, outline.data(), static_cast<int>(outline.size()));
    }
}

static void draw_disc_rings(HDC dc, const Scene& scene)
{
    const SheetFormat& format = scene.document.format;
    const View& view = scene.view;
    const Rings rings = fmt_product(format.code).rings;
    const bool is_part = scene.document.current_part >= 0;
    const int inner = mm_to_px(format.inner_diameter / 2, view), hole = mm_to_px(16.3 / 2, view);
    const Selected brush(dc, GetStockObject(NULL_BRUSH)), pen(dc, GetStockObject(BLACK_PEN));
    const auto draw_ring = [&](int radius) {
        const RECT ring = geo_get_ring(view, radius);
        Ellipse(dc, ring.left, ring.top, ring.right, ring.bottom);
    };
    if (!is_part && rings != Rings::hole)
        draw_ring(inner);
    if (!format.is_own() && (is_part || (hole < inner && rings != Rings::edge)))
        draw_ring(hole);
}

static void draw_enlarged_border(HDC dc, const Scene& scene)
{
    const Document& document = scene.document;
    const SheetFormat& format = document.format;
    const View& view = scene.view;
    if (document.current_part >= 0 || (format.surface_margin_x == 0 && format.surface_margin_y == 0))
        return;  // else the label's own edge is seen, whichever work area is in use
    const UniquePen pen(CreatePen(PS_INSIDEFRAME, 1, magenta));
    const Selected selected(dc, pen.get()), brush(dc, GetStockObject(NULL_BRUSH));
    const double x = mm_to_units(format.surface_margin_x) / 2, y = mm_to_units(format.surface_margin_y) / 2;
    draw_border(dc, view.is_round(),
                shown_box(view, x, y, mm_to_units(view.label_width_mm), mm_to_units(view.label_height_mm)));
}

void draw_label_rings(HDC dc, const Scene& scene)
{
    const View& view = scene.view;
    if (view.shape_code == shape_ring)
        draw_disc_rings(dc, scene);
    if (view.shape_code == shape_round_in_square || view.shape_code == shape_rounded_card) {
        const UniqueBrush brush(CreateSolidBrush(grey));
        const Selected selected(dc, brush.get()), pen(dc, GetStockObject(BLACK_PEN));
        const RECT hole = geo_get_ring(view, mm_to_px(scene.document.format.inner_diameter / 2, view));
        Ellipse(dc, hole.left, hole.top, hole.right, hole.bottom);
    }
    draw_enlarged_border(dc, scene);
}
