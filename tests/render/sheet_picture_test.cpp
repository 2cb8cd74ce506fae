#include "render/sheet_picture.h"

#include <gtest/gtest.h>

#include "render/sheet_contents.h"
#include "support/gdi.h"

TEST(SheetPicture, ShowsWhatIsPrintedAndWhatThePrinterDoesNotReach)
{
    SheetFormat format;
    format.code = "iv";
    format.sheet_width = 200, format.sheet_height = 300;
    format.label_width = 80, format.label_height = 60;
    format.left_offset = format.top_offset = 10, format.pitch_x = 90, format.pitch_y = 70;
    format.columns = format.rows = 2;
    PixelBitmap bitmap(200, 300);
    {
        const WindowDc screen(nullptr);
        const MemoryDc dc(screen, bitmap.bitmap.get());
        ovl_draw_format_preview(dc, format, {{0, 0}, 1},
                                {.labels = {LabelMark::filled, LabelMark::chosen}, .margins = {3, 5}});
        GdiFlush();
    }
    constexpr COLORREF white = RGB(255, 255, 255), blue = RGB(0, 0, 255);
    const struct {
        int x, y;
        COLORREF color;
    } pixels[] = {{50, 40, filled_label_color},
                  {10, 40, 0},
                  {140, 40, chosen_label_color},
                  {140, 110, white},
                  {150, 250, white},
                  {1, 150, blue},
                  {198, 150, blue},
                  {100, 2, blue},
                  {100, 297, blue}};
    for (const auto& pixel : pixels)
        EXPECT_EQ(bitmap.colour(pixel.x, pixel.y), pixel.color) << pixel.x << ", " << pixel.y;
}

TEST(SheetPicture, CutMarksAreTurnedWithTheSheet)
{
    SheetFormat format;
    format.code = "iv";
    format.sheet_width = 200, format.sheet_height = 300;
    format.label_width = 80, format.label_height = 60;
    format.left_offset = 30, format.top_offset = 20;
    format.columns = format.rows = 1;
    const struct {
        int orientation;
        POINT above, before;  // the marks of the label's upper left corner
    } cases[] = {
        {0, {30, 5}, {5, 20}}, {90, {295, 30}, {279, 5}}, {180, {169, 295}, {195, 279}}, {270, {5, 169}, {20, 195}}};
    for (const auto& [orientation, above, before] : cases) {
        PixelBitmap bitmap(300, 300);
        {
            const WindowDc screen(nullptr);
            const MemoryDc dc(screen, bitmap.bitmap.get());
            ovl_draw_format_preview(dc, format, {{0, 0}, 1, orientation}, {.cut_marks = true});
            GdiFlush();
        }
        for (const POINT mark : {above, before})
            EXPECT_EQ(bitmap.colour(mark.x, mark.y), RGB(0, 0, 0)) << orientation << ": " << mark.x << ", " << mark.y;
    }
}

TEST(SheetContents, ColouredLabelsThatTouchLeaveNoWhiteLine)
{
    Document document;
    SheetFormat& format = document.format;
    format.code = "iv";
    format.sheet_width = format.sheet_height = 40;
    format.label_width = format.pitch_x = 12.7, format.label_height = format.pitch_y = 11.3;
    format.columns = format.rows = 3;
    document.labels.resize(9);
    document.background.kind = LabelBackground::colour, document.background.color = RGB(255, 0, 0);
    const SheetView printer = {{0, 0}, 300 / 25.4};
    PixelBitmap bitmap(450, 400);
    {
        const WindowDc screen(nullptr);
        const MemoryDc dc(screen, bitmap.bitmap.get());
        for (int label = 0; label < 9; ++label)
            draw_label_contents(dc, document, label, printer, View::printer);
        GdiFlush();
    }
    int white = 0;
    for (int x = 0; x < 449; ++x)
        white += bitmap.colour(x, 200) != document.background.color;
    for (int y = 0; y < 399; ++y)
        white += bitmap.colour(200, y) != document.background.color;
    EXPECT_EQ(white, 0);
}
