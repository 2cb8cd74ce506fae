#include "ui/long_work.h"

#include <commctrl.h>

#include <utility>

#include "strings_main.h"
#include "support/clock.h"
#include "support/message.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

constexpr uint64_t quiet_ms = 300;  // shorter work shows no window

LongWork* LongWork::open_ = nullptr;

static constexpr DialogControl controls[] = {{IDCANCEL, txt::abbrechen}};
static constexpr DialogLook look = {.title = txt::bitte_warten, .controls = controls};

INT_PTR CALLBACK LongWork::procedure(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG)
        return ui_center_window(dialog), TRUE;
    if (message == WM_COMMAND && HIWORD(wparam) == BN_CLICKED)
        dialog_record<LongWork>(dialog).cancelled_ = true;
    return FALSE;
}

// All windows the user could reach, but not the one of the work itself.
static std::vector<HWND> lock_windows()
{
    std::vector<HWND> locked;
    auto lock = [](HWND window, LPARAM list) CALLBACK -> BOOL {
        if (IsWindowVisible(window) && IsWindowEnabled(window)) {
            EnableWindow(window, FALSE);
            reinterpret_cast<std::vector<HWND>*>(list)->push_back(window);
        }
        return TRUE;
    };
    EnumThreadWindows(GetCurrentThreadId(), lock, reinterpret_cast<LPARAM>(&locked));
    return locked;
}

// Since the last call, and even when something was typed before it that still waits. Held since then is not pressed.
static bool was_escape_pressed()
{
    static bool is_held = false;
    const SHORT state = GetAsyncKeyState(VK_ESCAPE);
    const bool was_held = std::exchange(is_held, state < 0);
    DWORD process = 0;
    GetWindowThreadProcessId(GetForegroundWindow(), &process);
    return state && !was_held && process == GetCurrentProcessId();
}

static bool is_program_ending()
{
    MSG message;
    return PeekMessageA(&message, nullptr, WM_QUIT, WM_QUIT, PM_NOREMOVE);
}

// The end of the program would come with any of them.
static bool take(MSG& message, HWND window, UINT first, UINT last)
{
    return !is_program_ending() && PeekMessageA(&message, window, first, last, PM_REMOVE);
}

// It was meant for the dialog before. What was typed behind other keys is text, and so is its Enter.
static void forget_enter()
{
    MSG key;
    while (PeekMessageA(&key, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_NOREMOVE) && key.wParam == VK_RETURN &&
           take(key, nullptr, WM_KEYFIRST, WM_KEYLAST)) {
    }
}

LongWork::LongWork(HWND owner, const UiText& what, const UiText& cancelled) : outer_(open_)
{
    if (outer_)
        return;
    open_ = this;
    focus_ = GetFocus();
    started_ms_ = asked_ms_ = clock_ms();
    locked_ = lock_windows();
    owner_window_ = owner;
    what_ = what.value, cancelled_text_ = cancelled.value;
    was_escape_pressed();  // that one has closed a dialog before, and may still be held
}

LongWork::~LongWork()
{
    if (outer_)
        return;
    open_ = nullptr;
    forget_enter();
    for (MSG message; take(message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST) ||
                      (cancelled_ && take(message, nullptr, WM_KEYFIRST, WM_KEYLAST));) {
    }
    for (HWND window : locked_)  // first, else the system gives the focus to another program
        EnableWindow(window, TRUE);
    if (window_)
        DestroyWindow(window_);
    if (focus_)  // else the user has been elsewhere, and may be back by now
        SetFocus(focus_);
    if (cancelled_ && !cancelled_text_.empty())
        ui_message(owner_window_, fill_in(cancelled_text_, {std::to_string(done_), std::to_string(total_)}));
}

void LongWork::tell(const UiText& what)
{
    if (outer_)
        return;
    what_ = what.value;
    if (window_)
        ui_set_text(window_, id_what, what_);
}

bool LongWork::cancelled() const { return outer_ ? outer_->cancelled() : cancelled_; }

void LongWork::ask_user()
{
    if (!window_ && clock_ms() - started_ms_ >= quiet_ms) {
        window_ = open_dialog(owner_window_, "WaitDlg1", procedure, this);
        ui_set_text(window_, id_what, what_);
        ShowWindow(window_, SW_SHOW);
    }
    if (window_ && total_ > 0) {
        ui_show(window_, id_of, true);
        SetDlgItemInt(window_, id_done, done_, FALSE);
        SetDlgItemInt(window_, id_total, total_, FALSE);
        SendDlgItemMessageA(window_, id_bar, PBM_SETRANGE32, 0, total_);
        SendDlgItemMessageA(window_, id_bar, PBM_SETPOS, done_, 0);
    }

    // Of all that waits only painting and what belongs to the work's own window. Clicks elsewhere meet locked windows,
    // and so the system forgets them; keys keep their turn.
    forget_enter();
    constexpr int most_messages = 50;  // a window that leaves its painting undone asks for ever
    MSG message;
    for (int i = 0; i < most_messages &&
                    ((window_ && take(message, window_, WM_KEYLAST + 1, UINT_MAX)) ||
                     take(message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST) || take(message, nullptr, WM_PAINT, WM_PAINT));
         ++i)
        DispatchMessageA(&message);
    cancelled_ |= was_escape_pressed() || is_program_ending();
}

bool LongWork::go_on()
{
    if (outer_)
        return outer_->go_on();
    constexpr uint64_t pause_ms = 100;  // the user sees no delay, and the work loses no time by being asked often
    if (clock_ms() - asked_ms_ >= pause_ms) {
        ask_user();
        asked_ms_ = clock_ms();
    }
    return !cancelled_;
}

bool LongWork::go_on(int done, int total)
{
    done_ = done, total_ = total;
    return go_on();
}
