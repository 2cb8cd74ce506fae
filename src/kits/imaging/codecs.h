#pragma once
#include <optional>
#include <string_view>

#include "kits/imaging/picture_file.h"

// The readers and writers behind picture_file.h. Readers refuse what cannot be right, never trust a size, and give no
// picture for a damaged file. Writers get a picture of the depth that they are to write.

using FileBytes = std::span<const uint8_t>;

struct DecodedPicture {
    Dib dib = {};
    int bits_per_pixel = 0;  // in the file
    const char* compression = "";
    PictureError error = PictureError::damaged;  // when there is no picture
};
constexpr const char* not_compressed = "keine";
constexpr const char* run_lengths = "Lauflängen";
constexpr const char* fax_codes = "Fax Gruppe 4";

extern size_t most_dib_bytes;  // less than max_dib_bytes while a small file is read: it may claim any size

bool begins_with(FileBytes file, std::string_view signature);
uint32_t big_endian(ByteReader& from, int bytes);
void put_big_endian(ByteWriter& file, size_t value, int bytes);
void put_words(ByteWriter& file, std::initializer_list<int> words);  // of 16 bits, big-endian
uint32_t on_white(uint32_t value, int alpha);                        // a colour 0xRRGGBB that covers white by 0 to 255
// For a picture of 32 bits whose fourth byte tells how much each pixel covers, as a Dib has it then. 24 bits are left
// where nothing shines through, and where all those bytes are 0: the writer had no use for them.
void lay_on_white(DibDraft& picture);
void lift_from_white(DibDraft& picture);  // back to colours as files have them
// Where all four tell how much light an ink leaves: yellow, magenta, cyan and black; 0 afterwards. With the profile of
// a print shop they become what its paper shows.
void lay_on_black(DibDraft& picture, FileBytes profile = {});
// Of 24 bits: lightness and two contrasts of colours around 128, as the light of print shops or of day shows them,
// become red, green and blue.
void show_lab(DibDraft& picture, bool is_daylight);

// Cameras and phones know more colours than screens show. Their files tell by a profile what their numbers mean.
class ScreenColors {
public:
    explicit ScreenColors(FileBytes profile);
    ~ScreenColors() { close(); }
    ScreenColors(const ScreenColors&) = delete;
    ScreenColors& operator=(const ScreenColors&) = delete;

    void show(uint8_t* pixels, int count, bool has_alpha) const;  // blue, green, red
    bool are_inks() const { return from_inks_; }
    void show_inks(uint8_t* pixels, int count) const;  // as `lay_on_black` takes them

private:
    bool shows_as_stored() const;
    void close();

    void* from_plain_ = nullptr;  // none: they are shown as they are
    void* from_alpha_ = nullptr;
    void* from_inks_ = nullptr;
};

// For kinds that know only black and white: rows with 1 for black, the highest bit on the left
Bytes black_bits(const Dib& dib, int y);
Dib dib_of_black_bits(int width, int height, FileBytes rows, size_t row_size);

Bytes packbits(FileBytes bytes);
Bytes unpack_packbits(ByteReader& from, size_t size);
Bytes unpack_lzw(FileBytes codes, size_t size);  // as TIFF files hold them; less when they are damaged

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

bool is_eps(FileBytes file);
DecodedPicture read_eps(FileBytes file);
Bytes write_eps(const Dib& dib);

enum class FaxCoding { runs, group_3, group_3_2d, group_4 };
Bytes fax_coded(const Dib& dib, FaxCoding coding);  // the rows alone, as other kinds hold them
Bytes write_fax(const Dib& dib, FaxCoding coding);  // a page as it is sent
Bytes tiff_of_fax(int width, int height, FileBytes codes, FaxCoding coding);
Bytes write_fax_tiff(const Dib& dib, FaxCoding coding);

bool is_sgi(FileBytes file);
DecodedPicture read_sgi(FileBytes file);

bool is_x_bitmap(FileBytes file);
DecodedPicture read_x_bitmap(FileBytes file);
bool is_x_pixmap(FileBytes file);
DecodedPicture read_x_pixmap(FileBytes file);
std::optional<uint32_t> x_color(std::string name);  // in any case, without blanks
bool is_window_dump(FileBytes file);
DecodedPicture read_window_dump(FileBytes file);

bool is_amiga_picture(FileBytes file);
DecodedPicture read_amiga_picture(FileBytes file);

DecodedPicture read_halo(FileBytes file, const std::string& path);  // has no sign of its own

bool is_cals(FileBytes file);
DecodedPicture read_cals(FileBytes file);
Bytes write_cals(const Dib& dib);

constexpr SIZE mac_paint_size = {576, 720};     // the only one
DecodedPicture read_mac_paint(FileBytes file);  // has no sign of its own
Bytes write_mac_paint(const Dib& dib);

bool is_ms_paint(FileBytes file);
DecodedPicture read_ms_paint(FileBytes file);
Bytes write_ms_paint(const Dib& dib);

bool is_gem_image(FileBytes file);
DecodedPicture read_gem_image(FileBytes file);
Bytes write_gem_image(const Dib& dib);

bool is_pict(FileBytes file);
DecodedPicture read_pict(FileBytes file);
Bytes write_pict(const Dib& dib);

bool is_word_perfect(FileBytes file);
DecodedPicture read_word_perfect(FileBytes file);
Bytes write_word_perfect(const Dib& dib);

bool is_jpeg_2000(FileBytes file);
DecodedPicture read_jpeg_2000(FileBytes file);
Bytes write_jpeg_2000(const Dib& dib, int quality, bool in_file_format);  // else the codes alone

bool is_photoshop(FileBytes file);
DecodedPicture read_photoshop(FileBytes file);
Bytes write_photoshop(const Dib& dib);

struct JpegForm {
    int quality = 0;           // as save_picture_file takes it
    int across = 1, down = 1;  // so many pixels share their colour
    bool is_grey = false;
};
Bytes write_jpeg(const Dib& dib, const JpegForm& form);
Bytes write_jpeg_tiff(const Dib& dib, const JpegForm& form);

// TIFF files that the codecs of the system do not read: with JPEG inside, a plane for each colour, or other samples
bool is_tiff_of_parts(FileBytes file);
DecodedPicture read_tiff_parts(FileBytes file);
uint32_t tiff_number(FileBytes file, int tag);  // that its first picture has there, else 0
FileBytes tiff_bytes(FileBytes file, int tag);

// PNG, GIF, JPEG and TIFF, by the codecs of the system, which write no JPEG here
bool is_system_picture(FileBytes file);
int orientation_of(FileBytes file);                     // as TIFF and cameras number it, 0 when the file does not tell
Bytes color_profile_of(FileBytes file);                 // none: the colours are those of screens
DecodedPicture look_at_system_picture(FileBytes file);  // still without its pixels, or why it cannot be read
DecodedPicture read_system_picture(FileBytes file);
Bytes write_system_picture(const Dib& dib, PictureKind kind);
