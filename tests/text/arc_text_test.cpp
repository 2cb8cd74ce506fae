#include "text/arc_text.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "support/gdi.h"
#include "support/measure.h"
#include "text/text_metrics.h"

static RECT ink_between(const PixelBitmap& drawn, int left, int right)
{
    RECT ink = {right, drawn.height, left, 0};
    for (int y = 0; y < drawn.height; ++y)
        for (int x = left; x < right; ++x)
            if (drawn.colour(x, y) != RGB(255, 255, 255))
                ink = {std::min<LONG>(ink.left, x), std::min<LONG>(ink.top, y), std::max<LONG>(ink.right, x),
                       std::max<LONG>(ink.bottom, y)};
    return ink;
}

// Letters that look the same from both sides, in the middle of the arc: so does the whole.
TEST(ArcText, StandsUprightAboveAndBelowItsCircle)
{
    constexpr int side = 600, middle = side / 2;
    for (const bool is_underlined : {false, true}) {
        for (const bool is_lower : {false, true}) {
            ElementRecord text;
            text.kind = ElementKind::text, text.text = "HOH HOH", text.face_name = "Arial", text.arc_amount = 1;
            text.set_letter_height(-200);
            text.set_underlined(is_underlined);
            text.arc_radius = text.arc_extra = 150;
            text.set_style(style_arc_other_side, is_lower);
            text_set_arc_middle(text, is_lower ? 270 : 90);
            const int height = cut(text_select_element_font(text).cell_height / dots_per_unit);

            PixelBitmap drawn(side, side);
            const MemoryDc dc(nullptr, drawn.bitmap.get());
            fill_area(dc, {0, 0, side, side}, RGB(255, 255, 255));
            SetBkMode(dc, TRANSPARENT);
            text_draw_arc_text(dc, text, text_element_font(text, -64),
                               {{middle, middle}, 150, height, text.angle, is_lower, 1 / dots_per_unit}, {});
            GdiFlush();
            const RECT left = ink_between(drawn, 0, middle), right = ink_between(drawn, middle, side);
            EXPECT_NEAR(middle - left.left, right.right - middle, 4) << is_lower;
            EXPECT_NEAR(left.top, right.top, 3) << is_lower;
            EXPECT_NEAR(left.bottom, right.bottom, 3) << is_lower;
        }
    }
}

TEST(ArcText, TellsItsTurnWithinOneCircleHoweverLongItIs)
{
    ElementRecord text;
    text.kind = ElementKind::text, text.text = std::string(60, 'W'), text.face_name = "Arial", text.arc_amount = 1;
    text.set_letter_height(-50);
    text.arc_radius = text.arc_extra = 8;
    for (const bool is_lower : {false, true}) {
        text.set_style(style_arc_other_side, is_lower);
        for (text.angle = 0; text.angle < 360; text.angle += 45) {
            EXPECT_GE(text_arc_turn(text), 0) << text.angle;
            EXPECT_LT(text_arc_turn(text), 360) << text.angle;
        }
    }
}

TEST(ArcText, IsAsLongOnItsReadingLineAsAStraightText)
{
    text_measure_by([](const LOGFONTA&) {
        FontMetrics metrics;
        metrics.widths.fill(25), metrics.cell_height = 50, metrics.ascent = 40;
        return metrics;
    });
    ElementRecord text;
    text.kind = ElementKind::text, text.text = "ABCDEFGH", text.arc_amount = 1;
    for (const bool is_lower : {false, true}) {
        const ArcPlace place = {{0, 0}, 1000, 500, 0, is_lower, 10};  // pixels for a dot
        const std::vector<POINT> outline = text_arc_outline(text, place);
        const POINT first = outline.front(), last = outline[outline.size() / 2 - 1];
        const double turn = std::atan2(last.y, last.x) - std::atan2(first.y, first.x);
        const double reading_line = is_lower ? 1000 + 400 : 1000 + 100;
        EXPECT_NEAR(std::abs(std::remainder(turn, 2 * std::numbers::pi)) * reading_line, 8 * 250, 5) << is_lower;
    }
    text_measure_by(nullptr);
}
