#include "ui/dialog_toolbar.h"

#include <gtest/gtest.h>

#include "strings_main.h"

TEST(DialogToolbar, IsUsedByKeys)
{
    HWND dialog =
        CreateWindowA("STATIC", "", WS_POPUP | WS_VISIBLE, 0, 0, 400, 100, nullptr, nullptr, nullptr, nullptr);
    constexpr ToolbarButton buttons[] = {{1000, 0, 0}, {}, {1003, 3, 3}, {1004, 4, 4}};
    const DialogToolbar toolbar =
        ui_add_toolbar(dialog, MAKEINTRESOURCEA(407), txt::speichern_drucken_uebernehmen, buttons);
    SendMessageA(toolbar.window, TB_ENABLEBUTTON, 1003, FALSE);

    const auto pressed = [&](std::initializer_list<int> keys) {
        SetFocus(nullptr);
        SetFocus(toolbar.window);
        for (const int key : keys)
            SendMessageA(toolbar.window, WM_KEYDOWN, key, 0);
        MSG message = {};
        PeekMessageA(&message, dialog, WM_COMMAND, WM_COMMAND, PM_REMOVE);
        return static_cast<int>(message.wParam);
    };
    EXPECT_EQ(pressed({VK_RETURN}), 1000);
    EXPECT_EQ(pressed({VK_RIGHT, VK_SPACE}), 1004);  // past the line and the greyed one
    EXPECT_EQ(pressed({VK_RIGHT, VK_RIGHT, VK_LEFT, VK_LEFT, VK_RETURN}), 1000);
    DestroyWindow(dialog);
}
