#include "render/sheet_picture.h"

#include <algorithm>

#include "formats/format_lookup.h"
#include "formats/product.h"
#include "geometry/orientation.h"
#include "overlays/cut_marks.h"
#include "overlays/guide_marks.h"
#include "overlays/register_division.h"
#include "render/label_surface.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/text.h"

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
    if (picture.cut_marks)
        draw_cut_marks(dc, format, view);
}

// ---- The sheet's top edge

static void draw_top_word(HDC dc, int orientation, POINT edge)
{
    LOGFONTA shape = {};
    shape.lfHeight = 14;
    shape.lfEscapement = shape.lfOrientation = orientation == 90 ? 2700 : orientation == 270 ? 900 : 0;
    lstrcpyA(shape.lfFaceName, "Arial");
    const UniqueFont font(CreateFontIndirectA(&shape));
    const Selected selected(dc, font.get());
    SetBkMode(dc, TRANSPARENT);
    const std::string word = ui_string(txt::oben);
    SIZE size;
    GetTextExtentPoint32A(dc, word.c_str(), static_cast<int>(word.size()), &size);
    const POINT from_edge = orientation == 90    ? POINT{size.cy + 2, 0}
                            : orientation == 180 ? POINT{0, 2}
                            : orientation == 270 ? POINT{-size.cy, 0}
                                                 : POINT{0, -size.cy};
    TextOutA(dc, edge.x + from_edge.x, edge.y + from_edge.y, word.c_str(), static_cast<int>(word.size()));
}

POINT draw_top_edge(HDC dc, const RECT& area, int orientation, COLORREF color)
{
    POINT from = {area.left, area.top - 1}, to = {area.right, area.top - 1};
    if (orientation == 90)
        from = {area.right, area.top}, to = {area.right, area.bottom};
    else if (orientation == 180)
        from = {area.left, area.bottom}, to = {area.right, area.bottom};
    else if (orientation == 270)
        from = {area.left - 1, area.bottom}, to = {area.left - 1, area.top};
    const UniquePen pen(CreatePen(PS_SOLID, 1, color));
    const Selected selected(dc, pen.get());
    MoveToEx(dc, from.x, from.y, nullptr);
    LineTo(dc, to.x, to.y);
    return from;
}

void draw_top_of_sheet(HDC dc, const SheetFormat& format, const SheetView& view, COLORREF color, int beside_px)
{
    const RECT paper = view.place(format, 0, 0, format.sheet_width, format.sheet_height);
    POINT edge = draw_top_edge(dc, paper, view.orientation, color);
    if (view.orientation == 270)
        edge.x -= beside_px;
    draw_top_word(dc, view.orientation, edge);
}

// ---- Maps on which labels are marked

constexpr int square_px = 6, beside_px = square_px + 2;

SheetView ovl_fit_map(const Document& document, const RECT& area)
{
    constexpr int word_px = 17;
    RECT room = {area.left + beside_px, area.top + beside_px, area.right, area.bottom};
    if (document.orientation == 90)
        room.right -= word_px;
    else if (document.orientation == 180)
        room.bottom -= word_px;
    else if (document.orientation == 270)
        room.left += word_px;
    SheetView view = ovl_fit_sheet(document.format, room, document.orientation);
    view.origin = {room.left, room.top};
    return view;
}

static void for_each_line(const SheetFormat& format, const SheetView& view, auto act)
{
    const auto add = [&](bool is_row, const LabelLine& line) {
        const RECT label = ovl_get_label_rect(view, format, line.first);
        const bool is_beside = is_row == (view.orientation % 180 == 0);
        const LONG x = is_beside ? view.origin.x - beside_px : (label.left + label.right - square_px) / 2;
        const LONG y = is_beside ? (label.top + label.bottom - square_px) / 2 : view.origin.y - beside_px;
        act(line, RECT{x, y, x + square_px, y + square_px});
    };
    for (int row = 0; row < format.rows; ++row)
        add(true, {row * format.columns, 1, format.columns});
    for (int column = 0; column < format.columns; ++column)
        add(false, {column, format.columns, format.rows});
}

std::optional<LabelLine> ovl_line_at(const SheetFormat& format, const SheetView& view, POINT point)
{
    std::optional<LabelLine> found;
    for_each_line(format, view, [&](const LabelLine& line, const RECT& square) {
        if (PtInRect(&square, point))
            found = line;
    });
    return found;
}

void ovl_draw_map(HDC dc, const SheetFormat& format, const SheetView& view, const SheetPicture& picture)
{
    ovl_draw_format_preview(dc, format, view, picture);
    if (view.orientation != 0)
        draw_top_of_sheet(dc, format, view, chosen_label_color, beside_px);
    if (format.label_count() > 1)
        for_each_line(format, view,
                      [&](const LabelLine&, const RECT& square) { fill_area(dc, square, RGB(128, 128, 128)); });
}

// ---- The way a sheet lies in the printer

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
