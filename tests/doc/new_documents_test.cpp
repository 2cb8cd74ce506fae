#include <gtest/gtest.h>

#include "doc/banner.h"
#include "doc/candidate_format.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "overlays/envelope_aids.h"
#include "program.h"
#include "support/measure.h"

static SheetFormat sheet(int columns, double gap_mm)
{
    SheetFormat format;
    format.code = "xx";
    format.columns = columns, format.rows = 1;
    format.label_width = 60, format.label_height = 40;
    format.pitch_x = 60 + gap_mm, format.pitch_y = 40;
    return format;
}

TEST(NewDocument, WorkSurfaceGrowsOnlyWhereLabelsLeaveRoom)
{
    EXPECT_FALSE(fmt_may_enlarge_surface(sheet(2, 3.9)));
    EXPECT_TRUE(fmt_may_enlarge_surface(sheet(2, 4)));
    EXPECT_TRUE(fmt_may_enlarge_surface(sheet(1, 0)));

    const Document enlarged = fmt_make_document({sheet(1, 0), 1}, true);
    EXPECT_NEAR(enlarged.format.surface_margin_x, 3.97, 0.01);
    EXPECT_EQ(enlarged.work_area_count, 1);
    EXPECT_FALSE(enlarged.work_area());
    EXPECT_EQ(fmt_make_document({sheet(2, 0), 1}, true).format.surface_margin_x, 0);
}

// Their pitches say how the discs are placed, not how near they are.
TEST(NewDocument, DiscsThatNearlyTouchAreNotPrintedOnEachOther)
{
    SheetFormat three;
    three.code = "C1", three.shape_code = shape_ring;
    three.columns = 1, three.rows = 3;
    three.label_width = three.label_height = 117;
    three.pitch_x = 83, three.pitch_y = 168;
    EXPECT_FALSE(fmt_may_enlarge_surface(three));

    SheetFormat two = three;
    two.code = "Cb", two.rows = 2;
    two.pitch_x = 71.65, two.pitch_y = 130.63;
    EXPECT_TRUE(fmt_may_enlarge_surface(two));
}

TEST(NewDocument, TurnedFormatsAreShownLying)
{
    SheetFormat format = sheet(1, 0);
    format.turn = -90;
    EXPECT_EQ(fmt_make_document({format, 1}, false).orientation, 90);
}

TEST(Banner, PagesMakeItsSize)
{
    const struct {
        Banner banner;
        PrinterMargins margins;
        double width, height, pitch_x, page;
        int orientation;
    } cases[] = {{{BannerDirection::across, 3, false}, {0, 0}, 600, 294, 612, 200, 0},
                 {{BannerDirection::down, 3, false}, {0, 0}, 204, 870, 200, 290, 90},
                 {{BannerDirection::across, 2, false}, {5, 5}, 380, 284, 388, 190, 0},
                 {{BannerDirection::across, 2, true}, {0, 0}, 574, 417, 582, 287, 0}};
    for (const auto& c : cases) {
        const Document document = fmt_make_banner(c.banner, c.margins);
        const SheetFormat& format = document.format;
        EXPECT_EQ(format.label_width, c.width);
        EXPECT_EQ(format.label_height, c.height);
        EXPECT_EQ(format.sheet_width, c.width);
        EXPECT_EQ(format.pitch_x, c.pitch_x);
        EXPECT_EQ(document.orientation, c.orientation);
        EXPECT_EQ(fmt_banner_page_mm(document), c.page);
        EXPECT_EQ(fmt_banner_of(document).pages, c.banner.pages);
        EXPECT_EQ(fmt_banner_of(document).a3, c.banner.a3);
    }
}

TEST(Banner, IsNoLongerThanPlacesOfElementsReach)
{
    for (const auto direction : {BannerDirection::across, BannerDirection::down})
        for (const bool a3 : {false, true}) {
            const Banner longest = {direction, fmt_most_banner_pages({direction, 2, a3}), a3};
            const Document document = fmt_make_banner(longest, {0, 0});
            const double length = mm_to_units(std::max(document.format.label_width, document.format.label_height));
            EXPECT_LE(length, INT16_MAX);
            EXPECT_TRUE(longest.pages == most_banner_pages || length + length / longest.pages > INT16_MAX);
        }
}

TEST(Banner, KeepsItsPagesWhenItIsEmptied)
{
    doc_open(fmt_make_banner({BannerDirection::down, 4, false}, {0, 0}), "");
    doc_reset_document();
    const Banner emptied = fmt_banner_of(g_open.document);
    doc_open({}, "");
    EXPECT_EQ(emptied.direction, BannerDirection::down);
    EXPECT_EQ(emptied.pages, 4);
    EXPECT_FALSE(emptied.a3);
}

TEST(SpineLabel, KeepsItsLinesWhenItIsEmptied)
{
    Document label;
    label.guide_variant = 0;
    doc_open(label, "");
    doc_reset_document();
    EXPECT_EQ(g_open.document.guide_variant, 0);
    doc_open({}, "");
}

TEST(AddressFrame, IsKeptForItsFormatAlone)
{
    const TestFolder folder;
    SheetFormat envelope;
    envelope.name = "Umschlag Höhe 110", envelope.code = "U1";
    EXPECT_EQ(fmt_load_address_position(envelope), *fmt_standard_frame("U1"));
    EXPECT_EQ(fmt_load_address_position(envelope).x, 453);

    const AddressFrame moved = {true, 30, 60, 90, 45};
    fmt_save_address_position(envelope, moved);
    EXPECT_EQ(fmt_load_address_position(envelope), moved);
    envelope.code = "U2";  // another envelope of the same name
    EXPECT_EQ(fmt_load_address_position(envelope), *fmt_standard_frame("U2"));
    EXPECT_FALSE(fmt_standard_frame("iv"));
}
