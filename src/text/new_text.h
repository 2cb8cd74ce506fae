#pragma once
#include <windows.h>

#include <string>

#include "doc/element_record.h"

// Colours of new texts; their font is g_text_font.
inline COLORREF g_text_color = RGB(0, 0, 0), g_text_back_color = RGB(255, 255, 255);

// A text that looks as the user last chose. Its place is left to the caller.
ElementRecord text_new_element(const std::string& text);
