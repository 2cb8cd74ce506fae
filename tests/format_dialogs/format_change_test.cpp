// Documents carried over to another sheet.
#include "format_dialogs/format_change.h"

#include <gtest/gtest.h>

#include "barcode/series.h"
#include "doc/document_operations.h"
#include "doc/help_lines.h"
#include "formats/zoom_steps.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "picture/shapes.h"
#include "render/cut_letters.h"
#include "support/gdi.h"
#include "support/measure.h"

static SheetFormat format_of(double width, double height, int columns = 1, int rows = 1)
{
    SheetFormat format;
    format.code = "iv";
    format.label_width = width, format.label_height = height;
    format.columns = columns, format.rows = rows;
    format.pitch_x = width + 10, format.pitch_y = height + 10;
    return format;
}

static Document sheet_of(double width, double height, int orientation = 0, int columns = 1, int rows = 1)
{
    Document sheet = doc_new_on_format(format_of(width, height, columns, rows), 1);
    sheet.orientation = orientation;
    return sheet;
}

static ElementRecord text(const char* words, int left, int top, int font_dots = 60)
{
    ElementRecord element;
    element.kind = ElementKind::text;
    element.face_name = "Arial";
    element.text = words;
    element.left = static_cast<int16_t>(left), element.top = static_cast<int16_t>(top);
    element.font_height = static_cast<int16_t>(-font_dots);
    return element;
}

static ElementRecord shape(ShapeForm form, LabelPoint first, LabelPoint second)
{
    ElementRecord element;
    element.kind = ElementKind::shape;
    element.weight = 2;
    element.strike_out = static_cast<uint8_t>(form);
    element.set_ends(first, second);
    shape_update_line_bounds(element);
    return element;
}

static ElementRecord barcode(int left, int top)
{
    ElementRecord element;
    element.kind = ElementKind::barcode;
    element.left = static_cast<int16_t>(left), element.top = static_cast<int16_t>(top);
    element.box_width = 90, element.box_height = 40, element.size_kept = 1;
    return element;
}

// A label with one below the other, as addresses have it
static Elements contents()
{
    return {text("Weingut Morgentau", 20, 10),         text("Lindenweg 7", 20, 32),
            text("12345 Musterstadt", 20, 54),         barcode(200, 20),
            shape(form_rectangle, {5, 5}, {350, 170}), shape(form_circle, {250, 80}, {310, 140}),
            shape(form_line, {20, 160}, {120, 90})};
}

static std::vector<RECT> seen(const Document& document)
{
    const View units = geo_unit_view(document, document.orientation);
    std::vector<RECT> boxes;
    for (const ElementRecord& element : document.labels[0].elements)
        boxes.push_back(geo_get_element_view_box({document, units}, element));
    return boxes;
}

static void expect_near(const std::vector<RECT>& expected, const std::vector<RECT>& actual, int distance)
{
    ASSERT_EQ(expected.size(), actual.size());
    for (size_t i = 0; i < expected.size(); ++i) {
        SCOPED_TRACE(i);
        EXPECT_NEAR(expected[i].left, actual[i].left, distance);
        EXPECT_NEAR(expected[i].top, actual[i].top, distance);
        EXPECT_NEAR(expected[i].right, actual[i].right, distance);
        EXPECT_NEAR(expected[i].bottom, actual[i].bottom, distance);
    }
}

TEST(FormatChange, KeepsContentsOnTheLabelAndApart)
{
    Document before = sheet_of(100, 50);
    before.labels[0].elements = contents();
    const struct {
        double width, height;
    } labels[] = {{70, 35}, {200, 50}, {105, 42}, {50, 100}, {100, 50}, {190, 38}};
    for (const auto& label : labels) {
        SCOPED_TRACE(label.width);
        const Document after = fmt_convert_document(before, sheet_of(label.width, label.height));
        const std::vector<RECT> boxes = seen(after);
        for (const RECT& box : boxes) {
            EXPECT_GE(box.left, 0);
            EXPECT_GE(box.top, 0);
            EXPECT_LE(box.right, mm_to_units(label.width));
            EXPECT_LE(box.bottom, mm_to_units(label.height));
        }
        for (int line = 0; line < 2; ++line)
            EXPECT_LE(boxes[line].bottom, boxes[line + 1].top + 2) << "lines run into each other";
        const RECT& circle = boxes[5];
        EXPECT_NEAR(width_of(circle), height_of(circle), 1);
        const ElementRecord& line = after.labels[0].elements[6];
        EXPECT_GT(line.first_end().y, line.second_end().y) << "rises as before";
    }
}

TEST(FormatChange, WhatWasPutBehindATextStaysThereWithTheBlankBetweenThem)
{
    for (const int orientation : {0, 90}) {
        for (const char* typed : {"haltbar bis: ", "haltbar bis:"}) {  // commands leave the same room behind both
            Document before = sheet_of(70, 42, orientation);
            before.labels[0].elements = {text("haltbar bis: ", 20, 30), text("Los 7", 20, 30),
                                         text("31.12.2027", 20, 30)};
            Elements& elements = before.labels[0].elements;
            for (ElementRecord& element : elements)
                element.angle = orientation;
            const auto put_behind = [&](int next, int text) {
                const std::vector<RECT> boxes = seen(before);
                const POINT way =
                    geo_label_direction(geo_unit_view(before, orientation), {boxes[text].right - boxes[next].left, 0});
                geo_move_element(elements[next], way.x, way.y);
            };
            put_behind(2, 0), put_behind(1, 2);
            elements[0].text = typed;
            Document after = fmt_convert_document(before, sheet_of(48.5, 25.4, orientation));
            after.labels[0].elements[0].text = "haltbar bis: ";
            const std::vector<RECT> boxes = seen(after);
            EXPECT_NEAR(boxes[2].left, boxes[0].right, 1) << orientation << typed;
            EXPECT_NEAR(boxes[1].left, boxes[2].right, 1) << orientation << typed;
        }
    }
}

TEST(FormatChange, NothingMovesOnLabelsOfTheSameSize)
{
    Document before = sheet_of(100, 50);
    before.labels[0].elements = contents();
    const RECT line = seen(before)[0];
    before.labels[0].elements.push_back(text("2027", line.right + 4, line.top + 2));  // a little lower
    expect_near(seen(before), seen(fmt_convert_document(before, sheet_of(100, 50, 0, 2, 3))), 0);
}

TEST(FormatChange, PricesStayBelowEachOtherWhereOneIsCloseToItsName)
{
    Document before = sheet_of(70, 42);
    before.labels[0].elements = {text("Kartoffeln", 20, 30), text("Brot", 20, 60)};
    const int place = seen(before)[0].right + 4;
    for (const int top : {30, 60})
        before.labels[0].elements.push_back(text("2,90", place, top));
    const std::vector<RECT> boxes = seen(fmt_convert_document(before, sheet_of(48.5, 25.4)));
    EXPECT_EQ(boxes[2].left, boxes[3].left);
}

TEST(FormatChange, WhatStandsBehindANumberStaysAlikeOnAllLabels)
{
    ElementRecord number = text("1", 20, 10);
    number.kind = ElementKind::running_number;
    number.sub_kind = sub_kind_number_as_text;
    number.source = "1", number.series_step = 1, number.series_count = 12;
    for (const int gap : {0, 3}) {
        Document before = sheet_of(70, 42, 0, 3, 4);
        before.labels[0].elements = {number};
        const int end = seen(before)[0].right;
        for (LabelPosition& label : before.labels)
            label.elements = {text("Stall", end + gap, 10)};
        before.labels[0].elements.push_back(number);
        ser_spread_series(before, 1);
        const Document after = fmt_convert_document(before, sheet_of(48.5, 25.4, 0, 3, 4));
        for (const LabelPosition& label : after.labels)
            EXPECT_EQ(label.elements.at(0).left, after.labels[0].elements[0].left) << gap;
    }
}

TEST(FormatChange, SingleTextsComeInFromCornersThatARoundLabelDoesNotHave)
{
    Document before = sheet_of(99, 68), round = sheet_of(80, 80);
    round.format.shape_code = shape_round;
    const auto cut_after_change = [&](const Elements& elements) {
        before.labels[0].elements = elements;
        const Document after = fmt_convert_document(before, round);
        int cut = 0;
        for (const ElementRecord& element : after.labels[0].elements)
            cut += draw_find_cut_letters(after, after.labels[0].elements, element) > 0;
        return cut;
    };
    const ElementRecord strength = text("Alk. 5,1 % vol", 10, 235, 42), title = text("Hefe", 160, 100);
    EXPECT_EQ(cut_after_change({strength, title, shape(form_rectangle, {2, 2}, {372, 254})}), 0);
    EXPECT_EQ(cut_after_change({strength, text("0,5 l", 10, 215, 42)}), 2) << "lines stay below each other";
}

TEST(FormatChange, WideFramesNearTheEdgeStayOnTheLabel)
{
    Document before = sheet_of(100, 50);
    before.labels[0].elements = {shape(form_rectangle, {8, 8}, {370, 181}), shape(form_square, {200, 8}, {369, 177})};
    for (ElementRecord& frame : before.labels[0].elements)
        frame.set_pen_width(16), shape_update_line_bounds(frame);
    for (const double width : {30.0, 50.0, 200.0}) {
        const Document after = fmt_convert_document(before, sheet_of(width, 25));
        for (const ElementRecord& frame : after.labels[0].elements) {
            EXPECT_GE(std::min(frame.left, frame.top), 0) << width;
            EXPECT_LE(frame.right, mm_to_units(width)) << width;
            EXPECT_LE(frame.bottom, mm_to_units(25)) << width;
        }
        EXPECT_EQ(width_of(seen(after)[1]), height_of(seen(after)[1]));
    }
}

TEST(FormatChange, SignsLookTheSameAndStayBesideWhatStandsInTheMiddle)
{
    constexpr int off = 3, pen = 6;
    Document before = sheet_of(70, 67.7);
    const int half = nearest(mm_to_units(35)) + off;
    before.labels[0].elements = {shape(form_circle, {half - 70, 40}, {half + 70, 180}),
                                 shape(form_rectangle, {8, 8}, {250, 240}), shape(form_circle, {3, 190}, {33, 220})};
    for (ElementRecord& element : before.labels[0].elements)
        element.set_pen_width(pen), shape_update_line_bounds(element);
    for (const auto& [width, height] : {std::pair(48.5, 25.4), std::pair(210.0, 135.4)}) {
        SCOPED_TRACE(width);
        const Document after = fmt_convert_document(before, sheet_of(width, height));
        const std::vector<RECT> boxes = seen(after);
        EXPECT_NEAR((boxes[0].left + boxes[0].right) / 2.0, mm_to_units(width) / 2 + off * width / 70, 2);
        EXPECT_NEAR(boxes[2].left, 3 * height / 67.7, 4);
        for (const ElementRecord& element : after.labels[0].elements)
            EXPECT_EQ(element.pen_width(), nearest(pen * height / 67.7));
    }
}

TEST(FormatChange, DottedLinesStayThinForThereAreNoOthers)
{
    Document before = sheet_of(50, 25);
    before.labels[0].elements = {shape(form_rectangle, {8, 8}, {150, 80})};
    before.labels[0].elements[0].set_pen_style(PS_DOT), before.labels[0].elements[0].set_pen_width(1);
    EXPECT_EQ(fmt_convert_document(before, sheet_of(200, 100)).labels[0].elements[0].pen_width(), 1);
}

TEST(FormatChange, RoundedFramesLookTheSame)
{
    Document before = sheet_of(100, 50);
    before.labels[0].elements = {shape(form_rounded_rectangle, {8, 8}, {370, 181})};
    before.labels[0].elements[0].set_corner_mm(6);
    EXPECT_EQ(12, fmt_convert_document(before, sheet_of(200, 100)).labels[0].elements[0].corner_mm());
    EXPECT_EQ(3, fmt_convert_document(before, sheet_of(50, 25)).labels[0].elements[0].corner_mm());
}

TEST(FormatChange, UserSeesTheSameWhereLabelsStandUpright)
{
    Document before = sheet_of(100, 50);
    before.labels[0].elements = contents();
    before.help_lines = {{false, 0, false, 10, 5, 60}, {true, 0, false, 5, 30, 20}};
    const auto seen_lines = [](const Document& document) {
        const View units = geo_unit_view(document, document.orientation);
        std::vector<RECT> lines;
        for (const HelpLine& line : document.help_lines) {
            const HelpLineEnds ends = help_line_ends(line, units);
            lines.push_back({std::min(ends.first.x, ends.second.x), std::min(ends.first.y, ends.second.y),
                             std::max(ends.first.x, ends.second.x), std::max(ends.first.y, ends.second.y)});
        }
        return lines;
    };
    for (const int orientation : {90, 270}) {
        SCOPED_TRACE(orientation);
        const Document upright = fmt_convert_document(before, sheet_of(50, 100, orientation));
        EXPECT_EQ(orientation, upright.orientation);
        expect_near(seen(before), seen(upright), 2);
        expect_near(seen_lines(before), seen_lines(upright), 3);

        const Document back = fmt_convert_document(upright, sheet_of(100, 50));
        EXPECT_EQ(0, back.orientation);
        expect_near(seen(before), seen(back), 2);
        for (const ElementRecord& element : back.labels[0].elements)
            EXPECT_EQ(0, element.angle);
    }
    // Not turned without need: the label is as upright as before.
    Document narrow = sheet_of(50, 100);
    narrow.labels[0].elements = {text("Wein", 20, 10)};
    EXPECT_EQ(0, fmt_convert_document(narrow, sheet_of(60, 110, 90)).labels[0].elements[0].angle);
}

TEST(FormatChange, KeepsCentredTextsInTheMiddle)
{
    Document before = sheet_of(100, 50);
    before.labels[0].elements = {text("Wein", 150, 10)};
    before.labels[0].elements[0].set_state(state_centred, true);
    for (const double width : {60.0, 200.0}) {
        const RECT box = seen(fmt_convert_document(before, sheet_of(width, 40))).at(0);
        EXPECT_NEAR(mm_to_units(width) / 2, (box.left + box.right) / 2.0, 2);
    }
}

TEST(FormatChange, WhatStoodInTheMiddleDoesSoAgainAndAPriceStaysOnItsStar)
{
    ElementRecord bow = text("Teehaus", 130, 94);
    bow.arc_amount = 1, bow.arc_radius = bow.arc_extra = 40;
    ElementRecord bars;
    bars.kind = ElementKind::barcode, bars.box_width = 90, bars.box_height = 30, bars.size_kept = 1;
    const Elements elements = {text("Darjeeling First Flush", 0, 10),
                               text("4,90", 0, 60, 120),
                               shape(form_circle, {149, 130}, {229, 210}),
                               shape(form_circle, {10, 150}, {70, 210}),
                               text("neu", 0, 170, 30),
                               bow,
                               bars};
    enum { name, price, logo, star, on_star, round_text, barcode };
    for (const bool has_row : {false, true}) {
        Document before = sheet_of(100, 70);
        before.labels.resize(1);
        before.labels[0].elements = elements;
        if (!has_row)
            before.labels[0].elements[star] = shape(form_rectangle, {10, 150}, {70, 210});
        const auto middle = [](const RECT& box) { return (box.left + box.right) / 2; };
        const auto put = [&](int element, int place) {
            geo_move_element(before.labels[0].elements[element], place - middle(seen(before)[element]), 0);
        };
        put(name, 189), put(price, 189), put(on_star, 40), put(barcode, 189);
        for (const double width : {70.0, 210.0}) {
            SCOPED_TRACE(width);
            const Document after = fmt_convert_document(before, sheet_of(width, 36));
            const std::vector<RECT> boxes = seen(after);
            const int half = nearest(mm_to_units(width) / 2);
            EXPECT_NEAR(middle(boxes[name]), half, 2);
            EXPECT_NEAR(middle(boxes[price]), half, 2);
            EXPECT_NEAR(middle(boxes[barcode]), half, 2);
            if (has_row)
                EXPECT_NEAR(middle(boxes[on_star]), middle(boxes[star]), 2);
            else
                EXPECT_NEAR(middle(boxes[logo]), half, 2);
            const POINT centre =
                geo_get_arc_centre({after, geo_unit_view(after)}, after.labels[0].elements[round_text]);
            const POINT old = geo_get_arc_centre({before, geo_unit_view(before)}, bow);
            EXPECT_NEAR(centre.x, old.x * width / 100, 2);
        }
    }
}

TEST(FormatChange, TheFrameOfABarcodeFieldIsStillAsWideAsItsNumbersTake)
{
    Document document = sheet_of(99, 34);
    document.database.fields = {{"EAN13"}};
    ElementRecord field = barcode(200, 10);
    field.kind = ElementKind::db_field;
    field.face_name = "Arial", field.font_height = -60;
    document.labels[0].elements = {field};
    for (const double width : {70, 140})
        EXPECT_EQ(width_of(seen(fmt_convert_document(document, sheet_of(width, 36)))[0]), width_of(seen(document)[0]));
}

TEST(FormatChange, BarcodesOfATableLieWholeOnNarrowLabels)
{
    constexpr int natural = 232, readable = 167;  // units, for numbers of 17 characters
    Document document = sheet_of(99.1, 38.1);
    document.database.fields = {{"CODE128"}};
    ElementRecord field = barcode(142, 87);
    field.kind = ElementKind::db_field;
    field.face_name = "Arial", field.font_height = -60;
    field.box_width = natural, field.set_usual_width(natural);
    document.labels[0].elements = {field};
    for (const auto& [width, height] : {std::pair(63.5, 38.1), std::pair(48.5, 25.4), std::pair(97.0, 42.3)}) {
        const Document after = fmt_convert_document(document, sheet_of(width, height));
        const ElementRecord& moved = after.labels[0].elements[0];
        EXPECT_TRUE(geo_lies_on_label({after, geo_unit_view(after)}, moved)) << width;
        EXPECT_GE(moved.box_width, readable) << width;
    }
}

TEST(FormatChange, WhatIsDrawnOverASignKeepsItsPlaceAndProportions)
{
    enum { circle, across, level, square, in_square, ring, other_ring };
    Document before = sheet_of(99, 68);
    before.labels[0].elements = {shape(form_circle, {200, 60}, {260, 120}),  shape(form_line, {190, 130}, {270, 50}),
                                 shape(form_line, {195, 90}, {265, 90}),     shape(form_square, {20, 60}, {80, 120}),
                                 shape(form_circle, {25, 65}, {75, 115}),    shape(form_circle, {100, 180}, {140, 220}),
                                 shape(form_circle, {130, 180}, {160, 210}), shape(form_rectangle, {5, 5}, {365, 250})};
    const std::vector<RECT> old = seen(before);
    for (const auto& [width, height] : {std::pair(99.0, 34.0), std::pair(49.5, 68.0), std::pair(198.0, 102.0)}) {
        SCOPED_TRACE(width);
        const double factor = std::min(width / 99, height / 68);
        const std::vector<RECT> now = seen(fmt_convert_document(before, sheet_of(width, height)));
        for (const auto& [part, sign] : {std::pair(across, circle), std::pair(level, circle),
                                         std::pair(in_square, square), std::pair(other_ring, ring)}) {
            SCOPED_TRACE(part);
            EXPECT_NEAR(now[part].left - now[sign].left, (old[part].left - old[sign].left) * factor, 2);
            EXPECT_NEAR(now[part].top - now[sign].top, (old[part].top - old[sign].top) * factor, 2);
            EXPECT_NEAR(width_of(now[part]), width_of(old[part]) * factor, 2);
            EXPECT_NEAR(height_of(now[part]), height_of(old[part]) * factor, 2);
        }
    }
}

TEST(FormatChange, FramesAndLinesAcrossTheLabelGrowWithItAlsoOverALargeSign)
{
    Document before = sheet_of(99, 68);
    for (const int size : {40, 240}) {
        before.labels[0].elements = {shape(form_circle, {10, 245 - size}, {10 + size, 245}),
                                     shape(form_rectangle, {5, 5}, {365, 250}), shape(form_line, {5, 200}, {365, 200})};
        for (const double height : {34.0, 102.0}) {
            const std::vector<RECT> now = seen(fmt_convert_document(before, sheet_of(99, height)));
            EXPECT_NEAR(width_of(now[1]), 360, 3) << height;
            EXPECT_NEAR(height_of(now[1]), 245 * height / 68, 3) << height;
            EXPECT_NEAR(width_of(now[2]), 360, 3) << height;
        }
    }
}

TEST(FormatChange, TextsOnAFlatBowStayOnTheLabel)
{
    Document before = sheet_of(100, 50);
    ElementRecord bent = text("Weingut Morgentau", 0, 0);
    bent.arc_amount = 1, bent.arc_radius = bent.arc_extra = 600, bent.angle = 75;
    geo_bring_onto_label({before, geo_unit_view(before)}, bent);
    geo_move_element(bent, -4, 4);  // places are whole units
    before.labels[0].elements = {bent};
    for (const double height : {10.0, 30.0, 50.0, 90.0}) {
        const Document after = fmt_convert_document(before, sheet_of(95, height));
        EXPECT_TRUE(geo_lies_on_label({after, geo_unit_view(after)}, after.labels[0].elements[0])) << height;
    }
}

TEST(FormatChange, KeepsTheMarginsOfTheWorkSurface)
{
    Document before = sheet_of(100, 50);
    before.format.surface_margin_x = before.format.surface_margin_y = 4;
    before.set_work_area({2, 7, 7, 378, 189});
    before.work_area_count = 1;
    before.labels[0].elements = {shape(form_rectangle, {7, 7}, {385, 196})};  // round the whole label
    const Document after = fmt_convert_document(before, sheet_of(200, 100));
    EXPECT_EQ(4, after.format.surface_margin_x);
    EXPECT_EQ(7, after.work_area()->x);
    EXPECT_NEAR(756, after.work_area()->width, 1);
    EXPECT_NEAR(7, after.labels[0].elements[0].first_end().x, 1);
    EXPECT_NEAR(763, after.labels[0].elements[0].second_end().x, 2);

    Document close = sheet_of(200, 100, 0, 2, 1);
    close.format.pitch_x = 204;
    EXPECT_EQ(4, fmt_convert_document(before, close).format.surface_margin_x);
    close.format.pitch_x = 203;
    EXPECT_EQ(0, fmt_convert_document(before, close).format.surface_margin_x) << "colour would reach onto the next one";
    before.format.surface_margin_x = 3;
    EXPECT_EQ(3, fmt_convert_document(before, close).format.surface_margin_x);
    close.format.surface_margin_x = 6;  // as for a circular code
    EXPECT_EQ(6, fmt_convert_document(close, close).format.surface_margin_x);
}

TEST(FormatChange, AMissingPictureOfUnknownSizeGetsItWhenItIsFound)
{
    Document before = sheet_of(100, 50);
    ElementRecord& picture = before.labels[0].elements.emplace_back();
    picture.kind = ElementKind::picture, picture.source = "X:\\weg.png", picture.left = 100;
    const Document after = fmt_convert_document(before, sheet_of(50, 25));
    ASSERT_EQ(after.labels[0].elements.size(), 1u);
    EXPECT_EQ(after.labels[0].elements[0].left, 50);
    EXPECT_FALSE(after.labels[0].elements[0].size_kept);
}

TEST(FormatChange, StoredSheetsStillOpenBesideTheirOverview)
{
    Document chosen = sheet_of(60, 30, 0, 3, 4);
    chosen.zoom_percent = whole_page_percent;  // as the dialog behind which it was looked at leaves it
    EXPECT_NE(whole_page_percent, fmt_convert_document(sheet_of(90, 50, 0, 2, 3), chosen).zoom_percent);
}

TEST(FormatChange, LabelsKeepTheirOrder)
{
    Document before = sheet_of(90, 50, 0, 2, 3);
    ElementRecord number = text("1", 10, 10);
    number.kind = ElementKind::running_number;
    number.sub_kind = sub_kind_number_as_text;
    number.source = "1", number.series_step = 1, number.series_count = 20;
    before.labels[0].elements = {number};
    for (const int label : {1, 2, 5})
        before.labels[label].elements = {text(std::to_string(label).c_str(), 10, 40)};
    ser_spread_series(before, 0);

    const Document more = fmt_convert_document(before, sheet_of(60, 30, 0, 3, 4));
    ASSERT_EQ(12u, more.labels.size());
    for (const int label : {1, 2, 5})
        EXPECT_EQ(std::to_string(label), more.labels[label].elements.at(0).text);
    EXPECT_EQ(ElementKind::running_number, more.labels[11].elements.at(0).kind) << "the series reaches the new labels";

    EXPECT_EQ(0u, fmt_name_lost_labels(before, format_of(60, 30, 3, 2)).size());
    EXPECT_EQ(1u, fmt_name_lost_labels(before, format_of(60, 30, 2, 2)).size());
    Document crates = before;
    for (LabelPosition& label : crates.labels) {
        std::erase_if(label.elements, [](const ElementRecord& element) { return element.kind == ElementKind::text; });
        label.elements.push_back(text("Kiste", 10, 40));
    }
    EXPECT_EQ(0u, fmt_name_lost_labels(crates, format_of(60, 30, 2, 2)).size()) << "they come on the next sheet";
    const Document single = fmt_convert_document(crates, sheet_of(60, 30, 0, 1, 1));
    for (const LabelPosition& label : fmt_convert_document(single, sheet_of(60, 30, 0, 2, 3)).labels)
        EXPECT_EQ(2u, label.elements.size()) << "as on each sheet of the single label";
    Document begun_late = sheet_of(90, 50, 0, 2, 3);
    begun_late.labels[5].elements.emplace_back().kind = ElementKind::memo;  // the mark of the catalogue
    begun_late.labels[4].elements = {number};
    EXPECT_EQ(0u, fmt_name_lost_labels(begun_late, format_of(60, 30, 5, 1)).size());
    EXPECT_EQ(1u, fmt_name_lost_labels(begun_late, format_of(60, 30, 2, 2)).size()) << "the whole series would go";

    before.labels[5].elements.resize(12, text("Wein", 10, 10));
    for (const int rows : {26, 27}) {  // 12 elements fit on each of 182 labels
        const SheetFormat smaller = format_of(20, 9, 7, rows);
        const size_t kept = fmt_convert_document(before, doc_new_on_format(smaller, 1)).labels[5].elements.size();
        EXPECT_EQ(kept == 12, fmt_has_room_for_elements(before, smaller)) << rows;
    }
}
