#include "kits/imaging/codecs.h"
#include "support/text.h"

// Encapsulated PostScript, 72 points an inch at 300 pixels an inch.

Bytes write_eps(const Dib& dib)
{
    const std::string width = std::to_string(dib.width()), height = std::to_string(dib.height());
    const std::string wide = decimal_text(dib.width() * 0.24, 2), high = decimal_text(dib.height() * 0.24, 2);
    ByteWriter file;
    file.text("%!PS-Adobe-3.0 EPSF-3.0\n%%BoundingBox: 0 0 " + std::to_string((dib.width() * 24 + 99) / 100) + " " +
              std::to_string((dib.height() * 24 + 99) / 100) + "\n%%EndComments\ngsave\n" + wide + " " + high +
              " scale\n/row " + std::to_string(dib.width() * 3) + " string def\n" + width + " " + height + " 8 [" +
              width + " 0 0 -" + height + " 0 " + height +
              "]\n{currentfile row readhexstring pop} false 3 colorimage\n");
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
