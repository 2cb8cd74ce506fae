// How long the user waits for his label after the program has started, against a window that only has the same
// controls.
#include <windows.h>
#include <commctrl.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <string>
#include <vector>

#include "app/main_frame.h"
#include "app/startup.h"
#include "canvas/canvas_state.h"
#include "canvas/work_windows.h"
#include "program.h"
#include "program_folder.h"
#include "support/instance_folder.h"
#include "support/settings.h"
#include "timing.h"

// ---- The program, until the label has been painted

static double painted_at_ms;  // in the last run; what follows is its end

static LRESULT CALLBACK watch_canvas(HWND canvas, UINT message, WPARAM wparam, LPARAM lparam)
{
    const LRESULT result = TextChildProc(canvas, message, wparam, lparam);
    if (message == WM_PAINT && g_open.document.elements().size() > 1) {
        painted_at_ms = now_ms();
        PostMessageA(g_hwnd_main, WM_CLOSE, 0, 0);
    }
    return result;
}

static void watch_all_canvases()
{
    const HINSTANCE instance = GetModuleHandleA(nullptr);
    app_register_windows(instance);
    HWND window = CreateWindowA("Text:CHILD", "", WS_POPUP, 0, 0, 1, 1, nullptr, nullptr, instance, nullptr);
    SetClassLongPtrA(window, GCLP_WNDPROC, reinterpret_cast<LONG_PTR>(watch_canvas));
    DestroyWindow(window);
}

static void start_program_once() { app_win_main(GetModuleHandleA(nullptr), L"", SW_SHOWNORMAL); }

// ---- The same controls by the plain calls of Windows

static int CALLBACK add_face(const LOGFONTA* font, const TEXTMETRICA*, DWORD type, LPARAM box)
{
    if (type & TRUETYPE_FONTTYPE)
        SendMessageA(reinterpret_cast<HWND>(box), CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(font->lfFaceName));
    return 1;
}

static HWND add_child(HWND parent, const char* window_class, DWORD style, RECT place)
{
    return CreateWindowA(window_class, "", WS_CHILD | WS_VISIBLE | style, place.left, place.top,
                         place.right - place.left, place.bottom - place.top, parent, nullptr, nullptr, nullptr);
}

static HIMAGELIST button_pictures(int count)
{
    constexpr int side = 16;
    const std::vector<DWORD> half_transparent(count * side * side, 0x80206040);
    const HBITMAP strip = CreateBitmap(count * side, side, 1, 32, half_transparent.data());
    const HIMAGELIST pictures = ImageList_Create(side, side, ILC_COLOR32, count, 0);
    ImageList_Add(pictures, strip, nullptr);
    DeleteObject(strip);
    return pictures;
}

static void show_bare_window_once()
{
    const HINSTANCE instance = GetModuleHandleA(nullptr);
    const HWND frame =
        CreateWindowA("STATIC", "", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, 0, 0, GetSystemMetrics(SM_CXSCREEN),
                      GetSystemMetrics(SM_CYSCREEN), nullptr, LoadMenuA(instance, "MENU_STANDARD"), instance, nullptr);
    constexpr int button_count = 28;
    TBBUTTON buttons[button_count] = {};
    for (int i = 0; i < button_count; ++i)
        buttons[i] = {i, i + 1, TBSTATE_ENABLED, BTNS_BUTTON, {}, 0, 0};
    const HWND toolbar = CreateToolbarEx(frame, WS_CHILD | WS_VISIBLE | TBSTYLE_FLAT, 1, 0, nullptr, 0, buttons,
                                         button_count, 16, 16, 16, 16, sizeof(TBBUTTON));
    const HIMAGELIST pictures = button_pictures(button_count);
    SendMessageA(toolbar, TB_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(pictures));
    const HWND faces = add_child(toolbar, "COMBOBOX", CBS_DROPDOWNLIST | CBS_SORT, {254, 1, 361, 300});
    EnumFontFamiliesA(GetDC(faces), nullptr, add_face, reinterpret_cast<LPARAM>(faces));
    const HWND sizes = add_child(toolbar, "COMBOBOX", CBS_DROPDOWNLIST, {362, 1, 404, 300});
    for (int points = 6; points <= 400; ++points)
        SendMessageA(sizes, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(std::to_string(points).c_str()));
    const HWND desk = add_child(frame, "STATIC", WS_VSCROLL | WS_HSCROLL, {0, 26, 1000, 700});
    add_child(desk, "STATIC", 0, {34, 34, 900, 600});
    add_child(frame, "STATIC", 0, {1000, 26, 1200, 700});
    add_child(frame, "STATIC", 0, {0, 700, 1200, 724});
    ShowWindow(frame, SW_SHOWMAXIMIZED);
    RedrawWindow(frame, nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW | RDW_ALLCHILDREN);
    painted_at_ms = now_ms();
    DestroyWindow(frame);
    ImageList_Destroy(pictures);
}

static double start_ms(void (*start)())
{
    const double begin = now_ms();
    start();
    return painted_at_ms - begin;
}

TEST(Start, IsNotMuchSlowerThanItsWindow)
{
    const TestFolder folder;
    for (const char* file : {"Quorvantel_Server.lib", "vorlagen\\Demostart.dv1", "vorlagen\\Demostart.png"})
        CopyFileA((built_program_folder() + file).c_str(), (folder / file).c_str(), FALSE);
    SetCurrentDirectoryA((folder / "").c_str());
    const std::string settings = folder / ("DIZOVO\\" + computer_name() + "\\");
    create_folders(settings);
    WritePrivateProfileStringA("ANFANG", "ANZEIGEN", "0", (settings + program_ini).c_str());

    InitCommonControls();
    watch_all_canvases();
    double bare = 1e9, program = 1e9;
    for (int i = 0; i < 40; ++i) {  // in turns, so that other programs disturb both alike
        bare = std::min(bare, start_ms(show_bare_window_once));
        program = std::min(program, start_ms(start_program_once));
    }
    printf("%-40s %9.2f ms\n%-40s %9.2f ms\n", "a window with the same controls", bare, "start to the painted label",
           program);
    EXPECT_LT(program, 1.5 * bare);
}
