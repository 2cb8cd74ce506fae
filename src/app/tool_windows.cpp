#include "app/tool_windows.h"

#include <commctrl.h>

#include <algorithm>
#include <optional>
#include <vector>

#include "app/command_toolbar.h"
#include "app/commands.h"
#include "app/tool_window_set.h"
#include "canvas/canvas_state.h"
#include "paint/command_numbers.h"
#include "paint/paint_tools.h"
#include "paint/picture_editor.h"
#include "support/gdi.h"
#include "support/settings.h"
#include "support/text.h"
#include "support/window_class.h"
#include "ui/dialog_parts.h"
#include "ui/frame_parts.h"
#include "ui/main_window.h"
#include "ui/within_reach.h"

static constexpr const char *window_class = "Quorvantel:Tools", *place_section = "Toolbar";
static constexpr DWORD style = WS_POPUP | WS_CAPTION | WS_SYSMENU, extended_style = WS_EX_TOOLWINDOW;

static const ToolWindow* content;  // of the window that is open
static HWND window, toolbar;
static ButtonPictures pictures;
static bool wanted;                    // not closed by the user
static std::optional<POINT> followed;  // where it last went with the label

static int caption_width_px(const std::string& title)
{
    NONCLIENTMETRICSA metrics = {};
    metrics.cbSize = sizeof metrics;
    SystemParametersInfoA(SPI_GETNONCLIENTMETRICS, sizeof metrics, &metrics, 0);
    const UniqueFont font(CreateFontIndirectA(&metrics.lfSmCaptionFont));
    const WindowDc dc(nullptr);
    const Selected selected(dc, font.get());
    SIZE text = {};
    GetTextExtentPoint32A(dc, title.c_str(), static_cast<int>(title.size()), &text);
    constexpr int margins_px = 12;
    return text.cx + metrics.iSmCaptionWidth + margins_px;
}

// The pen's colour lies on its button.
static LRESULT draw_pen_color(const NMTBCUSTOMDRAW& drawn)
{
    constexpr int edge_px = 6;
    if (drawn.nmcd.dwDrawStage == CDDS_PREPAINT)
        return content == &tb_paint_palette ? CDRF_NOTIFYITEMDRAW : CDRF_DODEFAULT;
    if (drawn.nmcd.dwDrawStage == CDDS_ITEMPREPAINT)
        return drawn.nmcd.dwItemSpec == paint_color ? CDRF_NOTIFYPOSTPAINT : CDRF_DODEFAULT;
    RECT swatch = drawn.nmcd.rc;
    InflateRect(&swatch, -edge_px, -edge_px);
    fill_area(drawn.nmcd.hdc, swatch, g_paint_tools.color);
    return CDRF_DODEFAULT;
}

static int tooltip_of(int command)
{
    return content == &tb_paint_palette ? pic_command_tooltip(command) : app_command_tooltip(command);
}

static void run(int command)
{
    if (content == &tb_paint_palette) {
        SendMessageA(g_hwnd_paint_frame, WM_COMMAND, command, 0);
        return;
    }
    SetFocus(g_canvas.canvas);
    app_run_command(command);
}

// Beside the label or below it. Where neither has room, below the overview of its sheet, where the user clicks; without
// one it covers the last corner of the label that he sees.
static POINT usual_place(LONG width, LONG height)
{
    constexpr LONG gap_px = 12, arrow_px = 40;
    RECT label, desk, panel;
    GetWindowRect(g_canvas.canvas, &label);
    GetWindowRect(g_canvas.sheet_panel, &panel);
    GetClientRect(g_canvas.desk, &desk);
    MapWindowPoints(g_canvas.desk, nullptr, reinterpret_cast<POINT*>(&desk), 2);
    OffsetRect(&label, g_canvas.scroll.x, g_canvas.scroll.y);  // scrolling alone moves no tools
    const POINT last = {desk.right - width, desk.bottom - height};
    if (last.x >= label.right)
        return {std::min(label.right + gap_px, last.x), label.top};
    if (last.y >= label.bottom || IsRectEmpty(&panel))
        return {last.x, std::min(label.bottom + gap_px, last.y)};
    return {panel.right - width - gap_px, panel.bottom - height - arrow_px};
}

// The label may have got another size or view. Once the user has moved the window, it stays where he left it.
static void follow_label()
{
    RECT area;
    GetWindowRect(window, &area);
    const POINT place = usual_place(width_of(area), height_of(area));
    if (followed && followed->x == place.x && followed->y == place.y)
        return;
    followed = place;
    ui_move_within_reach(window,
                         {ini_read_int(place_section, "XPos", place.x), ini_read_int(place_section, "YPos", place.y)});
}

static void show(bool shown, HWND behind = HWND_TOP)
{
    const UINT change = shown && wanted ? SWP_SHOWWINDOW : SWP_HIDEWINDOW;
    if (window)
        SetWindowPos(window, behind, 0, 0, 0, 0, change | SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}
void tb_show_tool_window(bool shown) { show(shown, g_modeless_dialog); }  // or it would cover lists of fields

static LRESULT CALLBACK procedure(HWND tools, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_MOUSEACTIVATE:
        return MA_NOACTIVATE;  // the label keeps the keys
    case WM_COMMAND:
        if (!ui_put_off_command(tools, wparam, lparam))
            run(LOWORD(wparam));
        return 0;
    case WM_NOTIFY: {
        auto& note = *reinterpret_cast<NMHDR*>(lparam);
        ui_tell_command(note, tooltip_of);
        if (content != &tb_paint_palette)
            tb_play_movie(note);
        return note.code == NM_CUSTOMDRAW ? draw_pen_color(reinterpret_cast<NMTBCUSTOMDRAW&>(note)) : 0;
    }
    case WM_SETCURSOR:
        if (tb_set_help_cursor())
            return TRUE;
        break;
    case WM_EXITSIZEMOVE:
        ui_save_window_to_ini(tools, place_section);
        SetActiveWindow(GetWindow(tools, GW_OWNER));
        show(true);  // above its owner
        return 0;
    case WM_CLOSE:
        wanted = false;
        ShowWindow(tools, SW_HIDE);
        return 0;
    case WM_DESTROY:
        window = nullptr;
        return 0;
    }
    return DefWindowProcA(tools, message, wparam, lparam);
}

void tb_register_tool_window()
{
    register_window_class(
        {.name = window_class, .procedure = procedure, .background = GetSysColorBrush(COLOR_BTNFACE)});
}

static HWND create_toolbar()
{
    if (content == &tb_paint_palette)
        return pic_create_toolbar(window, content->commands);
    pictures = tb_load_command_pictures();
    return ui_create_toolbar(window, pictures, tb_command_buttons(content->commands));
}

static void create_window()
{
    const std::string title = ui_string(content->title);
    followed.reset();
    window = CreateWindowExA(extended_style, window_class, title.c_str(), style, 0, 0, 0, 0,
                             content == &tb_paint_palette ? g_hwnd_paint_frame : g_hwnd_main, nullptr,
                             GetModuleHandleA(nullptr), nullptr);
    toolbar = create_toolbar();
    SIZE buttons = {};
    SendMessageA(toolbar, TB_GETMAXSIZE, 0, reinterpret_cast<LPARAM>(&buttons));
    RECT area = {0, 0, std::max<LONG>(buttons.cx, caption_width_px(title)), buttons.cy};
    MoveWindow(toolbar, 0, 0, area.right, area.bottom, FALSE);
    AdjustWindowRectEx(&area, style, FALSE, extended_style);
    SetWindowPos(window, nullptr, 0, 0, width_of(area), height_of(area), SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

static void open_window(const ToolWindow& opened)
{
    if (!window || content != &opened) {
        tb_close_tool_window();
        content = &opened;
        create_window();
    }
    wanted = true;
    tb_show_tool_window_states();
    show(IsWindowEnabled(GetWindow(window, GW_OWNER)));
}

void tb_open_tool_window(int command)
{
    for (const ToolWindow& row : tb_tool_windows())
        if (std::ranges::find(row.opened_by, command) != std::end(row.opened_by))
            return open_window(row);
}

void tb_open_paint_palette()
{
    open_window(tb_paint_palette);
    InvalidateRect(toolbar, nullptr, TRUE);
}

void tb_close_tool_window()
{
    if (window)
        DestroyWindow(window);
}

void tb_show_tool_window_states()
{
    if (!window)
        return;
    follow_label();
    if (content == &tb_paint_palette)
        ui_show_button_states(toolbar, pic_command_state);
    else
        tb_show_command_states(toolbar);
}
