#include "support/measure.h"

#include <algorithm>
#include <climits>
#include <cmath>

int rounded(double value)
{
    if (std::isnan(value))
        return 0;
    return static_cast<int>(std::clamp<double>(value + 0.5, INT_MIN, INT_MAX));
}
