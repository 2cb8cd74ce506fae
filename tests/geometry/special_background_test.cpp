#include "geometry/special_background.h"

#include <gtest/gtest.h>

#include "kits/imaging/picture_file.h"
#include "program.h"

static void install(const TestFolder& folder, const char* name, int width, int height)
{
    save_picture_file(folder / name, DibDraft(width, height, 24).finish(), PictureKind::png, 24);
}

TEST(SheetPicture, BelongsToItsProductAndTurnsWithTheLabel)
{
    const TestFolder folder;
    install(folder, "ppd_m.hl4", 30, 20);
    Document document;
    const WorkAreaPicture& picture = document.work_area_picture;
    document.format.code = "m1";
    ovl_load_special_background(document);
    EXPECT_EQ(picture.bitmap.width(), 30);

    ovl_turn_sheet_picture(document.work_area_picture);  // there is no other one yet
    EXPECT_EQ(picture.file, "ppd_m.hl4");
    install(folder, "ppd_m.vl4", 20, 30);
    ovl_turn_sheet_picture(document.work_area_picture);
    EXPECT_EQ(picture.file, "ppd_m.vl4");
    EXPECT_EQ(picture.bitmap.width(), 20);
    ovl_turn_sheet_picture(document.work_area_picture);
    EXPECT_EQ(picture.file, "ppd_m.hl4");

    document.format.code = "m3";
    ovl_load_special_background(document);
    EXPECT_FALSE(picture.bitmap);
    EXPECT_EQ(picture.file, "");
}
