#include "ui/frame_parts.h"

#include <commctrl.h>

#include "support/text.h"
#include "ui/help.h"

void ui_watch_menu(HWND frame, UINT message, WPARAM wparam, LPARAM lparam)
{
    static int highlighted;
    static bool was_down = false;
    if (message == WM_MENUSELECT)
        highlighted = HIWORD(wparam) & MF_POPUP ? 0 : LOWORD(wparam);
    if (message != WM_ENTERIDLE)
        return;
    const bool page = GetKeyState(VK_F1) < 0, movie = GetKeyState(VK_F2) < 0;
    const bool pressed = (page || movie) && !was_down;
    was_down = page || movie;
    if (!pressed)
        return;
    if (wparam == MSGF_DIALOGBOX && movie)
        PostMessageA(reinterpret_cast<HWND>(lparam), WM_COMMAND, 2038, 0);
    if (wparam != MSGF_MENU || !highlighted)
        return;
    help_request.page = page;
    help_request.movie = movie && !page;
    PostMessageA(frame, WM_COMMAND, highlighted, 0);
    EndMenu();
}

void ui_tell_command(NMHDR& note)
{
    if (note.code != TTN_GETDISPINFOA)
        return;
    static std::string text;  // the tooltip reads it after our return
    text = ui_string(static_cast<int>(note.idFrom));
    reinterpret_cast<NMTTDISPINFOA&>(note).lpszText = text.data();
}
