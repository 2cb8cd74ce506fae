#pragma once
#include "paint/picture_window.h"

void pic_paint_picture(const PictureWindow& window);                // for WM_PAINT
void pic_draw_region_outline(HDC dc, const PictureWindow& window);  // it moves with time
