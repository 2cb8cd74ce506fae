#include <gtest/gtest.h>

#include <map>
#include <sstream>

#include "doc/element_file.h"
#include "doc/label_file.h"
#include "program.h"
#include "samples.h"

template <class... Part>
static std::string joined(const Part&... parts)
{
    std::ostringstream text;
    text.precision(10);
    (text << ... << parts);
    return text.str();
}

struct Value {  // number or text
    Value(double number) : text(joined(number)) {}
    Value(std::string text) : text(std::move(text)) {}
    Value(const char* text) : text(text) {}
    std::string text;
};
using Fields = std::map<std::string, Value>;

static std::string told(const PointList& points)
{
    std::string text;
    for (const LabelPoint& point : points ? *points : std::vector<LabelPoint>())
        text += joined(point.x, ",", point.y, " ");
    return text;
}

static std::string told(const SharedBlock<std::array<COLORREF, 256>>& colors)
{
    return colors ? joined(std::hex, (*colors)[0], " ", (*colors)[1], " .. ", (*colors)[255]) : "";
}

static Fields fields_of(const StoredElement& e)
{
    return {{"kind", static_cast<int>(e.kind)},
            {"sub_kind", e.sub_kind},
            {"left", e.left},
            {"top", e.top},
            {"right", e.right},
            {"bottom", e.bottom},
            {"angle", e.angle},
            {"box_width", e.box_width},
            {"box_height", e.box_height},
            {"size_kept", e.size_kept},
            {"weight", e.weight},
            {"font_width", e.font_width},
            {"font_height", e.font_height},
            {"x2", e.x2},
            {"y2", e.y2},
            {"charset", e.charset},
            {"italic", e.italic},
            {"underline", e.underline},
            {"strike_out", e.strike_out},
            {"style_flags", e.style_flags},
            {"state_flags", e.state_flags},
            {"letter_spacing", e.letter_spacing},
            {"first_char_offset", e.first_char_offset},
            {"gradient_dir", e.gradient_dir},
            {"color", e.color},
            {"color2", e.color2},
            {"box_color", e.box_color},
            {"gradient_color", e.gradient_color},
            {"char_colors", told(e.char_colors)},
            {"face_name", e.face_name},
            {"text", e.text},
            {"prefix", e.prefix},
            {"text2", e.text2},
            {"source", e.source},
            {"memo", e.memo},
            {"points", told(e.points)},
            {"points2", told(e.points2)},
            {"pic_width", e.pic_width},
            {"pic_height", e.pic_height},
            {"orig_width", e.orig_width},
            {"orig_height", e.orig_height},
            {"crop", joined(e.crop[0], " ", e.crop[1], " ", e.crop[2], " ", e.crop[3])},
            {"cut_shape", e.cut_shape},
            {"series_count", e.series_count},
            {"series_step", e.series_step},
            {"link_number", e.link_number},
            {"ref_a", e.ref_a},
            {"ref_b", e.ref_b},
            {"pair_index", e.pair_index},
            {"partner", e.partner},
            {"db_table", e.db_table},
            {"db_value", e.db_value},
            {"arc_amount", e.arc_amount},
            {"arc_radius", e.arc_radius},
            {"arc_extra", e.arc_extra},
            {"group_number", e.group_number},
            {"group_dx", e.group_dx},
            {"group_dy", e.group_dy},
            {"group_ref", e.group_ref},
            {"help_line", e.help_line},
            {"help_line_align", e.help_line_align}};
}

// What all elements of the file have, but where their row says something else
static const Fields common = {{"left", 101},           {"top", -102},
                              {"right", 203},          {"bottom", 104},
                              {"angle", 270},          {"box_width", 122},
                              {"box_height", 56},      {"size_kept", 1},
                              {"weight", 700},         {"font_width", 12},
                              {"font_height", -43},    {"charset", 4},
                              {"italic", 1},           {"underline", 2},
                              {"strike_out", 3},       {"style_flags", 0x92},
                              {"state_flags", 0x1A3},  {"letter_spacing", -6},
                              {"sub_kind", 7},         {"first_char_offset", 8},
                              {"gradient_dir", 90},    {"color", 0x102030},
                              {"color2", 0x405060},    {"gradient_color", 0x708090},
                              {"box_color", 0xA0B0C0}, {"face_name", "Schmale Schrift"},
                              {"group_number", 70009}, {"group_dx", 21},
                              {"group_dy", -22},       {"group_ref", 23},
                              {"help_line", 1},        {"help_line_align", 0x21}};

// By their order in the file
static const Fields elements[] = {
    {{"kind", 1},
     {"memo", "Inhalt des PDF417"},
     {"source", "Inhalt des PDF417"},
     {"text", "PDF 417"},
     {"text2", "zweiter"},
     {"sub_kind", 71},
     {"box_color", 0},
     {"pic_width", 301},
     {"pic_height", 202},
     {"crop", "31 32 33 34"}},
    {{"kind", 2},
     {"source", "Symbol.wmf"},
     {"box_color", 0},
     {"pic_width", 301},
     {"pic_height", 202},
     {"crop", "31 32 33 34"}},
    {{"kind", 3},
     {"source", "BILDFELD"},
     {"box_color", 0},
     {"pic_width", 301},
     {"pic_height", 202},
     {"crop", "31 32 33 34"}},
    {{"kind", 4},
     {"source", "C:\\Bilder\\Gruß.bmp"},
     {"text2", "zweiter"},
     {"sub_kind", 71},
     {"box_color", 0},
     {"pic_width", 301},
     {"pic_height", 202},
     {"crop", "31 32 33 34"}},
    {{"kind", 5},
     {"source", "C:\\Bilder\\Katze.jpg"},
     {"orig_width", 501},
     {"orig_height", 402},
     {"cut_shape", 2},
     {"ref_a", 122},
     {"ref_b", 56}},
    {{"kind", 8},
     {"weight", 7},
     {"font_width", 10},
     {"font_height", 20},
     {"x2", 50},
     {"y2", 5},
     {"strike_out", 152},
     {"underline", 0},
     {"style_flags", 0},
     {"left", 7},
     {"top", 2},
     {"right", 53},
     {"bottom", 23},
     {"box_width", 46},
     {"box_height", 21}},
    {{"kind", 9},
     {"text", "Größe"},
     {"text2", "zweiter"},
     {"sub_kind", 71},
     {"arc_amount", 0.75},
     {"arc_radius", 300},
     {"arc_extra", -9},
     {"ref_a", 16},
     {"state_flags", 0x5A3},
     {"char_colors", "0 10305 .. 201fb"}},
    {{"kind", 10}, {"source", "4012345678901"}, {"text", "EAN 13"}, {"text2", "zweiter"}, {"sub_kind", 71}},
    {{"kind", 12},
     {"text", "|NAME|"},
     {"ref_a", 2},
     {"db_table", 13},
     {"pair_index", 14},
     {"partner", 15},
     {"state_flags", 0x5A3},
     {"char_colors", "0 10305 .. 201fb"}},
    {{"kind", 17}, {"text", "Anrede"}, {"source", "Frau"}},
    {{"kind", 18}, {"source", "NAME"}, {"ref_a", 2}, {"db_table", 13}, {"db_value", 70001}},
    {{"kind", 19},
     {"weight", 7},
     {"points", "0,0 120,7 60,50 "},
     {"box_width", 120},
     {"box_height", 50},
     {"ref_a", 120},
     {"ref_b", 50}},
    {{"kind", 21},
     {"source", "C:\\Bilder\\Katze.jpg"},
     {"points", "0,0 120,7 60,50 "},
     {"orig_width", 501},
     {"orig_height", 402},
     {"box_width", 120},
     {"box_height", 50},
     {"ref_a", 120},
     {"ref_b", 50}},
    {{"kind", 22},
     {"source", "0099"},
     {"prefix", "Nr. "},
     {"text2", " Ende"},
     {"text", "Nr. 0099 Ende"},
     {"series_count", 40},
     {"series_step", -5},
     {"link_number", 6}},
    {{"kind", 23},
     {"source", "A"},
     {"prefix", "von "},
     {"text2", " an"},
     {"text", "von A an"},
     {"series_count", 40},
     {"series_step", -5},
     {"link_number", 6},
     {"ref_a", 2},
     {"ref_b", 13},
     {"pair_index", 14},
     {"partner", 15}},
    {{"kind", 24}, {"text", "Jahrgang 2024"}, {"state_flags", 0x5A3}, {"char_colors", "0 10305 .. 201fb"}},
    {{"kind", 25},
     {"source", "Mai"},
     {"prefix", "im "},
     {"text2", " 2024"},
     {"text", "im Mai 2024"},
     {"series_count", 40},
     {"series_step", -5},
     {"link_number", 6},
     {"ref_a", 2},
     {"ref_b", 13},
     {"pair_index", 14},
     {"partner", 15}},
    {{"kind", 26},
     {"text", "Bogen"},
     {"points", "0,0 120,7 60,50 "},
     {"points2", "0,1 119,52 30,9 "},
     {"box_width", 120},
     {"box_height", 52},
     {"ref_a", 120},
     {"ref_b", 52}},
    {{"kind", 27}, {"memo", "Notiz"}},
    {{"kind", 28}, {"source", "Text\r\nin einem Kasten"}, {"text2", "zweiter"}, {"sub_kind", 71}},
};

TEST(StoredElements, EachFieldKeepsItsPlace)
{
    const TestFolder folder;
    const Bytes stored = sample("elements.ds");
    const LabelFile read = doc_parse_label_file(stored, "elements.ds", {});
    ASSERT_TRUE(read && read.whole);
    const Elements& found = read.document.labels[0].elements;
    ASSERT_EQ(found.size(), std::size(elements));
    for (size_t i = 0; i < found.size(); ++i) {
        Fields expected = elements[i];
        expected.insert(common.begin(), common.end());
        Fields others = fields_of({});
        expected.merge(others);
        for (const auto& [name, value] : fields_of(found[i]))
            EXPECT_EQ(value.text, expected.at(name).text) << name << " of kind " << expected.at("kind").text;
    }
    expect_same(doc_build_label_file(read.document, {}), "elements.ds");
}
