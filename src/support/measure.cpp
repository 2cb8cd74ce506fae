#include "support/measure.h"

#include <algorithm>
#include <cmath>

int cut(double value)
{
    constexpr double most = 1e9;  // so that two of them can be added
    return std::isnan(value) ? 0 : static_cast<int>(std::clamp(value, -most, most));
}

int rounded(double value) { return cut(value + 0.5); }
int nearest(double value) { return cut(value < 0 ? value - 0.5 : value + 0.5); }
