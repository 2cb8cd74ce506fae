#pragma once
#include <windows.h>

#include <commctrl.h>

#include <memory>

#include "support/gdi.h"

// Pictures of the resources (data/pictures-main.tsv). Most are icons with transparency, which need these to show on any
// ground; images without it cover the whole area.

struct DeleteImageList {
    void operator()(HIMAGELIST list) const { ImageList_Destroy(list); }
};
using UniqueImageList = std::unique_ptr<std::remove_pointer_t<HIMAGELIST>, DeleteImageList>;

// In the middle of the area, smaller when it has no room there. False when there is no such picture.
bool ui_draw_picture(HDC dc, const char* name, const RECT& area, bool greyed = false);

// All cells of a strip, for trees and lists, and for toolbars.
UniqueImageList ui_load_picture_list(const char* strip, int cell_width_px = 16);
struct ButtonPictures {
    UniqueImageList usual, greyed;
};
ButtonPictures ui_load_button_pictures(const char* strip);

// One cell of a strip on a plain ground, for menus.
UniqueBitmap ui_cut_picture(const char* strip, int cell, int cell_width_px, COLORREF ground, bool greyed = false);
