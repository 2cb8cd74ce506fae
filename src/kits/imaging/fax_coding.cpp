#include <algorithm>
#include <cstdlib>

#include "kits/imaging/bit_writer.h"
#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_transform.h"

// Pictures of 1 bit as fax machines send them (ITU T.4 and T.6): rows as lengths of white and black runs, or by how far
// the ends of the runs lie from those in the row above.

// Runs of 0 to 63 pixels, then those of 64, 128 ... 1728
constexpr const char* white_codes[] = {
    "00110101",  "000111",    "0111",      "1000",      "1011",      "1100",      "1110",      "1111",      "10011",
    "10100",     "00111",     "01000",     "001000",    "000011",    "110100",    "110101",    "101010",    "101011",
    "0100111",   "0001100",   "0001000",   "0010111",   "0000011",   "0000100",   "0101000",   "0101011",   "0010011",
    "0100100",   "0011000",   "00000010",  "00000011",  "00011010",  "00011011",  "00010010",  "00010011",  "00010100",
    "00010101",  "00010110",  "00010111",  "00101000",  "00101001",  "00101010",  "00101011",  "00101100",  "00101101",
    "00000100",  "00000101",  "00001010",  "00001011",  "01010010",  "01010011",  "01010100",  "01010101",  "00100100",
    "00100101",  "01011000",  "01011001",  "01011010",  "01011011",  "01001010",  "01001011",  "00110010",  "00110011",
    "00110100",  "11011",     "10010",     "010111",    "0110111",   "00110110",  "00110111",  "01100100",  "01100101",
    "01101000",  "01100111",  "011001100", "011001101", "011010010", "011010011", "011010100", "011010101", "011010110",
    "011010111", "011011000", "011011001", "011011010", "011011011", "010011000", "010011001", "010011010", "011000",
    "010011011"};
// clang-format off
constexpr const char* black_codes[] = {
    "0000110111",    "010",           "11",            "10",            "011",           "0011",          "0010",
    "00011",         "000101",        "000100",        "0000100",       "0000101",       "0000111",       "00000100",
    "00000111",      "000011000",     "0000010111",    "0000011000",    "0000001000",    "00001100111",   "00001101000",
    "00001101100",   "00000110111",   "00000101000",   "00000010111",   "00000011000",   "000011001010",  "000011001011",
    "000011001100",  "000011001101",  "000001101000",  "000001101001",  "000001101010",  "000001101011",  "000011010010",
    "000011010011",  "000011010100",  "000011010101",  "000011010110",  "000011010111",  "000001101100",  "000001101101",
    "000011011010",  "000011011011",  "000001010100",  "000001010101",  "000001010110",  "000001010111",  "000001100100",
    "000001100101",  "000001010010",  "000001010011",  "000000100100",  "000000110111",  "000000111000",  "000000100111",
    "000000101000",  "000001011000",  "000001011001",  "000000101011",  "000000101100",  "000001011010",  "000001100110",
    "000001100111",  "0000001111",    "000011001000",  "000011001001",  "000001011011",  "000000110011",  "000000110100",
    "000000110101",  "0000001101100", "0000001101101", "0000001001010", "0000001001011", "0000001001100", "0000001001101",
    "0000001110010", "0000001110011", "0000001110100", "0000001110101", "0000001110110", "0000001110111", "0000001010010",
    "0000001010011", "0000001010100", "0000001010101", "0000001011010", "0000001011011", "0000001100100", "0000001100101"};
// clang-format on
// Of both colours: 1792, 1856 ... 2560
constexpr const char* long_codes[] = {"00000001000",  "00000001100",  "00000001101",  "000000010010", "000000010011",
                                      "000000010100", "000000010101", "000000010110", "000000010111", "000000011100",
                                      "000000011101", "000000011110", "000000011111"};
constexpr int long_from = 1792, longest_run = 2560;

constexpr const char* end_of_line = "000000000001";
constexpr const char *pass = "0001", *horizontal = "001";
constexpr const char* shifted_edge[] = {"0000010", "000010", "010", "1", "011", "000011", "0000011"};  // by -3 to 3

static void put_run(BitWriter& out, int length, bool is_black)
{
    const auto& codes = is_black ? black_codes : white_codes;
    for (; length >= longest_run; length -= longest_run)
        out.put(long_codes[std::size(long_codes) - 1]);
    if (length >= long_from)
        out.put(long_codes[(length - long_from) / 64]);
    else if (length >= 64)
        out.put(codes[63 + length / 64]);
    out.put(codes[length % 64]);
}

// Where the colour changes in a row that begins white; the end of the row stands there often enough to look ahead.
using Edges = std::vector<int>;

static Edges edges_of(const Bytes& black_bits, int width)
{
    Edges edges;
    bool is_black = false;
    for (int x = 0; x < width; x++)
        if ((black_bits[x / 8] >> (7 - x % 8) & 1) != is_black) {
            edges.push_back(x);
            is_black = !is_black;
        }
    edges.insert(edges.end(), 4, width);
    return edges;
}

static void put_runs(BitWriter& out, const Edges& row, int width)
{
    int from = 0;
    for (size_t i = 0; from < width || i == 0; from = row[i++])
        put_run(out, row[i] - from, i % 2);
}

static void put_differences(BitWriter& out, const Edges& row, const Edges& above, int width)
{
    int at = -1;  // before the first pixel
    size_t next = 0, upper = 0;
    while (at < width) {
        while (above[upper] <= at && above[upper] < width)
            upper++;
        const size_t same = upper + (upper + next) % 2;  // the next edge above to the same colour
        const int shift = row[next] - above[same];
        if (above[same + 1] < row[next]) {
            out.put(pass);
            at = above[same + 1];
        } else if (std::abs(shift) <= 3) {
            out.put(shifted_edge[shift + 3]);
            at = row[next++];
        } else {
            out.put(horizontal);
            put_run(out, row[next] - std::max(at, 0), next % 2);
            put_run(out, row[next + 1] - row[next], (next + 1) % 2);
            at = row[next + 1];
            next += 2;
        }
    }
}

// Narrow pictures stand on the left of the page, wide ones are made smaller.
static Dib on_fax_page(const Dib& dib)
{
    constexpr int page_width = 1728;
    if (dib.width() > page_width)
        return pic_resize_dib(dib, page_width, std::max(MulDiv(dib.height(), page_width, dib.width()), 1),
                              Scaling::exact);
    Bytes rows;
    for (int y = 0; y < dib.height(); y++) {
        const Bytes row = black_bits(dib, y);
        rows.insert(rows.end(), row.begin(), row.end());
        rows.resize((y + 1) * page_width / 8);
    }
    return dib_of_black_bits(page_width, dib.height(), rows, page_width / 8);
}

Bytes fax_coded(const Dib& dib, FaxCoding coding)
{
    constexpr int rows_until_whole = 4;  // so that an error on the line harms few rows
    const int width = dib.width();
    BitWriter out;
    Edges above(4, width);
    for (int y = 0; y < dib.height(); y++) {
        const Edges row = edges_of(black_bits(dib, y), width);
        const bool is_whole =
            coding != FaxCoding::group_4 && (coding != FaxCoding::group_3_2d || y % rows_until_whole == 0);
        if (coding == FaxCoding::group_3 || coding == FaxCoding::group_3_2d)
            out.put(end_of_line);
        if (coding == FaxCoding::group_3_2d)
            out.put(is_whole, 1);
        if (is_whole)
            put_runs(out, row, width);
        else
            put_differences(out, row, above, width);
        if (coding == FaxCoding::runs)
            out.fill_byte();
        above = row;
    }
    if (coding == FaxCoding::group_4) {
        out.put(end_of_line);
        out.put(end_of_line);
    }
    return out.take();
}

Bytes write_fax(const Dib& dib, FaxCoding coding)
{
    constexpr int ends_of_page = 6;
    Bytes page = fax_coded(on_fax_page(dib), coding);
    BitWriter end;
    for (int i = 0; i < ends_of_page && coding != FaxCoding::group_4; i++) {
        end.put(end_of_line);
        if (coding == FaxCoding::group_3_2d)
            end.put(1, 1);
    }
    const Bytes codes = end.take();
    page.insert(page.end(), codes.begin(), codes.end());
    return page;
}
