#include "canvas/label_change.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <utility>

#include "barcode/series.h"
#include "canvas/element_commands.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "geometry/fixed_font.h"
#include "geometry/quarter_turn.h"
#include "geometry/sample_label.h"
#include "kits/imaging/dib.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui.h"
#include "work_surface.h"

// A sheet of four labels with a series on each, and a block on the help line of the first
class LabelChanges : public testing::Test {
protected:
    LabelChanges()
    {
        ElementRecord number = element_at(ElementKind::running_number, 10, 10, 40, 20);
        number.link_number = 7;
        Document& document = g_open.document;
        for (LabelPosition& label : document.labels) {
            label.elements = {number};
            number.group_number += 3;  // groups are numbered on each label
        }
        HelpLine line;
        line.start = 5, line.position = 30, line.length = 60;
        document.help_lines = {line};
        ElementRecord block = element_at(ElementKind::barcode, 100, 20, 40, 20);
        block.help_line_align = on_help_line | on_help_line_only;
        document.elements().push_back(block);
        change_label([](Document& d) { d.elements()[1].box_width = 44; });
        undo_clear_all();
        g_open.modified = false;
        opened = document;
    }

    static ElementRecord& on_label(int label) { return g_open.document.labels[label].elements[0]; }

    FixedFont font;
    Answers answers;
    WorkSurface surface;
    Document opened;
};

TEST_F(LabelChanges, ReachTheWholeSeriesAndWhatHangsOnHelpLines)
{
    const int bottom = surface.box(1).bottom;
    change_label([](Document& document) {
        document.elements()[0].color = 5;
        document.elements()[1].box_height = 30;
    });
    for (int label = 0; label < 4; ++label) {
        EXPECT_EQ(on_label(label).color, 5u);
        EXPECT_EQ(on_label(label).group_number, 3 * label);
    }
    EXPECT_EQ(surface.box(1).bottom, bottom);
    EXPECT_TRUE(g_open.modified);
    EXPECT_EQ(undo_step_count(), 1);
    undo_step_back();
    EXPECT_EQ(g_open.document, opened);
}

// Else it would stand elsewhere than on the other labels, and these would no longer follow it.
TEST_F(LabelChanges, PutWhatIsKeptCentredInTheMiddleOfAllLabels)
{
    ElementRecord block = element_at(ElementKind::barcode, 100, 20, 40, 20);
    block.set_state(state_centred, true);
    for (LabelPosition& label : g_open.document.labels)
        label.elements = {label.elements[0], block};
    const auto move = [](Elements& elements) { elements[1].move_to({elements[1].left + 30, 40}); };
    const std::function<void(Document&)> changes[] = {
        [=](Document& document) { move(document.elements()); },
        [=](Document& document) { std::ranges::for_each(document.labels, move, &LabelPosition::elements); },
        [](Document& document) { document.elements()[1].color = 5; },
    };
    for (const auto& change : changes) {
        change_label(change);
        const int middle = (surface.box(1).left + surface.box(1).right) / 2;
        EXPECT_NEAR(middle, g_open.view.label_width_px / 2, 1);
        for (const LabelPosition& label : g_open.document.labels)
            EXPECT_EQ(label.elements[1], g_open.document.elements()[1]);
    }
}

// A telephone number on all keys of two houses. What looks the same there but was typed by itself stays.
TEST_F(LabelChanges, ReachCopiesBesideOtherSeriesToo)
{
    ElementRecord phone = element_at(ElementKind::text, 10, 60);
    phone.text = "Tel. 0351", phone.origin = 12;
    auto& labels = g_open.document.labels;
    for (int label = 0; label < 4; ++label) {
        labels[label].elements = {on_label(label), phone};
        labels[label].elements[0].link_number = label < 2 ? 7 : 8;
    }
    labels[3].elements[1].origin = 0;
    change_label([](Document& document) { document.elements()[1].set_font_weight(FW_BOLD); });
    for (int label = 0; label < 4; ++label)
        EXPECT_EQ(labels[label].elements[1].font_weight() == FW_BOLD, label < 3) << label;

    const auto move_all = [](Document& document) {
        for (ElementRecord& element : document.elements())
            element.top += 5;
    };
    const Elements other_house = labels[2].elements;
    change_label(move_all);
    EXPECT_EQ(labels[1].elements[1].top, 65);
    EXPECT_EQ(labels[2].elements, other_house) << "a number moved along with the telephone is not on that one";

    // The same after a series was split: they keep their words and numbers, and else are one drawing.
    labels[0].elements[0].sub_kind = labels[1].elements[0].sub_kind = sub_kind_number_as_text;
    for (int label : {2, 3}) {
        labels[label].elements = labels[0].elements;
        labels[label].elements[0].link_number = 8, labels[label].elements[0].text = "Haus 4";
    }
    change_label(move_all);
    change_label([](Document& document) { document.elements()[0].set_font_weight(FW_BOLD); });
    for (const int label : {2, 3}) {
        const Elements& elements = labels[label].elements;
        EXPECT_EQ(elements[1], labels[0].elements[1]);
        EXPECT_EQ(elements[0].text, "Haus 4");
        EXPECT_EQ(elements[0].link_number, 8);
        EXPECT_EQ(elements[0].top, labels[0].elements[0].top);
        EXPECT_EQ(elements[0].font_weight(), FW_BOLD);
    }
    const auto set_weight = [](int weight) {
        change_label([=](Document& document) { document.elements()[0].set_font_weight(weight); });
    };
    labels[2].elements[0].color = labels[3].elements[0].color = 5;
    set_weight(FW_NORMAL);
    EXPECT_EQ(labels[2].elements[0].font_weight(), FW_NORMAL) << "only its colour is its own";
    EXPECT_EQ(labels[2].elements[0].color, 5u);
    labels[2].elements[0].set_italic(true), labels[3].elements[0].set_italic(true);
    set_weight(FW_BOLD);
    EXPECT_EQ(labels[2].elements[0].font_weight(), FW_NORMAL) << "it has a look of its own now";
}

// Some numbers are to be red. Who goes on choosing colours has said how far they go.
TEST_F(LabelChanges, OfColorOnALaterLabelMayBeMeantFromThereOn)
{
    const std::string question = fill_in(txt::ganze_serie_aendern, {"\n1 ... 9", "\n3 ... 9"});
    const auto color_label = [](int label, COLORREF color) {
        doc_switch_label(label);
        change_label([=](Document& document) { document.elements()[0].color = color; });
    };
    const auto colors = [] {
        std::vector<COLORREF> all;
        for (int label = 0; label < 4; ++label)
            all.push_back(on_label(label).color);
        return all;
    };
    using Colors = std::vector<COLORREF>;
    const struct {
        Answer answer;
        Colors red, green;  // chosen one after the other on the third label
    } cases[] = {
        {Answer::yes, {5, 5, 5, 5}, {6, 6, 6, 6}},
        {Answer::no, {4, 4, 5, 5}, {4, 4, 6, 6}},
        {Answer::cancel, {4, 4, 4, 4}, {4, 4, 4, 4}},
    };
    for (const auto& [answer, red, green] : cases) {
        for (LabelPosition& label : g_open.document.labels)
            label.elements.clear();
        doc_switch_label(0);
        change_label([](Document& document) {
            ElementRecord number = text_new_element("1");
            number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
            number.set_number("1");
            number.series_step = 1, number.series_count = 9;
            document.elements() = {number, number};  // the second one as a barcode, say
            document.elements()[1].link_number = 1;
            ser_spread_series(document, 0);
            ser_spread_series(document, 1);
        });
        answers.told.clear();
        answers.questions = {answer};
        color_label(0, 4);
        EXPECT_EQ(answers.last(), "");
        color_label(2, 5);
        EXPECT_EQ(answers.last(), question);
        EXPECT_EQ(colors(), red);
        const ElementRecord &before = g_open.document.labels[1].elements[1], &here = g_open.document.elements()[1];
        EXPECT_EQ(ser_is_same_series(before, here), answer != Answer::no) << "what counts along is split with it";

        answers.told.clear();
        if (answer == Answer::cancel)
            answers.questions = {answer};
        color_label(2, 6);
        EXPECT_EQ(answers.last(), answer == Answer::cancel ? question : "");
        EXPECT_EQ(colors(), green);
        change_label([](Document& document) { document.elements()[0].set_font_weight(FW_BOLD); });
        EXPECT_EQ(answers.told.size(), answer == Answer::cancel ? 1u : 0u) << "that is meant for all";
        EXPECT_EQ(on_label(0).font_weight(), FW_BOLD);
    }
}

TEST_F(LabelChanges, CountForANewPictureUnlessItIsThatOfACode)
{
    for (const auto& [kind, steps] : {std::pair(ElementKind::pdf417, 0), {ElementKind::picture, 1}}) {
        g_open.document.elements()[1].kind = kind;
        change_label([](Document& document) { document.elements()[1].bitmap = DibDraft(8, 8, 24).finish(); });
        EXPECT_EQ(undo_step_count(), steps);
    }
}

// Also where they reach only one of the two on another label, as when the corrected one is copied there
TEST_F(LabelChanges, OfABarcodeReachTheOneThatStandsThereUpsideDown)
{
    Document& document = g_open.document;
    const View units = geo_unit_view(document);
    const auto add_turned = [&](Elements& label) {
        ElementRecord turned = label[1];
        geo_turn_half({document, units}, turned);
        label.push_back(turned);
    };
    change_label([&](Document& d) {
        d.elements()[1].set_barcode("EAN 8", "12345670");
        add_turned(d.elements());
    });
    change_label([](Document& d) { d.labels[2].elements = d.elements(); });
    for (const int label : {0, 2}) {
        change_label([&](Document& d) {
            d.labels[label].elements[1].set_barcode("EAN 8", "00000017");
            d.labels[label].elements[1].box_width = 70;
        });
        Elements expected = document.labels[label].elements;
        expected.pop_back();
        add_turned(expected);
        EXPECT_EQ(document.labels[label].elements, expected);
    }
}

TEST_F(LabelChanges, LeaveAloneWhatTheyHaveDoneOnOtherLabelsThemselves)
{
    g_open.document.current_label = 1;
    change_label([](Document& document) {
        document.labels[3].elements[0].color = 5;
        document.labels[2].elements[0].color = 6;
        document.labels[0].elements[0].top = 30;
    });
    EXPECT_EQ(on_label(0).top, 30);
    EXPECT_EQ(on_label(2).color, 6u);
    EXPECT_EQ(on_label(3).color, 5u);
    EXPECT_EQ(on_label(1).top, 30) << "the only one that the change has not reached";
}

TEST_F(LabelChanges, ThatAreRefusedLeaveNothingBehind)
{
    const auto refused = [](Document& document) {
        change_label([](Document& inner) { inner.elements()[0].color = 5; });
        document.elements().emplace_back();
        g_open.selection = {2};
        return false;
    };
    EXPECT_FALSE(change_label(refused));
    EXPECT_EQ(g_open.document, opened);
    EXPECT_TRUE(g_open.selection.empty());
    EXPECT_FALSE(g_open.modified);
    EXPECT_EQ(undo_step_count(), 0);
    change_label([](Document&) {});
    EXPECT_FALSE(g_open.modified);
    EXPECT_EQ(undo_step_count(), 0);
}

TEST_F(LabelChanges, WithinOthersShowAtOnceAndAreOneStepWithThem)
{
    LabelChange dialog;
    const auto set_color = [](COLORREF color) {
        change_label([=](Document& document) { document.elements()[0].color = color; });
    };
    set_color(5);
    EXPECT_EQ(on_label(3).color, 5u);
    EXPECT_FALSE(change_label([&](Document&) { return set_color(6), false; }));
    EXPECT_EQ(on_label(3).color, 5u);
    set_color(7);
    EXPECT_EQ(on_label(3).color, 7u);
    g_open.document.elements()[0].color = 8;
    dialog.keep();
    EXPECT_EQ(on_label(3).color, 8u);
    EXPECT_EQ(undo_step_count(), 1);
    undo_step_back();
    EXPECT_EQ(g_open.document, opened);
}

TEST_F(LabelChanges, TakenBackAndAgainBringNoTextThatHadOnlyBegun)
{
    change_label([](Document& document) { document.elements()[0].color = 5; });
    const Document changed = g_open.document;
    surface.click({300, 180});
    ASSERT_EQ(surface.elements().size(), changed.elements().size() + 1);
    undo_step_back();
    undo_step_forward();
    EXPECT_EQ(g_open.document, changed);
}

TEST_F(LabelChanges, TellWhenAPictureCannotFillItsBanner)
{
    g_open.document.format.label_width = 4000;
    g_open.document.elements().push_back(element_at(ElementKind::picture, 5, 5, 600, 300));
    const auto maximize = [](Document& document) { geo_maximize_element(g_open.scene(), document.elements().back()); };
    change_label(maximize);
    EXPECT_EQ(answers.told.size(), 1u);
    change_label(maximize);
    EXPECT_EQ(answers.told.size(), 1u) << "once is enough";
}
