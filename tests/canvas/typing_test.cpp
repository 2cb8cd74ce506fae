#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <string>
#include <tuple>
#include <utility>

#include "barcode/series.h"
#include "barcode/series_type.h"
#include "canvas/caret.h"
#include "canvas/drop.h"
#include "canvas/element_commands.h"
#include "canvas/go_on_typing.h"
#include "canvas/keyboard.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "canvas/sheet_overview.h"
#include "canvas/text_place.h"
#include "doc/element_file.h"
#include "doc/linked_elements.h"
#include "doc/saved_state.h"
#include "doc/undo.h"
#include "geometry/aligning.h"
#include "geometry/element_box.h"
#include "geometry/fixed_font.h"
#include "geometry/groups.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/quarter_turn.h"
#include "geometry/sample_label.h"
#include "geometry/seen_place.h"
#include "geometry/selection.h"
#include "print/page_check.h"
#include "print/sheet_pages.h"
#include "render/cut_letters.h"
#include "strings_main.h"
#include "support/measure.h"
#include "text/character_grid.h"
#include "text/new_text.h"
#include "text_dialogs/charset_dialog.h"
#include "text_dialogs/text_changes.h"
#include "ui.h"
#include "work_surface.h"

static void type(const char* text)
{
    for (; *text; ++text)
        SendMessageA(g_canvas.canvas, WM_CHAR, static_cast<unsigned char>(*text), 1);
}

class TypedText : public testing::TestWithParam<int> {
protected:
    void keys(std::initializer_list<int> keys)
    {
        for (const int key : keys)
            SendMessageA(g_canvas.canvas, WM_KEYDOWN, key, 1);
    }
    std::string text(int element) { return surface.elements()[element].text; }

    FixedFont font;  // 40 dots: letters of 6.4 units, lines of 12
    Answers answers;
    WorkSurface surface{GetParam()};
};
INSTANTIATE_TEST_SUITE_P(, TypedText, testing::Values(0, 90, 180, 270));

TEST_P(TypedText, IsCorrectedWhereItsLettersAreSeenAlsoWhenTheyAreMirrored)
{
    surface.click({60, 40});
    type("Lager");
    surface.elements()[0].set_style(style_mirrored, true);
    const RECT box = surface.box(0);
    surface.click({box.left + 8, (box.top + box.bottom) / 2});  // on the e, nearer to the r
    EXPECT_EQ(g_canvas.caret_index, 4);
    const POINT caret = canvas_caret_place(g_open.scene(), surface.elements()[0], 4);
    EXPECT_NEAR(caret.x, box.left + width_of(box) / 5, 2);
}

TEST_P(TypedText, StandsLineBelowLineAndCanBeTakenBack)
{
    const Document before = g_open.document;
    surface.click({30, 40});
    type("Größe\rÄpfel 3 €");
    ASSERT_EQ(surface.elements().size(), 2u);
    EXPECT_EQ(text(0), "Größe");
    EXPECT_EQ(text(1), "Äpfel 3 €");
    EXPECT_NEAR(surface.box(1).left, surface.box(0).left, 1);
    EXPECT_GT(surface.box(1).top, surface.box(0).top + 5);

    canvas_set_tool(ToolMode::select);
    const Document typed = g_open.document;
    undo_step_back();
    EXPECT_EQ(surface.elements().size(), 1u);  // a line is a step
    undo_step_back();
    EXPECT_EQ(g_open.document, before);
    undo_step_forward();
    undo_step_forward();
    EXPECT_EQ(g_open.document, typed);
}

TEST_P(TypedText, BeginsAnEmptyLabelWithoutAClick)
{
    const Document before = g_open.document;
    type("Wein\rrot");
    ASSERT_EQ(surface.elements().size(), 2u);
    EXPECT_EQ(text(0), "Wein");
    EXPECT_EQ(text(1), "rot");
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), surface.elements()[0]));
    undo_step_back();
    undo_step_back();
    EXPECT_EQ(g_open.document, before);
}

TEST_P(TypedText, BeginsOnTheFrontOfAFoldedCard)
{
    SheetFormat& format = g_open.document.format;
    const struct {
        const char* code;
        int shape_code;
        bool is_fold_upright;
    } cards[] = {{"T9", 0, false}, {"", 1, false}, {"a3", 0, true}, {"", 3, true}};
    for (const auto& card : cards) {
        surface.elements().clear();
        format.code = card.code, format.shape_code = static_cast<int16_t>(card.shape_code);
        geo_apply_label_size(g_open.document, g_open.view);
        ElementRecord number = text_new_element("Nr. 1");
        canvas_place_new_element(number);
        surface.elements().push_back(number);
        const RECT numbered = surface.box(0);
        surface.elements().clear();
        canvas_put_below({text_new_element("Name")});
        ASSERT_EQ(surface.elements().size(), 1u);
        const RECT chosen = surface.box(0);
        canvas_select({});
        surface.elements().clear();
        type("Anna");
        ASSERT_EQ(surface.elements().size(), 1u);
        EXPECT_NEAR(chosen.top, surface.box(0).top, 1);
        for (const RECT& box : {numbered, surface.box(0)})
            if (g_open.view.is_upright() == card.is_fold_upright)
                EXPECT_GE(box.left, g_open.view.shown_width_px() / 2);
            else
                EXPECT_GE(box.top, g_open.view.shown_height_px() / 2);
        canvas_set_tool(ToolMode::select);
    }
}

TEST_P(TypedText, BeginsBetweenTheFoldsAndTheHoleOfASpine)
{
    SheetFormat& format = g_open.document.format;
    const struct {
        int16_t shape_code;
        double width, height;
        RECT panel_mm;
    } spines[] = {{36, 192, 61.5, {30, 0, 181, 62}}, {28, 61.5, 285, {0, 34, 62, 202}}};
    for (const auto& spine : spines) {
        surface.elements().clear();
        format.shape_code = spine.shape_code;
        format.label_width = spine.width, format.label_height = spine.height;
        geo_apply_label_size(g_open.document, g_open.view);
        const auto px = [](LONG mm) { return static_cast<LONG>(mm_to_units(mm) / g_open.view.zoom); };
        const RECT& mm = spine.panel_mm;
        const RECT panel = geo_orient_rect(g_open.view, {px(mm.left), px(mm.top), px(mm.right), px(mm.bottom)});
        type("Akte");
        ASSERT_EQ(surface.elements().size(), 1u);
        const RECT text = surface.box(0);
        RECT common;
        IntersectRect(&common, &panel, &text);
        EXPECT_TRUE(EqualRect(&common, &text)) << text.left << ' ' << text.top;
        canvas_set_tool(ToolMode::select);
    }
}

TEST_P(TypedText, BeginsAboveTheHoleOfADisc)
{
    SheetFormat& format = g_open.document.format;
    format.shape_code = shape_ring;
    format.label_width = format.label_height = 117, format.inner_diameter = 41;
    geo_apply_label_size(g_open.document, g_open.view);
    type("Musik zum Fest am See");
    ASSERT_EQ(surface.elements().size(), 1u);
    EXPECT_LT(surface.box(0).bottom, g_open.view.shown_height_px() * (117 - 41) / 2 / 117);
    Elements moved = surface.elements();
    geo_leave_cut_corner(g_open.scene(), moved);
    EXPECT_EQ(moved, surface.elements()) << "it lies on the disc";
}

TEST_P(TypedText, HasTwoLinesOnTheLidOfATube)
{
    SheetFormat& format = g_open.document.format;
    format.shape_code = shape_round;
    format.label_width = format.label_height = 9.5;
    geo_apply_label_size(g_open.document, g_open.view);
    g_text_font.lfHeight = text_font_height(7);
    type("A1\rB2");
    ASSERT_EQ(surface.elements().size(), 2u);
    Elements moved = surface.elements();
    geo_leave_cut_corner(g_open.scene(), moved);
    EXPECT_EQ(moved, surface.elements());
}

TEST_P(TypedText, BeginsWhereItsLineHasRoom)
{
    for (const bool in_work_area : {false, true}) {
        surface.elements().clear();
        if (in_work_area)
            g_open.document.set_work_area({0, 20, 20, 140, 160});
        const RECT room = geo_get_room(g_open.document, g_open.view);
        surface.click({room.left + 20, room.bottom - 2});
        type("g");
        ASSERT_EQ(surface.elements().size(), 1u);
        EXPECT_TRUE(geo_lies_on_label(g_open.scene(), surface.elements()[0]));
        EXPECT_EQ(text(0), "g");
        canvas_set_tool(ToolMode::select);
    }
}

TEST_P(TypedText, BeginsAtASlowClickToo)
{
    surface.click({30, 40});
    type("alt");
    surface.hold({120, 80});
    surface.move({121, 80});
    surface.release({121, 80});
    type("neu");
    ASSERT_EQ(surface.elements().size(), 2u);
    EXPECT_EQ(text(0), "alt");
    EXPECT_EQ(text(1), "neu");
}

TEST_P(TypedText, GoesOnAfterAClickJustBehindIt)
{
    surface.click({30, 40});
    type("Emma");
    const RECT box = surface.box(0);
    surface.click({box.right + 3, box.bottom - 4});
    type("nuel");
    EXPECT_EQ(text(0), "Emmanuel");
    surface.click({surface.box(0).right + 20, box.bottom - 4});
    type("2 €");
    ASSERT_EQ(surface.elements().size(), 2u);
    EXPECT_EQ(text(1), "2 €");
}

TEST_P(TypedText, BesideAFieldStandsInItsLineAndLooksLikeIt)
{
    g_open.view.zoom = 0.7;
    canvas_update_layout();
    const ElementRecord small = text_new_element("je kg");
    for (const ElementKind kind : {ElementKind::db_field, ElementKind::month_series}) {
        surface.elements().clear();
        ElementRecord price = text_new_element("12,50");
        price.kind = kind;
        price.color = RGB(200, 0, 0);
        price.set_letter_height(-100);
        price.move_to({103, 41});
        surface.add(price);
        const RECT box = surface.box(0);
        const LONG middle = (box.top + box.bottom) / 2;
        surface.click({box.right + 4, middle});
        type("€");
        text_take_look_of(small);
        surface.click({box.left - 80, middle});
        type("ab");
        ASSERT_EQ(surface.elements().size(), 3u);
        for (const ElementRecord& text : {surface.elements()[1], surface.elements()[2]}) {
            EXPECT_EQ(geo_get_seen_place(g_open.scene(), text).y, 41) << text.text;
            EXPECT_EQ(text.letter_height(), -100) << text.text;
            EXPECT_EQ(text.color, price.color) << text.text;
        }
        surface.elements().resize(1);
        surface.elements()[0].set_letter_height(-40);
        const RECT small_box = surface.box(0);
        surface.click({small_box.right + 80, small_box.bottom - 3});
        type("kg");
        EXPECT_EQ(geo_get_seen_place(g_open.scene(), surface.elements()[1]).y, 41) << "some way beside it";
        surface.elements()[0] = price;
        // The second line of small print
        text_take_look_of(small);
        surface.elements().resize(1);
        ElementRecord first = small;
        first.move_to({std::lround((box.right + 4) * 0.7), 41});
        surface.add(first);
        const LONG below = surface.box(1).bottom + 4;
        surface.click({box.right + 8, below});
        type("netto");
        ASSERT_EQ(surface.elements().size(), 3u);
        EXPECT_NEAR(surface.box(2).top, below, 1);
    }
}

TEST_P(TypedText, StandsInTheWhiteAboveALargeNumberInTheUsualSize)
{
    text_measure_by(nullptr);
    const ElementRecord usual = text_new_element("");
    for (const ElementKind kind : {ElementKind::running_number, ElementKind::text})
        for (const double zoom : {0.7, 1.0})
            for (const bool is_selected : {false, true}) {
                SCOPED_TRACE(std::to_string(int(kind)) + " at " + std::to_string(zoom) +
                             (is_selected ? " selected" : ""));
                g_open.view.zoom = zoom;
                canvas_update_layout();
                surface.elements().clear();
                canvas_select({});
                ElementRecord number = usual;
                number.kind = kind, number.text = "1g";
                if (kind == ElementKind::running_number)
                    number.set_series_type(series_text);
                number.set_letter_height(text_font_height(120));
                number.move_to({20, 10});
                surface.add(number);
                text_take_look_of(number);
                if (is_selected)
                    canvas_select({0});
                const RECT box = surface.box(0);
                const POINT white = {surface.middle(0).x, box.top + std::lround(mm_to_units(2) / zoom)};
                surface.click(white);
                type("Team");
                ASSERT_EQ(surface.elements().size(), 2u);
                EXPECT_EQ(text(1), "Team");
                EXPECT_EQ(surface.elements()[1].letter_height(), usual.letter_height());
                EXPECT_NEAR(surface.box(1).left, white.x, 1);
                EXPECT_NEAR(surface.box(1).top, white.y, 1);
                const POINT tail = {box.right - width_of(box) / 4, box.bottom - height_of(box) / 20};
                EXPECT_EQ(geo_find_element_at(g_open.scene(), tail), 0) << "the letter g goes down there";
            }
}

static void step_back()
{
    const auto typing = canvas_present_typing();
    canvas_set_tool(ToolMode::select);
    undo_step_back();
    canvas_type_after_step(*typing);
}

TEST_P(TypedText, GoesOnOnTheLabelThatAStepBackIsAbout)
{
    g_open.sheet_view = true;
    const auto& labels = g_open.document.labels;
    type("Essen\rSuppe");
    view_choose_next_label(1);
    type("Ida");
    view_choose_next_label(-1);
    canvas_place_caret(0, 5);
    type(" Montag");
    view_choose_next_label(1);
    step_back();
    type("!");
    EXPECT_EQ(labels[0].elements[0].text, "Essen!");

    surface.click({60, 100});
    type("Eis");
    const RECT added = surface.box(2);
    view_choose_next_label(1);
    step_back();
    type("Obst");
    ASSERT_EQ(labels[0].elements.size(), 3u);
    EXPECT_EQ(text(2), "Obst");
    EXPECT_EQ(surface.box(2).left, added.left);
    EXPECT_EQ(surface.box(2).top, added.top);
    EXPECT_EQ(labels[1].elements.size(), 1u);
}

TEST_P(TypedText, GoesOnWhereTheCaretWasAfterAStepBack)
{
    surface.click({30, 40});
    type("abcd");
    canvas_place_caret(0, 2);
    type("X");
    step_back();
    type("Y");
    EXPECT_EQ(text(0), "abYcd");
    step_back();
    step_back();
    type("neu");
    ASSERT_EQ(surface.elements().size(), 1u);
    EXPECT_EQ(text(0), "neu");
}

TEST_P(TypedText, GoesOnInTheLineThatStepsBackAreAbout)
{
    type("eins\rzwei\rdrei");
    const RECT first = surface.box(0);
    for (int step = 0; step < 3; ++step)
        step_back();
    type("neu\rZeile");
    ASSERT_EQ(surface.elements().size(), 2u);
    EXPECT_EQ(surface.box(0).top, first.top);

    canvas_select({0, 1});
    canvas_delete_selection();
    surface.click({first.left + 2, first.top + 2});
    step_back();
    type("!");
    ASSERT_EQ(surface.elements().size(), 2u) << "not on the lines that are back";
    EXPECT_EQ(text(1), "Zeile!");

    type("\r");
    step_back();
    type("?");
    EXPECT_EQ(text(1), "Zeile?");

    type("\rZeile?");
    const RECT last = surface.box(2);
    step_back();
    type("!");
    EXPECT_EQ(surface.box(2).top, last.top) << "not that of the line which says the same";
}

TEST_P(TypedText, ComesBackAsAWholeWhenTooMuchOfItWasErased)
{
    type("eins\rzwei drei");
    for (const char* erased : {"\b\b", "\b\b\b\b\b\b\b\b\b"}) {
        type(erased);
        step_back();
        ASSERT_EQ(surface.elements().size(), 2u);
        EXPECT_EQ(text(1), "zwei drei");
    }
    type("\b\b\bei");
    step_back();
    step_back();
    EXPECT_EQ(text(1), "") << "a correction is one step";
}

TEST_P(TypedText, IsErasedAndPassedByWordsWithCtrl)
{
    type("Herr Bauer  aus Ulm");
    type("\x7F\x7F");
    EXPECT_EQ(text(0), "Herr Bauer  ");
    type("\x7F");
    EXPECT_EQ(text(0), "Herr ");

    BYTE before[256], held[256] = {};
    GetKeyboardState(before);
    held[VK_CONTROL] = 0x80;
    type("Weiß, Bonn");
    const auto keys_with_ctrl = [&](std::initializer_list<int> pressed) {
        SetKeyboardState(held);
        keys(pressed);
        SetKeyboardState(before);
    };
    keys_with_ctrl({VK_LEFT, VK_LEFT, VK_DELETE});
    type("Roth, ");
    EXPECT_EQ(text(0), "Herr Roth, Bonn");
    keys_with_ctrl({VK_RIGHT, VK_RIGHT});  // the second has nowhere to go
    type("!");
    EXPECT_EQ(text(0), "Herr Roth, Bonn!");
    keys({VK_HOME});
    type("  \x7F");
    EXPECT_EQ(text(0), "Herr Roth, Bonn!") << "only blanks lie before the caret";
}

TEST_P(TypedText, BackspaceGoesFromAnEmptyLineToTheOneAbove)
{
    type("eins\r\b!");
    ASSERT_EQ(surface.elements().size(), 1u);
    EXPECT_EQ(text(0), "eins!");
}

TEST_P(TypedText, BackspaceClosesALineThatHasLostItsLetters)
{
    type("Meier\rWeg 5\rTrier\rLand");
    canvas_set_tool(ToolMode::select);
    const Document before = g_open.document;
    const LONG second = surface.box(1).top, third = surface.box(2).top;
    const auto expect_up = [&] {
        ASSERT_EQ(surface.elements().size(), 3u);
        EXPECT_EQ(text(1), "Trier");
        EXPECT_NEAR(surface.box(1).top, second, 1);
        EXPECT_NEAR(surface.box(2).top, third, 1);
    };
    canvas_place_caret(1, 5);
    type("\b\b\b\b\b");
    EXPECT_EQ(surface.box(2).top, third);
    type("\b");
    expect_up();
    undo_step_back();
    EXPECT_EQ(g_open.document, before) << "in one step";

    undo_step_forward();
    expect_up();
    const Elements closed = surface.elements();
    canvas_place_caret(0, 5);
    type("\rab\b\b\b");
    EXPECT_EQ(surface.elements(), closed) << "a line between them that was given up";
    type("!");
    EXPECT_EQ(text(0), "Meier!");
}

TEST_P(TypedText, BackspaceAndDeleteCloseTheGapOfALineThatWasDeletedAsAWhole)
{
    type("Meier\rWeg 5\rTrier\rLand");
    const RECT gap = surface.box(1);
    const LONG next = surface.box(2).top;
    canvas_select({1});
    canvas_delete_selection();
    const Document before = g_open.document;
    const auto click = [&](int height) { surface.click({gap.left + 4, gap.top + height}); };
    struct {
        std::function<void()> close;
        int text, caret_index;
    } cases[] = {
        {[&] { click(4), type("\b"); }, 0, 5},
        {[&] { click(height_of(gap) - 4), type("\b"); }, 0, 5},
        {[&] { canvas_place_caret(1, 0), type("\b"); }, 1, 0},
        {[&] { canvas_place_caret(0, 5), keys({VK_DELETE}); }, 0, 5},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        c.close();
        EXPECT_EQ(std::pair(g_open.current_element, g_canvas.caret_index), std::pair(c.text, c.caret_index));
        ASSERT_EQ(surface.elements().size(), 3u);
        EXPECT_NEAR(surface.box(1).top, gap.top, 1);
        EXPECT_NEAR(surface.box(2).top, next, 1);
        const Document closed = g_open.document;
        canvas_place_caret(1, 0);
        type("\b");
        EXPECT_EQ(g_open.document, closed) << "there is no other";
        undo_step_back();
        EXPECT_EQ(g_open.document, before) << "in one step";
    }
    canvas_place_caret(1, 2);
    type("\b\b\b\b");
    EXPECT_EQ(text(1), "ier");
    EXPECT_EQ(surface.box(1).top, next) << "the key was held to erase letters";

    const RECT first = surface.box(0);
    const POINT beside = {first.right + 30, (first.top + first.bottom) / 2}, in_gap = {gap.left + 4, gap.top + 4};
    const auto expect_kept = [&](POINT at) {
        const Document kept = g_open.document;
        surface.click(at);
        type("\b");
        canvas_set_tool(ToolMode::select);
        EXPECT_EQ(g_open.document, kept);
    };
    expect_kept(beside);
    const ElementRecord name = surface.elements()[0];
    surface.elements()[0].kind = ElementKind::running_number;
    expect_kept(in_gap);
    surface.elements()[0] = name;
    const POINT up = geo_label_direction(g_open.view, {0, -5});  // by no whole line
    geo_move_element(surface.elements()[0], up.x, up.y);
    expect_kept(in_gap);
}

TEST_P(TypedText, GoesOnWhereItWasPressedThoughTheMouseTookItAlong)
{
    type("Meier\rHauptgasse 5");
    for (const bool slips : {true, false}) {
        const RECT before = surface.box(1);
        const POINT at = {canvas_caret_place(g_open.scene(), surface.elements()[1], 3).x, surface.middle(1).y};
        const int way = slips ? 8 : 20;
        surface.drag(at, {at.x + way, at.y + way});
        if (!slips)
            surface.drag({at.x + way, at.y + way}, {at.x + 2 * way, at.y + 2 * way});
        EXPECT_NEAR(surface.box(1).top, before.top + (slips ? 0 : 2 * way), 1);
        type("X");
        EXPECT_EQ(text(1), slips ? "HauXptgasse 5" : "HauXXptgasse 5");
    }
    surface.right_click(surface.middle(1));
    type("neu");
    EXPECT_EQ(text(1), "neu") << "marked to be replaced";
}

TEST_P(TypedText, GoesOnBehindAYearThatWasInserted)
{
    type("Briefe ");
    ElementRecord year = text_new_element("1970");
    year.kind = ElementKind::year;
    canvas_place_new_element(year);
    canvas_insert_element(year);
    type("bis 1979");
    ASSERT_EQ(surface.elements().size(), 3u);
    EXPECT_EQ(text(1), "1970");
    EXPECT_EQ(text(2), "bis 1979");
    EXPECT_GE(surface.box(2).left, surface.box(1).right - 1);
}

TEST_P(TypedText, BelowARowWithInsertedPartsBeginsWhereTheRowDoes)
{
    const auto insert = [](ElementRecord part) {
        canvas_place_new_element(part);
        canvas_insert_element(std::move(part));
    };
    ElementRecord year = text_new_element("2026"), symbol = text_new_element("a"), small = text_new_element("1.1.");
    small.set_letter_height(small.letter_height() / 2);
    year.kind = ElementKind::year;
    LOGFONTA symbols = symbol.font();
    symbols.lfCharSet = SYMBOL_CHARSET;
    symbol.set_font(symbols);
    for (const ElementRecord& part : {text_new_element("31.12.2026"), small, year, symbol})
        for (const char* on : {"", " um "}) {
            surface.elements().clear();
            surface.click({40, 30});
            type("am ");
            insert(part);
            type(on);
            insert(text_new_element("12:00"));
            type("\r\b!\rbis");
            const int last = static_cast<int>(surface.elements().size()) - 1;
            ASSERT_EQ(text(last), "bis");
            EXPECT_EQ(text(last - 1), "12:00!") << "Backspace leads back";
            EXPECT_NEAR(surface.box(last).left, surface.box(0).left, 1) << part.text << on;
            EXPECT_NEAR(surface.box(last).top, surface.box(0).bottom, 2) << part.text << on;
        }
}

TEST_P(TypedText, BetweenTwoLinesMovesThoseBelowWithItsFirstLetter)
{
    type("Name\rOrt\rLand");
    const Document before = g_open.document;
    const auto top = [&](int line) { return surface.box(line).top; };
    const LONG height = top(1) - top(0), end = top(2);
    for (const int lines : {1, 2}) {
        surface.click({surface.box(0).right - 1, surface.middle(0).y});
        type(lines == 1 ? "\r" : "\r\r");
        EXPECT_EQ(top(2), end);
        type("Str");
        ASSERT_EQ(surface.elements().size(), 4u);
        EXPECT_EQ(text(0), "Name");
        EXPECT_NEAR(top(3), top(0) + lines * height, 1);
        EXPECT_NEAR(top(1), top(3) + height, 1);
        EXPECT_NEAR(top(2), top(1) + height, 1);
        canvas_set_tool(ToolMode::select);
        undo_step_back();
        EXPECT_EQ(g_open.document, before);
    }
}

// Cases with a number each and a list of what is in them
TEST(LabelsOfASeries, MakeRoomOnlyForLettersThatComeToThem)
{
    Answers answers;
    WorkSurface surface;
    Document& document = g_open.document;
    type("Case 01\r4x PAR 64\r4x Safety");
    const Elements lines = surface.elements();
    ElementRecord number = element_at(ElementKind::running_number, 10, 180);
    number.source = number.text = "101", number.sub_kind = sub_kind_number_as_text;
    number.series_count = 4, number.series_step = 1;
    surface.add(number);
    ser_spread_series(document, 3);
    for (int label = 1; label < 4; ++label)
        document.labels[label].elements.insert(document.labels[label].elements.begin(), lines.begin(), lines.end());
    const auto open = [&](int label) {
        canvas_set_tool(ToolMode::select);
        document.current_label = label;
    };
    const auto tops = [&](int label) {
        std::vector<int> all;
        for (const ElementRecord& element : document.labels[label].elements)
            all.push_back(element.top);
        return all;
    };

    auto before = document.labels;
    open(2);
    canvas_place_caret(1, static_cast<int>(lines[1].text.size()));
    type("\r2x Klemmen");
    EXPECT_GT(tops(2)[2], lines[2].top);
    for (const int label : {0, 1, 3})
        EXPECT_EQ(document.labels[label], before[label]) << label;

    document.labels[1].elements[0].text = "Case 02";
    before = document.labels;
    open(0);
    g_open.selection = {0};
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-90); }));
    const int way = tops(0)[2] - lines[2].top;
    EXPECT_GT(way, 5);
    EXPECT_EQ(document.labels[1], before[1]) << "its own title has the old size";
    EXPECT_EQ(tops(3), tops(0));
    for (const int line : {1, 2, 4})
        EXPECT_NEAR(tops(2)[line], before[2].elements[line].top + way, 1) << "below the larger title";

    const std::vector<int> places = tops(2);
    g_open.selection = {2};
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_font_weight(FW_BOLD); }));
    EXPECT_EQ(document.labels[2].elements[2].font_weight(), FW_BOLD);
    EXPECT_EQ(tops(2), places);
}

TEST_P(TypedText, BetweenLinesThatBeginElsewhereStandsUponNone)
{
    struct Line {
        std::string text;
        int left;
    };
    const Line wide = {std::string(25, 'w'), 20}, narrow = {"1931", 120};
    for (const auto& [next, last] : {std::pair(wide, narrow), {narrow, wide}}) {
        surface.elements().clear();
        int top = 20;
        for (const Line& line : {Line{"Name", 20}, next, last}) {
            ElementRecord text = text_new_element(line.text);
            geo_place_rotated(g_open.scene(), text);
            geo_set_seen_place(g_open.scene(), text, {line.left, top});
            surface.elements().push_back(text);
            top += 12;
        }
        canvas_place_caret(0, 4);
        type("\rgeborene Freifrau");
        ASSERT_EQ(surface.elements().size(), 4u);
        for (const auto& [above, below] : {std::pair(0, 3), {3, 1}, {1, 2}})
            EXPECT_NEAR(surface.box(below).top, surface.box(above).top + 12, 2) << text(below);
    }
}

TEST_P(TypedText, BetweenLinesOfAGroupKeepsTheEmptyOneFartherBelow)
{
    type("Name\rOrt");
    const int height = surface.box(1).top - surface.box(0).top, free = height * 9 / 10;
    ElementRecord text = text_new_element("Land");
    geo_place_rotated(g_open.scene(), text);
    geo_set_seen_place(g_open.scene(), text, {surface.box(0).left, surface.box(1).top + height + free});
    surface.elements().push_back(text);
    geo_group_elements(surface.elements(), std::vector{0, 1});
    const int first = surface.box(0).top;
    canvas_place_caret(0, 4);
    type("\rStr");
    EXPECT_NEAR(surface.box(2).top, surface.box(1).top + height + free, 2);
    EXPECT_TRUE(geo_share_group(surface.elements()[3], surface.elements()[0])) << "it is one of them";
    EXPECT_EQ(surface.box(0).top, first);
}

TEST_P(TypedText, BetweenLinesAtTheEdgeMovesBackWhenItIsLonger)
{
    surface.click({g_open.view.shown_width_px() - 50, 40});
    type("Wein\rrot");
    canvas_place_caret(0, 4);
    type("\rRebenhof 2024");
    ASSERT_EQ(surface.elements().size(), 3u);
    EXPECT_EQ(text(2), "Rebenhof 2024");
    EXPECT_GT(surface.box(1).top, surface.middle(2).y);
}

TEST_P(TypedText, BetweenTheLinesOfASpineMovesTheNextOne)
{
    for (const int angle : {90, 270}) {
        surface.elements().clear();
        for (const int line : {0, 1}) {
            ElementRecord text = text_new_element(line == 0 ? "Akten" : "2026");
            text.angle = angle;
            text.move_to({angle == 90 ? 150 + 12 * line : 150 - 12 * line, 100});
            surface.add(text);
        }
        canvas_place_caret(0, 5);
        type("\rStr");
        ASSERT_EQ(surface.elements().size(), 3u);
        const auto distance = [&](int one, int other) {
            return std::hypot(surface.elements()[one].left - surface.elements()[other].left,
                              surface.elements()[one].top - surface.elements()[other].top);
        };
        EXPECT_NEAR(distance(0, 2), 12, 1) << angle;
        EXPECT_NEAR(distance(2, 1), 12, 1) << angle;
        EXPECT_NEAR(distance(0, 1), 24, 2) << angle;
    }
}

TEST_P(TypedText, MakesRoomAgainAfterAStepBack)
{
    type("Name\rOrt");
    const auto top = [&](int line) { return surface.box(line).top; };
    const LONG height = top(1) - top(0);
    surface.click({surface.box(0).right - 1, surface.middle(0).y});
    type("\rStr");
    step_back();
    type("Weg");
    ASSERT_EQ(surface.elements().size(), 3u);
    EXPECT_NEAR(top(2), top(0) + height, 1);
    EXPECT_NEAR(top(1), top(2) + height, 1);
}

TEST_P(TypedText, IsChangedWhereItWasClickedAlsoWhenItIsTurned)
{
    for (const int angle : {0, 90, 180, 270, 30}) {
        surface.elements().clear();
        ElementRecord spine = text_new_element("2026");
        spine.angle = angle;
        spine.move_to({80, 80});
        surface.add(spine);
        const auto outline = geo_get_text_outline(g_open.scene(), surface.elements()[0]);
        const POINT end = outline[1], below = outline[3];
        for (const auto& [tenths, typed, changed] :  // on the nearer half of a letter and just behind the last
             {std::tuple(9, "\b7", "2027"), {11, "\b8", "2028"}, {7, "\b3", "2038"}, {3, "\b1", "1038"}}) {
            const auto at = [&](LONG POINT::*axis) {
                const LONG start = outline[0].*axis;
                return start + tenths * (end.*axis - start) / 10 + (below.*axis - end.*axis) / 2;
            };
            surface.click({at(&POINT::x), at(&POINT::y)});
            type(typed);
            ASSERT_EQ(surface.elements().size(), 1u) << angle;
            EXPECT_EQ(text(0), changed) << angle;
        }
    }
}

TEST_P(TypedText, IsChangedAtTheCaret)
{
    surface.click({30, 40});
    type("abcd");
    keys({VK_LEFT, VK_LEFT});
    type("\bX");
    EXPECT_EQ(text(0), "aXcd");
    keys({VK_HOME, VK_DELETE, VK_END});
    type("!");
    keys({VK_RIGHT, VK_DELETE});  // nothing is there
    EXPECT_EQ(text(0), "Xcd!");
    type("\x1B\x01");  // no letters
    EXPECT_EQ(text(0), "Xcd!");

    canvas_select({0});
    type("Neu");
    EXPECT_EQ(text(0), "Neu");
    undo_step_back();
    EXPECT_EQ(text(0), "Xcd!");

    surface.elements()[0].set_state(state_locked, true);
    canvas_select({0});
    type("Neu");
    EXPECT_EQ(text(0), "Xcd!");
}

TEST_P(TypedText, MovesBackWhileItHasRoomAndEndsWhereTheLabelIsFull)
{
    surface.click({g_open.view.shown_width_px() - 40, g_open.view.shown_height_px() - 5});
    type("ab");
    const RECT begun = surface.box(0);
    type("cdefghijkl");
    EXPECT_EQ(text(0), "abcdefghijkl");
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), surface.elements()[0]));
    EXPECT_FALSE(g_canvas.at_edge);
    type("\rq");  // there is no room for another line, and q belongs to that one
    EXPECT_TRUE(g_canvas.at_edge) << "the status bar tells";
    EXPECT_EQ(text(0), "abcdefghijkl");
    EXPECT_EQ(surface.elements().size(), 1u);
    type("\b\b\b\b\b\b\b\b\b\b");
    EXPECT_FALSE(g_canvas.at_edge);
    EXPECT_EQ(surface.box(0).left, begun.left);

    type(std::string(100, 'n').c_str());
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), surface.elements()[0]));
    EXPECT_TRUE(g_canvas.at_edge);
    keys({VK_ESCAPE});
    EXPECT_FALSE(g_canvas.at_edge) << "the user has seen it";
}

TEST_P(TypedText, EndsAtTheEdgeOfARoundLabel)
{
    g_open.document.format.shape_code = shape_round;
    geo_apply_label_size(g_open.document, g_open.view);
    surface.click({g_open.view.shown_width_px() * 5 / 8, g_open.view.shown_height_px() / 8});
    type("i");
    const RECT begun = surface.box(0);
    type(std::string(100, 'i').c_str());
    EXPECT_TRUE(g_canvas.at_edge);
    EXPECT_LT(surface.box(0).left, begun.left) << "it moves back while it has room";
    EXPECT_EQ(surface.box(0).top, begun.top);
    EXPECT_LE(draw_find_cut_letters(g_open.document, surface.elements(), surface.elements()[0]), 1);
}

TEST_P(TypedText, ThatHadNoRoomForAllItsLettersIsNamedOnceBeforeItIsPrinted)
{
    const std::string name(g_open.view.shown_width_px() / 7, 'n');
    surface.click({5, 5});
    type((name + "zu Aren\rWeg 5 \r").c_str());
    type((name + "zu Ulm\b\b").c_str());  // this one is corrected
    const std::string cut = text(0);
    ASSERT_LT(cut.size(), (name + "zu Aren").size());
    ASSERT_LT(text(2).size(), cut.size());

    Document opened = g_open.document;  // from its file, on another day
    for (ElementRecord& text : opened.elements()) {
        ByteWriter file;
        doc_write_element(file, text);
        ByteReader reader(file.result());
        text = doc_parse_element(reader).value();
    }
    const SheetPages pages = prt_document_pages(opened, "");
    answers.buttons = {IDCANCEL, IDOK};
    EXPECT_FALSE(prt_may_print(nullptr, pages, {}));
    EXPECT_NE(answers.last().find(":\n" + name + "zu Aren\n\n"), std::string::npos) << answers.last();
    EXPECT_TRUE(prt_may_print(nullptr, pages, {}));
    EXPECT_TRUE(prt_may_print(nullptr, pages, {}));
    EXPECT_EQ(answers.told.size(), 2u);
}

TEST_P(TypedText, GetsTheLettersThatHadNoRoomAsSoonAsItHasRoom)
{
    surface.click({5, 5});
    type(std::string(200, 'n').c_str());
    const std::string name = text(0).substr(1), whole = name + " Klasse 2026";
    const auto set_height = [](int dots) {
        return text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(dots); });
    };
    const struct {
        const char* typed_then;
        bool comes_back;
    } cases[] = {{"", true}, {"\rWeg 5", true}, {"\b", false}, {"\rKlasse 2026", false}};
    const ElementRecord usual = text_new_element("");
    for (const auto& [typed_then, comes_back] : cases) {
        surface.elements().clear();
        text_take_look_of(usual);
        surface.click({5, 5});
        type(whole.c_str());
        type(typed_then);
        const std::string cut = text(0);
        ASSERT_LT(cut.size(), whole.size());
        canvas_place_caret(0, static_cast<int>(cut.size()));
        EXPECT_TRUE(set_height(-20));
        EXPECT_EQ(text(0), comes_back ? whole : cut) << typed_then;
        EXPECT_TRUE(geo_lies_on_label(g_open.scene(), surface.elements()[0]));
        if (comes_back) {
            EXPECT_FALSE(set_height(-40)) << "nothing is lost unasked";
            EXPECT_EQ(text(0), whole);
            type("!");
            EXPECT_EQ(text(0), whole + "!");
        }
    }
}

TEST_P(TypedText, InLinesThatHadNoRoomIsNamedBeforePrintingAndComesInSmallerLetters)
{
    const int room = g_open.view.shown_height_px() / 12;
    std::vector<std::string> lines;
    for (int i = 0; i < room + 3; ++i)
        lines.push_back("Nr. " + std::to_string(i + 10));
    surface.click({5, 5});
    for (const std::string& line : lines)
        type((line + "\r").c_str());
    canvas_set_tool(ToolMode::select);
    const size_t shown = surface.elements().size();
    ASSERT_LT(shown, lines.size());

    answers.buttons = {IDCANCEL};
    EXPECT_FALSE(prt_may_print(nullptr, prt_document_pages(g_open.document, ""), {}));
    std::string missing = ":";
    for (size_t i = shown - 1; i < lines.size(); ++i)
        missing += "\n" + lines[i];
    EXPECT_NE(answers.last().find(missing + "\n\n"), std::string::npos) << answers.last();

    ElementRecord box;  // its letters are no line of text that is being written
    box.kind = ElementKind::text_box;
    box.set_box_text("Regal");
    surface.elements().push_back(box);
    for (int i = 0; i < static_cast<int>(shown); ++i)
        g_open.selection.push_back(i);
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-20); }));
    surface.elements().erase(surface.elements().begin() + static_cast<int>(shown));
    ASSERT_EQ(surface.elements().size(), lines.size());
    for (size_t i = 0; i < lines.size(); ++i) {
        EXPECT_EQ(text(i), lines[i]);
        EXPECT_TRUE(geo_lies_on_label(g_open.scene(), surface.elements()[i]));
        EXPECT_TRUE(i == 0 || surface.box(i).top >= surface.box(i - 1).bottom - 2);
    }
}

TEST_P(TypedText, WithoutRoomBetweenLinesIsTakenBackBeforeLettersOfTheLineAbove)
{
    surface.click({5, 5});
    for (int i = 0; i < g_open.view.shown_height_px() / 12 - 1; ++i)
        type("2 Degen\r");
    canvas_place_caret(1, 7);
    const Document full = g_open.document;
    type("\rabc");
    EXPECT_TRUE(g_canvas.at_edge);
    type("\b\b\b");
    EXPECT_FALSE(g_canvas.at_edge);
    EXPECT_EQ(text(1), "2 Degen");
    type("\b");
    EXPECT_EQ(g_open.document, full);
    EXPECT_EQ(g_open.current_element, 1);
    EXPECT_TRUE(prt_may_print(nullptr, prt_document_pages(g_open.document, ""), {}));
}

TEST_P(TypedText, ThatWentOnInTheMiddleOfAWordOnTheNextLineLacksNothing)
{
    surface.click({5, 5});
    type(std::string(200, 'n').c_str());
    const std::string full = text(0);
    surface.elements().clear();
    surface.click({5, 5});
    type((full + "n Klasse 2026").c_str());
    type("\rn Klasse 2026");
    canvas_place_caret(0, 0);
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-20); }));
    EXPECT_EQ(text(0), full);
}

TEST_P(TypedText, BelowALargePriceBeginsInSmallerLetters)
{
    const auto set_height = [](int dots) {
        return text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(dots); });
    };
    const int large = -static_cast<int>(g_open.view.shown_height_px() * dots_per_unit * 3 / 5);
    surface.click({5, 2});
    type("3");
    EXPECT_TRUE(set_height(large));
    type("9\rj");
    EXPECT_TRUE(g_canvas.at_edge) << "not in large letters";
    EXPECT_TRUE(set_height(-40));
    type("je 100 g");
    ASSERT_EQ(surface.elements().size(), 2u);
    EXPECT_EQ(surface.elements()[0].letter_height(), large);
    EXPECT_EQ(text(0), "39");
    EXPECT_EQ(text(1), "je 100 g");
    EXPECT_GE(surface.box(1).top, surface.box(0).bottom - 2);
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), surface.elements()[1]));
}

TEST_P(TypedText, InLargerLettersStaysBelowTheLineAboveAlsoInTheMiddleOfTheLabel)
{
    surface.click({5, 2});
    type("Rad\r");
    const int middle = g_open.view.shown_height_px() / 2;
    const POINT down = geo_label_direction(g_open.view, {0, middle - surface.middle(1).y});
    type("\b");
    geo_move_element(surface.elements()[0], down.x, down.y);
    type("\r");
    ASSERT_NEAR(surface.middle(1).y, middle, 1);
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-60); }));
    type("29");
    ASSERT_EQ(surface.elements().size(), 2u);
    EXPECT_EQ(text(1), "29");
    EXPECT_GE(surface.box(1).top, surface.box(0).bottom - 2);
}

TEST_P(TypedText, GoesOnBeginningAtOnePlaceWhenOneOfItsLinesMovesBack)
{
    surface.click({g_open.view.shown_width_px() - 80, 40});
    type("Hans\rMeier\r\r");
    const LONG begun = surface.box(0).left;
    for (const int line : {0, 1}) {
        type("Gartenstadt am See");
        EXPECT_LT(surface.box(line).left, begun - 20);
        step_back();
        type("Ort");
        EXPECT_NEAR(surface.box(2).left, begun, 1);
        step_back();
    }
    type("Gartenstadt am See");
    type("\rLand");
    ASSERT_EQ(surface.elements().size(), 4u);
    for (const int line : {0, 1, 3})
        EXPECT_NEAR(surface.box(line).left, surface.box(2).left, 1);
    EXPECT_GT(surface.box(2).top, surface.box(1).bottom);

    step_back();
    step_back();
    EXPECT_NEAR(surface.box(0).left, begun, 1);
}

TEST_P(TypedText, TooLongForItsPlaceReturnsThereWhenItIsShortenedLater)
{
    surface.click({40, 10});
    type("Los 7\rVase\r80 Euro");
    const LONG begun = surface.box(1).left;
    canvas_place_caret(1, 4);
    type(std::string(100, 'n').c_str());
    ASSERT_LT(surface.box(1).left, begun - 10);
    const std::string longest = text(1);
    canvas_place_caret(2, 0);
    canvas_place_caret(1, static_cast<int>(longest.size()));
    type(std::string(longest.size() - 4, '\b').c_str());
    EXPECT_EQ(surface.box(1).left, begun);

    undo_step_back();
    ASSERT_EQ(text(1), longest);
    canvas_select({1});
    type("Teller");
    EXPECT_EQ(surface.box(1).left, begun);

    undo_step_back();
    ASSERT_EQ(text(1), longest);
    canvas_select({1});
    EXPECT_TRUE(text_replace_selected(nullptr, "Tasse", TextAnchor::start));
    EXPECT_EQ(surface.box(1).left, begun) << "by its dialog, too";
}

TEST_P(TypedText, TooLongForTheLabelReturnsToItsPlaceInSmallerLetters)
{
    for (const bool is_selected : {false, true}) {
        surface.elements().clear();
        surface.click({40, 40});
        type("n");
        const LONG begun = surface.box(0).left;
        type(std::string(200, 'n').c_str());
        ASSERT_LT(surface.box(0).left, begun - 20) << "it fills the label as if it had been put in the middle";
        if (is_selected)
            canvas_select({0});
        const int height = surface.elements()[0].letter_height();
        for (const int smaller : {0, 2, 10})
            EXPECT_TRUE(
                text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(height + smaller); }));
        EXPECT_NEAR(surface.box(0).left, begun, 1);
        canvas_place_caret(0, 1);
        type("n\rOrt");
        for (const int line : {0, 1})
            EXPECT_NEAR(surface.box(line).left, begun, 1);
    }
}

TEST_P(TypedText, ReturnsToItsPlaceInSmallerLettersAlsoAfterAnotherHasGotLargerOnes)
{
    surface.click({40, 70});
    type("n");
    const LONG begun = surface.box(0).left;
    type(std::string(100, 'n').c_str());
    surface.click({40, 20});
    type("Titel");
    ASSERT_EQ(surface.elements().size(), 2u);
    const int height = surface.elements()[0].letter_height();
    canvas_select({1});
    EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(height - 2); }));
    canvas_select({0});
    EXPECT_TRUE(text_change_targets(nullptr, [=](ElementRecord& text) { text.set_letter_height(height + 10); }));
    EXPECT_NEAR(surface.box(0).left, begun, 1);
}

TEST_P(TypedText, BelowALineThatMovedBackKeepsItThere)
{
    surface.click({40, 40});
    type((std::string(100, 'n') + "\rOrt").c_str());
    canvas_place_caret(0, 1);
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-30); }));
    EXPECT_NEAR(surface.box(0).left, surface.box(1).left, 1);
}

TEST_P(TypedText, InTheMiddleOfTheLabelStaysThere)
{
    surface.click({30, 40});
    type("7");
    geo_centre_selection(g_open.document, g_open.view, {0}, SeenAxis::horizontal);
    const LONG middle = surface.middle(0).x;
    type(" Eier");
    EXPECT_NEAR(surface.middle(0).x, middle, 1) << "centred while it is typed";
    canvas_set_tool(ToolMode::select);
    canvas_place_caret(0, 1);
    keys({VK_BACK});
    type("12 a");
    EXPECT_NEAR(surface.middle(0).x, middle, 1);

    type("\r");
    const auto typing = canvas_present_typing();
    canvas_set_tool(ToolMode::select);
    canvas_go_on_typing(*typing);
    type("und Eva");
    EXPECT_NEAR(surface.middle(1).x, middle, 1) << "the next line, too, also when a command came before it";
    step_back();
    type("und Paul");
    EXPECT_NEAR(surface.middle(1).x, middle, 1) << "and what is written in its place";

    surface.click({middle - 20, 90});
    type("n");
    const LONG start = surface.box(2).left;
    type("ew line");
    EXPECT_NEAR(surface.box(2).left, start, 1) << "it only comes past the middle";
}

TEST_P(TypedText, InTheMiddleByChanceKeepsItsStartWhereThoseOfOtherLabelsBegin)
{
    g_open.sheet_view = true;
    for (const bool is_centred : {false, true}) {
        SCOPED_TRACE(is_centred);
        for (LabelPosition& label : g_open.document.labels)
            label.elements = {};
        view_choose_next_label(1);
        surface.click({30, 40});
        type("Eis");
        geo_centre_selection(g_open.document, g_open.view, {0}, SeenAxis::horizontal);
        const ElementRecord in_middle = surface.elements()[0];
        canvas_set_tool(ToolMode::select);
        view_choose_next_label(1);
        surface.elements().emplace_back(in_middle).text = "Eiswein";
        if (is_centred)
            geo_centre_selection(g_open.document, g_open.view, {0}, SeenAxis::horizontal);
        view_choose_next_label(-1);

        const RECT before = surface.box(0);
        canvas_place_caret(0, 3);
        type("tee");
        if (is_centred)
            EXPECT_NEAR(surface.middle(0).x, (before.left + before.right) / 2, 1);
        else
            EXPECT_EQ(surface.box(0).left, before.left);
    }
}

TEST(TypedLetters, ShowInTheOverviewOfTheSheetWhenTypingPauses)
{
    WorkSurface surface;
    surface.click({30, 40});
    type("Wein");
    SetFocus(g_canvas.canvas);
    static std::string shown;
    shown.clear();
    const auto before =
        std::exchange(g_document_events.update_menus, [] { shown = g_open.document.elements()[0].text; });
    type("gut");
    EXPECT_EQ(shown, "") << "it would slow the typing";
    for (int wait = 0; wait < 100 && shown.empty(); ++wait) {
        Sleep(20);
        handle_messages();
    }
    g_document_events.update_menus = before;
    EXPECT_EQ(shown, "Weingut");
}

TEST_P(TypedText, InTheMiddleByChanceDoesNotGrowIntoTheWordBeforeIt)
{
    surface.click({30, 40});
    type("1 von 30");
    geo_centre_selection(g_open.document, g_open.view, {0}, SeenAxis::horizontal);
    const RECT number = surface.box(0);
    surface.click({number.left - 24, (number.top + number.bottom) / 2});
    type("Box");
    ASSERT_EQ(surface.elements().size(), 2u);
    ASSERT_LT(surface.box(1).right, number.left);
    canvas_select({0});
    canvas_place_caret(0, 1);
    type("23");
    EXPECT_NEAR(surface.box(0).left, number.left, 1);
}

TEST_P(TypedText, InAColumnOfPricesEndsWhereTheOthersDo)
{
    surface.click({60, 10});
    type("Preis\r3,90\r12,50");
    geo_align_selection(g_open.document, g_open.view, {0, 1, 2}, SeenSide::right);
    const LONG end = surface.box(0).right;
    canvas_select({1});
    type("1");
    EXPECT_NEAR(surface.box(1).right, end, 1);
    type("0");
    step_back();
    type("199,00\r5");
    canvas_set_tool(ToolMode::select);
    g_open.selection = {2};
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.text += " €"; }));
    canvas_select({0});
    EXPECT_TRUE(text_change_targets(nullptr, [](ElementRecord& text) { text.set_letter_height(-60); }));
    ASSERT_EQ(surface.elements().size(), 4u);
    for (int line = 0; line < 4; ++line)
        EXPECT_NEAR(surface.box(line).right, end, 1) << line;
}

TEST_P(TypedText, MakesAPriceLongerInFrontAndWordsBehind)
{
    surface.click({80, 10});
    type("9,90 €\r8,50 €");
    const RECT price = surface.box(0);
    canvas_select({0});
    type("112,90 €");
    EXPECT_NEAR(surface.box(0).right, price.right, 1);
    type(" Bio");
    EXPECT_NEAR(surface.box(0).left, price.left, 1);
}

TEST_P(TypedText, AtTheRightEdgeOrWhereThoseOfOtherLabelsEndKeepsItsEndAsAPrice)
{
    const struct {
        const char* price;
        int from_edge;
        const char* elsewhere;
        bool ends_there;  // else it begins there
        bool keeps_end;
    } cases[] = {{"12,50 €", 0, "12,50 €", true, true},
                 {"12,50 €", 0, "8,50 €", false, true},
                 {"12,50 €", 40, "8,50 €", true, true},
                 {"12,50 €", 40, "8,50 €", false, false},
                 {"Tor 12 b", 0, "Tor 12 b", true, false}};
    g_open.sheet_view = true;
    for (const auto& row : cases) {
        SCOPED_TRACE(testing::Message() << row.price << ", " << row.from_edge << ", " << row.elsewhere);
        for (LabelPosition& label : g_open.document.labels)
            label.elements = {};
        surface.click({30, 10});
        type("Brot");
        const ElementRecord name = surface.elements()[0];
        const View units = geo_unit_view(g_open.document, g_open.view.orientation);
        const RECT room = geo_get_room(g_open.document, units);
        const auto add = [&](const char* text, LONG place, bool is_end) {
            ElementRecord price = name;
            price.text = text;
            const RECT box = geo_get_element_view_box({g_open.document, units}, price);
            const POINT way =
                geo_label_direction(units, {place - (is_end ? box.right : box.left), room.bottom / 2 - box.top});
            geo_move_element(price, way.x, way.y);
            surface.elements().push_back(price);
            return geo_get_element_view_box({g_open.document, units}, price);
        };
        const RECT before = add(row.price, room.right - row.from_edge, true);
        canvas_set_tool(ToolMode::select);
        view_choose_next_label(1);
        add(row.elsewhere, row.ends_there ? before.right : before.left, row.ends_there);
        view_choose_next_label(-1);

        canvas_place_caret(1, static_cast<int>(text(1).size()));
        type((std::string(text(1).size(), '\b') + "9 €").c_str());
        ASSERT_EQ(text(1), "9 €");
        const RECT now = geo_get_element_view_box({g_open.document, units}, surface.elements()[1]);
        EXPECT_NEAR(row.keeps_end ? now.right : now.left, row.keeps_end ? before.right : before.left, 1);
    }
}

TEST_P(TypedText, ThatMovedBackAsAPriceEndsThereWhenItIsShortenedLater)
{
    surface.click({30, 10});
    type("Brot");
    const View& view = g_open.view;
    surface.click({view.shown_width_px() - 30, view.shown_height_px() / 2});
    type("12,50 €");
    const LONG end = surface.box(1).right;
    canvas_set_tool(ToolMode::select);
    canvas_place_caret(1, 7);
    type("\b\b\b\b\b\b\b9");
    EXPECT_NEAR(surface.box(1).right, end, 1);
}

TEST_P(TypedText, DoesNotMakeAPriceRunIntoTheNameBeforeIt)
{
    surface.click({30, 10});
    type("Butter");
    const int end = surface.box(0).right;
    surface.click({end + 8, 12});
    type("9,90 €\r8,50 €");
    canvas_select({1});
    type("112,90 €");
    EXPECT_GT(surface.box(1).left, end);
}

TEST_P(TypedText, InTheMiddleOfASpineStaysThere)
{
    ElementRecord title = text_new_element("Akten");
    title.angle = 90;
    title.move_to({150, 100});
    surface.add(title);
    geo_centre_selection(g_open.document, g_open.view, {0}, SeenAxis::vertical);
    const LONG middle = surface.middle(0).y;
    canvas_place_caret(0, 5);
    type(" 2027");
    EXPECT_NEAR(surface.middle(0).y, middle, 1);
}

TEST(TextOnAHelpLine, IsTypedInTheMiddleWhereItIsKept)
{
    const FixedFont font;
    WorkSurface surface;
    g_open.document.help_lines = {{false, 0, false, 20, 0, 90}};
    ElementRecord& text = surface.elements().emplace_back(element_at(ElementKind::text, 0, 50));
    text.help_line_align = on_help_line | on_help_line_only | at_line_start;
    text.set_state(state_centred, true);
    canvas_place_caret(0, 0);
    type("neu");
    EXPECT_NEAR(surface.middle(0).x, g_open.view.label_width_px / 2, 1);
}

TEST_P(TypedText, TabGoesFromTextToText)
{
    surface.add(element_at(ElementKind::text, 30, 80));
    surface.add(element_at(ElementKind::barcode, 20, 60, 30, 10));
    surface.add(element_at(ElementKind::text, 30, 20));
    g_open.current_element = 2;
    g_canvas.tool.mode = ToolMode::type_text;
    type("\t1\t2\t3");  // the first brings the caret
    EXPECT_EQ(text(0), "abcd2");
    EXPECT_EQ(text(2), "abcd13");
}

TEST_P(TypedText, TabGoesBackWithShift)
{
    for (const int place : {20, 50, 80})
        surface.add(element_at(ElementKind::text, place, place));
    canvas_place_caret(0, 4);
    type("\t1");
    const int next = g_open.current_element;
    type("\t");
    BYTE before[256], held[256] = {};
    GetKeyboardState(before);
    held[VK_SHIFT] = 0x80;
    SetKeyboardState(held);
    type("\t2\t3");
    SetKeyboardState(before);
    EXPECT_EQ(text(next), "abcd12");
    EXPECT_EQ(text(0), "abcd3");
}

TEST_P(TypedText, WrongLettersTakenAwayAgainLeaveNothingToSave)
{
    surface.add(element_at(ElementKind::text, 30, 40));
    doc_note_saved();
    canvas_place_caret(0, 4);
    type("x");
    EXPECT_TRUE(g_open.modified);
    type("\b");
    EXPECT_FALSE(g_open.modified);
    type("\b");
    EXPECT_TRUE(g_open.modified);
    type("d");
    EXPECT_FALSE(g_open.modified);
}

TEST_P(TypedText, HomeAndEndGoIntoTheSelectedTextWithoutReplacingIt)
{
    surface.add(element_at(ElementKind::text, 30, 80));
    for (const int key : {VK_HOME, VK_END}) {
        canvas_set_tool(ToolMode::select);
        canvas_select({0});
        keys({key});
        type(key == VK_HOME ? "1" : "2");
    }
    EXPECT_EQ(text(0), "1abcd2");
}

TEST_P(TypedText, UpAndDownGoToTheLineThatIsSeenThere)
{
    const auto add = [&](const char* letters, int left, int top) {
        surface.add(element_at(ElementKind::text, left, top)).text = letters;
    };
    add("lowest", 10, 90);
    add("left", 10, 50);
    add("right", 122, 53);
    add("wide as all", 10, 10);
    canvas_place_caret(3, 10);
    type("1");
    keys({VK_DOWN});
    type("2");
    keys({VK_DOWN});
    type("3");
    keys({VK_DOWN});  // there is none
    type("4\r");
    keys({VK_UP});
    type("5");
    keys({VK_UP});
    type("6");
    keys({VK_UP, VK_UP});
    type("7");
    ASSERT_EQ(surface.elements().size(), 4u) << "nothing was typed in the new line";
    EXPECT_EQ(text(0), "5lowest34");
    EXPECT_EQ(text(1), "l6eft");
    EXPECT_EQ(text(2), "righ2t");
    EXPECT_EQ(text(3), "wi7de as al1l");
}

TEST_P(TypedText, LettersForTextsAndOthersAreRefusedUntilTextsAloneAreMarked)
{
    surface.add(element_at(ElementKind::text, 30, 20));
    surface.add(element_at(ElementKind::barcode, 30, 80, 30, 10));
    canvas_select({0, 1});
    type("ab");
    EXPECT_EQ(g_canvas.at_edge, txt::tippen_ersetzt_nur_texte);
    keys({VK_RIGHT});
    EXPECT_FALSE(g_canvas.at_edge) << "and tells places again";
    type("c");
    EXPECT_EQ(text(0), "abcd");
    canvas_select({0});
    EXPECT_FALSE(g_canvas.at_edge);
    type("neu");
    EXPECT_EQ(text(0), "neu");
}

TEST_P(TypedText, TakesThePlaceOfAllMarkedTextsInOneStep)
{
    surface.add(element_at(ElementKind::text, 30, 80));
    surface.add(element_at(ElementKind::text, 30, 20)).set_letter_height(-60);
    surface.add(element_at(ElementKind::text, 70, 50));
    ElementRecord turned = surface.elements()[1];  // on the other side of a folded card
    geo_turn_half({g_open.document, geo_unit_view(g_open.document)}, turned);
    surface.elements().push_back(turned);
    doc_set_origins(surface.elements());
    const Elements before = surface.elements();
    const RECT first = surface.box(1);
    canvas_select(canvas_all_elements());
    type("Neu");
    ASSERT_EQ(surface.elements().size(), 2u);
    EXPECT_EQ(text(0), "Neu");
    EXPECT_EQ(text(1), "Neu");
    EXPECT_EQ(surface.elements()[0].letter_height(), -60);
    EXPECT_EQ(surface.box(0).left, first.left);
    EXPECT_EQ(surface.box(0).top, first.top);
    type("\rDrei");
    EXPECT_EQ(text(2), "Drei");
    undo_step_back();
    undo_step_back();
    EXPECT_EQ(surface.elements(), before);
}

TEST_P(TypedText, TabBringsTheCaretBackToTheOnlyText)
{
    surface.add(element_at(ElementKind::text, 30, 80));
    for (const std::string words : {"abcd", ""}) {  // stored labels may have an empty one
        canvas_set_tool(ToolMode::type_text);
        canvas_end_typing();
        surface.elements()[0].text = words;
        type("\t!");
        ASSERT_EQ(surface.elements().size(), 1u);
        EXPECT_EQ(text(0), words + "!");
    }
}

TEST_P(TypedText, GoesOnInTheFontOfTheTextThatTabHasReached)
{
    surface.add(element_at(ElementKind::text, 30, 80)).set_letter_height(-60);
    canvas_set_tool(ToolMode::type_text);
    type("\t\rmild");
    ASSERT_EQ(surface.elements().size(), 2u);
    EXPECT_EQ(surface.elements()[1].letter_height(), -60);
}

TEST_P(TypedText, LettersForABentTextAskWhetherItShallChange)
{
    surface.add(element_at(ElementKind::text, 60, 110)).arc_amount = 3.78f;
    canvas_select({0});
    type("X");
    EXPECT_EQ(text(0), "abcd");
    EXPECT_EQ(answers.told, std::vector{ui_string(txt::moechten_sie_den_text_aendern)});
}

TEST_P(TypedText, LettersForAMonthSeriesAreRefusedAsItHasNoDialogToChangeIt)
{
    surface.add(element_at(ElementKind::month_series, 60, 110)).text = "|<Januar";
    canvas_select({0});
    type("X");
    EXPECT_EQ(text(0), "|<Januar");
    EXPECT_EQ(answers.told, std::vector{ui_string(txt::text_nicht_durch_tippen)});
}

TEST_P(TypedText, TabGoesThroughAllElementsWhileSelecting)
{
    surface.add(element_at(ElementKind::text, 30, 80));
    surface.add(element_at(ElementKind::barcode, 20, 60, 30, 10));
    surface.add(element_at(ElementKind::shape, 30, 20, 30, 10));
    g_canvas.tool.mode = ToolMode::select;
    for (const int next : {2, 1, 0, 2}) {
        type("\t");
        EXPECT_EQ(g_open.selection, Selection({next}));
    }
    canvas_select_next(-1);
    EXPECT_EQ(g_open.selection, Selection({0}));
}

TEST(OtherLabels, AreReachedByKeys)
{
    WorkSurface surface;
    for (const int next : {1, 2, 3}) {
        view_choose_next_label(1);
        EXPECT_EQ(g_open.document.current_label, next);
        EXPECT_FALSE(g_canvas.at_edge);
    }
    view_choose_next_label(1);
    EXPECT_EQ(g_open.document.current_label, 3) << "not the first, where something stands already";
    EXPECT_EQ(g_canvas.at_edge, txt::das_ist_der_letzte_aufkleber);
    view_choose_next_label(-1);
    EXPECT_EQ(g_open.document.current_label, 2);
    EXPECT_FALSE(g_canvas.at_edge);
}

TEST_P(TypedText, DoesNotRunIntoThatOfTheLastLabel)
{
    g_open.sheet_view = true;
    surface.click({30, 20});
    type("Eva");
    for (const bool is_marked : {false, true}) {
        if (is_marked)
            canvas_select({0});
        view_choose_next_label(-1);
        type("Ida\rUlm");
        ASSERT_EQ(surface.elements().size(), 1u);
        EXPECT_EQ(text(0), "Eva");
        EXPECT_EQ(g_canvas.at_edge, txt::das_ist_der_erste_aufkleber);
    }
    surface.click(surface.middle(0));
    keys({VK_END});
    type("!");
    EXPECT_EQ(text(0), "Eva!");

    view_choose_next_label(1);
    type("Ulm");
    for (const int step : {-1, -1, 1})
        view_choose_next_label(step);
    type("?");
    EXPECT_EQ(text(0), "Ulm?") << "on the way back typing goes on";
}

TEST_P(TypedText, OfTheNextCardBeginsWhereTheNameStandsNotItsCopyForTheOtherSide)
{
    g_open.document.format.code = "T9";
    geo_apply_label_size(g_open.document, g_open.view);
    surface.click({30, g_open.view.shown_height_px() * 3 / 4});
    type("Anna");
    const RECT name = surface.box(0);
    ElementRecord copy = surface.elements()[0];
    geo_turn_half({g_open.document, geo_unit_view(g_open.document)}, copy);
    surface.elements().push_back(copy);
    g_open.sheet_view = true;
    view_choose_next_label(1);
    type("Bernd");
    ASSERT_EQ(surface.elements().size(), 1u);
    EXPECT_EQ(surface.box(0).top, name.top);
    EXPECT_EQ(surface.box(0).left, name.left);
}

TEST_P(TypedText, GoesOnInTheSameLineOfTheNextLabel)
{
    surface.click({30, 20});
    type("Firma\rAnna");
    const RECT firm = surface.box(0);
    auto& labels = g_open.document.labels;
    labels[1].elements = {labels[0].elements[1], labels[0].elements[0]};  // the firm was added later
    g_open.sheet_view = true;
    view_choose_next_label(1);
    type("-Lena\r");
    EXPECT_EQ(labels[1].elements[0].text, "Anna-Lena");
    view_choose_next_label(1);
    type("Eva");
    EXPECT_EQ(labels[1].elements.size(), 2u) << "the line just begun was left";
    ASSERT_EQ(labels[2].elements.size(), 1u);
    EXPECT_EQ(labels[2].elements[0].text, "Eva");
    EXPECT_EQ(surface.box(0).top, firm.top) << "as on the other labels";
    EXPECT_EQ(surface.box(0).left, firm.left);

    canvas_select({0});
    view_choose_next_label(-1);
    EXPECT_FALSE(g_canvas.caret_shown) << "what is pasted would come into a text";
}

TEST_P(TypedText, GoesOnInALineThatTheNextLabelStillLacksNotInItsHeading)
{
    g_open.sheet_view = true;
    auto& labels = g_open.document.labels;
    for (const char* heading : {"Essen Mo", "Essen Di", "Essen Mi"}) {
        type(heading);
        surface.elements()[0].set_letter_height(-60);
        view_choose_next_label(1);
    }
    g_open.document.current_label = 0;
    surface.click({60, 60});
    text_take_look_of(text_new_element(""));
    type("Milch");
    surface.elements()[1].set_letter_height(-30);
    canvas_place_caret(1, 5);
    const RECT line = surface.box(1);
    for (const char* food : {"Senf", "Ei"}) {
        view_choose_next_label(1);
        type(food);
        ASSERT_EQ(surface.elements().size(), 2u);
        EXPECT_EQ(text(1), food);
        EXPECT_EQ(surface.box(1).left, line.left);
        EXPECT_EQ(surface.box(1).top, line.top);
        EXPECT_EQ(surface.elements()[1].letter_height(), -30);
    }
    view_choose_next_label(-1);
    type("!");
    EXPECT_EQ(labels[1].elements[1].text, "Senf!");
    keys({VK_UP});
    view_choose_next_label(1);
    type("!");
    EXPECT_EQ(labels[2].elements[0].text, "Essen Mi!");
}

TEST_P(TypedText, BehindALabelWithALongLineBeginsWhereTheOthersDo)
{
    g_open.sheet_view = true;
    type("Ida\rUlm");
    const LONG start = surface.box(0).left;
    view_choose_next_label(1);
    const std::string long_name(g_open.view.shown_width_px() / 6.4 - 2, 'n');
    type((long_name + "\rBonn").c_str());
    EXPECT_LT(surface.box(0).left, start) << "has no room there";
    view_choose_next_label(1);
    type("Tom\rKiel");
    for (const int line : {0, 1})
        EXPECT_EQ(surface.box(line).left, start) << line;
}

TEST_P(TypedText, BehindAFirstLabelWithALongLineBeginsWhereThatWasBegun)
{
    g_open.sheet_view = true;
    surface.click({30, 20});
    type("I");
    const LONG start = surface.box(0).left;
    type(std::string(80, 'n').c_str());
    EXPECT_LT(surface.box(0).left, start) << "has no room there";
    for (const char* name : {"Kiez", "Archiv"}) {
        view_choose_next_label(1);
        type(name);
        EXPECT_EQ(surface.box(0).left, start) << name;
    }
}

TEST_P(TypedText, OfLabelsWithNamesInTheMiddleOrAtTheRightStandsThereOnEach)
{
    g_open.sheet_view = true;
    surface.click({20, 10});
    type("Ida\rLeitung");
    geo_align_selection(g_open.document, g_open.view, {0, 1}, SeenSide::right);
    const LONG end = surface.box(0).right;
    view_choose_next_label(1);
    type("Tom\rKasse");
    for (const int line : {0, 1})
        EXPECT_NEAR(surface.box(line).right, end, 1) << line;

    geo_centre_selection(g_open.document, g_open.view, {0, 1}, SeenAxis::horizontal);
    const LONG middle = surface.middle(0).x;
    view_choose_next_label(1);
    type("Annegret\rB");
    for (const int line : {0, 1})
        EXPECT_NEAR(surface.middle(line).x, middle, 1) << line;

    geo_centre_selection(g_open.document, g_open.view, {0, 1}, SeenAxis::vertical);
    const LONG top = surface.box(0).top;
    view_choose_next_label(1);
    type("Jan");
    EXPECT_NEAR(surface.middle(0).x, middle, 1);
    EXPECT_EQ(surface.box(0).top, top);
}

TEST_P(TypedText, OfTheNextLabelBeginsWhereAndAsTheFirstOfTheOneBeforeDid)
{
    g_open.sheet_view = true;
    const auto begin_low = [&] {
        surface.click({30, g_open.view.shown_height_px() / 2});
        type("Italien 1978");
    };
    const auto fill_middle = [&] {
        type("Rom 1978");
        view_choose_next_label(1);
        do
            type("n");
        while (surface.middle(0).x < g_open.view.shown_width_px() / 2 - 1);
        EXPECT_NEAR(surface.middle(0).x, g_open.view.shown_width_px() / 2, 2);
    };
    const auto centre_large_number = [&] {
        surface.add(element_at(ElementKind::text, 20, 20)).text = "1";
        canvas_place_caret(0, 1);
        type("\r");
        surface.elements()[1].set_letter_height(-40);
        canvas_place_caret(1, 0);
        type("Anna Bauer");
        geo_centre_selection(g_open.document, g_open.view, {0, 1}, SeenAxis::horizontal);
    };
    const auto write_below_numbers = [&] {
        ElementRecord number = element_at(ElementKind::running_number, 60, 15);
        number.source = number.text = "Frage 1";
        number.sub_kind = sub_kind_number_as_text;
        number.series_count = 4, number.series_step = 1;
        surface.add(number);
        ser_spread_series(g_open.document, 0);
        surface.click({30, g_open.view.shown_height_px() / 2});
        type("Wo liegt Rom?");
    };
    const auto end_as_numbers_do = [&] {
        write_below_numbers();
        view_choose_next_label(1);
        type("Wer?");
        const int farther = std::lround((surface.box(1).right - surface.box(0).right) * g_open.view.zoom);
        for (int label = 0; label < 4; ++label) {
            ElementRecord& number = g_open.document.labels[label].elements[0];
            const LabelPoint place = geo_get_seen_place(g_open.scene(), number);
            geo_set_seen_place(g_open.scene(), number, {place.x + farther, place.y});
        }
        EXPECT_NEAR(surface.box(1).right, surface.box(0).right, 1);
    };
    const struct {
        const char* name;
        std::function<void()> write;
        int first;
        bool is_centred;
    } labels_before[] = {{"low", begin_low, 0, false},
                         {"in the middle by chance", fill_middle, 0, false},
                         {"centred, in larger letters", centre_large_number, 0, true},
                         {"below a number", write_below_numbers, 1, false},
                         {"ending as the number by chance", end_as_numbers_do, 1, false}};
    for (const auto& before : labels_before) {
        SCOPED_TRACE(before.name);
        canvas_select({});
        g_open.document.current_label = 0;
        for (LabelPosition& label : g_open.document.labels)
            label.elements = {};
        text_measure_default_font("", 1);
        canvas_set_tool(ToolMode::type_text);
        before.write();
        const RECT first = surface.box(before.first);
        const int middle = surface.middle(before.first).x;
        const int height = surface.elements()[before.first].letter_height();
        view_choose_next_label(1);
        type("22");
        const int typed = g_open.current_element;
        EXPECT_EQ(text(typed), "22");
        EXPECT_EQ(surface.box(typed).top, first.top);
        EXPECT_EQ(surface.elements()[typed].letter_height(), height);
        if (before.is_centred)
            EXPECT_NEAR(surface.middle(typed).x, middle, 1);
        else
            EXPECT_EQ(surface.box(typed).left, first.left);

        const int below = g_open.document.labels[g_open.document.current_label - 1].elements.back().letter_height();
        type("\rUlm");
        EXPECT_EQ(surface.elements().back().letter_height(), below);
        view_choose_next_label(1);
        type("3");
        surface.elements().back().set_letter_height(-60);
        canvas_place_caret(g_open.current_element, 1);
        type("\rKiel");
        EXPECT_EQ(surface.elements().back().letter_height(), -60) << "as the user has chosen here";
    }
}

TEST_P(TypedText, InEachLineLooksAsOnTheLabelBeforeWhateverElseLiesThere)
{
    g_open.sheet_view = true;
    surface.click({30, 20});
    type("Halle\rOst\rTor 1");
    surface.elements().insert(surface.elements().begin(), element_at(ElementKind::shape, 90, 90, 9, 9));
    for (const auto& [line, height] : {std::pair(1, -40), {2, -30}, {3, -35}})
        surface.elements()[line].set_letter_height(height);
    canvas_place_caret(1, 0);
    view_choose_next_label(1);
    type("Lager\rWest\rTor 2");
    ASSERT_EQ(surface.elements().size(), 3u);
    for (const auto& [line, height] : {std::pair(0, -40), {1, -30}, {2, -35}})
        EXPECT_EQ(surface.elements()[line].letter_height(), height) << line;
}

TEST_P(TypedText, LooksLikeWhatTheUserLastTouchedNotLikeWhatAllLabelsHave)
{
    constexpr COLORREF black = RGB(0, 0, 0), red = RGB(255, 0, 0), blue = RGB(0, 0, 255);
    constexpr POINT top = {20, 5}, free = {20, 35}, bottom = {20, 70};
    const auto mark = [&](const char* text) {
        const auto marked = std::ranges::find(surface.elements(), text, &ElementRecord::text);
        canvas_select({static_cast<int>(marked - surface.elements().begin())});
    };
    g_open.sheet_view = true;
    surface.click(top);
    type("Mia");
    surface.click(bottom);
    type("Warnung");
    surface.elements()[1].color = red;
    for (LabelPosition& label : g_open.document.labels)
        if (label.elements.empty())
            label.elements = {surface.elements()[1]};
    mark("Warnung");

    const struct {
        const char* what;
        std::function<void()> begin;
        COLORREF color;
    } cases[] = {
        {"line that the label before has", [&] { view_choose_next_label(1), surface.click(top); }, black},
        {"first one of the next label", [&] { view_choose_next_label(1), surface.click(top); }, black},
        {"after Enter", [] { type("\r"); }, black},
        {"back on a label", [&] { view_choose_next_label(-1), surface.click(free); }, black},
        {"in place of a deleted one", [&] { mark("Warnung"), canvas_delete_selection(), surface.click(bottom); }, red},
        {"after another was marked", [&] { mark("1"), canvas_delete_selection(), surface.click(top); }, black},
        {"after one got a colour",
         [&] {
             surface.elements().back().color = blue;
             mark("6"), surface.click({90, 5});
         },
         blue},
    };
    for (int number = 1; const auto& [what, begin, color] : cases) {
        begin();
        type(std::to_string(number++).c_str());
        EXPECT_EQ(surface.elements().back().color, color) << what;
    }
}

TEST_P(TypedText, GoesOnBesideTheLogoOfTheNextLabelUnlessThatLiesAtItsPlace)
{
    surface.add(element_at(ElementKind::barcode, 30, 80, 30, 10));
    surface.add(element_at(ElementKind::barcode, 20, 10, 40, 30));
    auto& labels = g_open.document.labels;
    const ElementRecord logo = surface.elements()[0], large_logo = surface.elements()[1];
    labels[0].elements = labels[1].elements = {logo};
    labels[2].elements = {large_logo};
    g_open.sheet_view = true;
    surface.click({30, 20});
    type("Bello");
    const RECT name = surface.box(1);
    view_choose_next_label(1);
    type("Luna");
    ASSERT_EQ(labels[1].elements.size(), 2u);
    EXPECT_EQ(text(1), "Luna");
    EXPECT_EQ(surface.box(1).top, name.top);
    EXPECT_EQ(surface.box(1).left, name.left);
    undo_step_back();
    EXPECT_EQ(labels[1].elements, Elements{logo});

    type("Luna");
    view_choose_next_label(1);
    type("Max");
    EXPECT_EQ(labels[2].elements, Elements{large_logo});
    EXPECT_TRUE(g_canvas.at_edge) << "the status bar tells";
}

TEST_P(TypedText, OfTheNextLabelGoesBelowTheSenderThatAllHave)
{
    surface.click({30, 20});
    type("Absender");
    auto& labels = g_open.document.labels;
    labels[1].elements = surface.elements();
    g_open.sheet_view = true;
    surface.click({30, 80});
    type("Huber\rUlm");
    const RECT name = surface.box(1);
    view_choose_next_label(1);
    type("Maier");
    EXPECT_EQ(text(0), "Absender");
    ASSERT_EQ(labels[1].elements.size(), 2u);
    EXPECT_EQ(surface.box(1).top, name.top);
}

TEST_P(TypedText, LeavesNothingWhenAllIsDeleted)
{
    surface.click({30, 20});
    type("a");
    surface.click({30, 60});
    type("b");
    surface.click({30, 90});  // begins another
    type("\t\b\t");
    ASSERT_EQ(surface.elements().size(), 1u);
    EXPECT_EQ(text(g_open.current_element), "b");

    surface.click({30, 90});
    type("c");
    canvas_place_caret(0, 1);
    type("\b");
    canvas_select({1});
    ASSERT_EQ(surface.elements().size(), 1u);
    EXPECT_EQ(g_open.selection, Selection{0}) << "still the c";
}

TEST_P(TypedText, FormsTakeItOnlyInTheirBoxes)
{
    for (const int left : {20, 100}) {
        ElementRecord& box = surface.add(element_at(ElementKind::edit_box, left, 20, 60, 20));
        box.text = "", box.font_height = -40;
        box.set_state(state_locked, true);  // so that the form keeps its look
    }
    surface.add(element_at(ElementKind::text, 20, 80));
    g_canvas.filling_in = true;
    type("\tMeier\rOrt\tA");
    EXPECT_EQ(text(0), "MeierA");  // from the last box to the first
    EXPECT_EQ(text(1), "Ort");
    EXPECT_EQ(text(2), "abcd");

    const POINT inside = surface.middle(0);
    surface.hold(inside);
    surface.move({inside.x + 1, inside.y});  // selects nothing that a letter could replace
    surface.release(inside);
    type("!");
    EXPECT_EQ(text(0).size(), 7u);
    type("1234");
    EXPECT_EQ(text(0).size(), 9u) << "its box holds no more";

    surface.elements().clear();  // as on the other labels of the sheet
    type("\t");
    EXPECT_TRUE(surface.elements().empty());
}

// Key tags and folded cards are read from both sides: who corrects one of them means the other, too.
TEST_P(TypedText, IsCorrectedUpsideDownAsWell)
{
    const auto turned = [&](int element) {
        ElementRecord text = surface.elements()[element];
        geo_turn_half({g_open.document, geo_unit_view(g_open.document)}, text);
        return text;
    };
    surface.click({60, 40});
    type("Tel. 0");
    change_label([&](Document& document) { document.elements().push_back(turned(0)); });
    const Elements before = surface.elements();
    for (const int corrected : {0, 1}) {
        canvas_place_caret(corrected, 6);
        type("\b22");
        EXPECT_EQ(text(1 - corrected), "Tel. 22");
        EXPECT_EQ(turned(0), surface.elements()[1]);
        undo_step_back();
        EXPECT_EQ(surface.elements(), before) << "in one step";
    }
    EXPECT_TRUE((g_open.selection = {0}, text_replace_selected(nullptr, "Telefon 22", TextAnchor::end)));
    EXPECT_EQ(turned(0), surface.elements()[1]);
    undo_step_back();

    canvas_place_caret(0, 6);
    type("\b\b\b\b\b\b");
    EXPECT_EQ(surface.elements()[1], before[1]) << "only one of them is deleted";
    type("Fax");
    EXPECT_EQ(turned(0), surface.elements()[1]);
}

TEST_P(TypedText, LooksTheSameUpsideDownAndMakesRoomThere)
{
    const View units = geo_unit_view(g_open.document);
    const auto turned = [&](int element) {
        ElementRecord text = surface.elements()[element];
        geo_turn_half({g_open.document, units}, text);
        return text;
    };
    const auto change = [](int element, int height, const char* words) {
        g_open.selection = {element};
        return text_change_targets(nullptr, [=](ElementRecord& text) {
            text.set_letter_height(-height);
            text.color = RGB(0, 0, 200);
            text.text = words;
        });
    };
    surface.click({60, 20});
    type("Oma\rTisch");
    change_label([&](Document& document) {
        for (const int line : {0, 1})
            document.elements().push_back(turned(line));
    });
    const Elements before = surface.elements();
    for (const char* words : {"Oma", "Tante"}) {
        ASSERT_TRUE(change(0, 20, words) && change(0, 52, words)) << "as the size is typed";
        EXPECT_NE(surface.elements()[1], before[1]) << "it makes room";
        EXPECT_TRUE(ser_is_alike(turned(0), surface.elements()[2])) << words;
        EXPECT_TRUE(ser_is_alike(turned(1), surface.elements()[3])) << words;
        undo_step_back(), undo_step_back();
        EXPECT_EQ(surface.elements(), before);
    }
}

TEST_P(TypedText, KeepsLargerLettersUpsideDownOnlyWhereTheyHaveRoom)
{
    const auto turned = [&](int times) {
        ElementRecord text = surface.elements()[0];
        geo_turn_half({g_open.document, geo_unit_view(g_open.document)}, text);
        text.set_letter_height(text.letter_height() * times);
        return text;
    };
    surface.click({60, 40});
    type("Oma");
    change_label([&](Document& document) { document.elements().push_back(turned(3)); });
    for (const auto& [words, times] : {std::pair("Opa", 3), std::pair("Tante Anna Maria Steiner", 1)}) {
        g_open.selection = {0};
        ASSERT_TRUE(text_replace_selected(nullptr, words, TextAnchor::start));
        EXPECT_TRUE(ser_is_alike(turned(times), surface.elements()[1])) << words;
    }
}

TEST_P(TypedText, LeavesAnotherOneAloneThatSaysTheSameUpsideDownForAMoment)
{
    surface.click({60, 40});
    type("Anna");
    change_label([](Document& document) {
        ElementRecord other = document.elements()[0];
        geo_turn_half({document, geo_unit_view(document)}, other);
        other.text = "An";
        document.elements().push_back(other);
    });
    canvas_place_caret(1, 2);
    type("nabell");
    EXPECT_EQ(text(0), "Anna");
    EXPECT_EQ(text(1), "Annabell");
}

TEST(SpecialCharacters, GoIntoTheTextBeingTyped)
{
    constexpr int half = 0xBD;
    const FixedFont font;
    WorkSurface surface;
    EXPECT_FALSE(text_show_charset_dialog(nullptr));  // there is no text to take them
    surface.click({30, 40});
    type("1 l");
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_LEFT, 1);
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_LEFT, 1);
    const UiScript script(
        {[](HWND dialog) { return press(dialog, GetDlgCtrlID(text_grid_button(dialog, half))), true; }});
    EXPECT_TRUE(text_show_charset_dialog(nullptr));
    type("!");
    EXPECT_EQ(surface.elements().at(0).text, "1½! l");

    const ElementRecord before = surface.elements()[0];
    canvas_place_caret(0, 0);
    const auto choose_in = [](const char* face) {
        const UiScript other_font({[face](HWND dialog) {
            constexpr int faces = 200;
            SendDlgItemMessageA(dialog, faces, CB_SELECTSTRING, static_cast<WPARAM>(-1),
                                reinterpret_cast<LPARAM>(face));
            SendMessageA(dialog, WM_COMMAND, MAKEWPARAM(faces, CBN_SELCHANGE), 0);
            return press(dialog, GetDlgCtrlID(text_grid_button(dialog, half))), true;
        }});
        text_show_charset_dialog(nullptr);
    };
    choose_in("Courier New");
    EXPECT_EQ(surface.elements()[0].face_name, "Courier New");
    undo_step_back();
    EXPECT_EQ(surface.elements()[0], before);

    canvas_place_caret(0, 5);
    choose_in("Symbol");
    type("Saft");
    ASSERT_EQ(surface.elements().size(), 3u) << "words stay readable";
    EXPECT_EQ(surface.elements()[0], before);
    EXPECT_EQ(surface.elements()[1].face_name, "Symbol");
    EXPECT_EQ(surface.elements()[2].text, "Saft");
    EXPECT_EQ(surface.elements()[2].face_name, before.face_name);
    for (const int next : {1, 2}) {
        EXPECT_GE(surface.box(next).left, surface.box(next - 1).right - 1);
        EXPECT_EQ(surface.box(next).top, surface.box(0).top);
    }
    step_back();
    step_back();
    type("Most");
    ASSERT_EQ(surface.elements().size(), 2u) << "the symbol is gone";
    EXPECT_EQ(surface.elements()[1].text, "Most");
    EXPECT_EQ(surface.elements()[1].face_name, before.face_name);

    choose_in("Symbol");
    type("a\b\b3 l");
    ASSERT_EQ(surface.elements().size(), 3u) << "Backspace takes it, too";
    EXPECT_EQ(surface.elements()[2].text, "3 l");
    EXPECT_EQ(surface.elements()[2].face_name, before.face_name);
}
