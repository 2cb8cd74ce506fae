#include "render/sheet_picture.h"

#include <algorithm>

#include "formats/format_lookup.h"
#include "formats/product.h"
#include "geometry/orientation.h"
#include "overlays/cut_marks.h"
#include "overlays/guide_marks.h"
#include "overlays/register_division.h"
#include "render/label_surface.h"
#include "support/gdi.h"
#include "support/measure.h"

static constexpr COLORREF blue = RGB(0, 0, 255), white = RGB(255, 255, 255);
static constexpr int rounded_corners = 4;

void draw_sheet_paper(HDC dc, const SheetFormat& format, const SheetView& view)
{
    const UniqueBrush brush(CreateSolidBrush(fmt_product(format.code).paper));
    const Selected with_brush(dc, brush.get()), with_pen(dc, GetStockObject(BLACK_PEN));
    const RECT paper = view.place(format, 0, 0, format.sheet_width, format.sheet_height);
    Rectangle(dc, paper.left, paper.top, paper.right, paper.bottom);
    if (format.paper_code != continuous_paper)
        return;

    constexpr double first_mm = 5, distance_mm = 12.7, size_mm = 4;  // the holes that feed continuous paper
    const Selected black(dc, GetStockObject(BLACK_BRUSH));
    for (double top = first_mm; top + size_mm < format.sheet_height; top += distance_mm)
        for (const double left : {first_mm, format.sheet_width - first_mm - size_mm}) {
            const RECT hole = view.place(format, left, top, size_mm, size_mm);
            Ellipse(dc, hole.left, hole.top, std::max(hole.right, hole.left + 2), std::max(hole.bottom, hole.top + 2));
        }
}

static void draw_shape(HDC dc, const RECT& box, int shape_code, int corner_px)
{
    if (is_round_shape(shape_code))
        Ellipse(dc, box.left, box.top, box.right, box.bottom);
    else
        RoundRect(dc, box.left, box.top, box.right, box.bottom, corner_px, corner_px);
}

void draw_label_outline(HDC dc, const SheetFormat& format, const SheetView& view, int label)
{
    const int corner_px = format.corner_style == rounded_corners ? std::max(cut(11 * view.px_per_mm), 2) : 0;
    const RECT box = ovl_get_label_rect(view, format, label);
    draw_shape(dc, box, format.shape_code, corner_px);
    const int hole_px = cut(format.inner_diameter * view.px_per_mm);
    if (format.shape_code != shape_ring || hole_px < 2)
        return;
    const Selected hollow(dc, GetStockObject(NULL_BRUSH));
    const int x = (box.left + box.right - hole_px) / 2, y = (box.top + box.bottom - hole_px) / 2;
    Ellipse(dc, x, y, x + hole_px, y + hole_px);
}

void draw_part_outline(HDC dc, const SheetFormat& format, const SheetView& view, int part)
{
    draw_shape(dc, ovl_get_part_rect(view, format, part), fmt_product(format.code).parts[part].shape_code, 0);
}

using DrawOutline = void (*)(HDC, const SheetFormat&, const SheetView&, int position);

static void draw_marked(HDC dc, const SheetFormat& format, const SheetView& view, int position, DrawOutline draw,
                        COLORREF paper, LabelMark mark)
{
    const UniqueBrush brush(CreateSolidBrush(mark == LabelMark::chosen   ? chosen_label_color
                                             : mark == LabelMark::filled ? filled_label_color
                                                                         : paper));
    const Selected with_brush(dc, brush.get()), with_pen(dc, GetStockObject(BLACK_PEN));
    draw(dc, format, view, position);
}

static LabelMark mark_of(const std::vector<LabelMark>& marks, int position)
{
    return position < static_cast<int>(marks.size()) ? marks[position] : LabelMark::none;
}

static void draw_labels_and_parts(HDC dc, const SheetFormat& format, const SheetView& view, const SheetPicture& picture)
{
    const COLORREF paper = fmt_product(format.code).paper;
    for (int label = 0; label < format.label_count(); ++label)
        draw_marked(dc, format, view, label, draw_label_outline, paper, mark_of(picture.labels, label));
    const int parts = static_cast<int>(fmt_product(format.code).parts.size());
    for (int part = 0; part < parts; ++part)
        draw_marked(dc, format, view, part, draw_part_outline, white, mark_of(picture.parts, part));
}

// Products that are told by what lies on their labels
static void draw_product_marks(HDC dc, const SheetFormat& format, const SheetView& view)
{
    const RECT label = ovl_get_label_rect(view, format, 0);
    if (view.orientation != 0 || width_of(label) < 1)
        return;
    if (fmt_product(format.code).in_lists == InLists::with_marks)
        return draw_guide_marks_preview(dc, format, label);
    if (!ovl_has_register_layout(format.code))
        return;
    Document document;
    document.format = format;
    View shown;
    shown.zoom = mm_to_units(format.label_width) / width_of(label);
    geo_apply_label_size(document, shown);
    const SavedDc saved(dc);
    OffsetViewportOrgEx(dc, label.left, label.top, nullptr);
    ovl_draw_register_division(dc, {document, shown});
}

// What lies beyond the printer's reach
static void draw_printer_margins(HDC dc, const SheetFormat& format, const SheetView& view, PrinterMargins mm)
{
    const double width = format.sheet_width, height = format.sheet_height;
    fill_area(dc, view.place(format, 0, 0, width, mm.y), blue);
    fill_area(dc, view.place(format, 0, height - mm.y, width, mm.y), blue);
    fill_area(dc, view.place(format, 0, 0, mm.x, height), blue);
    fill_area(dc, view.place(format, width - mm.x, 0, mm.x, height), blue);
}

void ovl_draw_format_preview(HDC dc, const SheetFormat& format, const SheetView& view, const SheetPicture& picture)
{
    draw_sheet_paper(dc, format, view);
    draw_labels_and_parts(dc, format, view, picture);
    draw_product_marks(dc, format, view);
    if (picture.margins.x > 0 || picture.margins.y > 0)
        draw_printer_margins(dc, format, view, picture.margins);
    if (picture.cut_marks && view.orientation == 0)
        draw_cut_marks(dc, format, view);
}

void ovl_draw_preview_frame(HDC dc, const RECT& area, const SheetFormat& format, bool turned, SheetPlacement placement)
{
    fill_area(dc, area, RGB(192, 192, 192));
    SIZE paper = {static_cast<int>(format.sheet_width), static_cast<int>(format.sheet_height)};
    if (turned)
        std::swap(paper.cx, paper.cy);
    const double scale = std::min({1.0, width_of(area) / std::max(1.0, static_cast<double>(paper.cx)),
                                   height_of(area) / std::max(1.0, static_cast<double>(paper.cy))});
    const int width = cut(paper.cx * scale), height = cut(paper.cy * scale), spare = width_of(area) - width;
    const int left = area.left + (placement == SheetPlacement::left      ? 0
                                  : placement == SheetPlacement::centred ? spare / 2
                                                                         : spare);
    Rectangle(dc, left, area.top, left + width, area.top + height);

    const UniquePen pen(CreatePen(PS_INSIDEFRAME, 1, blue));
    const Selected selected(dc, pen.get());
    constexpr int stamp_px = 14, from_edge_px = 4;  // at the top right, as one reads the envelope
    const int stamp_right = left + width - from_edge_px;
    const int stamp_top = area.top + (turned ? height - from_edge_px - stamp_px : from_edge_px);
    Rectangle(dc, stamp_right - stamp_px, stamp_top, stamp_right, stamp_top + stamp_px);
    const POINT tip = {left + 20, area.top + 20};
    const POINT arrow[] = {{tip.x, tip.y + 40}, tip, {tip.x - 10, tip.y + 10}, tip, {tip.x + 10, tip.y + 10}};
    Polyline(dc, arrow, static_cast<int>(std::size(arrow)));
}
