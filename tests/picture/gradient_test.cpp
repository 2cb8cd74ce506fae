#include "picture/gradient.h"

#include <gtest/gtest.h>

#include "support/gdi.h"

TEST(Gradient, RunsFromOneColourToTheOther)
{
    constexpr COLORREF red = RGB(200, 0, 0), white = RGB(255, 255, 255);
    constexpr int side = 300, last = side - 1, middle = side / 2;
    struct {
        int direction;
        POINT first, second;
    } cases[] = {{Gradient::to_right, {0, middle}, {last, middle}},
                 {Gradient::downward, {middle, 0}, {middle, last}},
                 {Gradient::to_middle, {0, 0}, {middle, middle}}};
    for (const auto& c : cases) {
        PixelBitmap pixels(side, side);
        const MemoryDc dc(nullptr, pixels.bitmap.get());
        color_paint_gradient_box(dc, {0, 0, side, side}, {red, white, c.direction});
        EXPECT_EQ(GetPixel(dc, c.first.x, c.first.y), red) << c.direction;
        EXPECT_EQ(GetPixel(dc, c.second.x, c.second.y), white) << c.direction;
    }
}

TEST(Gradient, BeginsWithTwoColours)
{
    for (const COLORREF color : {RGB(0, 0, 0), RGB(255, 255, 255), RGB(128, 128, 128), RGB(255, 240, 0)}) {
        const COLORREF other = gradient_other_end(color, color);
        EXPECT_GT(std::abs(GetGValue(other) - GetGValue(color)), 60) << std::hex << color;
        EXPECT_NE(other, RGB(255, 255, 255)) << "which is nothing on paper";
    }
    EXPECT_EQ(gradient_other_end(0, 1), 1u);
}
