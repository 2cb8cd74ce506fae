#include "text/bent_outline.h"

#include <algorithm>
#include <cstdlib>

// Steps of a line on a screen: each is one pixel along its longer side.
static double steps(const LabelPoint& from, const LabelPoint& to)
{
    return std::max(std::abs(static_cast<double>(to.x) - from.x), std::abs(static_cast<double>(to.y) - from.y));
}

Curve::Curve(std::span<const LabelPoint> points) : points_(points.begin(), points.end()), ways_(points.size())
{
    for (size_t i = 1; i < points_.size(); ++i)
        ways_[i] = ways_[i - 1] + steps(points_[i - 1], points_[i]);
}

CurvePoint Curve::at(double way) const
{
    const double covered = std::clamp(way, 0.0, 1.0) * ways_.back();
    const size_t next = std::ranges::lower_bound(ways_, covered) - ways_.begin();
    if (next == 0)
        return {static_cast<double>(points_[0].x), static_cast<double>(points_[0].y)};
    const LabelPoint &from = points_[next - 1], &to = points_[next];
    const double part = (covered - ways_[next - 1]) / (ways_[next] - ways_[next - 1]);
    return {from.x + (static_cast<double>(to.x) - from.x) * part, from.y + (static_cast<double>(to.y) - from.y) * part};
}

CurvePoint text_bend_point(const Curve& upper, const Curve& lower, double along, double down)
{
    const CurvePoint top = upper.at(along), bottom = lower.at(along);
    return {top.x * (1 - down) + bottom.x * down, top.y * (1 - down) + bottom.y * down};
}
