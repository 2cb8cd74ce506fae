#include "text_dialogs/text_changes.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>

#include "barcode/series_type.h"
#include "database/field_layout.h"
#include "doc/field_alignment.h"
#include "geometry/aligning.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/making_room.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "support/measure.h"
#include "support/message.h"
#include "text/arc_text.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "text_dialogs/selection_color.h"

// Letters of 25 dots (8 units) each, so that places can be told.
class TextChanges : public testing::Test {
protected:
    TextChanges()
    {
        text_measure_by([](const LOGFONTA&) {
            FontMetrics metrics;
            metrics.widths.fill(25), metrics.cell_height = 50;
            return metrics;
        });
        g_open = {};
        g_open.document.format.label_width = 50, g_open.document.format.label_height = 30;
        geo_apply_label_size(g_open.document, g_open.view);
        show_message_box = [](HWND, const std::wstring&, const std::wstring&, UINT) { return ++messages; };
        messages = 0;
    }
    ~TextChanges() override { text_measure_by(nullptr); }

    static FontMetrics half_as_wide_as_high(const LOGFONTA& font)
    {
        FontMetrics metrics;
        metrics.widths.fill(-font.lfHeight / 2), metrics.cell_height = -font.lfHeight;
        return metrics;
    }
    static FontMetrics ten_dots_wide(const LOGFONTA& font)
    {
        FontMetrics metrics;
        metrics.widths.fill(10), metrics.cell_height = -font.lfHeight;
        return metrics;
    }
    static int add(const char* letters, int left, int top, int angle = 0)
    {
        Elements& elements = g_open.document.elements();
        ElementRecord& text = elements.emplace_back();
        text.kind = ElementKind::text, text.text = letters, text.face_name = "Arial", text.font_height = -40;
        text.left = left, text.top = top;
        text.angle = angle;
        return static_cast<int>(elements.size()) - 1;
    }
    static int add_frame(LabelPoint corner, LabelPoint opposite)
    {
        Elements& elements = g_open.document.elements();
        ElementRecord& frame = elements.emplace_back();
        frame.kind = ElementKind::shape, frame.weight = 1;
        frame.set_ends(corner, opposite);
        return static_cast<int>(elements.size()) - 1;
    }
    static int width(const ElementRecord& text)  // dots
    {
        const auto advances = text_char_advances(text);
        return std::accumulate(advances.begin(), advances.end(), 0);
    }
    static inline int messages;
};

TEST_F(TextChanges, AnotherTextKeepsTheAnchorOfTheOldOne)
{
    struct Case {
        TextAnchor anchor;
        int angle, left, top;
    };
    const Case cases[] = {{TextAnchor::start, 0, 40, 50},
                          {TextAnchor::middle, 0, 48, 50},
                          {TextAnchor::end, 0, 56, 50},
                          {TextAnchor::end, 90, 40, 34},
                          {TextAnchor::end, 180, 24, 50}};
    for (const Case& c : cases) {
        ElementRecord text = g_open.document.elements()[add("ABCD", 40, 50, c.angle)];
        text_replace(text, "EF", c.anchor);
        EXPECT_EQ(text.left, c.left) << c.angle;
        EXPECT_EQ(text.top, c.top) << c.angle;
    }
}

TEST_F(TextChanges, OnlyLinesCloseToEachOtherEndAtOnePlace)
{
    text_measure_by(ten_dots_wide);
    for (const auto& [top, left] : {std::pair(18, 41), {95, 47}}) {
        g_open.document.elements().clear();
        g_open.selection = {add("3,90", 47, 5)};
        add("1112,50", 37, top);
        EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.text = "112,50"; }));
        EXPECT_NEAR(g_open.document.elements()[0].left, left, 1);
    }
}

TEST_F(TextChanges, PricesCloseToTheirNamesStayWhenOneOfThemGetsShorter)
{
    text_measure_by(ten_dots_wide);
    add("Kartoffeln", 10, 5);
    g_open.selection = {add("112,50", 51, 5)};
    add("Brot", 10, 18);
    const int other = add("9,90", 57, 18);
    EXPECT_TRUE(text_replace_selected(nullptr, "8,50", TextAnchor::end));
    EXPECT_NEAR(g_open.document.elements()[1].left, 57, 1);
    EXPECT_EQ(g_open.document.elements()[other].left, 57);
    const int end = geo_get_exact_box(g_open.scene(), g_open.document.elements()[0]).right;
    EXPECT_TRUE(text_replace_selected(nullptr, "111.112,50", TextAnchor::end));
    EXPECT_GT(g_open.document.elements()[1].left, end) << "the longer one keeps a blank";
}

TEST_F(TextChanges, PricesBelowEachOtherGrowInFrontAndWordsBehind)
{
    text_measure_by(ten_dots_wide);
    const struct {
        const char *old_text, *text, *below;
        int left;
        bool keeps_end;
    } cases[] = {{"9,90 €", "12,90 €", "8,50 €", 60, true},
                 {"9,90", "112,90", "8,50", 60, true},
                 {"9,90 €", "12,90 €", "Butter", 60, false},
                 {"Anna", "Johanna", "Jörg", 60, false},
                 {"0561 22-0", "0561 22-10", "0561 22-9", 60, false},
                 {"9,90 €", "12,90 €", "8,50 €", 5, false}};  // to the edge of the label
    for (const auto& c : cases) {
        g_open.document.elements().clear();
        g_open.selection = {add(c.old_text, c.left, 5)};
        add(c.below, c.left, 18);
        const auto box = [] { return geo_get_exact_box(g_open.scene(), g_open.document.elements()[0]); };
        const RECT before = box();
        EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-50); }));
        EXPECT_EQ(box().left, before.left) << c.text;
        EXPECT_TRUE(text_change_targets(nullptr, [&](ElementRecord& text) { text.text = c.text; }));
        EXPECT_NEAR(c.keeps_end ? box().right : box().left, c.keeps_end ? before.right : before.left, 1) << c.text;
    }
}

TEST_F(TextChanges, FieldsGrowFromWhereTheirBarHoldsThem)
{
    text_measure_by(half_as_wide_as_high);
    for (const FieldAlign align : {field_left, field_right})
        // The names of the columns end at one place, or not, or one happens to stand in the middle.
        for (const auto& [left, other] : {std::pair(47, 28), {47, 80}, {82, 30}}) {
            g_open.document.elements().clear();
            g_open.selection = {add("", left, 5)};
            add("", other, 30);
            Elements& elements = g_open.document.elements();
            for (const auto& [field, name] : {std::pair(0, "LOS"), {1, "PREISE"}}) {
                elements[field].kind = ElementKind::db_field;
                doc_align_field(elements[field], name, align);
            }
            const auto held = [&] {
                const RECT box = geo_get_exact_box(g_open.scene(), g_open.document.elements()[0]);
                return align == field_left ? box.left : box.right;
            };
            const LONG before = held();
            EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-50); }));
            EXPECT_NEAR(held(), before, 1) << align << " " << left << " " << other;
        }
}

TEST_F(TextChanges, TheMiddleThatIsChosenStaysAlsoWherePricesEndAtOnePlace)
{
    text_measure_by(ten_dots_wide);
    g_open.selection = {add("3,90", 47, 5)};
    add("1112,50", 37, 18);
    EXPECT_TRUE(text_replace_selected(nullptr, "112,50", TextAnchor::middle));
    EXPECT_NEAR(g_open.document.elements()[0].left, 44, 1);
}

TEST_F(TextChanges, JustifiedTextsAreEquallyWide)
{
    const int wide = add("ABCDEFGH", 10, 10), narrow = add("ABC", 30, 40), single = add("A", 50, 70);
    Elements& elements = g_open.document.elements();
    text_justify({&elements[wide], &elements[narrow], &elements[single]});
    EXPECT_EQ(width(elements[narrow]), width(elements[wide]));
    EXPECT_EQ(elements[narrow].left, 10);
    EXPECT_EQ(elements[single].left, 10);
    EXPECT_EQ(elements[single].letter_spacing, 0);
}

TEST_F(TextChanges, NoneIsChangedWhenOneWouldLeaveTheLabel)
{
    g_open.selection = {add("AB", 0, 10), add("ABCDEFGHIJ", 90, 40)};  // 80 of 189 units
    const Document before = g_open.document;
    EXPECT_FALSE(text_change_targets(nullptr, [](ElementRecord& text) { text.letter_spacing = 50; }));
    EXPECT_EQ(messages, 1);
    EXPECT_EQ(g_open.document, before);
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.weight = FW_BOLD; }));
    EXPECT_EQ(text_common([](const ElementRecord& text) { return text.weight; }), FW_BOLD);
    EXPECT_EQ(text_common([](const ElementRecord& text) { return text.left; }), std::nullopt);
}

TEST_F(TextChanges, LinesStandBelowEachOtherWhateverTheirSize)
{
    text_measure_by(ten_dots_wide);
    const std::vector<int> all = {add("Weingut", 10, 5), add("Rebenhof", 10, 18), add("Preis", 60, 18)};
    const auto tops = [] {
        std::vector<int> tops;
        for (const ElementRecord& text : g_open.document.elements())
            tops.push_back(text.top);
        return tops;
    };
    const auto set_height = [](int height) {
        return text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(height); });
    };
    const std::vector<int> before = tops();
    for (const std::vector<int>& larger : {all, {all[0]}}) {
        g_open.selection = larger;
        EXPECT_TRUE(set_height(-100));
        EXPECT_NEAR(tops()[1] - tops()[0], 100 / dots_per_unit, 2);
        EXPECT_EQ(tops()[1], tops()[2]);
        EXPECT_TRUE(set_height(-40));
        for (int i = 0; i < 3; ++i)
            EXPECT_NEAR(tops()[i], before[i], 1);
    }
    add("Imkerei", 10, 103);  // of 113 units
    const std::vector<int> with_one_below_the_edge = tops();
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.underline = true; }));
    EXPECT_EQ(tops(), with_one_below_the_edge);

    g_open.document.elements().clear();
    g_open.selection = {add("100 g", 10, 5)};
    EXPECT_TRUE(set_height(-150));
    add("2,70", 10, 42);  // in the room below the letters
    EXPECT_TRUE(set_height(-40));
    EXPECT_GT(tops()[1] - tops()[0], 40 / dots_per_unit / 2) << "not on the smaller letters";
}

TEST_F(TextChanges, ALineBetweenOthersRunsIntoNoneAndComesBackWhenTheFirstSizeDoes)
{
    text_measure_by(ten_dots_wide);
    const auto set_height = [](int height) {
        return text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(height); });
    };
    const auto top = [](int text) { return g_open.document.elements()[text].top; };
    // Lines of 13 units on a label of 113
    const int name = add("Nougat-Ei", 10, 45), price = add("3,90", 10, 59), contents = add("Zutaten", 10, 98);
    g_open.selection = {price};
    EXPECT_TRUE(set_height(-200));
    EXPECT_GE(top(price), top(name) + 12) << "the name makes room above";
    EXPECT_GE(top(contents), top(price) + 62);
    EXPECT_LE(top(contents), 99) << "the end of a g is printed, too";

    g_open.document.elements()[name].top = 2, g_open.document.elements()[price].top = 15;
    g_open.document.elements()[contents].top = 60;
    EXPECT_TRUE(set_height(-40));
    const int begun = top(price), below = top(contents);
    EXPECT_TRUE(set_height(-300));
    EXPECT_EQ(top(price), begun) << "no room: not over the name";
    EXPECT_TRUE(set_height(-40));
    EXPECT_EQ(top(price), begun);
    EXPECT_EQ(top(name), 2);
    EXPECT_EQ(top(contents), below);
}

TEST_F(TextChanges, AFixedLineStaysAndThoseAboveItMakeRoom)
{
    text_measure_by(ten_dots_wide);
    const int name = add("Nougat-Ei", 10, 45), price = add("3,90", 10, 59), contents = add("Zutaten", 10, 75);
    const auto box = [](int text) { return geo_get_element_box(g_open.scene(), g_open.document.elements()[text]); };
    g_open.document.elements()[contents].set_state(state_locked, true);
    g_open.selection = {price};
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-100); }));
    EXPECT_EQ(g_open.document.elements()[contents].top, 75);
    EXPECT_LE(box(price).bottom, 75 + 2);
    EXPECT_LE(box(name).bottom, box(price).top + 2);
}

TEST_F(TextChanges, SizesThatWereTriedLeaveNoTrace)
{
    text_measure_by(half_as_wide_as_high);
    const int name = add("Rebenhof", 100, 5), kind = add("mild", 100, 45), price = add("3,90", 10, 75);
    const Document before = g_open.document;
    const auto set_height = [](const Selection& texts, int dots) {
        g_open.selection = texts;
        EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(-dots); }));
    };
    set_height({name}, 120);
    const Document larger = g_open.document;
    EXPECT_LT(larger.elements()[name].left, 100);
    EXPECT_GT(larger.elements()[kind].top, 45 - 1);
    set_height({name}, 140);
    set_height({kind, price}, 60);
    set_height({kind, price}, 40);
    set_height({name}, 120);
    EXPECT_EQ(g_open.document, larger);
    set_height({name}, 40);
    EXPECT_EQ(g_open.document, before);
}

TEST_F(TextChanges, SmallLettersStayAtTheFootOfTheLargerOnesWhenATitleGrows)
{
    text_measure_by(half_as_wide_as_high);
    const struct {
        const char *large, *small;
        int left, top;
    } cases[] = {{"CaCO", "3", 37, 25}, {"H SO", "2", 16, 23}, {"H SO", "2", 16, 26}};  // behind, in a blank
    for (const auto& c : cases) {
        g_open.document.elements().clear();
        g_open.selection = {add("Name", 10, 5)};
        add(c.large, 10, 18);  // as high as 13 units
        const int small = add(c.small, c.left, c.top);
        g_open.document.elements()[small].set_letter_height(-20);
        for (const int dots : {70, 20, 40}) {
            EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(-dots); }));
            const Elements& texts = g_open.document.elements();
            EXPECT_EQ(texts[small].top - texts[small - 1].top, c.top - 18) << c.large << ", " << dots;
        }
    }
}

TEST_F(TextChanges, AnEmptyLineStaysOneInLargerLetters)
{
    text_measure_by(half_as_wide_as_high);
    g_open.selection = {add("Astoria", 10, 5), add("Am Markt", 10, 30), add("Ulm", 10, 43)};  // lines of 13 units
    for (const int dots : {70, 40}) {
        EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(-dots); }));
        const Elements& lines = g_open.document.elements();
        EXPECT_NEAR(lines[1].top - lines[0].top, 2 * dots / dots_per_unit, 2) << dots;
        EXPECT_NEAR(lines[2].top - lines[1].top, dots / dots_per_unit, 2) << dots;
    }
}

TEST_F(TextChanges, SomeOfTheLinesOnALabelKeepTheirGapsInAnotherSize)
{
    text_measure_by(half_as_wide_as_high);
    g_open.selection = {add("Vorname", 10, 5), add("Nachname", 10, 25)};  // lines of 13 units
    add("Instrument", 10, 45), add("Zimmer", 10, 65);
    const auto gaps = [] {
        std::vector<int> gaps;
        const Elements& lines = g_open.document.elements();
        for (int i = 1; i < 4; ++i)
            gaps.push_back(geo_get_exact_box(g_open.scene(), lines[i]).top -
                           geo_get_exact_box(g_open.scene(), lines[i - 1]).bottom);
        return gaps;
    };
    const std::vector<int> before = gaps();
    for (const int dots : {70, 20}) {
        EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(-dots); }));
        for (int i = 0; i < 3; ++i)
            EXPECT_NEAR(gaps()[i], before[i], 1) << dots << ", " << i;
    }
}

TEST_F(TextChanges, SmallerLettersPullNothingOverALineNorFromWhereItWasClicked)
{
    text_measure_by(half_as_wide_as_high);
    const auto lower_place = [](int top, bool is_ruled) {
        g_open.document.elements().clear();
        g_open.selection = {add("Wolle", 10, 5)};  // 13 units high
        const int lower = add("Nicht bleichen", 10, top);
        if (is_ruled) {
            ElementRecord rule;
            rule.kind = ElementKind::shape;
            rule.move_to({10, 24}), rule.set_ends({10, 24}, {90, 24}), rule.set_pen_width(1);
            g_open.document.elements().push_back(rule);
        }
        EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-20); }));
        return g_open.document.elements()[lower].top;
    };
    EXPECT_LT(lower_place(31, false), 30) << "an empty line is between them";
    EXPECT_EQ(lower_place(31, true), 31);
    EXPECT_EQ(lower_place(35, false), 35);
}

TEST_F(TextChanges, SmallerLettersOfOneLabelLeaveItsNumberInLineWithTheOthers)
{
    text_measure_by(half_as_wide_as_high);
    g_open.document.labels.resize(3);
    g_open.selection = {add("Sternwarte", 10, 5)};
    const int number = add("Besucher 01", 10, 18);
    g_open.document.elements()[number].kind = ElementKind::running_number;
    g_open.document.elements()[number].series_count = 3;
    for (const int label : {1, 2})
        g_open.document.labels[label].elements = {g_open.document.elements()[number]};
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-20); }));
    EXPECT_EQ(g_open.document.elements()[number].top, 18);
}

TEST_F(TextChanges, LinesStayCloseWhenOneOfThemGetsAnotherSize)
{
    text_measure_by(half_as_wide_as_high);
    add("Weingut", 10, 5), add("Rebenhof", 10, 18), add("Ulm", 10, 31);  // lines of 13 units
    const Document before = g_open.document;
    for (const int changed : {0, 1})
        for (const int dots : {20, 70}) {
            g_open.document = before, g_open.selection = {changed};
            EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(-dots); }));
            const Elements& lines = g_open.document.elements();
            for (const int above : {0, 1})
                EXPECT_NEAR(lines[above + 1].top - lines[above].top, above == changed ? dots / dots_per_unit : 13, 1)
                    << changed << ", " << dots;
        }
}

TEST_F(TextChanges, SmallerLettersBringUpOnlyLinesTypedBelowThem)
{
    text_measure_by(half_as_wide_as_high);
    const struct {
        const char* above;
        int left;
        bool is_followed;
    } cases[] = {{"Halle", 10, true}, {"Halle", 25, false}, {"", 12, false}, {"", 25, false}};
    for (const auto& c : cases) {
        g_open.document.elements().clear();
        const int below = add("Kanzel 7", 10, 40);
        g_open.selection = {add(c.above, c.left, 5)};
        g_open.document.elements().back().set_letter_height(-100);  // 32 units
        EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-60); }));
        EXPECT_NEAR(g_open.document.elements()[below].top, c.is_followed ? 27 : 40, 1) << c.above << ", " << c.left;
    }
}

TEST_F(TextChanges, NewTextsLookLikeThoseThatWereChangedTogetherUnlessTheseDiffer)
{
    const LOGFONTA font = g_text_font;
    g_open.selection = {add("Anna", 10, 5), add("Ulm", 10, 25)};
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-60); }));
    EXPECT_EQ(text_new_element("").letter_height(), -60);
    g_open.document.elements()[0].set_letter_height(-90);
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_face("Courier New", 0); }));
    EXPECT_EQ(text_new_element("").letter_height(), -60);
    g_text_font = font;
}

TEST_F(TextChanges, AnEmptyLineIsThereAgainAfterLargerLettersOfAnotherDay)
{
    text_measure_by(half_as_wide_as_high);
    g_open.selection = {add("Kern", 10, 5)};
    add("Am Markt", 10, 18), add("Ulm", 10, 44);  // lines of 13 units
    for (const int dots : {60, 40}) {
        EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(-dots); }));
        const Elements& lines = g_open.document.elements();
        EXPECT_NEAR(lines[1].top, 5 + dots / dots_per_unit, 1) << dots;
        EXPECT_EQ(lines[2].top - lines[1].top, 26) << dots;
        add("neu", 100, 80);
    }
}

TEST_F(TextChanges, ALineFarBelowATitleStaysWhenItsLettersGetSmaller)
{
    text_measure_by(half_as_wide_as_high);
    g_open.selection = {add("Kern", 10, 5)};
    g_open.document.elements().back().font_height = -80;  // 25 units
    const int date = add("Ulm, im Mai", 10, 60);
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-40); }));
    EXPECT_EQ(g_open.document.elements()[date].top, 60);
}

TEST_F(TextChanges, LinesBelowLargerLettersOfAnotherDayEndWhereTheyWereWhetherTheyMadeRoomOrNot)
{
    text_measure_by(ten_dots_wide);
    const struct {
        int angle;
        LabelPoint name;
        POINT down;
        int filling;  // what is left of the label, dots
    } directions[] = {{0, {10, 5}, {0, 1}, 280},
                      {90, {5, 100}, {1, 0}, 520},
                      {180, {150, 108}, {0, -1}, 280},
                      {270, {184, 10}, {-1, 0}, 520}};
    for (const auto& [angle, name, down, filling] : directions)
        for (const auto& [distance, dots] : {std::pair(14, 40), {12, 40}, {14, filling}}) {  // lines of 13 units
            g_open.document.elements().clear();
            g_open.selection = {add("Zimtsterne", name.x, name.y, angle)};
            const int below = add("Mehl", name.x + distance * down.x, name.y + distance * down.y, angle);
            g_open.document.elements()[below].font_height = -dots;
            const ElementRecord before = g_open.document.elements()[below];
            const auto way = [&] {
                const ElementRecord& now = g_open.document.elements()[below];
                return (now.left - before.left) * down.x + (now.top - before.top) * down.y;
            };
            EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-100); }));
            EXPECT_NEAR(way(), dots == filling ? 0 : 60 / dots_per_unit, 2) << angle << ", " << distance;
            for (const int smaller : {50, 40}) {
                g_open.document.elements()[below].text += "!";
                EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& t) { t.set_letter_height(-smaller); }));
            }
            EXPECT_NEAR(way(), 0, 2) << angle << ", " << distance << ", " << dots;  // the gap may close
        }
}

TEST_F(TextChanges, ALineThatHadRoomBelowLargerLettersStaysWhenTheseGetSmallerAfterSaving)
{
    text_measure_by(half_as_wide_as_high);
    g_open.selection = {add("Name", 10, 5)};
    const int club = add("Verein", 10, 41);
    for (const int dots : {100, 60}) {
        EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(-dots); }));
        EXPECT_EQ(g_open.document.elements()[club].top, 41) << dots;
        g_open.document.zoom_percent += 50;  // which saving also sets
    }
}

TEST_F(TextChanges, ALargeNumberOnlyMakesRoomForWordsThatWouldRunIntoItsDigits)
{
    text_measure_by(half_as_wide_as_high);
    for (const auto& [top, is_level] : {std::pair(20, false), {50, true}}) {
        g_open.document.elements().clear();
        const int number = add("1", 100, 25);
        g_open.document.elements()[number].font_height = -250;  // 80 units, of which the upper 13 are white
        g_open.selection = {add("Brett", 10, top)};
        EXPECT_TRUE(text_replace_selected(nullptr, "Brett Nummer 12", TextAnchor::start));
        EXPECT_EQ(g_open.document.elements()[number].left > 100, is_level) << top;
        EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-60); }));
        EXPECT_EQ(g_open.document.elements()[number].top, 25);
    }
}

TEST_F(TextChanges, ANumberStaysOnItsStarWhenATitleThatRanIntoItGetsSmaller)
{
    text_measure_by(half_as_wide_as_high);
    const int number = add("1", 85, 52);
    add_frame({60, 30}, {120, 90});
    g_open.selection = {add("MONDSTEIN", 62, 28)};
    ElementRecord& title = g_open.document.elements().back();
    title.font_height = -70;
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-20); }));
    EXPECT_EQ(g_open.document.elements()[number].top, 52);
}

TEST_F(TextChanges, GapsGoBeforeLinesRunOverEachOther)
{
    text_measure_by(half_as_wide_as_high);
    g_open.selection = {add("Anna", 10, 5), add("Kolb", 10, 25), add("Ulm", 10, 45)};  // of 113 units
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-110); }));
    const Elements& lines = g_open.document.elements();
    for (const int line : {1, 2})
        EXPECT_GE(lines[line].top - lines[line - 1].top, 110 / dots_per_unit - 1);
}

TEST_F(TextChanges, WhatStandsBesideALongerTextKeepsItsDistance)
{
    text_measure_by(half_as_wide_as_high);
    for (const int angle : {0, 90}) {
        g_open.document.elements().clear();
        const int name = add("Pult", 10, 100, angle), price = angle == 0 ? add("1", 40, 100) : add("1", 10, 70, 90);
        const Document before = g_open.document;
        const auto distance = [&] {
            const Elements& elements = g_open.document.elements();
            return std::hypot(elements[price].left - elements[name].left, elements[price].top - elements[name].top);
        };
        const auto set_height = [](int dots) {
            return text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(-dots); });
        };
        g_open.selection = {name};
        EXPECT_TRUE(set_height(60));
        EXPECT_NEAR(distance(), 4 * 30 / dots_per_unit + 6, 2) << angle;
        EXPECT_TRUE(set_height(40));
        EXPECT_EQ(g_open.document, before);
    }
}

TEST_F(TextChanges, WhatStandsBesideAShorterTextFollowsUnlessOtherLabelsKeepTheLongerOne)
{
    text_measure_by(half_as_wide_as_high);
    const int name = add("Lavendel", 10, 50), weight = add("95 g", 70, 50);
    const Document before = g_open.document;
    for (const bool has_series : {false, true}) {
        g_open.document = before;
        if (has_series)
            g_open.document.elements()[add("1", 10, 5)].kind = ElementKind::running_number;
        g_open.selection = {name};
        EXPECT_TRUE(text_replace_selected(nullptr, "Salz", TextAnchor::start));
        EXPECT_EQ(g_open.document.elements()[weight].left == 70, has_series);
        EXPECT_TRUE(text_replace_selected(nullptr, "Ringelblume", TextAnchor::start));
        EXPECT_GT(g_open.document.elements()[weight].left, 70) << "a longer one needs its room on each label";
    }
}

TEST_F(TextChanges, PricesStayBelowEachOtherWhenANameBesideThemGrows)
{
    text_measure_by(half_as_wide_as_high);
    g_open.selection = {add("Honig", 10, 5)};
    const int below = add("Wachs", 10, 16), first = add("3,90", 60, 5), second = add("12,50", 60, 16);  // as typed
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-80); }));
    const Elements& elements = g_open.document.elements();
    EXPECT_GE(elements[first].left, 10 + 5 * 40 / dots_per_unit - 1);
    EXPECT_EQ(elements[second].left, elements[first].left);
    EXPECT_EQ(elements[below].left, 10);
}

TEST_F(TextChanges, ValuesBelowEachOtherStayWhenTheirCaptionsGetSmaller)
{
    text_measure_by(half_as_wide_as_high);
    g_open.selection = {add("Profil", 5, 5), add("Gewicht kg", 5, 35)};  // the second one runs into its value
    for (const int caption : g_open.selection)
        g_open.document.elements()[caption].set_letter_height(-80);
    const Selection values = {add("HEA 100", 84, 5), add("16,7", 84, 35), add("A 17", 84, 65)};
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-40); }));
    for (const int value : values)
        EXPECT_EQ(g_open.document.elements()[value].left, 84);
}

TEST_F(TextChanges, LargerTextsBesideEachOtherMoveThoseBelowNoFartherThanTheyGrow)
{
    text_measure_by(half_as_wide_as_high);
    g_open.selection = {add("Honig", 10, 5), add("250 g", 46, 5)};
    const int price = add("3,90", 47, 25),
              maker = add("Imkerei", 37, 45);  // in the middle below a price that begins where a weight stands above
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-60); }));
    const Elements& elements = g_open.document.elements();
    EXPECT_GE(elements[1].left, 10 + 5 * 30 / dots_per_unit);
    EXPECT_EQ(elements[price].left - elements[1].left, 1);
    EXPECT_EQ(elements[maker].left, 37);
    for (const int line : {price, maker})
        EXPECT_NEAR(elements[line].top, (line == price ? 25 : 45) + 20 / dots_per_unit, 1);
}

TEST_F(TextChanges, ALineTypedIntoAnEmptyOneLeavesTheOthers)
{
    text_measure_by(ten_dots_wide);
    const int name = add("Hans Kolb", 10, 5), town = add("Kassel", 10, 31);
    const Elements before = g_open.document.elements();
    EXPECT_TRUE(geo_make_room_for_line(g_open.document, g_open.view, add("Am Berg 1", 10, 18), 18));
    for (const int line : {name, town})
        EXPECT_EQ(g_open.document.elements()[line], before[line]);
}

TEST_F(TextChanges, LinesOfAGroupStandBelowEachOtherWhateverTheirSize)
{
    text_measure_by(half_as_wide_as_high);
    g_open.selection = {add("Anna Kolb", 10, 5), add("Am Ring 7", 10, 18), add("Ulm", 10, 31)};
    geo_group_elements(g_open.document.elements(), g_open.selection);
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-80); }));
    const Elements& lines = g_open.document.elements();
    for (const int line : {1, 2}) {
        EXPECT_NEAR(lines[line].top - lines[line - 1].top, 80 / dots_per_unit, 2);
        EXPECT_TRUE(geo_share_group(lines[line], lines[0]));
    }
}

TEST_F(TextChanges, TurnedLinesStandBesideEachOtherWhateverTheirSize)
{
    text_measure_by(ten_dots_wide);
    struct Case {
        int angle;
        LabelPoint first, second;
    };
    for (const auto& [angle, first, second] :
         {Case{90, {60, 80}, {73, 80}}, Case{180, {90, 90}, {90, 77}}, Case{270, {120, 20}, {107, 20}}})
        for (const bool both : {true, false}) {
            g_open.document.elements().clear();
            g_open.selection = {add("Akten", first.x, first.y, angle), add("2026", second.x, second.y, angle)};
            g_open.selection.resize(both ? 2 : 1);
            EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-80); }));
            const Elements& lines = g_open.document.elements();
            EXPECT_NEAR(std::hypot(lines[1].left - lines[0].left, lines[1].top - lines[0].top), 80 / dots_per_unit, 2)
                << angle << " " << both;
        }
}

TEST_F(TextChanges, ABowAtTheTopMakesRoomForLargerLetters)
{
    text_measure_by(half_as_wide_as_high);
    const int index = add("ABCDEFGH", 30, 30);
    ElementRecord& bow = g_open.document.elements()[index];
    bow.arc_amount = 1, bow.arc_radius = bow.arc_extra = 20;
    ASSERT_TRUE(geo_bring_onto_label(g_open.scene(), bow));
    const int top = bow.top = bow.top - geo_get_seen_place(g_open.scene(), bow).y;
    g_open.selection = {index};
    const auto set_height = [](int dots) { return [dots](ElementRecord& text) { text.font_height = -dots; }; };
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.underline = true; }));
    EXPECT_EQ(g_open.document.elements()[index].top, top) << "nothing needs more room";
    EXPECT_TRUE(text_change_targets(nullptr, set_height(60)));
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), g_open.document.elements()[index]));
    EXPECT_FALSE(text_change_targets(nullptr, set_height(600))) << "no place has room for it";
}

TEST_F(TextChanges, ANumberStaysInItsCircleWhenTheTitleAboveGrows)
{
    text_measure_by(ten_dots_wide);
    const int title = add("Krug mit Henkel aus dem Westerwald", 10, 5), place = add("Krumau", 10, 20);
    const int number = add("12", 90, 33);
    add_frame({80, 25}, {110, 55});
    Elements& elements = g_open.document.elements();
    geo_group_elements(elements, std::vector{place, add_frame({50, 22}, {54, 26})});
    const int beside_place = elements.back().first_end().y - elements[place].top;
    const auto top = [](int text) { return g_open.document.elements()[text].top; };
    for (const Selection& larger : {Selection{title}, Selection{number, place, title}}) {
        g_open.selection = larger;
        const int old_place = top(place);
        EXPECT_TRUE(
            text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(text.font_height - 15); }));
        EXPECT_GT(top(place), old_place);
        EXPECT_EQ(g_open.document.elements().back().first_end().y - top(place), beside_place) << "they are a group";
        EXPECT_EQ(top(number), 33);
    }
}

TEST_F(TextChanges, LinesBelowABandOnlyMakeRoomForTheTitleOnIt)
{
    text_measure_by(ten_dots_wide);
    const int title = add("Imkerei", 10, 5), honey = add("Honig", 10, 20);
    add_frame({2, 2}, {110, 19});
    g_open.selection = {title};
    const auto top_with = [=](int dots) {
        EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(-dots); }));
        return g_open.document.elements()[honey].top;
    };
    EXPECT_EQ(top_with(20), 20) << "not on the band";
    EXPECT_GE(top_with(80), 5 + 80 / dots_per_unit - 1);
}

TEST_F(TextChanges, AFixedFrameStaysWhenItsTextMakesRoom)
{
    text_measure_by(ten_dots_wide);
    g_open.selection = {add("Imkerei", 10, 5)};
    const int honey = add("Honig", 10, 20), frame = add_frame({5, 18}, {60, 35});
    g_open.document.elements()[frame].set_state(state_locked, true);
    const ElementRecord before = g_open.document.elements()[frame];
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-100); }));
    EXPECT_GE(g_open.document.elements()[honey].top, 5 + 100 / dots_per_unit - 1);
    EXPECT_EQ(g_open.document.elements()[frame], before);
}

TEST_F(TextChanges, AFrameStaysRoundTheTextThatOutgrowsIt)
{
    text_measure_by(ten_dots_wide);
    const int kind = add("Honig", 10, 82), weight = add("500 g", 10, 96), frame = add_frame({2, 80}, {110, 111});
    const ElementRecord before = g_open.document.elements()[frame];
    g_open.selection = {weight};
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-70); }));
    EXPECT_LT(g_open.document.elements()[kind].top, 82);
    EXPECT_EQ(g_open.document.elements()[frame], before);
}

TEST_F(TextChanges, ATitleThatGetsWiderAlsoMovesWhatStandsInTheNextColumn)
{
    text_measure_by(half_as_wide_as_high);
    g_open.selection = {add("Honig", 10, 5)};
    const int price = add("3,90", 60, 20);
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-100); }));
    EXPECT_GE(g_open.document.elements()[price].top, 5 + 100 / dots_per_unit - 1);
}

TEST_F(TextChanges, LinesInAFrameStayInItWhileItHasRoom)
{
    text_measure_by(ten_dots_wide);
    g_open.selection = {add("Zutaten", 10, 30), add("Honig", 10, 45)};
    const int frame = add_frame({2, 10}, {110, 62});
    g_open.selection.push_back(add("9", 130, 8));
    add_frame({125, 8}, {150, 22});  // which the price outgrows
    const ElementRecord frame_before = g_open.document.elements()[frame];
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-60); }));
    const Elements& elements = g_open.document.elements();
    EXPECT_EQ(elements[frame], frame_before);
    const int height = static_cast<int>(60 / dots_per_unit);
    EXPECT_GE(elements[0].top, 10);
    EXPECT_GE(elements[1].top, elements[0].top + height);
    EXPECT_LE(elements[1].top + height, 62);
}

TEST_F(TextChanges, ALineThatIsAddedMovesThoseBelowWithTheirFrameWhateverStandsBeside)
{
    text_measure_by(ten_dots_wide);
    add("Imkerei", 10, 5);
    const int street = add("Am Berg 1", 10, 18), town = add("Kassel", 10, 31), honey = add("Honig", 10, 50);
    const int frame = add_frame({5, 48}, {60, 65});
    add("3,90", 90, 17);
    g_open.document.elements().back().font_height = -150;
    const Elements before = g_open.document.elements();
    const int added = add("Hans Kolb", 10, 18);
    EXPECT_TRUE(geo_make_room_for_line(g_open.document, g_open.view, added, 18));
    const auto way = [&](int element) { return g_open.document.elements()[element].top - before[element].top; };
    for (const int line : {street, town})
        EXPECT_NEAR(way(line), 13, 1);
    EXPECT_GE(before[honey].top + way(honey), before[town].top + way(town) + 12);
    EXPECT_EQ(g_open.document.elements()[frame].first_end().y - before[frame].first_end().y, way(honey));
}

TEST_F(TextChanges, LinesInTheMiddleStayThereAndLeftAlignedOnesKeepTheirStart)
{
    text_measure_by(half_as_wide_as_high);
    for (const int orientation : {0, 90}) {
        g_open.document.elements().clear();
        g_open.view.orientation = orientation;
        const int turned_back = orientation;  // so that all lines are read level
        const Selection centred = {add("Anna", 20, 20, turned_back), add("Jörg", 30, 40, turned_back)};
        const Selection aligned = {add("Käse", 30, 60, turned_back), add("Brot und", 30, 80, turned_back)};
        geo_centre_selection(g_open.document, g_open.view, centred, SeenAxis::horizontal);
        geo_centre_selection(g_open.document, g_open.view, {aligned[1]}, SeenAxis::horizontal);
        const auto box = [](int index) {
            return geo_get_element_view_box(g_open.scene(), g_open.document.elements()[index]);
        };
        const LONG middle = g_open.view.shown_width_px(), start = box(aligned[1]).left;
        ElementRecord& other = g_open.document.elements()[aligned[0]];
        (orientation == 0 ? other.left : other.top) = (orientation == 0 ? g_open.document.elements()[aligned[1]].left
                                                                        : g_open.document.elements()[aligned[1]].top);
        ASSERT_NEAR(box(aligned[0]).left, start, 1);
        g_open.selection = {centred[0], centred[1], aligned[0], aligned[1]};
        for (const int dots : {30, 44}) {
            EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.font_height = -dots; }));
            for (const int text : centred)
                EXPECT_NEAR(box(text).left + box(text).right, middle, 3) << orientation << " " << dots;
            for (const int text : aligned)
                EXPECT_NEAR(box(text).left, start, 1) << orientation << " " << dots;
        }
    }
}

TEST_F(TextChanges, WhatIsAppendedToALineInTheMiddleLeavesItThereUnlessTheUserSaysWhatStays)
{
    const int name = add("Weingut", 20, 20);
    const auto box = [&] { return geo_get_exact_box(g_open.scene(), g_open.document.elements()[name]); };
    const LONG width = g_open.view.label_width_px;
    geo_centre_selection(g_open.document, g_open.view, {name}, SeenAxis::horizontal);
    g_open.selection = {name};
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.text += " Kolb"; }));
    EXPECT_NEAR(box().left + box().right, width, 3);
    const RECT before = box();
    EXPECT_TRUE(text_replace_selected(nullptr, "Weingut", TextAnchor::start));
    EXPECT_EQ(box().left, before.left);
    geo_centre_selection(g_open.document, g_open.view, {name}, SeenAxis::horizontal);
    const LONG end = box().right;
    EXPECT_TRUE(text_replace_selected(nullptr, "Gut", TextAnchor::end));
    EXPECT_NEAR(box().right, end, 1);
}

TEST_F(TextChanges, LetteringInTheMiddleStaysThereInBothDirections)
{
    text_measure_by(half_as_wide_as_high);
    for (const int angle : {0, 90}) {  // on a door plate and on a spine
        g_open.document.elements().clear();
        const int title = add("Akten", 90, 100, angle);
        g_open.selection = {title};
        for (const SeenAxis axis : {SeenAxis::horizontal, SeenAxis::vertical})
            geo_centre_selection(g_open.document, g_open.view, {title}, axis);
        for (const int height : {60, 24}) {
            EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(-height); }));
            const RECT box = geo_get_exact_box(g_open.scene(), g_open.document.elements()[title]);
            EXPECT_NEAR(box.left + box.right, g_open.view.label_width_px, 3) << angle << " " << height;
            EXPECT_NEAR(box.top + box.bottom, g_open.view.label_height_px, 3) << angle << " " << height;
        }
    }
}

TEST_F(TextChanges, LinesThatMoveBackFromTheEdgeStillBeginAtOnePlace)
{
    text_measure_by(half_as_wide_as_high);
    const Selection lines = {add("Rathaus Musterstadt", 30, 5), add("Interview Kolb 29.", 30, 25)};
    g_open.selection = lines;
    const auto left = [&](int line) { return g_open.document.elements()[lines[line]].left; };
    for (const int dots : {56, 40}) {
        EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.font_height = -dots; }));
        EXPECT_EQ(left(0) < 30, dots == 56) << "only while it has no room there";
        EXPECT_EQ(left(0), left(1));
    }
}

TEST_F(TextChanges, LargerLettersLeaveAHelpLineWithoutRoomForThem)
{
    text_measure_by(half_as_wide_as_high);
    g_open.document.help_lines = {{.position = 15, .start = 30, .length = 15}};
    g_open.selection = {add("Preis", 113, 40)};
    ElementRecord& price = g_open.document.elements()[0];
    price.help_line_align = on_help_line | on_help_line_only | at_line_start;
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-200); }));
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), g_open.document.elements()[0]));
}

TEST_F(TextChanges, LettersOfAnotherSizeStandOnTheSameCircle)
{
    text_measure_by([](const LOGFONTA& font) {
        FontMetrics metrics;
        metrics.widths.fill(-font.lfHeight / 4), metrics.cell_height = -font.lfHeight;
        return metrics;
    });
    const int index = add("ABCDEFGH", 50, 60);
    const auto bow = [&]() -> ElementRecord& { return g_open.document.elements()[index]; };
    bow().arc_amount = 1, bow().arc_radius = bow().arc_extra = 30;
    text_set_arc_middle(bow(), 90);
    const POINT centre = geo_get_arc_centre(g_open.scene(), bow());
    g_open.selection = {add("A & J", 40, 10), index};  // initials within it
    for (const int dots : {80, 20}) {
        EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.font_height = -dots; }));
        EXPECT_NEAR(geo_get_arc_centre(g_open.scene(), bow()).x, centre.x, 1) << dots;
        EXPECT_EQ(geo_get_arc_centre(g_open.scene(), bow()).y, centre.y) << dots;
    }
}

TEST_F(TextChanges, CentredPairsOfFieldsGrowToBothSides)
{
    g_open.selection = {add("AB", 0, 10), add("ABCDEFGHIJ", 0, 10)};  // 104 of 189 units with the gap
    for (const int index : g_open.selection) {
        ElementRecord& field = g_open.document.elements()[index];
        field.kind = ElementKind::db_field, field.ref_a = field_centred;
        field.set_state(state_centred, true);
        field.pair_index = index + 1, field.partner = 1 - index;
    }
    geo_settle_elements(g_open.document, g_open.document.elements());
    EXPECT_FALSE(text_change_targets(nullptr, [](ElementRecord& text) { text.letter_spacing = 30; }));
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.letter_spacing = 20; }));
}

// What is italic or struck out in a text says of a barcode which characters it has.
TEST_F(TextChanges, PassOverTheBarcodesOfASeries)
{
    const int text = add("AB", 0, 10), barcode = add("12", 0, 40);
    Elements& elements = g_open.document.elements();
    elements[barcode].kind = ElementKind::running_number, elements[barcode].sub_kind = series_code39;
    elements[barcode].strike_out = true;
    g_open.selection = {text, barcode};
    EXPECT_EQ(text_common([](const ElementRecord& element) { return element.strike_out; }), false);
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& element) { element.italic = true; }));
    EXPECT_TRUE(g_open.document.elements()[text].italic);
    EXPECT_FALSE(g_open.document.elements()[barcode].italic);

    color_apply_to_selection(RGB(255, 0, 0), Elements(g_open.document.elements()));
    EXPECT_EQ(g_open.document.elements()[text].color, RGB(255, 0, 0));
    EXPECT_EQ(g_open.document.elements()[barcode].color, 0u);
}

TEST_F(TextChanges, BowsKeepWhatTheUserSays)
{
    ElementRecord bow = g_open.document.elements()[add("ABCDEF", 30, 30)];
    bow.arc_amount = 1, bow.arc_radius = bow.arc_extra = 60;
    for (const bool is_lower : {false, true}) {
        bow.set_style(style_arc_other_side, is_lower);
        text_set_arc_middle(bow, is_lower ? 270 : 90);
        const auto end = [](const ElementRecord& text) { return 2 * text_arc_middle(text) - text.angle; };
        const auto changed = [&](TextAnchor anchor) {
            ElementRecord shorter = bow;
            text_replace(shorter, "ABC", anchor);
            return shorter;
        };
        EXPECT_EQ(changed(TextAnchor::start).angle, bow.angle);
        EXPECT_NEAR(text_arc_middle(changed(TextAnchor::middle)), text_arc_middle(bow), 1);
        EXPECT_NEAR(end(changed(TextAnchor::end)), end(bow), 1);
    }
}
