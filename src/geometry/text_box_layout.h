#pragma once
#include <windows.h>

#include <string>
#include <string_view>
#include <vector>

#include "doc/element_record.h"
#include "text/text_metrics.h"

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
