#pragma once
#include <bit>
#include <map>

#include "kits/imaging/codecs.h"

// What the first picture of a TIFF file tells of itself, and the parts in which it lies.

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
    planes_tag = 284,
    fax_options_tag = 292,
    predictor_tag = 317,
    white_tag = 318,
    color_table_tag = 320,
    tile_width_tag = 322,
    tile_height_tag = 323,
    tile_offset_tag = 324,
    tile_size_tag = 325,
    more_samples_tag = 338,  // what they are: 0 = nobody knows
    sample_form_tag = 339,
    least_sample_tag = 340,
    most_sample_tag = 341,
    jpeg_tables_tag = 347,
    old_jpeg_tag = 513,  // all before the codes; without it these tell the tables
    old_steps_tag = 519,
    old_mean_codes_tag,
    old_codes_tag,
    color_share_tag = 530,
};
enum TiffCompression {
    no_compression = 1,
    runs_compression,
    group_3_compression,
    group_4_compression,
    lzw_compression,
    old_jpeg_compression,
    jpeg_compression,
    zip_compression,
    run_length_compression = 32773,
    old_zip_compression = 32946
};
enum TiffMeaning {
    white_is_0 = 0,
    black_is_0,
    rgb,
    color_table,
    inks = 5,
    luminance_and_colors,
    signed_lab = 8,
    unsigned_lab
};
enum TiffPredictor { pixel_on_the_left = 2, bytes_on_the_left };
enum TiffSampleForm { whole_numbers = 1, floating_point = 3 };
enum TiffType { short_type = 3, long_type = 4, ratio_type = 5 };

class TiffPicture {
public:
    explicit TiffPicture(FileBytes file) : file_(file), from_big_end_(begins_with(file, "MM"))
    {
        ByteReader from(file);
        from.skip(4);
        from.seek(number(from, 4));
        for (uint32_t left = number(from, 2); left && !from.failed(); left--) {
            const int tag = static_cast<int>(number(from, 2));
            const uint32_t type = number(from, 2);
            const uint32_t numbers_each = type % ratio_type ? 1 : 2;  // signed ratios are of type 10
            const uint32_t count = number(from, 4) * numbers_each;
            const FileBytes inside = from.bytes(4);
            constexpr uint8_t sizes[] = {1, 1, 1, 2, 4, 4, 1, 1, 2, 4, 4, 4};  // of a number, by its type
            const uint32_t size = type < std::size(sizes) ? sizes[type] : 1;
            ByteReader values(inside);
            if (uint64_t{count} * size > 4) {
                const uint32_t place = number(values, 4);
                values = ByteReader(file);
                values.seek(place);
            }
            if (uint64_t{count} * size <= values.left())
                fields_.insert({tag, {values.bytes(size_t{count} * size), size}});  // the first one counts
        }
    }

    uint32_t value(int tag, size_t index = 0, uint32_t otherwise = 0) const
    {
        const auto found = fields_.find(tag);
        if (found == fields_.end() || (index + 1) * found->second.size > found->second.values.size())
            return otherwise;
        ByteReader from(found->second.values.subspan(index * found->second.size));
        return number(from, found->second.size);
    }
    float real(int tag, float otherwise) const
    {
        return std::bit_cast<float>(value(tag, 0, std::bit_cast<uint32_t>(otherwise)));
    }
    FileBytes bytes(int tag) const
    {
        const auto found = fields_.find(tag);
        return found == fields_.end() ? FileBytes() : found->second.values;
    }
    FileBytes part(size_t index) const
    {
        const bool has_tiles = value(tile_width_tag);
        return at(value(has_tiles ? tile_offset_tag : strip_offset_tag, index))
            .bytes(value(has_tiles ? tile_size_tag : strip_size_tag, index));
    }
    ByteReader at(uint32_t place) const
    {
        ByteReader reader(file_);
        reader.seek(place);
        return reader;
    }

    bool from_big_end() const { return from_big_end_; }

private:
    struct Values {
        FileBytes values;
        uint32_t size;
    };

    uint32_t number(ByteReader& from, uint32_t size) const
    {
        return from_big_end_ ? big_endian(from, size) : size == 4 ? from.u32() : size == 2 ? from.u16() : from.u8();
    }

    FileBytes file_;
    bool from_big_end_;
    std::map<int, Values> fields_;
};

// A part as a JPEG file of its own. Parts leave out the tables that they share, and whether their colours are red,
// green and blue.
Bytes whole_jpeg(FileBytes tables, FileBytes part, bool is_rgb);
// The same of a part as the first programs wrote it: its rows are codes alone, and the tables stand elsewhere.
Bytes old_jpeg(const TiffPicture& picture, FileBytes part, int rows);
