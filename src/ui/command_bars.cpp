#include "ui/command_bars.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <string>
#include <tuple>
#include <vector>

#include "strings_main.h"
#include "support/text.h"

// Pictures live until the program ends: menus do not copy them.
static HBITMAP menu_picture(const MenuPicture& shown, bool greyed)
{
    constexpr int cell_px = 13;
    static std::map<std::tuple<std::string, int, bool>, UniqueBitmap> pictures;
    UniqueBitmap& picture = pictures[{shown.strip, shown.cell, greyed}];
    if (!picture)
        picture = ui_cut_picture(shown.strip, shown.cell, cell_px, GetSysColor(COLOR_MENU), greyed);
    return picture.get();
}

void ui_show_menu_states(HMENU popup, const CommandStates& state_of,
                         const std::function<MenuPicture(int command)>& picture_of)
{
    for (int i = 0; i < GetMenuItemCount(popup); i++) {
        const int command = static_cast<int>(GetMenuItemID(popup, i));
        const auto state = command > 0 ? state_of(command) : std::nullopt;
        if (!state)
            continue;  // a line or another popup, too
        MENUITEMINFOA item = {};
        item.cbSize = sizeof item;
        item.fMask = MIIM_STATE | MIIM_CHECKMARKS;
        item.fState = (state->is_available ? MFS_ENABLED : MFS_GRAYED) | (state->is_checked ? MFS_CHECKED : 0u);
        if (const MenuPicture picture = picture_of(command); picture.strip)
            item.hbmpUnchecked = menu_picture(picture, !state->is_available);
        SetMenuItemInfoA(popup, i, TRUE, &item);
    }
}

static std::string key_name(WORD key)
{
    switch (key) {
    case VK_DELETE:
        return ui_string(txt::taste_entf);
    case VK_OEM_PLUS:
        return "+";
    case VK_OEM_MINUS:
        return "-";
    case VK_OEM_102:
        return "<";
    }
    return key >= VK_F1 && key <= VK_F24 ? "F" + std::to_string(key - VK_F1 + 1)
                                         : std::string(1, static_cast<char>(key));
}

static std::string key_text(const ACCEL& key)
{
    std::string text;
    for (const auto& [flag, name] :
         {std::pair(FCONTROL, txt::taste_strg), {FALT, txt::taste_alt}, {FSHIFT, txt::taste_umschalt}})
        if (key.fVirt & flag)
            text += ui_string(name) + "+";
    return text + key_name(key.key);
}

void ui_show_menu_keys(HMENU popup, HACCEL keys, int (*acting)(int command))
{
    std::vector<ACCEL> table(CopyAcceleratorTableA(keys, nullptr, 0));
    CopyAcceleratorTableA(keys, table.data(), static_cast<int>(table.size()));
    for (int i = 0; i < GetMenuItemCount(popup); ++i) {
        const int command = static_cast<int>(GetMenuItemID(popup, i));
        const auto key = std::ranges::find(table, command > 0 ? acting(command) : 0, &ACCEL::cmd);
        char text[256];
        if (key == table.end() || !GetMenuStringA(popup, i, text, sizeof text, MF_BYPOSITION) || strchr(text, '\t'))
            continue;
        std::string with_key = std::string(text) + "\t" + key_text(*key);
        MENUITEMINFOA item = {};
        item.cbSize = sizeof item;
        item.fMask = MIIM_STRING;
        item.dwTypeData = with_key.data();
        SetMenuItemInfoA(popup, i, TRUE, &item);
    }
}

HWND ui_create_toolbar(HWND parent, const ButtonPictures& pictures, std::span<const CommandButton> buttons)
{
    constexpr int picture_px = 16;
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

void ui_show_button_states(HWND toolbar, const CommandStates& state_of)
{
    constexpr BYTE shown_states = TBSTATE_ENABLED | TBSTATE_CHECKED;
    const LRESULT count = SendMessageA(toolbar, TB_BUTTONCOUNT, 0, 0);
    for (LRESULT i = 0; i < count; i++) {
        TBBUTTON button = {};
        SendMessageA(toolbar, TB_GETBUTTON, i, reinterpret_cast<LPARAM>(&button));
        const auto now = button.idCommand ? state_of(button.idCommand) : std::nullopt;
        if (!now)
            continue;
        const BYTE state = (now->is_available ? TBSTATE_ENABLED : 0) | (now->is_checked ? TBSTATE_CHECKED : 0);
        if (state != (button.fsState & shown_states))
            SendMessageA(toolbar, TB_SETSTATE, button.idCommand, state);
    }
}

bool ui_put_off_command(HWND parent, WPARAM wparam, LPARAM lparam)
{
    const bool is_from_button = lparam != 0;
    return is_from_button && PostMessageA(parent, WM_COMMAND, wparam, 0);
}
