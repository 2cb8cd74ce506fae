#include "overlays/guide_marks.h"

#include <gtest/gtest.h>

#include "doc/banner.h"
#include "geometry/orientation.h"
#include "overlays/banner_lines.h"
#include "support/gdi.h"
#include "support/measure.h"

static constexpr COLORREF magenta = RGB(255, 0, 255);

// A label of 400 x 300 pixels at 100 %
struct Drawn {
    Drawn(const char* code, int shape_code, int orientation, double zoom = 1, double margin_x = 0, double margin_y = 0)
        : bitmap(900, 900)
    {
        Document document;
        document.format.code = code;
        document.format.surface_margin_x = margin_x;
        document.format.surface_margin_y = margin_y;
        View view;
        view.zoom = zoom, view.orientation = orientation, view.shape_code = shape_code;
        view.label_width_px = 400, view.label_height_px = 300;
        const WindowDc screen(nullptr);
        const MemoryDc dc(screen, bitmap.bitmap.get());
        PatBlt(dc, 0, 0, 900, 900, WHITENESS);
        draw_guide_marks(dc, {document, view}, false);
        GdiFlush();
    }
    bool vertical_at(int x) const { return count(x, true) > 100; }
    bool horizontal_at(int y) const { return count(y, false) > 100; }

    int count(int at, bool vertical) const
    {
        int marked = 0;
        for (int i = 0; i < 400; ++i)
            marked += (vertical ? bitmap.colour(at, i) : bitmap.colour(i, at)) == magenta;
        return marked;
    }
    PixelBitmap bitmap;
};

TEST(GuideMarks, LieWhereTheProductHasItsFolds)
{
    EXPECT_TRUE(Drawn("xx", 32, 0).vertical_at(53));         // 14 mm
    EXPECT_TRUE(Drawn("xx", 32, 0, 0.5).vertical_at(106));   // at 200 %
    EXPECT_TRUE(Drawn("xx", 32, 0, 1, 15).vertical_at(81));  // beside a margin of 15 mm
    EXPECT_TRUE(Drawn("xx", 32, 90).horizontal_at(53));      // turned with the label
    EXPECT_TRUE(Drawn("xx", 32, 180).vertical_at(400 - 53));
    EXPECT_TRUE(Drawn("ID", 0, 0).horizontal_at(150));   // by the code of the format
    EXPECT_FALSE(Drawn("Id", 0, 0).horizontal_at(150));  // case matters
    EXPECT_TRUE(Drawn("TD", 0, 0, 0.5).horizontal_at(160));
    EXPECT_TRUE(Drawn("le", 0, 0).horizontal_at(100));                // a third of the label,
    EXPECT_TRUE(Drawn("le", 0, 0, 1, 0, 15).horizontal_at(28 + 81));  // not of the surface round it
}

TEST(BannerLines, LieWhereAPageEndsOnAnEnlargedWorkSurface)
{
    for (const BannerDirection direction : {BannerDirection::across, BannerDirection::down}) {
        Document banner = fmt_make_banner({direction, 2, false}, {0, 0});
        banner.format.surface_margin_x = banner.format.surface_margin_y = 20;
        const View view = geo_unit_view(banner, banner.orientation);
        const PixelBitmap bitmap(view.shown_width_px(), view.shown_height_px());
        const WindowDc screen(nullptr);
        const MemoryDc dc(screen, bitmap.bitmap.get());
        PatBlt(dc, 0, 0, view.shown_width_px(), view.shown_height_px(), WHITENESS);
        fmt_draw_banner_page_lines(dc, {banner, view});
        GdiFlush();
        const int end = cut(mm_to_units(10 + fmt_banner_page_mm(banner)));
        const POINT line =
            geo_orient_point(view, direction == BannerDirection::across ? POINT{end, 100} : POINT{100, end});
        EXPECT_EQ(bitmap.colour(line.x, line.y), RGB(204, 204, 204));
    }
}
