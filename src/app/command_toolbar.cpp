#include "app/command_toolbar.h"

#include <commctrl.h>

#include <vector>

#include "app/commands.h"
#include "app/menus.h"
#include "canvas/canvas_state.h"
#include "ui/help.h"

static constexpr int picture_px = 16;

HWND tb_create_command_toolbar(HWND parent, const ButtonPictures& pictures, std::span<const CommandButton> buttons)
{
    const HWND toolbar =
        CreateWindowExA(0, TOOLBARCLASSNAMEA, nullptr,
                        WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | TBSTYLE_FLAT | TBSTYLE_TOOLTIPS | CCS_NODIVIDER |
                            CCS_NORESIZE | CCS_NOPARENTALIGN,
                        0, 0, 0, 0, parent, reinterpret_cast<HMENU>(1), GetModuleHandleA(nullptr), nullptr);
    SendMessageA(toolbar, TB_BUTTONSTRUCTSIZE, sizeof(TBBUTTON), 0);
    SendMessageA(toolbar, TB_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(pictures.usual.get()));
    SendMessageA(toolbar, TB_SETDISABLEDIMAGELIST, 0, reinterpret_cast<LPARAM>(pictures.greyed.get()));
    SendMessageA(toolbar, TB_SETPADDING, 0, MAKELPARAM(button_width_px - picture_px, button_height_px - picture_px));
    SendMessageA(toolbar, TB_SETBUTTONSIZE, 0, MAKELPARAM(button_width_px, button_height_px));

    std::vector<TBBUTTON> all;
    for (const CommandButton& button : buttons) {
        TBBUTTON added = {};
        added.iBitmap = button.picture;
        added.idCommand = button.command;
        added.fsState = TBSTATE_ENABLED;
        added.fsStyle = button.command ? BTNS_BUTTON : BTNS_SEP;
        all.push_back(added);
    }
    SendMessageA(toolbar, TB_ADDBUTTONSA, all.size(), reinterpret_cast<LPARAM>(all.data()));

    constexpr int widest_tooltip_px = 400;  // only then do tooltips break their lines
    const auto tooltips = reinterpret_cast<HWND>(SendMessageA(toolbar, TB_GETTOOLTIPS, 0, 0));
    SendMessageA(tooltips, TTM_SETMAXTIPWIDTH, 0, widest_tooltip_px);
    SetWindowLongPtrA(tooltips, GWL_STYLE, GetWindowLongPtrA(tooltips, GWL_STYLE) | TTS_ALWAYSTIP);
    return toolbar;
}

void tb_show_command_states(HWND toolbar)
{
    constexpr BYTE shown_states = TBSTATE_ENABLED | TBSTATE_CHECKED;
    const bool asks_for_help = g_canvas.mode == ToolMode::help_pointer;  // which greyed buttons have too
    const LRESULT count = SendMessageA(toolbar, TB_BUTTONCOUNT, 0, 0);
    for (LRESULT i = 0; i < count; ++i) {
        TBBUTTON button = {};
        SendMessageA(toolbar, TB_GETBUTTON, i, reinterpret_cast<LPARAM>(&button));
        const int command = button.idCommand;
        if (!command)
            continue;
        const BYTE state = (asks_for_help || app_command_available(command) ? TBSTATE_ENABLED : 0) |
                           (app_command_checked(command) ? TBSTATE_CHECKED : 0);
        if (state != (button.fsState & shown_states))
            SendMessageA(toolbar, TB_SETSTATE, command, state);
    }
}

void tb_play_movie(const NMHDR& note)
{
    if (note.code != NM_RCLICK || !help_has_movies())
        return;
    const int number = static_cast<int>(reinterpret_cast<const NMMOUSE&>(note).dwItemSpec);
    if (const Command* command = app_find_command(number); command && *command->movie)
        help_play_video(note.hwndFrom, command->movie);
}

bool tb_set_help_cursor()
{
    if (g_canvas.mode != ToolMode::help_pointer)
        return false;
    SetCursor(LoadCursorA(nullptr, IDC_HELP));
    return true;
}
