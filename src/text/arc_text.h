#pragma once
#include <windows.h>

#include <functional>
#include <vector>

#include "doc/element_record.h"

// A text that is set letter by letter round a circle. Pixels of the device, degrees clockwise from the left end.
struct ArcPlace {
    POINT centre = {};
    int radius = 0;         // of the circle on which the letters stand
    int letter_height = 0;  // the upper arc's letters reach that far beyond it
    int start_angle = 0;
    bool is_lower = false;  // runs counter-clockwise along the lower half
    double px_per_dot = 1;
};
double text_arc_first_letter(const ElementRecord& element, const ArcPlace& place);         // degrees behind the start
std::vector<POINT> text_arc_outline(const ElementRecord& element, const ArcPlace& place);  // round all letters
void text_draw_arc_ground(HDC dc, const ElementRecord& element, const ArcPlace& place);    // for all its letters
using WriteInColor = std::function<void(COLORREF color, const std::function<void()>& write)>;  // of each character
void text_draw_arc_text(HDC dc, const ElementRecord& element, const LOGFONTA& font, const ArcPlace& place,
                        const WriteInColor& write_in_color);

// Where the middle of its letters stands on its circle: 90 is the top, 270 the bottom
double text_arc_middle(const ElementRecord& text);
void text_set_arc_middle(ElementRecord& text, double degrees);
void text_take_whole_circle(ElementRecord& text);  // not only the half that its dialog has given it
double text_arc_turn(const ElementRecord& text);   // clockwise, 0 to 360: from the top, of a lower one from the bottom

// To be called when the letters of any text or their size have changed, or the radius of its circle.
void text_keep_arc_middle(const ElementRecord& before, ElementRecord& text);

// How far such a text is bent, as label files hold it; never 0, which stands for straight ones.
float text_arc_amount(const ElementRecord& element, bool is_lower);
