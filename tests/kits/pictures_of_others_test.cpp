#include <gtest/gtest.h>

#include <algorithm>

#include "kits/imaging/dib_drawing.h"
#include "kits/imaging/dib_transform.h"
#include "kits/imaging/picture_file.h"
#include "printed_pages.h"
#include "samples.h"
#include "support/gdi.h"

// Pictures of other programs look on screen and paper as there, made smaller, as they are and made larger. Each file
// shows one of the pictures in samples/pictures.

struct PictureCase {
    const char *file, *options;  // of ImageMagick; without them the file lies beside the picture: it writes none such
    const char* shown = "colors";
    int most_off = 2;
};
static const PictureCase cases[] = {
    {"1.bmp", "", "dots"},
    {"4.bmp", "", "sixteen"},
    {"8.bmp", "-colors 99"},
    {"run_lengths.bmp", "-compress rle -colors 99"},
    {"16.bmp", "-define bmp:subtype=RGB565", "colors", 9},
    {"24.bmp", ""},
    {"alpha.bmp", "", "clear"},
    {"1.png", "", "dots"},
    {"2.png", "", "four"},
    {"4.png", "-interlace png", "sixteen"},
    {"grey.png", "-colorspace gray"},
    {"24.png", "-interlace png"},
    {"48.png", "-depth 16"},
    {"alpha.png", "", "clear"},
    {"dots.gif", "", "dots"},
    {"colors.gif", "-interlace gif -colors 99"},
    {"colors.jpg", "-quality 100", "colors", 8},
    {"grey.jpg", "-quality 100 -colorspace gray", "colors", 4},
    {"stepwise.jpg", "-quality 100 -interlace jpeg", "colors", 8},
    {"inks.jpg", "-quality 100 -colorspace cmyk", "colors", 12},
    {"plain.tif", "-compress none", "dots"},
    {"fax_3.tif", "-compress fax", "dots"},
    {"fax_4.tif", "-compress group4 -define tiff:rows-per-strip=8", "dots"},
    {"fax.tif", nullptr, "dots"},
    {"two_bits.tif", "-compress lzw -depth 2", "four"},
    {"four_bits.tif", "-compress lzw -depth 4 -endian msb", "sixteen"},
    {"eight_bits.tif", "-compress rle -colors 99"},
    {"grey_2.tif", "-colorspace gray -posterize 4 -depth 2"},
    {"grey.tif", "-colorspace gray"},
    {"grey_16.tif", "-colorspace gray -depth 16 -compress zip"},
    {"strips.tif", "-compress lzw -define tiff:predictor=2 -define tiff:rows-per-strip=8"},
    {"tiles.tif", "-compress zip -endian msb -define tiff:tile-geometry=16x16"},
    {"planes.tif", "-compress lzw -interlace plane"},
    {"plane_tiles.tif", "-compress none -interlace plane -endian msb -define tiff:tile-geometry=16x16"},
    {"run_length_planes.tif", "-compress rle -interlace plane"},
    {"deep_planes.tif", "-depth 16 -interlace plane -endian msb"},
    {"alpha_planes.tif", "-compress lzw -interlace plane", "clear"},
    {"alpha_table.tif", "-compress lzw -type palettematte", "clear"},
    {"jpeg.tif", "-compress jpeg -quality 100 -define tiff:rows-per-strip=8", "colors", 12},
    {"jpeg_tiles.tif", "-compress jpeg -quality 100 -endian msb -define tiff:tile-geometry=16x16", "colors", 12},
    {"jpeg_planes.tif", "-compress jpeg -quality 100 -interlace plane", "colors", 12},
    {"old_jpeg.tif", nullptr, "colors", 12},
    {"old_jpeg_tables.tif", nullptr, "colors", 50},
    {"blocks.tif", nullptr, "colors", 12},
    {"deep.tif", nullptr, "four"},
    {"inks.tif", "-colorspace cmyk -compress lzw"},
    {"deep_inks.tif", "-colorspace cmyk -depth 16 -compress zip -define tiff:predictor=2 -endian msb"},
    {"floating.tif", "-depth 32 -define quantum:format=floating-point -compress lzw -endian msb"},
    {"packed_floating.tif", "-depth 32 -define quantum:format=floating-point -compress zip -define tiff:predictor=3"},
    {"lab.tif", "-colorspace lab -compress lzw", "colors", 40},
    {"deep_lab.tif", "-colorspace lab -depth 16", "colors", 24},
    {"two_bits.pcx", nullptr, "four"},
    {"planes.pcx", nullptr, "sixteen"},
    {"eight_bits.pcx", "", "sixteen"},
    {"colors.pcx", ""},
    {"alpha.pcx", "", "clear"},
    {"sixteen.tga", "-orient TopLeft", "sixteen"},
    {"colors.tga", "-orient TopLeft -compress rle"},
    {"alpha.tga", "-orient TopLeft", "clear"},
    {"dots.ras", "", "dots"},
    {"sixteen.ras", "", "sixteen"},
    {"alpha.ras", "", "clear"},
    {"dots.pbm", "", "dots"},
    {"text.pbm", "-compress none", "dots"},
    {"grey.pgm", "-colorspace gray"},
    {"deep.ppm", "-depth 16"},
    {"plain.sgi", "-compress none"},
    {"alpha.sgi", "", "clear"},
    {"dots.xbm", "", "dots"},
    {"colors.xpm", ""},
    {"colors.xwd", ""},
    {"preview.ept2", "-colors 99"},
    {"colors.ico", ""},
    {"dots.cal", "", "dots"},
    {"dots.msp", nullptr, "dots"},
    {"dots.psd", "", "dots"},
    {"alpha.psd", "", "clear"},
    {"deep.psd", "-depth 16"},
    {"inks.psd", "-colorspace cmyk"},
    {"deep_inks.psd", "-colorspace cmyk -depth 16", "clear", 3},
    {"alpha.jp2", "-quality 100", "clear", 4},
    {"grey.j2k", "-quality 100 -colorspace gray", "colors", 4},
    {"first.pict", nullptr, "dots"},
    {"calls.pict", nullptr, "colors", 8},
    {"sixteen.pict", "", "sixteen"},
    {"colors.pict", ""},
};

// A picture in one of its sizes on a page: that of the smaller or the whole one, each pixel of which is so wide.
struct Size {
    const char* name;
    int width, height, pixel;
    POINT at;
    int most_off = 0;  // more than that of the file: there are several ways to make a picture smaller
};
constexpr Size sizes[] = {{"10", 4, 3, 1, {0, 0}, 10}, {"100", 40, 30, 1, {20, 0}}, {"100", 40, 30, 10, {0, 40}}};
constexpr int per_row = 4, per_page = 20;

static RECT place_of(int number, const Size& size)
{
    const LONG left = number % per_row * 440 + size.at.x, top = number % per_page / per_row * 355 + size.at.y;
    return {left, top, left + size.width * size.pixel, top + size.height * size.pixel};
}

static int largest_difference(const Dib& page, const RECT& place, const Size& size, const Dib& shown)
{
    int largest = 0;
    for (int y = 0; y < size.height; y++)
        for (int x = 0; x < size.width; x++) {
            const int middle = size.pixel / 2;
            const COLORREF expected = shown.color(x, y),
                           seen = page.color(place.left + x * size.pixel + middle, place.top + y * size.pixel + middle);
            for (int shift : {0, 8, 16})
                largest = std::max(largest, std::abs(static_cast<int>(expected >> shift & 255) -
                                                     static_cast<int>(seen >> shift & 255)));
        }
    return largest;
}

// Makes the files, and beside each what ImageMagick shows of it, in percent of its size.
static void make_files(const std::string& folder)
{
    CreateDirectoryA(("Z:" + folder).c_str(), nullptr);
    for (const std::string name : {"colors.png", "dots.png", "four.png", "sixteen.png"})
        CopyFileA(sample("pictures\\" + name).c_str(), ("Z:" + folder + "/" + name).c_str(), FALSE);
    std::string commands = "export MAGICK_THREAD_LIMIT=1; cd " + folder +
                           "; convert colors.png -channel A -evaluate set 40% -alpha on -region 10x10 -evaluate set 0"
                           " +region -depth 8 clear.png; ";
    for (const PictureCase& c : cases) {
        const std::string file = c.file;
        commands += "convert " + std::string(c.shown) + ".png -depth 8 " +
                    (c.options ? c.options + (" -write " + file) : "") +
                    " -colorspace sRGB -background white -alpha remove -depth 8 -write png24:" + file +
                    ".100 -filter triangle -resize 10% png24:" + file + ".10 & ";
    }
    run_on_host(commands + "wait");
}

static Dib white_page()
{
    DibDraft draft(PrintedPages::page_px, PrintedPages::page_px, 24);
    for (int y = 0; y < draft.height(); y++)
        std::fill_n(draft.row(y), 3 * draft.width(), uint8_t{255});
    return draft.finish();
}

TEST(PicturesOfOthers, LookAsThere)
{
    const std::string folder = "/tmp/pictures-" + std::to_string(GetCurrentProcessId());
    make_files(folder);
    const auto load = [&](const std::string& file) { return load_picture_file("Z:" + folder + "/" + file).dib; };
    std::vector<Dib> pictures;
    for (const PictureCase& c : cases) {
        pictures.push_back(c.options ? load(c.file)
                                     : load_picture_file(sample("pictures\\" + std::string(c.file))).dib);
        EXPECT_EQ(pictures.back().width(), sizes[1].width) << c.file;
    }
    PrintedPages paper("16m");
    std::vector<Dib> screens;
    const int count = static_cast<int>(pictures.size());
    for (int first = 0; first < count; first += per_page) {
        const auto draw = [&](HDC dc) {
            for (int i = first; i < std::min(first + per_page, count); i++)
                for (const Size& size : sizes)
                    draw_picture(dc, pictures[i], place_of(i, size));
        };
        screens.push_back(pic_draw_on_dib(white_page(), draw));
        paper.add_page(draw);
    }
    for (int page = 0; page < static_cast<int>(screens.size()); page++) {
        const Dib printed = load_picture_file(paper.picture(page + 1)).dib;
        ASSERT_EQ(printed.width(), PrintedPages::page_px);
        for (int i = page * per_page; i < std::min((page + 1) * per_page, count); i++)
            for (const Size& size : sizes) {
                const int most_off = cases[i].most_off + size.most_off;
                const Dib shown = load(std::string(cases[i].file) + "." + size.name);
                ASSERT_EQ(shown.width(), size.width) << cases[i].file;
                SCOPED_TRACE(cases[i].file + (" " + std::to_string(size.width * size.pixel)) + " pixels wide");
                EXPECT_LE(largest_difference(screens[page], place_of(i, size), size, shown), most_off) << "on screen";
                EXPECT_LE(largest_difference(printed, place_of(i, size), size, shown), most_off) << "on paper";
            }
    }
    run_on_host("rm -r " + folder);
}

TEST(PicturesOfOthers, LetTheGroundShineThroughAsThere)
{
    const std::string folder = "/tmp/clear-" + std::to_string(GetCurrentProcessId());
    CreateDirectoryA(("Z:" + folder).c_str(), nullptr);
    CopyFileA(sample("pictures\\colors.png").c_str(), ("Z:" + folder + "/colors.png").c_str(), FALSE);
    const std::string files[] = {"half.png", "half.bmp", "half.tga", "half.ras", "half.sgi",
                                 "half.tif", "half.jp2", "logo.png", "logo.gif", "logo.ico"};
    run_on_host(
        "cd " + folder +
        "; convert colors.png -alpha set -channel A -evaluate set 40% half.png; convert colors.png -alpha set"
        " -channel A -region 20x30+20+0 -evaluate set 0 +region logo.png; for kind in bmp tga ras sgi tif jp2; do"
        " convert half.png -orient TopLeft -quality 100 half.$kind; done; convert logo.png -colors 99 logo.gif;"
        " convert logo.png logo.ico; for f in half.* logo.*; do"
        " convert $f -background '#0080ff' -alpha remove -depth 8 png24:$f.blue; done");
    constexpr RECT page = {0, 0, 40, 30};
    const auto draw = [&](HDC dc, const Dib& picture) {
        const auto ground = [](const RECT& seen) {
            return pic_draw_on_dib(DibDraft(width_of(seen), height_of(seen), 24).finish(), [&](HDC memory) {
                fill_area(memory, {0, 0, width_of(seen), height_of(seen)}, RGB(0, 128, 255));
            });
        };
        fill_area(dc, page, RGB(0, 128, 255));
        draw_picture(dc, picture, page, {}, ground);
    };
    PrintedPages paper("16m");
    std::vector<Dib> screens;
    for (const std::string& file : files) {
        const Dib picture = load_picture_file("Z:" + folder + "/" + file).dib;
        screens.push_back(pic_draw_on_dib(white_page(), [&](HDC dc) { draw(dc, picture); }));
        paper.add_page([&](HDC dc) { draw(dc, picture); });
    }
    for (int i = 0; i < static_cast<int>(std::size(files)); i++) {
        const Dib shown = load_picture_file("Z:" + folder + "/" + files[i] + ".blue").dib;
        ASSERT_EQ(shown.width(), 40) << files[i];
        const Size size = {"", 40, 30, 1, {}};
        EXPECT_LE(largest_difference(screens[i], page, size, shown), 6) << files[i] << " on screen";
        EXPECT_LE(largest_difference(load_picture_file(paper.picture(i + 1)).dib, page, size, shown), 6)
            << files[i] << " on paper";
    }
    run_on_host("rm -r " + folder);
}

// Numbers for more colours than screens show, as photos of cameras and phones have them
TEST(PicturesOfOthers, HaveTheColoursThatTheirProfileTells)
{
    const std::string folder = "/tmp/profiles-" + std::to_string(GetCurrentProcessId());
    CreateDirectoryA(("Z:" + folder).c_str(), nullptr);
    CopyFileA(sample("pictures\\colors.png").c_str(), ("Z:" + folder + "/colors.png").c_str(), FALSE);
    const char* const files[] = {"a.jpg", "a.png", "a.tif", "a.psd"};
    run_on_host("cd " + folder + "; profiles=/usr/share/color/icc/ghostscript; for f in a.jpg a.png a.tif a.psd; do" +
                " convert colors.png -quality 100 -profile $profiles/srgb.icc -profile $profiles/a98.icc $f; done;"
                " for f in a.*; do convert $f -strip plain-$f; done");
    const auto difference = [&](const std::string& file) {
        return largest_difference(load_picture_file("Z:" + folder + "/" + file).dib, {0, 0, 40, 30},
                                  {"", 40, 30, 1, {}}, load_picture_file(sample("pictures\\colors.png")).dib);
    };
    for (const std::string file : files) {
        EXPECT_LE(difference(file), 12) << file;
        EXPECT_GT(difference("plain-" + file), 30) << file;
    }
    const char* const inks[] = {"inks.jpg", "inks.tif", "inks.psd"};  // of a print shop, and what they look like there
    run_on_host("cd " + folder +
                "; profiles=/usr/share/color/icc/ghostscript; for f in inks.jpg inks.tif inks.psd; do" +
                " convert colors.png -quality 100 -profile $profiles/srgb.icc -profile $profiles/default_cmyk.icc $f;"
                " convert $f[0] -intent relative -black-point-compensation -profile $profiles/srgb.icc $f.png; done");
    for (const std::string file : inks) {
        const Dib read = load_picture_file("Z:" + folder + "/" + file).dib;
        EXPECT_EQ(read.bits_per_pixel(), 24) << "nothing shines through";
        EXPECT_LE(largest_difference(read, {0, 0, 40, 30}, {"", 40, 30, 1, {}},
                                     load_picture_file("Z:" + folder + "/" + file + ".png").dib),
                  18)
            << file;
    }
    run_on_host("rm -r " + folder);
}

TEST(PicturesOfOthers, ShowThereWhatIsSavedHere)
{
    constexpr struct {
        const char* file;
        PictureKind kind;
        int bits, most_off = 0;
    } saved[] = {
        {"1.bmp", PictureKind::bmp, 1},
        {"24.bmp", PictureKind::bmp, 24},
        {"32.bmp", PictureKind::bmp, 32},
        {"os2.bmp", PictureKind::os2_bmp, 24},
        {"1.png", PictureKind::png, 1},
        {"24.png", PictureKind::png, 24},
        {"a.jpg", PictureKind::jpeg, 24, 12},
        {"jpeg.tif", PictureKind::tiff_jpeg, 24, 12},
        {"a.jp2", PictureKind::jpeg_2000, 24, 12},
        {"24.tif", PictureKind::tiff, 24},
        {"runs.tif", PictureKind::tiff_fax_runs, 1},
        {"fax_3.tif", PictureKind::tiff_fax_3, 1},
        {"fax_3_2d.tif", PictureKind::tiff_fax_3_2d, 1},
        {"fax_4.tif", PictureKind::tiff_fax_4, 1},
        {"a.cal", PictureKind::cals, 1},
        {"a.pcx", PictureKind::pcx, 24},
        {"16.tga", PictureKind::targa, 16, 8},
        {"24.tga", PictureKind::targa, 24},
        {"32.tga", PictureKind::targa, 32},
        {"1.ras", PictureKind::sun_raster, 1},
        {"24.ras", PictureKind::sun_raster, 24},
        {"32.ras", PictureKind::sun_raster, 32},
        {"1.pct", PictureKind::pict, 1},
        {"24.pct", PictureKind::pict, 24},
        {"1.psd", PictureKind::photoshop, 1},
        {"24.psd", PictureKind::photoshop, 24},
        {"1.wpg", PictureKind::word_perfect, 1},
    };
    const std::string folder = "/tmp/saved-" + std::to_string(GetCurrentProcessId());
    CreateDirectoryA(("Z:" + folder).c_str(), nullptr);
    const Dib colors = load_picture_file(sample("pictures\\colors.png")).dib,
              dots = load_picture_file(sample("pictures\\dots.png")).dib;
    for (const auto& c : saved)
        save_picture_file("Z:" + folder + "/" + c.file, c.bits == 1 ? dots : colors, c.kind, c.bits, 2);
    run_on_host("cd " + folder +
                "; for f in *; do convert $f -background white -alpha remove -depth 8 png24:$f.shown; done");
    for (const auto& c : saved) {
        const Dib shown = load_picture_file("Z:" + folder + "/" + c.file + ".shown").dib;
        ASSERT_EQ(shown.width(), colors.width()) << c.file;
        EXPECT_LE(largest_difference(shown, {0, 0, 40, 30}, {"", 40, 30, 1, {}}, c.bits == 1 ? dots : colors),
                  c.most_off)
            << c.file;
    }
    run_on_host("rm -r " + folder);
}
