#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

#include "kits/imaging/dib.h"

// Cameras with a capture driver of Video for Windows.

struct CameraDriver {
    int index;
    std::string name;  // with its version
};
std::vector<CameraDriver> vid_find_drivers();

struct Recording {
    std::string file;
    int frame_usec;                   // from one picture to the next
    uint32_t reserved_bytes;          // on the disk, before it starts
    std::optional<int> most_seconds;  // none: until the user stops it
    bool with_sound;
};
int vid_fps_to_usec(const std::string& frames_per_second);  // 15 frames when that is no rate

// What a camera sees, in a window of its own that lies in another one. Without a driver it stays black.
class Camera {
public:
    explicit Camera(HWND frame);
    ~Camera();
    Camera(const Camera&) = delete;
    Camera& operator=(const Camera&) = delete;

    bool connect(int driver);  // false: there is none, or another program uses it
    void disconnect();
    std::optional<int> driver() const { return driver_; }

    // The driver draws on the screen itself (overlay), or its pictures are copied there (preview).
    bool has_overlay() const { return has_overlay_; }
    void show(bool as_overlay);

    SIZE picture_size() const;  // 0 without a driver
    void resize(SIZE size);     // what has no room is cut off
    void fit_into(SIZE room);   // the whole picture, smaller when it has to be
    void set_visible(bool visible) { ShowWindow(window_, visible ? SW_SHOWNA : SW_HIDE); }
    Dib picture();  // as it is seen now

    // The driver's own dialogs; true when the user changed something.
    bool choose_format();
    bool choose_source();
    void choose_compression();

    // Returns at the end of the recording, or tells in a sentence what went wrong.
    std::optional<std::string> record(const Recording& recording);
    void stop_recording();

private:
    LRESULT ask(UINT message, WPARAM value = 0, LPARAM data = 0) const;
    static LRESULT CALLBACK on_error(HWND window, int number, LPCSTR text);

    HWND window_ = nullptr;
    std::optional<int> driver_;
    bool has_overlay_ = false, has_format_dialog_ = false, has_source_dialog_ = false;
    std::string error_;  // the driver's last one
};
