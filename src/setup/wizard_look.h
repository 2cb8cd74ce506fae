#pragma once
#include <windows.h>
#include <commctrl.h>

#include <optional>
#include <string>

#include "support/text.h"
#include "ui/wait_cursor.h"

// How the pages of the installer and of the uninstaller look: a picture on the left (id_side_picture), beside it a
// white strip with the title, which is the text of the page's own window.

// What every page does. Without a result the message is the page's own.
std::optional<INT_PTR> wizard_page(HWND page, UINT message, WPARAM wparam, LPARAM lparam);
void wizard_page_title(HWND page, const UiText& title);

inline UINT notice_code(UINT message, LPARAM lparam)
{
    return message == WM_NOTIFY ? reinterpret_cast<NMHDR*>(lparam)->code : 0;
}

// Shows which file is worked on and a green strip that grows, on a page with controls for them. As long as it lives the
// wizard cannot be left. Without a page it shows nothing.
class FileProgress {
public:
    FileProgress(HWND page, int strip, int name, int files);
    ~FileProgress();
    FileProgress(const FileProgress&) = delete;
    FileProgress& operator=(const FileProgress&) = delete;
    void show(const std::string& name);
    void file_done();
    void all_done();

private:
    WaitCursor wait_;
    HWND page_, strip_;
    int name_;
    double position_ = 3, step_ = 0;  // in pixels
};

// The window behind the wizard, which covers the screen. With a procedure it is drawn by that.
struct Ground {
    const char* window_class;
    UiText title;
    int icon;
    COLORREF color;
    WNDPROC procedure = DefWindowProcA;
    void* record = nullptr;  // its GWLP_USERDATA
};
HWND open_ground(const Ground& ground);  // nullptr when there is no room for it

inline std::string system_path(UINT(WINAPI* get)(LPSTR, UINT))  // GetWindowsDirectory and its like
{
    char path[MAX_PATH] = "";
    get(path, sizeof path);
    return path;
}
