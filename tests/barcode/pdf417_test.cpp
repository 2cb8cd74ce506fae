#include "kits/pdf417/pdf417.h"

#include <gtest/gtest.h>

#include "kits/imaging/dib_drawing.h"
#include "printed_pages.h"

static std::string repeated(const std::string& text, int times)
{
    std::string all;
    while (times-- > 0)
        all += text;
    return all;
}

TEST(Pdf417, IsReadBackFromPaper)
{
    struct Row {
        std::string data;
        Pdf417Shape shape = {};
    };
    const Row rows[] = {
        {"A"},
        {"Etikett Nr. 25; (Lager 7) [B] 100 % \"gut\"", {3, 0}},
        {"Muster GmbH & Co. KG, Stra\337enm\374llerweg 12, 89073 Ulm \304\326\334\344\366\374\337 \200", {0, 4}},
        {"00123456789012345678901234567890123456789012345678901234567890 St\374ck", {10, 6}},
        {repeated("Der L\366we br\374llt. ", 40)},
        {repeated("\304\326\334\344\366\374\337", 100), {0, 0, true}},
        {"Bin\344r", {90, 1, true}},
    };
    PrintedPages paper;
    for (const Row& row : rows) {
        const Dib picture = pdf417_encode(row.data, row.shape);
        ASSERT_TRUE(picture) << row.data;
        EXPECT_TRUE(!row.shape.rows || picture.height() == 9 * row.shape.rows) << row.data;
        EXPECT_TRUE(!row.shape.columns || picture.width() == 3 * (69 + 17 * row.shape.columns)) << row.data;
        paper.add_page([&](HDC dc) {
            draw_picture(dc, picture, {50, 50, 50 + picture.width(), 50 + picture.height()}, {.whole_ink = true});
        });
    }
    const Dib picture = pdf417_encode("gedreht");
    paper.add_page([&](HDC dc) {
        draw_picture(dc, picture, {50, 50, 50 + picture.height(), 50 + picture.width()},
                     {.angle = 90, .whole_ink = true});
    });
    const auto read = paper.read("ZXingReader -1 -bytes -format PDF417");
    for (size_t page = 0; page < std::size(rows); ++page)
        EXPECT_EQ(read[page], rows[page].data);
    EXPECT_EQ(read.back(), "gedreht");
}

TEST(Pdf417, RefusesWhatDoesNotFit)
{
    EXPECT_FALSE(pdf417_encode(""));
    EXPECT_FALSE(pdf417_encode("zwei Reihen", {2, 0}));
    EXPECT_FALSE(pdf417_encode(repeated("x", 200), {3, 3}));
    EXPECT_FALSE(pdf417_encode(repeated("\344", 1200), {0, 0, true}));
    EXPECT_TRUE(pdf417_encode(repeated("x", 1800)));
}
