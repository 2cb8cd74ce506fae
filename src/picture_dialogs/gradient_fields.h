#pragma once
#include <windows.h>

#include <optional>

#include "doc/element_record.h"
#include "picture/gradient.h"

// The group of controls for a gradient: second colour, six directions and a preview. The last three directions run the
// other way: such gradients are stored with their colours exchanged, while the page goes on calling them as before.

constexpr int direction_count = 6;

constexpr int gradient_direction(int button)
{
    constexpr int directions[] = {Gradient::to_right, Gradient::downward, Gradient::to_middle};
    return directions[button % 3];
}
constexpr int gradient_button(int direction)  // the one that leaves the colours as they are
{
    return direction == Gradient::downward ? 1 : direction == Gradient::to_middle ? 2 : 0;
}
constexpr bool runs_other_way(int button) { return button >= 3; }

// Where an element keeps the colours that its page calls "von" and "bis"
constexpr ColorField gradient_from(bool is_exchanged)
{
    return is_exchanged ? &StoredElement::gradient_color : &StoredElement::color;
}
constexpr ColorField gradient_to(bool is_exchanged) { return gradient_from(!is_exchanged); }

// What is not the same for all that the dialog changes is left open. `button` is the direction pressed last.
struct GradientFields {
    std::optional<COLORREF> from, to;
    std::optional<int> direction;
    int button = 0;
};
void gradient_show_fields(HWND page, bool shown, const GradientFields& fields);
