// The picture editor with its windows, as a user has it.
#include <windows.h>
#include <commctrl.h>

#include <gtest/gtest.h>

#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/picture_file.h"
#include "paint/command_numbers.h"
#include "paint/paint_tools.h"
#include "paint/picture_commands.h"
#include "paint/picture_editor.h"
#include "program.h"
#include "support/files.h"
#include "support/handles.h"
#include "ui.h"
#include "ui/dialog_parts.h"

constexpr COLORREF white = RGB(255, 255, 255), black = RGB(0, 0, 0);

class PictureEditor : public testing::Test {
protected:
    PictureEditor()
    {
        InitCommonControls();
        DibDraft draft(60, 40, 24);
        for (int y = 0; y < 40; y++)
            std::fill_n(draft.row(y), 60 * 3, uint8_t{255});
        draft.set(0, 0, 0);
        path = folder / "bild.bmp";
        save_picture_file(path, draft.finish(), PictureKind::bmp, 24);
    }
    ~PictureEditor() { command(paint_give_up); }

    void open()
    {
        ASSERT_TRUE(app_open_picture_editor(path, [this](const Dib& dib) {
            result = dib;
            return true;
        }));
    }
    static void command(int number) { SendMessageA(g_hwnd_paint_frame, WM_COMMAND, number, 0); }
    static HWND client() { return FindWindowExA(g_hwnd_paint_frame, nullptr, "MDICLIENT", nullptr); }
    static HWND picture() { return reinterpret_cast<HWND>(SendMessageA(client(), WM_MDIGETACTIVE, 0, 0)); }

    static void drag(POINT from, POINT to)
    {
        SendMessageA(picture(), WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(from.x, from.y));
        SendMessageA(picture(), WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(to.x, to.y));
        SendMessageA(picture(), WM_LBUTTONUP, 0, MAKELPARAM(to.x, to.y));
    }

    // As the menu shows it when its popup opens
    static UINT state_of(int number)
    {
        HMENU menu = GetMenu(g_hwnd_paint_frame);
        for (int i = 0; i < GetMenuItemCount(menu); i++) {
            HMENU popup = GetSubMenu(menu, i);
            SendMessageA(g_hwnd_paint_frame, WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(popup), i);
            if (const UINT state = GetMenuState(popup, number, MF_BYCOMMAND); state != ~0u)
                return state & (MF_GRAYED | MF_CHECKED);
        }
        return ~0u;
    }

    TestFolder folder;
    Answers user;
    std::string path;
    Dib result;
};

TEST_F(PictureEditor, ChangesOnlyTheSelection)
{
    open();
    command(paint_select_rectangle);
    drag({10, 10}, {19, 19});
    command(paint_invert);
    drag({15, 15}, {35, 15});
    command(paint_take_over);
    ASSERT_TRUE(result);
    EXPECT_EQ(black, result.color(0, 0)) << "outside it nothing changes";
    EXPECT_EQ(white, result.color(9, 10));
    EXPECT_EQ(black, result.color(10, 10));
    EXPECT_EQ(black, result.color(19, 19));
    EXPECT_EQ(white, result.color(29, 10));
    EXPECT_EQ(black, result.color(30, 10)) << "a copy was drawn there";
    EXPECT_EQ(black, result.color(39, 19));
}

TEST_F(PictureEditor, AClickSelectsAndMovesNothingThoughTheHandJerks)
{
    open();
    command(paint_select_rectangle);
    drag({30, 30}, {32, 31});
    command(paint_invert);  // all of it
    drag({10, 10}, {19, 19});
    command(paint_invert);
    drag({15, 15}, {17, 15});
    command(paint_take_over);
    EXPECT_EQ(black, result.color(50, 30));
    EXPECT_EQ(white, result.color(10, 10));
    EXPECT_EQ(black, result.color(20, 10));
}

TEST_F(PictureEditor, ACommandGivesUpWhatTheMouseHolds)
{
    open();
    command(paint_select_rectangle);
    drag({10, 10}, {19, 19});
    command(paint_invert);
    SendMessageA(picture(), WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(15, 15));
    SendMessageA(picture(), WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(35, 15));
    command(paint_step_back);
    SendMessageA(picture(), WM_LBUTTONUP, 0, MAKELPARAM(35, 15));
    command(paint_take_over);
    EXPECT_EQ(white, result.color(10, 10));
    EXPECT_EQ(white, result.color(30, 10));
}

TEST_F(PictureEditor, TakesColoursFromThePicture)
{
    open();
    g_paint_tools.color = RGB(1, 2, 3);
    command(paint_pipette);
    drag({500, 300}, {500, 300});
    EXPECT_EQ(RGB(1, 2, 3), g_paint_tools.color);
    EXPECT_EQ(PaintTool::pipette, g_paint_tools.tool) << "it waits for a click on the picture";
    drag({5, 5}, {5, 5});
    EXPECT_EQ(white, g_paint_tools.color);
    EXPECT_EQ(PaintTool::none, g_paint_tools.tool);
    g_paint_tools = {};
}

TEST_F(PictureEditor, OffersWhatCanBeDone)
{
    open();
    EXPECT_EQ(MF_GRAYED, state_of(paint_step_back));
    EXPECT_EQ(MF_GRAYED, state_of(paint_release_selection));
    EXPECT_EQ(0u, state_of(paint_flip));
    command(paint_select_rectangle);
    drag({10, 10}, {20, 20});
    EXPECT_EQ(0u, state_of(paint_release_selection));
    command(paint_points);
    EXPECT_EQ(MF_GRAYED, state_of(paint_release_selection)) << "painting ends the selection";
    drag({10, 10}, {20, 20});
    EXPECT_EQ(0u, state_of(paint_step_back));

    SendMessageA(client(), WM_MDIDESTROY, reinterpret_cast<WPARAM>(picture()), 0);
    EXPECT_EQ(MF_GRAYED, state_of(paint_flip));
    EXPECT_EQ(0u, state_of(paint_take_over));
    command(paint_take_over);
    EXPECT_FALSE(result);
    EXPECT_FALSE(IsWindowVisible(g_hwnd_paint_frame));
}

TEST_F(PictureEditor, HasEachCommandInItsMenu)
{
    open();
    for (int number = 1; number < 0xFFFF; number++)
        EXPECT_FALSE(pic_is_window_command(number) && state_of(number) == ~0u) << number;
}

TEST_F(PictureEditor, NamesItsDialogsAsTheirCommands)
{
    open();
    const std::pair<int, const char*> cases[] = {{paint_size, "Bildgröße ändern"},
                                                 {paint_size_smooth, "Farbinterpolation linear"},
                                                 {paint_size_bicubic, "Farbinterpolation bikubisch"}};
    for (const auto& [number, expected] : cases) {
        std::string title;
        const UiScript script({[&title](HWND dialog) {
            title = ui_get_window_text(dialog);
            return press(dialog, IDCANCEL), true;
        }});
        command(number);
        EXPECT_EQ(expected, title);
    }
}

TEST_F(PictureEditor, ShowsTheToolInHand)
{
    open();
    command(paint_points);
    EXPECT_TRUE(pic_command_state(paint_points)->is_checked);
    command(paint_select_rectangle);
    EXPECT_FALSE(pic_command_state(paint_points)->is_checked);
    EXPECT_TRUE(pic_command_state(paint_select_rectangle)->is_checked);
}

TEST_F(PictureEditor, TakesAChangeBackByKeys)
{
    open();
    command(paint_invert);
    BYTE keys[256] = {};
    keys[VK_CONTROL] = 0x80;
    SetKeyboardState(keys);
    MSG key = {picture(), WM_KEYDOWN, 'Z', 0, 0, {}};
    EXPECT_TRUE(pic_is_editor_key(key));
    command(paint_invert);
    SendMessageA(picture(), WM_KEYDOWN, 'Z', 0);  // while the dialog that opened the editor is still there
    keys[VK_CONTROL] = 0;
    SetKeyboardState(keys);
    command(paint_take_over);
    EXPECT_EQ(white, result.color(10, 10));
}

TEST_F(PictureEditor, LensGoesWithThePointer)
{
    open();
    const WindowPicture plain(picture());
    POINT there = {30, 20};
    ClientToScreen(picture(), &there);
    SetCursorPos(there.x, there.y);
    command(paint_magnify);
    EXPECT_NE(plain.colours, WindowPicture(picture()).colours);
    SetCursorPos(there.x, 0);  // over the menu
    SendMessageA(picture(), WM_MOUSELEAVE, 0, 0);
    EXPECT_EQ(plain.colours, WindowPicture(picture()).colours);
}

TEST_F(PictureEditor, GivesUpAStrokeByEscape)
{
    open();
    command(paint_points);
    SendMessageA(picture(), WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(10, 10));
    SendMessageA(picture(), WM_KEYDOWN, VK_ESCAPE, 0);
    SendMessageA(picture(), WM_LBUTTONUP, 0, MAKELPARAM(20, 10));
    command(paint_take_over);
    EXPECT_EQ(white, result.color(10, 10));
}

TEST_F(PictureEditor, AsksBeforeTheCloseBoxLosesChanges)
{
    open();
    command(paint_invert);
    for (int i = 0; i < 6; i++)
        command(paint_flip);
    for (int i = 0; i < 6; i++)
        command(paint_step_back);  // not all of it can be taken back
    user.questions = {Answer::cancel, Answer::yes};
    SendMessageA(picture(), WM_CLOSE, 0, 0);
    EXPECT_TRUE(IsWindowVisible(g_hwnd_paint_frame));
    SendMessageA(g_hwnd_paint_frame, WM_CLOSE, 0, 0);
    EXPECT_FALSE(IsWindowVisible(g_hwnd_paint_frame));
    EXPECT_EQ(black, result.color(10, 10));
}

TEST_F(PictureEditor, AsksForAChangedPictureBelowAnother)
{
    open();
    command(paint_invert);
    open();
    user.questions = {Answer::yes};
    SendMessageA(g_hwnd_paint_frame, WM_CLOSE, 0, 0);
    ASSERT_TRUE(result);
    EXPECT_EQ(black, result.color(10, 10));
}

TEST_F(PictureEditor, TellsWindowsOfOneFileApart)
{
    for (int i = 0; i < 3; i++)
        open();
    EXPECT_EQ(path + ":3", ui_get_window_text(picture()));
    HWND first = FindWindowExA(client(), nullptr, "CHILD", (path + ":1").c_str());
    SendMessageA(client(), WM_MDIDESTROY, reinterpret_cast<WPARAM>(first), 0);
    EXPECT_EQ(path + ":2", ui_get_window_text(picture()));
    SendMessageA(client(), WM_MDIDESTROY, reinterpret_cast<WPARAM>(picture()), 0);
    EXPECT_EQ(path, ui_get_window_text(picture()));
}

TEST_F(PictureEditor, CopiesToTheClipboard)
{
    open();
    command(paint_copy);
    ASSERT_TRUE(OpenClipboard(nullptr));
    const Dib copied = dib_from_packed(LockedGlobal(GetClipboardData(CF_DIB)).bytes());
    CloseClipboard();
    EXPECT_EQ(60, copied.width());
    EXPECT_EQ(black, copied.color(0, 0));
}

TEST_F(PictureEditor, StaysClosedForAFileThatIsNoPicture)
{
    path = folder / "text.txt";
    ASSERT_TRUE(write_file(path, "kein Bild"));
    EXPECT_FALSE(app_open_picture_editor(path, {}));
    EXPECT_EQ(1u, user.told.size());
    EXPECT_FALSE(IsWindowVisible(g_hwnd_paint_frame));
}
