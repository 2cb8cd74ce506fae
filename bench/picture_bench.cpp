#include <gtest/gtest.h>

#include <random>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/dib_drawing.h"
#include "kits/imaging/dib_transform.h"
#include "support/gdi.h"
#include "timing.h"

static Dib photo()  // 12 megapixels
{
    std::mt19937 random(1);
    DibDraft draft(40, 30, 24);
    for (int y = 0; y < draft.height(); y++)
        for (int x = 0; x < draft.width(); x++)
            draft.set(x, y, random() & 0xFFFFFF);
    return pic_resize_dib(draft.finish(), 4000, 3000, Scaling::smooth);
}

static double first_painting_ms(const char* what, const Dib& picture, const RECT& place, const PictureLook& look = {})
{
    const WindowDc screen(nullptr);
    const MemoryDc canvas(screen, place.right, place.bottom);
    return fastest_ms(what, 5, [&] {
        picture.kept_for_drawing().reset();
        draw_picture(canvas, picture, place, look);
    });
}

// The work surface paints all pictures again with each change.
TEST(Picture, IsPaintedAgainAtTheCostOfACopy)
{
    constexpr int sizes = 10;
    const Dib large = photo();
    std::vector<Dib> scaled;
    for (int i = 0; i < sizes; i++)
        scaled.push_back(pic_resize_dib(large, 400 - i, 300, Scaling::smooth));
    const WindowDc screen(nullptr);
    const MemoryDc canvas(screen, 800, 600);
    const RECT place = {10, 10, 410, 310};
    const double first = first_painting_ms("photo in that place, first time", large, place);
    const auto copy = [&] {
        for (int i = 0; i < 100; i++) {
            const Dib& picture = scaled[i % sizes];
            const int width = picture.width();
            StretchDIBits(canvas, 10, 10, width, 300, 0, 0, width, 300, picture.rows(), picture.info(), DIB_RGB_COLORS,
                          SRCCOPY);
        }
    };
    const auto paint_again = [&] {
        for (int i = 0; i < 100; i++)
            draw_picture(canvas, large, {10, 10, 410 - i % sizes, 310});
    };
    const auto ms = fastest_in_turns(20, {{"copies of photos in ten sizes, bare calls, 100 x", copy},
                                          {"photo there in ten sizes, again, 100 x", paint_again}});
    EXPECT_LT(first, 300);
    EXPECT_LT(ms[1], 1.5 * ms[0]);
    first_painting_ms("the same with a transparent colour, first time", large, place,
                      {.transparent = RGB(255, 255, 255)});
}

// Zoomed, a large picture shows but a part of itself.
TEST(Picture, TurnedByAFreeAngleIsZoomedLikeAStraightOne)
{
    const WindowDc screen(nullptr);
    const MemoryDc window(screen, 1200, 800);
    const Dib picture = photo();
    const auto zooming_ms = [&](const char* what, int angle) {
        return fastest_ms(what, 5, [&] {
            picture.kept_for_drawing().reset();
            for (const int width : {1400, 2100, 2800})
                draw_picture(window, picture, {-width / 3, -width / 3, width * 2 / 3, width / 2}, {.angle = angle});
        });
    };
    const double straight = zooming_ms("photo in three steps of zoom", 0);
    EXPECT_LT(zooming_ms("the same turned by 30 degrees", 30), 1.5 * straight);
}

TEST(Picture, WithAColorTableTakesLittleLongerThanAPhoto)
{
    DibDraft draft(40, 30, 8);
    for (int y = 0; y < draft.height(); y++)
        for (int x = 0; x < draft.width(); x++)
            draft.set(x, y, x * y % 256);
    const Dib scan = pic_resize_dib(draft.finish(), 4000, 3000, Scaling::exact);
    const RECT place = {10, 10, 410, 310};
    const double photo_ms = first_painting_ms("photo of 12 megapixels, first time", photo(), place);
    EXPECT_LT(first_painting_ms("scan of that size in greys, first time", scan, place), 4 * photo_ms);
}

static Bytes tiff_of_inks(int width, int height)  // with 16 bits a sample, as print shops send them
{
    constexpr int short_type = 3, long_type = 4, start = 122;
    const struct {
        int tag, type, value;
    } fields[] = {{256, long_type, width}, {257, long_type, height}, {258, short_type, 16},
                  {259, short_type, 1},    {262, short_type, 5},     {273, long_type, start},
                  {277, short_type, 4},    {278, long_type, height}, {279, long_type, width * height * 8}};
    ByteWriter file;
    file.text("II*"), file.u8(0), file.u32(8), file.u16(static_cast<uint16_t>(std::size(fields)));
    for (const auto& [tag, type, value] : fields)
        file.u16(static_cast<uint16_t>(tag)), file.u16(static_cast<uint16_t>(type)), file.u32(1), file.u32(value);
    file.u32(0);
    std::mt19937 random(1);
    Bytes bytes = file.take();
    bytes.resize(start + size_t{8} * width * height);
    std::generate(bytes.begin() + start, bytes.end(), [&random] { return static_cast<uint8_t>(random()); });
    return bytes;
}

TEST(Picture, OfAPrintShopIsLoadedLikeAPhoto)
{
    const Dib picture = photo();
    const auto loading_ms = [](const char* what, const Bytes& file) {
        return fastest_ms(what, 3, [&] { EXPECT_TRUE(parse_picture(file, "a")); });
    };
    const double usual = loading_ms("load a JPEG of 12 megapixels", write_jpeg(picture, {}));
    EXPECT_LT(loading_ms("TIFF with inks of 16 bits", tiff_of_inks(picture.width(), picture.height())), 2 * usual);
    EXPECT_LT(loading_ms("JPEG 2000", write_jpeg_2000(picture, 50, true)), 3 * usual);
}

TEST(Picture, OfBlackAndWhiteDotsIsPaintedLikeAColoredOne)
{
    const Dib colored = pic_resize_dib(photo(), 2400, 1600, Scaling::smooth), dots = pic_convert_dib(colored, 1);
    for (const int width : {1000, 1600, 2400}) {
        printf("2400 x 1600 pixels, %d wide\n", width);
        const RECT place = {0, 0, width, width * 2 / 3};
        const double usual = first_painting_ms("in colours, first time", colored, place);
        EXPECT_LT(first_painting_ms("in black and white", dots, place), 1.2 * usual);
    }
}
