#pragma once
#include <windows.h>

#include <array>
#include <functional>
#include <string_view>
#include <vector>

#include "doc/document.h"
#include "doc/view.h"
#include "support/gdi.h"

// What all drawers of text share.

// Selects an element's font and colour into a device context. At its end that is again as it was, with its clip region.
class TextPen {
public:
    TextPen(HDC dc, const View& view, const ElementRecord& element);

private:
    UniqueFont font_;  // outlives the state in which it is selected
    SavedDc saved_;
};

// One line with the font selected; advances are dots. Each letter stands where they put it, so that nothing adds up.
void draw_text_run(HDC dc, const View& view, const ElementRecord& element, POINT start, std::string_view text,
                   const std::vector<int>& advances);

// Writes letters of a text that has a colour for each character.
void write_in_color(HDC dc, const View& view, const ElementRecord& element, COLORREF color,
                    const std::function<void()>& write);
// The same for the whole text, whether it has such colours or one.
void write_plain(HDC dc, const View& view, const ElementRecord& element, const std::function<void()>& write);

// Draws letters as the element's style has them: plain, mirrored, as outlines or filled with a gradient. The angle is
// that at which they are seen, the corners are those of geo_get_text_outline.
void draw_in_style(HDC dc, const View& view, const ElementRecord& element, int angle,
                   const std::array<POINT, 4>& corners, const std::function<void()>& draw_letters);

void fill_corners(HDC dc, const std::array<POINT, 4>& corners, COLORREF color);
