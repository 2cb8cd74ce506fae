#pragma once
#include <optional>

#include "kits/imaging/dib.h"

// One of the colours that a picture of at most 8 bits has, at first that which comes closest to another one. Nothing
// when the user cancelled.
std::optional<COLORREF> pic_choose_palette_color(HWND owner, const Dib& picture, COLORREF color);
