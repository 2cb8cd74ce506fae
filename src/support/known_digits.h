#pragma once
#include <cmath>

// Below it all whole numbers are held exactly, such as those of cards, which have 16 digits.
constexpr double first_inexact_number = 9007199254740992;

// How many digits of a number are as it was written. What stands behind the usual ones comes of counting in twos.
constexpr int usual_digits = 15;
inline int known_digits(double value)
{
    return usual_digits + (std::fabs(value) < first_inexact_number && value == std::trunc(value));
}
