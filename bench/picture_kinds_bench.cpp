#include <gtest/gtest.h>

#include "kits/imaging/dib_drawing.h"
#include "kits/imaging/dib_transform.h"
#include "kits/imaging/picture_file.h"
#include "program.h"
#include "support/files.h"
#include "support/gdi.h"
#include "timing.h"

static Dib colored(int width, int height)
{
    DibDraft draft(40, 30, 24);
    for (int y = 0; y < draft.height(); y++)
        for (int x = 0; x < draft.width(); x++)
            draft.set(x, y, x * 0x060000 + y * 0x0800 + (x * y) % 256);
    return pic_resize_dib(draft.finish(), width, height, Scaling::smooth);
}

// The user waits for none much longer than for a photo of its size: loaded, and drawn from a tenth to ten times as
// large.
TEST(PictureKinds, AreShownLikeAPhoto)
{
    constexpr struct {
        const char* name;
        PictureKind kind;
        int bits;
    } cases[] = {
        {"photo.jpg", PictureKind::jpeg, 24},    {"a.bmp", PictureKind::bmp, 24},
        {"1.bmp", PictureKind::bmp, 1},          {"a.png", PictureKind::png, 24},
        {"8.png", PictureKind::png, 8},          {"1.png", PictureKind::png, 1},
        {"a.gif", PictureKind::gif, 8},          {"a.tif", PictureKind::tiff, 24},
        {"1.tif", PictureKind::tiff, 1},         {"jpeg.tif", PictureKind::tiff_jpeg, 24},
        {"fax.tif", PictureKind::tiff_fax_4, 1}, {"a.cal", PictureKind::cals, 1},
        {"a.pcx", PictureKind::pcx, 24},         {"8.pcx", PictureKind::pcx, 8},
        {"4.pcx", PictureKind::pcx, 4},          {"1.pcx", PictureKind::pcx, 1},
        {"a.tga", PictureKind::targa, 24},       {"a.ras", PictureKind::sun_raster, 24},
        {"a.pct", PictureKind::pict, 24},        {"8.pct", PictureKind::pict, 8},
        {"1.pct", PictureKind::pict, 1},         {"a.psd", PictureKind::photoshop, 24},
        {"a.wpg", PictureKind::word_perfect, 8}, {"a.img", PictureKind::gem_image, 1},
        {"a.msp", PictureKind::ms_paint, 1},     {"a.eps", PictureKind::eps, 24},
        {"a.jp2", PictureKind::jpeg_2000, 24},
    };
    const TestFolder folder;
    const Dib picture = colored(2000, 1500);
    const WindowDc screen(nullptr);
    const MemoryDc canvas(screen, picture.width(), picture.height());
    double photo_ms = 0;
    for (const auto& c : cases) {
        ASSERT_EQ(save_picture_file(folder / c.name, picture, c.kind, c.bits), PictureError::none) << c.name;
        const Bytes file = read_file(folder / c.name).value_or(Bytes());
        const double ms = fastest_ms(c.name, 3, [&] {
            const Dib dib = parse_picture(file, c.name).dib;
            for (const int tenths : {1, 10, 100})
                EXPECT_TRUE(draw_picture(canvas, dib, {0, 0, dib.width() * tenths / 10, dib.height() * tenths / 10}));
        });
        photo_ms = photo_ms ? photo_ms : ms;
        EXPECT_LT(ms, 3 * photo_ms) << c.name;  // JPEG 2000 is that much work
    }
}
