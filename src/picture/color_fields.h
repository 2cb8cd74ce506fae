#pragma once
#include <windows.h>

#include <optional>

#include "picture/gradient.h"

// Controls of dialogs that show colours. Static controls paint themselves from the first call on; buttons are told the
// drawing order.
void color_show_swatch(HWND dialog, int control, std::optional<COLORREF> color);  // none = several colours
void color_show_gradient(HWND dialog, int control, const Gradient& gradient);

void color_draw_button(const DRAWITEMSTRUCT& item, COLORREF color);
