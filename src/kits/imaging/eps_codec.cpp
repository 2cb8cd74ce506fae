#include <algorithm>
#include <cstdio>

#include "kits/imaging/codecs.h"
#include "support/text.h"

// Encapsulated PostScript, 72 points an inch at 300 pixels an inch. A comment that other programs write too tells where
// the picture lies, so that it is read again without knowing PostScript.

constexpr std::string_view place_comment = "%ImageData: ";             // width and height follow
constexpr std::string_view place_end = " 8 3 0 1 2 \"beginimage\"\n";  // 8 bits of 3 colours, in hex digits
constexpr std::string_view data_start = "\nbeginimage\n";
constexpr size_t longest_header = 4096;

static std::string_view header_of(FileBytes file)
{
    return {reinterpret_cast<const char*>(file.data()), std::min(file.size(), longest_header)};
}

bool is_readable_eps(FileBytes file)
{
    const std::string_view header = header_of(file);
    return header.starts_with("%!PS-Adobe") && header.find(place_end) != header.npos &&
           header.find(data_start) != header.npos;
}

static int hex_value(uint8_t digit)
{
    return digit >= '0' && digit <= '9' ? digit - '0' : digit >= 'a' && digit <= 'f' ? digit - 'a' + 10 : -1;
}

DecodedPicture read_eps(FileBytes file)
{
    const std::string header(header_of(file));
    int width = 0, height = 0;
    const size_t place = header.find(place_comment), start = header.find(data_start) + data_start.size();
    if (place == header.npos || sscanf(&header[place + place_comment.size()], "%d %d", &width, &height) != 2 ||
        width < 1 || height < 1 || (file.size() - start) / 6 / width < static_cast<size_t>(height))
        return {};
    DibDraft draft(width, height, 24);
    auto digit = file.begin() + start;
    for (int y = 0; draft && y < height; y++)
        for (int x = 0; x < width; x++) {
            uint32_t value = 0;
            for (int i = 0; i < 6; digit++) {
                if (digit == file.end())
                    return {};
                const int part = hex_value(*digit);
                value = part < 0 ? value : value << 4 | part;
                i += part >= 0;
            }
            draft.set(x, y, value);
        }
    return {draft.finish(), 24, not_compressed};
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
