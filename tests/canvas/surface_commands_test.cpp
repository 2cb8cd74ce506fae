#include <gtest/gtest.h>

#include <array>
#include <utility>

#include "barcode/series.h"
#include "canvas/element_clipboard.h"
#include "canvas/element_commands.h"
#include "canvas/label_change.h"
#include "canvas/label_choice_dialog.h"
#include "canvas/rulers.h"
#include "canvas/selecting.h"
#include "canvas/size_dialogs.h"
#include "canvas/turning.h"
#include "canvas/view_aids.h"
#include "canvas/view_aids_sheet.h"
#include "canvas/work_areas.h"
#include "doc/document_operations.h"
#include "doc/element_kinds.h"
#include "doc/linked_elements.h"
#include "geometry/centring.h"
#include "geometry/fixed_font.h"
#include "geometry/groups.h"
#include "geometry/overhang.h"
#include "geometry/sample_label.h"
#include "render/sheet_picture.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/gdi.h"
#include "support/text.h"
#include "ui.h"
#include "ui/dialog_parts.h"
#include "work_surface.h"

class SurfaceCommands : public testing::Test {
protected:
    static ElementRecord block(int left, int top) { return element_at(ElementKind::barcode, left, top, 40, 20); }
    static Elements& elements() { return g_open.document.elements(); }
    void key(int key) { SendMessageA(g_canvas.canvas, WM_KEYDOWN, key, 1); }

    FixedFont font;
    Answers answers;
    WorkSurface surface;
};

TEST_F(SurfaceCommands, NudgesInARowAreOneStep)
{
    surface.add(block(20, 20));
    const Document before = g_open.document;
    undo_offer_recovery({"gerettet.ds"}, folders.temp);
    canvas_select({0});
    for (int i = 0; i < 30; ++i)
        key(VK_RIGHT);
    key(VK_DOWN);
    EXPECT_EQ(elements()[0].left, 50);
    EXPECT_EQ(elements()[0].top, 21);
    canvas_select({0});
    key(VK_LEFT);
    undo_step_back();
    EXPECT_EQ(g_open.document, before);
    EXPECT_EQ(undo_step_count(), 0);
    undo_offer_recovery({}, folders.temp);
}

TEST_F(SurfaceCommands, NudgesOfOtherElementsAndAfterOtherChangesAreStepsOfTheirOwn)
{
    surface.add(block(20, 20));
    surface.add(block(100, 20));
    canvas_select({0});
    key(VK_RIGHT);
    canvas_select({1});
    key(VK_RIGHT);
    EXPECT_EQ(undo_step_count(), 2);
    undo_take_step(g_open.document);
    g_open.document.background.color = 0;
    key(VK_RIGHT);
    EXPECT_EQ(undo_step_count(), 4);
    undo_step_back();
    EXPECT_EQ(g_open.document.background.color, 0u);

    undo_step_back();
    undo_step_back();
    undo_step_forward();
    canvas_select({1});
    key(VK_DOWN);
    EXPECT_EQ(redo_step_count(), 0) << "what would come back belongs to another state";
}

TEST_F(SurfaceCommands, DeletedSeriesGoesFromAllLabelsAndLockedElementsStay)
{
    ElementRecord number = element_at(ElementKind::running_number, 10, 10, 40, 20);
    number.link_number = 7;
    for (LabelPosition& label : g_open.document.labels)
        label.elements = {number, block(60, 60)};
    elements().push_back(block(100, 20));
    elements().back().set_state(state_locked, true);
    canvas_select({0, 2});
    key(VK_DELETE);
    EXPECT_EQ(elements().size(), 2u);
    for (const LabelPosition& label : g_open.document.labels)
        EXPECT_EQ(label.elements[0].kind, ElementKind::barcode);
    undo_step_back();
    EXPECT_EQ(g_open.document.labels[3].elements.size(), 2u);
}

TEST_F(SurfaceCommands, DeletingASeriesNamesItsLabelsOnAllSheets)
{
    const int on_sheet = static_cast<int>(g_open.document.labels.size()), all = 3 * on_sheet + 1;
    for (const bool is_alone : {true, false}) {
        for (int i = 0; i < on_sheet; ++i) {
            ElementRecord number = element_at(ElementKind::running_number, 10, 10, 40, 20);
            number.link_number = 7, number.series_count = static_cast<int16_t>(all - i);
            g_open.document.labels[i].elements = {number, block(60, 60)};
        }
        canvas_select(is_alone ? Selection{0} : Selection{0, 1});
        key(VK_DELETE);
        EXPECT_EQ(answers.last(), fill_in(txt::ueberall_loeschen, {std::to_string(all)})) << is_alone;
    }
}

TEST_F(SurfaceCommands, AllDeletedOnALabelStaysOnOthersThatHaveSomethingOfTheirOwn)
{
    using Sheet = std::vector<std::string>;  // labels with their texts, a letter each; 1: the series
    const struct {
        Sheet before;
        int label;
        Sheet after;
    } cases[] = {
        {{"1d", "1d", "1d", "1d"}, 2, {"", "", "", ""}},        {{"1d", "1d", "d", "1d"}, 1, {"", "", "d", ""}},
        {{"1dA", "1dB", "1d", "1"}, 1, {"1dA", "", "1d", "1"}}, {{"1dA", "1dB", "1d", "1"}, 2, {"1dA", "1dB", "", "1"}},
        {{"1dA", "1dB", "1d", "1"}, 3, {"dA", "dB", "d", ""}},  // the number alone
    };
    std::vector<LabelPosition>& labels = g_open.document.labels;
    for (const auto& row : cases) {
        for (int label = 0; label < 4; ++label) {
            labels[label].elements.clear();
            for (const char letter : row.before[label]) {
                const auto kind = letter == '1' ? ElementKind::running_number : ElementKind::text;
                labels[label].elements.push_back(element_at(kind, 10, letter));
                labels[label].elements.back().text = letter;
            }
        }
        g_open.document.current_label = row.label;
        canvas_select(canvas_all_elements());
        key(VK_DELETE);
        Sheet after;
        for (const LabelPosition& label : labels) {
            std::string& letters = after.emplace_back();
            for (const ElementRecord& element : label.elements)
                letters += element.text;
        }
        EXPECT_EQ(after, row.after) << &row - cases;
    }
}

TEST_F(SurfaceCommands, OneNumberOfASeriesCanBeDeletedAlone)
{
    const struct {
        int label;
        Answer everywhere;
        std::string after;  // the numbers on the labels
    } cases[] = {{1, Answer::yes, "||||"},
                 {1, Answer::no, "1||3|4|"},
                 {3, Answer::no, "1|2|3||"},
                 {1, Answer::cancel, "1|2|3|4|"}};
    for (const auto& [label, everywhere, after] : cases)
        for (const bool is_beside_text : {false, true}) {
            ElementRecord number = element_at(ElementKind::running_number, 10, 10, 40, 20);
            number.link_number = 7, number.series_count = 4, number.series_step = 1;
            number.set_number("1");
            g_open.document.current_label = 0;
            for (LabelPosition& each : g_open.document.labels)
                each.elements = is_beside_text ? Elements{block(60, 60)} : Elements{};
            elements().push_back(number);
            ser_spread_series(g_open.document, static_cast<int>(elements().size()) - 1);
            g_open.document.current_label = label;
            canvas_select({static_cast<int>(elements().size()) - 1});
            answers.questions = {everywhere};
            key(VK_DELETE);
            std::string numbers;
            for (const LabelPosition& each : g_open.document.labels) {
                for (const ElementRecord& element : each.elements)
                    if (element.kind == ElementKind::running_number)
                        numbers += element.number();
                numbers += '|';
            }
            EXPECT_EQ(numbers, after) << label;
            if (label == 3 && everywhere == Answer::no) {
                EXPECT_EQ(ser_find_in(g_open.document.labels[0].elements, number)->series_count, 3);
            }
        }
}

TEST_F(SurfaceCommands, PairsStayPairsWhenOthersAreDeleted)
{
    ElementRecord first = element_at(ElementKind::db_field, 10, 10), second = element_at(ElementKind::db_field, 80, 10);
    first.pair_index = 1, first.partner = 3;
    second.pair_index = 2, second.partner = 1;
    elements() = {block(10, 60), first, block(60, 60), second, block(110, 60)};
    g_open.selection = {0, 2};
    key(VK_DELETE);
    ASSERT_EQ(elements().size(), 3u);
    EXPECT_EQ(elements()[0].partner, 1);
    EXPECT_EQ(elements()[1].partner, 0);
    EXPECT_EQ(elements()[2].left, 110);
    g_open.selection = {0};
    key(VK_DELETE);
    EXPECT_EQ(elements()[0].pair_index, 0);
}

TEST_F(SurfaceCommands, CopiesArePutDownOnTheLabel)
{
    g_element_clipboard = {{block(10, 10), block(30, 40)}, {10, 10, 70, 60}, {}};
    canvas_set_tool(ToolMode::put_clipboard_down);
    surface.click({5000, 100});  // ends inside the edge
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements()[1].left - elements()[0].left, 20);
    EXPECT_EQ(elements()[0].top, 100);
    EXPECT_LE(surface.box(1).right, g_open.view.shown_width_px());
    EXPECT_EQ(g_open.selection, (Selection{0, 1}));
    undo_step_back();
    ASSERT_TRUE(canvas_paste_at_point({30, 5000}));
    EXPECT_EQ(elements()[0].left, 30);
    EXPECT_LE(surface.box(1).bottom, g_open.view.shown_height_px());
    EXPECT_GE(surface.box(1).bottom, g_open.view.shown_height_px() - 3);

    g_element_clipboard.elements[1].box_width = 5000;
    EXPECT_FALSE(canvas_paste_at_point({10, 10}));
    EXPECT_EQ(answers.last(), ui_string(txt::mindestens_ein_element_passt_nicht_in));
    EXPECT_EQ(elements().size(), 2u);
}

TEST_F(SurfaceCommands, PastedElementsLieAsOnTheLabelThatTheyComeFrom)
{
    surface.add(block(150, 100));
    surface.add(block(200, 140));
    canvas_take_elements(g_open.document, {0, 1});
    ASSERT_TRUE(doc_switch_label(1));
    ASSERT_TRUE(canvas_paste_as_new());
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements()[1].left, 200);
    EXPECT_EQ(elements()[1].top, 140);

    const ElementRecord frame = element_at(ElementKind::barcode, 11, 11, 357, 200),
                        name = element_at(ElementKind::text, 30, 30);
    elements() = {name, element_at(ElementKind::text, 33, 120)};
    g_element_clipboard = {{frame, name}, {11, 11, 368, 211}, {}};
    ASSERT_TRUE(canvas_paste_as_new());
    ASSERT_EQ(elements().size(), 4u);
    EXPECT_EQ(elements()[2].left, 11) << "also on a full label where one of them begins at the same place";
    EXPECT_EQ(elements()[3].top, 30);

    elements().clear();
    g_element_clipboard = {{block(600, 400)}, {600, 400, 640, 420}, {}};  // from a larger label
    ASSERT_TRUE(canvas_paste_as_new());
    ASSERT_TRUE(canvas_paste_as_new());
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), elements()[0]));
    EXPECT_NE(elements()[0].left, elements()[1].left) << "both are seen";
}

TEST_F(SurfaceCommands, CopiesBesideTheirOriginalsStandBelowThemOrALittleAside)
{
    for (const int top : {10, 42})
        surface.add(element_at(ElementKind::text, 150, top));
    canvas_take_elements(g_open.document, {0, 1});
    for (int time = 0; time < 2; ++time)
        ASSERT_TRUE(canvas_paste_as_new());
    ASSERT_EQ(elements().size(), 6u);
    for (int line = 1; line < 6; ++line) {
        EXPECT_EQ(elements()[line].left, 150) << line;
        EXPECT_GE(surface.box(line).top, surface.box(line - 1).bottom - 2) << line;
    }

    elements().clear();
    surface.add(block(g_open.view.shown_width_px() - 42, g_open.view.shown_height_px() - 22));
    canvas_take_elements(g_open.document, {0});
    ASSERT_TRUE(canvas_paste_as_new());
    EXPECT_NEAR(elements()[1].left, elements()[0].left, 10);
    EXPECT_LT(elements()[1].left, elements()[0].left) << "not exactly on it in the last corner";
    undo_step_back();
    EXPECT_EQ(elements().size(), 1u);
}

TEST_F(SurfaceCommands, CopiedLinesStandExactlyBelowOthers)
{
    for (const int top : {10, 42})
        surface.add(element_at(ElementKind::text, 20, top));
    canvas_take_elements(g_open.document, {0, 1});
    ASSERT_TRUE(canvas_paste_as_new(LabelPoint{20, 42}));
    ASSERT_EQ(elements().size(), 4u);
    for (const auto& [line, top] : {std::pair(0, 10), {2, 42}, {3, 74}}) {
        EXPECT_EQ(elements()[line].left, 20) << line;
        EXPECT_EQ(elements()[line].top, top) << line;
    }
    EXPECT_NEAR(elements()[1].top, 106, 2) << "what stood there has made room";
}

TEST_F(SurfaceCommands, TheStatusBarHearsOfEachToolThatWaitsForTheMouse)
{
    static int heard;
    heard = 0;
    const auto before = std::exchange(g_document_events.update_menus, [] { ++heard; });
    canvas_set_tool(ToolMode::frame_text_box);
    g_document_events.update_menus = before;
    EXPECT_EQ(heard, 1);
}

TEST_F(SurfaceCommands, CaptionsBecomeTextsWhereTheyStand)
{
    ElementRecord box = element_at(ElementKind::edit_box, 20, 30, 80, 40);
    box.source = "Name";
    box.set_style(style_framed, true);
    box.set_state(state_centred, true);
    surface.add(box);
    geo_settle_elements(g_open.document, elements());
    const int left = elements()[0].left;
    const RECT frame = geo_get_bounds(geo_get_edit_frame(g_open.scene(), elements()[0]));
    canvas_select({0});
    ASSERT_TRUE(canvas_split_editbox_texts());
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements()[1].text, "Name");
    geo_settle_elements(g_open.document, elements());
    EXPECT_EQ(elements()[1].left, left);
    EXPECT_EQ(geo_get_bounds(geo_get_edit_frame(g_open.scene(), elements()[0])).left, frame.left);
    canvas_select({1});
    EXPECT_FALSE(canvas_split_editbox_texts());
}

TEST_F(SurfaceCommands, TextThatWouldLeaveTheLabelIsMovedWhenTurned)
{
    surface.add(element_at(ElementKind::text, 200, 2));
    elements()[0].text = "abcdefgh";
    canvas_select({0});
    answers.buttons = {IDYES};
    {
        UiScript user({[](HWND picker) {
            SetDlgItemInt(picker, GetDlgCtrlID(GetFocus()), 90, FALSE);
            return press(picker, IDOK), true;
        }});
        canvas_rotate_selection_by_angle(g_canvas.canvas);
    }
    EXPECT_EQ(elements()[0].angle, 90);
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), elements()[0]));
    undo_step_back();
    EXPECT_EQ(elements()[0].angle, 0);
}

// ---- The sheet

class Sheet : public SurfaceCommands {
protected:
    Sheet()
    {
        SheetFormat& format = g_open.document.format;
        format.sheet_width = 210, format.sheet_height = 297;
        format.left_offset = 5, format.top_offset = 20, format.pitch_x = 100, format.pitch_y = 70;
        g_open.sheet_view = true;
        canvas_update_layout();
    }
    static void click_panel(int x_mm, int y_mm, UINT down = WM_LBUTTONDOWN, UINT up = WM_LBUTTONUP)
    {
        constexpr POINT sheet = {15, 20};
        SendMessageA(g_canvas.sheet_panel, down, 0, MAKELPARAM(sheet.x + x_mm, sheet.y + y_mm));
        SendMessageA(g_canvas.sheet_panel, up, 0, MAKELPARAM(sheet.x + x_mm, sheet.y + y_mm));
    }
};

TEST_F(Sheet, TypingGoesOnOnTheLabelThatIsClickedOnItsMap)
{
    for (const int x_mm : {20, 150, 20}) {
        click_panel(x_mm, 30);
        SendMessageA(g_canvas.canvas, WM_CHAR, 'a', 1);
    }
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].text, "aa");
}

TEST_F(Sheet, ClickOnItsMapShowsThatLabel)
{
    surface.add(block(20, 20));
    click_panel(150, 100);
    EXPECT_EQ(g_open.document.current_label, 3);
    click_panel(2, 2);  // beside the labels
    EXPECT_EQ(g_open.document.current_label, 3);
    canvas_set_tool(ToolMode::put_clipboard_down);  // waits for a click on the label
    click_panel(20, 30);
    EXPECT_EQ(g_open.document.current_label, 3);
    canvas_set_tool(ToolMode::select);
    click_panel(20, 30);
    EXPECT_EQ(g_open.document.current_label, 0);
    click_panel(20, 100, WM_RBUTTONDOWN, WM_RBUTTONUP);
    EXPECT_EQ(g_open.document.current_label, 2) << "what the menu deletes";

    const COLORREF grey = RGB(128, 128, 128);
    click_panel(150, 30);
    const WindowPicture map(g_canvas.sheet_panel);
    EXPECT_EQ(map.at(15 + 5, 20 + 50), grey);                  // holds something
    EXPECT_EQ(map.at(15 + 105, 20 + 50), chosen_label_color);  // is edited
}

TEST_F(Sheet, ItsMapShowsWhatLiesOnALabelWithFieldsToo)
{
    g_canvas.sheet_preview = true;
    surface.add(block(20, 20));
    surface.add(element_at(ElementKind::db_field, 20, 60));
    const WindowPicture map(g_canvas.sheet_panel);
    int inked = 0;
    for (int x = 8; x < 90; ++x)
        for (int y = 3; y < 55; ++y)
            inked += map.at(15 + 5 + x, 20 + 20 + y) != RGB(255, 255, 255);
    EXPECT_GT(inked, 0);
}

TEST_F(Sheet, RecordsFillADiscWithItsStripsSoBothCanBeChosen)
{
    Document& document = g_open.document;
    document.format.code = "Cb", document.format.columns = 1;  // two strips go with each label
    document.labels.resize(2), document.parts.resize(4);
    surface.add(element_at(ElementKind::db_field, 20, 20));
    click_panel(170, 60);
    EXPECT_EQ(document.current_part, 1);
    for (const auto& [x_mm, y_mm] : {std::pair(20, 200), {20, 100}}) {  // the other label and its strip
        click_panel(x_mm, y_mm);
        EXPECT_EQ(document.current_part, 1);
    }
    click_panel(20, 30);
    EXPECT_EQ(document.current_part, -1);
    EXPECT_EQ(document.current_label, 0);
}

TEST_F(Sheet, ATextThatWasOnlyBegunDoesNotFillItsLabel)
{
    surface.click({40, 40});
    ASSERT_TRUE(g_canvas.caret_shown);
    click_panel(150, 30);
    EXPECT_EQ(g_open.document.current_label, 1);
    EXPECT_TRUE(g_open.document.labels[0].elements.empty());
}

TEST_F(Sheet, CopiesGoToTheMarkedLabels)
{
    g_element_clipboard.elements = {block(10, 10)};
    g_open.document.labels[2].elements.resize(max_elements / 4);  // full
    {
        UiScript user({press_button(IDOK), press_button(102),  // all
                       [](HWND) { return post_key(VK_RETURN), true; }, press_button(IDCANCEL)});
        doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy);
    }
    const auto& labels = g_open.document.labels;
    EXPECT_EQ(labels[0].elements.size(), 0u);  // there are the originals
    EXPECT_EQ(labels[1].elements.size(), 1u);
    EXPECT_EQ(labels[3].elements.size(), 1u);
    ASSERT_EQ(answers.told.size(), 2u);
    EXPECT_EQ(answers.told[0], ui_string(txt::bitte_markieren_sie_einen_aufkleber));
    EXPECT_EQ(answers.told[1], ui_string(txt::maximale_anzahl_von_elementen));

    UiScript user({press_button(IDOK)});
    doc_switch_label(3);
    doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::clear);
    EXPECT_TRUE(answers.last().ends_with(fill_in(txt::aufkleber_mit_nummern, {"4"}))) << answers.last();
    EXPECT_EQ(labels[3].elements.size(), 0u);
    EXPECT_EQ(labels[1].elements.size(), 1u);
}

TEST_F(Sheet, CopiesTakeTheNamesOfOtherLabelsOnlyWhenTheUserSaysSo)
{
    const auto line = [](int left, int top, const char* text) {
        ElementRecord element = element_at(ElementKind::text, left, top);
        element.text = text;
        return element;
    };
    const ElementRecord name = line(10, 10, "Mondschein"), length = line(10, 100, "400 m"),
                        old_length = line(10, 100, "420 m"), ivy = line(50, 10, "Efeu"), rose = line(40, 10, "Rose");
    auto& labels = g_open.document.labels;
    const auto copy = [&](const Elements& second, const Elements& third) {
        labels[1].elements = second, labels[2].elements = third, labels[3].elements.clear();
        labels[0].elements = {name, old_length};
        change_label([&](Document&) { labels[0].elements = {name, length}; });
        g_element_clipboard.elements = labels[0].elements;
        UiScript user({press_button(102), press_button(IDOK)});
        doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy);
    };
    answers.buttons = {IDNO, IDYES};
    copy({ivy, old_length}, {rose, old_length});
    EXPECT_EQ(labels[1].elements, (Elements{ivy, length}));
    EXPECT_EQ(labels[2].elements, (Elements{rose, length}));
    copy({ivy, old_length}, {rose, old_length});
    EXPECT_EQ(labels[1].elements, (Elements{name, length}));
    EXPECT_EQ(answers.told.size(), 2u);
    copy({ivy, old_length}, {ivy, old_length});  // last week's name, the same on all
    EXPECT_EQ(labels[2].elements, (Elements{name, length}));
    EXPECT_EQ(answers.told.size(), 2u);
    answers.buttons = {IDNO};
    copy({ivy, old_length}, {});
    ElementRecord in_place_of_name = ivy;
    geo_move_element(in_place_of_name, name.left - ivy.left, 0);
    EXPECT_EQ(labels[1].elements, (Elements{in_place_of_name, length})) << "the only other label that is filled in";
}

TEST_F(Sheet, WordsWithoutRoomForTheLargerLettersAreNamed)
{
    auto& labels = g_open.document.labels;
    const char* const words[] = {"Bad", "Flur", "Hauswirtschaftsraum", "Keller"};
    for (int i = 0; i < 4; ++i) {
        labels[i].elements = {element_at(ElementKind::text, 10, 100)};
        labels[i].elements[0].text = words[i];
    }
    change_label([&](Document&) { labels[0].elements[0].font_height = -200; });
    g_element_clipboard.elements = labels[0].elements;
    answers.buttons = {IDNO};
    UiScript user({press_button(102), press_button(IDOK)});
    doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy);
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(labels[i].elements[0].font_height, i == 2 ? -100 : -200) << words[i];
    EXPECT_EQ(answers.last(), ui_string(txt::kein_platz_fuer_neue_schrift) + "\nHauswirtschaftsraum (Aufkleber Nr. 3)");
}

// Else "essbar" would stand on the labels of lavender, which take the place of those of another plant.
TEST_F(Sheet, AWholeLabelLeavesNothingOfAnotherArticleUnlessTheUserKeepsIt)
{
    const auto line = [](int top, const char* text) {
        ElementRecord element = element_at(ElementKind::text, 10, top);
        element.text = text;
        return element;
    };
    const Elements lavender = {line(10, "Lavendel"), line(60, "lila")};
    const ElementRecord edible = line(110, "essbar");
    auto& labels = g_open.document.labels;
    const auto copy = [&](const Elements& copies, bool whole_label) {
        labels[0].elements = whole_label ? copies : lavender;
        for (const int other : {1, 2, 3})
            labels[other].elements = {line(10, "Taglilie"), line(60, "rot"), edible};
        g_element_clipboard.elements = copies;
        UiScript user({press_button(102), press_button(IDOK)});
        doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, whole_label);
    };
    answers.buttons = {IDYES, IDNO};
    copy(lavender, true);
    EXPECT_EQ(labels[2].elements, lavender);
    copy(lavender, true);
    EXPECT_EQ(labels[2].elements, (Elements{lavender[0], lavender[1], edible}));
    EXPECT_EQ(answers.told.size(), 2u);
    answers.buttons = {IDYES};
    const Elements with_code = {lavender[0], lavender[1], block(60, 60)};  // as many as the others have
    copy(with_code, true);
    EXPECT_EQ(labels[2].elements, with_code);
    EXPECT_EQ(answers.told.size(), 3u);
    copy({lavender[0]}, false);
    EXPECT_EQ(labels[2].elements.size(), 3u) << "a single line replaces only its like";
    EXPECT_EQ(answers.told.size(), 3u);
}

// Who corrects the firm on one label and adds a frame means all copies of it, but not where labels have firms, prices
// or menus of their own, some of which happen to be what this label said before.
TEST_F(Sheet, OnlyCopiesOfWhatTheLabelSaidBeforeChangeWhenOwnTextsStay)
{
    const auto label = [](const char* firm, const char* town) {
        Elements elements = {element_at(ElementKind::text, 10, 10), element_at(ElementKind::text, 10, 100)};
        elements[0].text = firm, elements[1].text = town;
        return elements;
    };
    auto& labels = g_open.document.labels;
    g_open.document.format.rows = 3, labels.resize(6);
    const std::pair<const char*, const char*> cases[] = {
        {"Meyer", "Meier Bonn +| Meier Ulm +| Meier Ulm +| Meier Hof +| Meier Ulm +| Meier Bonn +| "},
        {"Gast", "Meier Bonn +| Meyer Ulm +| Gast Ulm +| Meyer Hof +| Ulm +| Meier Bonn +| "},
        {"Meier", "Meier Bonn +| Meyer Ulm +| Meier Ulm +| Meyer Hof +| Ulm +| Meier Bonn +| "}};
    for (const auto& [firm, wanted] : cases) {
        labels[0].elements = label("Meyer", "Bonn");
        labels[1].elements = label("Meyer", "Ulm"), labels[2].elements = label(firm, "Ulm");
        labels[3].elements = label("Meyer", "Hof"), labels[4].elements = {label("", "Ulm")[1]};
        labels[5].elements.clear();
        change_label([&](Document&) {
            labels[0].elements = label("Meier", "Bonn");
            labels[0].elements.push_back(element_at(ElementKind::shape, 150, 150));
        });
        g_element_clipboard.elements = labels[0].elements;
        answers.buttons = {IDNO};
        UiScript user({press_button(102), press_button(IDOK)});
        doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy);
        std::string texts;
        for (const LabelPosition& position : labels) {
            for (const ElementRecord& element : position.elements)
                texts += element.is_drawn() ? "+" : element.text + " ";
            texts += "| ";
        }
        EXPECT_EQ(texts, wanted);
    }
}

// Some labels say something else already. What is designed for the rest comes to all of these.
TEST_F(Sheet, EmptyLabelsGetAllWhenOthersKeepTheirOwn)
{
    const auto door = [](const char* name) {
        Elements elements = {element_at(ElementKind::text, 10, 10)};
        elements[0].text = name;
        return elements;
    };
    auto& labels = g_open.document.labels;
    for (const auto& [second, wanted] :
         {std::pair("", "Tor C Tor A Tor C Tor C "), {"Tor B", "Tor C Tor A Tor B Tor C "}}) {
        labels[0].elements = door("Tor C"), labels[1].elements = door("Tor A");
        labels[2].elements = *second ? door(second) : Elements(), labels[3].elements.clear();
        g_element_clipboard.elements = labels[0].elements;
        answers.buttons = {IDNO};
        UiScript user({press_button(102), press_button(IDOK)});
        doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, true);
        std::string texts;
        for (const LabelPosition& label : labels)
            texts += label.elements.size() == 1 ? label.elements[0].text + " " : "? ";
        EXPECT_EQ(texts, wanted);
        EXPECT_NE(answers.told.back().find("Tor C (auf die übrigen)"), std::string::npos);
    }
}

// Esc at the question copied as "Nein" does. The labels stay marked.
TEST_F(Sheet, WhoClosesTheQuestionAboutOwnTextsCopiesNothing)
{
    auto& labels = g_open.document.labels;
    labels[0].elements = labels[1].elements = {element_at(ElementKind::text, 10, 10)};
    labels[0].elements[0].text = "Honig", labels[1].elements[0].text = "Absender";
    g_element_clipboard.elements = labels[0].elements;
    answers.buttons = {IDCANCEL, IDYES};
    const auto look = [&](HWND) {
        EXPECT_TRUE(labels[2].elements.empty());
        return true;
    };
    UiScript user({press_button(102), press_button(IDOK), look, press_button(IDOK)});
    doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy);
    EXPECT_EQ(answers.told.size(), 2u);
    for (const LabelPosition& label : labels)
        EXPECT_EQ(label.elements, labels[0].elements);
}

// All began as copies of the first one and got names of their own.
TEST_F(Sheet, TheLabelThatAllOthersWereCopiedFromKeepsItsNameToo)
{
    const auto named = [](const char* name, int size) {
        Elements elements = {element_at(ElementKind::text, 10, 10), element_at(ElementKind::text, 10, 100)};
        elements[0].font_height = -size, elements[1].text = name;
        return elements;
    };
    auto& labels = g_open.document.labels;
    for (LabelPosition& label : labels)
        label.elements = named("Lena", 100);
    change_label([&](Document&) { labels[0].elements = named("Paul", 100); });
    labels[1].elements = named("Tim", 100), labels[2].elements = named("Eva", 100);
    change_label([&](Document&) { labels[0].elements = named("Paul", 150); });
    g_element_clipboard.elements = labels[0].elements;
    answers.buttons = {IDNO};
    UiScript user({press_button(102), press_button(IDOK)});
    doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy);
    ASSERT_EQ(labels.size(), 4u);
    for (const auto& [label, name] : {std::pair(1, "Tim"), {2, "Eva"}, {3, "Lena"}}) {
        EXPECT_EQ(labels[label].elements[1].text, name);
        EXPECT_EQ(labels[label].elements[0].font_height, -150);
    }
}

// Else the name of the open label would come on the others, beside theirs.
TEST_F(Sheet, OwnNamesTakePartWhenTheLinesOfALabelHaveChangedTheirOrder)
{
    const auto badge = [](const char* name, const char* office, const std::array<int, 3>& tops) {
        Elements elements(3, element_at(ElementKind::text, 10, 0));
        elements[0].text = "Meier", elements[1].text = name, elements[2].text = office;
        for (size_t i = 0; i < 3; ++i)
            elements[i].move_to({10, tops[i]});
        return elements;
    };
    auto& labels = g_open.document.labels;
    const std::array before = {10, 50, 90};
    for (const std::array<int, 3>& now : {std::array{50, 10, 90}, {90, 10, 50}, {10, 90, 50}}) {
        undo_clear_all();
        labels[0].elements = badge("Anna", "Lager", before), labels[1].elements = badge("Eva", "Einkauf", before);
        labels[2].elements = badge("Tim", "Werk", before), labels[3].elements = badge("Jo", "Werk", before);
        doc_set_origins(labels[0].elements);
        change_label([&](Document& document) {
            for (size_t i = 0; i < 3; ++i)
                document.elements()[i].top = now[i];
        });
        g_element_clipboard.elements = labels[0].elements;
        answers.buttons = {IDNO};
        UiScript user({press_button(102), press_button(IDOK)});
        doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, true);
        std::string texts;
        for (const int label : {1, 3})
            for (const ElementRecord& element : labels[label].elements)
                texts += element.text + " " + std::to_string(element.top) + " ";
        const std::string at[] = {std::to_string(now[0]), std::to_string(now[1]), std::to_string(now[2])};
        EXPECT_EQ(texts, "Meier " + at[0] + " Eva " + at[1] + " Einkauf " + at[2] + " Meier " + at[0] + " Jo " + at[1] +
                             " Werk " + at[2] + " ");
    }
}

TEST_F(Sheet, ALineDeletedOnACopiedLabelGoesFromTheOthersWhichKeepTheirNames)
{
    const auto badge = [](const char* name, const char* third) {
        Elements elements(3, element_at(ElementKind::text, 10, 10));
        elements[0].text = "Sommerfest", elements[1].text = name, elements[2].text = third;
        elements[1].top = 50, elements[2].top = 90;
        if (elements[2].text.empty())
            elements[2].kind = ElementKind::shape;
        return elements;
    };
    auto& labels = g_open.document.labels;
    for (const auto& [third, wanted] :
         {std::pair("Helfer", "Sommerfest Eva Sommerfest Tim Sommerfest Jo "),
          {"", "Sommerfest Eva Sommerfest Tim Sommerfest Jo "},  // a frame
          {"Küche", "Sommerfest Eva Helfer Sommerfest Tim Küche Sommerfest Jo Helfer "}}) {
        undo_clear_all();
        const char* const usual = *third ? "Helfer" : "";
        labels[0].elements = badge("Anna", usual), labels[1].elements = badge("Eva", usual);
        labels[2].elements = badge("Tim", third), labels[3].elements = badge("Jo", usual);
        doc_set_origins(labels[0].elements);
        change_label([](Document& document) { document.elements().pop_back(); });
        g_element_clipboard.elements = labels[0].elements;
        answers.buttons = {IDNO};
        UiScript user({press_button(102), press_button(IDOK)});
        doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, true);
        std::string texts;
        for (const int label : {1, 2, 3})
            for (const ElementRecord& element : labels[label].elements)
                texts += element.text + " ";
        EXPECT_EQ(texts, wanted);
    }
}

TEST_F(Sheet, TheQuestionAboutOwnTextsTellsWhatIsCopiedInAnyCase)
{
    const auto crate = [](const char* name, const char* allergens) {
        Elements elements(2, element_at(ElementKind::text, 10, 10));
        elements[0].text = name, elements[1].text = allergens, elements[1].top = 50;
        elements.push_back(element_at(ElementKind::running_number, 10, 90));
        elements.back().text = std::string("Kiste ") + name[0];
        return elements;
    };
    auto& labels = g_open.document.labels;
    const char* const names[] = {"Semmeln", "Brezen", "Toast", "Zwieback"};
    for (int i = 0; i < 4; ++i)
        labels[i].elements = crate(names[i], "Allergene: A");
    doc_set_origins(labels[0].elements);
    change_label([](Document& document) {
        document.elements()[0].text = "Reiswaffeln", document.elements()[1].text = "Allergene: keine";
    });
    g_element_clipboard.elements = labels[0].elements;
    answers.buttons = {IDCANCEL};
    UiScript user({press_button(102), press_button(IDOK), press_button(IDCANCEL)});
    doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, true);
    EXPECT_NE(answers.last().find("\nBrezen\nToast\nZwieback\n"), std::string::npos) << answers.last();
    EXPECT_TRUE(answers.last().ends_with(ui_string(txt::auf_jeden_fall_kommt_dorthin) + "\nAllergene: keine"));
    EXPECT_EQ(labels[1].elements, crate("Brezen", "Allergene: A"));
}

// One machine is serviced later, and one note was coloured by hand.
TEST_F(Sheet, TheQuestionAboutOwnTextsNamesColoursAndSaysWhereExceptionsStay)
{
    const auto machine = [](const char* date, COLORREF color) {
        Elements elements(2, element_at(ElementKind::text, 10, 10));
        elements[0].text = date, elements[1].text = "Hinweis", elements[1].top = 50, elements[1].color = color;
        return elements;
    };
    auto& labels = g_open.document.labels;
    labels.resize(5);
    for (const bool are_alike : {false, true}) {
        undo_clear_all();
        for (int i = 0; i < 5; ++i)
            labels[i].elements = machine("Wartung 06", 0);
        if (!are_alike)
            labels[2].elements = machine("Wartung 09", RGB(255, 0, 0));
        doc_set_origins(labels[0].elements);
        change_label([](Document& document) {
            document.elements()[0].text = "Wartung 07", document.elements()[1].color = RGB(0, 128, 0);
        });
        g_element_clipboard.elements = labels[0].elements;
        answers.told.clear();
        answers.buttons = {IDNO};
        UiScript user({press_button(102), press_button(IDOK)});
        doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, true);
        const std::string question = answers.last();
        EXPECT_EQ(question.empty(), are_alike) << question;
        EXPECT_EQ(question.find(":\nHinweis (andere Farbe)\nWartung 09\n\n") == std::string::npos, are_alike)
            << question;
        EXPECT_EQ(question.ends_with("\nWartung 07 (auf die übrigen)"), !are_alike) << question;
    }
}

// Only the name is copied, for its new colour. The sheet was saved since the open one was blue, so that nobody knows
// that it was black like most.
TEST_F(Sheet, ANameThatWasColouredByHandStaysSoWhenTheOthersTakeOnAnotherColour)
{
    constexpr COLORREF black = 0, red = RGB(255, 0, 0), blue = RGB(0, 0, 255), green = RGB(0, 128, 0);
    const char* const names[] = {"Anna", "Eva", "Jo", "Ida", "Max", "Lena", "Paul", "Uwe"};
    auto& labels = g_open.document.labels;
    labels.resize(std::size(names));
    for (const COLORREF before : {black, blue}) {
        undo_clear_all();
        for (size_t i = 0; i < labels.size(); ++i) {
            labels[i].elements = {element_at(ElementKind::text, 10, 10)};
            labels[i].elements[0].text = names[i];
            labels[i].elements[0].color = i == 0 ? before : i == 7 ? green : black;
        }
        doc_set_origins(labels[0].elements);
        change_label([](Document& document) { document.elements()[0].color = red; });
        g_element_clipboard.elements = labels[0].elements;
        answers.buttons = {IDNO};
        UiScript user({press_button(102), press_button(IDOK)});
        doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, false);
        EXPECT_NE(answers.last().find(":\nUwe (andere Farbe)\nEva\n"), std::string::npos) << answers.last();
        for (size_t i = 0; i < labels.size(); ++i) {
            EXPECT_EQ(labels[i].elements[0].text, names[i]);
            EXPECT_EQ(labels[i].elements[0].color, i == 7 ? green : red) << names[i];
        }
    }
}

// Several notes were changed by hand, each in another way. All get the new wording and stay as they look. Who copies it
// once more may mean the look.
TEST_F(Sheet, ATextThatLooksDifferentOnOneLabelStaysSoThereUnlessTheUserCopiesItAgainForItsLook)
{
    const auto note = [](const char* text) {
        ElementRecord element = element_at(ElementKind::text, 10, 10);
        element.text = text;
        return element;
    };
    auto& labels = g_open.document.labels;
    labels.resize(6);
    for (auto& label : labels)
        label.elements = {note("Hinweis")};
    const ElementRecord usual = labels[0].elements[0];
    labels[1].elements[0].set_font_weight(FW_BOLD);
    labels[2].elements[0].set_letter_height(2 * usual.letter_height());
    labels[3].elements[0].set_italic(true);
    labels[4].elements[0].color = RGB(255, 0, 0);
    doc_set_origins(labels[0].elements);
    change_label([](Document& document) { document.elements()[0].text = "Hinweis!"; });
    g_element_clipboard.elements = labels[0].elements;
    const char* const all_looks = "bold large italic coloured ";
    for (const auto& [button, looks] : {std::pair(0, all_looks), {IDNO, all_looks}, {IDYES, ""}}) {
        answers.told.clear();
        answers.buttons.assign(button != 0, button);
        UiScript user({press_button(102), press_button(IDOK)});
        doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, true);
        EXPECT_EQ(answers.last().find("\nHinweis! (andere Schrift)\nHinweis! (andere Farbe)\n") != std::string::npos,
                  button != 0)
            << answers.last();
        std::string kept;
        for (const auto& label : labels) {
            const ElementRecord& text = label.elements[0];
            EXPECT_EQ(text.text, "Hinweis!");
            kept += text.font_weight() == FW_BOLD ? "bold " : "";
            kept += text.letter_height() != usual.letter_height() ? "large " : "";
            kept += text.is_italic() ? "italic " : "";
            kept += text.color != usual.color ? "coloured " : "";
        }
        EXPECT_EQ(kept, looks);
    }
}

// The last three labels are for another size of bicycle, in red. One was changed and copied to the others.
TEST_F(Sheet, LabelsKeepTheirColourWhenOnlyThePhoneNumberWasChangedSinceTheLastCopyOrVisit)
{
    constexpr COLORREF red = RGB(255, 0, 0), blue = RGB(0, 0, 255);
    auto& labels = g_open.document.labels;
    labels.resize(6);
    const struct {
        int label;
        bool copies_all, has_visited_another;
    } cases[] = {{0, false, false}, {0, true, false}, {3, false, false}, {3, true, false}, {3, false, true}};
    for (const auto& [label, copies_all, has_visited_another] : cases) {
        undo_clear_all();
        Elements tag(2, element_at(ElementKind::text, 10, 10));
        tag[0].text = "M", tag[1].text = "4567", tag[1].top = 50, tag[0].color = tag[1].color = blue;
        doc_set_origins(tag);
        for (LabelPosition& position : labels)
            position.elements = tag;
        doc_switch_label(3);
        change_label([](Document& document) {
            document.elements()[0].text = "L";
            for (ElementRecord& text : document.elements())
                text.color = red;
        });
        doc_switch_label(has_visited_another ? 4 : 3);
        change_label([](Document& document) { document.labels[4] = document.labels[5] = document.labels[3]; });
        doc_switch_label(label);
        change_label([](Document& document) { document.elements()[1].text = "8888"; });
        g_element_clipboard.elements = copies_all ? labels[label].elements : Elements{labels[label].elements[1]};
        answers.told.clear();
        answers.buttons.assign(copies_all, IDNO);
        UiScript user({press_button(102), press_button(IDOK)});
        doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, copies_all);
        EXPECT_EQ(answers.told.size(), copies_all) << "asks whether the size shall go";
        std::string texts;
        for (const LabelPosition& position : labels)
            for (const ElementRecord& text : position.elements)
                texts += text.text + (text.color == red ? " red " : text.color == blue ? " blue " : " ? ");
        EXPECT_EQ(texts,
                  "M blue 8888 blue M blue 8888 blue M blue 8888 blue "
                  "L red 8888 red L red 8888 red L red 8888 red ")
            << label << copies_all << has_visited_another;
    }
}

// All labels were copied from the first. One has a title of its own, and its last line was deleted there.
TEST_F(Sheet, ALineDeletedOnOneLabelStaysAwayUnlessTheUserWantsAllAlike)
{
    const auto line = [](const char* text, int top) {
        ElementRecord element = element_at(ElementKind::text, 10, top);
        element.text = text;
        return element;
    };
    Elements copied = {line("Titel", 10), line("Zeile", 50), line("Ende", 90)};
    doc_set_origins(copied);
    auto& labels = g_open.document.labels;
    for (const auto& [title, button, wanted] : {std::tuple("Zwei", IDNO, "Zwei Zeile Neu "),
                                                {"Titel", IDNO, "Titel Zeile Neu "},
                                                {"Zwei", IDYES, "Titel Zeile Ende Neu "}}) {
        undo_clear_all();
        labels[0].elements = labels[1].elements = labels[2].elements = copied;
        labels[1].elements[0].text = title, labels[1].elements.pop_back();
        labels[3].elements.clear();
        change_label([&](Document& document) {
            document.elements().push_back(line("Neu", 130));
            doc_set_origins(document.elements());
        });
        g_element_clipboard.elements = labels[0].elements;
        answers.buttons = {button};
        UiScript user({press_button(102), press_button(IDOK)});
        doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, true);
        EXPECT_NE(answers.last().find("\nEnde (fehlt dort)\n"), std::string::npos) << answers.last();
        std::string texts;
        for (const ElementRecord& element : labels[1].elements)
            texts += element.text + " ";
        EXPECT_EQ(texts, wanted);
        EXPECT_EQ(labels[2].elements, labels[0].elements);
        EXPECT_EQ(labels[3].elements, labels[0].elements);
    }
}

// The title got another font, then the user wrote a new line on another label.
TEST_F(Sheet, ANewFontComesToOtherWordsAlsoAfterSomethingElseWasWrittenOnAnotherLabel)
{
    auto& labels = g_open.document.labels;
    for (LabelPosition& position : labels)
        position.elements = {element_at(ElementKind::text, 10, 10)}, position.elements[0].text = "Titel";
    doc_set_origins(labels[0].elements);
    for (LabelPosition& position : labels)
        position.elements[0].origin = labels[0].elements[0].origin;
    labels[1].elements[0].text = "Zwei";
    change_label([](Document& document) { document.elements()[0].set_face("Times New Roman", 0); });
    doc_switch_label(2);
    change_label([](Document& document) {
        document.elements().push_back(element_at(ElementKind::text, 10, 130));
        document.elements()[1].text = "Stadt";
        doc_set_origins(document.elements());
    });
    doc_switch_label(0);
    change_label([](Document& document) { document.elements()[0].left += 4; });
    g_element_clipboard.elements = labels[0].elements;
    answers.buttons = {IDNO};
    UiScript user({press_button(102), press_button(IDOK)});
    doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, true);
    const ElementRecord& own = labels[1].elements[0];
    EXPECT_EQ(std::tuple(own.text, own.face_name, own.left), std::tuple("Zwei", "Times New Roman", 14));
}

TEST_F(Sheet, ANewColourComesToAllLabelsThatAreMarkedOneAfterTheOther)
{
    auto& labels = g_open.document.labels;
    for (LabelPosition& position : labels)
        position.elements = {element_at(ElementKind::text, 10, 10)}, position.elements[0].text = "Honig";
    doc_set_origins(labels[0].elements);
    change_label([](Document& document) { document.elements()[0].color = RGB(255, 0, 0); });
    change_label([](Document& document) { document.labels[1] = document.labels[0]; });
    g_element_clipboard.elements = labels[0].elements;
    UiScript user({press_button(102), press_button(IDOK)});
    doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, true);
    EXPECT_EQ(answers.last(), "");
    for (const LabelPosition& position : labels)
        EXPECT_EQ(position.elements, labels[0].elements);
}

// Prices are typed on each label, and a reduced one is red. Later it gets larger, which is meant for all.
TEST_F(Sheet, APriceThatWasColouredBeforeTheUserWentOnToOthersGivesThemItsNewSizeAlone)
{
    auto& labels = g_open.document.labels;
    for (LabelPosition& position : labels) {
        position.elements = {element_at(ElementKind::text, 10, 10)};
        position.elements[0].text = "1,99";
        doc_set_origins(position.elements);
    }
    const int size = 2 * labels[0].elements[0].letter_height();
    const char* const prices[] = {"2,49", "3,99", "4,99", "5,49"};
    for (int i = 0; i < 4; ++i) {
        doc_switch_label(i);
        change_label([&](Document& document) {
            document.elements()[0].text = prices[i];
            document.elements()[0].color = i == 1 ? RGB(255, 0, 0) : 0;
        });
    }
    doc_switch_label(1);
    change_label([&](Document& document) { document.elements()[0].set_letter_height(size); });
    g_element_clipboard.elements = labels[1].elements;
    answers.buttons = {IDNO};
    UiScript user({press_button(102), press_button(IDOK)});
    doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy);
    for (int i = 0; i < 4; ++i) {
        const ElementRecord& price = labels[i].elements[0];
        EXPECT_EQ(price.text, prices[i]);
        EXPECT_EQ(price.letter_height(), size);
        EXPECT_EQ(price.color, i == 1 ? RGB(255, 0, 0) : 0) << price.text;
    }
}

// One name is short enough for large letters, the lines below are small: the other labels get both sizes, and their
// photos go where the open label has its own.
TEST_F(Sheet, LabelsThatKeepTheirNamesAndPhotosLookLikeTheCopiedOne)
{
    const auto sign = [](const char* name, int height_below, int left) {
        Elements elements(3, element_at(ElementKind::text, 10, 10));
        elements[0].text = name, elements[1].text = std::string("Zimmer ") + name,
        elements[2].text = "Haus " + elements[1].text;
        elements[1].top = 50, elements[2].top = height_below == -40 ? 65 : 90;
        for (const int below : {1, 2})
            elements[below].set_letter_height(height_below);
        elements.push_back(element_at(ElementKind::picture, left, 10, 60, 80));
        elements.back().set_picture_file(std::string(name) + ".jpg");
        return elements;
    };
    auto& labels = g_open.document.labels;
    labels[0].elements = sign("Anna", -40, 10);
    const char* const names[] = {"Eva", "Tim", "Jo"};
    for (int i = 0; i < 3; ++i)
        labels[i + 1].elements = sign(names[i], -100, 200);
    g_element_clipboard.elements = labels[0].elements;
    answers.buttons = {IDNO};
    UiScript user({press_button(102), press_button(IDOK)});
    doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, true);
    EXPECT_NE(answers.last().find("Eva\nZimmer Eva\n"), std::string::npos) << "names what would go";
    const auto show = [](const Elements& label) {
        std::string all;
        for (const ElementRecord& element : label)
            all += doc_content(element) + " at " + std::to_string(element.left) + "," + std::to_string(element.top) +
                   " in " + std::to_string(element.letter_height()) + "\n";
        return all;
    };
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(show(labels[i + 1].elements), show(sign(names[i], -40, 10)));
}

TEST_F(Sheet, ANameOrPhotoThatWasMovedStaysOffTheLabelsThatHaveTheirOwn)
{
    const auto name = [](const char* text, int top) {
        ElementRecord element = element_at(ElementKind::text, 10, top);
        element.text = text;
        return element;
    };
    const auto photo = [](const char* file, int left) {
        ElementRecord element = element_at(ElementKind::picture, left, 50, 60, 80);
        element.set_picture_file(file);
        return element;
    };
    auto& labels = g_open.document.labels;
    labels[0].elements = {name("Anna", 10), photo("Anna.jpg", 200)};
    labels[1].elements = {name("Eva", 10), photo("Eva.jpg", 200)};
    labels[2].elements = {name("Tim", 10), photo("Tim.jpg", 200)};
    const ElementRecord logo = photo("Logo.png", 300);
    doc_set_origins(labels[0].elements);
    change_label([&](Document& document) {
        document.elements()[0].top = 140, document.elements()[1].left = 10;
        document.elements().push_back(logo);
    });
    g_element_clipboard.elements = labels[0].elements;
    answers.buttons = {IDNO};
    UiScript user({press_button(102), press_button(IDOK)});
    doc_show_label_choice_dialog(g_canvas.canvas, LabelChoice::copy, true);
    for (const auto& [label, wanted] : {std::pair(1, "Eva Eva.jpg Logo.png "), {2, "Tim Tim.jpg Logo.png "}}) {
        std::string contents;
        for (const ElementRecord& element : labels[label].elements)
            contents += doc_content(element) + " ";
        EXPECT_EQ(contents, wanted);
    }
}

TEST_F(Sheet, EverythingMovesWithTheLabelInAnEnlargedSurface)
{
    Document& document = g_open.document;
    surface.add(block(20, 20));
    document.labels[2].elements = {element_at(ElementKind::shape, 5, 5)};
    document.help_lines = {{.position = 10, .length = 20}};
    const Document before = document;
    canvas_set_work_surface_margins(document, 20, 20, true);
    EXPECT_EQ(elements()[0].left, 30);
    canvas_set_work_surface_margins(document, 30, 30, true);
    EXPECT_EQ(elements()[0].left, 35);
    EXPECT_EQ(document.labels[2].elements[0].x2, 15);
    EXPECT_NEAR(document.help_lines[0].position, 10 + units_to_mm(15), 0.01);
    EXPECT_EQ(document.work_area_count, 1);
    EXPECT_EQ(document.work_areas[0].x, 15);

    canvas_update_layout();
    EXPECT_FALSE(canvas_point_in_work_area({14, 100}));
    EXPECT_TRUE(canvas_point_in_work_area({15, 100}));
    EXPECT_FALSE(canvas_point_in_work_area({15 + cut(mm_to_units(100)), 100}));  // its right edge is outside

    canvas_set_work_surface_margins(document, 0, 0, false);
    EXPECT_EQ(elements(), before.elements());
    EXPECT_TRUE(canvas_point_in_work_area({0, 0}));
}

// ---- View aids

TEST(ViewAids, GridsBeginAtTheEdgeOrInTheMiddle)
{
    using Places = std::vector<double>;
    constexpr HelpGrid plain = {true, 20, false}, centred = {true, 20, true};
    EXPECT_EQ(view_grid_places(plain, GridMarks::lines, 61), (Places{0, 20, 40, 60}));
    EXPECT_EQ(view_grid_places(centred, GridMarks::lines, 100), (Places{-1, 19, 39, 59, 79, 99}));
    EXPECT_EQ(view_grid_places(centred, GridMarks::points, 100), (Places{20, 40, 60, 80}));
    EXPECT_EQ(view_grid_places(centred, GridMarks::points, 65), (Places{1, 21, 41, 61}));
}

TEST(ViewAids, AGridOfCentimetresLiesOnTheRulersNumbers)
{
    const HelpGrid grid = {true, mm_to_units(10), false};
    const auto lines = view_grid_places(grid, GridMarks::lines, 1000);
    const auto ticks = view_ruler_ticks(MeasureUnit::mm, 1, 1000);
    ASSERT_EQ(lines.size(), 27u);
    for (size_t i = 0; i < lines.size(); ++i)
        EXPECT_EQ(rounded(lines[i]), ticks[i * 10].at_px) << i;
}

TEST(ViewAids, RulersCountCentimetresOrInches)
{
    const auto ticks = view_ruler_ticks(MeasureUnit::mm, 1, 100);
    EXPECT_EQ(ticks.size(), 27u);  // up to 2 pixels beyond
    EXPECT_EQ(ticks[10].number, 1);
    EXPECT_EQ(ticks[10].at_px, 38);
    EXPECT_GT(ticks[5].length_px, ticks[4].length_px);
    const auto inches = view_ruler_ticks(MeasureUnit::inch, 0.5, 400);
    EXPECT_EQ(inches[5].number, 1);
    EXPECT_EQ(inches[5].at_px, 192);
}

TEST(ViewAids, RulersOfLongBannersCanBeRead)
{
    for (const double zoom : {1.0, 2.0, 4.0, 10.0, 40.0}) {
        int last_tick = -9, last_number = -99;
        for (const RulerTick& tick : view_ruler_ticks(MeasureUnit::mm, zoom, 1000)) {
            EXPECT_GT(tick.at_px, last_tick) << zoom;
            last_tick = tick.at_px;
            if (tick.number < 0)
                continue;
            EXPECT_GE(tick.at_px, last_number + 18) << zoom << ", " << tick.number;
            last_number = tick.at_px;
        }
        EXPECT_GT(last_number, 800) << zoom;
    }
}

class TurnedLines : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(, TurnedLines, testing::Values(0, 90, 180, 270));

TEST_P(TurnedLines, CarryTheirElements)
{
    const FixedFont font;
    WorkSurface surface(GetParam());
    Document& document = g_open.document;
    const bool upright = g_open.view.is_upright();
    document.help_lines = {{.vertical = !upright, .position = 20, .start = 10, .length = 30}};
    surface.add(element_at(ElementKind::text, 50, 50));
    ElementRecord& text = surface.elements()[0];
    text.help_line_align = on_help_line | on_help_line_only;
    view_align_element_to_help_line(document, text);
    const RECT above = geo_get_exact_box(g_open.scene(), text);
    text.help_line_align |= below_help_line | at_line_start;
    view_align_element_to_help_line(document, text);
    const RECT below = geo_get_exact_box(g_open.scene(), text);
    EXPECT_EQ(below.top, above.bottom + 1);
    EXPECT_EQ(width_of(below), width_of(above));
    text.help_line_align = (text.help_line_align & ~at_line_start) | at_line_end;
    view_align_element_to_help_line(document, text);
    const RECT at_end = geo_get_exact_box(g_open.scene(), text);
    EXPECT_NEAR(at_end.right - below.left, mm_to_units(30), 1.5);
}

TEST_P(TurnedLines, CarryTheLettersOfAFlatBow)
{
    const FixedFont font;
    WorkSurface surface(GetParam());
    g_open.document.help_lines = {{.vertical = !g_open.view.is_upright(), .position = 30, .start = 40, .length = 20}};
    ElementRecord bow = element_at(ElementKind::text, 50, 50);
    bow.text = "Frohes Fest", bow.angle = 80;
    bow.arc_amount = 1, bow.arc_radius = bow.arc_extra = 500;  // its circle is larger than the label
    geo_place_rotated(g_open.scene(), bow);
    ASSERT_TRUE(geo_bring_onto_label(g_open.scene(), bow));
    const ElementRecord before = bow;
    bow.help_line_align = on_help_line | on_help_line_only;
    view_align_element_to_help_line(g_open.document, bow);
    EXPECT_TRUE(geo_stays_on_label(g_open.scene(), before, bow));
}

TEST_F(SurfaceCommands, OnlyOneGridIsShownAndBadStepsAreRefused)
{
    {
        UiScript user({[](HWND sheet) {
                           ui_set_text(shown_page(sheet), 101, "1");  // mm
                           return press(shown_page(sheet), 1), true;
                       },
                       [](HWND sheet) {
                           ui_set_text(shown_page(sheet), 101, "10");
                           return press(shown_page(sheet), 1), true;
                       },
                       [](HWND sheet) { return g_canvas.dots.shown && (press(sheet, IDCANCEL), true); }});
        g_canvas.grid.shown = true;
        view_show_view_aids_sheet(g_canvas.canvas, ViewAidsPage::points);
    }
    EXPECT_EQ(answers.told, std::vector{ui_string(txt::zahl_ist_zu_klein)});
    EXPECT_DOUBLE_EQ(g_canvas.dots.step, mm_to_units(10));
    EXPECT_FALSE(g_canvas.grid.shown);
}

TEST_F(SurfaceCommands, PlacesThatNoElementCanHoldAreRefused)
{
    surface.add(element_at(ElementKind::text, 50, 50));
    g_open.selection = {0};
    {
        UiScript user({[](HWND dialog) {
                           ui_set_text(dialog, 202, "17345");  // mm: a little more than 65,536 units
                           return press(dialog, IDOK), true;
                       },
                       press_button(IDCANCEL)});
        geo_show_placement_dialog(g_canvas.canvas);
    }
    EXPECT_EQ(answers.told, std::vector{ui_string(txt::zahl_ist_zu_gross)});
    EXPECT_EQ(surface.elements()[0].left, 50);
}

// What is typed next corrects the entry, and does not become a width.
TEST_F(SurfaceCommands, RefusedPlaceCanBeTypedAnew)
{
    constexpr int left = 202, top = 203;
    surface.add(element_at(ElementKind::picture, 20, 30, 100, 60));
    const Elements before = elements();
    g_open.selection = {0};
    const auto enter = [](int field, const char* mm, int focused) {
        return [=](HWND dialog) {
            ui_set_text(dialog, field, mm);
            ui_focus(dialog, focused);
            return press(dialog, IDOK), true;
        };
    };
    const auto expect_focus = [](int field) {
        return [=](HWND dialog) {
            EXPECT_EQ(GetDlgCtrlID(GetFocus()), field);
            return ui_set_text(dialog, field, "1"), true;
        };
    };
    UiScript user({enter(left, "500", IDOK), expect_focus(left), enter(top, "500", top), expect_focus(top),
                   press_button(IDCANCEL)});
    geo_show_placement_dialog(g_canvas.canvas);
    EXPECT_EQ(answers.told.size(), 2u);
    EXPECT_EQ(elements(), before);
}

TEST_F(SurfaceCommands, SeveralElementsChangeOnlyInWhatIsTyped)
{
    constexpr int width = 200, height = 201, left = 202;
    surface.add(element_at(ElementKind::barcode, 20, 30, 40, 20));
    surface.add(element_at(ElementKind::barcode, 70, 60, 50, 20));
    surface.add(element_at(ElementKind::text, 150, 30)).text = "Wein";
    geo_group_elements(elements(), std::array{0, 1});
    const Elements before = elements();
    canvas_select({0, 1, 2});
    const auto edit = [](void (*show)(HWND), std::vector<std::pair<int, std::string>> typed) {
        UiScript user({[&](HWND dialog) {
            for (const auto& [field, text] : typed)
                ui_set_text(dialog, field, text);
            EXPECT_EQ(ui_get_text(dialog, width), "");
            press(dialog, 402);  // inches and back
            press(dialog, 401);
            return press(dialog, IDOK), true;
        }});
        show(g_canvas.canvas);
    };
    edit(pic_show_size_dialog, {});
    edit(geo_show_placement_dialog, {});
    EXPECT_EQ(elements(), before);

    edit(pic_show_size_dialog, {{height, "10"}});  // mm
    EXPECT_EQ(elements()[0].box_width, 40);
    EXPECT_EQ(elements()[1].box_width, 50);
    EXPECT_NEAR(elements()[1].box_height, mm_to_units(10), 1);
    EXPECT_EQ(elements()[2], before[2]);

    edit(geo_show_placement_dialog, {{left, "2"}});
    EXPECT_NEAR(elements()[0].left, mm_to_units(2), 1);
    EXPECT_EQ(elements()[1].left - elements()[0].left, 50) << "a group keeps its shape";
    EXPECT_EQ(elements()[1].top, 60);
    EXPECT_NEAR(elements()[2].left, mm_to_units(2), 2);
}

TEST_F(SurfaceCommands, TheOtherSideOfAPhotoFollowsUntilItIsTypedToo)
{
    constexpr int width = 200, height = 201;
    const auto type = [](HWND dialog, int field, const char* mm) {
        ui_focus(dialog, field);
        ui_set_text(dialog, field, mm);
    };
    surface.add(element_at(ElementKind::picture, 20, 30, 250, 125));
    g_open.selection = {0};
    UiScript user({[&](HWND dialog) {
        type(dialog, height, "3");
        EXPECT_EQ(ui_get_text(dialog, width), "6");
        type(dialog, height, "6");
        EXPECT_EQ(ui_get_text(dialog, width), "12");
        type(dialog, width, "7");
        EXPECT_EQ(ui_get_text(dialog, height), "6");
        return press(dialog, IDOK), true;
    }});
    pic_show_size_dialog(g_canvas.canvas);
    EXPECT_NEAR(elements()[0].box_width, mm_to_units(7) * dots_per_unit, 2);
    EXPECT_NEAR(elements()[0].box_height, mm_to_units(6) * dots_per_unit, 2);
}

TEST_F(SurfaceCommands, SizeOfASeriesHoldsOnAllLabels)
{
    ElementRecord number = element_at(ElementKind::running_number, 10, 10, 40, 20);
    number.link_number = 7;
    for (LabelPosition& label : g_open.document.labels)
        label.elements = {number};
    g_open.selection = {0};
    {
        UiScript user({[](HWND dialog) {
            ui_set_text(dialog, 200, "20");  // mm
            return press(dialog, IDOK), true;
        }});
        pic_show_size_dialog(g_canvas.canvas);
    }
    EXPECT_NEAR(elements()[0].box_width, mm_to_units(20), 1);
    for (const LabelPosition& label : g_open.document.labels)
        EXPECT_EQ(label.elements[0].box_width, elements()[0].box_width);
}

TEST_F(SurfaceCommands, RegisterSheetsAreDividedAsChosen)
{
    constexpr int shown = 1226, printed = 1227, with_letters = 1229, international = 1230;
    SheetFormat& format = g_open.document.format;
    format.columns = format.rows = 1;
    format.label_width = 210, format.label_height = 297;
    const RegisterDivision& division = g_open.document.division;
    const auto choose_tabs = [&](HWND sheet, int row) {
        SendDlgItemMessageA(shown_page(sheet), 1224, CB_SETCURSEL, row, 0);
        SendMessageA(shown_page(sheet), WM_COMMAND, MAKEWPARAM(1224, CBN_SELCHANGE), 0);
    };
    const auto click = [&](HWND sheet, std::initializer_list<int> controls) {
        for (const int control : controls)
            SendMessageA(shown_page(sheet), WM_COMMAND, MAKEWPARAM(control, BN_CLICKED), 0);
    };
    {
        UiScript user({[&](HWND sheet) {
            choose_tabs(sheet, 5);
            EXPECT_EQ(division.tabs, -1);  // a number alone does not switch it on
            click(sheet, {international, printed});
            EXPECT_EQ(division, (RegisterDivision{20, true, true, false, true}));
            choose_tabs(sheet, 0);  // five rows have no letters
            EXPECT_EQ(division, (RegisterDivision{5, false, false, false, true}));
            click(sheet, {with_letters, shown});
            return press(sheet, IDCANCEL), true;
        }});
        view_show_view_aids_sheet(g_canvas.canvas, ViewAidsPage::register_division);
    }
    EXPECT_EQ(division, (RegisterDivision{5, false, false, false, false}));
    undo_step_back();
    EXPECT_EQ(division.tabs, -1);
}

TEST_F(SurfaceCommands, WorkAreasAreChangedAndDeletedInTheirDialogs)
{
    Document& document = g_open.document;
    document.set_work_area({1, 10, 20, 100, 50});
    document.work_areas[1] = {1, 30, 30, 60, 60};
    document.work_area_count = 2;
    document.labels[3].work_area_kind = 1;
    {
        UiScript user({[](HWND dialog) {
                           press(dialog, 400);  // pixels
                           return true;
                       },
                       [](HWND dialog) {
                           if (ui_get_text(dialog, 200) != "100")
                               return false;
                           ui_set_text(dialog, 200, "5000");  // too wide
                           return press(dialog, IDOK), true;
                       },
                       [](HWND dialog) {
                           ui_set_text(dialog, 200, "120");
                           return press(dialog, IDOK), true;
                       }});
        canvas_show_work_area_size_dialog(g_canvas.canvas);
    }
    EXPECT_EQ(document.work_areas[0].width, 120);
    EXPECT_EQ(document.work_areas[0].x, 10);
    UiScript user({press_button(5),  // deletes the one in force
                   [&](HWND dialog) { return document.work_area_count == 1 && (press(dialog, IDOK), true); }});
    canvas_show_work_area_activation_dialog(g_canvas.canvas);
    EXPECT_EQ(document.work_areas[0].x, 30);
    EXPECT_EQ(document.labels[3].work_area_kind, 0);
    EXPECT_FALSE(document.work_area());
}
