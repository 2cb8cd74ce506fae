#pragma once
#include <windows.h>

#include <cmath>
#include <initializer_list>

constexpr int max_help_lines = 100;

// A thin guide line over the label, in millimetres of the work surface as it lies unturned.
struct HelpLine {
    bool vertical = false;
    COLORREF color = 0;
    bool printed = false;
    float position = 0;  // y of a horizontal line or of the upper end of a vertical one
    float start = 0;     // x of the left end of a horizontal line or of a vertical one
    float length = 0;

    bool is_sound() const  // numbers from files may be anything
    {
        for (const float mm : {position, start, length})
            if (!(std::abs(mm) < 10000))
                return false;
        return true;
    }
    bool operator==(const HelpLine&) const = default;
};
