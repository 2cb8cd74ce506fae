#include "ui/quick_clicks.h"

#include <gtest/gtest.h>

static HWND window(const char* window_class, const char* text)
{
    return CreateWindowA(window_class, text, WS_POPUP | WS_VISIBLE, 0, 0, 50, 20, nullptr, nullptr, nullptr, nullptr);
}

static bool arrives(HWND window, UINT click)
{
    PostMessageA(window, click, MK_LBUTTON, 0);
    MSG read = {};
    PeekMessageA(&read, window, click, click, PM_REMOVE);
    return read.message == click;
}

TEST(QuickClicks, LeadQuicklyThroughPages)
{
    ui_watch_quick_clicks();
    const HWND dialog = window("STATIC", "");
    constexpr int id_next = 5;
    const HWND next = CreateWindowA("BUTTON", "&Nächste", WS_CHILD | WS_VISIBLE, 0, 0, 50, 20, dialog,
                                    reinterpret_cast<HMENU>(id_next), nullptr, nullptr);
    EXPECT_FALSE(arrives(next, WM_LBUTTONDBLCLK));
    ui_take_each_click(dialog, id_next);
    EXPECT_TRUE(arrives(next, WM_LBUTTONDBLCLK));
    DestroyWindow(dialog);
}

TEST(QuickClicks, TheSecondOneCountsOnlyWhereItWasMeant)
{
    ui_watch_quick_clicks();
    const HWND all = window("BUTTON", "&Alle"), larger = window("BUTTON", "+"), text = window("STATIC", "Alle");
    EXPECT_FALSE(arrives(all, WM_LBUTTONDBLCLK));
    EXPECT_TRUE(arrives(larger, WM_LBUTTONDBLCLK));
    EXPECT_TRUE(arrives(text, WM_LBUTTONDBLCLK));

    EXPECT_TRUE(arrives(all, WM_LBUTTONDOWN));
    EXPECT_TRUE(arrives(text, WM_LBUTTONDOWN)) << "both windows are there";
    DestroyWindow(text);
    EXPECT_FALSE(arrives(larger, WM_NCLBUTTONDOWN)) << "its X lay under that of the closed one";
    EXPECT_TRUE(arrives(larger, WM_NCLBUTTONDOWN));
    EnableWindow(larger, false);  // as by the question that it asks
    EXPECT_FALSE(arrives(all, WM_LBUTTONDOWN));
    DestroyWindow(larger);
    DestroyWindow(all);
}
