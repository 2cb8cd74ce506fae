#pragma once
#include <windows.h>

#include "formats/sheet_format.h"

// The lettering of a CD: one text round its outer edge, one round its hole.
inline bool text_can_have_circle(const SheetFormat& format)
{
    return format.shape_code == 35 || format.shape_code == 50 || format.shape_code == 54;
}
void text_show_circle_dialog(HWND owner);
