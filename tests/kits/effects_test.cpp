#include "kits/imaging/effects.h"

#include <gtest/gtest.h>

#include "picture_text.h"

static Dib filled(int width, int height, uint32_t value)
{
    DibDraft draft(width, height, 24);
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
            draft.set(x, y, value);
    return draft.finish();
}

TEST(Effects, ChangeColors)
{
    struct {
        Effect effect;
        int value;
        uint32_t before, after;
    } cases[] = {
        {Effect::contrast, 100, 0x6080A0, 0x0083FF},    {Effect::contrast, -100, 0x0000FF, 0x808080},
        {Effect::brightness, 20, 0x0064FF, 0x3397FF},   {Effect::brightness, -100, 0xFFFFFF, 0x000000},
        {Effect::saturation, -100, 0xFF0000, 0x4C4C4C}, {Effect::saturation, 100, 0x808080, 0x808080},
        {Effect::hue, 120, 0xFF0000, 0x00FF00},         {Effect::hue, -120, 0xC04040, 0x4040C0},
        {Effect::gamma, 200, 0x400000, 0x800000},       {Effect::solarize, 128, 0xC86400, 0x376400},
        {Effect::solarize, 0, 0xFFFFFF, 0x000000},      {Effect::posterize, 2, 0xC86400, 0xFF0000},
        {Effect::invert, 0, 0x102030, 0xEFDFCF},        {Effect::grey, 0, 0x00FF00, 0x969696},
        {Effect::filter, 0, 0x123456, 0x808080},        {Effect::filter, 16, 0x123456, 0x000000},
        {Effect::average, 5, 0x123456, 0x123456},       {Effect::histogram_contrast, 50, 0x808080, 0x808080},
    };
    for (const auto& c : cases)
        EXPECT_EQ(rgb_value(pic_apply_effect(filled(4, 3, c.before), c.effect, c.value).color(1, 1)), c.after)
            << static_cast<int>(c.effect) << " " << c.value;
}

TEST(Effects, NeutralValuesChangeNothing)
{
    const Dib dib = picture({"rgb.", "#.r#", "bg#r"});
    const std::pair<Effect, int> cases[] = {
        {Effect::contrast, 0}, {Effect::brightness, 0}, {Effect::histogram_contrast, 0},
        {Effect::sharpen, 0},  {Effect::saturation, 0}, {Effect::hue, 0},
        {Effect::hue, 360},    {Effect::gamma, 100},    {Effect::solarize, 256},
        {Effect::mosaic, 1},   {Effect::shear, 0},      {Effect::median, 1},
    };
    for (const auto& [effect, value] : cases)
        EXPECT_EQ(text_of(pic_apply_effect(dib, effect, value)), text_of(dib)) << static_cast<int>(effect);
}

TEST(Effects, LookAtNeighbours)
{
    const Rows speck = {".....", ".....", "..#..", ".....", "....."}, none(5, ".....");
    EXPECT_EQ(text_of(pic_apply_effect(picture(speck), Effect::median, 3)), none);
    EXPECT_EQ(text_of(pic_apply_effect(picture(speck), Effect::oil_paint, 3)), none);
    EXPECT_EQ(pic_apply_effect(picture(speck), Effect::average, 3).color(1, 1), RGB(227, 227, 227));  // 255 * 8 / 9
    EXPECT_EQ(pic_apply_effect(picture(speck), Effect::average, 3).color(0, 0), RGB(255, 255, 255));

    const Dib tiles = pic_apply_effect(picture({"#.r", "#.r"}), Effect::mosaic, 2);
    EXPECT_EQ(tiles.color(0, 0), RGB(128, 128, 128));
    EXPECT_EQ(tiles.color(0, 0), tiles.color(1, 1));
    EXPECT_EQ(tiles.color(2, 0), RGB(255, 0, 0));

    // An edge, seen by filters that look for it and for the other direction
    const Dib edge = picture({"##..", "##..", "##.."});
    const auto middle = [&](int filter) {
        return GetRValue(pic_apply_effect(edge, Effect::filter, filter).color(2, 1));
    };
    EXPECT_EQ(middle(23), 255);  // Sobel, upright edges
    EXPECT_EQ(middle(22), 0);    // lying ones
    EXPECT_EQ(middle(2), 255);   // emboss from the east
    EXPECT_EQ(middle(6), 0);     // from the west
}

TEST(Effects, MaskKeepsTheRest)
{
    const Dib dib = picture({"#r.b", "#r.b"}), mask = picture({"##..", "...#"}, 1);
    EXPECT_EQ(text_of(pic_apply_effect(dib, Effect::saturation, 0, mask)), text_of(dib));
    const Dib inverted = pic_apply_effect(dib, Effect::invert, 0, mask);
    EXPECT_EQ(inverted.color(0, 0), RGB(255, 255, 255));
    EXPECT_EQ(inverted.color(3, 0), RGB(0, 0, 255));
    EXPECT_EQ(inverted.color(0, 1), RGB(0, 0, 0));
    EXPECT_EQ(inverted.color(3, 1), RGB(255, 255, 0));
}

TEST(Effects, ChangeShapes)
{
    const Dib flag = picture({"rg#", "b.."});
    EXPECT_EQ(text_of(pic_apply_effect(picture({"###", "###", "###"}), Effect::shear, 45)),
              (Rows{"..###", ".###.", "###.."}));
    EXPECT_EQ(text_of(pic_apply_effect(picture({"##", "##"}), Effect::shear, -45)), (Rows{"##.", ".##"}));
    EXPECT_EQ(text_of(pic_turn_clockwise(flag, 9000, true)), (Rows{"br", ".g", ".#"}));
    EXPECT_EQ(text_of(pic_turn_clockwise(flag, -9000, true)), (Rows{"#.", "g.", "rb"}));
    EXPECT_EQ(pic_turn_clockwise(flag, 3050, false).width(), 3);
    EXPECT_EQ(text_of(pic_trim_dib(picture({"....", ".r..", "..b.", "...."}))), (Rows{"r.", ".b"}));
    EXPECT_EQ(text_of(pic_trim_dib(picture({"..", ".."}))), (Rows{"..", ".."}));
}

TEST(Effects, DitheringKeepsTheBrightness)
{
    const Dib grey = filled(48, 48, 0x404040);
    for (int i = 1; i <= static_cast<int>(Dithering::ordered); i++) {
        const Dib dotted = pic_change_color_resolution(grey, {1, ColorTable::fixed, static_cast<Dithering>(i)});
        int white = 0;
        for (int y = 0; y < 48; y++)
            for (int x = 0; x < 48; x++)
                white += dotted.value(x, y);
        EXPECT_NEAR(white / (48.0 * 48), 0.25, 0.03) << i;
    }
    const Dib halftone = pic_apply_effect(grey, Effect::halftone, 45);
    EXPECT_EQ(halftone.bits_per_pixel(), 1);
    const std::string row = text_of(halftone)[0];
    EXPECT_TRUE(row.find('#') != row.npos && row.find('.') != row.npos) << row;
}

TEST(Effects, ColorTablesServeThePicture)
{
    const Dib soft = picture({"rgb.", "#r.b"}), odd = filled(2, 2, 0x1234AB);
    const auto color = [&odd](int bits, ColorTable table) {
        return rgb_value(pic_change_color_resolution(odd, {bits, table, Dithering::none}).color(1, 1));
    };
    EXPECT_EQ(color(8, ColorTable::best), 0x1234ABu);
    EXPECT_EQ(color(8, ColorTable::fixed), 0x003399u);
    EXPECT_EQ(color(4, ColorTable::fixed), 0x000080u);
    EXPECT_EQ(color(16, ColorTable::fixed), 0x1031ADu);
    EXPECT_EQ(color(32, ColorTable::fixed), 0x1234ABu);
    for (int bits : {4, 8})
        EXPECT_EQ(text_of(pic_change_color_resolution(soft, {bits, ColorTable::identical})), text_of(soft));

    DibDraft greys(256, 1, 24);
    for (int x = 0; x < 256; x++)
        greys.set(x, 0, x * 0x010101);
    const Dib kept = pic_change_color_resolution(greys.finish(), {8, ColorTable::best, Dithering::none});
    for (int x = 0; x < 256; x++)
        ASSERT_EQ(GetGValue(kept.color(x, 0)), x);
}

TEST(Effects, CombinedPicturesShareTheirPaper)
{
    const Dib dib = picture({"r..", "..."}), other = picture({"g."});
    EXPECT_EQ(text_of(pic_combine_dibs(dib, other, true)), (Rows{"#.g", "g.g"}));
    EXPECT_EQ(text_of(pic_combine_dibs(dib, picture({"b"}), false)), (Rows{"#bb", "bbb"}));
}
