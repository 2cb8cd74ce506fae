#pragma once
#include <windows.h>

#include <string>

#include "doc/element_record.h"

// Colours of new texts; their font is g_text_font.
inline COLORREF g_text_color = RGB(0, 0, 0), g_text_back_color = RGB(255, 255, 255);
inline bool g_text_has_background = false;

struct TextGradient {
    bool on = false, transparent = false;
    COLORREF color = 0;  // from the text's own colour to this one
    int direction = 0;
};
inline TextGradient g_text_gradient;

// A text that looks like the one that the user last marked, wrote or changed. Its place is left to the caller. What the
// program does by itself, such as going on in a text of the next label, is no choice of his.
ElementRecord text_new_element(const std::string& text);

// Black letters in the default font of that sheet and thin black lines: every new or loaded document begins with them.
void text_take_default_look(const std::string& format_code, double zoom);
// New texts look like this one from now on.
void text_take_font_of(const ElementRecord& text);
void text_take_look_of(const ElementRecord& text);  // its colours and gradient as well
