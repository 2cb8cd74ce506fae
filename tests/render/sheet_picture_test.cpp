#include "render/sheet_picture.h"

#include <gtest/gtest.h>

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
                                {.labels = {LabelMark::filled, LabelMark::chosen},
                                 .parts = {},
                                 .printer_margin_x = 3,
                                 .printer_margin_y = 5});
        GdiFlush();
    }
    constexpr COLORREF white = RGB(255, 255, 255), red = RGB(255, 0, 0), green = RGB(0, 255, 0), blue = RGB(0, 0, 255);
    const struct {
        int x, y;
        COLORREF color;
    } pixels[] = {{50, 40, white}, {10, 40, green},  {140, 40, red}, {140, 110, white}, {150, 250, white},
                  {1, 150, blue},  {198, 150, blue}, {100, 2, blue}, {100, 297, blue}};
    for (const auto& pixel : pixels)
        EXPECT_EQ(bitmap.colour(pixel.x, pixel.y), pixel.color) << pixel.x << ", " << pixel.y;
}
