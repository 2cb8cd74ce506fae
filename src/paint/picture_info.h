#pragma once
#include "paint/picture_window.h"

// The bar at the bottom of the picture editor: name, size, depth, zoom and memory of the picture that is on top.
inline HWND g_pic_info_panel = nullptr;
HWND pic_create_info_panel(HWND frame);
void pic_info_set_picture(const PictureWindow* window);  // none: all is empty
