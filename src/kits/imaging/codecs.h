#pragma once
#include <string_view>

#include "kits/imaging/picture_file.h"

// The readers and writers behind picture_file.h. Readers refuse what cannot be right, never trust a size, and give no
// picture for a damaged file. Writers get a picture of the depth that they are to write.

using FileBytes = std::span<const uint8_t>;

struct DecodedPicture {
    Dib dib;
    int bits_per_pixel = 0;  // in the file
    const char* compression = "";
};
constexpr const char* not_compressed = "keine";
constexpr const char* run_lengths = "Lauflängen";

bool begins_with(FileBytes file, std::string_view signature);
uint32_t on_white(uint32_t value, int alpha);  // a colour 0xRRGGBB that covers white by 0 to 255

bool is_bmp(FileBytes file);
DecodedPicture read_bmp(FileBytes file);
Bytes write_bmp(const Dib& dib, bool with_16_bits);
Bytes write_os2_bmp(const Dib& dib);

bool is_icon(FileBytes file);  // or a cursor
DecodedPicture read_icon(FileBytes file);

bool is_pcx(FileBytes file);
DecodedPicture read_pcx(FileBytes file);
Bytes write_pcx(const Dib& dib);

DecodedPicture read_targa(FileBytes file);  // has no sign of its own
Bytes write_targa(const Dib& dib, bool with_16_bits);

bool is_sun_raster(FileBytes file);
DecodedPicture read_sun_raster(FileBytes file);
Bytes write_sun_raster(const Dib& dib);

bool is_portable(FileBytes file);  // PBM, PGM, PPM
DecodedPicture read_portable(FileBytes file);

bool is_wmf(FileBytes file);
DecodedPicture read_wmf(FileBytes file);
Bytes write_wmf(const Dib& dib);

bool is_emf(FileBytes file);
DecodedPicture read_emf(FileBytes file);

Bytes write_eps(const Dib& dib);

// PNG, GIF, JPEG and TIFF, by the codecs of the system
bool is_system_picture(FileBytes file);
const char* compression_if_readable(FileBytes file);  // nullptr when the picture has an impossible or a huge size
DecodedPicture read_system_picture(FileBytes file);
Bytes write_system_picture(const Dib& dib, PictureKind kind, int quality);
