#include "text/text_shape.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "picture/gradient.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/bent_outline.h"
#include "text/text_metrics.h"

// The outline of the straight text, as Windows paths hold it
struct Outline {
    std::vector<POINT> points;
    std::vector<BYTE> types;
    SIZE extent = {};
};

static Outline straight_outline(const ElementRecord& element)
{
    constexpr int letter_height_px = 288;  // large enough that curves keep their form
    const WindowDc screen(nullptr);
    const UniqueDc dc(CreateCompatibleDC(screen));
    const LOGFONTA look = text_element_font(element, -letter_height_px);
    const UniqueFont font(CreateFontIndirectA(&look));
    const Selected selected(dc.get(), font.get());
    const int length = static_cast<int>(element.text.size());

    Outline outline;
    SetBkMode(dc.get(), TRANSPARENT);
    BeginPath(dc.get());
    TextOutA(dc.get(), 0, 0, element.text.c_str(), length);
    EndPath(dc.get());
    const int count = GetPath(dc.get(), nullptr, nullptr, 0);
    if (count <= 0)
        return outline;
    outline.points.resize(count);
    outline.types.resize(count);
    GetPath(dc.get(), outline.points.data(), outline.types.data(), count);
    GetTextExtentPoint32A(dc.get(), element.text.c_str(), length, &outline.extent);
    for (const POINT& point : outline.points) {
        outline.extent.cx = std::max(outline.extent.cx, point.x);
        outline.extent.cy = std::max(outline.extent.cy, point.y);
    }
    return outline;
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

static void replay(HDC dc, const std::vector<POINT>& points, const std::vector<BYTE>& types)
{
    for (size_t i = 0; i < points.size(); ++i) {
        const bool is_curve = (types[i] & ~PT_CLOSEFIGURE) == PT_BEZIERTO && i + 2 < points.size();
        if (types[i] == PT_MOVETO)
            MoveToEx(dc, points[i].x, points[i].y, nullptr);
        else if (is_curve)
            PolyBezierTo(dc, &points[i], 3), i += 2;
        else
            LineTo(dc, points[i].x, points[i].y);
        if (types[i] & PT_CLOSEFIGURE)
            CloseFigure(dc);
    }
}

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

void text_draw_text_shape(HDC dc, const ElementRecord& element, const RECT& box, int angle)
{
    const size_t count =
        element.points && element.points2 ? std::min(element.points->size(), element.points2->size()) : 0;
    if (count < 2 || element.text.empty() || element.box_width < 1 || element.box_height < 1)
        return;
    const Outline outline = straight_outline(element);
    if (outline.points.empty() || outline.extent.cx < 1 || outline.extent.cy < 1)
        return;

    const Curve upper(std::span(*element.points).first(count)), lower(std::span(*element.points2).first(count));
    const ShapePlace place(element, box, angle);
    std::vector<POINT> points;
    points.reserve(outline.points.size());
    for (const POINT& point : outline.points)
        points.push_back(place(text_bend_point(upper, lower, static_cast<double>(point.x) / outline.extent.cx,
                                               static_cast<double>(point.y) / outline.extent.cy)));

    const UniquePen pen(CreatePen(PS_SOLID, 0, element.color));
    const UniqueBrush brush(CreateSolidBrush(element.color));
    const SavedDc saved(dc);
    if (!element.has_style(style_transparent))
        FillRect(dc, &box, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
    SelectObject(dc, pen.get());
    SelectObject(dc, brush.get());
    SetPolyFillMode(dc, WINDING);
    BeginPath(dc);
    replay(dc, points, outline.types);
    EndPath(dc);
    fill_path(dc, element, box, (angle % 360 + 360) % 360);
}

ElementRecord text_make_shape_from_freehand_line(const ElementRecord& text, const ElementRecord& line, int text_height)
{
    ElementRecord shape = line;
    shape.kind = ElementKind::text_shape;
    shape.sub_kind = 0;
    shape.size_kept = 1;
    shape.text = (" " + text.text + " ").substr(0, max_text_length);
    shape.source = text.source;
    shape.face_name = text.face_name;
    shape.charset = text.charset;
    shape.font_height = text.font_height, shape.font_width = text.font_width;
    shape.weight = text.weight, shape.italic = text.italic;
    shape.underline = text.underline, shape.strike_out = text.strike_out;
    shape.color = text.color, shape.color2 = text.color2;
    shape.gradient_color = text.gradient_color, shape.gradient_dir = text.gradient_dir;
    shape.style_flags = text.style_flags | style_transparent;
    shape.arc_amount = 0;

    shape.points2 = line.points;
    if (shape.points2)
        for (LabelPoint& point : shape.points2.edit())
            point.y += text_height;
    shape.box_height = static_cast<int16_t>(shape.box_height + text_height);
    shape.orig_height = static_cast<int16_t>(shape.orig_height + text_height);
    shape.bottom = static_cast<int16_t>(shape.top + shape.box_height);
    return shape;
}
