#include "barcode/series.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <span>
#include <vector>

#include "barcode/barcode_request.h"
#include "barcode/pdf417_element.h"
#include "barcode/series_number.h"
#include "barcode/series_type.h"
#include "doc/linked_elements.h"
#include "geometry/groups.h"
#include "geometry/series_following.h"

TEST(SeriesNumber, CountsOn)
{
    struct Row {
        const char* number;
        int64_t by;
        const char* next;
        bool keep_width = false;
    };
    const Row rows[] = {
        {"0099", 1, "0100"},
        {"099", 1, "100"},
        {"000", 1, "001"},
        {"0100", -1, "0099"},
        {"100", -1, "99"},
        {"100", -1, "099", true},
        {"9999999", 1, "10000000"},
        {"12345678", 24, "12345702"},
        {"123499999999", 1, "123500000000"},
        {"000099999999", 1, "000100000000"},
        {"100000005", -10, "099999995"},
        {"5", -7, "-2"},
        {"-2", 3, "1"},
        {"12a", 1, "12a"},
        {"", 1, ""},
        {"99999999999999999999", 1, "99999999999999999999"},
    };
    for (const Row& row : rows)
        EXPECT_EQ(ser_count_on(row.number, row.by, row.keep_width), row.next) << row.number << " + " << row.by;
}

static ElementRecord number_series(const char* first, int count, int step = 1)
{
    ElementRecord series;
    series.kind = ElementKind::running_number;
    series.sub_kind = series_text;
    series.prefix = "Nr. ";
    series.source = first;
    series.text = series.prefix + first;
    series.series_count = static_cast<int16_t>(count);
    series.series_step = static_cast<int16_t>(step);
    return series;
}

static ElementRecord month_series(int count)
{
    ElementRecord series;
    series.kind = ElementKind::month_series;
    series.series_count = static_cast<int16_t>(count);
    series.text = "|<Januar";
    return series;
}

static Document sheet(int labels)
{
    Document document;
    document.labels.resize(labels);
    return document;
}

static std::string shown(const Document& document)  // "first/second" of each label
{
    std::string all;
    for (const LabelPosition& label : document.labels) {
        for (const ElementRecord& element : label.elements)
            all += (&element == &label.elements.front() ? "" : "/") + ser_shown_text(element);
        all += ';';
    }
    return all;
}

static void print_next_sheet(Document& document)
{
    const int labels = static_cast<int>(document.labels.size());
    for (LabelPosition& label : document.labels)
        for (ElementRecord& element : label.elements)
            ser_advance_element(document, element, labels);
}

TEST(Series, RunOverSheets)
{
    Document document = sheet(4);
    document.elements() = {number_series("08", 6, 2), month_series(12)};
    ser_redistribute_series(document, 0);
    ser_redistribute_series(document, 1);
    EXPECT_EQ(shown(document), "Nr. 08/Januar;Nr. 10/Februar;Nr. 12/M\xE4rz;Nr. 14/April;");
    print_next_sheet(document);
    EXPECT_EQ(shown(document), "Nr. 16/Mai;Nr. 18/Juni;/Juli;/August;");
    print_next_sheet(document);
    print_next_sheet(document);
    EXPECT_EQ(shown(document), "/;/;/;/;");
}

TEST(Series, BeginOnTheCurrentLabelAndEndWithTheSheet)
{
    Document document = sheet(4);
    document.current_label = 2;
    document.elements() = {number_series("1", 30)};
    ser_spread_series(document, 0);
    EXPECT_EQ(shown(document), ";;Nr. 1;Nr. 2;");
}

TEST(Series, StayAloneOnPartsOfLabels)
{
    Document document = sheet(3);
    document.parts.resize(2), document.current_part = 1;
    document.elements() = {number_series("1", 3), number_series("71", 3)};
    ser_redistribute_series(document, 1);
    ser_spread_changed_series(document, document.elements()[0]);
    EXPECT_EQ(document.parts[1].size(), 2U);
    EXPECT_EQ(shown(document), ";;;");
}

TEST(Series, LeaveWithWhatCameAlongWhenTheyGetShorter)
{
    ElementRecord text;
    text.text = "Lager Mitte";
    for (const bool stands_alone : {false, true}) {  // also on a label that the series never reached
        Document document = sheet(4);
        for (LabelPosition& label : document.labels)
            label.elements = {number_series("1", stands_alone ? 3 : 4), text};
        if (stands_alone)
            document.labels[3].elements = {text};
        ser_spread_series(document, 0);
        ElementRecord changed = document.elements()[0];
        changed.series_count = 2;
        ser_spread_changed_series(document, changed);
        std::vector<size_t> counts;
        for (const LabelPosition& label : document.labels)
            counts.push_back(label.elements.size());
        EXPECT_EQ(counts, stands_alone ? std::vector<size_t>({2, 2, 1, 1}) : std::vector<size_t>({2, 2, 0, 0}));
    }
}

TEST(Series, BringAndTakeWhatTheOthersHaveWhereOnlyTheFirstHasBeenChanged)
{
    ElementRecord order;
    order.kind = ElementKind::text, order.text = "Auftrag 1184";
    for (const int labels : {2, 4})
        for (const int count : {1, 2, 5}) {
            Document document = sheet(6);
            for (int label = 0; label < labels; ++label)
                document.labels[label].elements = {order};
            document.elements().push_back(number_series("1", labels));
            ser_spread_series(document, 1);
            document.elements()[0].text = "Auftrag 1185";
            if (labels == 4)
                document.labels[3].elements[0].text = "Eilig";  // one of its own leaves, too
            ElementRecord changed = document.elements()[1];
            changed.series_count = count;
            ser_spread_changed_series(document, changed);
            for (int label = 0; label < 6; ++label)
                EXPECT_EQ(document.labels[label].elements.size(), label < count ? 2u : 0u) << count << " " << label;
        }
}

TEST(Series, BringWhatTheLastOfTheOthersHave)
{
    const struct {
        std::vector<std::string> beside;
        const char* comes;  // "": the number alone
    } cases[] = {
        {{"50 Euro", "50 Euro", "50 Euro", "80 Euro", "80 Euro"}, "80 Euro"},
        {{"50 Euro", "50 Euro", "50 Euro", "80 Euro"}, "50 Euro"},
        {{"Neu", "50 Euro"}, "50 Euro"},
        {{"Anna", "Jo", "Ulf"}, ""},
        {{"Anna", "Jo", "Eva", "Ulf", "Ulf"}, ""},
    };
    for (const auto& [beside, comes] : cases) {
        const size_t count = beside.size();
        Document document = sheet(6);
        for (size_t label = 0; label < count; ++label) {
            ElementRecord text;
            text.kind = ElementKind::text, text.text = beside[label];
            document.labels[label].elements = {text};
        }
        document.elements().push_back(number_series("1", static_cast<int>(count)));
        ser_spread_series(document, 1);
        ser_spread_changed_series(document, number_series("1", 6));
        const Elements& last = document.labels[5].elements;
        EXPECT_EQ(last.size() > 1 ? last.front().text : "", comes) << beside.front();
        EXPECT_EQ(last.back().number(), "6");
    }
}

TEST(Series, LeaveEmptiedLabelsEmptyWhenTheyChange)
{
    Document document = sheet(5);
    document.elements() = {number_series("1", 4)};
    ElementRecord changed = number_series("7", 30);
    ser_spread_changed_series(document, changed);
    EXPECT_EQ(shown(document), "Nr. 7;;;;;") << "of a single label from its file";
    document.labels.resize(6);
    ser_spread_all(document, 5);
    EXPECT_EQ(shown(document), "Nr. 7;;;;;;");
    document.labels.resize(5);
    ser_spread_series(document, 0);

    changed.series_count = 4;
    ser_spread_changed_series(document, changed);
    document.labels[1].elements.clear();
    changed.series_count = 30;
    ser_spread_changed_series(document, changed);
    EXPECT_EQ(shown(document), "Nr. 7;;Nr. 9;Nr. 10;Nr. 11;");

    document.labels.resize(7);
    ser_spread_all(document, 5);
    EXPECT_EQ(shown(document), "Nr. 7;;Nr. 9;Nr. 10;Nr. 11;Nr. 12;Nr. 13;");
    document.labels.resize(3);
    ser_spread_all(document, 7);
    EXPECT_EQ(shown(document), "Nr. 7;;Nr. 9;");

    document = sheet(4);
    document.elements() = {number_series("1", 4)};
    ser_spread_series(document, 0);
    ser_clear_labels(document, {false, true, false, false});
    ser_spread_changed_series(document, number_series("1", 2));
    EXPECT_EQ(shown(document), "Nr. 1;Nr. 2;;;") << "as many as were asked for";
}

TEST(Series, PassOverLabelsOfOthersFromTheStart)
{
    Document document = sheet(6);
    document.current_label = 1;
    document.elements() = {number_series("71", 2)};
    ser_redistribute_series(document, 0);
    document.current_label = 0;
    EXPECT_EQ(ser_labels_left(document), 4);
    document.elements() = {number_series("1", 3)};
    ser_redistribute_series(document, 0);
    EXPECT_EQ(shown(document), "Nr. 1;Nr. 71;Nr. 72;Nr. 2;Nr. 3;;");

    document.labels[3].elements.clear();
    document.elements().push_back(month_series(12));
    ser_redistribute_series(document, 1);
    EXPECT_EQ(shown(document), "Nr. 1/Januar;Nr. 71;Nr. 72;;Nr. 3/M\xE4rz;April;");
}

TEST(Series, GoOnBehindLabelsOfOthersWhenTheyGetLonger)
{
    Document document = sheet(7);
    document.elements() = {number_series("1", 2), month_series(12)};
    document.elements()[1].series_count = 2;
    ser_spread_series(document, 0);
    ser_spread_series(document, 1);
    document.current_label = 2;
    document.elements() = {number_series("71", 2)};
    document.elements()[0].link_number = 1;
    ser_spread_series(document, 0);
    const auto change = [&](const char* first, int count) {
        ser_spread_changed_series(document, number_series(first, count));
    };
    change("1", 4);
    const std::string behind = "Nr. 1/November;Nr. 2/Dezember;Nr. 71;Nr. 72;Nr. 3;Nr. 4;;";
    EXPECT_EQ(shown(document), behind);
    ser_spread_all(document, 7);
    EXPECT_EQ(shown(document), behind);

    ElementRecord months = document.labels[0].elements[1];
    months.series_count = 4;
    ser_spread_changed_series(document, months);
    EXPECT_EQ(shown(document), "Nr. 1/September;Nr. 2/Oktober;Nr. 71;Nr. 72;Nr. 3/November;Nr. 4/Dezember;;");

    document.labels[4].elements = {number_series("90", 1)};  // in place of no. 3
    document.labels[4].elements[0].link_number = 2;
    change("5", 4);
    EXPECT_EQ(shown(document), "Nr. 5/September;Nr. 6/Oktober;Nr. 71;Nr. 72;Nr. 90;Nr. 8/Dezember;;");
    document.labels[2].elements.clear();
    document.labels[3].elements.clear();
    change("1", 4);
    EXPECT_EQ(shown(document), "Nr. 1/September;Nr. 2/Oktober;;;Nr. 90;Nr. 4/Dezember;;");
}

TEST(Series, TakeLabelsOfOthersWithAllThatCountsOn)
{
    Document document = sheet(6);
    document.current_label = 2;
    document.elements() = {number_series("71", 4)};
    ser_redistribute_series(document, 0);
    document.current_label = 0;
    document.elements() = {month_series(12), number_series("1", 2)};
    ser_redistribute_series(document, 0);
    ser_redistribute_series(document, 1);
    ElementRecord longer = document.elements()[1];
    longer.series_count = 4;
    EXPECT_EQ(ser_spread_changed_series(document, longer, Others::replaced), 2);
    EXPECT_EQ(shown(document), "Januar/Nr. 1;Februar/Nr. 2;M\xE4rz/Nr. 3;April/Nr. 4;Nr. 73;Nr. 74;");
}

TEST(Series, ReachFurtherLabelsWithWhatTheOthersHave)
{
    ElementRecord title, mark;
    title.kind = ElementKind::text, title.text = "Akten";
    mark.kind = ElementKind::memo;
    enum Others { lack_it, have_it_below, have_it_above };  // the number
    for (const Others others : {lack_it, have_it_below, have_it_above}) {
        Document document = sheet(4);
        document.elements() = {title, number_series("1", 2), mark};
        ser_spread_series(document, 1);
        Elements& second = document.labels[1].elements;
        if (others != lack_it)
            second.insert(others == have_it_below ? second.begin() : second.end(), title);
        const Elements before = second;
        ser_spread_changed_series(document, number_series("1", 30));
        document.labels.resize(5);
        ser_spread_all(document, 4);
        for (int label = 2; label < 5; ++label) {
            const Elements& reached = document.labels[label].elements;
            ASSERT_EQ(reached.size(), before.size()) << label;
            EXPECT_EQ(reached.front() == title, others != lack_it);
            EXPECT_EQ(ser_shown_text(reached.back()), "Nr. " + std::to_string(label + 1));
        }
    }
}

TEST(Series, ThatEndSoonerLeavePairedFieldsTogether)
{
    Document document = sheet(2);
    document.elements() = {number_series("1", 2)};
    ser_redistribute_series(document, 0);
    ElementRecord first, second;
    first.kind = second.kind = ElementKind::db_field;
    first.pair_index = second.pair_index = 1;
    first.partner = 2, second.partner = 1;
    Elements& others = document.labels[1].elements;
    others.insert(others.end(), {first, second});

    document.elements()[0].series_count = 1;
    ser_spread_series(document, 0);
    ASSERT_EQ(others.size(), 2u);
    EXPECT_EQ(others[0].partner, 1);
    EXPECT_EQ(others[1].partner, 0);
}

TEST(Series, JoinNoGroupOfAnotherLabel)
{
    Document document = sheet(3);
    document.elements() = {number_series("1", 2)};
    ser_redistribute_series(document, 0);
    ElementRecord& number = document.elements()[0];
    number.set_state(state_grouped, true), number.group_number = 1;
    number.series_count = 3;
    ser_spread_series(document, 0);
    const Document before = document;
    number.color = 5;
    ser_follow_change(before, document);
    for (const int label : {1, 2}) {
        const ElementRecord& copy = document.labels[label].elements.at(0);
        EXPECT_FALSE(copy.has_state(state_grouped)) << label;
        EXPECT_EQ(copy.group_number, 0) << label;
        EXPECT_EQ(copy.color, 5u) << label;
    }
}

TEST(Series, TakeWhatStandsBesideThemAlong)
{
    const auto element = [](ElementKind kind, const char* text, int left) {
        ElementRecord made;
        made.kind = kind, made.text = text, made.left = left;
        return made;
    };
    Document document = sheet(3);
    document.elements() = {number_series("1", 3)};
    ser_redistribute_series(document, 0);
    for (LabelPosition& label : document.labels)
        for (const int left : {10, 20})
            label.elements.push_back(element(ElementKind::shape, "", left));
    for (const int label : {0, 1, 2})
        document.labels[label].elements.push_back(element(ElementKind::text, label == 2 ? "Foyer" : "Saal", 30));
    const auto seen = [&](int label) {
        std::string all;
        for (const ElementRecord& each : document.labels[label].elements)
            if (!ser_is_spread(each))
                all += each.text + std::to_string(each.left) + " ";
        return all;
    };
    Document before = document;
    document.elements()[3].left = 40;
    document.elements()[3].kind = ElementKind::text_shape;  // as a star becomes of a square, or a part of a picture
    ser_follow_change(before, document);
    EXPECT_EQ(seen(1), "10 20 Saal40 ");
    EXPECT_EQ(document.labels[1].elements[3].kind, ElementKind::text_shape);
    EXPECT_EQ(seen(2), "10 20 Foyer30 ") << "it has a text of its own";

    before = document;
    document.elements()[3].text = "1. Saal";
    ser_follow_change(before, document);
    EXPECT_EQ(seen(1), "10 20 Saal40 ");
    ser_take_words_along(before, document);
    EXPECT_EQ(seen(1), "10 20 1. Saal40 ");
    EXPECT_EQ(seen(2), "10 20 Foyer30 ");

    before = document;
    geo_move_element(document.elements()[1], 1, 0);
    document.elements().push_back(element(ElementKind::text, "neu", 50));
    ser_follow_change(before, document);
    EXPECT_EQ(seen(1), "10 20 1. Saal40 ") << "it has made room for the new line, which is not there";
    geo_move_element(document.elements()[1], -1, 0);

    ElementRecord& number_of_another = *std::ranges::find_if(document.labels[1].elements, ser_is_spread);
    number_of_another.link_number += 1;
    before = document;
    document.elements()[1].left = 12;
    ser_follow_change(before, document);
    EXPECT_EQ(seen(1), "10 20 1. Saal40 ") << "it belongs to another series";
    EXPECT_EQ(seen(2), "12 20 Foyer30 ");

    before = document;
    for (LabelPosition& label : document.labels)
        std::erase_if(label.elements, ser_is_spread);
    ser_follow_change(before, document);
    EXPECT_EQ(seen(1), "10 20 1. Saal40 ") << "only the numbers were deleted";
}

TEST(Series, KeepNamesOfTheirLabelsBelowTheCommonTitle)
{
    Document document = sheet(2);
    document.elements() = {number_series("1", 2)};
    ser_redistribute_series(document, 0);
    for (LabelPosition& label : document.labels)
        for (const auto& [text, top] :
             {std::pair("Spielothek", 10), {&label == &document.labels[0] ? "Anna" : "Jo", 20}}) {
            ElementRecord line;
            line.kind = ElementKind::text, line.text = text, line.top = top;
            label.elements.push_back(line);
        }
    const Document before = document;
    const auto name_top = [&] { return document.labels[1].elements[2].top; };
    document.elements()[2].top = 26;
    ser_follow_change(before, document);
    EXPECT_EQ(name_top(), 20) << "moved alone";
    document.elements()[1].set_letter_height(14);
    ser_follow_change(before, document);
    EXPECT_EQ(name_top(), 26) << "the larger title needs room on all";
}

TEST(Series, LeaveWhatStandsBesideThemWhereItsDuplicateIsMoved)
{
    Document document = sheet(2);
    document.elements() = {number_series("1", 2)};
    ser_redistribute_series(document, 0);
    ElementRecord logo;
    logo.kind = ElementKind::picture, logo.source = "Logo.png";
    for (LabelPosition& label : document.labels)
        label.elements.push_back(logo);
    document.elements().push_back(logo);
    const Document before = document;
    document.elements().back().left = 40;
    ser_follow_change(before, document);
    EXPECT_EQ(document.labels[1].elements.at(1).left, 0);
}

TEST(Series, TakeTheBarsBesideThemAlongButNotWhatTheySay)
{
    const ElementRecord code = *bc_build_element({.symbology = Symbology::code39, .text = "AB", .check_digit = false}),
                        address = *bc_build_pdf417({.text = "Kiel"});
    const struct {
        ElementRecord before, now;
        bool follows;
    } cases[] = {
        {code, *bc_build_element({.symbology = Symbology::code128, .text = "AB"}), true},
        {code, *bc_build_element({.symbology = Symbology::code39, .text = "AB"}), true},
        {code, *bc_build_element({.symbology = Symbology::code39, .text = "AC", .check_digit = false}), false},
        {address, *bc_build_pdf417({.text = "Kiel", .columns = 3}), true},
        {address, *bc_build_pdf417({.text = "Ulm"}), false},
    };
    for (const auto& row : cases) {
        Document document = sheet(2);
        document.elements() = {number_series("1", 2)};
        ser_redistribute_series(document, 0);
        for (LabelPosition& label : document.labels)
            label.elements.push_back(row.before);
        const Document before = document;
        document.elements()[1] = row.now;
        ser_follow_change(before, document);
        EXPECT_EQ(document.labels[1].elements[1] == row.now, row.follows) << &row - cases;
    }
}

TEST(Series, StayTwoWhenOneIsACopyOfTheOther)
{
    Document document = sheet(3);
    document.elements() = {number_series("1", 3)};
    ser_redistribute_series(document, 0);
    ElementRecord copy = document.elements()[0];
    copy.left = 50;
    document.elements().push_back(copy);
    ser_redistribute_series(document, 1);
    EXPECT_NE(document.elements()[0].link_number, document.elements()[1].link_number);
    EXPECT_EQ(shown(document), "Nr. 1/Nr. 1;Nr. 2/Nr. 2;Nr. 3/Nr. 3;");

    // Spread again after a change, one replaces its own elements only.
    document.elements()[1].series_count = 2;
    ser_spread_series(document, 1);
    EXPECT_EQ(shown(document), "Nr. 1/Nr. 1;Nr. 2/Nr. 2;Nr. 3;");
}

TEST(Series, GoWhereTheirOriginalIs)
{
    struct Case {
        bool stands_alone;
        int copied_on;
        const char* shown;
    };
    for (const auto& [stands_alone, copied_on, shown_then] : {Case{true, 0, "Nr. 1/Nr. 1;;;;"},
                                                              {false, 0, "Nr. 1/Nr. 1;;Nr. 3/Nr. 3;Nr. 4/Nr. 4;"},
                                                              {false, 2, "Nr. 1/Nr. 1;;Nr. 3/Nr. 3;Nr. 4/Nr. 4;"}}) {
        Document document = sheet(4);
        document.elements() = {number_series("1", 4)};
        if (!stands_alone)
            ser_spread_series(document, 0);
        document.labels[1].elements.clear();
        document.current_label = copied_on;
        ElementRecord copy = document.elements()[0];
        copy.left = 50;
        document.elements().push_back(copy);
        ser_redistribute_series(document, 1);
        EXPECT_EQ(shown(document), shown_then);
        for (const LabelPosition& label : document.labels)
            EXPECT_TRUE(label.elements.empty() || label.elements[1].left == 50);
    }
}

TEST(Series, FillOnlyFreshSheetsOfOlderPrograms)
{
    Document saved = sheet(3);
    ElementRecord barcode = number_series("1", 2);
    barcode.sub_kind = series_code39;
    saved.elements() = {number_series("1", 2), barcode, number_series("7", 3)};
    const struct {
        bool is_older, has_more;
        const char* shown;
    } cases[] = {{true, false, "Nr. 1/Nr. 1/Nr. 7;Nr. 2/Nr. 2/Nr. 8;Nr. 9;"},
                 {true, true, "Nr. 1/Nr. 1/Nr. 7;;Nr. 5;"},
                 {false, false, "Nr. 1/Nr. 1/Nr. 7;;;"}};
    for (const auto& row : cases) {
        Document document = saved;
        if (row.has_more)
            document.labels[2].elements = {number_series("5", 1)};
        ser_refresh_sheet_series(document, row.is_older);
        EXPECT_EQ(shown(document), row.shown);
    }
}

TEST(Series, LeaveFullLabelsAlone)
{
    Document document = sheet(3);
    document.elements() = {number_series("1", 3)};
    const Elements full(document.capacity());
    document.labels[1].elements = full;
    ser_redistribute_series(document, 0);
    EXPECT_EQ(document.labels[1].elements, full);
    EXPECT_EQ(document.labels[2].elements.size(), 1u);
}

TEST(Series, BarcodesWithMoreDigitsAreWider)
{
    Document document = sheet(3);
    ElementRecord barcode = number_series("98", 3);
    barcode.prefix = "", barcode.text = barcode.source;
    barcode.sub_kind = series_code39;
    barcode.box_width = 100;
    document.elements() = {barcode};
    ser_redistribute_series(document, 0);
    EXPECT_EQ(shown(document), "98;99;100;");
    EXPECT_EQ(document.labels[1].elements[0].box_width, 100);
    EXPECT_GT(document.labels[2].elements[0].box_width, 115);

    const Document before = document;
    ElementRecord& wider = document.elements()[0];  // a change of the first one leaves them so
    wider.box_width = 200, wider.angle = 180, wider.left = 300;
    ser_follow_change(before, document);
    const ElementRecord& last = document.labels[2].elements[0];
    EXPECT_GT(last.box_width, 230);
    EXPECT_EQ(last.left + last.box_width, 500) << "they begin at one place";
    EXPECT_EQ(shown(document), "98;99;100;");
}

TEST(Series, MirroredNumbersBeginAtOnePlace)
{
    for (const int type : {series_text, series_code39})
        for (const int angle : {0, 90, 180, 270}) {
            Document document = sheet(2);
            ElementRecord number = number_series("9", 2);
            number.prefix = "", number.text = number.source, number.sub_kind = static_cast<int16_t>(type);
            number.left = number.top = 200, number.angle = static_cast<int16_t>(angle), number.box_width = 100;
            const auto places = [&](uint8_t style) {
                number.style_flags = style;
                document.labels = sheet(2).labels;
                document.elements() = {number};
                ser_redistribute_series(document, 0);
                const ElementRecord& longer = document.labels[1].elements[0];
                return POINT{longer.left, longer.top};
            };
            const POINT plain = places(0), mirrored = places(style_mirrored);
            EXPECT_NE(plain.x == 200 && plain.y == 200, mirrored.x == 200 && mirrored.y == 200) << type << " " << angle;
        }
}

// Older programs could give two series one link number.
TEST(Series, AreSeparatedAfterLoading)
{
    Document document = sheet(2);
    document.elements() = {number_series("1", 2), number_series("7", 2)};
    document.labels[1].elements = {number_series("2", 1), number_series("8", 1)};
    ser_refresh_sheet_series(document, false);
    for (const LabelPosition& label : document.labels) {
        EXPECT_EQ(label.elements[0].link_number, 0);
        EXPECT_EQ(label.elements[1].link_number, 1);
    }
}

TEST(Series, KnowTheirTexts)
{
    ASSERT_EQ(ser_text_lists(ElementKind::register_series).size(), 14u);
    const size_t sizes[] = {2, 4, 6, 8, 12, 24, 36, 50, 75, 100, 150, 200, 25, 25};
    for (size_t i = 0; i < std::size(sizes); ++i)
        EXPECT_EQ(ser_text_lists(ElementKind::register_series)[i].texts.size(), sizes[i]);
    EXPECT_EQ(ser_text_lists(ElementKind::register_series)[13].texts.back(), "50");
    EXPECT_EQ(ser_text_lists(ElementKind::register_series)[13].heading, "Registerserien, 26-50");

    const TextList& months = ser_text_list(ElementKind::month_series, 99);
    EXPECT_EQ(ser_build_placeholder(months, series_left), "|<Januar");
    EXPECT_EQ(ser_build_placeholder(months, series_centred), "|<Januar>|");
    EXPECT_EQ(ser_build_placeholder(months, series_right), "Januar>|");
}

// Sch and St stand behind the other names with S.
static std::string register_place(const std::string& text)
{
    const std::string name = text.substr(0, text.find(' '));
    return name.starts_with("Sch") ? "S{" + name.substr(3) : name.starts_with("St") ? "S|" + name.substr(2) : name;
}

TEST(Registers, GoThroughTheAlphabet)
{
    const auto& lists = ser_text_lists(ElementKind::register_series);
    for (const TextList& list : std::span(lists).first(12)) {
        std::string before;
        for (const std::string& text : list.texts) {
            const size_t dash = text.find(" - ");
            const bool is_range = dash != std::string::npos;
            const std::string first = register_place(text),
                              last = is_range ? register_place(text.substr(dash + 3)) : "";
            EXPECT_LE(before, first) << text;
            EXPECT_TRUE(is_range && first <= last) << text;
            before = first;
        }
    }
}

TEST(Registers, HaveAPlaceForEachName)
{
    static constexpr const char* names[] = {"Ahrens", "Doering",   "Grothe",  "Hartung", "Kirchner",
                                            "Mann",   "Reinhardt", "Ruzicka", "Schmalz", "Schmuck",
                                            "Stein",  "Stumpf",    "Watzke",  "Weigel"};
    for (const TextList& list : std::span(ser_text_lists(ElementKind::register_series)).first(12))
        for (const char* name : names) {
            const std::string place = register_place(name);
            const auto next = std::ranges::upper_bound(list.texts, place, {}, register_place);
            ASSERT_NE(next, list.texts.begin()) << name;
            const std::string &text = *std::prev(next), end = text.substr(text.find(" - ") + 3);
            const bool ends_with_one_name = end.find(' ') != std::string::npos;  // and what follows it
            EXPECT_TRUE(ends_with_one_name || place <= register_place(end) || place.starts_with(register_place(end)))
                << name << " behind " << text;
        }
}
