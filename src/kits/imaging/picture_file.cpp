#include "kits/imaging/picture_file.h"

#include <algorithm>
#include <array>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_conversion.h"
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
};

bool begins_with(FileBytes file, std::string_view signature)
{
    return file.size() >= signature.size() &&
           std::equal(signature.begin(), signature.end(), file.begin(),
                      [](char a, uint8_t b) { return static_cast<uint8_t>(a) == b; });
}

uint32_t on_white(uint32_t value, int alpha)
{
    uint32_t mixed = 0;
    for (int shift : {0, 8, 16})
        mixed |= ((value >> shift & 255) * alpha + 255 * (255 - alpha) + 127) / 255 << shift;
    return mixed;
}

LoadedPicture parse_picture(std::span<const uint8_t> file, const std::string& name)
{
    const auto reader =
        std::find_if(std::begin(readers), std::end(readers), [file](const auto& r) { return r.knows(file); });
    const bool is_known = reader != std::end(readers);
    if (!is_known && !has_extension(name, ".tga"))
        return {.error = PictureError::unknown_kind};
    DecodedPicture picture = is_known ? reader->read(file) : read_targa(file);
    if (!picture.dib)
        return {.error = PictureError::damaged};
    return {std::move(picture.dib), PictureError::none, picture.bits_per_pixel, picture.compression, file.size()};
}

LoadedPicture load_picture_file(const std::string& path)
{
    const auto file = read_file(path);
    return file ? parse_picture(*file, path) : LoadedPicture{.error = PictureError::cannot_read};
}

// Bits per pixel that each kind can hold, in the order of PictureKind
constexpr std::array<int, 6> depths_of_kinds[] = {
    {1, 4, 8, 16, 24, 32},  // bmp
    {1, 4, 8, 24},          // os2_bmp
    {1, 4, 8, 24},          // png
    {8},                    // gif
    {24},                   // jpeg
    {1, 4, 8, 24},          // tiff
    {1, 4, 8, 24},          // pcx
    {8, 16, 24, 32},        // targa
    {1, 8, 24, 32},         // sun_raster
    {8, 24},                // wmf
    {8, 24},                // eps
};

// The smallest depth that loses nothing, else the largest.
static int depth_for(PictureKind kind, int wanted)
{
    int depth = 0;
    for (int possible : depths_of_kinds[static_cast<int>(kind)])
        if (possible && depth < wanted)
            depth = possible;
    return depth;
}

static Bytes encoded(const Dib& dib, PictureKind kind, int bits_per_pixel, int quality)
{
    switch (kind) {
    case PictureKind::bmp:
        return write_bmp(dib, bits_per_pixel == 16);
    case PictureKind::os2_bmp:
        return write_os2_bmp(dib);
    case PictureKind::pcx:
        return write_pcx(dib);
    case PictureKind::targa:
        return write_targa(dib, bits_per_pixel == 16);
    case PictureKind::sun_raster:
        return write_sun_raster(dib);
    case PictureKind::wmf:
        return write_wmf(dib);
    case PictureKind::eps:
        return write_eps(dib);
    default:
        return write_system_picture(dib, kind, quality);
    }
}

PictureError save_picture_file(const std::string& path, const Dib& dib, PictureKind kind, int bits_per_pixel,
                               int quality)
{
    const int depth = depth_for(kind, bits_per_pixel);
    const Dib converted = pic_convert_dib(dib, depth == 16 ? 24 : depth);
    if (!converted)
        return PictureError::no_memory;
    const Bytes file = encoded(converted, kind, depth, quality);
    if (file.empty())
        return PictureError::cannot_write_kind;
    return write_file(path, file) ? PictureError::none : PictureError::cannot_write;
}
