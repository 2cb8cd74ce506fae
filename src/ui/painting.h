#pragma once
#include <windows.h>

#include "support/gdi.h"
#include "support/text.h"

// What dialogs and the work surface paint alike.

UniqueFont ui_create_font(const char* face, int height, int weight);
void ui_draw_banner_panel(HWND dialog, int control, const UiText& function);
void ui_draw_centered_text(HDC dc, const std::string& text, const RECT& area);  // in as many lines as it needs
RECT ui_draw_button_face(HDC dc, HWND button, bool pressed);  // gives where the caption or picture goes
void ui_draw_gradient_button(const DRAWITEMSTRUCT& item, const UiText& caption);
void ui_draw_button_focus(const DRAWITEMSTRUCT& item);  // nothing without the focus

// Shows a picture of the resources on a button or in any other control; nothing when one of them is missing.
void ui_draw_bitmap_resource(HWND dialog, const char* bitmap, int control);

// The outline of a rubber band with the pen and mix mode of the device context; with guides two lines lead from its
// first corner to the rulers. Drawn again at the same place in an inverting mode it is gone.
void ui_draw_drag_frame(HDC dc, POINT first, POINT second, bool with_guides);
