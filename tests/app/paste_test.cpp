#include "app/paste.h"

#include <gtest/gtest.h>

#include <set>
#include <utility>

#include "app/commands.h"
#include "app/copying.h"
#include "barcode/series.h"
#include "canvas/selecting.h"
#include "canvas/text_click.h"
#include "canvas/text_place.h"
#include "canvas/work_surface.h"
#include "database/data_source.h"
#include "database/field_layout.h"
#include "database/fill_label.h"
#include "doc/complete_elements.h"
#include "doc/label_file.h"
#include "doc/linked_elements.h"
#include "doc/undo.h"
#include "geometry/aligning.h"
#include "geometry/element_box.h"
#include "geometry/every_kind.h"
#include "geometry/fixed_font.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/sample_label.h"
#include "geometry/text_box_layout.h"
#include "geometry/uneven_labels.h"
#include "kits/imaging/picture_file.h"
#include "kits/tables/tables.h"
#include "main_window.h"
#include "picture/picture_clipboard.h"
#include "picture/shapes.h"
#include "picture_dialogs/picture_insert.h"
#include "strings_main.h"
#include "support/clipboard.h"
#include "ui.h"
#include "ui/command_numbers.h"

class PasteTest : public testing::Test {
protected:
    static void type(const std::string& letters)
    {
        for (const char letter : letters)
            SendMessageA(g_canvas.canvas, WM_CHAR, letter, 1);
    }

    FixedFont font;
    WorkSurface surface;
};

TEST_F(MainWindow, ElementsComeBackFromTheClipboardAsTheyWere)
{
    constexpr int copy = 550, paste = 1570;
    const Elements every = EveryKind().document.elements();
    Elements& elements = g_open.document.elements();
    for (const ElementRecord& element : every)
        if (element.kind == ElementKind::barcode || element.kind == ElementKind::shape || element.is_plain_text())
            if (app_can_be_copied(element))
                elements.push_back(element);
    complete_elements(g_open.document, "");
    g_open.selection = canvas_all_elements();
    app_run_command(copy);
    const Elements copied = elements;
    doc_open(doc_new_on_format(fmt_select_by_code("0e", 1).value().format, 1), "");
    app_run_command(paste);
    Elements pasted = g_open.document.elements();
    ASSERT_EQ(copied.size(), pasted.size());
    const int right = copied[0].left - pasted[0].left, down = copied[0].top - pasted[0].top;
    for (size_t i = 0; i < copied.size(); ++i) {
        geo_move_element(pasted[i], right, down);
        if (copied[i].kind != ElementKind::shape) {  // which have no font to keep
            EXPECT_TRUE(copied[i] == pasted[i]) << i << " " << copied[i].text;
            continue;
        }
        const auto look = [](const ElementRecord& e) {
            return std::tuple(e.shape_code(), e.weight, e.color, e.color2, e.font_width, e.font_height, e.x2, e.y2);
        };
        EXPECT_EQ(look(copied[i]), look(pasted[i])) << i;
    }
}

TEST_F(MainWindow, CopiesAreSeenAsTheyWereOnASurfaceThatIsTurnedElsewhere)
{
    constexpr int copy = 550, paste = 1570, at_0 = 418, at_90 = 347, at_180 = 348, at_270 = 349;
    const auto begin = [](int turned) {
        doc_open(doc_new_on_format(fmt_select_by_code("iv", 1).value().format, 1), "");
        app_run_command(turned);
    };
    const auto seen = [](int element) { return geo_as_seen(g_open.scene(), g_open.document.elements().at(element)); };
    for (const auto& [from, to] : {std::pair(at_90, at_0), {at_0, at_270}, {at_180, at_180}, {at_270, at_90}}) {
        SCOPED_TRACE(testing::Message() << from << " to " << to);
        begin(from);
        ElementRecord line;
        line.kind = ElementKind::shape;
        line.weight = 2;
        line.set_ends({20, 40}, {120, 60});
        shape_update_line_bounds(line);
        geo_place_rotated(g_open.scene(), line);
        ElementRecord& text = add_text("Honig", 30);
        geo_place_rotated(g_open.scene(), text);
        g_open.document.elements().push_back(line);
        g_open.selection = {0, 1};
        const ElementRecord copied_text = seen(0), copied_line = seen(1);
        app_run_command(copy);
        const Dib picture = pic_clipboard_picture(g_hwnd_main);
        EXPECT_GT(picture.width(), picture.height()) << "for other programs";

        begin(to);
        app_run_command(paste);
        EXPECT_EQ(0, seen(0).angle);
        const auto way = [&](int element, const ElementRecord& copied) {
            return std::pair(seen(element).left - copied.left, seen(element).top - copied.top);
        };
        EXPECT_NEAR(way(0, copied_text).first, way(1, copied_line).first, 1);
        EXPECT_NEAR(way(0, copied_text).second, way(1, copied_line).second, 1);
    }
}

// As a picture they would look the same and show no record.
TEST_F(MainWindow, DatabaseFieldsComeBackFromTheClipboardWithTheirTable)
{
    constexpr int copy = 550, paste = 1570;
    const std::string path = folder / "namen.dbf", other = folder / "orte.dbf";
    ASSERT_TRUE(dbf_createDB(path, std::vector<DbFieldEntry>{{"VORNAME", 'C', 20}, {"NAME", 'C', 20}}));
    ASSERT_TRUE(dbf_createDB(other, std::vector<DbFieldEntry>{{"NAME", 'C', 20}, {"VORNAME", 'C', 20}}));
    ASSERT_TRUE(dbf_put_record(path, 1, std::vector<std::string>{"Käthe", "Weiß"}));
    const auto fields_after_paste = [&] {
        app_run_command(paste);
        return std::ranges::count(g_open.document.elements(), ElementKind::db_field, &ElementRecord::kind);
    };
    for (const int column : {0, 1}) {
        ElementRecord& field = add_text(column ? "|NAME" : "|VORNAME", 20);
        field.kind = ElementKind::db_field, field.db_table = static_cast<int16_t>(column);
    }
    g_open.document.database.path = path;
    ASSERT_TRUE(dbs_pair_fields(g_open.document, {0, 1}));
    g_open.selection = {0, 1};
    app_run_command(copy);
    EXPECT_EQ(4, fields_after_paste());

    doc_open(doc_new_on_format(fmt_select_by_code("0e", 1).value().format, 1), "");
    ASSERT_EQ(2, fields_after_paste());
    EXPECT_EQ(path, g_open.document.database.path);
    Document filled = g_open.document;
    ASSERT_TRUE(dbs_fill_label_from_record(filled, *dbs_read_table(filled.database), 1));
    EXPECT_EQ("Käthe", filled.elements()[0].text);
    EXPECT_EQ("Weiß", filled.elements()[1].text);
    EXPECT_EQ(0, filled.elements()[1].partner);

    doc_open(doc_new_on_format(fmt_select_by_code("0e", 1).value().format, 1), "");
    g_open.document.database.path = other;
    ASSERT_EQ(2, fields_after_paste());
    EXPECT_EQ(1, g_open.document.elements()[0].db_table);
    const LabelFile saved = doc_parse_label_file(doc_build_label_file(g_open.document, {}), "", {});
    EXPECT_EQ(other, saved.document.database.path);
}

TEST_F(MainWindow, APictureOfAnotherRunningProgramStaysWhenThatEnds)
{
    constexpr int copy = 550, paste = 1570;
    const std::string theirs = folder / "0#tmpb000.bmp";
    save_picture_file(theirs, DibDraft(8, 8, 24).finish(), PictureKind::bmp, 24);
    ASSERT_TRUE(pic_insert_file(theirs));
    app_run_command(copy);
    app_run_command(paste);
    ASSERT_EQ(2u, g_open.document.elements().size());
    DeleteFileA(theirs.c_str());
    EXPECT_TRUE(file_exists(g_open.document.elements().back().source));
}

TEST_F(MainWindow, PastedNumbersAreASeriesOfTheirOwn)
{
    constexpr int copy = 550, paste = 1570;
    Document& document = g_open.document;
    add_text("Kiste", 60);
    ElementRecord& number = add_text("1");
    number.kind = ElementKind::running_number;
    number.sub_kind = sub_kind_number_as_text;
    number.source = "1", number.series_count = 10, number.series_step = 1;
    ser_spread_series(document, 1);
    g_open.selection = canvas_all_elements();
    app_run_command(copy);
    app_run_command(paste);
    ASSERT_EQ(4u, document.elements().size());
    const Elements& next = document.labels[1].elements;
    ASSERT_EQ(2u, next.size());
    EXPECT_EQ("2", next[1].text);
    EXPECT_NE(next[0].link_number, next[1].link_number);

    canvas_select({});
    document.parts.resize(1);
    document.current_part = 0;
    app_run_command(paste);
    EXPECT_TRUE(document.parts[0].empty()) << "a strip would have the first number on all sheets";
}

TEST_F(MainWindow, ATicketMovedToAFreeLabelTakesOnlyItsOwnNumberAlong)
{
    Document& document = g_open.document;
    document.labels.resize(6);
    ElementRecord& number = add_text("1");
    number.kind = ElementKind::running_number;
    number.sub_kind = sub_kind_number_as_text;
    number.source = "1", number.series_count = 3, number.series_step = 1;
    ser_spread_series(document, 0);
    document.current_label = 1;
    add_text("Ohm", 60);
    g_open.selection = canvas_all_elements();
    app_run_command(command_cut);
    document.current_label = 4;
    app_run_command(command_paste);
    std::string seen;
    for (const LabelPosition& label : document.labels) {
        for (const ElementRecord& element : label.elements)
            seen += element.text;
        seen += '|';
    }
    EXPECT_EQ(seen, "1||3||2Ohm||");
}

TEST_F(MainWindow, CardsThatWerePastedAreThoseOfOnePersonWhenOneIsCorrected)
{
    auto& labels = g_open.document.labels;
    add_text("Firma").top = 60;
    add_text("Petra");
    doc_set_origins(labels[0].elements);
    const auto paste_on = [](int from, int first, int last) {
        g_open.document.current_label = from;
        g_open.selection = canvas_all_elements();
        app_run_command(command_copy);
        for (int label = first; label <= last; ++label) {
            g_open.document.current_label = label;
            app_run_command(command_paste);
        }
    };
    paste_on(0, 1, 4);
    labels[4].elements.at(1).text = "Jens";
    paste_on(4, 5, 7);
    labels[2].elements.at(1).text = "Petra K.";
    const auto uneven = geo_find_uneven(g_open.document);
    ASSERT_EQ(uneven.size(), 1u);
    EXPECT_EQ(uneven[0].labels, (std::set{0, 1, 2, 3}));
}

TEST_F(MainWindow, WhatIsCutComesBackWhereItWas)
{
    add_text("Honig", 60);
    const ElementRecord honey = g_open.document.elements()[0];
    g_open.selection = {0};
    app_run_command(command_cut);
    EXPECT_TRUE(g_open.document.elements().empty());
    app_run_command(command_paste);
    ASSERT_EQ(1u, g_open.document.elements().size());
    EXPECT_EQ(honey.text, g_open.document.elements()[0].text);
    EXPECT_EQ(honey.left, g_open.document.elements()[0].left);

    g_open.document.elements()[0].kind = ElementKind::edit_box;
    g_open.selection = {0};
    app_run_command(command_cut);
    EXPECT_EQ(1u, g_open.document.elements().size()) << "the clipboard does not take it";
}

TEST_F(MainWindow, CopiedLinesComeBetweenOthersWhereEnterHasMadeAPlace)
{
    const FixedFont font;
    for (const char* line : {"Los 7", "Vase", "80 Euro"})
        add_text(line).top = 10 + 20 * static_cast<int>(g_open.document.elements().size());
    const auto box = [](int line) {
        return geo_get_element_view_box(g_open.scene(), g_open.document.elements()[line]);
    };
    g_open.selection = {0, 1};
    app_run_command(command_copy);
    canvas_place_caret(0, 5);
    SendMessageA(g_canvas.canvas, WM_CHAR, '\r', 1);
    app_run_command(command_paste);
    SendMessageA(g_canvas.canvas, WM_CHAR, '!', 1);
    ASSERT_EQ(5u, g_open.document.elements().size());
    EXPECT_EQ("Vase!", g_open.document.elements()[4].text);
    for (const auto& [above, below] : {std::pair(0, 3), {3, 4}, {4, 1}, {1, 2}})
        EXPECT_GE(box(below).top, box(above).bottom - 2) << below;
}

TEST_F(MainWindow, OtherProgramsGetTheLinesAsTheyAreRead)
{
    for (const int angle : {0, 90}) {
        g_open.document.elements().clear();
        for (const auto& [line, words] : {std::pair(0, "Eva Meier"), {2, "Ulm"}, {1, "Am Berg 1"}}) {
            ElementRecord& text = add_text(words);
            text.angle = angle;
            text.move_to(angle == 0 ? LabelPoint{10, 10 + 20 * line} : LabelPoint{10 + 20 * line, 120});
        }
        g_open.selection = {0, 1, 2};
        app_run_command(command_copy);
        EXPECT_EQ("Eva Meier\r\nAm Berg 1\r\nUlm", read_clipboard_text(g_hwnd_main)) << angle;
    }
}

TEST_F(MainWindow, TheTextThatIsTypedCanBeCopiedWithoutMarkingIt)
{
    add_text("Honig", 60);
    canvas_place_caret(0, 5);
    app_run_command(command_copy);
    canvas_text_click({20, 20});
    app_run_command(command_paste);
    ASSERT_EQ(2u, g_open.document.elements().size());
    EXPECT_EQ("Honig", g_open.document.elements()[1].text);
}

TEST_F(MainWindow, AFormTakesWhatIsPastedIntoItsBoxesAlone)
{
    for (const int left : {20, 160}) {
        ElementRecord& box = add_text("", left);
        box.kind = ElementKind::edit_box;
        box.box_width = 130, box.box_height = 20;
    }
    g_canvas.filling_in = true;
    write_clipboard_text(nullptr, "Eva\r\nUlm");
    app_run_command(command_paste);
    app_run_command(command_euro);
    ASSERT_EQ(2u, g_open.document.elements().size());
    EXPECT_EQ("Eva Ulm€", g_open.document.elements()[0].text);

    canvas_select({0});  // as a picture is that was put into its box
    SendMessageA(g_canvas.canvas, WM_CHAR, 'x', 1);
    EXPECT_EQ("Eva Ulm€", g_open.document.elements()[0].text);
}

TEST_F(MainWindow, AEuroSignComesIntoTheTextThatIsTypedElseAsAPicture)
{
    add_text("Preis:  5", 60);
    canvas_place_caret(0, 7);
    app_run_command(command_euro);
    SendMessageA(g_canvas.canvas, WM_CHAR, '!', 1);
    ASSERT_EQ(1u, g_open.document.elements().size());
    EXPECT_EQ("Preis: €! 5", g_open.document.elements()[0].text);
    canvas_select({0});
    app_run_command(command_euro);
    ASSERT_EQ(2u, g_open.document.elements().size());
    EXPECT_TRUE(g_open.document.elements()[1].has_picture());
}

TEST_F(MainWindow, WhatIsPastedAgainIsSeen)
{
    constexpr int copy = 550, paste = 1570;
    add_text("Honig", 60);
    g_open.selection = {0};
    app_run_command(copy);
    std::set<std::pair<int, int>> places;
    for (int time = 0; time < 4; ++time) {
        app_run_command(paste);
        const ElementRecord& pasted = g_open.document.elements().back();
        places.emplace(pasted.left, pasted.top);
    }
    EXPECT_EQ(4u, places.size());
}

TEST_F(MainWindow, WhatIsCopiedFromALargeLabelComesSmallerOnASmallOne)
{
    SheetFormat format = fmt_select_by_code("0e", 1).value().format;
    doc_open(doc_new_on_format(format, 1), "");
    const int width = g_open.view.label_width();
    ElementRecord line;
    line.kind = ElementKind::shape;
    line.set_ends({width / 8, 40}, {width * 7 / 8, 60});
    shape_update_line_bounds(line);
    g_open.document.elements() = {line};
    g_open.selection = {0};
    app_run_command(command_copy);

    format.label_width /= 2, format.label_height /= 2;
    doc_open(doc_new_on_format(format, 1), "");
    app_run_command(command_paste);
    app_run_command(command_paste);
    const Elements& pasted = g_open.document.elements();
    ASSERT_EQ(2u, pasted.size());
    for (const ElementRecord& element : pasted) {
        EXPECT_NEAR(element.second_end().x - element.first_end().x, width * 3 / 8, 3);
        EXPECT_TRUE(geo_lies_on_label(g_open.scene(), element));
    }
    EXPECT_NE(pasted[0].top, pasted[1].top) << "both are seen";
}

TEST_F(PasteTest, ALineGoesIntoTheTextThatIsBeingTyped)
{
    surface.click({50, 50});
    for (const char letter : std::string("8 C"))
        SendMessageA(g_canvas.canvas, WM_CHAR, letter, 1);
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_LEFT, 1);
    write_clipboard_text(nullptr, "°");
    app_paste_clipboard(g_canvas.canvas, Paste::all);
    SendMessageW(g_canvas.canvas, WM_CHAR, L'\u00DF', 1);
    ASSERT_EQ(1u, surface.elements().size());
    EXPECT_EQ("8 °ßC", surface.elements()[0].text);

    write_clipboard_text(nullptr, "Honig\nWachs");
    app_paste_clipboard(g_canvas.canvas, Paste::all);
    ASSERT_EQ(3u, surface.elements().size()) << "several lines are texts of their own";
    EXPECT_GT(surface.box(1).top, surface.box(0).top + 5) << "below what was typed";
    SendMessageA(g_canvas.canvas, WM_CHAR, '!', 1);
    EXPECT_EQ("Wachs!", surface.elements()[2].text);
}

TEST_F(PasteTest, AMarkedTextIsReplacedAsByTyping)
{
    surface.add(element_at(ElementKind::text, 30, 20)).text = "Name";
    const Document before = g_open.document;
    canvas_select({0});
    write_clipboard_text(nullptr, "Meier\r\nUlm\r\n");
    app_paste_clipboard(g_canvas.canvas, Paste::all);
    ASSERT_EQ(2u, surface.elements().size());
    EXPECT_EQ("Meier", surface.elements()[0].text);
    EXPECT_EQ("Ulm", surface.elements()[1].text);
    EXPECT_NEAR(surface.box(1).top, surface.box(0).bottom, 2);
    undo_step_back();
    EXPECT_EQ(before, g_open.document);
}

TEST_F(PasteTest, WhatIsPastedOrTypedNextDoesNotReplaceTheLineThatCameBefore)
{
    surface.add(element_at(ElementKind::barcode, 20, 60, 30, 10));
    for (const char* line : {"Meier", " GmbH"}) {
        write_clipboard_text(nullptr, line);
        app_paste_clipboard(g_canvas.canvas, Paste::all);
    }
    SendMessageA(g_canvas.canvas, WM_CHAR, '!', 1);
    ASSERT_EQ(2u, surface.elements().size());
    EXPECT_EQ("Meier GmbH!", surface.elements()[1].text);
}

TEST_F(PasteTest, LinesPastedBetweenOthersMakeRoomForThemselves)
{
    surface.click({20, 10});
    for (const char letter : std::string("Imkerei\rTelefon"))
        SendMessageA(g_canvas.canvas, WM_CHAR, letter, 1);
    canvas_place_caret(0, 7);
    write_clipboard_text(nullptr, "Am Berg 1\r\nKassel");
    app_paste_clipboard(g_canvas.canvas, Paste::all);
    ASSERT_EQ(surface.elements().size(), 4u);
    for (const auto& [above, below] : {std::pair(0, 2), {2, 3}, {3, 1}})
        EXPECT_NEAR(surface.box(below).top, surface.box(above).bottom, 2);

    canvas_place_caret(0, 7);
    write_clipboard_text(nullptr,
                         "Honig aus eigener Imkerei, abgefüllt in Kassel von fleißigen Händen, kühl und dunkel lagern");
    app_paste_clipboard(g_canvas.canvas, Paste::all);
    ASSERT_EQ(surface.elements().size(), 5u);
    EXPECT_NEAR(surface.box(2).top, surface.box(4).bottom, 2) << "a box, too";
}

TEST_F(PasteTest, LinesPastedBelowATitleInTheMiddleStandThereToo)
{
    surface.click({20, 10});
    type("Hofladen");
    geo_centre_selection(g_open.document, g_open.view, {0}, SeenAxis::horizontal);
    type("\r");
    write_clipboard_text(nullptr, "Milch\r\nvom Bauern nebenan");
    app_paste_clipboard(g_canvas.canvas, Paste::all);
    type("\rseit 1931");
    ASSERT_EQ(surface.elements().size(), 4u);
    for (const int line : {1, 2, 3})
        EXPECT_NEAR(surface.middle(line).x, surface.middle(0).x, 1);
}

TEST_F(PasteTest, LinesBesideTheEdgeComeBackTogether)
{
    Answers user;
    surface.click({330, 20});
    write_clipboard_text(nullptr, "Hans\r\nFreiherr von Hohenfels\r\nKassel");
    app_paste_clipboard(g_canvas.canvas, Paste::all);
    EXPECT_EQ(user.told, std::vector<std::string>());
    ASSERT_EQ(surface.elements().size(), 3u);
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), surface.elements()[1]));
    for (const int line : {0, 2})
        EXPECT_NEAR(surface.box(line).left, surface.box(1).left, 1);
    EXPECT_GT(surface.box(1).left, 150) << "no farther than they must";
}

TEST_F(PasteTest, CopiesBesideTheirOriginalsLieWhereTheUserHasClicked)
{
    surface.click({10, 10});
    SendMessageA(g_canvas.canvas, WM_CHAR, 'W', 1);
    canvas_select({0});
    app_take_selection();
    app_fill_system_clipboard(nullptr);
    canvas_select({});
    surface.click({60, 50});
    app_paste_clipboard(g_canvas.canvas, Paste::all);
    ASSERT_EQ(2u, surface.elements().size());
    EXPECT_NEAR(60, surface.box(1).left, 2);
    EXPECT_NEAR(50, surface.box(1).top, 10) << "the caret stands about the place";
}

TEST_F(PasteTest, ACopiedLineComesBetweenOthersWhereEnterHasMadeAPlace)
{
    surface.click({20, 10});
    type("Los 7\rVase");
    canvas_select({0});
    app_take_selection();
    app_fill_system_clipboard(nullptr);
    canvas_place_caret(0, 5);
    type("\r");
    app_paste_clipboard(g_canvas.canvas, Paste::all);
    type("a");
    ASSERT_EQ(3u, surface.elements().size());
    EXPECT_EQ("Los 7a", surface.elements()[2].text);
    for (const auto& [above, below] : {std::pair(0, 2), {2, 1}}) {
        EXPECT_NEAR(surface.box(below).top, surface.box(above).bottom, 2);
        EXPECT_EQ(surface.elements()[below].left, surface.elements()[above].left);
    }
}

// Such as a list of ingredients
TEST(Paste, AParagraphLongerThanALineComesInATextBox)
{
    const FixedFont font;
    const std::string paragraph = "Zutaten: Kakaomasse, Zucker, MANDELN, Vollmilchpulver, Vanille. Kühl lagern.";
    for (const int turned : {0, 90}) {
        WorkSurface surface(turned);
        surface.click({20, 30});
        write_clipboard_text(nullptr, paragraph + "\r\n");
        app_paste_clipboard(g_canvas.canvas, Paste::all);
        ASSERT_EQ(1u, surface.elements().size());
        const ElementRecord& box = surface.elements()[0];
        EXPECT_EQ(ElementKind::text_box, box.kind);
        EXPECT_TRUE(box.box_text().starts_with(paragraph));
        EXPECT_EQ("", textbox_missing_words(box));
        EXPECT_TRUE(geo_lies_on_label(g_open.scene(), box));
        EXPECT_NEAR(20, surface.box(0).left, 2);
    }
}

// Other programs offer text and picture together, and only one of them is what the user has copied.
TEST_F(PasteTest, OfATextAndItsPictureOnlyOneComes)
{
    const TestFolder folder;
    const auto paste = [&](const std::string& text) {
        surface.elements().clear(), g_open.selection.clear();
        write_clipboard_text(nullptr, text);
        const Bytes picture = DibDraft(8, 8, 24).finish().packed();
        add_to_clipboard(nullptr, CF_DIB, picture);
        app_paste_clipboard(g_canvas.canvas, Paste::all);
        std::vector<ElementKind> kinds;
        for (const ElementRecord& element : surface.elements())
            kinds.push_back(element.kind);
        return kinds;
    };
    EXPECT_EQ((std::vector{ElementKind::text, ElementKind::text}), paste("Safran\t1 g\r\nCurry\t80 g"));
    const std::vector only_picture = {ElementKind::picture};
    EXPECT_EQ(only_picture, paste("https://www.example.org/safran.png"));
    EXPECT_EQ(only_picture, paste(" "));
}

TEST_F(PasteTest, WhatComesWithoutACaretLeavesOtherTextsReadable)
{
    surface.add(element_at(ElementKind::text, 2, 2)).text = "Hofladen";
    for (const std::string& words : {std::string("Milch"), std::string("Eier\r\nKäse"), std::string(90, 'n') + " n"}) {
        canvas_end_typing();
        write_clipboard_text(nullptr, words);
        app_paste_clipboard(g_canvas.canvas, Paste::all);
    }
    ASSERT_EQ(surface.elements().size(), 5u);
    EXPECT_GT(surface.box(4).left, 2);
    EXPECT_LT(surface.box(4).right, g_open.view.shown_width_px()) << "printers would cut its lines";
    for (int one = 0; one < 5; ++one)
        for (int other = 0; other < one; ++other) {
            RECT common;
            RECT box = surface.box(one);
            const RECT other_box = surface.box(other);
            InflateRect(&box, -2, -2);
            EXPECT_FALSE(IntersectRect(&common, &box, &other_box)) << one << " on " << other;
        }
}

TEST_F(PasteTest, AnAddressDoesNotLieOnTheLogoOfItsLabel)
{
    ElementRecord logo = element_at(ElementKind::picture, 20, 50, 80, 80);
    logo.pic_width = logo.pic_height = 300;
    surface.add(logo);
    write_clipboard_text(nullptr, "Firma\r\nIda Alt\r\nWeg 1\r\n34117 Kassel");
    app_paste_clipboard(g_canvas.canvas, Paste::text);
    ASSERT_EQ(surface.elements().size(), 5u);
    const RECT place = surface.box(0);
    for (int line = 1; line < 5; ++line) {
        const RECT box = surface.box(line);
        RECT common;
        EXPECT_FALSE(IntersectRect(&common, &box, &place)) << line;
    }
}

TEST_F(PasteTest, EachLineOfTheClipboardIsAText)
{
    write_clipboard_text(nullptr, "a\tb\r\n\r\nc");
    app_paste_clipboard(g_canvas.canvas, Paste::text);
    ASSERT_EQ(surface.elements().size(), 2u) << "a blank line leaves nothing but its room";
    EXPECT_EQ(surface.elements()[0].text, "a b");
    EXPECT_EQ(surface.elements()[1].text, "c");
    EXPECT_GT(surface.box(1).top, surface.box(0).bottom + 5);

    Answers user;
    for (const std::string& too_much : {"d\r\n" + std::string(1200, 'e'), "d" + std::string(200, '\r') + "e"}) {
        write_clipboard_text(nullptr, too_much);
        app_paste_clipboard(g_canvas.canvas, Paste::text);
        EXPECT_EQ(surface.elements()[2].text, "d");
        ASSERT_EQ(user.told.size(), 1u);
        EXPECT_TRUE(user.last().starts_with(ui_string(txt::passt_nicht_komplett_auf_die_11500)));
        user.told.clear(), surface.elements().resize(2), g_open.selection.clear();
    }
}
