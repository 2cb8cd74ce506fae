// Stands in for the system's AVICAP32.DLL where there is no camera.
#include "media/capture_stand_in.h"
#include "media/test_film.h"

static CaptureStandIn state;
static std::string capture_file;
static LRESULT(CALLBACK* on_error)(HWND, int, LPCSTR);
static LPARAM user_data;

static void paint(HWND window)
{
    PAINTSTRUCT paint;
    HDC dc = BeginPaint(window, &paint);
    const LONG x = state.picture.cx / 2, y = state.picture.cy / 2;
    const struct {
        RECT area;
        COLORREF color;
    } fields[] = {{{0, 0, x, y}, RGB(255, 0, 0)},
                  {{x, 0, 2 * x, y}, RGB(0, 255, 0)},
                  {{0, y, x, 2 * y}, RGB(0, 0, 255)},
                  {{x, y, 2 * x, 2 * y}, RGB(255, 255, 255)}};
    for (const auto& [area, color] : fields) {
        HBRUSH brush = CreateSolidBrush(state.connected < 0 ? 0 : color);
        FillRect(dc, &area, brush);
        DeleteObject(brush);
    }
    EndPaint(window, &paint);
}

static LRESULT record(HWND window)
{
    state.calls += "record ";
    return write_film(capture_file, {.pictures = 5});
}

static LRESULT CALLBACK procedure(HWND window, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_PAINT:
        return paint(window), 0;
    case WM_CAP_SET_USER_DATA:
        user_data = lparam;
        return TRUE;
    case WM_CAP_GET_USER_DATA:
        return user_data;
    case WM_CAP_SET_CALLBACK_ERRORA:
        on_error = reinterpret_cast<decltype(on_error)>(lparam);
        return TRUE;
    case WM_CAP_DRIVER_CONNECT:
        if (static_cast<int>(wparam) >= state.drivers || static_cast<int>(wparam) == state.busy_driver)
            return FALSE;
        state.connected = static_cast<int>(wparam);
        InvalidateRect(window, nullptr, FALSE);
        return TRUE;
    case WM_CAP_DRIVER_DISCONNECT:
        state.connected = -1;
        return TRUE;
    case WM_CAP_DRIVER_GET_CAPS: {
        auto& abilities = *reinterpret_cast<CAPDRIVERCAPS*>(lparam);
        abilities.fHasOverlay = state.has_overlay;
        abilities.fHasDlgVideoFormat = abilities.fHasDlgVideoSource = TRUE;
        return TRUE;
    }
    case WM_CAP_GET_STATUS: {
        auto& status = *reinterpret_cast<CAPSTATUS*>(lparam);
        status.uiImageWidth = state.picture.cx;
        status.uiImageHeight = state.picture.cy;
        return TRUE;
    }
    case WM_CAP_SET_PREVIEW:
        state.calls += wparam ? "preview " : "";
        return TRUE;
    case WM_CAP_SET_OVERLAY:
        state.calls += wparam ? "overlay " : "";
        return TRUE;
    case WM_CAP_GRAB_FRAME_NOSTOP:
        state.calls += "grab ";
        return TRUE;
    case WM_CAP_DLG_VIDEOFORMAT:  // the user chooses half the size
        state.picture = {state.picture.cx / 2, state.picture.cy / 2};
        return TRUE;
    case WM_CAP_SET_SEQUENCE_SETUP:
        state.parameters = *reinterpret_cast<CAPTUREPARMS*>(lparam);
        return TRUE;
    case WM_CAP_FILE_SET_CAPTURE_FILEA:
        capture_file = reinterpret_cast<const char*>(lparam);
        return TRUE;
    case WM_CAP_FILE_ALLOCATE:
        if (!state.writes_files && on_error)
            on_error(window, 418, "Kein Platz auf dem Datenträger.");
        return state.writes_files;
    case WM_CAP_SEQUENCE:
        return record(window);
    }
    return DefWindowProcA(window, message, wparam, lparam);
}

extern "C" {

CaptureStandIn* capture_stand_in() { return &state; }

BOOL WINAPI capGetDriverDescriptionA(UINT index, LPSTR name, int name_size, LPSTR version, int version_size)
{
    if (index >= static_cast<UINT>(state.drivers))
        return FALSE;
    lstrcpynA(name, index ? "Mikroskop" : "Kamera", name_size);
    lstrcpynA(version, "1.0", version_size);
    return TRUE;
}

HWND WINAPI capCreateCaptureWindowA(LPCSTR title, DWORD style, int x, int y, int width, int height, HWND parent, int id)
{
    WNDCLASSA window = {};
    window.lpfnWndProc = procedure;
    window.hInstance = GetModuleHandleA("avicap32.dll");
    window.lpszClassName = "TestCapture";
    RegisterClassA(&window);
    return CreateWindowExA(0, window.lpszClassName, title, style, x, y, width, height, parent,
                           reinterpret_cast<HMENU>(static_cast<INT_PTR>(id)), window.hInstance, nullptr);
}
}
