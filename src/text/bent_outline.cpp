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

// At each point at right angles to the way from as far before it to as far behind it
static std::vector<LabelPoint> curve_below(std::span<const LabelPoint> curve, int distance, double looked_at)
{
    const TextBand line(curve, curve, TextBand::along_curve);
    const double length = std::max(line.length(), 1.0), reach = looked_at / length;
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

// Below a bend that is sharper than the letters are high, their feet would run back and meet those of others.
static bool runs_back(std::span<const LabelPoint> curve, std::span<const LabelPoint> below, int distance)
{
    const TextBand band(curve, below, TextBand::along_curve);
    const double letter = std::max(distance, 1) / 2.0 / std::max(band.length(), 1.0);
    for (double along = 0; along + letter <= 1; along += letter / 2) {
        const CurvePoint from = band.at(along, 0), to = band.at(along + letter, 0), foot_from = band.at(along, 1),
                         foot_to = band.at(along + letter, 1);
        const double right = to.x - from.x, down = to.y - from.y,
                     way = right * (foot_to.x - foot_from.x) + down * (foot_to.y - foot_from.y);
        if (way < 0.1 * (right * right + down * down))
            return true;
    }
    return false;
}

std::vector<LabelPoint> text_curve_below(std::span<const LabelPoint> curve, int distance)
{
    std::vector<LabelPoint> below;
    for (const double looked_at : {1.0, 1.5, 2.0, 2.5, 3.0}) {  // the farther, the more a steep part squeezes letters
        below = curve_below(curve, distance, looked_at * distance);
        if (!runs_back(curve, below, distance))
            break;
    }
    return below;
}
