#include "render/label_surface.h"

#include <algorithm>
#include <string_view>
#include <vector>

#include "geometry/orientation.h"
#include "kits/imaging/dib_drawing.h"
#include "overlays/guide_marks.h"
#include "picture/gradient.h"
#include "render/clip.h"
#include "support/gdi.h"
#include "support/measure.h"

constexpr COLORREF white = RGB(255, 255, 255), grey = RGB(192, 192, 192), magenta = RGB(255, 0, 255);

struct Point {
    double x, y;
};
// Die-cut labels, millimetres. Formats whose code begins with "S" are stars, those with "P" arrows.
constexpr Point star[] = {
    {0, 34},  {10, 30},  {1.5, 25},  {12, 24},  {5, 16},  {15, 18}, {10, 9},  {20, 14}, {18, 3},  {26, 11},   {27, 0.5},
    {32, 10}, {37, 0.5}, {39, 11},   {46, 3.5}, {45, 14}, {54, 9},  {50, 18}, {60, 16}, {53, 24}, {63, 25},   {54, 30},
    {64, 35}, {54, 37},  {63, 43.5}, {52, 43},  {57, 52}, {47, 48}, {50, 58}, {41, 52}, {42, 62}, {35.5, 54}, {32, 64},
    {29, 54}, {23, 63},  {23.5, 52}, {15, 58},  {18, 48}, {8, 52},  {13, 43}, {3, 44},  {11, 37}, {0, 34}};
constexpr Point arrow[] = {{0, 8}, {66.5, 8}, {66.5, 0}, {91, 21}, {66.5, 42}, {66.5, 34}, {0, 34}, {0, 8}};

struct PaperColor {
    std::string_view code;
    COLORREF color;
};
constexpr PaperColor paper_colors[] = {{"Q3", RGB(255, 255, 0)},      {"QA", RGB(255, 255, 0)},
                                       {"Q4", RGB(0x74, 0xC7, 0x68)}, {"Q9", RGB(0x74, 0xC7, 0x68)},
                                       {"Q7", RGB(255, 0, 0)},        {"Q8", RGB(0x80, 0xFF, 0xFF)}};

COLORREF paper_color(const FormatCode& code)
{
    const auto paper = std::ranges::find(paper_colors, code, &PaperColor::code);
    return paper == std::end(paper_colors) ? white : paper->color;
}

static int mm_to_px(double mm, const View& view) { return rounded(mm_to_units(mm) / view.zoom); }

static RECT whole_label(const View& view) { return {0, 0, view.shown_width_px(), view.shown_height_px()}; }

static RECT box_round(POINT centre, int radius)
{
    return {centre.x - radius, centre.y - radius, centre.x + radius, centre.y + radius};
}

static POINT middle(const View& view) { return {view.shown_width_px() / 2, view.shown_height_px() / 2}; }

// ...of the label when it is no rectangle, else none
static UniqueRegion label_shape(const Scene& scene)
{
    const View& view = scene.view;
    const FormatCode& code = scene.document.format.code;
    const RECT label = whole_label(view);
    if (view.is_round())
        return UniqueRegion(CreateEllipticRgn(0, 0, label.right, label.bottom));
    if (code == "#f" || code == "#T")
        return nullptr;
    if (view.shape_code == shape_round_in_square) {
        const RECT circle = box_round(middle(view), std::max(label.right, label.bottom) / 2);
        return UniqueRegion(CreateEllipticRgn(circle.left, circle.top, circle.right + 1, circle.bottom + 1));
    }
    if (view.shape_code == shape_rounded_card) {
        const int corner = rounded(111 / view.zoom);
        return UniqueRegion(CreateRoundRectRgn(0, 0, label.right + 1, label.bottom + 1, corner, corner));
    }
    return nullptr;
}

void clip_to_label(HDC dc, const Scene& scene)
{
    const RECT label = whole_label(scene.view);
    IntersectClipRect(dc, label.left, label.top, label.right, label.bottom);
    if (UniqueRegion shape = label_shape(scene))
        clip_to_region(dc, std::move(shape));
}

// The outline of a label that is cut as a star or an arrow
static std::vector<POINT> die_cut_outline(const Scene& scene)
{
    const char first = scene.document.format.code.empty() ? 0 : scene.document.format.code[0];
    const std::span<const Point> shape = first == 'S'   ? std::span<const Point>(star)
                                         : first == 'P' ? std::span<const Point>(arrow)
                                                        : std::span<const Point>();
    std::vector<POINT> points;
    for (const Point& point : shape)
        points.push_back(geo_orient_point(scene.view, {mm_to_px(point.x, scene.view), mm_to_px(point.y, scene.view)}));
    return points;
}

constexpr double corner_mm = 5.9;  // width of the ellipse that rounds it

static bool has_round_corners(const SheetFormat& format) { return format.corner_style == 4; }

static UniqueRegion region_within(const std::vector<POINT>& outline)
{
    return UniqueRegion(CreatePolygonRgn(outline.data(), static_cast<int>(outline.size()), WINDING));
}

// Colours and pictures leave the outline of these labels visible on the work area.
static void clip_to_outline(HDC dc, const Scene& scene)
{
    const RECT label = whole_label(scene.view);
    const std::vector<POINT> outline = die_cut_outline(scene);
    if (!outline.empty()) {
        clip_to_region(dc, region_within(outline));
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
    const std::vector<POINT> outline = die_cut_outline(scene);
    if (const UniqueRegion shape = outline.empty() ? label_shape(scene) : region_within(outline)) {
        const UniqueBrush brush(CreateSolidBrush(color));
        fill_area(dc, label, grey);
        FillRgn(dc, shape.get(), brush.get());
        return;
    }
    const bool is_grey = filling_in || format.code == "m1" || format.code == "m2";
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

static void draw_border(HDC dc, const View& view, const RECT& box)
{
    if (view.is_round())
        Ellipse(dc, box.left, box.top, box.right, box.bottom);
    else
        Rectangle(dc, box.left, box.top, box.right, box.bottom);
}

static void draw_work_area(HDC dc, const Scene& scene)
{
    const WorkArea& area = scene.document.work_area();
    if (!area.defined)
        return;
    const RECT label = whole_label(scene.view);
    const UniqueBrush hatch(CreateHatchBrush(HS_BDIAGONAL, grey));
    FillRect(dc, &label, hatch.get());
    const UniqueBrush paper(CreateSolidBrush(paper_color(scene.document.format.code)));
    const Selected brush(dc, paper.get()), pen(dc, GetStockObject(BLACK_PEN));
    draw_border(dc, scene.view, shown_box(scene.view, area.x, area.y, area.width, area.height));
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
        draw_picture(dc, background.bitmap, label, {.angle = angle});
    else if (background.kind == LabelBackground::gradient)
        color_paint_gradient_box(dc, label,
                                 Gradient{background.color, background.color2, background.gradient_dir}.turned(angle));
}

static void draw_on_paper(HDC dc, const Scene& scene)
{
    const SavedDc saved(dc);
    clip_to_label(dc, scene);
    clip_to_outline(dc, scene);
    const RECT label = whole_label(scene.view);
    if (const COLORREF paper = paper_color(scene.document.format.code); paper != white)
        fill_area(dc, label, paper);
    draw_picture(dc, scene.document.work_area_picture.bitmap, label, {.angle = geo_add_orientation(scene.view, 0)});
    draw_work_area(dc, scene);
    draw_guide_marks(dc, scene, true);
    draw_label_background(dc, scene);
}

void draw_label_surface(HDC dc, const Scene& scene, bool filling_in)
{
    draw_paper(dc, scene, filling_in);
    draw_on_paper(dc, scene);
    if (const std::vector<POINT> outline = die_cut_outline(scene); !outline.empty()) {
        const Selected pen(dc, GetStockObject(BLACK_PEN));
        Polyline(dc, outline.data(), static_cast<int>(outline.size()));
    }
}

static void draw_disc_rings(HDC dc, const Scene& scene)
{
    const SheetFormat& format = scene.document.format;
    const FormatCode& code = format.code;
    const View& view = scene.view;
    const bool is_part = scene.document.current_part >= 0;
    const int inner = mm_to_px(format.inner_diameter / 2, view), hole = mm_to_px(16.3 / 2, view);
    const Selected brush(dc, GetStockObject(NULL_BRUSH)), pen(dc, GetStockObject(BLACK_PEN));
    const auto draw_ring = [&](int radius) {
        const RECT ring = box_round(middle(view), radius);
        Ellipse(dc, ring.left, ring.top, ring.right, ring.bottom);
    };
    if (!is_part && code != "ND" && code != "NE" && code != "N@" && code != "NF")
        draw_ring(inner);
    if (!format.is_own() && (is_part || (hole < inner && code != "N?")))
        draw_ring(hole);
}

static void draw_enlarged_border(HDC dc, const Scene& scene)
{
    const Document& document = scene.document;
    const SheetFormat& format = document.format;
    const View& view = scene.view;
    if (document.work_area_count == 0 || document.work_area().extra != 2 ||
        (format.surface_margin_x == 0 && format.surface_margin_y == 0))
        return;
    const UniquePen pen(CreatePen(PS_INSIDEFRAME, 1, magenta));
    const Selected selected(dc, pen.get()), brush(dc, GetStockObject(NULL_BRUSH));
    const double x = mm_to_units(format.surface_margin_x) / 2, y = mm_to_units(format.surface_margin_y) / 2;
    draw_border(dc, view, shown_box(view, x, y, mm_to_units(view.label_width_mm), mm_to_units(view.label_height_mm)));
}

void draw_label_rings(HDC dc, const Scene& scene)
{
    const View& view = scene.view;
    if (view.shape_code == shape_ring)
        draw_disc_rings(dc, scene);
    if (view.shape_code == shape_round_in_square || view.shape_code == shape_rounded_card) {
        const UniqueBrush brush(CreateSolidBrush(grey));
        const Selected selected(dc, brush.get()), pen(dc, GetStockObject(BLACK_PEN));
        const RECT hole = box_round(middle(view), mm_to_px(scene.document.format.inner_diameter / 2, view));
        Ellipse(dc, hole.left, hole.top, hole.right, hole.bottom);
    }
    draw_enlarged_border(dc, scene);
}
