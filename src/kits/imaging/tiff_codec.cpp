#include <zlib.h>

#include <algorithm>
#include <bit>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_rows.h"
#include "kits/imaging/tiff_picture.h"

// TIFF files whose picture lies in parts that another codec packs, by fax or JPEG, or whose samples the system does not
// know. It reads and writes the other ones, and unpacks the codes of all.

struct TiffField {
    uint16_t type;
    uint32_t value;  // or where it stands
    uint32_t count = 1;
};
using TiffFields = std::map<int, TiffField>;  // in the order that the file needs

constexpr int resolution = 300;
constexpr uint32_t resolution_at = 8, sample_bits_at = 16, strip_at = 24;

static Bytes with_strip(TiffFields fields, int width, int height, FileBytes strip)
{
    fields.insert({{width_tag, {long_type, static_cast<uint32_t>(width)}},
                   {height_tag, {long_type, static_cast<uint32_t>(height)}},
                   {strip_offset_tag, {long_type, strip_at}},
                   {strip_rows_tag, {long_type, static_cast<uint32_t>(height)}},
                   {strip_size_tag, {long_type, static_cast<uint32_t>(strip.size())}},
                   {x_resolution_tag, {ratio_type, resolution_at}},
                   {y_resolution_tag, {ratio_type, resolution_at}}});
    ByteWriter file;
    file.text("II");
    file.u16(42);
    file.u32(static_cast<uint32_t>(strip_at + strip.size() + strip.size() % 2));
    file.u32(resolution);
    file.u32(1);
    for (int bits : {8, 8, 8, 0})
        file.u16(static_cast<uint16_t>(bits));
    file.bytes(strip);
    file.zeros(strip.size() % 2);
    file.u16(static_cast<uint16_t>(fields.size()));
    for (const auto& [tag, field] : fields) {
        file.u16(static_cast<uint16_t>(tag));
        file.u16(field.type);
        file.u32(field.count);
        file.u32(field.value);
    }
    file.u32(0);  // no further picture
    return file.take();
}

Bytes tiff_of_fax(int width, int height, FileBytes codes, FaxCoding coding)
{
    constexpr uint32_t compressions[] = {runs_compression, group_3_compression, group_3_compression,
                                         group_4_compression};
    TiffFields fields = {{sample_bits_tag, {short_type, 1}},
                         {samples_tag, {short_type, 1}},
                         {compression_tag, {short_type, compressions[static_cast<int>(coding)]}},
                         {meaning_tag, {short_type, white_is_0}}};
    if (coding == FaxCoding::group_3_2d)
        fields[fax_options_tag] = {long_type, 1};
    return with_strip(std::move(fields), width, height, codes);
}

Bytes write_fax_tiff(const Dib& dib, FaxCoding coding)
{
    return tiff_of_fax(dib.width(), dib.height(), fax_coded(dib, coding), coding);
}

Bytes write_jpeg_tiff(const Dib& dib, const JpegForm& form)
{
    TiffFields fields = {{compression_tag, {short_type, jpeg_compression}}};
    if (form.is_grey)
        fields.insert({{sample_bits_tag, {short_type, 8}},
                       {samples_tag, {short_type, 1}},
                       {meaning_tag, {short_type, black_is_0}}});
    else
        fields.insert({{sample_bits_tag, {short_type, sample_bits_at, 3}},
                       {samples_tag, {short_type, 3}},
                       {meaning_tag, {short_type, luminance_and_colors}},
                       {color_share_tag, {short_type, static_cast<uint32_t>(form.down << 16 | form.across), 2}}});
    return with_strip(std::move(fields), dib.width(), dib.height(), write_jpeg(dib, form));
}

uint32_t tiff_number(FileBytes file, int tag) { return TiffPicture(file).value(tag); }
FileBytes tiff_bytes(FileBytes file, int tag) { return TiffPicture(file).bytes(tag); }

constexpr uint32_t in_planes = 2;

static bool is_jpeg(const TiffPicture& picture)
{
    const uint32_t compression = picture.value(compression_tag);
    return compression == jpeg_compression || compression == old_jpeg_compression;
}

static bool system_reads(const TiffPicture& picture)
{
    const uint32_t bits = picture.value(sample_bits_tag, 0, 1), samples = picture.value(samples_tag, 0, 1);
    if (is_jpeg(picture) || !std::has_single_bit(bits) || bits == 2 || bits > 16 ||
        (picture.value(planes_tag) == in_planes && samples >= 3) ||
        picture.value(sample_form_tag, 0, whole_numbers) != whole_numbers)
        return false;
    const uint32_t meaning = picture.value(meaning_tag);
    return meaning == rgb           ? samples <= 4
           : meaning == color_table ? samples == 1
                                    : meaning < rgb && samples * bits <= 16;
}

bool is_tiff_of_parts(FileBytes file)
{
    return (begins_with(file, {"II*\0", 4}) || begins_with(file, {"MM\0*", 4})) && !system_reads(TiffPicture(file));
}

// A part as a row of bytes for each of its pixels, one for each sample: the upper 8 bits.
struct TiffPart {
    int width = 0, height = 0;
    Bytes samples = {};
};

static TiffPart colors_of(const Dib& dib)
{
    TiffPart part = {dib.width(), dib.height(), Bytes(size_t{3} * dib.width() * dib.height())};
    ColorRows rows(dib, 24);
    uint8_t* to = part.samples.data();
    for (int y = 0; y < part.height; y++) {
        const uint8_t* from = rows.row(y);
        for (int x = 0; x < part.width; x++, from += 3, to += 3)
            to[0] = from[2], to[1] = from[1], to[2] = from[0];
    }
    return part;
}

// A part as `size` bytes, or less when it is damaged. `memory` holds them when they were packed.
static FileBytes unpacked(const TiffPicture& picture, FileBytes codes, size_t size, Bytes& memory)
{
    ByteReader from(codes);
    switch (picture.value(compression_tag, 0, no_compression)) {
    case no_compression:
        return codes.first(std::min(codes.size(), size));
    case lzw_compression:
        memory = unpack_lzw(codes, size);
        break;
    case run_length_compression:
        memory = unpack_packbits(from, size);
        break;
    case zip_compression:
    case old_zip_compression:
        uLongf done = static_cast<uLongf>(size);
        memory.resize(size);
        uncompress(memory.data(), &done, codes.data(), static_cast<uLong>(codes.size()));
        memory.resize(done);
    }
    return memory;
}

// The samples of a row as whole numbers of their size, or as the bits of floating ones.
static void take_values(const TiffPicture& picture, FileBytes row, int samples, std::span<uint32_t> values)
{
    const int bits = picture.value(sample_bits_tag, 0, 8), size = bits / 8;
    const uint32_t predictor = picture.value(predictor_tag);
    const uint8_t* first = row.data();
    if (bits % 8) {
        uint64_t read = 0;
        int left = 0;
        for (uint32_t& value : values) {
            for (; left < bits; left += 8)
                read = read << 8 | *first++;
            left -= bits;
            value = read >> left & ((1u << bits) - 1);
            if (bits < 8)
                value = value * 255 / ((1 << bits) - 1);
        }
        return;
    }
    Bytes sums;
    ptrdiff_t apart = size, next = 1;  // values, and bytes of a value from its upper one on
    if (predictor == bytes_on_the_left) {
        sums.assign(row.begin(), row.end());
        for (size_t i = samples; i < sums.size(); i++)
            sums[i] += sums[i - samples];
        first = sums.data(), apart = 1, next = values.size();
    } else if (!picture.from_big_end()) {
        first += size - 1, next = -1;
    }
    for (uint32_t& value : values) {
        value = 0;
        for (int i = 0; i < size; i++)
            value = value << 8 | first[i * next];
        first += apart;
    }
    if (predictor == pixel_on_the_left)
        for (size_t i = samples; i < values.size(); i++)
            values[i] += values[i - samples];
}

static TiffPart samples_of(const TiffPicture& picture, FileBytes codes, SIZE size, int samples)
{
    const int bits = picture.value(sample_bits_tag, 0, 8);
    std::vector<uint32_t> values(size_t{1} * size.cx * samples);
    const size_t row_size = (values.size() * bits + 7) / 8, part_size = row_size * size.cy;
    if (uint64_t{1} * std::max(row_size, values.size()) * size.cy > most_dib_bytes)
        return {};
    Bytes memory;
    const FileBytes rows = unpacked(picture, codes, part_size, memory);
    if (rows.size() < part_size)
        return {};
    TiffPart part = {size.cx, size.cy, Bytes(values.size() * size.cy)};
    const bool is_floating = picture.value(sample_form_tag) == floating_point;
    const float least = picture.real(least_sample_tag, 0), scale = 255 / (picture.real(most_sample_tag, 1) - least);
    uint8_t* to = part.samples.data();
    const uint32_t predictor = picture.value(predictor_tag);
    const bool upper_bytes_suffice =
        !is_floating && bits % 8 == 0 && predictor != pixel_on_the_left && predictor != bytes_on_the_left;
    const size_t count = values.size(), value_size = bits / 8;
    for (int y = 0; y < size.cy; y++, to += count) {
        if (upper_bytes_suffice) {
            const uint8_t* from = &rows[y * row_size + (picture.from_big_end() ? 0 : value_size - 1)];
            for (size_t i = 0; i < count; i++)
                to[i] = from[i * value_size];
            continue;
        }
        take_values(picture, rows.subspan(y * row_size, row_size), samples, values);
        if (is_floating)
            std::ranges::transform(values, to, [=](uint32_t value) {
                const float light = (std::bit_cast<float>(value) - least) * scale;
                return light > 0 ? static_cast<uint8_t>(std::min(light + 0.5f, 255.0f)) : uint8_t{0};
            });
        else
            std::ranges::transform(values, to, [shift = std::max(bits - 8, 0)](uint32_t value) {
                return static_cast<uint8_t>(value >> shift);
            });
    }
    return part;
}

static TiffPart with_colors_of_table(const TiffPicture& picture, const TiffPart& part, int samples)
{
    const int count = 1 << picture.value(sample_bits_tag, 0, 8);
    std::vector<uint32_t> colors;
    const auto channel = [&](int place) { return picture.value(color_table_tag, place) >> 8 & 0xFF; };
    for (int i = 0; i < count; i++)  // first come all reds
        colors.push_back(channel(i) << 16 | channel(count + i) << 8 | channel(2 * count + i));
    const bool has_alpha = samples > 1 && picture.value(more_samples_tag);
    TiffPart colored = {part.width, part.height, {}};
    colored.samples.reserve(part.samples.size() / samples * 3);
    for (size_t i = 0; i < part.samples.size(); i += samples) {
        const uint32_t color = colors[(part.samples[i] * (count - 1) + 127) / 255],
                       shown = has_alpha ? on_white(color, part.samples[i + 1]) : color;
        for (const int shift : {16, 8, 0})
            colored.samples.push_back(static_cast<uint8_t>(shown >> shift));
    }
    return colored;
}

// Pixels lie in blocks: the lightness of each, then the two contrasts that they share.
static TiffPart blocks_of(const TiffPicture& picture, FileBytes codes, SIZE size)
{
    if (uint64_t{3} * size.cx * size.cy > most_dib_bytes)
        return {};
    const int across = std::clamp<uint32_t>(picture.value(color_share_tag, 0, 2), 1, 4),
              down = std::clamp<uint32_t>(picture.value(color_share_tag, 1, 2), 1, 4);
    const int columns = (size.cx + across - 1) / across, lines = (size.cy + down - 1) / down;
    const size_t block_size = across * down + 2, part_size = block_size * columns * lines;
    Bytes memory;
    const FileBytes blocks = unpacked(picture, codes, part_size, memory);
    if (blocks.size() < part_size)
        return {};
    TiffPart part = {size.cx, size.cy, {}};
    part.samples.reserve(size_t{3} * size.cx * size.cy);
    for (int y = 0; y < size.cy; y++)
        for (int x = 0; x < size.cx; x++) {
            const uint8_t* block = &blocks[block_size * (y / down * columns + x / across)];
            const float light = block[y % down * across + x % across], blue = block[block_size - 2] - 128,
                        red = block[block_size - 1] - 128;
            for (const float channel :
                 {light + 1.402f * red, light - 0.344f * blue - 0.714f * red, light + 1.772f * blue})
                part.samples.push_back(static_cast<uint8_t>(std::clamp(channel + 0.5f, 0.0f, 255.0f)));
        }
    return part;
}

// JPEG, blocks and colour tables become red, green and blue.
static TiffPart read_part(const TiffPicture& picture, FileBytes codes, SIZE size, int samples)
{
    const uint32_t meaning = picture.value(meaning_tag);
    if (is_jpeg(picture))
        return colors_of(
            read_system_picture(picture.value(compression_tag) == old_jpeg_compression
                                    ? old_jpeg(picture, codes, size.cy)
                                    : whole_jpeg(picture.bytes(jpeg_tables_tag), codes, meaning == rgb && samples > 1))
                .dib);
    if (meaning == luminance_and_colors)
        return blocks_of(picture, codes, size);
    const TiffPart part = samples_of(picture, codes, size, samples);
    return meaning == color_table ? with_colors_of_table(picture, part, samples) : part;
}

DecodedPicture read_tiff_parts(FileBytes file)
{
    const TiffPicture picture(file);
    const int width = picture.value(width_tag), height = picture.value(height_tag);
    const bool has_planes = picture.value(planes_tag) == in_planes, has_jpeg = is_jpeg(picture);
    const int samples = picture.value(samples_tag, 0, 1), bits = picture.value(sample_bits_tag, 0, 8);
    uint32_t meaning = picture.value(meaning_tag);
    const bool comes_as_rgb = !has_planes && (has_jpeg || (meaning == luminance_and_colors && bits == 8) ||
                                              (meaning == color_table && bits <= 8));
    if (comes_as_rgb || (has_jpeg && meaning == luminance_and_colors))
        meaning = rgb;
    constexpr int most_samples = 16;
    const uint32_t form = picture.value(sample_form_tag, 0, whole_numbers);
    const bool is_lab = meaning == signed_lab || meaning == unsigned_lab;
    if (!(form == whole_numbers || (form == floating_point && bits == 32)) ||
        (meaning > rgb && meaning != inks && !is_lab) || samples < 1 || samples > most_samples ||
        (has_jpeg && bits != 8) || bits < 1 || bits > 32)
        return {.error = PictureError::unknown_form};
    const bool has_fourth = meaning == inks ? samples >= 4 : meaning == rgb && samples == 4 && !comes_as_rgb;
    const int bytes = has_fourth ? 4 : 3, used = meaning < rgb ? 1 : bytes;
    const int part_width = std::clamp<uint32_t>(picture.value(tile_width_tag, 0, width), 1, max_dib_side);
    const int part_height = std::clamp<uint32_t>(
        picture.value(tile_height_tag, 0, picture.value(strip_rows_tag, 0, height)), 1, max_dib_side);
    const int across = (width + part_width - 1) / part_width, down = (height + part_height - 1) / part_height;
    const int samples_each = has_planes ? 1 : samples,
              apart = has_jpeg || comes_as_rgb ? 3 : samples_each;  // of a pixel in a part
    const auto turned = [meaning](int sample) -> uint8_t {
        return meaning == white_is_0 || meaning == inks ? 255 : meaning == signed_lab && sample ? 128 : 0;
    };
    DibDraft draft(width, height, bytes * 8);
    if (!draft || (samples < used && !comes_as_rgb))
        return {};
    for (int i = 0; i < across * down * (has_planes ? used : 1); i++) {
        const FileBytes codes = picture.part(i);
        if (codes.empty())
            return {};  // a few bytes may claim millions of parts
        const int x = i % across * part_width, y = i / across % down * part_height, plane = i / across / down;
        const int rows = picture.value(tile_height_tag) ? part_height : std::min(part_height, height - y);
        const TiffPart part = read_part(picture, codes, {part_width, rows}, samples_each);
        if (part.samples.empty())
            return {};
        const int columns = std::min(part.width, width - x);
        for (int row = 0; row < std::min(part.height, height - y); row++)
            for (int channel = 0; channel < bytes; channel++) {  // blue, green, red, the fourth
                const int sample = used == 1 ? 0 : channel == 3 ? 3 : 2 - channel;
                if (has_planes && sample != plane)
                    continue;
                const uint8_t* from = &part.samples[size_t{1} * row * part.width * apart + sample - plane];
                uint8_t *to = draft.row(y + row) + x * bytes + channel, mask = turned(sample);
                for (int column = 0; column < columns; column++, from += apart, to += bytes)
                    *to = *from ^ mask;
            }
    }
    if (is_lab)  // under another light than that of print shops
        show_lab(draft, picture.value(white_tag, 0, 1) < 0.33 * picture.value(white_tag, 1, 1));
    if (meaning == inks)
        lay_on_black(draft, color_profile_of(file));
    lay_on_white(draft);
    return {draft.finish(), bits * std::min(samples, used), has_jpeg ? "JPEG" : "TIFF"};
}
