#include "app/menus.h"

#include <shlwapi.h>

#include <string_view>
#include <utility>

#include "app/commands.h"
#include "doc/recent_files.h"
#include "support/settings.h"
#include "support/shown_path.h"
#include "ui/command_bars.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

static MenuPicture menu_picture(int number)
{
    const auto cell = app_command_picture(number);
    return cell ? MenuPicture{"MENU_COMMAND", *cell} : MenuPicture{};
}

static constexpr int first_recent_file = command_recent_file_1,
                     recent_files_end = 279;  // the latter is the empty item behind them

// What is too long for the screen is left out of the middle: the name of the file counts.
static std::string menu_text_of_path(const std::string& path)
{
    constexpr int most_characters = 100;
    char shown[most_characters + 1];
    PathCompactPathExA(shown, path.c_str(), sizeof shown, 0);
    std::string text;
    for (const char* letter = shown; *letter; ++letter)
        text.append(*letter == '&' ? 2 : 1, *letter);  // a single one would underline the next letter
    return text;
}

static void fill_recent_files(HMENU popup)
{
    for (int i = 0; i < max_recent_files; ++i)
        DeleteMenu(popup, first_recent_file + i, MF_BYCOMMAND);
    const auto files = doc_recent_files();
    for (int i = 0; i < max_recent_files; ++i)
        if (!files[i].empty()) {
            const std::string text =
                (i < 9 ? " " : "") + std::to_string(i + 1) + ". " + menu_text_of_path(shown_path(files[i]));
            InsertMenuA(popup, recent_files_end, MF_BYCOMMAND | MF_STRING, first_recent_file + i, text.c_str());
        }
}

void app_leave_out_missing_pages(HMENU menu)
{
    if (ini_read("Homepage", "Seite").empty())
        DeleteMenu(menu, command_home_page, MF_BYCOMMAND);
    if (ini_read("Zor", "email").empty())
        DeleteMenu(menu, command_send_to_support, MF_BYCOMMAND);
}

static HACCEL command_keys()
{
    static const HACCEL keys = LoadAcceleratorsA(GetModuleHandleA(nullptr), "MYACCELS");
    return keys;
}

static int acting_command(int number)
{
    const Command* acting = app_find_acting(number);
    return acting ? acting->number : number;
}

static bool key_asks = false;

void app_prepare_popup(HMENU popup)
{
    const bool by_key = std::exchange(key_asks, false);  // its command may open a menu
    if (GetMenuState(popup, recent_files_end, MF_BYCOMMAND) != static_cast<UINT>(-1) &&
        GetMenuItemID(popup, GetMenuItemCount(popup) - 1) == recent_files_end)
        fill_recent_files(popup);

    const auto state_of = [=](int number) -> std::optional<CommandState> {
        return CommandState{app_command_available(number, by_key), app_command_checked(number)};
    };
    ui_show_menu_states(popup, state_of, menu_picture);
    ui_show_menu_keys(popup, command_keys(), acting_command);
}

// A box that takes letters, such as that for the size of a font, also takes the keys with which they are edited.
static bool edits_in_box(const MSG& message)
{
    constexpr std::string_view editing = "ACVXZ\b";
    const bool with_both = GetKeyState(VK_CONTROL) < 0 && GetKeyState(VK_MENU) < 0;  // those are other commands
    return !with_both && editing.find(static_cast<char>(message.wParam)) != editing.npos &&
           SendMessageW(message.hwnd, WM_GETDLGCODE, 0, 0) & DLGC_WANTCHARS;
}

bool app_run_command_of_key(MSG& message)
{
    if (message.wParam == VK_DELETE || edits_in_box(message))
        return false;
    key_asks = true;
    const bool is_command = TranslateAcceleratorA(g_hwnd_main, command_keys(), &message);
    key_asks = false;
    return is_command;
}

void app_show_context_menu(POINT screen)
{
    static const HMENU object_menu = LoadMenuA(GetModuleHandleA(nullptr), "IDR_MENU1");
    SetForegroundWindow(g_hwnd_main);
    TrackPopupMenu(GetSubMenu(object_menu, 0), TPM_RIGHTBUTTON, screen.x, screen.y, 0, g_hwnd_main, nullptr);
    PostMessageA(g_hwnd_main, WM_NULL, 0, 0);
}
