#pragma once
#include <windows.h>

// Who is to own a dialog or message that is asked for on behalf of this window. Another dialog may be open in front of
// it: that would cover the new one, and once this is closed the window would take clicks though the dialog is still
// there.
inline HWND foremost(HWND owner)
{
    const HWND frame = GetAncestor(owner, GA_ROOT);
    return frame && !IsWindowEnabled(frame) ? GetLastActivePopup(frame) : owner;
}
