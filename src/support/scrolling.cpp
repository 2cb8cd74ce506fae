#include "support/scrolling.h"

#include <algorithm>

int scrolled_position(HWND window, int bar, int action, int line, int page)
{
    SCROLLINFO info = {sizeof info, SIF_ALL, 0, 0, 0, 0, 0};
    GetScrollInfo(window, bar, &info);
    if (page == 0)
        page = std::max<int>(info.nPage, line);
    switch (action) {
    case SB_LINEUP:
        return info.nPos - line;
    case SB_LINEDOWN:
        return info.nPos + line;
    case SB_PAGEUP:
        return info.nPos - page;
    case SB_PAGEDOWN:
        return info.nPos + page;
    case SB_THUMBTRACK:
    case SB_THUMBPOSITION:
        return info.nTrackPos;  // the message has only 16 bits of it
    case SB_TOP:
        return info.nMin;
    case SB_BOTTOM:
        return info.nMax;
    default:
        return info.nPos;
    }
}

int wheel_notches(WPARAM wparam)
{
    static int turned = 0;
    turned += GET_WHEEL_DELTA_WPARAM(wparam);
    const int notches = turned / WHEEL_DELTA;
    turned %= WHEEL_DELTA;
    return notches;
}
