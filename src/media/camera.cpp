#include "media/camera.h"

#include <vfw.h>

#include <algorithm>

#include "kits/imaging/dib_conversion.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/text.h"

// Windows of today may come without it.
struct CaptureLibrary {
    decltype(&capCreateCaptureWindowA) create_window = nullptr;
    decltype(&capGetDriverDescriptionA) describe_driver = nullptr;
};

static const CaptureLibrary& capture_library()
{
    static const CaptureLibrary library = [] {
        const HMODULE module = LoadLibraryA("avicap32.dll");
        const auto create = GetProcAddress(module, "capCreateCaptureWindowA"),
                   describe = GetProcAddress(module, "capGetDriverDescriptionA");
        if (!create || !describe)
            return CaptureLibrary{};
        return CaptureLibrary{reinterpret_cast<decltype(&capCreateCaptureWindowA)>(create),
                              reinterpret_cast<decltype(&capGetDriverDescriptionA)>(describe)};
    }();
    return library;
}

std::vector<CameraDriver> vid_find_drivers()
{
    constexpr int most_drivers = 10;
    std::vector<CameraDriver> drivers;
    char name[160], version[80];
    for (int i = 0; i < most_drivers && capture_library().describe_driver; ++i)
        if (capture_library().describe_driver(i, name, sizeof name, version, sizeof version))
            drivers.push_back({i, *version ? std::string(name) + ", " + version : name});
    return drivers;
}

int vid_fps_to_usec(const std::string& frames_per_second)
{
    constexpr int usual_usec = 66666, most_usec = 1'000'000'000;
    const double rate = decimal_value(frames_per_second);
    return rate < 0.0001 ? usual_usec : static_cast<int>(std::min<double>(1'000'000 / rate + 0.5, most_usec));
}

Camera::Camera(HWND frame)
{
    if (capture_library().create_window)
        window_ =
            capture_library().create_window("My Own Capture Window", WS_CHILD | WS_VISIBLE, 0, 0, 160, 120, frame, 0);
    ask(WM_CAP_SET_USER_DATA, 0, reinterpret_cast<LPARAM>(this));
    ask(WM_CAP_SET_CALLBACK_ERRORA, 0, reinterpret_cast<LPARAM>(on_error));
}

Camera::~Camera()
{
    disconnect();
    DestroyWindow(window_);
}

LRESULT CALLBACK Camera::on_error(HWND window, int number, LPCSTR text)
{
    if (auto* camera = reinterpret_cast<Camera*>(SendMessageA(window, WM_CAP_GET_USER_DATA, 0, 0)))
        camera->error_ = number && text ? text : "";  // 0 takes the last one back
    return TRUE;
}

LRESULT Camera::ask(UINT message, WPARAM value, LPARAM data) const
{
    return window_ ? SendMessageA(window_, message, value, data) : 0;
}

bool Camera::connect(int driver)
{
    constexpr int preview_ms = 2;  // as often as there are pictures
    disconnect();
    if (!ask(WM_CAP_DRIVER_CONNECT, driver))
        return false;
    driver_ = driver;
    CAPDRIVERCAPS abilities = {};
    ask(WM_CAP_DRIVER_GET_CAPS, sizeof abilities, reinterpret_cast<LPARAM>(&abilities));
    has_overlay_ = abilities.fHasOverlay;
    has_format_dialog_ = abilities.fHasDlgVideoFormat;
    has_source_dialog_ = abilities.fHasDlgVideoSource;
    ask(WM_CAP_SET_PREVIEWRATE, preview_ms);
    show(has_overlay_);
    return true;
}

void Camera::disconnect()
{
    if (!driver_)
        return;
    ask(WM_CAP_DRIVER_DISCONNECT);
    driver_.reset();
    has_overlay_ = has_format_dialog_ = has_source_dialog_ = false;
}

void Camera::show(bool as_overlay)
{
    ask(as_overlay ? WM_CAP_SET_PREVIEW : WM_CAP_SET_OVERLAY, FALSE);
    ask(as_overlay ? WM_CAP_SET_OVERLAY : WM_CAP_SET_PREVIEW, TRUE);
}

SIZE Camera::picture_size() const
{
    CAPSTATUS status = {};
    if (!driver_ || !ask(WM_CAP_GET_STATUS, sizeof status, reinterpret_cast<LPARAM>(&status)))
        return {};
    return {static_cast<LONG>(status.uiImageWidth), static_cast<LONG>(status.uiImageHeight)};
}

void Camera::resize(SIZE size)
{
    SetWindowPos(window_, nullptr, 0, 0, size.cx, size.cy, SWP_NOZORDER | SWP_NOACTIVATE);
}

void Camera::fit_into(SIZE room)
{
    const SIZE picture = picture_size();
    if (!picture.cx || !picture.cy)
        return;
    const double scale = std::min({double(room.cx) / picture.cx, double(room.cy) / picture.cy, 1.0});
    ask(WM_CAP_SET_SCALE, scale < 1);
    resize({static_cast<LONG>(picture.cx * scale), static_cast<LONG>(picture.cy * scale)});
}

Dib Camera::picture()
{
    if (!driver_)
        return {};
    if (has_overlay_) {  // what the driver draws itself cannot be copied
        show(false);
        ask(WM_CAP_GRAB_FRAME_NOSTOP);
    }
    UpdateWindow(window_);
    RECT area;
    GetClientRect(window_, &area);
    const WindowDc dc(window_);
    const UniqueBitmap copy(CreateCompatibleBitmap(dc, area.right, area.bottom));
    {
        const MemoryDc memory(dc, copy.get());
        BitBlt(memory, 0, 0, area.right, area.bottom, dc, 0, 0, SRCCOPY);
    }
    return dib_from_bitmap(copy.get());
}

bool Camera::choose_format() { return has_format_dialog_ && ask(WM_CAP_DLG_VIDEOFORMAT); }
bool Camera::choose_source() { return has_source_dialog_ && ask(WM_CAP_DLG_VIDEOSOURCE); }
void Camera::choose_compression() { ask(WM_CAP_DLG_VIDEOCOMPRESSION); }

static CAPTUREPARMS capture_parameters(const Recording& recording)
{
    CAPTUREPARMS parameters = {};
    parameters.dwRequestMicroSecPerFrame = recording.frame_usec;
    parameters.fMakeUserHitOKToCapture = TRUE;
    parameters.wPercentDropForError = 10;
    parameters.dwIndexSize = 27000;
    parameters.fUsingDOSMemory = TRUE;
    parameters.wNumVideoRequested = 32;
    parameters.fCaptureAudio = recording.with_sound;
    parameters.wNumAudioRequested = 4;
    parameters.vKeyAbort = VK_ESCAPE;
    parameters.fAbortLeftMouse = parameters.fAbortRightMouse = TRUE;
    parameters.fLimitEnabled = recording.most_seconds.has_value();
    parameters.wTimeLimit = recording.most_seconds.value_or(0);
    parameters.dwMCIStartTime = 10000;
    parameters.dwMCIStopTime = 20000;
    parameters.wStepCaptureAverageFrames = 3;
    return parameters;
}

std::optional<std::string> Camera::record(const Recording& recording)
{
    CAPTUREPARMS parameters = capture_parameters(recording);
    show(has_overlay_);
    error_.clear();
    const bool is_ready = ask(WM_CAP_SET_SEQUENCE_SETUP, sizeof parameters, reinterpret_cast<LPARAM>(&parameters)) &&
                          ask(WM_CAP_FILE_SET_CAPTURE_FILEA, 0, reinterpret_cast<LPARAM>(recording.file.c_str())) &&
                          (!recording.reserved_bytes || ask(WM_CAP_FILE_ALLOCATE, 0, recording.reserved_bytes));
    if (is_ready)
        ask(WM_CAP_SEQUENCE);  // fails without an error when the user changed his mind
    else if (error_.empty())
        return ui_string(txt::die_videodatei_kann_nicht_angelegt) + "\n" + recording.file;
    return error_.empty() ? std::nullopt : std::optional(error_);
}

void Camera::stop_recording() { ask(WM_CAP_STOP); }
