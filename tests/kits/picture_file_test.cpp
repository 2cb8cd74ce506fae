#include "kits/imaging/picture_file.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/dib_transform.h"
#include "picture_text.h"
#include "program.h"
#include "samples.h"
#include "slowness.h"
#include "support/files.h"

// Odd sizes, so that rows end within a byte; every pixel differs from its neighbours.
static Dib sample(int bits)
{
    DibDraft draft(21, 10, bits);
    for (int y = 0; y < draft.height(); y++)
        for (int x = 0; x < draft.width(); x++)
            draft.set(x, y,
                      bits > 8 ? x * 0x0C0000 + y * 0x1800 + (x + y) * 8 : (x * 3 + y * 5 + x * y) & ((1 << bits) - 1));
    return draft.finish();
}

static int largest_difference(const Dib& a, const Dib& b)
{
    if (a.width() != b.width() || a.height() != b.height())
        return 999;
    int largest = 0;
    for (int y = 0; y < a.height(); y++)
        for (int x = 0; x < a.width(); x++)
            for (int shift : {0, 8, 16})
                largest = std::max(largest, std::abs(static_cast<int>(a.color(x, y) >> shift & 255) -
                                                     static_cast<int>(b.color(x, y) >> shift & 255)));
    return largest;
}

struct KindCase {
    const char* extension;
    PictureKind kind;
    std::vector<int> depths;
    int most_off = 0;
};
static const KindCase kind_cases[] = {
    {".bmp", PictureKind::bmp, {1, 4, 8, 24, 32}},
    {".bmp", PictureKind::bmp, {16}, 8},
    {".bmp", PictureKind::os2_bmp, {1, 4, 8, 24}},
    {".png", PictureKind::png, {1, 4, 8, 24}},
    {".tif", PictureKind::tiff, {1, 4, 8, 24}},
    {".tif", PictureKind::tiff_fax_runs, {1}},
    {".tif", PictureKind::tiff_fax_3, {1}},
    {".tif", PictureKind::tiff_fax_3_2d, {1}},
    {".tif", PictureKind::tiff_fax_4, {1}},
    {".cal", PictureKind::cals, {1}},
    {".gif", PictureKind::gif, {8}, 20},
    {".jpg", PictureKind::jpeg, {24}, 60},
    {".jtf", PictureKind::tiff_jpeg, {24}, 60},
    {".jp2", PictureKind::jpeg_2000, {24}, 20},
    {".j2k", PictureKind::jpeg_2000_codes, {24}, 20},
    {".pcx", PictureKind::pcx, {1, 4, 8, 24}},
    {".tga", PictureKind::targa, {8, 24, 32}},
    {".tga", PictureKind::targa, {16}, 8},
    {".ras", PictureKind::sun_raster, {1, 4, 8, 24, 32}},
    {".eps", PictureKind::eps, {24}},
    {".img", PictureKind::gem_image, {1}},
    {".pct", PictureKind::pict, {1, 4, 8, 24}},
    {".msp", PictureKind::ms_paint, {1}},
    {".psd", PictureKind::photoshop, {1, 8, 24}},
    {".wpg", PictureKind::word_perfect, {1, 4, 8}},
};

TEST(PictureFile, EachKindComesBackAsItWasSaved)
{
    const TestFolder folder;
    for (const KindCase& c : kind_cases)
        for (int bits : c.depths) {
            SCOPED_TRACE(std::string(c.extension) + " " + std::to_string(bits));
            const std::string path = folder / ("picture" + std::string(c.extension));
            const Dib dib = sample(bits == 16 ? 24 : bits);
            ASSERT_EQ(save_picture_file(path, dib, c.kind, bits), PictureError::none);
            const LoadedPicture loaded = load_picture_file(path);
            ASSERT_TRUE(loaded);
            EXPECT_EQ(loaded.bits_per_pixel, bits);
            EXPECT_LE(largest_difference(loaded.dib, dib), c.most_off);
        }
}

// Runs of all lengths in both colours, and rows that resemble the one above more or less
static Dib runs_of_all_lengths()
{
    DibDraft draft(2700, 160, 1);
    for (int y = 0; y < draft.height(); y++) {
        const int from = y * 7 % 50, until = from + (y < 70 ? y : y * 16);
        for (int x = 0; x < draft.width(); x++)
            draft.set(x, y, (x >= from && x < until) == (y % 3 == 0));
    }
    return draft.finish();
}

TEST(PictureFile, FaxCodesHoldRunsOfAnyLength)
{
    const Dib dib = runs_of_all_lengths();
    for (FaxCoding coding : {FaxCoding::runs, FaxCoding::group_3, FaxCoding::group_3_2d, FaxCoding::group_4}) {
        const LoadedPicture loaded = parse_picture(write_fax_tiff(dib, coding), "a.tif");
        ASSERT_TRUE(loaded);
        EXPECT_EQ(largest_difference(loaded.dib, dib), 0) << static_cast<int>(coding);
    }
}

TEST(PictureFile, FaxPageHasItsWidthAndItsEnd)
{
    const Bytes page = write_fax(DibDraft(8, 1, 1).finish(), FaxCoding::group_3);  // a black byte
    const Bytes codes = {0x00, 0x13, 0x51, 0x58, 0x59, 0x00, 0x10, 0x01, 0x00, 0x10, 0x01, 0x00, 0x10, 0x01};
    EXPECT_EQ(page, codes);
}

static Dib soft_colors()
{
    DibDraft draft(37, 29, 24);
    for (int y = 0; y < draft.height(); y++)
        for (int x = 0; x < draft.width(); x++)
            draft.set(x, y, (x * 6) << 16 | (y * 8) << 8 | (255 - x * 3 - y * 3));
    return draft.finish();
}

TEST(PictureFile, JpegPixelsMayShareTheirColor)
{
    const TestFolder folder;
    for (PictureKind kind : {PictureKind::jpeg, PictureKind::jpeg_422, PictureKind::jpeg_411,
                             PictureKind::tiff_jpeg_422, PictureKind::tiff_jpeg_411}) {
        ASSERT_EQ(save_picture_file(folder / "a.jff", soft_colors(), kind, 24, 30), PictureError::none);
        EXPECT_LE(largest_difference(load_picture_file(folder / "a.jff").dib, soft_colors()), 16);
    }
    save_picture_file(folder / "a.jpg", soft_colors(), PictureKind::jpeg, 8);
    EXPECT_LE(largest_difference(load_picture_file(folder / "a.jpg").dib, pic_make_grey_dib(soft_colors())), 8);
}

TEST(PictureFile, JpegIsSmallerWithLessQuality)
{
    const TestFolder folder;
    const auto size_with = [&folder](int quality) {
        save_picture_file(folder / "a.jpg", sample(24), PictureKind::jpeg, 24, quality);
        return load_picture_file(folder / "a.jpg").file_size;
    };
    EXPECT_GT(size_with(2), size_with(30));
    EXPECT_GT(size_with(30), size_with(255));
}

TEST(PictureFile, MacPaintHasOneSize)
{
    const TestFolder folder;
    ASSERT_EQ(save_picture_file(folder / "a.mac", sample(1), PictureKind::mac_paint, 1), PictureError::none);
    const LoadedPicture loaded = load_picture_file(folder / "a.mac");
    EXPECT_EQ(largest_difference(loaded.dib, pic_resize_dib(sample(1), 576, 720, Scaling::exact)), 0);
}

TEST(PictureFile, MetafileIsDrawnInItsSize)
{
    const LoadedPicture loaded = parse_picture(write_wmf(sample(24)), "a.wmf");
    ASSERT_TRUE(loaded);
    EXPECT_LE(largest_difference(loaded.dib, sample(24)), 0);
}

static Bytes file_of(PictureKind kind, int bits)
{
    const TestFolder folder;
    save_picture_file(folder / "sample", sample(bits), kind, bits);
    return read_file(folder / "sample").value_or(Bytes());
}

TEST(PictureFile, PhotosStandUprightAsTheirCameraTells)
{
    const Bytes jpeg = file_of(PictureKind::jpeg, 24);
    for (const bool from_big_end : {false, true}) {
        const std::string_view notes = from_big_end ? std::string_view(
                                                          "\xFF\xE1\0\x22"
                                                          "Exif\0\0MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03"
                                                          "\0\0\0\x01\0\x06\0\0\0\0\0\0",
                                                          36)
                                                    : std::string_view(
                                                          "\xFF\xE1\0\x22"
                                                          "Exif\0\0II*\0\x08\0\0\0\x01\0\x12\x01\x03\0"
                                                          "\x01\0\0\0\x06\0\0\0\0\0\0\0",
                                                          36);
        Bytes photo = jpeg;
        photo.insert(photo.begin() + 2, notes.begin(), notes.end());
        EXPECT_LE(largest_difference(parse_picture(photo, "a.jpg").dib,
                                     pic_rotate_dib(parse_picture(jpeg, "a.jpg").dib, 270)),
                  0);
    }
}

static void overwrite(Bytes& file, size_t at, const Bytes& bytes) { std::ranges::copy(bytes, file.begin() + at); }

TEST(PictureFile, MetafileLiesWhereItsHeaderTells)
{
    Bytes file = write_wmf(sample(24));
    overwrite(file, 6, {5, 0, 0, 0, 26, 0});  // from the sixth column on, as wide as before
    EXPECT_EQ(parse_picture(file, "a.wmf").dib.value(0, 3), sample(24).value(5, 3));
}

TEST(PictureFile, IsDecodedOnceAsLongAsItStays)
{
    const TestFolder folder;
    const std::string path = folder / "photo.png";
    const auto write = [&path](int bits, DWORD day) {
        save_picture_file(path, sample(bits), PictureKind::png, bits);
        const FILETIME time = {0, 0x01D00000 + day};
        const UniqueHandle file(CreateFileA(path.c_str(), GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, nullptr));
        SetFileTime(file.get(), nullptr, nullptr, &time);
    };
    write(24, 1);
    const Dib first = load_picture_file(path).dib;
    EXPECT_EQ(load_picture_file(path).dib, first);
    write(8, 2);
    EXPECT_EQ(load_picture_file(path).bits_per_pixel, 8);
    DeleteFileA(path.c_str());
    EXPECT_FALSE(load_picture_file(path));
}

static Bytes bytes_of(std::string_view text) { return {text.begin(), text.end()}; }

struct AmigaForm {
    uint8_t width, height, planes, has_mask = 0, is_packed = 0;
};

static Bytes amiga_file(std::string_view kind, const AmigaForm& form, uint32_t mode, std::string_view colors,
                        const Bytes& body)
{
    const Bytes header = {0, form.width, 0, form.height, 0, 0, 0, 0, form.planes, form.has_mask, form.is_packed, 0,
                          0, 0,          1, 1,           0, 0, 0, 0};
    ByteWriter mode_bytes, table, file;
    put_big_endian(mode_bytes, mode, 4);
    for (const char letter : colors)
        put_big_endian(table, color_of(letter), 3);
    table.zeros(colors.size() % 2);
    file.text("FORM"), file.zeros(4), file.text(kind);
    const std::pair<const char*, Bytes> chunks[] = {
        {"BMHD", header}, {"CAMG", mode_bytes.take()}, {"CMAP", table.take()}, {"BODY", body}};
    for (const auto& [name, content] : chunks)
        file.text(name), put_big_endian(file, content.size(), 4), file.bytes(content);
    return file.take();
}

// Rows of 202 bytes, eight pixels of which are shown
static Bytes macintosh_file(std::initializer_list<uint8_t> rows)
{
    ByteWriter file;
    const int height = static_cast<int>(rows.size());
    file.zeros(512 + 2), put_words(file, {0, 0, height, 8, 0x1101});
    file.u8(0x98), put_words(file, {202, 0, 0, height, 8, 0, 0, height, 8, 0, 0, height, 8, 0});
    for (const uint8_t pixels : rows)
        file.bytes(Bytes{0, 6, 0, pixels, 0x81, 0, 0xB8, 0});
    file.u8(0xFF);
    return file.take();
}

struct SmallFile {
    const char* name;
    Bytes file;
    Rows expected;
};

static std::vector<SmallFile> small_files()
{
    constexpr uint32_t half_bright = 0x80, held_colors = 0x800;
    return {
        {"planes.iff",
         amiga_file("ILBM", {4, 2, 2}, 0, ".rgb", {0x50, 0, 0x30, 0, 0xC0, 0, 0xC0, 0}),
         {".rgb", "bb.."}},
        {"packed.iff",
         amiga_file("ILBM", {4, 2, 2, 0, 1}, 0, ".rgb", {1, 0x50, 0, 1, 0x30, 0, 0xFF, 0, 0xFF, 0xFF}),
         {".rgb", "gggg"}},
        {"mask.iff", amiga_file("ILBM", {4, 2, 1, 1}, 0, ".r", {0x50, 0, 0xF0, 0, 0x30, 0, 0xF0, 0}), {".r.r", "..rr"}},
        {"half_bright.iff",
         amiga_file("ILBM", {2, 1, 6}, half_bright, std::string(32, '.'), {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x40, 0}),
         {".?"}},
        {"held_colors.iff",
         amiga_file("ILBM", {4, 1, 6}, held_colors, ".#", {0xE0, 0, 0x60, 0, 0x60, 0, 0x60, 0, 0x20, 0, 0x50, 0}),
         {"#r?b"}},
        {"bytes.lbm", amiga_file("PBM ", {3, 2, 8}, 0, ".rgb", {1, 2, 3, 0, 0, 0, 1, 0}), {"rgb", "..r"}},
        {"long_rows.pict", macintosh_file({0x81, 0x7E}), {"#......#", ".######."}},
        {"greys.cut", {5, 0, 2, 0, 0, 0, 6, 0, 0x83, 0xFF, 2, 0, 0, 0, 3, 0, 0x85, 0, 0}, {"...##", "#####"}},
        {"bits.xbm",
         bytes_of("#define a_width 10\n#define a_height 2\nstatic char a_bits[] = {0x01, 0x02,\n 0xfe, 0x01};"),
         {"#........#", ".########."}},
        {"names.xpm",
         bytes_of("/* XPM */\nstatic char* a[] = {\"7 1 7 1\", \"a c Red\", \"b s sky m white c Light Sky Blue\","
                  "\"c c grey100\", \"d m black\", \"e c #00F\", \"f c None\", \"  c lime\", \"abcdef \"};"),
         {"r?.#b.g"}},
        {"comments.eps",
         bytes_of("%!PS-Adobe-3.0 EPSF-3.0\n%%BeginPreview: 10 2 1 2\n% 8040\n% 7F80\n%%EndPreview\nshowpage\n"),
         {"#........#", ".########."}},
    };
}

TEST(PictureFile, FilesOfOldProgramsAreRead)
{
    for (const SmallFile& c : small_files())
        EXPECT_EQ(text_of(parse_picture(c.file, c.name).dib), c.expected) << c.name;
}

TEST(PictureFile, ColorsMayLieInAFileBesideThePicture)
{
    const TestFolder folder;
    constexpr uint8_t last = 78, highest = 63;
    constexpr size_t first_at = 40, last_at = 512;  // 508 would be in two blocks
    Bytes colors = {'A', 'H', 0, 0, 0, 0, 10, 0, 0, 0, 0, 0, last, 0, highest, 0, highest, 0, highest, 0};
    colors.resize(last_at + 6);
    colors[first_at] = colors[last_at + 4] = highest;
    write_file(folder / "a.pal", colors);
    write_file(folder / "a.cut", Bytes{3, 0, 1, 0, 0, 0, 5, 0, 3, 0, 1, last, 0});
    EXPECT_EQ(text_of(load_picture_file(folder / "a.cut").dib), Rows{"r#b"});
}

// Behind a table of places and sizes
TEST(PictureFile, DrawingsShowThePreviewThatLiesInTheirFile)
{
    ByteWriter file;
    const Bytes preview = write_wmf(sample(24));
    file.text("\xC5\xD0\xD3\xC6");
    for (const size_t number : {size_t{30}, size_t{4}, size_t{34}, preview.size(), size_t{0}, size_t{0}})
        file.u32(static_cast<uint32_t>(number));
    file.u16(0xFFFF), file.text("%!PS"), file.bytes(preview);
    EXPECT_EQ(largest_difference(parse_picture(file.result(), "a.eps").dib, sample(24)), 0);
}

static Bytes tiff_of(std::initializer_list<std::pair<int, uint32_t>> fields)
{
    constexpr int number = 4;
    ByteWriter file;
    file.text("II*"), file.u8(0), file.u32(8), file.u16(static_cast<uint16_t>(fields.size()));
    for (const auto& [tag, value] : fields)
        file.u16(static_cast<uint16_t>(tag)), file.u16(number), file.u32(1), file.u32(value);
    file.u32(0);
    return file.take();
}

// Besides the colours they may hold what somebody had marked, and all of a tall picture may lie in one part.
TEST(PictureFile, TiffFilesWithMoreThanColorsAreRead)
{
    constexpr uint32_t height = 5000, start = 122, greys = 1, rgb = 2, inks = 5;
    const struct {
        uint32_t meaning, samples, bits, filled, color;
    } cases[] = {{greys, 2, 16, 0, 0xFFFFFF}, {rgb, 5, 8, 2, 0x0000FF}, {inks, 5, 8, 3, 0}, {inks, 5, 16, 3, 0}};
    for (const auto& [meaning, samples, bits, filled, color] : cases) {
        const uint32_t bytes = bits / 8, pixel_size = samples * bytes;
        Bytes file = tiff_of({{256, 1},
                              {257, height},
                              {258, bits},
                              {259, 1},
                              {262, meaning},
                              {273, start},
                              {277, samples},
                              {279, height * pixel_size}});
        file.resize(start + height * pixel_size);
        for (size_t pixel = start; pixel < file.size(); pixel += pixel_size)
            std::fill_n(&file[pixel + filled * bytes], bytes, 255);
        const LoadedPicture loaded = parse_picture(file, "a.tif");
        ASSERT_TRUE(loaded) << meaning << " " << bits;
        EXPECT_EQ(loaded.dib.height(), static_cast<int>(height));
        EXPECT_EQ(loaded.dib.value(0, height - 1), color) << meaning << " " << bits;
    }
}

// Known figures of the purest colours of a screen
TEST(PictureFile, TiffColorsOfPrintShopsLookTheSame)
{
    constexpr int signed_contrasts = 8, unsigned_contrasts = 9;
    const struct {
        int lightness, red_or_green, yellow_or_blue;
        uint32_t color;
    } cases[] = {{138, 81, 70, 0xFF0000}, {224, -79, 81, 0x00FF00}, {75, 68, -112, 0x0000FF}, {255, 0, 0, 0xFFFFFF}};
    for (const auto& [lightness, red_or_green, yellow_or_blue, color] : cases)
        for (const uint32_t meaning : {signed_contrasts, unsigned_contrasts}) {
            Bytes file =
                tiff_of({{256, 1}, {257, 1}, {258, 8}, {259, 1}, {262, meaning}, {273, 110}, {277, 3}, {279, 3}});
            const int middle = meaning == signed_contrasts ? 0 : 128;
            for (const int sample : {lightness, red_or_green + middle, yellow_or_blue + middle})
                file.push_back(static_cast<uint8_t>(sample));
            DibDraft expected(1, 1, 24);
            expected.set(0, 0, color);
            EXPECT_LE(largest_difference(parse_picture(file, "a.tif").dib, expected.finish()), 12)
                << std::hex << color << " " << meaning;
        }
}

TEST(PictureFile, SaysWhatIsWrong)
{
    const TestFolder folder;
    EXPECT_EQ(load_picture_file(folder / "missing.png").error, PictureError::cannot_read);
    write_file(folder / "text.bmp", "Kein Bild");
    EXPECT_EQ(load_picture_file(folder / "text.bmp").error, PictureError::unknown_kind);
    EXPECT_EQ(parse_picture(bytes_of("%!PS-Adobe-3.0 EPSF-3.0\nshowpage\n"), "a.eps").error, PictureError::no_preview);
    EXPECT_EQ(parse_picture(bytes_of("/* XPM */ {\"1 1 1 1\", \"a c blurple\", \"a\"}"), "a.xpm").error,
              PictureError::unknown_form);
    EXPECT_EQ(parse_picture(tiff_of({{256, 8}, {257, 8}, {258, 64}, {259, 1}, {339, 3}}), "floating.tif").error,
              PictureError::unknown_form);
    for (const char* newer : {"\0\0\0\x18"
                              "ftypheic\0\0\0\0",
                              "RIFF\x24\0\0\0WEBPVP8 "})
        EXPECT_EQ(parse_picture({reinterpret_cast<const uint8_t*>(newer), 16}, "a.jpg").error,
                  PictureError::newer_kind);
    Bytes panorama = file_of(PictureKind::png, 24);
    std::ranges::copy(Bytes{0, 0, 0x9C, 0x40, 0, 0, 0, 9}, panorama.begin() + 16);  // 40000 pixels wide
    panorama.resize(50000);
    EXPECT_EQ(parse_picture(panorama, "a.png").error, PictureError::too_large);
    write_file(folder / "short.bmp", "BM");
    EXPECT_EQ(load_picture_file(folder / "short.bmp").error, PictureError::damaged);
    EXPECT_EQ(save_picture_file(folder / "no\\folder\\a.bmp", sample(8), PictureKind::bmp, 8),
              PictureError::cannot_write);
    EXPECT_EQ(save_picture_file(folder / "wide.pct", DibDraft(8192, 1, 24).finish(), PictureKind::pict, 24),
              PictureError::cannot_write_kind);
}

// 8 bits in run lengths: four equal pixels, three given ones, a jump
static Bytes run_length_bmp()
{
    Bytes file = file_of(PictureKind::bmp, 8);
    const size_t rows_at = 14 + 40 + 1024;
    file[14 + 16] = BI_RLE8;
    file.resize(rows_at);
    const Bytes runs = {4, 7, 0, 3, 1, 2, 3, 0, 0, 2, 1, 2, 9, 5, 0, 0, 1, 1, 0, 1};
    file.insert(file.end(), runs.begin(), runs.end());
    return file;
}

// 32 bits whose colours lie where three masks behind the header tell
static Bytes masked_bmp()
{
    Bytes file = file_of(PictureKind::bmp, 32);
    file[10] += 12;
    file[14 + 16] = BI_BITFIELDS;
    const Bytes masks = {0, 0, 0xFF, 0, 0, 0xFF, 0, 0, 0xFF, 0, 0, 0};
    file.insert(file.begin() + 14 + 40, masks.begin(), masks.end());
    return file;
}

TEST(PictureFile, ColorsLieWhereTheMasksTell)
{
    Bytes file = masked_bmp();
    EXPECT_EQ(largest_difference(parse_picture(file, "a.bmp").dib, sample(32)), 0);
    overwrite(file, 14 + 40, {0, 0, 0, 0});
    const Dib without_red = parse_picture(file, "a.bmp").dib;
    ASSERT_TRUE(without_red);
    EXPECT_EQ(without_red.value(20, 9), sample(32).value(20, 9) & 0xFFFF);
}

// A bitmap of twice the height, the lower half of which is the mask
static Bytes icon_file()
{
    const Bytes picture = file_of(PictureKind::bmp, 4);
    Bytes file = {0, 0, 1, 0, 1, 0, 21, 10, 0, 0, 1, 0, 4, 0, 0, 0, 0, 0, 22, 0, 0, 0};
    file.insert(file.end(), picture.begin() + 14, picture.end());
    overwrite(file, 22 + 8, {20});
    file.resize(file.size() + 4 * 10);
    overwrite(file, 14, {static_cast<uint8_t>(file.size() - 22), static_cast<uint8_t>((file.size() - 22) >> 8)});
    return file;
}

static Bytes enhanced_metafile(int tool_size = 3)
{
    const HDC recorder = CreateEnhMetaFileA(nullptr, nullptr, nullptr, nullptr);
    const POINT points[] = {{10, 10}, {90, 20}, {50, 80}};
    {
        const UniqueBrush brush(CreateSolidBrush(RGB(200, 0, 0)));
        const UniquePen pen(CreatePen(PS_DASH, tool_size, RGB(0, 0, 200)));
        const UniqueFont font(CreateFontA(tool_size * 5, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, "Arial"));
        const Selected filled(recorder, brush.get()), dashed(recorder, pen.get()), written(recorder, font.get());
        Polygon(recorder, points, 3);
        SaveDC(recorder);
        TextOutA(recorder, 20, 20, "Metall", 6);
        RestoreDC(recorder, -1);
        StretchDIBits(recorder, 40, 40, 30, 30, 0, 0, 21, 10, sample(8).rows(), sample(8).info(), DIB_RGB_COLORS,
                      SRCCOPY);
    }
    const HENHMETAFILE metafile = CloseEnhMetaFile(recorder);
    Bytes file(GetEnhMetaFileBits(metafile, 0, nullptr));
    GetEnhMetaFileBits(metafile, static_cast<UINT>(file.size()), file.data());
    DeleteEnhMetaFile(metafile);
    return file;
}

struct DamageCase {
    const char* name;
    Bytes file;
};

static std::vector<DamageCase> sound_files()
{
    std::vector<DamageCase> files = {
        {"a.bmp", run_length_bmp()},
        {"a.bmp", masked_bmp()},
        {"a.emf", enhanced_metafile()},
        {"a.ico", icon_file()},
        {"a.wmf", write_wmf(sample(4))},
        {"a.mac", file_of(PictureKind::mac_paint, 1)},
        {"a.pbm", bytes_of("P1 # bits\n4 2\n0101\n1 0 1 0\n")},
        {"a.pgm", bytes_of("P5\n3 2\n255\nabcdef")},
        {"a.ppm", bytes_of("P3\n2 1\n15\n15 0 0  0 15 0\n")},
    };
    for (const SmallFile& c : small_files())
        files.push_back({c.name, c.file});
    for (const KindCase& c : kind_cases)
        for (int bits : c.depths)
            if (bits != 16)
                files.push_back({c.extension, file_of(c.kind, bits)});
    for (const char* name :
         {"old_jpeg.tif", "old_jpeg_tables.tif", "blocks.tif", "deep.tif", "two_bits.pcx", "first.pict", "calls.pict"})
        files.push_back({name, read_file(sample("pictures\\" + std::string(name))).value_or(Bytes())});
    return files;
}

TEST(DamagedPicture, SoundFilesAreRead)
{
    for (const DamageCase& c : sound_files())
        EXPECT_TRUE(parse_picture(c.file, c.name)) << c.name;
}

TEST(DamagedPicture, CutAtAnyByteIsRefusedOrRead)
{
    for (const DamageCase& c : sound_files())
        for (size_t size = 0; size < c.file.size(); size += size < 200 ? 1 : 7 + c.file.size() / 300)
            parse_picture(std::span(c.file).first(size), c.name);
}

TEST(DamagedPicture, WrongBytesAreRefusedOrRead)
{
    std::mt19937 random(1);
    constexpr uint8_t extremes[] = {0, 1, 0x7F, 0x80, 0xFF};
    for (const DamageCase& c : sound_files())
        for (int round = 0; round < 60; round++) {
            Bytes file = c.file;
            for (int i = 0; i < 3; i++)
                file[random() % std::min<size_t>(file.size(), round % 2 ? 120 : file.size())] = extremes[random() % 5];
            parse_picture(file, c.name);
        }
}

TEST(DamagedPicture, MetafileThatWouldBeStretchedWithoutEndIsRefused)
{
    Bytes file = enhanced_metafile();
    constexpr size_t width_of_device_mm_at = 80;
    overwrite(file, width_of_device_mm_at, {0x50, 0x40, 0xA2, 0x0D});
    EXPECT_FALSE(parse_picture(file, "a.emf"));
}

// Numbers that the system takes as they are: the first ended the program, the last took seconds.
TEST(DamagedPicture, MetafileIsPlayedWithinBounds)
{
    const struct {
        DWORD record;
        size_t at;
        int32_t value;
        bool is_read;
    } cases[] = {{EMR_RESTOREDC, 8, INT32_MIN, true},
                 {EMR_HEADER, offsetof(ENHMETAHEADER, rclFrame.bottom), -1, false},
                 {EMR_HEADER, offsetof(ENHMETAHEADER, rclFrame.right), INT32_MAX, false},
                 {EMR_EXTCREATEFONTINDIRECTW, 16, INT32_MAX, true}};
    for (const auto& c : cases) {
        Bytes file = enhanced_metafile();
        size_t record = 0;
        const auto number = [&](size_t at) { return reinterpret_cast<int32_t&>(file.at(at)); };
        while (static_cast<DWORD>(number(record)) != c.record)
            record += number(record + 4);
        memcpy(&file[record + c.at], &c.value, sizeof c.value);
        const DWORD start = GetTickCount();
        EXPECT_EQ(c.is_read, static_cast<bool>(parse_picture(file, "a.emf"))) << c.record << " " << c.at;
        EXPECT_LT(GetTickCount() - start, 5000u * slowness()) << c.record;
    }
}

TEST(DamagedPicture, HugePensAndLettersOfAMetafileTakeNoTime)
{
    const DWORD start = GetTickCount();
    EXPECT_TRUE(parse_picture(enhanced_metafile(1 << 23), "a.emf"));
    EXPECT_LT(GetTickCount() - start, 5000u * slowness());
}

static Bytes metafile_of_curve(int last_window, int pen_width, const RECT& frame)
{
    const HDC recorder = CreateMetaFileA(nullptr);
    SetMapMode(recorder, MM_ANISOTROPIC);
    SetWindowExtEx(recorder, 100, 100, nullptr);  // the first one is the size of the picture
    SetWindowExtEx(recorder, last_window, last_window, nullptr);
    const HPEN pen = CreatePen(PS_INSIDEFRAME, pen_width, 0);
    SelectObject(recorder, pen);
    Ellipse(recorder, frame.left, frame.top, frame.right, frame.bottom);
    const HMETAFILE metafile = CloseMetaFile(recorder);
    Bytes file(GetMetaFileBitsEx(metafile, 0, nullptr));
    GetMetaFileBitsEx(metafile, static_cast<UINT>(file.size()), file.data());
    DeleteMetaFile(metafile);
    DeleteObject(pen);
    return file;
}

// For a pen without room in its frame the system wrote past its memory; a circle of kilometres never ended.
TEST(DamagedPicture, CurvesOfAMetafileStayInBounds)
{
    for (int i = 0; i < 30; ++i)
        EXPECT_TRUE(parse_picture(metafile_of_curve(100, 90, {-10, 10, 60, 25}), "a.wmf"));
    EXPECT_TRUE(parse_picture(metafile_of_curve(10, 1, {-32000, -32000, 32000, 32000}), "a.wmf"));
}

// The first one names itself as the part where its picture lies, the second has millions of parts that lie nowhere.
TEST(DamagedPicture, TiffFileOfEndlessPartsIsRefused)
{
    const DWORD start = GetTickCount();
    EXPECT_FALSE(parse_picture(tiff_of({{256, 8}, {257, 8}, {259, 7}, {273, 0}, {279, 74}}), "a.tif"));
    EXPECT_FALSE(parse_picture(
        tiff_of({{256, 5000}, {257, 5000}, {258, 8}, {259, 1}, {262, 2}, {277, 3}, {284, 2}, {322, 1}, {323, 1}}),
        "a.tif"));
    EXPECT_LT(GetTickCount() - start, 5000u * slowness());
}

TEST(DamagedPicture, HugeSizeOfAFewBytesIsRefused)  // before memory is taken for it
{
    const Bytes jpeg = file_of(PictureKind::jpeg, 24), start_of_frame = {0xFF, 0xC0};
    const size_t jpeg_size_at = std::ranges::search(jpeg, start_of_frame).begin() - jpeg.begin() + 5;
    const struct {
        Bytes file;
        size_t size_at;
        Bytes ten_thousand_twice;
    } cases[] = {{file_of(PictureKind::png, 24), 16, {0, 0, 0x27, 0x10, 0, 0, 0x27, 0x10}},
                 {file_of(PictureKind::gif, 8), 6, {0x10, 0x27, 0x10, 0x27}},
                 {jpeg, jpeg_size_at, {0x27, 0x10, 0x27, 0x10}}};
    for (const auto& c : cases) {
        Bytes file = c.file;
        ASSERT_EQ(look_at_system_picture(file).error, PictureError::none);
        overwrite(file, c.size_at, c.ten_thousand_twice);
        EXPECT_EQ(look_at_system_picture(file).error, PictureError::damaged) << "signature " << int{file[1]};
    }

    ByteWriter unfilled;  // run lengths that end at once
    unfilled.text("BM"), unfilled.zeros(8), unfilled.u32(62);
    constexpr uint32_t fields[] = {40, 20000, 10000, 8 << 16 | 1, BI_RLE8, 0, 0, 0, 2, 0, 0, 0, 0x100};
    for (const uint32_t field : fields)
        unfilled.u32(field);
    EXPECT_FALSE(parse_picture(unfilled.result(), "a.bmp"));
}
