#include <gtest/gtest.h>

#include "barcode/barcode_element.h"
#include "barcode/barcode_request.h"
#include "barcode/barcode_size.h"

struct Encoded {
    Symbology symbology;
    const char *text, *data;  // data: with check characters; none = refused
    int width = 0, height = 0;
    const char* addon = "";
};

TEST(Encoders, CompleteDataAndSizeOrRefuse)
{
    const Encoded rows[] = {
        {Symbology::ean13, "123456789012", "1234567890128", 104, 91},
        {Symbology::ean13, "123456789012", "1234567890128", 168, 91, "12345"},
        {Symbology::ean13, "12345678901", nullptr},
        {Symbology::ean13, "12345678901x", nullptr},
        {Symbology::ean13, "123456789012", nullptr, 0, 0, "1234"},
        {Symbology::ean8, "1234567", "12345670", 76, 71},
        {Symbology::ean8, "123456", nullptr},
        {Symbology::upc_a, "01234567890", "0123456789055", 111, 91},
        {Symbology::upc_e, "0123456", "01234565", 62, 71},
        {Symbology::upc_e, "1123456", nullptr},
        {Symbology::codabar, "A37859B", "A37859+B", 136, 50},
        {Symbology::codabar, "A12EB", nullptr},
        {Symbology::codabar, "A", nullptr},
        {Symbology::code39, "R", "RR", 72, 44},
        {Symbology::code39, "r", nullptr},
        {Symbology::code39, "A*B", nullptr},
        {Symbology::code93, "1234567890ABCDEFGHIJKLM", "1234567890ABCDEFGHIJKLMMO", 264, 44},
        {Symbology::code93, "\xE4", nullptr},
        {Symbology::code128,
         "\x88"
         "A",
         "\x88"
         "AB",
         72, 44},
        {Symbology::code128, "\x88\xC4", nullptr},
        {Symbology::code25, "1234567", "12345670", 104, 44},
        {Symbology::code25, "123456", nullptr},
        {Symbology::code25, "13", nullptr},
        {Symbology::code25_industrial, "199", "1991", 104, 44},
        {Symbology::code25_industrial, "", nullptr},
    };
    for (const Encoded& row : rows) {
        const auto symbol = bc_encode(row.symbology, row.text, {.addon = row.addon});
        ASSERT_EQ(symbol.has_value(), row.data != nullptr) << row.text;
        if (!symbol)
            continue;
        EXPECT_EQ(symbol->data, row.data);
        EXPECT_EQ(symbol->width + symbol->white_in_files, row.width) << row.text;
        EXPECT_EQ(symbol->height, row.height) << row.text;
    }
}

TEST(Encoders, CircularCodesShowTheirDigitsWhereTheyHaveRoom)
{
    ElementRecord arc;
    arc.kind = ElementKind::barcode, arc.text = bc_row(Symbology::code25_arc).name;
    arc.set_barcode_options(true, true, false);
    for (const char* digits : {"1236", "123457", "12345670"}) {
        arc.source = digits;
        bc_set_arc_geometry(arc, {.inner_radius = 38});  // a centimetre
        EXPECT_EQ(bc_element_symbol(arc).value().texts.size(), 1u) << digits;
        bc_set_arc_geometry(arc, {.inner_radius = 15});
        EXPECT_TRUE(bc_element_symbol(arc).value().texts.empty()) << digits;
    }
}

TEST(Encoders, DrawStoredDataAsItIs)
{
    const auto made = bc_encode(Symbology::code93, "TEST", {});
    const auto again = bc_encode(Symbology::code93, made->data, {.check_digit = false, .show_text = false});
    EXPECT_EQ(again->data, made->data);
    EXPECT_EQ(again->width, made->width);
    EXPECT_EQ(again->height, 34);
}

TEST(Encoders, Code128TakesNoLetterForAControlCode)
{
    EXPECT_TRUE(bc_build_element({.symbology = Symbology::code128, .text = "5 EUR"}));
    EXPECT_FALSE(bc_build_element({.symbology = Symbology::code128, .text = "5 \x80"}));  // euro sign
    for (const auto& [text, set] : {std::pair("KISTE", 'A'), {"Kiste", 'B'}}) {           // set A has no small letters
        const auto barcode = bc_build_element({.symbology = Symbology::code128, .text = text, .start_stop = 'A'});
        EXPECT_EQ(bc_request_of(barcode.value()).start_stop, set) << text;
    }
}

TEST(Encoders, CodabarShowsItsStartAndStopWhereTheUserWantsThem)
{
    for (const bool wanted : {false, true}) {
        const auto barcode = bc_build_element({.symbology = Symbology::codabar,
                                               .text = "40-15",
                                               .start_stop = 'B',
                                               .check_digit = false,
                                               .show_start_stop = wanted});
        const BarSymbol symbol = bc_element_symbol(barcode.value()).value();
        std::string shown;
        for (const BarSymbol::Text& text : symbol.texts)
            shown += text.characters;
        EXPECT_EQ(shown, wanted ? "B40-15B" : "40-15");
    }
}

// No reader knows the industrial code, which has all its information in the bars.
TEST(Encoders, IndustrialCode25HasTwoWideBarsForEachDigit)
{
    const auto symbol = bc_encode(Symbology::code25_industrial, "0123456789", {.check_digit = false});
    std::string widths;
    for (const BarSymbol::Bar& bar : symbol->bars)
        widths += bar.width == 3 ? 'W' : 'n';
    EXPECT_EQ(widths,
              "WWn"
              "nnWWn"
              "WnnnW"
              "nWnnW"
              "WWnnn"
              "nnWnW"
              "WnWnn"
              "nWWnn"
              "nnnWW"
              "WnnWn"
              "nWnWn"
              "WnW");
}

// Files count more white behind the bars. Labels that users have keep them where they were, turned and mirrored, too.
TEST(Encoders, BarsLieWhereFilesHaveThem)
{
    const auto place_of_bars = [](const ElementRecord& barcode, BarSymbol symbol, double white) {
        const auto [first, last] = bc_span_of_bars(symbol);
        symbol.width += white;
        const LONG width = barcode.runs_upright() ? barcode.box_height : barcode.box_width;
        const LONG height = barcode.runs_upright() ? barcode.box_width : barcode.box_height;
        return bc_place_in_symbol(symbol, {first, 0, last - first, 10},
                                  {barcode.left, barcode.top, barcode.left + width, barcode.top + height},
                                  barcode.angle, barcode.has_style(style_mirrored));
    };
    for (const int angle : {0, 90, 180, 270})
        for (const bool mirrored : {false, true}) {
            ElementRecord barcode = *bc_build_element({.symbology = Symbology::code128, .text = "264500"});
            const BarSymbol symbol = *bc_element_symbol(barcode);
            barcode.left = 300, barcode.top = 200, barcode.angle = angle, barcode.set_style(style_mirrored, mirrored);
            barcode.box_width = rounded(3 * (symbol.width + symbol.white_in_files)), barcode.box_height = 60;
            const RECT stored = place_of_bars(barcode, symbol, symbol.white_in_files);
            ElementRecord read = barcode;
            bc_change_from_file_box(read);
            EXPECT_EQ(read.box_width, 3 * symbol.width);
            const RECT shown = place_of_bars(read, symbol, 0);
            EXPECT_TRUE(EqualRect(&shown, &stored)) << angle << (mirrored ? " mirrored" : "");
            bc_change_to_file_box(read);
            EXPECT_TRUE(read.left == barcode.left && read.top == barcode.top && read.box_width == barcode.box_width);
        }
}

TEST(Encoders, SymbolBecomesAPicture)
{
    const auto symbol = bc_encode(Symbology::ean8, "9638507", {});
    const Dib picture = bc_symbol_to_dib(*symbol, 2);
    EXPECT_EQ(picture.width(), 152);
    EXPECT_EQ(picture.height(), 142);
    std::string row;  // the guard bars begin after seven white modules
    for (int x = 0; x < 22; ++x)
        row += picture.color(x, 0) ? '.' : '#';
    EXPECT_EQ(row, "..............##..##..");
}
