#include <algorithm>

#include "kits/imaging/codecs.h"

// GEM images of 1 bit: rows in runs of black or white bytes, repeated patterns and bytes as they are. A row may stand
// for several.

using namespace std::string_view_literals;
constexpr int header_words = 8, pixel_microns = 85;  // 300 an inch
constexpr std::string_view signature = "\0\1\0"sv, repeated_row = "\0\0\xFF"sv;
constexpr uint8_t literal = 0x80, black = 0x80;  // black is added to the length of a run
constexpr size_t longest_run = 127, longest_literal = 255;

bool is_gem_image(FileBytes file)
{
    return begins_with(file, signature) && file.size() > header_words * 2 && file[3] >= header_words && file[3] < 16 &&
           file[5] == 1;
}

static void unpack_row(ByteReader& from, size_t pattern_size, std::span<uint8_t> row)
{
    for (size_t at = 0; at < row.size() && !from.failed();) {
        const uint8_t code = from.u8();
        const size_t room = row.size() - at;
        if (code == literal) {
            const FileBytes given = from.bytes(from.u8());
            std::copy_n(given.begin(), std::min(given.size(), room), row.begin() + at);
            at += given.size();
        } else if (code) {
            const size_t count = code & longest_run;
            std::fill_n(row.begin() + at, std::min(count, room), code & black ? 0xFF : 0);
            at += count;
        } else {
            const size_t count = from.u8() * pattern_size;
            const FileBytes pattern = from.bytes(pattern_size);
            for (size_t i = 0; i < std::min(count, room) && !pattern.empty(); i++)
                row[at + i] = pattern[i % pattern_size];
            at += count;
        }
    }
}

DecodedPicture read_gem_image(FileBytes file)
{
    ByteReader from(file);
    from.skip(2);
    const size_t header_size = big_endian(from, 2) * 2;
    from.skip(2);
    const size_t pattern_size = big_endian(from, 2);
    from.skip(4);
    const int width = big_endian(from, 2), height = big_endian(from, 2);
    from.seek(header_size);
    const size_t row_size = (width + 7) / 8, size = row_size * height;
    constexpr size_t best_packing = longest_run * 255 / 2;
    if (from.failed() || width > max_dib_side || height > max_dib_side || size / best_packing > from.left())
        return {};
    Bytes rows(size);
    for (int y = 0; y < height && !from.failed();) {
        int count = 1;
        if (begins_with(file.subspan(from.position()), repeated_row)) {
            from.skip(repeated_row.size());
            count = std::clamp<int>(from.u8(), 1, height - y);
        }
        const auto row = rows.begin() + y * row_size;
        unpack_row(from, pattern_size, {row, row_size});
        for (int i = 1; i < count; i++)
            std::copy_n(row, row_size, row + i * row_size);
        y += count;
    }
    return {from.failed() ? Dib() : dib_of_black_bits(width, height, rows, row_size), 1, run_lengths};
}

static size_t run_length(FileBytes bytes)
{
    const auto differs = [first = bytes[0]](uint8_t byte) { return byte != first; };
    const FileBytes run = bytes.first(std::min(bytes.size(), longest_run));
    return bytes[0] == 0 || bytes[0] == 0xFF ? std::ranges::find_if(run, differs) - run.begin() : 0;
}

Bytes write_gem_image(const Dib& dib)
{
    ByteWriter file;
    put_words(file, {1, header_words, 1, 1, pixel_microns, pixel_microns, dib.width(), dib.height()});
    for (int y = 0; y < dib.height(); y++) {
        const Bytes row = black_bits(dib, y);
        for (FileBytes left = row; !left.empty();) {
            size_t count = run_length(left);
            if (count) {
                file.u8(static_cast<uint8_t>((left[0] & black) | count));
            } else {
                while (count < std::min(left.size(), longest_literal) && run_length(left.subspan(count)) < 2)
                    count++;
                file.u8(literal);
                file.u8(static_cast<uint8_t>(count));
                file.bytes(left.first(count));
            }
            left = left.subspan(count);
        }
    }
    return file.take();
}
