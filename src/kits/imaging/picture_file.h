#pragma once
#include <functional>
#include <string>
#include <vector>

#include "kits/imaging/dib.h"

// Picture files of all kinds that the system or this program knows.

enum class PictureError : int {  // the user's text of each: pic_show_kit_error
    none = 1,
    no_memory = -1,
    cannot_read = -2,  // missing, or no access
    unknown_kind = -3,
    damaged = -4,
    cannot_write = -5,
    cannot_write_kind = -6,
    unknown_form = -7,  // of a known kind
    no_preview = -8,    // in a drawing that cannot be read itself
    cancelled = -9,
    too_large = -10,
    newer_kind = -11,  // of phones and web pages; other programs save it as JPEG
};

struct LoadedPicture {
    Dib dib = {};  // upright
    PictureError error = PictureError::none;
    int bits_per_pixel = 0;        // in the file
    std::string compression = {};  // its name
    size_t file_size = 0;
    explicit operator bool() const { return static_cast<bool>(dib); }
};
LoadedPicture load_picture_file(const std::string& path);
// Photos of a hundred megapixels take seconds. Called again and again while one is read; false ends that.
extern std::function<bool(size_t done, size_t total)> picture_progress;
// The name tells kinds apart that do not show it themselves. Beside it may lie a file with the colours.
LoadedPicture parse_picture(std::span<const uint8_t> file, const std::string& name);

// What can be read, as open dialogs offer it
struct PictureFileKind {
    const char* name;
    const char* patterns;  // "*.jpg;*.jpeg"
};
std::vector<PictureFileKind> readable_picture_kinds();

enum class PictureKind {
    bmp,
    os2_bmp,
    png,
    gif,
    jpeg,      // 8 bits for grey
    jpeg_422,  // two pixels share their colour
    jpeg_411,  // four
    jpeg_2000,
    jpeg_2000_codes,  // without the file format round them
    tiff,
    tiff_jpeg,  // these as the ones above
    tiff_jpeg_422,
    tiff_jpeg_411,
    tiff_fax_runs,
    tiff_fax_3,
    tiff_fax_3_2d,
    tiff_fax_4,
    fax_3,
    fax_3_2d,
    fax_4,
    cals,
    pcx,
    targa,
    sun_raster,
    wmf,
    eps,
    gem_image,
    pict,
    mac_paint,  // distorted to its one size
    ms_paint,
    photoshop,
    word_perfect,
};
// How a picture of our own is kept when it was made from that file, if any: photos as the small files that they were,
// all others without loss
struct PictureForm {
    PictureKind kind;
    const char* extension;
    int quality = 0;
};
PictureForm form_to_keep(const std::string& made_from);

// With that depth where the kind has it. Quality is for JPEG: 2 the best, 255 the smallest, 0 the usual.
PictureError save_picture_file(const std::string& path, const Dib& dib, PictureKind kind, int bits_per_pixel,
                               int quality = 0);
