#include "barcode/bar_symbol.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

#include "kits/imaging/dib_conversion.h"
#include "support/gdi.h"
#include "text/text_metrics.h"

BarSpan bc_span_of_bars(const BarSymbol& symbol)
{
    if (symbol.bars.empty())
        return {0, symbol.width};
    const auto end = [](const BarSymbol::Bar& bar) { return bar.x + bar.width; };
    return {std::ranges::min(symbol.bars, {}, &BarSymbol::Bar::x).x, end(std::ranges::max(symbol.bars, {}, end))};
}

namespace {
// From modules of the symbol to pixels of the box: mirrored, turned, then stretched.
class Placement {
public:
    Placement(const BarSymbol& symbol, const RECT& box, int angle, bool mirrored)
        : quarter_turns_((angle / 90 % 4 + 4) % 4), mirrored_(mirrored), width_(symbol.width), box_(box)
    {
        const bool lying = quarter_turns_ % 2 == 0;
        along_px_ = lying ? width_of(box) : height_of(box);
        across_px_ = lying ? height_of(box) : width_of(box);
        along_scale_ = along_px_ / symbol.width;
        across_scale_ = across_px_ / symbol.height;
        if (symbol.rings.empty())
            use_whole_pixels();
    }

    struct Point {
        double x, y;
    };
    Point at(double x, double y) const
    {
        double along = margin_px_ + (mirrored_ ? width_ - x : x) * along_scale_;
        double across = y * across_scale_;
        if (quarter_turns_ == 1 || quarter_turns_ == 2)
            along = along_px_ - along;
        if (quarter_turns_ >= 2)
            across = across_px_ - across;
        return quarter_turns_ % 2 == 0 ? Point{box_.left + along, box_.top + across}
                                       : Point{box_.left + across, box_.top + along};
    }
    POINT pixel(double x, double y) const
    {
        const Point point = at(x, y);
        return {static_cast<LONG>(std::lround(point.x)), static_cast<LONG>(std::lround(point.y))};
    }

private:
    // Scanners measure bars against each other: better a slightly narrower symbol than bars that differ by a pixel.
    void use_whole_pixels()
    {
        const double whole = std::floor(along_scale_ + 1e-6);
        if (whole < 0.9 * along_scale_)
            return;
        along_scale_ = whole;
        margin_px_ = std::floor((along_px_ - width_ * whole) / 2);
    }

    int quarter_turns_;
    bool mirrored_;
    double width_;
    RECT box_;
    double along_px_, across_px_;  // of the box, in the symbol's own directions
    double along_scale_, across_scale_, margin_px_ = 0;
};
}  // namespace

static RECT place_of(const BarSymbol::Bar& bar, const Placement& placement)
{
    return box_between(placement.pixel(bar.x, bar.y), placement.pixel(bar.x + bar.width, bar.y + bar.height));
}

RECT bc_place_in_symbol(const BarSymbol& symbol, const BarSymbol::Bar& part, const RECT& box, int angle, bool mirrored)
{
    return place_of(part, Placement(symbol, box, angle, mirrored));
}

static void draw_bar(HDC dc, const BarSymbol::Bar& bar, const Placement& placement)
{
    RECT area = place_of(bar, placement);
    area.right = std::max(area.right, area.left + 1);
    area.bottom = std::max(area.bottom, area.top + 1);
    FillRect(dc, &area, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
}

static void draw_ring(HDC dc, const BarSymbol::Ring& ring, const Placement& placement)
{
    std::vector<POINT> outline;
    auto add_point = [&](double radius, int degrees) {
        const double angle = degrees * std::numbers::pi / 180;
        outline.push_back(
            placement.pixel(ring.centre_x + radius * std::cos(angle), ring.centre_y - radius * std::sin(angle)));
    };
    for (int degrees = 0; degrees <= ring.sweep; ++degrees)
        add_point(ring.inner_radius + ring.width, ring.start_angle + degrees);
    for (int degrees = ring.sweep; degrees >= 0; --degrees)
        add_point(ring.inner_radius, ring.start_angle + degrees);
    Polygon(dc, outline.data(), static_cast<int>(outline.size()));
}

static void draw_text(HDC dc, const BarSymbol::Text& text, const Placement& placement)
{
    // The font is made in fine steps of a module, and the device context turns, mirrors and stretches it.
    constexpr int steps = 16;
    constexpr double ascent = 0.905;  // of Arial, in its character height
    const Placement::Point origin = placement.at(0, 0), right = placement.at(1, 0), below = placement.at(0, 1);
    const XFORM to_pixels = {static_cast<float>((right.x - origin.x) / steps),
                             static_cast<float>((right.y - origin.y) / steps),
                             static_cast<float>((below.x - origin.x) / steps),
                             static_cast<float>((below.y - origin.y) / steps),
                             static_cast<float>(origin.x),
                             static_cast<float>(origin.y)};
    const SavedDc saved(dc);
    SetGraphicsMode(dc, GM_ADVANCED);
    ModifyWorldTransform(dc, &to_pixels, MWT_LEFTMULTIPLY);
    LOGFONTA look = {};
    look.lfHeight = static_cast<int>(-text.height * steps);
    look.lfWeight = FW_NORMAL;
    look.lfOutPrecision = OUT_TT_PRECIS;
    look.lfQuality = PROOF_QUALITY;
    look.lfPitchAndFamily = VARIABLE_PITCH | FF_SWISS;
    lstrcpyA(look.lfFaceName, "Arial");
    const UniqueFont font(CreateFontIndirectA(&look));
    const Selected selected(dc, font.get());
    std::vector<INT> advances;  // the same at every size: devices round their own
    for (const char character : text.characters)
        advances.push_back(text_font_metrics(look).width(character));
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, 0);
    SetTextAlign(dc, TA_LEFT | TA_BASELINE);
    const int width = std::accumulate(advances.begin(), advances.end(), 0);
    ExtTextOutA(dc, static_cast<int>(text.x * steps) - (text.is_centred ? width / 2 : 0),
                static_cast<int>((text.y + ascent * text.height) * steps), 0, nullptr, text.characters.data(),
                static_cast<UINT>(text.characters.size()), advances.data());
}

void bc_draw_symbol(HDC dc, const BarSymbol& symbol, const RECT& box, int angle, bool mirrored)
{
    if (symbol.width <= 0 || symbol.height <= 0 || IsRectEmpty(&box))
        return;
    const Placement placement(symbol, box, angle, mirrored);
    const Selected no_pen(dc, GetStockObject(NULL_PEN));
    const Selected black(dc, GetStockObject(BLACK_BRUSH));
    for (const BarSymbol::Bar& bar : symbol.bars)
        draw_bar(dc, bar, placement);
    for (const BarSymbol::Ring& ring : symbol.rings)
        draw_ring(dc, ring, placement);
    for (const BarSymbol::Text& text : symbol.texts)
        draw_text(dc, text, placement);
}

Dib bc_symbol_to_dib(const BarSymbol& symbol, int module_px)
{
    const RECT area = {0, 0, static_cast<LONG>(std::ceil(symbol.width * module_px)),
                       static_cast<LONG>(std::ceil(symbol.height * module_px))};
    const UniqueBitmap bitmap(CreateBitmap(area.right, area.bottom, 1, 1, nullptr));
    if (!bitmap)
        return {};
    {
        const MemoryDc memory(nullptr, bitmap.get());
        PatBlt(memory, 0, 0, area.right, area.bottom, WHITENESS);
        bc_draw_symbol(memory, symbol, area);
    }
    return dib_from_bitmap(bitmap.get());
}
