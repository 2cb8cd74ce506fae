#pragma once
#include <windows.h>

#include <string>
#include <string_view>
#include <vector>

#include "doc/element_record.h"
#include "text/text_metrics.h"

// How a text box sets its lines; bits of `sub_kind`
enum TextBoxLayout {
    box_centre = 0x01,
    box_right = 0x02,
    box_middle = 0x04,
    box_bottom = 0x08,
    box_wraps = 0x10,
    box_single_line = 0x20,
    box_low_bits_only = 0x80,  // those that follow do not count
    box_not_clipped = 0x100,
    box_has_leading = 0x200,  // lines stand apart as the font wants it
    box_justified = -0x8000,  // its sign
};

inline int textbox_layout(const ElementRecord& box)
{
    return box.sub_kind & box_low_bits_only ? box.sub_kind & 0xFF : box.sub_kind;
}

struct TextBoxLine {
    std::string_view text;
    std::vector<int> advances;
    POINT place = {};  // from the box's first corner: along the line and down to it
};

// All in one unit, dots: screen and paper break a text at the same places. Lines without room in the box are left out.
std::vector<TextBoxLine> textbox_lay_out(std::string_view text, const FontMetrics& font, SIZE box, int layout);
std::vector<TextBoxLine> textbox_lay_out(const ElementRecord& box);

// The end of its text, for which the box has no room: it is missing on paper. Mostly empty
std::string_view textbox_missing_text(const ElementRecord& box);
std::string textbox_missing_words(const ElementRecord& box);  // its first ones, by which the user finds it
