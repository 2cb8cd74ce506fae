#include "app/paste.h"

#include <gtest/gtest.h>

#include "canvas/work_surface.h"
#include "geometry/fixed_font.h"
#include "strings_main.h"
#include "ui.h"

class PasteTest : public testing::Test {
protected:
    FixedFont font;
    WorkSurface surface;
};

static void put_on_clipboard(const std::string& text)
{
    OpenClipboard(nullptr);
    EmptyClipboard();
    HGLOBAL memory = GlobalAlloc(GMEM_MOVEABLE, text.size() + 1);
    lstrcpyA(static_cast<char*>(GlobalLock(memory)), text.c_str());
    GlobalUnlock(memory);
    SetClipboardData(CF_TEXT, memory);
    CloseClipboard();
}

TEST_F(PasteTest, EachLineOfTheClipboardIsAText)
{
    put_on_clipboard("a\tb\r\n\r\nc");
    app_paste_clipboard(g_canvas.canvas, Paste::text);
    ASSERT_EQ(surface.elements().size(), 3u);
    EXPECT_EQ(surface.elements()[0].text, "a b");
    EXPECT_EQ(surface.elements()[2].text, "c");
    EXPECT_GT(surface.box(2).top, surface.box(0).bottom);

    Answers user;
    for (const std::string& too_much : {"d\r\n" + std::string(600, 'e'), "d" + std::string(200, '\r') + "e"}) {
        put_on_clipboard(too_much);
        app_paste_clipboard(g_canvas.canvas, Paste::text);
        EXPECT_EQ(surface.elements()[3].text, "d");
        EXPECT_EQ(user.told, std::vector{ui_string(txt::passt_nicht_komplett_auf_die_11500)});
        user.told.clear(), surface.elements().resize(3);
    }
}
