#include <gtest/gtest.h>

#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/dib_drawing.h"
#include "kits/imaging/dib_transform.h"
#include "picture_text.h"

static const Rows flag = {"rg#", "b.."};

TEST(Dib, IsTurnedAndMirroredWithoutLoss)
{
    struct {
        const char* what;
        Dib result;
        Rows expected;
    } cases[] = {
        {"left", pic_rotate_dib(picture(flag), 90), {"#.", "g.", "rb"}},
        {"upside down", pic_rotate_dib(picture(flag), -180), {"..b", "#gr"}},
        {"right", pic_rotate_dib(picture(flag), 270), {"br", ".g", ".#"}},
        {"not at all", pic_rotate_dib(picture(flag), 720), flag},
        {"mirrored", pic_mirror_dib(picture(flag)), {"#gr", "..b"}},
        {"flipped", pic_flip_dib(picture(flag)), {"b..", "rg#"}},
        {"part", pic_crop_dib(picture(flag), {1, 0, 9, 9}), {"g#", ".."}},
        {"larger", pic_resize_dib(picture({"#."}), 4, 2, Scaling::exact), {"##..", "##.."}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(text_of(c.result), c.expected) << c.what;
    EXPECT_EQ(text_of(pic_rotate_dib(picture({"#..", "..."}, 1), 90)), (Rows{"..", "..", "#."}));
    EXPECT_FALSE(pic_mirror_dib({}));
}

TEST(Dib, TurnedByAnyAngleHasWhiteCorners)
{
    const Dib turned = pic_rotate_dib(picture(Rows(20, std::string(40, 'r'))), 30);
    EXPECT_EQ(turned.width(), 45);  // 40 cos 30 + 20 sin 30
    EXPECT_EQ(turned.height(), 38);
    EXPECT_EQ(turned.color(0, 0), RGB(255, 255, 255));
    EXPECT_EQ(turned.color(22, 19), RGB(255, 0, 0));
}

TEST(Dib, KeepsFewColorsWhenDepthChanges)
{
    const Dib colored = picture(flag);
    for (int bits : {4, 8, 32, 24})
        EXPECT_EQ(text_of(pic_convert_dib(colored, bits)), flag) << bits;
    EXPECT_EQ(text_of(pic_convert_dib(picture({"#.#"}), 1)), (Rows{"#.#"}));
}

// White, with a green column in the middle
struct Paper {
    Paper() : bitmap(12, 6), dc(screen, bitmap.bitmap.get())
    {
        PatBlt(dc, 0, 0, 12, 6, WHITENESS);
        const RECT column = {4, 0, 8, 6};
        FillRect(dc, &column, UniqueBrush(CreateSolidBrush(RGB(0, 255, 0))).get());
    }
    Rows text()
    {
        GdiFlush();
        return text_of(dib_from_bitmap(
            UniqueBitmap(static_cast<HBITMAP>(CopyImage(bitmap.bitmap.get(), IMAGE_BITMAP, 0, 0, LR_CREATEDIBSECTION)))
                .get()));
    }
    WindowDc screen{nullptr};
    PixelBitmap bitmap;
    MemoryDc dc;
};

TEST(DibDrawing, WhatIsTransparentShowsTheGround)
{
    const RECT place = {2, 1, 10, 5};
    struct {
        const char* what;
        std::function<void(HDC)> draw;
        Rows expected;
    } cases[] = {
        {"white of 1 bit",
         [&](HDC dc) {
             draw_picture(dc, picture({"#...", ".#.#"}, 1), place);
         },
         {"....gggg....", "..##gggg....", "..##gggg....", "....##gg##..", "....##gg##..", "....gggg...."}},
        {"white beside red, both of 1 bit",
         [&](HDC dc) {
             const RGBQUAD colors[] = {rgb_quad(0xFFFFFF), rgb_quad(0xFF0000)};
             DibDraft dots(4, 2, 1, colors);
             dots.set(0, 0, 1);
             dots.set(2, 1, 1);
             draw_picture(dc, dots.finish(), place);
         },
         {"....gggg....", "..rrgggg....", "..rrgggg....", "....ggrr....", "....ggrr....", "....gggg...."}},
        {"white beside what is nearly white, both of 1 bit",
         [&](HDC dc) {
             const RGBQUAD colors[] = {rgb_quad(0xFFFFFF), rgb_quad(0xF6F3EA)};
             DibDraft dots(2, 1, 1, colors);
             dots.set(1, 0, 1);
             draw_picture(dc, dots.finish(), place);
         },
         {"....gggg....", "....gg????..", "....gg????..", "....gg????..", "....gg????..", "....gggg...."}},
        {"a colour",
         [&](HDC dc) {
             draw_picture(dc, picture({"r..r", ".rb."}), place, {.transparent = RGB(255, 0, 0)});
         },
         {"....gggg....", "............", "............", "....ggbb....", "....ggbb....", "....gggg...."}},
        {"colours near to it, as beside the letters of a JPEG picture",
         [&](HDC dc) {
             DibDraft letters(4, 1, 24);
             for (int x = 0; const uint32_t value : {0xF0F5FA, 0x0000FF, 0xFFFFE0, 0xFFFFFF})
                 letters.set(x++, 0, value);
             draw_picture(dc, letters.finish(), place, {.transparent = RGB(255, 255, 255)});
         },
         {"....gggg....", "....bbgg....", "....bbgg....", "....bbgg....", "....bbgg....", "....gggg...."}},
        {"what the file leaves out",
         [&](HDC dc) {
             DibDraft logo(4, 1, 32);
             for (int x = 0; x < 4; x++)
                 logo.set(x, 0, x == 1 ? 0x0000FF : 0xFFFFFF);
             logo.row(0)[2 * 4 + 3] = 0;
             draw_picture(dc, logo.finish(), place);
         },
         {"....gggg....", "....bbgg....", "....bbgg....", "....bbgg....", "....bbgg....", "....gggg...."}},
        {"turned to the left",
         [&](HDC dc) {
             draw_picture(dc, picture({"#.", ".."}, 1), place, {.angle = 90});
         },
         {"....gggg....", "....gggg....", "....gggg....", "..####gg....", "..####gg....", "....gggg...."}},
        {"thin lines of a code made smaller",
         [&](HDC dc) {
             Rows rows(32, std::string(64, '.'));
             for (std::string& row : rows)
                 row[9] = row[10] = row[11] = '#';
             draw_picture(dc, picture(rows, 1), place, {.whole_ink = true});
         },
         {"....gggg....", "...#gggg....", "...#gggg....", "...#gggg....", "...#gggg....", "....gggg...."}},
    };
    for (const auto& c : cases) {
        Paper paper;
        c.draw(paper.dc);
        EXPECT_EQ(paper.text(), c.expected) << c.what;
    }
}

TEST(DibDrawing, GreysOfBlackAndWhiteStayGreyWhenTheyAreMadeSmaller)
{
    DibDraft dots(64, 32, 1);
    for (int y = 0; y < dots.height(); y++)
        for (int x = 0; x < dots.width(); x++)
            dots.set(x, y, (x + y) % 2);
    const Dib grey = dots.finish();
    Paper paper;
    draw_picture(paper.dc, grey, {2, 1, 10, 5});
    const COLORREF on_white = GetPixel(paper.dc, 3, 3), on_green = GetPixel(paper.dc, 6, 3);
    EXPECT_NEAR(GetRValue(on_white), 128, 3);
    EXPECT_NEAR(GetGValue(on_green), 128, 3);
    EXPECT_EQ(GetRValue(on_green), 0);

    draw_dib_stretched(paper.dc, grey, {2, 1, 10, 5});  // all of it, white as well
    EXPECT_NEAR(GetRValue(GetPixel(paper.dc, 6, 3)), 128, 3);
}

// Squares of it are worked out one by one.
TEST(DibDrawing, TurnedPicturesHaveNoSeams)
{
    for (const int width : {300, 1200}) {  // made larger and smaller
        DibDraft slope(width, width * 2 / 3, 24);
        for (int y = 0; y < slope.height(); y++)
            for (int x = 0; x < width; x++)
                slope.set(x, y, (x + y) * 150 / width * 0x10101);
        PixelBitmap pixels(600, 500);
        const MemoryDc dc(nullptr, pixels.bitmap.get());
        draw_picture(dc, slope.finish(), {-50, -40, 650, 543}, {.angle = 30, .mirrored = true});
        GdiFlush();
        int largest_step = 0;
        for (int y = 130; y < 370; y++)
            for (int x = 180; x < 420; x++)
                for (const COLORREF next : {pixels.colour(x + 1, y), pixels.colour(x, y + 1)})
                    largest_step = std::max(largest_step, std::abs(GetRValue(pixels.colour(x, y)) - GetRValue(next)));
        EXPECT_GT(largest_step, 0) << width;
        EXPECT_LE(largest_step, 2) << width;
    }
}
