#include "app/main_frame.h"

#include "app/commands.h"
#include "canvas/canvas_state.h"
#include "canvas/work_windows.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/undo.h"
#include "strings_main.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/questions.h"

static constexpr const char* frame_class = "LURDO:MAIN";

void app_update_title()
{
    const std::string name = g_open.path.empty() ? ui_string(txt::unbekannt) : app_get_file_name(g_open.path);
    SetWindowTextA(g_hwnd_main, ("Quorvantel Server Demo - " + name).c_str());
}

bool app_confirm_discard()
{
    if (!g_open.modified || !doc_any_elements(g_open.document))
        return true;
    const Answer answer = ui_ask_yes_no_cancel(g_hwnd_main, txt::moechten_sie_abspeichern, txt::speichern_10800);
    if (answer == Answer::yes)
        app_run_command(288);
    return answer == Answer::no || (answer == Answer::yes && !g_open.modified);
}

static void save_window_geometry(HWND frame)
{
    WINDOWPLACEMENT placement = {};
    placement.length = sizeof placement;
    GetWindowPlacement(frame, &placement);
    const RECT& place = placement.rcNormalPosition;
    ini_write("Main", "Maximized", IsZoomed(frame) ? 1 : 0);
    ini_write("Main", "X", place.left);
    ini_write("Main", "Y", place.top);
    ini_write("Main", "W", place.right - place.left);
    ini_write("Main", "H", place.bottom - place.top);
}

static LRESULT CALLBACK LurdoMainProc(HWND frame, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_SIZE:
        if (wparam != SIZE_MINIMIZED)
            canvas_frame_resized(LOWORD(lparam), HIWORD(lparam));
        return 0;
    case WM_COMMAND:
        app_run_command(LOWORD(wparam));
        return 0;
    case WM_CLOSE:
        if (app_confirm_discard()) {
            save_window_geometry(frame);
            DestroyWindow(frame);
        }
        return 0;
    case WM_DESTROY:
        undo_clear_all();
        PostQuitMessage(0);
        return 0;
    }
    return DefWindowProcA(frame, message, wparam, lparam);
}

void app_register_frame_class(HINSTANCE instance)
{
    WNDCLASSA frame = {};
    frame.lpfnWndProc = LurdoMainProc;
    frame.hInstance = instance;
    frame.hIcon = LoadIconA(instance, MAKEINTRESOURCEA(1));
    frame.hCursor = LoadCursorA(nullptr, IDC_ARROW);
    frame.hbrBackground = reinterpret_cast<HBRUSH>(COLOR_BTNFACE + 1);
    frame.lpszMenuName = "MENU_STANDARD";
    frame.lpszClassName = frame_class;
    RegisterClassA(&frame);
}

HWND app_create_main_frame(HINSTANCE instance)
{
    const int width = ini_read_int("Main", "W"), height = ini_read_int("Main", "H");
    g_hwnd_main = CreateWindowExA(
        0, frame_class, "", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, std::max(ini_read_int("Main", "X"), 0),
        std::max(ini_read_int("Main", "Y"), 0), width > 0 ? width : GetSystemMetrics(SM_CXSCREEN),
        height > 0 ? height : GetSystemMetrics(SM_CYFULLSCREEN), nullptr, nullptr, instance, nullptr);
    canvas_create_windows(g_hwnd_main);
    app_update_title();
    return g_hwnd_main;
}
