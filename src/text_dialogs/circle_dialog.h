#pragma once
#include <windows.h>

#include "doc/element_record.h"
#include "formats/sheet_format.h"

inline bool text_can_have_circle(const SheetFormat& format)
{
    return format.shape_code == shape_ring || format.shape_code == shape_round_in_square ||
           format.shape_code == shape_rounded_card;
}
void text_show_circle_dialog(HWND owner);
