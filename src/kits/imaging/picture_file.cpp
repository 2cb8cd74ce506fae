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

template <auto read>
constexpr auto alone = [](FileBytes file, const std::string&) { return read(file); };

// Phones and web pages use them; the system itself reads them on few computers.
static bool is_newer_kind(FileBytes file)
{
    constexpr std::string_view brands[] = {"heic", "heix", "heim", "heis", "hevc", "mif1", "msf1", "avif", "avis"};
    if (file.size() < 12)
        return false;
    const bool is_web_picture = begins_with(file, "RIFF") && begins_with(file.subspan(8), "WEBP");
    return is_web_picture || (begins_with(file.subspan(4), "ftyp") && std::ranges::any_of(brands, [&](auto brand) {
                                  return begins_with(file.subspan(8), brand);
                              }));
}
static DecodedPicture refuse_newer_kind(FileBytes) { return {.error = PictureError::newer_kind}; }

static bool is_metafile(FileBytes file) { return is_wmf(file) || is_emf(file); }
static DecodedPicture read_metafile(FileBytes file) { return is_emf(file) ? read_emf(file) : read_wmf(file); }

struct PictureReader {
    PictureFileKind kind;
    DecodedPicture (*read)(FileBytes file, const std::string& path);
    bool (*knows)(FileBytes file) = nullptr;  // none: only the ending tells
    bool is_vague = false;                    // its signs may stand in files of other kinds too
};
constexpr PictureReader readers[] = {
    {{"CALS (*.cal)", "*.cal"}, alone<read_cals>, is_cals},
    {{"CServe PNG (*.png)", "*.png"}, alone<read_system_picture>, is_system_picture},
    {{"CUT (*.cut)", "*.cut"}, read_halo},
    {{"EPS (*.eps)", "*.eps"}, alone<read_eps>, is_eps},
    {{"GEM Image (*.img)", "*.img"}, alone<read_gem_image>, is_gem_image},
    {{"GIF Graphics Interchange Format", "*.gif"}, alone<read_system_picture>, is_system_picture},
    {{"HEIC, AVIF, WebP (*.heic;*.avif;*.webp)", "*.heic;*.heif;*.avif;*.webp"},
     alone<refuse_newer_kind>,
     is_newer_kind},
    {{"IFF (*.iff;*.lbm)", "*.iff;*.lbm"}, alone<read_amiga_picture>, is_amiga_picture},
    {{"JPEG (*.jpg;*.jff;*.jtf)", "*.jpg;*.jpeg;*.jfif;*.jff;*.jtf"}, alone<read_system_picture>, is_system_picture},
    {{"JPEG 2000 (*.j2k;*.jp2;*.jpl)", "*.j2k;*.jp2;*.jpl"}, alone<read_jpeg_2000>, is_jpeg_2000},
    {{"Mac PICTURE (*.pct)", "*.pct;*.pict"}, alone<read_pict>, is_pict, true},
    {{"MacPaint (*.mac)", "*.mac"}, alone<read_mac_paint>},
    {{"MS Paint (*.msp)", "*.msp"}, alone<read_ms_paint>, is_ms_paint},
    {{"PaintBrush PCX (*.pcx)", "*.pcx"}, alone<read_pcx>, is_pcx},
    {{"PhotoShop PSD (*.psd)", "*.psd"}, alone<read_photoshop>, is_photoshop},
    {{"PBM (*.pbm)", "*.pbm"}, alone<read_portable>, is_portable},
    {{"PGM (*.pgm)", "*.pgm"}, alone<read_portable>, is_portable},
    {{"PPM (*.ppm)", "*.ppm"}, alone<read_portable>, is_portable},
    {{"SGI (*.sgi)", "*.sgi"}, alone<read_sgi>, is_sgi},
    {{"SUN Raster (*.ras)", "*.ras"}, alone<read_sun_raster>, is_sun_raster},
    {{"Targa TGA (*.tga)", "*.tga"}, alone<read_targa>},
    {{"TIFF (*.tif)", "*.tif;*.tiff"}, alone<read_system_picture>, is_system_picture},
    {{"Windows Metafile (*.wmf;*.emf)", "*.wmf;*.emf"}, alone<read_metafile>, is_metafile},
    {{"Windows & OS/2 (*.bmp)", "*.bmp"}, alone<read_bmp>, is_bmp},
    {{"Windows Icon (*.ico)", "*.ico"}, alone<read_icon>, is_icon},
    {{"Windows Cursor (*.cur)", "*.cur"}, alone<read_icon>, is_icon},
    {{"WordPerfect Graphic (*.wpg)", "*.wpg"}, alone<read_word_perfect>, is_word_perfect},
    {{"X Bitmap (*.xbm)", "*.xbm"}, alone<read_x_bitmap>, is_x_bitmap, true},
    {{"X Pixmap (*.xpm)", "*.xpm"}, alone<read_x_pixmap>, is_x_pixmap},
    {{"XWindows Dump (*.xwd)", "*.xwd"}, alone<read_window_dump>, is_window_dump},
};

std::vector<PictureFileKind> readable_picture_kinds()
{
    std::vector<PictureFileKind> kinds;
    for (const PictureReader& reader : readers)
        kinds.push_back(reader.kind);
    return kinds;
}

static bool has_ending_of(const std::string& path, const PictureReader& reader)
{
    const std::string extension = file_extension(path);
    return !extension.empty() &&
           (reader.kind.patterns + std::string(";")).find("*" + extension + ";") != std::string::npos;
}

static const PictureReader* reader_for(FileBytes file, const std::string& name)
{
    for (const bool is_vague : {false, true})
        for (const PictureReader& reader : readers)
            if (reader.is_vague == is_vague && reader.knows && reader.knows(file))
                return &reader;
    for (const PictureReader& reader : readers)
        if (!reader.knows && has_ending_of(name, reader))
            return &reader;
    return nullptr;
}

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
    if (pixels.empty())
        return;
    const auto covers = [](uint32_t pixel) { return pixel >> 24; };
    const bool is_used = std::ranges::any_of(pixels, covers),
               has_holes = is_used && std::ranges::any_of(pixels, [=](uint32_t pixel) { return covers(pixel) < 255; });
    if (has_holes) {
        for (uint32_t& pixel : pixels)
            pixel = on_white(pixel & 0xFFFFFF, covers(pixel)) | covers(pixel) << 24;
        return;
    }
    DibDraft plain(picture.width(), picture.height(), 24);
    for (int y = 0; plain && y < plain.height(); y++) {
        const uint8_t* from = picture.row(y);
        uint8_t* to = plain.row(y);
        for (int x = 0; x < plain.width(); x++, from += 4, to += 3)
            to[0] = from[0], to[1] = from[1], to[2] = from[2];
    }
    picture = std::move(plain);
}

void lift_from_white(DibDraft& picture)
{
    for (uint32_t& pixel : pixels_with_alpha(picture)) {
        const int cover = pixel >> 24;
        uint32_t lifted = cover << 24;
        for (int shift : {0, 8, 16})
            lifted |= std::clamp(255 - (255 - int(pixel >> shift & 255)) * 255 / std::max(cover, 1), 0, 255) << shift;
        pixel = lifted;
    }
}

void lay_on_black(DibDraft& picture, FileBytes profile)
{
    const ScreenColors colors(profile);
    for (int y = 0; colors.are_inks() && y < picture.height(); y++)
        colors.show_inks(picture.row(y), picture.width());
    if (colors.are_inks())
        return;
    for (uint32_t& pixel : pixels_with_alpha(picture))
        pixel = on_ground(pixel & 0xFFFFFF, pixel >> 24, 0);
}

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

std::function<bool(size_t done, size_t total)> picture_progress;

LoadedPicture parse_picture(std::span<const uint8_t> file, const std::string& name)
{
    const PictureReader* reader = reader_for(file, name);
    if (!reader)
        return {.error = PictureError::unknown_kind};
    const MemoryLimit limit(file.size());
    try {
        DecodedPicture picture = reader->read(file, name);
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
    const PictureError unread = stamp.size > usual_file_limit ? PictureError::too_large : PictureError::cannot_read;
    const LoadedPicture picture = file ? parse_picture(*file, path) : LoadedPicture{.error = unread};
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
    {PictureKind::png, {1, 4, 8, 24, 32}, system_picture<PictureKind::png>},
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

PictureForm form_to_keep(const std::string& made_from)
{
    for (const char* extension : {".jpg", ".jpeg", ".jfif", ".jff"})
        if (has_extension(made_from, extension))
            return {PictureKind::jpeg, ".jpg", 2};
    return {PictureKind::png, ".png"};
}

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
    const bool keeps_holes = kind == PictureKind::png && depth == 32;
    const Dib on_paper = dib.bits_per_pixel() == 32 && !keeps_holes ? pic_convert_dib(sized, 24) : sized;
    const Dib converted = pic_convert_dib(on_paper, depth == 16 ? 24 : depth);
    if (!converted)
        return PictureError::no_memory;
    const Bytes file = writer.write(converted, {bits_per_pixel, quality});
    if (file.empty())
        return PictureError::cannot_write_kind;
    return write_file(path, file) ? PictureError::none : PictureError::cannot_write;
} catch (const std::bad_alloc&) {
    return PictureError::no_memory;
}
