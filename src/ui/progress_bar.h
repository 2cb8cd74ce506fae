#pragma once
#include <windows.h>
#include <commctrl.h>

// The progress bar of a dialog; without one nothing is shown.

inline void ui_start_progress(HWND bar, size_t steps)
{
    SendMessageA(bar, PBM_SETRANGE32, 0, static_cast<LPARAM>(steps));
    SendMessageA(bar, PBM_SETSTEP, 1, 0);
    SendMessageA(bar, PBM_SETPOS, 0, 0);
}
inline void ui_step_progress(HWND bar) { SendMessageA(bar, PBM_STEPIT, 0, 0); }
