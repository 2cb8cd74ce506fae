#include <algorithm>
#include <map>

#include "kits/imaging/codecs.h"

// TIFF files whose picture lies in one strip that another codec packs: by fax or JPEG. The system reads and writes the
// other ones, and unpacks fax codes.

enum TiffTag {
    width_tag = 256,
    height_tag = 257,
    sample_bits_tag = 258,
    compression_tag = 259,
    meaning_tag = 262,
    strip_offset_tag = 273,
    samples_tag = 277,
    strip_rows_tag = 278,
    strip_size_tag = 279,
    x_resolution_tag = 282,
    y_resolution_tag = 283,
    fax_options_tag = 292,
    jpeg_tables_tag = 347,
    color_share_tag = 530,
};
enum TiffCompression { runs_compression = 2, group_3_compression, group_4_compression, jpeg_compression = 7 };
enum TiffMeaning { white_is_0 = 0, black_is_0 = 1, luminance_and_colors = 6 };
enum TiffType { short_type = 3, long_type = 4, ratio_type = 5 };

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

FileBytes jpeg_in_tiff(FileBytes file)
{
    if (!begins_with(file, {"II*\0", 4}))
        return {};
    ByteReader from(file);
    from.skip(4);
    from.seek(from.u32());
    std::map<int, uint32_t> values;
    for (int left = from.u16(); left && !from.failed(); left--) {
        const int tag = from.u16(), type = from.u16();
        const uint32_t count = from.u32(), value = from.u32();
        if (tag == jpeg_tables_tag)
            return {};  // the strip is no JPEG file without them
        if (count == 1)
            values[tag] = type == short_type ? value & 0xFFFF : value;
    }
    if (from.failed() || values[compression_tag] != jpeg_compression || !values[strip_offset_tag])
        return {};
    ByteReader strip(file);
    strip.seek(values[strip_offset_tag]);
    const FileBytes jpeg = strip.bytes(values[strip_size_tag]);
    return begins_with(jpeg, "\xFF\xD8\xFF") ? jpeg : FileBytes();
}
