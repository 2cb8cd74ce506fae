#pragma once
#include <windows.h>
#include <commctrl.h>

#include <algorithm>

#include "ui/dialog_parts.h"

// The sliders of the picture editor's dialogs. Each stands beside a field with the number.

struct SliderRange {
    int lowest, highest;
    int line = 1, page = 10;  // how far an arrow key moves the thumb, and a click beside it
};

inline void set_up_slider(HWND dialog, int slider, const SliderRange& range)
{
    constexpr int marks = 20;
    HWND control = GetDlgItem(dialog, slider);
    SendMessageA(control, TBM_SETRANGEMIN, FALSE, range.lowest);
    SendMessageA(control, TBM_SETRANGEMAX, FALSE, range.highest);
    SendMessageA(control, TBM_SETLINESIZE, 0, range.line);
    SendMessageA(control, TBM_SETPAGESIZE, 0, range.page);
    SendMessageA(control, TBM_SETTICFREQ, std::max((range.highest - range.lowest) / marks, 1), 0);
}

inline int slider_position(HWND dialog, int slider)
{
    return static_cast<int>(SendDlgItemMessageA(dialog, slider, TBM_GETPOS, 0, 0));
}

inline void set_slider(HWND dialog, int slider, int position)
{
    SendDlgItemMessageA(dialog, slider, TBM_SETPOS, TRUE, position);
}

// For a field that holds no acceptable number: the user goes on there.
inline void refuse_field(HWND dialog, int field)
{
    MessageBeep(MB_OK);
    ui_focus(dialog, field);
}
