#pragma once
#include <span>
#include <vector>

#include "doc/element_record.h"

// The geometry of texts that are bent between two curves.

struct CurvePoint {
    double x, y;
    bool operator==(const CurvePoint&) const = default;
};

// A line through points that is asked by the way covered along it: 0 its first point, 1 its last.
class Curve {
public:
    explicit Curve(std::span<const LabelPoint> points);
    CurvePoint at(double way) const;  // beyond the ends: the end

private:
    std::vector<LabelPoint> points_;
    std::vector<double> ways_;  // covered up to each point
};

// Where a point of the straight text lies between the curves. `along` and `down` are parts of its width and height.
CurvePoint text_bend_point(const Curve& upper, const Curve& lower, double along, double down);
