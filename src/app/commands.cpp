#include "app/commands.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "app/command_steps.h"
#include "app/tool_windows.h"
#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/go_on_typing.h"
#include "canvas/mouse.h"
#include "canvas/selecting.h"
#include "geometry/selection.h"
#include "strings_main.h"
#include "ui/command_bars.h"
#include "ui/command_numbers.h"
#include "ui/help.h"
#include "ui/main_window.h"

static CommandLook look_of(int number)
{
    static constexpr CommandLook looks[] = {
#include "ui/command_looks.inc"
    };
    const auto* look = std::ranges::find(looks, number, &CommandLook::command);
    return look == std::end(looks) ? CommandLook{} : *look;
}

static const Command* row_of(int number)
{
    for (auto group : {file_commands, print_commands, settings_commands, edit_commands, view_commands, surface_commands,
                       insert_commands, text_commands, object_commands, change_commands, align_commands, table_commands,
                       help_commands, tool_window_commands})
        for (const Command& command : group)
            if (command.number == number)
                return &command;
    return nullptr;
}

const Command* app_find_acting(int number)
{
    const int other = look_of(number).acts_as;
    return row_of(other ? other : number);
}

const Command* app_find_command(int number)
{
    const Command* own = row_of(number);
    return own ? own : app_find_acting(number);
}

bool app_command_is_built(int number)
{
    const Command* acting = app_find_acting(number);
    return acting && acting->run;
}

std::optional<int> app_command_picture(int number)
{
    const int picture = look_of(number).picture;
    return picture < 0 ? std::nullopt : std::optional(picture);
}

int app_command_tooltip(int number) { return look_of(number).tooltip; }

// Shows page or movie when the user has asked for help on the next command.
static bool show_help_instead(const Command& command)
{
    const bool is_pointed_at = g_canvas.tool.mode == ToolMode::help_pointer;
    if (command.page && (is_pointed_at || help_request.page)) {
        help_show_topic(g_hwnd_main, is_pointed_at && command.pointer_page ? command.pointer_page : command.page);
        help_request.page = false;
        if (is_pointed_at)
            g_canvas.tool = {ToolMode::type_text};
        return true;
    }
    if (command.movie && help_request.movie) {
        help_request.movie = false;
        help_play_video(g_hwnd_main, command.movie);
        return true;
    }
    return false;
}

// A command may have left out members of a group that it does not suit. Whatever comes next is for all of them again.
// Dialogs run commands, too: those leave it to the one that has opened the dialog, which still is for some alone.
static void select_whole_groups()
{
    Selection whole = g_open.selection;
    geo_extend_selection_to_groups(g_open.document.elements(), whole);
    if (whole.size() > g_open.selection.size())
        canvas_select(std::move(whole));
}

void app_run_command(int number)
{
    const Command *command = app_find_command(number), *acting = app_find_acting(number);
    if (!command || g_canvas.commands_refused || show_help_instead(command->page ? *command : *acting))
        return;
    help_request = {};  // or a command that has no such help would leave it to the next one
    if (number == command_undo && canvas_take_press_back())
        return;
    canvas_drop_gesture();
    const auto typing = acting->traits & ends_typing ? std::nullopt : canvas_present_typing();
    const auto meant_text = app_meant_typed_text(acting->needed);
    if (acting->run && app_has_selected(acting->needed)) {
        static bool is_running = false;
        const bool is_within_another = std::exchange(is_running, true);
        acting->run(acting->number);
        is_running = is_within_another;
        if (!is_within_another)
            select_whole_groups();
    }
    tb_open_tool_window(acting->number);
    if (!typing)
        return;
    if (meant_text && g_open.selection == Selection{*meant_text} &&
        canvas_takes_letters(g_open.document.elements()[*meant_text]))
        canvas_select({});  // the next letter would replace it
    canvas_go_on_typing(*typing);
}
