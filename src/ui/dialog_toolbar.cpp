#include "ui/dialog_toolbar.h"

#include <string>
#include <vector>

#include "support/text.h"
#include "ui/help.h"

static constexpr int toolbar_id = 9, toolbar_height_px = 25;

static TBBUTTON button_at(HWND toolbar, int index)
{
    TBBUTTON button = {};
    SendMessageA(toolbar, TB_GETBUTTON, index, reinterpret_cast<LPARAM>(&button));
    return button;
}

// The next button that can be pressed; none: the one before stays.
static void go_on(HWND toolbar, int step)
{
    const int count = static_cast<int>(SendMessageA(toolbar, TB_BUTTONCOUNT, 0, 0));
    for (int i = static_cast<int>(SendMessageA(toolbar, TB_GETHOTITEM, 0, 0)) + step; i >= 0 && i < count; i += step) {
        const TBBUTTON button = button_at(toolbar, i);
        if (!(button.fsStyle & BTNS_SEP) && (button.fsState & TBSTATE_ENABLED)) {
            SendMessageA(toolbar, TB_SETHOTITEM, i, 0);
            return;
        }
    }
}

static void press(HWND toolbar)
{
    const int hot = static_cast<int>(SendMessageA(toolbar, TB_GETHOTITEM, 0, 0));
    if (hot >= 0)
        PostMessageA(GetParent(toolbar), WM_COMMAND, button_at(toolbar, hot).idCommand,
                     reinterpret_cast<LPARAM>(toolbar));
}

// With the Tab key one comes to the whole toolbar, with the arrows to its buttons; Enter and space press them.
static LRESULT CALLBACK toolbar_keys(HWND toolbar, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    switch (message) {
    case WM_GETDLGCODE: {
        const auto* key = reinterpret_cast<const MSG*>(lparam);
        return key && key->wParam == VK_RETURN ? DLGC_WANTALLKEYS : DLGC_WANTARROWS;
    }
    case WM_SETFOCUS:
        SendMessageA(toolbar, TB_SETHOTITEM, static_cast<WPARAM>(-1), 0);
        go_on(toolbar, 1);
        return 0;
    case WM_KILLFOCUS:
        SendMessageA(toolbar, TB_SETHOTITEM, static_cast<WPARAM>(-1), 0);
        return 0;
    case WM_KEYDOWN:
        if (wparam == VK_LEFT || wparam == VK_RIGHT)
            go_on(toolbar, wparam == VK_LEFT ? -1 : 1);
        else if (wparam == VK_RETURN || wparam == VK_SPACE)
            press(toolbar);
        return 0;
    }
    return DefSubclassProc(toolbar, message, wparam, lparam);
}

DialogToolbar ui_add_toolbar(HWND dialog, const char* pictures, int texts, std::span<const ToolbarButton> buttons)
{
    RECT room;
    GetClientRect(dialog, &room);
    DialogToolbar toolbar;
    toolbar.window = CreateWindowExA(0, TOOLBARCLASSNAMEA, nullptr,
                                     WS_CHILD | WS_VISIBLE | WS_TABSTOP | TBSTYLE_FLAT | TBSTYLE_LIST | CCS_NODIVIDER |
                                         CCS_NORESIZE | CCS_NOPARENTALIGN,
                                     0, 0, room.right, toolbar_height_px, dialog, reinterpret_cast<HMENU>(toolbar_id),
                                     GetModuleHandleA(nullptr), nullptr);
    toolbar.pictures = ui_load_picture_list(pictures);
    SendMessageA(toolbar.window, TB_BUTTONSTRUCTSIZE, sizeof(TBBUTTON), 0);
    SendMessageA(toolbar.window, TB_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(toolbar.pictures.get()));

    const std::string list = ui_string(texts) + std::string(2, '\0');
    SendMessageA(toolbar.window, TB_ADDSTRINGA, 0, reinterpret_cast<LPARAM>(list.c_str()));
    std::vector<TBBUTTON> all;
    for (const ToolbarButton& button : buttons) {
        if (button.command == movie_button && !help_has_movies())
            continue;
        TBBUTTON added = {};
        added.idCommand = button.command;
        added.fsState = TBSTATE_ENABLED;
        added.fsStyle = button.command ? BTNS_BUTTON | BTNS_AUTOSIZE : BTNS_SEP;
        added.iBitmap = button.picture;
        added.iString = button.text;
        all.push_back(added);
    }
    SendMessageA(toolbar.window, TB_ADDBUTTONSA, all.size(), reinterpret_cast<LPARAM>(all.data()));
    SetWindowSubclass(toolbar.window, toolbar_keys, 0, 0);
    return toolbar;
}
