#include "ui/dialog_toolbar.h"

#include <string>
#include <vector>

#include "support/text.h"
#include "ui/help.h"

static constexpr int movie_command = 2038, toolbar_id = 9, toolbar_height_px = 25;

DialogToolbar ui_add_toolbar(HWND dialog, const char* pictures, int texts, std::span<const ToolbarButton> buttons)
{
    DialogToolbar toolbar;
    toolbar.window = CreateWindowExA(
        0, TOOLBARCLASSNAMEA, nullptr,
        WS_CHILD | WS_VISIBLE | TBSTYLE_FLAT | TBSTYLE_LIST | CCS_NODIVIDER | CCS_NORESIZE | CCS_NOPARENTALIGN, 0, 0, 0,
        0, dialog, reinterpret_cast<HMENU>(toolbar_id), GetModuleHandleA(nullptr), nullptr);
    toolbar.pictures = ui_load_picture_list(pictures);
    SendMessageA(toolbar.window, TB_BUTTONSTRUCTSIZE, sizeof(TBBUTTON), 0);
    SendMessageA(toolbar.window, TB_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(toolbar.pictures.get()));

    const std::string list = ui_string(texts) + std::string(2, '\0');
    SendMessageA(toolbar.window, TB_ADDSTRINGA, 0, reinterpret_cast<LPARAM>(list.c_str()));
    std::vector<TBBUTTON> all;
    for (const ToolbarButton& button : buttons) {
        if (button.command == movie_command && !help_has_movies())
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
    ui_fit_toolbar(toolbar);
    return toolbar;
}

void ui_fit_toolbar(const DialogToolbar& toolbar)
{
    RECT room;
    GetClientRect(GetParent(toolbar.window), &room);
    MoveWindow(toolbar.window, 0, 0, room.right, toolbar_height_px, TRUE);
}
