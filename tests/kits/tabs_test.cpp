#include "kits/tabs/tabs.h"

#include <commctrl.h>
#include <gtest/gtest.h>

#include <tuple>
#include <vector>

using Told = std::vector<std::tuple<UINT, int, int>>;
static Told told;

static LRESULT CALLBACK keep_told(HWND window, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == tab_left || message == tab_activated)
        told.emplace_back(message, static_cast<int>(wparam), static_cast<int>(lparam));
    return DefWindowProcA(window, message, wparam, lparam);
}

struct Tabs : testing::Test {
    Tabs()
    {
        SetWindowLongPtrA(parent, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(keep_told));
        told.clear();
    }
    ~Tabs() override { DestroyWindow(parent); }

    static constexpr const char* captions[] = {" EAN 13", " CODE 39", " UPC A"};
    HWND parent =
        CreateWindowA("STATIC", "", WS_POPUP | WS_VISIBLE, 0, 0, 400, 300, nullptr, nullptr, nullptr, nullptr);
    HWND tabs = tabs_create(parent, 200, captions);
    HWND control = FindWindowExA(tabs, nullptr, WC_TABCONTROLA, nullptr);
};

TEST_F(Tabs, LeaveTheKeysToThePageAfterAClick)
{
    tabs_activate(tabs, 1);
    SetFocus(parent);
    SendMessageA(control, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(15, 10));
    EXPECT_EQ(tabs_active(tabs), 0);
    EXPECT_FALSE(tabs_have_focus(tabs));
}

TEST_F(Tabs, TellTheirParentWhichTabGoesAndWhichComes)
{
    tabs_activate(tabs, 1);
    tabs_activate(tabs, 1);
    tabs_activate(tabs, 3);  // there is none
    SetFocus(control);
    SendMessageA(control, WM_KEYDOWN, VK_RIGHT, 1);
    EXPECT_EQ(told, (Told{{tab_activated, 1, -1}, {tab_left, 1, 2}, {tab_activated, 2, 1}}));
    EXPECT_EQ(tabs_active(tabs), 2);

    MoveWindow(tabs, 0, 0, 300, 200, TRUE);
    const RECT page = tabs_page_area(tabs);
    RECT caption;
    SendMessageA(control, TCM_GETITEMRECT, 2, reinterpret_cast<LPARAM>(&caption));
    EXPECT_GE(page.top, caption.bottom);
    EXPECT_LE(page.bottom, 200);
    EXPECT_LE(page.right, 300);
}

TEST_F(Tabs, AreTurnedByKeysFromWithinAPage)
{
    const HWND field = CreateWindowA("EDIT", "", WS_CHILD, 0, 0, 9, 9, tabs, nullptr, nullptr, nullptr);
    tabs_activate(tabs, 2);
    BYTE held[256] = {};
    EXPECT_FALSE(tabs_turn_page({field, WM_KEYDOWN, VK_TAB, 1, 0, {}}));
    held[VK_CONTROL] = 0x80;
    SetKeyboardState(held);
    EXPECT_TRUE(tabs_turn_page({field, WM_KEYDOWN, VK_TAB, 1, 0, {}}));
    EXPECT_EQ(tabs_active(tabs), 0);
    EXPECT_TRUE(tabs_turn_page({field, WM_KEYDOWN, VK_PRIOR, 1, 0, {}}));
    EXPECT_EQ(tabs_active(tabs), 2);
    EXPECT_FALSE(tabs_turn_page({parent, WM_KEYDOWN, VK_TAB, 1, 0, {}}));
    held[VK_CONTROL] = 0;
    SetKeyboardState(held);
}
