#include <gtest/gtest.h>

#include "barcode/barcode_element.h"
#include "barcode/symbology.h"
#include "printed_pages.h"
#include "support/measure.h"

// Barcodes are worth what scanners make of them: each symbology is printed and read back by two readers of others.

struct PrintedCode {
    Symbology symbology;
    const char* data;  // without check characters
    const char *zxing, *zbar;
    const char* addon = "";
    double smallest = 1;
};
static const PrintedCode codes[] = {
    {Symbology::ean13, "400638133393", "EAN-13 \"4006381333931\"", "EAN-13:4006381333931", "", 0.8},
    {Symbology::ean13, "978316148410", "EAN-13 \"9783161484100", "EAN-13:9783161484100", "52495", 0.8},
    {Symbology::ean8, "9638507", "EAN-8 \"96385074\"", "EAN-8:96385074"},
    {Symbology::upc_a, "03600029145", "UPC-A \"036000291452\"", "EAN-13:0036000291452"},
    {Symbology::upc_e, "0425261", "UPC-E \"04252614\"", "EAN-13:0042100005264"},
    {Symbology::upc_e, "0123453", "UPC-E \"01234531\"", "EAN-13:0012300000451"},
    {Symbology::upc_e, "0123454", "UPC-E \"01234543\"", "EAN-13:0012340000053"},
    {Symbology::upc_e, "0123459", "UPC-E \"01234596\"", "EAN-13:0012345000096"},
    {Symbology::code39, "AZ-09. $/+%", "Code39 \"AZ-09. $/+%Q\"", "CODE-39:AZ-09. $/+%Q"},
    {Symbology::code93, "TEST 93-BQ", "Code93 \"TEST 93-BQ\"", "CODE-93:TEST 93-BQ"},
    {Symbology::code128, "\x88Grad 25 %", "Code128 \"Grad 25 %\"", "CODE-128:Grad 25 %"},
    {Symbology::code128, "\x89,Bj", "Code128 \"123474\"", "CODE-128:123474"},
    {Symbology::codabar, "A40-15:6B", "Codabar \"40-15:69\"", "Codabar:A40-15:69B"},
    {Symbology::code25, "1234567", "ITF \"12345670\"", "I2/5:12345670"},
};

static ElementRecord element_of(const PrintedCode& code)
{
    ElementRecord element;
    element.kind = ElementKind::barcode;
    element.text = bc_row(code.symbology).name;
    element.source = bc_encode(code.symbology, code.data, {}).value().data;
    element.underline = element.strike_out = element.italic =
        1;  // text shown, with check digit, without start and stop
    element.charset = *code.addon != 0;
    element.face_name = code.addon;
    return element;
}

TEST(Readers, ReadEveryPrintedBarcode)
{
    PrintedPages paper;
    std::vector<std::pair<const PrintedCode*, std::string>> printed;
    for (const PrintedCode& code : codes) {
        const auto symbol = bc_element_symbol(element_of(code));
        ASSERT_TRUE(symbol) << code.data;
        struct Size {
            double factor;
            int angle;
        };
        for (const auto [factor, angle] : {Size{code.smallest, 0}, Size{1, 90}, Size{2, 180}}) {
            int width = static_cast<int>(symbol->width * factor * dots_per_unit);
            int height = static_cast<int>(symbol->height * factor * dots_per_unit);
            if (angle == 90)
                std::swap(width, height);
            paper.add_page([&](HDC dc) { bc_draw_symbol(dc, *symbol, {50, 50, 50 + width, 50 + height}, angle); });
            printed.emplace_back(&code, std::string(code.data) + ", " + std::to_string(factor) + " times, turned by " +
                                            std::to_string(angle));
        }
    }
    const auto zxing = paper.read("ZXingReader -1 -noscale"), zbar = paper.read("zbarimg -q --nodbus -Sean5.enable");
    for (size_t page = 0; page < printed.size(); ++page) {
        const auto& [code, how] = printed[page];
        EXPECT_NE(zxing[page].find(code->zxing), std::string::npos) << zxing[page] << ", " << how;
        EXPECT_NE(zbar[page].find(code->zbar), std::string::npos) << zbar[page] << ", " << how;
        EXPECT_NE(zbar[page].find(code->addon), std::string::npos) << zbar[page] << ", " << how;
    }
}

// The line through the centre of a circular code reads as a straight one.
TEST(Readers, ReadCircularBarcodes)
{
    ElementRecord arc;
    arc.kind = ElementKind::barcode;
    arc.text = "CODE 2/5 arc";
    arc.source = "12345670";
    arc.first_char_offset = 60;
    arc.underline = 1;
    ElementRecord inwards = arc;
    inwards.gradient_color = 1;
    ElementRecord mixed = arc;
    mixed.text = "CODE 2/5 arc mixed";
    mixed.source = "123456";

    PrintedPages paper;
    for (const ElementRecord& element : {arc, inwards, mixed}) {
        const auto symbol = bc_element_symbol(element);
        ASSERT_TRUE(symbol);
        paper.add_page([&](HDC dc) { bc_draw_symbol(dc, *symbol, {50, 50, 1550, 1550}); });
    }
    const auto read = paper.read("zbarimg -q --nodbus");
    EXPECT_EQ(read[0], "I2/5:12345670");
    EXPECT_EQ(read[1], "I2/5:12345670");
    EXPECT_NE(read[2].find("CODE-39:123456"), std::string::npos) << read[2];
}
