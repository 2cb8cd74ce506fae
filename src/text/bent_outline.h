#pragma once
#include <span>
#include <vector>

#include "doc/element_record.h"

// The geometry of texts that are bent between two curves.

struct CurvePoint {
    double x, y;
    bool operator==(const CurvePoint&) const = default;
};

// The room between two curves, which have as many points: each letter stands between the same parts of both. The text's
// width is shared out along the upper one, or level where no letter may be squeezed by a steep part of it.
class TextBand {
public:
    enum Share { along_curve, along_width };
    TextBand(std::span<const LabelPoint> upper, std::span<const LabelPoint> lower, Share share);
    CurvePoint at(double along, double down) const;  // parts of the text's width and height; beyond the ends: the end
    double length() const { return ways_.back(); }

private:
    std::vector<LabelPoint> upper_, lower_;
    std::vector<double> ways_;  // covered up to each point
};

// A curve below another one, at right angles to it: letters between them are as high and as wide as elsewhere where it
// is steep. Small jerks of the hand do not count.
std::vector<LabelPoint> text_curve_below(std::span<const LabelPoint> curve, int distance);
