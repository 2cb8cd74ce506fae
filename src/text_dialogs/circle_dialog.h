#pragma once
#include <windows.h>

#include "doc/element_record.h"
#include "formats/sheet_format.h"

// The lettering of a CD: one text round its outer edge, one round its hole. `ref_a` marks them.
constexpr int16_t outer_circle_text = 16, inner_circle_text = 15;
inline bool text_is_circle_part(const ElementRecord& element)
{
    return element.kind == ElementKind::text &&
           (element.ref_a == outer_circle_text || element.ref_a == inner_circle_text);
}
inline bool text_can_have_circle(const SheetFormat& format)
{
    return format.shape_code == shape_ring || format.shape_code == shape_round_in_square ||
           format.shape_code == shape_rounded_card;
}
void text_show_circle_dialog(HWND owner);
