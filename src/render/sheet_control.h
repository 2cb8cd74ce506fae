#pragma once
#include <windows.h>

#include <functional>

#include "overlays/sheet_rules.h"

// The picture of a sheet in a dialog, in a static control. The user picks labels and parts on it with the mouse, or
// with arrow keys and blank once it has the focus.
struct SheetControl {
    SheetFormat format;
    std::function<SheetView(const RECT& area)> fit;  // how the sheet lies in the control
    std::function<void(HDC dc, const SheetView& view)> paint;
    std::function<void(const SheetView& view, POINT place)> pick;  // what lies there
};
void sheet_set_up_control(HWND control, SheetControl sheet);  // at the start of the dialog
