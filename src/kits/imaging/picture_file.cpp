#include "kits/imaging/picture_file.h"

#include <algorithm>
#include <array>
#include <list>
#include <new>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/dib_transform.h"
#include "kits/imaging/kept.h"
#include "support/file_stamp.h"
#include "support/files.h"
#include "support/paths.h"

struct PictureReader {
    bool (*knows)(FileBytes file);
    DecodedPicture (*read)(FileBytes file);
};
constexpr PictureReader readers[] = {
    {is_system_picture, read_system_picture},
    {is_bmp, read_bmp},
    {is_pcx, read_pcx},
    {is_sun_raster, read_sun_raster},
    {is_portable, read_portable},
    {is_wmf, read_wmf},
    {is_emf, read_emf},
    {is_icon, read_icon},
    {is_cals, read_cals},
    {is_ms_paint, read_ms_paint},
    {is_gem_image, read_gem_image},
    {is_word_perfect, read_word_perfect},
    {is_photoshop, read_photoshop},
    {is_jpeg_2000, read_jpeg_2000},
    {is_pict, read_pict},
    {is_eps, read_eps},
    {is_sgi, read_sgi},
    {is_amiga_picture, read_amiga_picture},
    {is_x_pixmap, read_x_pixmap},
    {is_x_bitmap, read_x_bitmap},
    {is_window_dump, read_window_dump},
};

struct PictureReaderByName {
    const char* extension;
    DecodedPicture (*read)(FileBytes file, const std::string& path);
};
template <auto read>
constexpr auto alone = [](FileBytes file, const std::string&) { return read(file); };
constexpr PictureReaderByName readers_by_name[] = {
    {".tga", alone<read_targa>}, {".mac", alone<read_mac_paint>}, {".cut", read_halo}};

bool begins_with(FileBytes file, std::string_view signature)
{
    return file.size() >= signature.size() &&
           std::equal(signature.begin(), signature.end(), file.begin(),
                      [](char a, uint8_t b) { return static_cast<uint8_t>(a) == b; });
}

uint32_t big_endian(ByteReader& from, int bytes)
{
    uint32_t value = 0;
    while (bytes--)
        value = value << 8 | from.u8();
    return value;
}

void put_big_endian(ByteWriter& file, size_t value, int bytes)
{
    while (bytes--)
        file.u8(static_cast<uint8_t>(value >> bytes * 8));
}

void put_words(ByteWriter& file, std::initializer_list<int> words)
{
    for (int word : words)
        put_big_endian(file, word, 2);
}

static uint32_t on_ground(uint32_t value, int alpha, int ground)
{
    uint32_t mixed = 0;
    for (int shift : {0, 8, 16})
        mixed |= ((value >> shift & 255) * alpha + ground * (255 - alpha) + 127) / 255 << shift;
    return mixed;
}

uint32_t on_white(uint32_t value, int alpha) { return on_ground(value, alpha, 255); }

static void lay_on_ground(std::span<uint32_t> pixels, int ground)
{
    for (uint32_t& pixel : pixels)
        pixel = on_ground(pixel & 0xFFFFFF, pixel >> 24, ground);
}

static std::span<uint32_t> pixels_with_alpha(DibDraft& picture)
{
    if (!picture || picture.bits_per_pixel() != 32)
        return {};
    return {reinterpret_cast<uint32_t*>(picture.row(picture.height() - 1)),
            size_t{1} * picture.width() * picture.height()};
}

void lay_on_white(DibDraft& picture)
{
    const std::span pixels = pixels_with_alpha(picture);
    if (std::ranges::any_of(pixels, [](uint32_t pixel) { return pixel >> 24; }))
        lay_on_ground(pixels, 255);
}

void lay_on_black(DibDraft& picture) { lay_on_ground(pixels_with_alpha(picture), 0); }

// A picture takes no more memory than its file can justify, or a whole sheet of A4 in the best print.
class MemoryLimit {
public:
    explicit MemoryLimit(size_t file_size) : before_(most_dib_bytes)
    {
        constexpr size_t sheet = 140u << 20, best_packing = 300;
        most_dib_bytes = std::min(std::max(sheet, file_size * best_packing), max_dib_bytes);
    }
    ~MemoryLimit() { most_dib_bytes = before_; }
    MemoryLimit(const MemoryLimit&) = delete;
    MemoryLimit& operator=(const MemoryLimit&) = delete;

private:
    size_t before_;
};

LoadedPicture parse_picture(std::span<const uint8_t> file, const std::string& name)
{
    const auto known = std::ranges::find_if(readers, [file](const auto& r) { return r.knows(file); });
    const auto named =
        std::ranges::find_if(readers_by_name, [&name](const auto& r) { return has_extension(name, r.extension); });
    const bool is_known = known != std::end(readers);
    if (!is_known && named == std::end(readers_by_name))
        return {.error = PictureError::unknown_kind};
    const MemoryLimit limit(file.size());
    try {
        DecodedPicture picture = is_known ? known->read(file) : named->read(file, name);
        if (!picture.dib)
            return {.error = picture.error};
        return {std::move(picture.dib), PictureError::none, picture.bits_per_pixel, picture.compression, file.size()};
    } catch (const std::bad_alloc&) {
        return {.error = PictureError::no_memory};
    }
}

// The same labels are looked at again and again: their pictures stay in memory as long as their files do not change.
struct DecodedFile {
    std::string path;
    FileStamp stamp;
    Kept<LoadedPicture> picture;
};

// Somebody may write once more without another time.
static bool is_settled(const FileStamp& file)
{
    constexpr uint64_t two_seconds = 20'000'000;
    FILETIME now;
    GetSystemTimeAsFileTime(&now);
    return file.written + two_seconds < (uint64_t{now.dwHighDateTime} << 32 | now.dwLowDateTime);
}

LoadedPicture load_picture_file(const std::string& path)
{
    static std::list<DecodedFile> kept;
    const FileStamp stamp = read_file_stamp(path).value_or(FileStamp());
    kept.remove_if([&](const DecodedFile& decoded) {
        return decoded.picture.is_gone() || (decoded.path == path && decoded.stamp != stamp);
    });
    if (const auto found = std::ranges::find(kept, path, &DecodedFile::path); found != kept.end())
        return *found->picture.use();
    const auto file = read_file(path);
    const LoadedPicture picture = file ? parse_picture(*file, path) : LoadedPicture{.error = PictureError::cannot_read};
    if (picture && is_absolute_path(path) && is_settled(stamp))
        kept.push_front({path, stamp, Kept(picture, picture.dib.packed().size())});
    return picture;
}

struct SaveForm {
    int bits_per_pixel, quality;
};

struct PictureWriter {
    PictureKind kind;
    std::array<int, 6> depths;  // that the kind can hold
    Bytes (*write)(const Dib& dib, const SaveForm& form);
};
template <FaxCoding coding>
constexpr auto fax_tiff = [](const Dib& dib, const SaveForm&) { return write_fax_tiff(dib, coding); };
template <FaxCoding coding>
constexpr auto fax_page = [](const Dib& dib, const SaveForm&) { return write_fax(dib, coding); };
template <PictureKind kind>
constexpr auto system_picture = [](const Dib& dib, const SaveForm&) { return write_system_picture(dib, kind); };
template <auto write>
constexpr auto plain = [](const Dib& dib, const SaveForm&) { return write(dib); };
template <auto write>
constexpr auto with_16_bits =
    [](const Dib& dib, const SaveForm& form) { return write(dib, form.bits_per_pixel == 16); };
template <auto write, int across, int down>
constexpr auto jpeg_of = [](const Dib& dib, const SaveForm& form) {
    return write(dib, {form.quality, across, down, form.bits_per_pixel == 8});
};

template <bool in_file_format>
constexpr auto jpeg_2000 =
    [](const Dib& dib, const SaveForm& form) { return write_jpeg_2000(dib, form.quality, in_file_format); };

constexpr PictureWriter writers[] = {
    {PictureKind::bmp, {1, 4, 8, 16, 24, 32}, with_16_bits<write_bmp>},
    {PictureKind::os2_bmp, {1, 4, 8, 24}, plain<write_os2_bmp>},
    {PictureKind::png, {1, 4, 8, 24}, system_picture<PictureKind::png>},
    {PictureKind::gif, {8}, system_picture<PictureKind::gif>},
    {PictureKind::jpeg, {24}, jpeg_of<write_jpeg, 1, 1>},
    {PictureKind::jpeg_422, {24}, jpeg_of<write_jpeg, 2, 1>},
    {PictureKind::jpeg_411, {24}, jpeg_of<write_jpeg, 2, 2>},
    {PictureKind::jpeg_2000, {24}, jpeg_2000<true>},
    {PictureKind::jpeg_2000_codes, {24}, jpeg_2000<false>},
    {PictureKind::tiff, {1, 4, 8, 24}, system_picture<PictureKind::tiff>},
    {PictureKind::tiff_jpeg, {24}, jpeg_of<write_jpeg_tiff, 1, 1>},
    {PictureKind::tiff_jpeg_422, {24}, jpeg_of<write_jpeg_tiff, 2, 1>},
    {PictureKind::tiff_jpeg_411, {24}, jpeg_of<write_jpeg_tiff, 2, 2>},
    {PictureKind::tiff_fax_runs, {1}, fax_tiff<FaxCoding::runs>},
    {PictureKind::tiff_fax_3, {1}, fax_tiff<FaxCoding::group_3>},
    {PictureKind::tiff_fax_3_2d, {1}, fax_tiff<FaxCoding::group_3_2d>},
    {PictureKind::tiff_fax_4, {1}, fax_tiff<FaxCoding::group_4>},
    {PictureKind::fax_3, {1}, fax_page<FaxCoding::group_3>},
    {PictureKind::fax_3_2d, {1}, fax_page<FaxCoding::group_3_2d>},
    {PictureKind::fax_4, {1}, fax_page<FaxCoding::group_4>},
    {PictureKind::cals, {1}, plain<write_cals>},
    {PictureKind::pcx, {1, 4, 8, 24}, plain<write_pcx>},
    {PictureKind::targa, {8, 16, 24, 32}, with_16_bits<write_targa>},
    {PictureKind::sun_raster, {1, 4, 8, 24, 32}, plain<write_sun_raster>},
    {PictureKind::wmf, {8, 24}, plain<write_wmf>},
    {PictureKind::eps, {24}, plain<write_eps>},
    {PictureKind::gem_image, {1}, plain<write_gem_image>},
    {PictureKind::pict, {1, 4, 8, 24}, plain<write_pict>},
    {PictureKind::mac_paint, {1}, plain<write_mac_paint>},
    {PictureKind::ms_paint, {1}, plain<write_ms_paint>},
    {PictureKind::photoshop, {1, 8, 24}, plain<write_photoshop>},
    {PictureKind::word_perfect, {1, 4, 8}, plain<write_word_perfect>},
};

// The smallest depth that loses nothing, else the largest.
static int depth_for(const PictureWriter& writer, int wanted)
{
    int depth = 0;
    for (int possible : writer.depths)
        if (possible && depth < wanted)
            depth = possible;
    return depth;
}

PictureError save_picture_file(const std::string& path, const Dib& dib, PictureKind kind, int bits_per_pixel,
                               int quality)
try {
    const PictureWriter& writer = *std::ranges::find(writers, kind, &PictureWriter::kind);
    const int depth = depth_for(writer, bits_per_pixel);
    const Dib sized = kind == PictureKind::mac_paint
                          ? pic_resize_dib(dib, mac_paint_size.cx, mac_paint_size.cy, Scaling::exact)
                          : dib;
    const Dib converted = pic_convert_dib(sized, depth == 16 ? 24 : depth);
    if (!converted)
        return PictureError::no_memory;
    const Bytes file = writer.write(converted, {bits_per_pixel, quality});
    if (file.empty())
        return PictureError::cannot_write_kind;
    return write_file(path, file) ? PictureError::none : PictureError::cannot_write;
} catch (const std::bad_alloc&) {
    return PictureError::no_memory;
}
