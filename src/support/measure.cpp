#include "support/measure.h"

#include <algorithm>
#include <climits>
#include <cmath>

int cut(double value) { return std::isnan(value) ? 0 : static_cast<int>(std::clamp<double>(value, INT_MIN, INT_MAX)); }

int rounded(double value) { return cut(value + 0.5); }
int nearest(double value) { return cut(value < 0 ? value - 0.5 : value + 0.5); }
