#include "text/text_shape.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "picture/gradient.h"
#include "support/gdi.h"
#include "support/line_width.h"
#include "support/measure.h"
#include "text/bent_outline.h"
#include "text/letters.h"
#include "text/shape_presets.h"
#include "text/text_metrics.h"

struct StraightText {
    LetterOutlines outlines;
    SIZE extent = {};
};

static StraightText straight_text(const ElementRecord& element)
{
    constexpr int letter_height_px = 288;  // large enough that curves keep their form
    const WindowDc screen(nullptr);
    const UniqueDc dc(CreateCompatibleDC(screen));
    const LOGFONTA look = text_element_font(element, -letter_height_px);
    const UniqueFont font(CreateFontIndirectA(&look));
    const Selected selected(dc.get(), font.get());

    SetBkMode(dc.get(), TRANSPARENT);
    BeginPath(dc.get());
    text_write_letters(dc.get(), element, {0, 0}, 0, element.text);
    EndPath(dc.get());
    StraightText text = {text_take_outlines(dc.get())};
    GetTextExtentPoint32A(dc.get(), element.text.c_str(), static_cast<int>(element.text.size()), &text.extent);
    for (const POINT& point : text.outlines.points) {
        text.extent.cx = std::max(text.extent.cx, point.x);
        text.extent.cy = std::max(text.extent.cy, point.y);
    }
    return text;
}

// From the element's own units to its place on the device, turned counter-clockwise within the box round it
class ShapePlace {
public:
    ShapePlace(const ElementRecord& element, const RECT& box, int angle)
        : width_(element.box_width),
          height_(element.box_height),
          cosine_(std::cos(angle * std::numbers::pi / 180)),
          sine_(std::sin(angle * std::numbers::pi / 180)),
          scale_x_(width_of(box) / (width_ * std::abs(cosine_) + height_ * std::abs(sine_))),
          scale_y_(height_of(box) / (width_ * std::abs(sine_) + height_ * std::abs(cosine_))),
          middle_x_((box.left + box.right) / 2.0),
          middle_y_((box.top + box.bottom) / 2.0),
          is_mirrored_(element.has_style(style_mirrored))
    {
    }
    POINT operator()(CurvePoint point) const
    {
        const double x = (is_mirrored_ ? width_ - point.x : point.x) - width_ / 2, y = point.y - height_ / 2;
        return {nearest(middle_x_ + (x * cosine_ + y * sine_) * scale_x_),
                nearest(middle_y_ + (y * cosine_ - x * sine_) * scale_y_)};
    }

private:
    double width_, height_;  // of the element, label units
    double cosine_, sine_, scale_x_, scale_y_, middle_x_, middle_y_;
    bool is_mirrored_;
};

static void fill_path(HDC dc, const ElementRecord& element, const RECT& box, int angle)
{
    if (element.has_style(style_outline)) {
        StrokePath(dc);
    } else if (element.has_style(style_gradient)) {
        const Gradient gradient = {element.color, element.gradient_color, element.gradient_dir};
        const int nearest_quarter = (angle + 45) / 90 % 4 * 90;
        SelectClipPath(dc, RGN_AND);
        color_paint_gradient_box(dc, box, gradient.turned(nearest_quarter));
    } else {
        FillPath(dc);
    }
}

void text_draw_text_shape(HDC dc, const View& view, const ElementRecord& element, const RECT& box, int angle)
{
    const size_t count =
        element.points && element.points2 ? std::min(element.points->size(), element.points2->size()) : 0;
    if (count < 2 || element.text.empty() || element.box_width < 1 || element.box_height < 1)
        return;
    auto [outlines, extent] = straight_text(element);
    if (outlines.points.empty() || extent.cx < 1 || extent.cy < 1)
        return;

    const TextBand band(std::span(*element.points).first(count), std::span(*element.points2).first(count),
                        text_has_shape_preset(element) ? TextBand::along_width : TextBand::along_curve);
    const ShapePlace place(element, box, angle);
    for (POINT& point : outlines.points)
        point = place(band.at(static_cast<double>(point.x) / extent.cx, static_cast<double>(point.y) / extent.cy));

    const UniquePen pen(CreatePen(PS_SOLID, line_width_px(thinnest_line, view.zoom), element.color));
    const UniqueBrush brush(CreateSolidBrush(element.color));
    const SavedDc saved(dc);
    if (!element.has_style(style_transparent))
        FillRect(dc, &box, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
    SelectObject(dc, pen.get());
    SelectObject(dc, brush.get());
    SetPolyFillMode(dc, WINDING);
    text_make_path(dc, outlines);
    fill_path(dc, element, box, (angle % 360 + 360) % 360);
}

// Steep letters stand beside their line. The box is turned by no or one quarter.
static void put_box_round(ElementRecord& shape, std::vector<LabelPoint>& upper, std::vector<LabelPoint>& lower)
{
    LabelPoint first = upper.front(), last = first;
    for (const std::vector<LabelPoint>* curve : {&upper, &lower})
        for (const LabelPoint& point : *curve) {
            first = {std::min(first.x, point.x), std::min(first.y, point.y)};
            last = {std::max(last.x, point.x), std::max(last.y, point.y)};
        }
    for (std::vector<LabelPoint>* curve : {&upper, &lower})
        for (LabelPoint& point : *curve)
            point = {point.x - first.x, point.y - first.y};
    const bool runs_up = shape.angle == 90;
    shape.left += runs_up ? first.y : first.x;
    shape.top += runs_up ? shape.box_width - last.x : first.y;
    shape.box_width = shape.orig_width = last.x - first.x;
    shape.box_height = shape.orig_height = last.y - first.y;
    shape.bottom = shape.top + shape.box_height;
}

ElementRecord text_make_shape_from_freehand_line(const ElementRecord& text, const ElementRecord& line, int text_height)
{
    ElementRecord shape = line;
    shape.kind = ElementKind::text_shape;
    shape.set_shape_preset(0);
    shape.size_kept = 1;
    shape.text = (" " + text.text + " ").substr(0, max_text_length);
    shape.set_font(text.font());
    shape.color = text.color, shape.set_ground_color(text.ground_color());
    shape.gradient_color = text.gradient_color, shape.gradient_dir = text.gradient_dir;
    shape.style_flags = text.style_flags | style_transparent;
    shape.arc_amount = 0;

    if (line.points) {
        std::vector<LabelPoint> upper = *line.points, lower = text_curve_below(upper, text_height);
        put_box_round(shape, upper, lower);
        shape.points.set(std::move(upper)), shape.points2.set(std::move(lower));
    }
    return shape;
}
