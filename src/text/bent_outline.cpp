#include "text/bent_outline.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "support/measure.h"

// Steps of a line on a screen: each is one pixel along its longer side.
static double steps(const LabelPoint& from, const LabelPoint& to, TextBand::Share share)
{
    const double right = std::abs(static_cast<double>(to.x) - from.x);
    return share == TextBand::along_width ? right : std::max(right, std::abs(static_cast<double>(to.y) - from.y));
}

TextBand::TextBand(std::span<const LabelPoint> upper, std::span<const LabelPoint> lower, Share share)
    : upper_(upper.begin(), upper.end()), lower_(lower.begin(), lower.end()), ways_(upper.size())
{
    for (size_t i = 1; i < upper_.size(); ++i)
        ways_[i] = ways_[i - 1] + steps(upper_[i - 1], upper_[i], share);
}

static CurvePoint between(CurvePoint from, CurvePoint to, double part)
{
    return {from.x * (1 - part) + to.x * part, from.y * (1 - part) + to.y * part};
}

static CurvePoint exact(const LabelPoint& point) { return {double(point.x), double(point.y)}; }

CurvePoint TextBand::at(double along, double down) const
{
    const double covered = std::clamp(along, 0.0, 1.0) * ways_.back();
    const size_t next = std::ranges::lower_bound(ways_, covered) - ways_.begin();
    if (next == 0)
        return between(exact(upper_[0]), exact(lower_[0]), down);
    const double part = (covered - ways_[next - 1]) / (ways_[next] - ways_[next - 1]);
    return between(between(exact(upper_[next - 1]), exact(upper_[next]), part),
                   between(exact(lower_[next - 1]), exact(lower_[next]), part), down);
}

std::vector<LabelPoint> text_curve_below(std::span<const LabelPoint> curve, int distance)
{
    const TextBand line(curve, curve, TextBand::along_curve);
    const double length = std::max(line.length(), 1.0), reach = distance / length;
    std::vector<LabelPoint> below;
    double way = 0;
    for (size_t i = 0; i < curve.size(); ++i) {
        way += i == 0 ? 0 : steps(curve[i - 1], curve[i], TextBand::along_curve) / length;
        const CurvePoint before = line.at(way - reach, 0), after = line.at(way + reach, 0);
        const double right = after.x - before.x, down = after.y - before.y, way_there = std::hypot(right, down);
        const CurvePoint normal = way_there > 0 ? CurvePoint{-down / way_there, right / way_there} : CurvePoint{0, 1};
        below.push_back({curve[i].x + nearest(normal.x * distance), curve[i].y + nearest(normal.y * distance)});
    }
    return below;
}
