#include <openjpeg.h>

#include <algorithm>
#include <memory>

#include "kits/imaging/codecs.h"

// JPEG 2000 by the OpenJPEG library, which sees files as streams.

using namespace std::string_view_literals;
constexpr std::string_view codes_signature = "\xFF\x4F\xFF\x51"sv, file_signature = "\0\0\0\x0CjP  \r\n\x87\n"sv;

template <auto destroy>
struct Destroy {
    void operator()(auto* object) const { destroy(object); }
};
using Codec = std::unique_ptr<opj_codec_t, Destroy<opj_destroy_codec>>;
using Stream = std::unique_ptr<opj_stream_t, Destroy<opj_stream_destroy>>;
using Image = std::unique_ptr<opj_image_t, Destroy<opj_image_destroy>>;

bool is_jpeg_2000(FileBytes file) { return begins_with(file, codes_signature) || begins_with(file, file_signature); }

static Stream reading_stream(ByteReader& from, size_t size)
{
    Stream stream(opj_stream_default_create(OPJ_TRUE));
    opj_stream_set_user_data(stream.get(), &from, nullptr);
    opj_stream_set_user_data_length(stream.get(), size);
    opj_stream_set_read_function(stream.get(), [](void* to, OPJ_SIZE_T size, void* from) -> OPJ_SIZE_T {
        auto& reader = *static_cast<ByteReader*>(from);
        const FileBytes bytes = reader.bytes(std::min<size_t>(size, reader.left()));
        std::ranges::copy(bytes, static_cast<uint8_t*>(to));
        return bytes.empty() ? static_cast<OPJ_SIZE_T>(-1) : bytes.size();
    });
    opj_stream_set_skip_function(stream.get(), [](OPJ_OFF_T size, void* from) -> OPJ_OFF_T {
        auto& reader = *static_cast<ByteReader*>(from);
        if (size < 0 || static_cast<uint64_t>(size) > reader.left())
            return -1;
        reader.skip(static_cast<size_t>(size));
        return size;
    });
    opj_stream_set_seek_function(stream.get(), [](OPJ_OFF_T position, void* from) -> OPJ_BOOL {
        auto& reader = *static_cast<ByteReader*>(from);
        if (position < 0 || static_cast<uint64_t>(position) > reader.position() + reader.left())
            return OPJ_FALSE;
        reader.seek(static_cast<size_t>(position));
        return OPJ_TRUE;
    });
    return stream;
}

// Grey or red, green and blue, all of the same size, and how much they cover; further planes are left out. Even of
// white pictures a small file holds no more than so many pixels a byte.
static bool is_plain(const opj_image_t& image, size_t file_size)
{
    constexpr uint64_t most_pixels_per_byte = 1 << 16;
    const uint64_t width = image.x1 - image.x0, height = image.y1 - image.y0;
    const bool is_small = width && height && width <= max_dib_side && height <= max_dib_side &&
                          width * height * sizeof(OPJ_INT32) * 3 <= most_dib_bytes &&
                          width * height <= file_size * most_pixels_per_byte;
    return is_small && image.numcomps && image.color_space != OPJ_CLRSPC_SYCC && image.color_space != OPJ_CLRSPC_CMYK &&
           std::all_of(image.comps, image.comps + std::min(image.numcomps, 4u), [](const opj_image_comp_t& plane) {
               return plane.dx == 1 && plane.dy == 1 && plane.prec >= 1 && plane.prec <= 16;
           });
}

static Dib picture_of(const opj_image_t& image)
{
    const opj_image_comp_t* planes = image.comps;
    const int width = planes[0].w, height = planes[0].h;
    const OPJ_UINT32 colors = image.numcomps < 3 ? 1 : 3;
    const bool has_alpha = image.numcomps > colors && planes[colors].alpha;
    const int bytes = has_alpha ? 4 : 3;
    DibDraft draft(width, height, bytes * 8);
    if (!draft)
        return {};
    for (int channel = 0; channel < bytes; channel++) {  // blue, green, red, alpha
        const opj_image_comp_t& plane = planes[channel == 3 ? colors : colors == 1 ? 0 : 2 - channel];
        if (!plane.data || plane.w != planes[0].w || plane.h != planes[0].h)
            return {};
        const int highest = (1 << plane.prec) - 1, lowest = plane.sgnd ? -(1 << (plane.prec - 1)) : 0;
        Bytes shown(highest + 1);
        for (int value = 0; value <= highest; value++)
            shown[value] = static_cast<uint8_t>(value * 255 / highest);
        const OPJ_INT32* from = plane.data;
        for (int y = 0; y < height; y++) {
            uint8_t* to = draft.row(y) + channel;
            for (int x = 0; x < width; x++, to += bytes)
                *to = shown[std::clamp(*from++ - lowest, 0, highest)];
        }
    }
    lay_on_white(draft);
    return draft.finish();
}

DecodedPicture read_jpeg_2000(FileBytes file)
{
    ByteReader from(file);
    const Stream stream = reading_stream(from, file.size());
    const Codec codec(opj_create_decompress(begins_with(file, codes_signature) ? OPJ_CODEC_J2K : OPJ_CODEC_JP2));
    opj_dparameters_t parameters;
    opj_set_default_decoder_parameters(&parameters);
    opj_image_t* header = nullptr;
    const bool is_ready = codec && opj_setup_decoder(codec.get(), &parameters);
    if (constexpr size_t worthwhile = 100'000; is_ready && file.size() > worthwhile)
        opj_codec_set_threads(codec.get(), opj_get_num_cpus());
    const bool has_header = is_ready && opj_read_header(stream.get(), codec.get(), &header);
    const Image image(header);
    if (!has_header || !image || !is_plain(*image, file.size()) || !opj_decode(codec.get(), stream.get(), image.get()))
        return {};
    return {picture_of(*image), 24, "JPEG 2000"};
}

static Stream writing_stream(Bytes& to)
{
    struct Place {
        Bytes& bytes;
        size_t at = 0;
    };
    Stream stream(opj_stream_default_create(OPJ_FALSE));
    opj_stream_set_user_data(stream.get(), new Place{to}, [](void* place) { delete static_cast<Place*>(place); });
    opj_stream_set_write_function(stream.get(), [](void* from, OPJ_SIZE_T size, void* place) -> OPJ_SIZE_T {
        auto& [bytes, at] = *static_cast<Place*>(place);
        bytes.resize(std::max(bytes.size(), at + size));
        std::copy_n(static_cast<const uint8_t*>(from), size, bytes.begin() + at);
        at += size;
        return size;
    });
    opj_stream_set_skip_function(stream.get(), [](OPJ_OFF_T size, void* place) -> OPJ_OFF_T {
        static_cast<Place*>(place)->at += static_cast<size_t>(size);
        return size;
    });
    opj_stream_set_seek_function(stream.get(), [](OPJ_OFF_T position, void* place) -> OPJ_BOOL {
        static_cast<Place*>(place)->at = static_cast<size_t>(position);
        return OPJ_TRUE;
    });
    return stream;
}

static Image image_of(const Dib& dib)
{
    opj_image_cmptparm_t planes[3] = {};
    for (opj_image_cmptparm_t& plane : planes) {
        plane.dx = plane.dy = 1;
        plane.w = dib.width();
        plane.h = dib.height();
        plane.prec = 8;
    }
    Image image(opj_image_create(3, planes, OPJ_CLRSPC_SRGB));
    if (!image)
        return nullptr;
    image->x1 = dib.width();
    image->y1 = dib.height();
    for (int channel = 0; channel < 3; channel++) {
        OPJ_INT32* to = image->comps[2 - channel].data;
        for (int y = 0; y < dib.height(); y++)
            for (int x = 0; x < dib.width(); x++)
                *to++ = dib.row(y)[x * 3 + channel];
    }
    return image;
}

Bytes write_jpeg_2000(const Dib& dib, int quality, bool in_file_format)
{
    opj_cparameters_t parameters;
    opj_set_default_encoder_parameters(&parameters);
    parameters.tcp_numlayers = 1;
    parameters.cp_fixed_quality = 1;
    parameters.tcp_distoratio[0] = 50 - static_cast<float>(quality) / 10;  // signal to noise in dB
    parameters.irreversible = 1;
    parameters.tcp_mct = 1;
    while (parameters.numresolution > 1 && std::min(dib.width(), dib.height()) >> (parameters.numresolution - 1) == 0)
        parameters.numresolution--;

    const Image image = image_of(dib);
    const Codec codec(opj_create_compress(in_file_format ? OPJ_CODEC_JP2 : OPJ_CODEC_J2K));
    Bytes file;
    const Stream stream = writing_stream(file);
    const bool is_written = image && codec && opj_setup_encoder(codec.get(), &parameters, image.get()) &&
                            opj_start_compress(codec.get(), image.get(), stream.get()) &&
                            opj_encode(codec.get(), stream.get()) && opj_end_compress(codec.get(), stream.get());
    return is_written ? file : Bytes();
}
