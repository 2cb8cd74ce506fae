#include "setup/wizard_look.h"

#include "setup/controls.h"
#include "support/gdi.h"
#include "support/window_class.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/property_sheet.h"

static RECT title_strip(HWND page)
{
    constexpr int height = 33, gap = 10;
    const RECT picture = ui_place_of(page, id_side_picture);
    RECT room;
    GetClientRect(page, &room);
    return {picture.right + gap, picture.bottom - height, room.right, picture.bottom};
}

static void inst_paint_page_header(HWND page, HDC dc, const std::string& title)
{
    const RECT strip = title_strip(page);
    FillRect(dc, &strip, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
    const Selected font(dc, GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(dc, TRANSPARENT);
    TextOutA(dc, strip.left + 11, strip.top + 10, title.data(), static_cast<int>(title.size()));
}

void wizard_page_title(HWND page, const UiText& title)
{
    SetWindowTextA(page, title.value.c_str());
    const RECT strip = title_strip(page);
    InvalidateRect(page, &strip, FALSE);
}

// The strip keeps its width, so that it can be painted at any time.
static void paint_progress(const DRAWITEMSTRUCT& item)
{
    const UniqueBrush green(CreateSolidBrush(RGB(0, 192, 0)));
    const Selected brush(item.hDC, green.get());
    if (const int width = static_cast<int>(GetWindowLongPtrA(item.hwndItem, GWLP_USERDATA)))
        Rectangle(item.hDC, 0, 0, std::min<int>(width, item.rcItem.right), item.rcItem.bottom);
}

static void inst_draw_progress(HWND strip, int width)
{
    if (!strip)
        return;  // without a window all others would be painted
    SetWindowLongPtrA(strip, GWLP_USERDATA, width);
    InvalidateRect(strip, nullptr, TRUE);
}

std::optional<INT_PTR> wizard_page(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_PAINT) {
        inst_paint_page_header(page, PaintDc(page), ui_get_window_text(page));
        return TRUE;
    }
    if (message == WM_DRAWITEM && reinterpret_cast<DRAWITEMSTRUCT*>(lparam)->CtlType == ODT_STATIC) {
        paint_progress(*reinterpret_cast<DRAWITEMSTRUCT*>(lparam));
        return TRUE;
    }
    return dialog_look(page, {}, message, wparam, lparam);
}

// Painting goes on while files are copied, and Windows sees that the program is alive.
static void let_windows_paint()
{
    constexpr int most_messages = 50;  // a window that leaves its painting undone asks for ever
    MSG message;
    for (int i = 0; i < most_messages && PeekMessageA(&message, nullptr, WM_PAINT, WM_PAINT, PM_REMOVE); ++i)
        DispatchMessageA(&message);
}

FileProgress::FileProgress(HWND page, int strip, int name, int files)
    : page_(page), strip_(GetDlgItem(page, strip)), name_(name)
{
    RECT room = {};
    GetClientRect(strip_, &room);
    step_ = (room.right - 2.0) / std::max(1, files);
    inst_draw_progress(strip_, 0);
    ui_enable(GetParent(page_), IDCANCEL, false);
}

FileProgress::~FileProgress()
{
    if (!page_)
        return;
    forget_waiting_input();
    ui_enable(GetParent(page_), IDCANCEL, true);
}

void FileProgress::show(const std::string& name)
{
    if (!page_)
        return;
    ui_set_text(page_, name_, name);
    let_windows_paint();
}

void FileProgress::file_done()
{
    inst_draw_progress(strip_, static_cast<int>(position_));
    position_ += step_;
}

void FileProgress::all_done() { inst_draw_progress(strip_, INT_MAX); }

HWND open_ground(const Ground& ground)
{
    HINSTANCE module = GetModuleHandleA(nullptr);
    register_window_class({.name = ground.window_class,
                           .procedure = ground.procedure,
                           .background = CreateSolidBrush(ground.color),  // belongs to the class from now on
                           .style = CS_HREDRAW | CS_VREDRAW,
                           .icon = ground.icon});
    HWND window =
        CreateWindowA(ground.window_class, ground.title.value.c_str(), WS_POPUP | WS_BORDER | WS_SYSMENU, 0, 0,
                      GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN), nullptr, nullptr, module, nullptr);
    SetWindowLongPtrA(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(ground.record));
    ShowWindow(window, SW_SHOW);
    UpdateWindow(window);
    return window;
}
