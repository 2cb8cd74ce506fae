#include "database/field_lines.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string_view>

#include "database/fill_label.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "geometry/aligning.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/widest_appearance.h"
#include "print/misfits.h"
#include "program_folder.h"
#include "support/gdi.h"
#include "support/measure.h"

namespace {
struct Part {
    const char* text;  // in capitals: a field
    double gap = 0;    // behind the one before, in heights of the line
    int line = 0;
};
}  // namespace

static Document label_with(const std::vector<Part>& parts, const std::vector<std::string>& fields, int angle)
{
    Document label = doc_new_on_format(fmt_select_by_code("iv", 1).value().format, 1);
    for (const std::string& field : fields)
        label.database.fields.push_back({field});
    const View units = geo_unit_view(label);
    double along = 0;
    int line = 0;
    for (const auto& [text, gap, line_of_part] : parts) {
        ElementRecord part;
        part.kind = ElementKind::text, part.text = text, part.angle = angle;
        part.face_name = "Arial", part.set_letter_height(-50);
        if (const auto field = std::ranges::find(fields, text); field != fields.end())
            part.kind = ElementKind::db_field, part.text = "|" + *field, part.db_table = field - fields.begin();
        const SIZE size = geo_get_element_size({label, units}, part);
        along = line_of_part == line ? along + gap * size.cy : 0;
        line = line_of_part;
        const double turn = angle * std::numbers::pi / 180, down = line * size.cy;
        part.move_to({150 + rounded(along * std::cos(turn) + down * std::sin(turn)),
                      150 + rounded(down * std::cos(turn) - along * std::sin(turn))});
        along += size.cx;
        label.elements().push_back(part);
    }
    return label;
}

TEST(FieldLines, SayWhatOneWouldWriteByHand)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    const std::vector<std::string> fields = {"VORNAME", "NAME", "ANREDE", "GRAMM", "ALLERGIE"};
    const TableRows table = {fields, {{"Eva", "Groß", "Frau", "50", "Nüsse"}, {"", "Alt", "", "", ""}}};
    const struct {
        std::vector<Part> parts;
        const char *lines, *full, *empty;  // the line as it is asked about, and what the records show
    } cases[] = {
        {{{"VORNAME"}, {"NAME", .3}}, "VORNAME NAME", "Eva/Groß", "Alt"},  // a pair
        {{{"ANREDE"}, {"VORNAME", .2}, {"NAME", .3}}, "ANREDE VORNAME NAME", "Frau Eva Groß", "Alt"},
        {{{"NAME"}, {","}, {"VORNAME", .1}}, "NAME, VORNAME", "Groß, Eva", "Alt"},
        {{{"GRAMM"}, {"g", -.1}}, "GRAMM g", "50 g", ""},
        {{{"NAME"}, {"("}, {"VORNAME", .2}, {")"}}, "NAME (VORNAME)", "Groß (Eva)", "Alt"},
        {{{"GRAMM"}, {"-"}, {"NAME"}}, "GRAMM-NAME", "50-Groß", "Alt"},
        {{{"NAME"}, {","}, {"VORNAME", .1}, {"ANREDE", 0, 1}}, "NAME, VORNAME", "Groß, Eva/Frau", "Alt"},
        {{{"Menge"}, {"GRAMM", -.3}, {"g"}}, "Menge GRAMM g", "Menge/50 g", ""},
        {{{"Allergie:"}, {"ALLERGIE", .5}}, "Allergie: ALLERGIE", "Allergie:/Nüsse", ""},
        {{{"Frau oder Herr"}, {"NAME", .5}}, "", "Frau oder Herr/Groß", "Frau oder Herr/Alt"},
        {{{"GRAMM"}, {"NAME", 1.5}}, "", "50/Groß", "Alt"},
        {{{"GRAMM"}, {"NAME", .3}, {"ANREDE", 0, 1}, {"VORNAME", .3, 1}},
         "GRAMM NAME\nANREDE VORNAME",
         "50/Groß/Frau/Eva",
         "Alt"},
        {{{"NAME"}, {"VORNAME", 0, 1}}, "", "Groß/Eva", "Alt"},
        {{{"NAME"}, {","}, {"VORNAME", 1.7}}, "NAME, VORNAME", "Groß, Eva", "Alt"},
        {{{"ANREDE"}, {"VORNAME", -1.4}, {"NAME", -1.4}}, "ANREDE VORNAME NAME", "Frau Eva Groß", "Alt"},  // dropped
    };
    for (const int angle : {0, 90, 180})
        for (const auto& [parts, expected_lines, full, empty] : cases) {
            Document label = label_with(parts, fields, angle);
            std::string found;
            for (const FieldLine& line : dbs_find_open_lines(label, table)) {
                found += (found.empty() ? "" : "\n") + line.text(label.elements());
                dbs_settle_line(label, line, true);
            }
            EXPECT_EQ(found, expected_lines) << angle;
            if (std::string_view(parts[0].text) == "Menge") {
                const Scene scene = {label, geo_unit_view(label)};
                const RECT text = geo_get_exact_box(scene, label.elements()[0]),
                           field = geo_get_exact_box(scene, label.elements()[1]);
                RECT both;
                EXPECT_FALSE(IntersectRect(&both, &text, &field)) << "turned by " << angle;
            }
            EXPECT_TRUE(dbs_find_open_lines(label, table).empty()) << found << " is asked about once";
            for (const int record : {1, 2}) {
                Document filled = label;
                ASSERT_TRUE(dbs_fill_label_from_record(filled, table, record));
                std::string shown;
                for (const ElementRecord& part : filled.elements())
                    shown += part.text.empty() ? "" : (shown.empty() ? "" : "/") + part.text;
                EXPECT_EQ(shown, record == 1 ? full : empty) << found << ", turned by " << angle;
            }
        }
}

TEST(FieldLines, StayJoinedWhateverLookTheirWordsGet)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    const std::vector<std::string> fields = {"VON", "ORT"};
    const TableRows table = {fields, {{"AB", "Au"}, {"Ilse", "Au"}}};
    for (const int angle : {0, 90, 180}) {
        Document label = label_with({{"VON"}, {">", .3}, {"ORT", .3}}, fields, angle);
        const double turn = angle * std::numbers::pi / 180;
        geo_move_element(label.elements()[1], rounded(5 * std::sin(turn)), rounded(5 * std::cos(turn)));
        for (const FieldLine& line : dbs_find_open_lines(label, table))
            dbs_settle_line(label, line, true);
        label.elements()[0].set_font_weight(FW_BOLD);
        for (const int moved : {1, 2})
            geo_move_element(label.elements()[moved], rounded(20 * std::cos(turn)), rounded(-20 * std::sin(turn)));
        for (const int record : {1, 2}) {
            Document filled = label;
            ASSERT_TRUE(dbs_fill_label_from_record(filled, table, record));
            const Scene scene = {filled, geo_unit_view(filled)};
            const POINT end = geo_get_text_outline(scene, filled.elements()[0])[1],
                        next = geo_get_text_outline(scene, filled.elements()[1])[0];
            EXPECT_EQ(filled.elements()[1].text, " > Au") << record << ", turned by " << angle;
            EXPECT_LE(std::hypot(end.x - next.x, end.y - next.y), 4) << record << ", turned by " << angle;
            EXPECT_TRUE(prt_find_misfits(filled, 0, -1, filled.elements(), label.elements()).empty());
        }
    }
}

TEST(FieldLines, StayJoinedWithoutWhatComesBesideThem)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    const std::vector<std::string> fields = {"PREIS", "ART"};
    const TableRows table = {fields, {{"3,00", "neu"}}};
    Document label = label_with({{"PREIS"}, {"€"}, {"ART", .3}}, fields, 0);
    label.elements()[0].set_letter_height(-100);
    EXPECT_EQ(dbs_find_open_lines(label, table).size(), 0u) << "a large number beside a small line";
    label.elements()[0].set_letter_height(-50);
    const ElementRecord art = label.elements()[2];
    label.elements().pop_back();
    const auto settle = [&](const char* asked_about, bool joined) {
        const std::vector<FieldLine> lines = dbs_find_open_lines(label, table);
        ASSERT_EQ(lines.size(), 1u);
        EXPECT_EQ(lines[0].text(label.elements()), asked_about);
        dbs_settle_line(label, lines[0], joined);
        EXPECT_TRUE(dbs_find_open_lines(label, table).empty());
    };
    const auto printed = [&] {
        Document filled = label;
        EXPECT_TRUE(dbs_fill_label_from_record(filled, table, 1));
        return filled.elements()[0].text;
    };
    settle("PREIS €", true);
    label.elements().push_back(art);
    settle("PREIS € ART", false);
    EXPECT_EQ(printed(), "3,00 €");
    label.elements()[2] = art;  // anew
    settle("PREIS € ART", true);
    EXPECT_EQ(printed(), "3,00 € neu");
}

TEST(FieldLines, OfWordsInTwoLooksGoOnInTheNextLine)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    const std::vector<std::string> fields = {"NAME", "VORNAME"};
    const TableRows table = {fields, {{"Freifrau von Hohenstein-Waldburg", "Maria Theresia"}, {"Groß", "Eva"}}};
    Document label = label_with({{"NAME"}, {","}, {"VORNAME", .2}}, fields, 0);
    for (const FieldLine& line : dbs_find_open_lines(label, table))
        dbs_settle_line(label, line, true);
    label.elements()[0].set_font_weight(FW_BOLD);
    const int top = label.elements()[0].top;
    for (const int record : {1, 2}) {
        Document filled = label;
        ASSERT_TRUE(dbs_fill_label_from_record(filled, table, record));
        const ElementRecord &name = filled.elements()[0], &first_name = filled.elements()[2];
        EXPECT_EQ(name.text, record == 1 ? "Freifrau von Hohenstein-Waldburg," : "Groß,") << "with its comma";
        EXPECT_EQ(first_name.text, record == 1 ? "Maria Theresia" : " Eva");
        EXPECT_EQ(first_name.top > top, record == 1);
        EXPECT_EQ(first_name.left == name.left, record == 1);
    }
}

TEST(FieldLines, AreCentredAsTheyWereDesigned)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    const std::vector<std::string> fields = {"TEILE", "VERLAG"};
    const TableRows table = {fields, {{"1000", "Au"}, {"50", "Ravensbach und Söhne"}}};
    const std::vector<Part> lines[] = {
        {{"TEILE"}, {"Teile", .3}}, {{"TEILE"}, {"VERLAG", .3}}, {{"mit"}, {"TEILE", .3}, {"Teilen", .3}}};
    for (const int angle : {0, 90})
        for (const bool is_bold : {false, true})
            for (const std::vector<Part>& parts : lines) {
                Document label = label_with(parts, fields, angle);
                label.elements().back().set_font_weight(is_bold ? FW_BOLD : FW_NORMAL);
                Selection all;
                for (size_t i = 0; i < parts.size(); ++i)
                    all.push_back(static_cast<int>(i));
                const auto along = angle == 0 ? SeenAxis::horizontal : SeenAxis::vertical;
                ASSERT_TRUE(geo_centre_selection_block(label, geo_unit_view(label), all, along));
                for (const FieldLine& line : dbs_find_open_lines(label, table))
                    dbs_settle_line(label, line, true);
                for (const int record : {1, 2}) {
                    Document filled = label;
                    ASSERT_TRUE(dbs_fill_label_from_record(filled, table, record));
                    const View units = geo_unit_view(filled);
                    RECT printed = {INT16_MAX, INT16_MAX, 0, 0};
                    for (const ElementRecord& word : filled.elements())
                        if (const ElementRecord shown = geo_get_printed_appearance(filled, filled.elements(), word);
                            !shown.text.empty())
                            printed = geo_unite(printed, geo_get_exact_box({filled, units}, shown));
                    const int off = angle == 0 ? units.label_width_px - (printed.left + printed.right)
                                               : units.label_height_px - (printed.top + printed.bottom);
                    EXPECT_NEAR(off, 0, 4) << parts[0].text << is_bold << record << ", turned by " << angle;
                }
            }
}

TEST(FieldLines, BeginRightBehindAnOpeningBracket)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    for (const double gap : {-.2, 0., .4}) {
        Document label = label_with({{"("}, {"WACHE", gap}, {")"}}, {"WACHE"}, 0);
        for (const FieldLine& line : dbs_find_open_lines(label, {{"WACHE"}, {{"1. Wache"}}}))
            dbs_settle_line(label, line, true);
        const Scene scene = {label, geo_unit_view(label)};
        EXPECT_NEAR(geo_get_exact_box(scene, label.elements()[0]).right, label.elements()[1].left, 2) << gap;
    }
}

TEST(FieldLines, KeepTheirBracketsAsLongAsTheseHoldSomething)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    const std::vector<std::string> fields = {"DING", "ZEIT", "ORT"};
    const struct {
        std::vector<std::string> record;
        const char* shown;
    } cases[] = {{{"Waage", "1850", "Jena"}, "Waage (1850, Jena)"},
                 {{"Waage", "", "Jena"}, "Waage (Jena)"},
                 {{"Waage", "1850", ""}, "Waage (1850)"},
                 {{"Waage", "", ""}, "Waage"},
                 {{"", "1850", "Jena"}, "(1850, Jena)"}};
    Document label = label_with({{"DING"}, {"(", .3}, {"ZEIT"}, {","}, {"ORT", .3}, {")"}}, fields, 0);
    for (const FieldLine& line : dbs_find_open_lines(label, {fields, {{"a", "b", "c"}}}))
        dbs_settle_line(label, line, true);
    for (const auto& [record, shown] : cases) {
        Document filled = label;
        ASSERT_TRUE(dbs_fill_label_from_record(filled, {fields, {record}}, 1));
        EXPECT_EQ(filled.elements()[0].text, shown);
    }
}

TEST(FieldLines, GoToTheMiddleTogetherWhicheverCameFirst)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    const std::vector<std::string> fields = {"PREIS"};
    const TableRows table = {fields, {{"1.249,50"}}};
    for (const bool is_centred_first : {true, false}) {
        Document label = label_with({{"PREIS"}, {"€", .2}}, fields, 0);
        if (is_centred_first) {
            EXPECT_TRUE(dbs_centre_fields(label, {0}));
            geo_settle_elements(label, label.elements());
            const RECT price = geo_get_exact_box({label, geo_unit_view(label)}, label.elements()[0]);
            label.elements()[1].move_to({int(price.right) + 3, int(price.top)});
        }
        const std::vector<FieldLine> lines = dbs_find_open_lines(label, table);
        ASSERT_EQ(lines.size(), 1u) << is_centred_first;
        dbs_settle_line(label, lines[0], true);
        EXPECT_TRUE(is_centred_first || dbs_centre_fields(label, {0}));
        Document filled = label;
        ASSERT_TRUE(dbs_fill_label_from_record(filled, table, 1));
        EXPECT_EQ(filled.elements()[0].text, "1.249,50 €");
        const View units = geo_unit_view(filled);
        const RECT box = geo_get_exact_box({filled, units},
                                           geo_get_printed_appearance(filled, filled.elements(), filled.elements()[0]));
        EXPECT_NEAR(box.left + box.right, units.label_width_px, 4) << is_centred_first;
    }
}

TEST(FieldLines, KeepABlankBehindTheirFirstTextInLargerLetters)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    const TableRows table = {{"NR"}, {{"7"}}};
    Document label = label_with({{"Reihe"}, {"NR", .3}, {"links", .3}}, {"NR"}, 0);
    for (const FieldLine& line : dbs_find_open_lines(label, table))
        dbs_settle_line(label, line, true);
    for (ElementRecord& word : label.elements())
        word.set_letter_height(-70);
    ASSERT_TRUE(dbs_fill_label_from_record(label, table, 1));
    const Scene scene = {label, geo_unit_view(label)};
    EXPECT_EQ(label.elements()[1].text, "7 links");
    EXPECT_GT(geo_get_exact_box(scene, label.elements()[1]).left,
              geo_get_exact_box(scene, label.elements()[0]).right + 2);
}
