#include <algorithm>
#include <numeric>

#include "kits/imaging/tiff_picture.h"

Bytes whole_jpeg(FileBytes tables, FileBytes part, bool is_rgb)
{
    constexpr size_t mark = 2;  // the one at the begin, and that at the end
    if (!begins_with(part, "\xFF\xD8"))
        return {};  // a file may even name itself as its part
    ByteWriter file;
    file.bytes(part.first(mark));
    if (is_rgb)
        file.text(
            {"\xFF\xEE\0\x0E"
             "Adobe\0\x64\0\0\0\0\0",
             16});
    if (tables.size() > 2 * mark)
        file.bytes(tables.subspan(mark, tables.size() - 2 * mark));
    file.bytes(part.subspan(mark));
    return file.take();
}

enum JpegMark { frame_mark = 0xC0, codes_mark = 0xC4, scan_mark = 0xDA, steps_mark = 0xDB };

static void put_segment(ByteWriter& jpeg, int mark, FileBytes content)
{
    put_words(jpeg, {0xFF00 | mark, static_cast<int>(content.size()) + 2});
    jpeg.bytes(content);
}

static void put_table(ByteWriter& jpeg, int mark, int number, FileBytes table)
{
    Bytes numbered = {static_cast<uint8_t>(number)};
    numbered.insert(numbered.end(), table.begin(), table.end());
    put_segment(jpeg, mark, numbered);
}

static FileBytes code_table(const TiffPicture& picture, int tag, int sample)
{
    constexpr int counts_size = 16;
    const uint32_t place = picture.value(tag, sample);
    const FileBytes counts = picture.at(place).bytes(counts_size);
    return picture.at(place).bytes(std::accumulate(counts.begin(), counts.end(), counts_size));
}

static void put_head_of_tags(ByteWriter& jpeg, const TiffPicture& picture, int rows)
{
    const int samples = picture.value(samples_tag, 0, 1) == 1 ? 1 : 3;
    const int across = picture.value(color_share_tag, 0, 2), down = picture.value(color_share_tag, 1, 2);
    ByteWriter frame, scan;
    const auto put = [](ByteWriter& to, std::initializer_list<int> bytes) {
        for (const int byte : bytes)
            to.u8(static_cast<uint8_t>(byte));
    };
    put(frame, {8});
    put_words(frame, {rows, static_cast<int>(picture.value(width_tag))});
    put(frame, {samples});
    put(scan, {samples});
    for (int i = 0; i < samples; i++) {
        const int codes = std::min(i, 1);  // both contrasts share theirs
        put(frame, {i + 1, samples == 1 || i ? 0x11 : across << 4 | down, i});
        put(scan, {i + 1, codes << 4 | codes});
        constexpr int steps_size = 64;
        put_table(jpeg, steps_mark, i, picture.at(picture.value(old_steps_tag, i)).bytes(steps_size));
        put_table(jpeg, codes_mark, codes, code_table(picture, old_mean_codes_tag, codes));
        put_table(jpeg, codes_mark, 0x10 | codes, code_table(picture, old_codes_tag, codes));
    }
    put(scan, {0, 63, 0});
    put_segment(jpeg, frame_mark, frame.result());
    put_segment(jpeg, scan_mark, scan.result());
}

// Up to the codes; the head tells the height of the whole picture.
static void put_head_of_stream(ByteWriter& jpeg, ByteReader stream, int rows)
{
    stream.skip(2);
    for (int mark = 0; mark != scan_mark && !stream.failed();) {
        mark = big_endian(stream, 2) & 0xFF;
        const FileBytes given = stream.bytes(big_endian(stream, 2) - 2);
        Bytes segment(given.begin(), given.end());
        if (mark >= frame_mark && mark < codes_mark && segment.size() > 2)
            segment[1] = static_cast<uint8_t>(rows >> 8), segment[2] = static_cast<uint8_t>(rows);
        put_segment(jpeg, mark, segment);
    }
}

Bytes old_jpeg(const TiffPicture& picture, FileBytes part, int rows)
{
    if (begins_with(part, "\xFF\xD8"))
        return {part.begin(), part.end()};
    ByteWriter jpeg;
    jpeg.text("\xFF\xD8");
    if (const uint32_t stream = picture.value(old_jpeg_tag))
        put_head_of_stream(jpeg, picture.at(stream), rows);
    else
        put_head_of_tags(jpeg, picture, rows);
    jpeg.bytes(part);
    jpeg.text("\xFF\xD9");
    return jpeg.take();
}
