#include "app/command_toolbar.h"

#include "app/commands.h"
#include "app/menus.h"
#include "canvas/canvas_state.h"
#include "ui/help.h"

std::vector<CommandButton> tb_command_buttons(std::span<const int> commands)
{
    std::vector<CommandButton> buttons;
    for (const int command : commands)
        buttons.push_back({command, app_command_picture(command).value_or(0)});
    return buttons;
}

ButtonPictures tb_load_command_pictures() { return ui_load_button_pictures("BAR_COMMAND"); }

static std::optional<CommandState> state_of(int command)
{
    return CommandState{app_command_available(command), app_command_checked(command)};
}

void tb_show_command_states(HWND toolbar) { ui_show_button_states(toolbar, state_of); }

void tb_play_movie(const NMHDR& note)
{
    if (note.code != NM_RCLICK || !help_has_movies())
        return;
    const int number = static_cast<int>(reinterpret_cast<const NMMOUSE&>(note).dwItemSpec);
    if (const Command* command = app_find_command(number); command && command->movie)
        help_play_video(note.hwndFrom, command->movie);
}

bool tb_set_help_cursor()
{
    if (g_canvas.tool.mode != ToolMode::help_pointer)
        return false;
    SetCursor(LoadCursorA(nullptr, IDC_HELP));
    return true;
}
