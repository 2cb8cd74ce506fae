#pragma once
#include <windows.h>

// The hourglass while something takes its time.
class WaitCursor {
public:
    WaitCursor() : before_(SetCursor(LoadCursor(nullptr, IDC_WAIT))) {}
    ~WaitCursor() { SetCursor(before_); }
    WaitCursor(const WaitCursor&) = delete;
    WaitCursor& operator=(const WaitCursor&) = delete;

private:
    HCURSOR before_;
};
