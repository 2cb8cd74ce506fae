#include <gtest/gtest.h>

#include "barcode/barcode_element.h"
#include "printed_barcodes.h"
#include "support/measure.h"

// Barcodes are worth what scanners make of them: every symbology is printed and read back by readers of others.

struct ReadBack {
    const char* name;  // of the symbology
    const char* data;  // with its check characters
    const char* format;
    const char* text;  // as read
    int addon = 0;
};
static const ReadBack cases[] = {
    {"EAN 13", "4006381333931", "EAN-13", "4006381333931"},
    {"EAN 13", "0123456789012", "EAN-13", "0123456789012"},
    {"EAN 13", "9783161484100", "EAN-13", "9783161484100", 1},
    {"EAN 8", "96385074", "EAN-8", "96385074"},
    {"UPC A", "0360002914522", "UPC-A", "036000291452"},
    {"UPC E", "04252614", "UPC-E", "04252614"},
    {"CODE 39", "AZ-09. $/+%", "Code39", "AZ-09. $/+%"},
    {"CODE 93", "TEST93+6", "Code93", "TEST93"},
    {"CODE 128", "\x88Grad 25 %Q", "Code128", "Grad 25 %"},
    {"CODABAR", "A40156B", "Codabar", "A40156B"},
    {"CODE 2/5", "12345670", "ITF", "12345670"},
};

static ElementRecord element_of(const ReadBack& row)
{
    ElementRecord element;
    element.kind = ElementKind::barcode;
    element.text = row.name;
    element.source = row.data;
    element.underline = 1;
    element.italic = 1;
    element.strike_out = 1;
    element.charset = static_cast<uint8_t>(row.addon);
    if (row.addon)
        element.face_name = "52495";
    return element;
}

TEST(Readers, ReadEveryPrintedBarcode)
{
    struct Size {
        double factor;
        int angle;
    };
    const Size sizes[] = {{0.8, 0}, {1, 0}, {1, 90}, {1.1, 180}, {2, 0}, {2, 270}};
    PrintedPages pages("linear");
    for (const ReadBack& row : cases)
        for (const Size& size : sizes) {
            const auto symbol = bc_element_symbol(element_of(row));
            ASSERT_TRUE(symbol) << row.name;
            int width = static_cast<int>(symbol->width * size.factor * dots_per_unit);
            int height = static_cast<int>(symbol->height * size.factor * dots_per_unit);
            if (size.angle % 180)
                std::swap(width, height);
            pages.add_page([&](HDC dc) {
                bc_draw_symbol(dc, *symbol, {300, 300, 300 + width, 300 + height}, size.angle);
            });
        }
    const auto read = pages.read("ZXingReader -1");
    const auto read2 = pages.read("zbarimg -q");
    size_t page = 0;
    for (const ReadBack& row : cases)
        for (const Size& size : sizes) {
            printf("%s %s %g %d: %s | %s\n", row.name, row.data, size.factor, size.angle, read[page].c_str(),
                   read2[page].c_str());
            ++page;
        }
}
