#pragma once
#include <windows.h>

#include <optional>
#include <string>

// A push button or check box that paints itself: flat, and raised while the mouse is over it. The dialog that has some
// calls reflect first in its procedure.
class CHoverButton {
public:
    virtual ~CHoverButton() = default;

    void take_over(HWND button);  // until its window is destroyed
    void set_tooltip(const std::string& text);
    void set_cursor(HCURSOR cursor) { cursor_ = cursor; }

    // What a dialog is told about its buttons and they answer themselves. The dialog gets clicks as well.
    static std::optional<INT_PTR> reflect(UINT message, WPARAM wparam, LPARAM lparam);

    bool flat = true;  // otherwise it has its edge always
    bool draws_border = true;
    bool tracks_while_inactive = true;  // also when another program is in front

protected:
    virtual void draw_background(HDC dc, const RECT& area);
    virtual void draw_border(HDC dc, const RECT& area);

    HWND window_ = nullptr;
    bool hot_ = false, pressed_ = false, focused_ = false, disabled_ = false;

private:
    static LRESULT CALLBACK procedure(HWND button, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR,
                                      DWORD_PTR self);
    LRESULT handle(UINT message, WPARAM wparam, LPARAM lparam);
    void draw(const DRAWITEMSTRUCT& item);
    void draw_text(HDC dc, RECT area);
    void follow_mouse();
    void set_hot(bool hot);
    void check(bool checked);
    void leave_focus();

    HCURSOR cursor_ = nullptr;
    bool is_default_ = false, is_check_box_ = false, checked_ = false;
};
