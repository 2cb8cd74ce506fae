#include <algorithm>
#include <cstdio>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_recolor.h"
#include "support/text.h"

// Encapsulated PostScript, 72 points an inch at 300 pixels an inch. A comment that other programs write too tells where
// the picture lies, so that it is read again without knowing PostScript. Of other drawings the preview is read that
// their program put beside them, as a file of another kind or in comments.

constexpr std::string_view signature = "%!PS", signature_with_files = "\xC5\xD0\xD3\xC6";
constexpr std::string_view preview_comment = "%%BeginPreview:";  // width, height, bits of a pixel and lines follow
constexpr std::string_view place_comment = "%ImageData: ";       // width and height follow
constexpr std::string_view place_end = " 8 3 0 1 2 \"beginimage\"\n";  // 8 bits of 3 colours, in hex digits
constexpr std::string_view data_start = "\nbeginimage\n";
constexpr size_t longest_header = 4096;

static std::string_view header_of(FileBytes file)
{
    return {reinterpret_cast<const char*>(file.data()), std::min(file.size(), longest_header)};
}

bool is_eps(FileBytes file) { return begins_with(file, signature) || begins_with(file, signature_with_files); }

static int hex_value(uint8_t digit)
{
    return digit >= '0' && digit <= '9'   ? digit - '0'
           : digit >= 'a' && digit <= 'f' ? digit - 'a' + 10
           : digit >= 'A' && digit <= 'F' ? digit - 'A' + 10
                                          : -1;
}

// Rows of bytes in hex digits, whatever stands between them; nothing when there are too few.
static Bytes hex_rows(FileBytes text, int width, int height, int bits)
{
    const uint64_t size = (uint64_t{1} * width * bits + 7) / 8 * height;
    if (width < 1 || height < 1 || width > max_dib_side || height > max_dib_side || size * 2 > text.size())
        return {};
    Bytes rows;
    rows.reserve(size);
    int high = -1;  // digit, when it waits for the low one
    for (auto letter = text.begin(); letter != text.end() && rows.size() < size; letter++) {
        const int value = hex_value(*letter);
        if (value >= 0 && high >= 0)
            rows.push_back(static_cast<uint8_t>(high << 4 | value));
        if (value >= 0)
            high = high >= 0 ? -1 : value;
    }
    return rows.size() == size ? rows : Bytes();
}

static bool holds_pixels(std::string_view header)
{
    return header.find(place_comment) != header.npos && header.find(place_end) != header.npos &&
           header.find(data_start) != header.npos;
}

static DecodedPicture read_pixels(FileBytes file)
{
    const std::string header(header_of(file));
    int width = 0, height = 0;
    if (sscanf(&header[header.find(place_comment) + place_comment.size()], "%d %d", &width, &height) != 2)
        return {};
    const Bytes rows = hex_rows(file.subspan(header.find(data_start) + data_start.size()), width, height, 24);
    DibDraft draft(rows.empty() ? 0 : width, height, 24);
    for (int y = 0; draft && y < height; y++)
        for (int x = 0; x < width; x++) {
            const uint8_t* pixel = &rows[(size_t{1} * y * width + x) * 3];
            draft.set(x, y, pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
        }
    return {draft.finish(), 24, not_compressed};
}

// Greys, 0 for white
static DecodedPicture read_preview(FileBytes file, const std::string& sizes)
{
    int width = 0, height = 0, bits = 0;
    if (sscanf(sizes.c_str(), "%d %d %d", &width, &height, &bits) != 3 ||
        (bits != 1 && bits != 2 && bits != 4 && bits != 8))
        return {};
    const Bytes rows = hex_rows(file, width, height, bits);
    DibDraft draft(rows.empty() ? 0 : width, height, 8);
    const size_t row_size = (size_t{1} * width * bits + 7) / 8;
    const int most = (1 << bits) - 1;
    for (int y = 0; draft && y < height; y++)
        for (int x = 0; x < width; x++)
            draft.set(x, y, 255 - color_index(&rows[y * row_size], x, bits) * 255 / most);
    return {draft.finish(), bits, not_compressed};
}

// Behind the signature stand the place and the size of the drawing, of a metafile and of a TIFF file.
static DecodedPicture read_file_within(FileBytes file)
{
    ByteReader from(file);
    from.skip(signature_with_files.size() + 8);
    for (const auto read : {read_wmf, read_system_picture}) {
        const size_t start = from.u32(), size = from.u32();
        if (size && start < file.size())
            return read(file.subspan(start, std::min(size, file.size() - start)));
    }
    return {.error = PictureError::no_preview};
}

DecodedPicture read_eps(FileBytes file)
{
    if (begins_with(file, signature_with_files))
        return read_file_within(file);
    if (holds_pixels(header_of(file)))
        return read_pixels(file);
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    const size_t preview = text.find(preview_comment), line_end = text.find_first_of("\r\n", preview);
    if (preview == text.npos || line_end == text.npos)
        return {.error = PictureError::no_preview};
    const size_t sizes = preview + preview_comment.size();
    return read_preview(file.subspan(line_end), std::string(text.substr(sizes, line_end - sizes)));
}

Bytes write_eps(const Dib& dib)
{
    const std::string width = std::to_string(dib.width()), height = std::to_string(dib.height());
    const std::string wide = decimal_text(dib.width() * 0.24, 2), high = decimal_text(dib.height() * 0.24, 2);
    const std::string place = std::string(place_comment) + width + " " + height + std::string(place_end);
    ByteWriter file;
    file.text("%!PS-Adobe-3.0 EPSF-3.0\n%%BoundingBox: 0 0 " + std::to_string((dib.width() * 24 + 99) / 100) + " " +
              std::to_string((dib.height() * 24 + 99) / 100) + "\n%%EndComments\n" + place + "gsave\n" + wide + " " +
              high + " scale\n/row " + std::to_string(dib.width() * 3) + " string def\n/beginimage {" + width + " " +
              height + " 8 [" + width + " 0 0 -" + height + " 0 " + height +
              "]\n{currentfile row readhexstring pop} false 3 colorimage} def\nbeginimage\n");
    constexpr char digits[] = "0123456789abcdef";
    for (int y = 0; y < dib.height(); y++) {
        std::string row;
        for (int x = 0; x < dib.width(); x++) {
            const uint32_t value = rgb_value(dib.color(x, y));
            for (int shift = 20; shift >= 0; shift -= 4)
                row += digits[value >> shift & 15];
            if (x % 12 == 11)
                row += '\n';
        }
        file.text(row + "\n");
    }
    file.text("grestore\n%%EOF\n");
    return file.take();
}
