#include "ui/pictures.h"

#include <gtest/gtest.h>

TEST(Pictures, ShowTheirGroundWhereTheyAreTransparent)
{
    const COLORREF ground = RGB(10, 200, 30);
    const UniqueBitmap cell = ui_cut_picture("MENU_COMMAND", 5, 13, ground);
    ASSERT_TRUE(cell);
    const MemoryDc dc(nullptr, cell.get());
    EXPECT_EQ(GetPixel(dc, 0, 12), ground);
    int drawn = 0;
    for (int i = 0; i < 13 * 13; ++i)
        drawn += GetPixel(dc, i % 13, i / 13) != ground;
    EXPECT_GT(drawn, 20);
    EXPECT_FALSE(ui_cut_picture("MENU_COMMAND", 2000, 13, ground));
}

TEST(Pictures, FillLists)
{
    const UniqueImageList list = ui_load_picture_list("TREEVIEW");
    EXPECT_EQ(ImageList_GetImageCount(list.get()), 4);
    EXPECT_FALSE(ui_load_picture_list("NO_SUCH_STRIP"));
}
