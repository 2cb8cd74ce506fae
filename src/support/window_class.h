#pragma once
#include <windows.h>

#include "support/text.h"

// A class of windows of the program, with the arrow as pointer
struct WindowClass {
    const char* name;
    WNDPROC procedure;
    HBRUSH background = nullptr;  // none: the windows paint all of themselves
    UINT style = 0;
    int icon = 0;
    const char* menu = nullptr;
    int own_bytes = 0;           // of each window, beside its GWLP_USERDATA
    bool takes_letters = false;  // its messages are those of Unicode windows: typed letters come as they are
};

inline bool is_of_class(HWND window, const char* name)  // in any case
{
    char own[32];
    return GetClassNameA(window, own, sizeof own) && equal_ignoring_case(own, name);
}

inline ATOM register_window_class(const WindowClass& window)  // again: changes nothing
{
    const HINSTANCE instance = GetModuleHandleA(nullptr);
    const HICON icon = window.icon ? LoadIconA(instance, MAKEINTRESOURCEA(window.icon)) : nullptr;
    WNDCLASSA data = {window.style,
                      window.procedure,
                      0,
                      window.own_bytes,
                      instance,
                      icon,
                      LoadCursorA(nullptr, IDC_ARROW),
                      window.background,
                      window.menu,
                      window.name};
    if (!window.takes_letters)
        return RegisterClassA(&data);
    const std::wstring name = to_wide(window.name);
    data.lpszClassName = reinterpret_cast<const char*>(name.c_str());
    return RegisterClassW(reinterpret_cast<const WNDCLASSW*>(&data));
}
