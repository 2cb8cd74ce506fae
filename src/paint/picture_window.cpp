#include "paint/picture_window.h"

#include <algorithm>
#include <climits>

#include "paint/picture_commands.h"
#include "paint/picture_editor.h"
#include "paint/picture_info.h"
#include "paint/picture_mouse.h"
#include "paint/picture_painting.h"
#include "picture/picture_errors.h"
#include "support/mouse.h"
#include "support/scrolling.h"
#include "support/text.h"
#include "support/window_class.h"

static constexpr const char* window_class = "CHILD";
constexpr int outline_timer = 1, outline_ms = 100;

PictureWindow* pic_window_of(HWND handle)
{
    return handle ? reinterpret_cast<PictureWindow*>(GetWindowLongPtrA(handle, 0)) : nullptr;
}

std::vector<HWND> pic_windows(HWND client)
{
    std::vector<HWND> windows;
    for (HWND window = nullptr; (window = FindWindowExA(client, window, window_class, nullptr));)
        windows.push_back(window);
    return windows;
}

PictureWindow* pic_active_window(HWND client)
{
    return pic_window_of(reinterpret_cast<HWND>(SendMessageA(client, WM_MDIGETACTIVE, 0, 0)));
}

static bool is_active(const PictureWindow& window) { return pic_active_window(GetParent(window.handle)) == &window; }

// ---- Titles: windows of the same file are numbered from 1 in the order of their opening.

std::string pic_window_title(const PictureWindow& window)
{
    return window.number ? window.name + ":" + std::to_string(window.number) : window.name;
}

static void number_windows(HWND client, const std::string& name, const PictureWindow* closing = nullptr)
{
    std::vector<PictureWindow*> same;
    for (HWND handle : pic_windows(client))
        if (PictureWindow* window = pic_window_of(handle);
            window && window != closing && equal_ignoring_case(window->name, name))
            same.push_back(window);
    std::ranges::sort(same, {}, &PictureWindow::number);
    for (size_t i = 0; i < same.size(); i++) {
        same[i]->number = same.size() == 1 ? 0 : static_cast<int>(i) + 1;
        SetWindowTextA(same[i]->handle, pic_window_title(*same[i]).c_str());
        if (is_active(*same[i]))
            pic_info_set_picture(same[i]);
    }
}

// ---- Layout

static SIZE room_of(HWND window)
{
    RECT area;
    GetClientRect(window, &area);
    const LONG style = GetWindowLongA(window, GWL_STYLE);
    return {area.right + (style & WS_VSCROLL ? GetSystemMetrics(SM_CXVSCROLL) : 0),
            area.bottom + (style & WS_HSCROLL ? GetSystemMetrics(SM_CYHSCROLL) : 0)};
}

static void show_view(PictureWindow& window)
{
    const PictureView& view = window.view;
    const SIZE size = view.zoomed();
    const auto set = [&](int bar, int length, int page, int position) {
        const SCROLLINFO info = {
            sizeof info, SIF_RANGE | SIF_PAGE | SIF_POS, 0, length - 1, static_cast<UINT>(page), position, 0};
        SetScrollInfo(window.handle, bar, &info, TRUE);
    };
    set(SB_HORZ, size.cx, view.window.cx, view.scroll.x);
    set(SB_VERT, size.cy, view.window.cy, view.scroll.y);
    InvalidateRect(window.handle, nullptr, FALSE);
    if (is_active(window))
        pic_info_set_picture(&window);
}

static void lay_out(PictureWindow& window)
{
    pic_lay_out(window.view, room_of(window.handle));
    show_view(window);
}

void pic_zoom_to(PictureWindow& window, int percent)
{
    pic_set_zoom(window.view, percent, room_of(window.handle));
    show_view(window);
}

// A window that does not fill the frame becomes as large as its picture.
static void fit_window(const PictureWindow& window)
{
    const SIZE size = window.view.zoomed();
    RECT place = {0, 0, size.cx, size.cy};
    AdjustWindowRectEx(&place, GetWindowLongA(window.handle, GWL_STYLE) & ~(WS_HSCROLL | WS_VSCROLL), FALSE,
                       GetWindowLongA(window.handle, GWL_EXSTYLE));
    SetWindowPos(window.handle, nullptr, 0, 0, width_of(place), height_of(place),
                 SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void pic_show_changed(PictureWindow& window)
{
    const SIZE size = {window.picture.dib.width(), window.picture.dib.height()};
    const bool resized = size.cx != window.view.picture.cx || size.cy != window.view.picture.cy;
    window.view.picture = size;
    if (resized && !IsZoomed(window.handle) && !IsIconic(window.handle))
        fit_window(window);
    lay_out(window);
}

void pic_change(PictureWindow& window, const Dib& changed)
{
    if (!changed)
        return pic_show_kit_error(GetAncestor(window.handle, GA_ROOT), PictureError::no_memory, "", window.name);
    pic_take_change(window.picture, changed);
    pic_show_changed(window);
}

static void scroll(PictureWindow& window, int bar, int action)
{
    PictureView& view = window.view;
    const bool across = bar == SB_HORZ;
    LONG& position = across ? view.scroll.x : view.scroll.y;
    const int before = position;
    const int line = std::max<int>((across ? view.window.cx : view.window.cy) / 10, 1);
    position = std::clamp<LONG>(scrolled_position(window.handle, bar, action, line), 0,
                                across ? view.scroll_end.x : view.scroll_end.y);
    const int distance = before - position;
    if (!distance)
        return;
    SetScrollPos(window.handle, bar, position, TRUE);
    ScrollWindowEx(window.handle, across ? distance : 0, across ? 0 : distance, nullptr, nullptr, nullptr, nullptr,
                   SW_INVALIDATE);
    UpdateWindow(window.handle);
}

static void scroll_by_key(PictureWindow& window, WPARAM key)
{
    static constexpr struct {
        int key, bar, action;
    } keys[] = {{VK_PRIOR, SB_VERT, SB_PAGEUP}, {VK_NEXT, SB_VERT, SB_PAGEDOWN}, {VK_HOME, SB_VERT, SB_TOP},
                {VK_END, SB_VERT, SB_BOTTOM},   {VK_UP, SB_VERT, SB_LINEUP},     {VK_DOWN, SB_VERT, SB_LINEDOWN},
                {VK_LEFT, SB_HORZ, SB_LINEUP},  {VK_RIGHT, SB_HORZ, SB_LINEDOWN}};
    const auto* row = std::ranges::find(keys, static_cast<int>(key), [](const auto& k) { return k.key; });
    if (row != std::end(keys))
        scroll(window, row->bar, row->action);
}

void pic_switch_magnifier(PictureWindow& window)
{
    window.magnifies = !window.magnifies;
    InvalidateRect(window.handle, nullptr, FALSE);
}

static void move_lens(HWND handle)
{
    TRACKMOUSEEVENT leaving = {sizeof leaving, TME_LEAVE, handle, 0};
    TrackMouseEvent(&leaving);
    InvalidateRect(handle, nullptr, FALSE);
}

static LRESULT CALLBACK PictureWindowProc(HWND handle, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_CREATE) {
        const auto* request =
            reinterpret_cast<const MDICREATESTRUCTA*>(reinterpret_cast<const CREATESTRUCTA*>(lparam)->lpCreateParams);
        auto* window = new PictureWindow(std::move(*reinterpret_cast<PictureWindow*>(request->lParam)));
        window->handle = handle;
        SetWindowLongPtrA(handle, 0, reinterpret_cast<LONG_PTR>(window));
    }
    PictureWindow* window = pic_window_of(handle);
    if (!window)
        return DefMDIChildProcA(handle, message, wparam, lparam);
    const POINT point = mouse_point(lparam);
    switch (message) {
    case WM_SIZE:
        if (wparam != SIZE_MINIMIZED)
            lay_out(*window);
        break;
    case WM_MDIACTIVATE:
        pic_info_set_picture(pic_window_of(reinterpret_cast<HWND>(lparam)));
        break;
    case WM_SETFOCUS:
        SetTimer(handle, outline_timer, outline_ms, nullptr);
        break;
    case WM_KILLFOCUS:
        KillTimer(handle, outline_timer);
        break;
    case WM_TIMER:
        if (!window->magnifies)  // it would cover the lens
            pic_draw_region_outline(WindowDc(handle), *window);
        return 0;
    case WM_ERASEBKGND:
        return 1;
    case WM_PAINT:
        pic_paint_picture(*window);
        return 0;
    case WM_HSCROLL:
    case WM_VSCROLL:
        scroll(*window, message == WM_HSCROLL ? SB_HORZ : SB_VERT, LOWORD(wparam));
        return 0;
    case WM_MOUSEWHEEL:
        if (const int notches = wheel_notches(wparam))
            scroll(*window, SB_VERT, notches < 0 ? SB_LINEDOWN : SB_LINEUP);
        return 0;
    case WM_KEYDOWN:
        if (MSG key = {handle, message, wparam, lparam, 0, {}}; pic_is_editor_key(key))
            return 0;  // a dialog that opened the editor gets the messages and knows no keys of it
        if (wparam == VK_ESCAPE)
            ReleaseCapture();  // gives up what the mouse is drawing
        scroll_by_key(*window, wparam);
        return 0;
    case WM_SETCURSOR:
        if (LOWORD(lparam) == HTCLIENT && pic_set_cursor(*window))
            return TRUE;
        break;
    case WM_LBUTTONDOWN:
        pic_mouse_down(*window, point);
        return 0;
    case WM_MOUSEMOVE:
        pic_mouse_move(*window, point);
        if (window->magnifies)
            move_lens(handle);
        return 0;
    case WM_MOUSELEAVE:
        InvalidateRect(handle, nullptr, FALSE);
        return 0;
    case WM_LBUTTONUP:
        pic_mouse_up(*window, point);
        return 0;
    case WM_CAPTURECHANGED:
        pic_drop_stroke(*window);
        return 0;
    case WM_COMMAND:
        pic_window_command(*window, LOWORD(wparam));
        return 0;
    case WM_CLOSE:  // its own close box lies below that of the editor and means the same
        SendMessageA(GetAncestor(handle, GA_ROOT), WM_CLOSE, 0, 0);
        return 0;
    case WM_DESTROY:
        number_windows(GetParent(handle), window->name, window);
        break;
    case WM_NCDESTROY:
        SetWindowLongPtrA(handle, 0, 0);
        delete window;
        break;
    }
    return DefMDIChildProcA(handle, message, wparam, lparam);
}

void pic_register_window_class()
{
    register_window_class({.name = window_class,
                           .procedure = PictureWindowProc,
                           .style = CS_HREDRAW | CS_VREDRAW,
                           .icon = 265,
                           .own_bytes = sizeof(PictureWindow*)});
}

bool pic_create_image_window(HWND client, const std::string& file, const Dib& dib,
                             std::function<bool(const Dib&)> hand_back)
{
    PictureWindow window;
    window.name = file;
    window.number = INT_MAX;  // after all others
    window.picture.dib = window.opened = dib;
    window.view.picture = {dib.width(), dib.height()};
    window.hand_back = std::move(hand_back);

    MDICREATESTRUCTA request = {};
    request.szClass = window_class;
    request.szTitle = file.c_str();
    request.hOwner = GetModuleHandleA(nullptr);
    request.cx = 640, request.cy = 480;  // once it does not fill the frame
    request.style = WS_MAXIMIZE;
    request.lParam = reinterpret_cast<LPARAM>(&window);
    HWND handle = reinterpret_cast<HWND>(SendMessageA(client, WM_MDICREATE, 0, reinterpret_cast<LPARAM>(&request)));
    if (!handle)
        return false;
    number_windows(client, file);
    pic_zoom_to(*pic_window_of(handle), pic_fitting_zoom(window.view.picture, room_of(handle)));
    return true;
}
