#pragma once
#include <windows.h>

#include "doc/element_record.h"

// The lists of faces and sizes in the main toolbar. A choice changes the selected texts, without a selection the font
// of new texts.
void tb_create_font_boxes(HWND toolbar);
void tb_fill_truetype_fonts();  // after fonts were installed
void tb_show_selection_font();  // both boxes follow the selection

void tb_switch_bold();  // all selected texts become bold, or normal when all are bold
