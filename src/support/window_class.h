#pragma once
#include <windows.h>

// A class of windows of the program, with the arrow as pointer
struct WindowClass {
    const char* name;
    WNDPROC procedure;
    HBRUSH background = nullptr;  // none: the windows paint all of themselves
    UINT style = 0;
    int icon = 0;
    const char* menu = nullptr;
    int own_bytes = 0;  // of each window, beside its GWLP_USERDATA
};

inline ATOM register_window_class(const WindowClass& window)  // again: changes nothing
{
    const HINSTANCE instance = GetModuleHandleA(nullptr);
    const HICON icon = window.icon ? LoadIconA(instance, MAKEINTRESOURCEA(window.icon)) : nullptr;
    const WNDCLASSA data = {window.style,
                            window.procedure,
                            0,
                            window.own_bytes,
                            instance,
                            icon,
                            LoadCursorA(nullptr, IDC_ARROW),
                            window.background,
                            window.menu,
                            window.name};
    return RegisterClassA(&data);
}
