#include <zlib.h>

#include <algorithm>
#include <vector>

#include "kits/imaging/codecs.h"

// What PNG, GIF, JPEG and TIFF files tell of their picture.

struct FileSize {
    uint32_t width = 0, height = 0;
};

static FileSize png_size(FileBytes file)
{
    ByteReader from(file);
    from.skip(16);
    const uint32_t width = big_endian(from, 4);
    return {width, big_endian(from, 4)};
}

// The picture may be larger than the screen of which the header tells.
static FileSize gif_size(FileBytes file)
{
    ByteReader from(file);
    from.skip(6);
    const uint32_t width = from.u16(), height = from.u16();
    const int flags = from.u8();
    from.skip(2 + (flags & 0x80 ? 3 << ((flags & 7) + 1) : 0));
    while (from.u8() == 0x21) {  // extensions
        from.skip(1);
        while (const int size = from.u8())
            from.skip(size);
    }
    from.skip(4);
    const uint32_t picture_width = from.u16();
    return {std::max(width, picture_width), std::max<uint32_t>(height, from.u16())};
}

static FileSize jpeg_size(FileBytes file)
{
    ByteReader from(file);
    from.skip(2);
    while (!from.failed()) {
        int marker = from.u8();
        while (marker == 0xFF && !from.failed())
            marker = from.u8();
        const bool has_size = marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
        const uint32_t length = big_endian(from, 2);
        if (has_size) {
            from.skip(1);
            const uint32_t height = big_endian(from, 2);
            return {big_endian(from, 2), height};
        }
        from.skip(length < 2 ? file.size() : length - 2);
        from.skip(1);
    }
    return {};
}

static FileSize tiff_size(FileBytes file)
{
    constexpr int width_tag = 256, height_tag = 257;
    return {tiff_number(file, width_tag), tiff_number(file, height_tag)};
}

// What cameras and programs note in front of the picture of a JPEG file, without the signatures of the notes
static std::vector<FileBytes> jpeg_notes(FileBytes file, int wanted, std::string_view signature)
{
    std::vector<FileBytes> notes;
    ByteReader from(file);
    from.skip(2);
    while (from.u8() == 0xFF) {
        const int marker = from.u8();
        const uint32_t length = big_endian(from, 2);
        const bool is_picture = marker == 0xDA || length < 2;
        if (is_picture)
            break;
        const FileBytes segment = from.bytes(length - 2);
        if (marker == wanted && begins_with(segment, signature))
            notes.push_back(segment.subspan(signature.size()));
    }
    return notes;
}

static bool is_jpeg(FileBytes file) { return begins_with(file, "\xFF\xD8"); }

int orientation_of(FileBytes file)
{
    constexpr int orientation_tag = 274;
    if (!is_jpeg(file))
        return static_cast<int>(tiff_number(file, orientation_tag));
    const auto notes = jpeg_notes(file, 0xE1, {"Exif\0\0", 6});  // a small TIFF file of its own
    return notes.empty() ? 0 : static_cast<int>(tiff_number(notes[0], orientation_tag));
}

static Bytes png_color_profile(FileBytes file)
{
    ByteReader from(file);
    from.skip(8);
    while (!from.failed()) {
        const uint32_t length = big_endian(from, 4);
        const FileBytes name = from.bytes(4), chunk = from.bytes(length);
        from.skip(4);
        if (begins_with(name, "IDAT"))
            break;
        if (!begins_with(name, "iCCP"))
            continue;
        const size_t packed_at = std::ranges::find(chunk, 0) - chunk.begin() + 2;  // behind its name
        uLongf size = 4 << 20;
        Bytes profile(size);
        if (packed_at >= chunk.size() ||
            uncompress(profile.data(), &size, &chunk[packed_at], static_cast<uLong>(chunk.size() - packed_at)) != Z_OK)
            break;
        profile.resize(size);
        return profile;
    }
    return {};
}

Bytes color_profile_of(FileBytes file)
{
    if (begins_with(file, "\x89PNG"))
        return png_color_profile(file);
    if (!is_jpeg(file)) {
        const FileBytes profile = tiff_bytes(file, 34675);
        return {profile.begin(), profile.end()};
    }
    Bytes profile;
    for (const FileBytes note : jpeg_notes(file, 0xE2, {"ICC_PROFILE\0", 12}))
        if (note.size() > 2)  // its number and how many there are
            profile.insert(profile.end(), note.begin() + 2, note.end());
    return profile;
}

struct SystemKind {
    std::string_view signature;
    FileSize (*size)(FileBytes file);
    const char* compression;
    uint64_t most_pixels_per_byte;  // that its compression can reach: a small file that claims more is damaged
};
constexpr uint64_t any_number = UINT32_MAX;  // fax codes need a bit for a white row
using namespace std::string_view_literals;
constexpr SystemKind kinds[] = {
    {"\x89PNG"sv, png_size, "Deflate", 8 * 1032}, {"GIF8"sv, gif_size, "LZW", 2730},
    {"\xFF\xD8\xFF"sv, jpeg_size, "JPEG", 4096},  {"II*\0"sv, tiff_size, "TIFF", any_number},
    {"MM\0*"sv, tiff_size, "TIFF", any_number},
};

static const SystemKind* kind_of(FileBytes file)
{
    const auto found =
        std::ranges::find_if(kinds, [file](const SystemKind& k) { return begins_with(file, k.signature); });
    return found == std::end(kinds) ? nullptr : found;
}

bool is_system_picture(FileBytes file) { return kind_of(file) != nullptr; }

DecodedPicture look_at_system_picture(FileBytes file)
{
    const SystemKind* kind = kind_of(file);
    const FileSize size = kind ? kind->size(file) : FileSize();
    const uint64_t pixels = uint64_t{size.width} * size.height;
    if (!pixels || pixels > file.size() * kind->most_pixels_per_byte)
        return {};
    const bool fits = size.width <= max_dib_side && size.height <= max_dib_side && pixels * 4 <= most_dib_bytes;
    return {.compression = kind->compression, .error = fits ? PictureError::none : PictureError::too_large};
}
