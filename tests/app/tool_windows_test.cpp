#include <algorithm>

#include "app/commands.h"
#include "app/tool_window_set.h"
#include "app/tool_windows.h"
#include "app/view_zoom.h"
#include "canvas/mouse.h"
#include "canvas/selecting.h"
#include "main_window.h"
#include "paint/picture_editor.h"
#include "picture/shapes.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/settings.h"
#include "text/new_text.h"
#include "ui/command_numbers.h"
#include "ui/controls/picture.h"
#include "ui/help.h"
#include "ui/pictures.h"

TEST(ToolWindowSet, IsWholeAndKnownToTheCommands)
{
    for (const ToolWindow& window : tb_tool_windows()) {
        const std::string title = ui_string(window.title);
        EXPECT_FALSE(title.empty());
        for (const int command : window.commands) {
            EXPECT_TRUE(app_find_command(command)) << title << ": " << command;
            EXPECT_FALSE(ui_string(app_command_tooltip(command)).empty()) << command;
            EXPECT_TRUE(app_command_picture(command)) << command;
        }
        for (const int command : window.opened_by)
            EXPECT_TRUE(!command || app_find_command(command)) << title << ": " << command;
    }
    for (const int command : tb_paint_palette.commands)
        EXPECT_FALSE(ui_string(pic_command_tooltip(command)).empty()) << command;
}

static HWND tool_window()
{
    const HWND window = FindWindowA("Quorvantel:Tools", nullptr);
    return IsWindowVisible(window) ? window : nullptr;
}

static std::string title_of(HWND window)
{
    char title[100] = "";
    GetWindowTextA(window, title, sizeof title);
    return title;
}

TEST_F(MainWindow, ToolWindowsComeWithTheirCommands)
{
    EXPECT_FALSE(tool_window());
    app_run_command(392);
    EXPECT_EQ("Drehen", title_of(tool_window()));
    app_run_command(409);
    EXPECT_EQ("Hilfslinien", title_of(tool_window())) << "in place of the other";
    app_run_command(1520);
    EXPECT_TRUE(tool_window()) << "a command without one leaves it";

    const bool shown = g_canvas.card_centre;
    SendMessageA(tool_window(), WM_COMMAND, 1140, 0);
    EXPECT_NE(shown, g_canvas.card_centre);
    EXPECT_EQ(g_canvas.canvas, GetFocus());

    EnableWindow(g_hwnd_main, FALSE);
    EXPECT_FALSE(tool_window()) << "a dialog is open";
    EnableWindow(g_hwnd_main, TRUE);
    EXPECT_TRUE(tool_window());

    SendMessageA(tool_window(), WM_CLOSE, 0, 0);
    EnableWindow(g_hwnd_main, FALSE);
    EnableWindow(g_hwnd_main, TRUE);
    EXPECT_FALSE(tool_window()) << "the user has closed it";
    app_run_command(409);
    EXPECT_TRUE(tool_window());
}

TEST_F(MainWindow, ToolsForDrawingComeWithTheColourOfWhatIsDrawnNotOfTexts)
{
    const ElementRecord next_before = g_next_shape;
    ElementRecord text = text_new_element("Warnung"), shape = shape_default();
    shape.set_ends({20, 40}, {120, 80});
    const struct {
        Selection marked;
        int tool;
        bool come;
    } cases[] = {{{0}, 0, false}, {{}, 0, false}, {{1}, 0, true}, {{}, command_draw_rectangle, true}};
    for (const auto& [marked, tool, come] : cases) {
        g_open.document.elements() = {text, shape};
        canvas_set_tool(ToolMode::select);
        canvas_select(marked);
        if (tool)
            app_run_command(tool);
        tb_close_tool_window();
        const UiScript user({[](HWND dialog) { return press(dialog, IDOK), true; }});
        app_run_command(command_color);
        EXPECT_TRUE(user.finished());
        EXPECT_EQ(tool_window() != nullptr, come) << marked.size() << " " << tool;
    }
    g_next_shape = next_before;
}

TEST_F(MainWindow, ToolWindowsComeBackBehindTheDialogBesideTheLabel)
{
    const auto covers_dialog = [] {
        HWND above = g_modeless_dialog;
        while (above && above != tool_window())
            above = GetWindow(above, GW_HWNDPREV);
        return above != nullptr;
    };
    app_run_command(392);
    app_run_command(command_file_names);
    ASSERT_TRUE(g_modeless_dialog);
    EnableWindow(g_hwnd_main, FALSE);
    EnableWindow(g_hwnd_main, TRUE);
    EXPECT_TRUE(tool_window());
    EXPECT_FALSE(covers_dialog()) << "its list is needed";
    app_run_command(409);
    EXPECT_TRUE(covers_dialog()) << "the user has asked for it";
    DestroyWindow(g_modeless_dialog);
}

TEST_F(MainWindow, ToolWindowsLeaveTheOverviewOfTheSheetFree)
{
    app_run_command(392);
    g_open.sheet_view = true;  // as copying to other labels does while its dialog is open
    EnableWindow(g_hwnd_main, FALSE);
    app_show_with_overview();
    EnableWindow(g_hwnd_main, TRUE);
    app_show_button_states();  // as before the program waits for the user
    RECT tools, overview, common;
    GetWindowRect(tool_window(), &tools);
    GetWindowRect(g_canvas.sheet_panel, &overview);
    ASSERT_FALSE(IsRectEmpty(&overview));
    overview.bottom = (overview.top + overview.bottom) / 2;
    EXPECT_FALSE(IntersectRect(&common, &tools, &overview));
}

TEST_F(MainWindow, ToolWindowsOpenBesideTheLabelOrBelowIt)
{
    app_run_command(392);
    for (const SIZE size : {SIZE{800, 420}, SIZE{420, 600}}) {
        MoveWindow(g_hwnd_main, 0, 0, size.cx, size.cy, TRUE);
        app_run_command(command_full_size);
        app_show_button_states();
        RECT tools, label, desk, common;
        GetWindowRect(tool_window(), &tools);
        GetWindowRect(g_canvas.canvas, &label);
        GetWindowRect(g_canvas.desk, &desk);
        EXPECT_FALSE(IntersectRect(&common, &tools, &label)) << size.cx;
        EXPECT_TRUE(IntersectRect(&common, &tools, &desk) && EqualRect(&common, &tools)) << size.cx;
    }
}

TEST_F(MainWindow, AToolStaysInTheHandWhileItsPenIsChosen)
{
    const ElementRecord next_before = g_next_shape;
    app_run_command(command_draw_rectangle);
    const UiScript user({[](HWND dialog) {
        constexpr int width = 104;
        SendDlgItemMessageA(dialog, width, CB_SETCURSEL, 7, 0);
        SendMessageA(dialog, WM_COMMAND, MAKEWPARAM(width, CBN_SELCHANGE), 0);
        return press(dialog, IDOK), true;
    }});
    app_run_command(command_line_width);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(g_canvas.tool.mode, ToolMode::draw_shape);
    EXPECT_EQ(g_canvas.tool.shape.pen_width(), 7);
    g_next_shape = next_before;
}

TEST_F(MainWindow, WhatHasJustBeenDrawnTakesTheNextPenAndTheFirstMark)
{
    const ElementRecord next_before = g_next_shape;
    const POINT corner = {40, 40}, ground = {200, 150};
    const auto draw = [&] {
        g_open.document.elements().clear();
        app_run_command(command_draw_rectangle);
        canvas_mouse_press(corner, false);
        canvas_mouse_move({120, 100});
        canvas_mouse_release({120, 100});
    };
    for (const POINT right_click : {corner, ground}) {
        draw();
        ASSERT_EQ(g_open.document.elements().size(), 1U);
        const UiScript user({[](HWND dialog) {
            SendDlgItemMessageA(dialog, id_pen_width, CB_SETCURSEL, 7, 0);
            SendMessageA(dialog, WM_COMMAND, MAKEWPARAM(id_pen_width, CBN_SELCHANGE), 0);
            return press(dialog, IDOK), true;
        }});
        app_run_command(command_line_width);
        EXPECT_EQ(g_open.document.elements()[0].pen_width(), 7);
        EXPECT_EQ(g_canvas.tool.shape.pen_width(), 7);

        canvas_right_press(right_click);
        EXPECT_FALSE(g_canvas.tool.is_armed());
        EXPECT_EQ(g_open.selection.size(), right_click.x == corner.x ? 1U : 0U);
    }

    draw();
    const Elements drawn = g_open.document.elements();
    const UiScript user({[](HWND sheet) {
        SendDlgItemMessageA(shown_page(sheet), id_form_ellipse, BM_CLICK, 0, 0);
        return press(sheet, IDOK), true;
    }});
    app_run_command(command_lines);
    EXPECT_EQ(g_open.document.elements(), drawn) << "the next one becomes an ellipse";
    EXPECT_EQ(ShapeCode::of(g_canvas.tool.shape).form, form_ellipse);
    g_next_shape = next_before;
}

TEST_F(MainWindow, ToolWindowsOpenWithinReach)
{
    ini_write("Toolbar", "XPos", 99999);
    ini_write("Toolbar", "YPos", -500);
    app_run_command(392);
    RECT place;
    GetWindowRect(tool_window(), &place);
    EXPECT_LE(place.right, GetSystemMetrics(SM_CXVIRTUALSCREEN));
    EXPECT_GE(place.top, 0);
}

// The buttons need not be told what the user does: they are set before the program waits for him.
TEST_F(MainWindow, ButtonsAreGreyedAsTheMenusAre)
{
    app_run_command(391);
    const HWND buttons = GetDlgItem(tool_window(), 1), main_toolbar = GetDlgItem(g_hwnd_main, 1);
    const auto is_enabled = [](HWND toolbar, int command) {
        return SendMessageA(toolbar, TB_ISBUTTONENABLED, command, 0) != 0;
    };
    app_show_button_states();
    EXPECT_FALSE(is_enabled(buttons, 460 /* Kopieren */));
    EXPECT_FALSE(is_enabled(main_toolbar, 650 /* Drucken */));
    add_text("Wein");
    canvas_select({0});
    app_show_button_states();
    EXPECT_TRUE(is_enabled(buttons, 460));
    EXPECT_TRUE(is_enabled(main_toolbar, 650));

    app_run_command(285 /* Symbolleiste für Profis */);
    app_show_button_states();
    EXPECT_FALSE(is_enabled(GetDlgItem(g_hwnd_main, 1), 930 /* Sonderzeichen */));
}

TEST_F(MainWindow, AButtonMayReplaceItsToolbar)
{
    const HWND toolbar = GetDlgItem(g_hwnd_main, 1);
    RECT button = {};
    ASSERT_TRUE(
        SendMessageA(toolbar, TB_GETRECT, 285 /* Symbolleiste für Profis */, reinterpret_cast<LPARAM>(&button)));
    const LPARAM place = MAKELPARAM(button.left + 5, button.top + 5);
    SendMessageA(toolbar, WM_LBUTTONDOWN, MK_LBUTTON, place);
    SendMessageA(toolbar, WM_LBUTTONUP, 0, place);
    EXPECT_TRUE(IsWindow(toolbar)) << "it still works on the click";
    handle_messages();
    EXPECT_FALSE(IsWindow(toolbar));
    EXPECT_TRUE(GetDlgItem(g_hwnd_main, 1));
}

TEST_F(MainWindow, ARightClickOnAButtonPlaysItsMovie)
{
    static std::string played;
    played.clear();
    const auto start_before = start_program;
    start_program = [](const std::string&, const std::string& arguments) { return played = arguments, true; };
    folders.videos = folder / "Filme\\";
    create_folders(folders.videos);
    for (const char* name : {"scplayer.exe", "IM0104.SCM", "IM0701.SCM"})
        write_file(folders.videos + name, "x");
    ini_write("VideoHilfe", "Path", folders.videos);
    app_run_command(392);
    struct {
        HWND parent;
        int command;
        const char* movie;
    } const clicks[] = {{g_hwnd_main, 288, "IM0104.SCM"}, {tool_window(), 282, "IM0701.SCM"}};
    for (const auto& click : clicks) {
        NMMOUSE note = {};
        note.hdr = {GetDlgItem(click.parent, 1), 1, static_cast<UINT>(NM_RCLICK)};
        note.dwItemSpec = click.command;
        SendMessageA(click.parent, WM_NOTIFY, 1, reinterpret_cast<LPARAM>(&note));
        EXPECT_NE(std::string::npos, played.find(click.movie)) << played;
    }
    start_program = start_before;
}
