#pragma once
#include <windows.h>

#include <vector>

#include "support/text.h"

// Loading, printing and other long work. While it lives the program's windows are locked; each call shows how far it
// is and lets only painting and its own "Abbrechen" through. Esc cancels too. Enter does not, since it mostly is still
// held from the dialog that began the work, and is forgotten like clicks on other windows; what is typed keeps its
// turn. Work inside such work joins the outer one's window.
class LongWork {
public:
    // When the user has cancelled, its end tells him what was done and what was not: `cancelled`, with the numbers of
    // what is done and of all in place of its first two "%d". Empty: the caller does.
    LongWork(HWND owner, const UiText& what, const UiText& cancelled = "");
    ~LongWork();
    LongWork(const LongWork&) = delete;
    LongWork& operator=(const LongWork&) = delete;

    void tell(const UiText& what);
    bool go_on();                     // false once the user has cancelled; call it often
    bool go_on(int done, int total);  // the same, and shows "done von total"
    bool cancelled() const;

private:
    void ask_user();  // shows how far the work is and looks whether he cancels it
    static INT_PTR CALLBACK procedure(HWND, UINT, WPARAM, LPARAM);

    static LongWork* open_;
    LongWork* outer_;
    HWND owner_window_ = nullptr, focus_ = nullptr;
    HWND window_ = nullptr;  // made when the work has lasted long enough to show it
    std::string what_, cancelled_text_;
    int done_ = 0, total_ = 0;
    std::vector<HWND> locked_;
    uint64_t started_ms_ = 0, asked_ms_ = 0;
    bool cancelled_ = false;
};
