// Commands that change the selected elements, on a label of 85 x 54 mm.
#include <algorithm>
#include <functional>

#include "app/commands.h"
#include "app/menus.h"
#include "barcode/series.h"
#include "barcode/series_type.h"
#include "barcode_dialogs/barcode_maker.h"
#include "barcode_dialogs/series_maker.h"
#include "canvas/element_clipboard.h"
#include "canvas/element_commands.h"
#include "canvas/label_change.h"
#include "canvas/mouse.h"
#include "canvas/selecting.h"
#include "canvas/text_click.h"
#include "canvas/text_input.h"
#include "canvas/text_place.h"
#include "canvas/view_aids.h"
#include "doc/complete_elements.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/new_element_fit.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "geometry/widest_appearance.h"
#include "kits/imaging/picture_file.h"
#include "main_window.h"
#include "picture/shapes.h"
#include "strings_main.h"
#include "support/measure.h"
#include "ui/command_numbers.h"
#include "ui/controls/barcode.h"

class ChangeCommands : public MainWindow {
protected:
    static Elements& elements() { return g_open.document.elements(); }
    static RECT seen(int element)
    {
        const View units = geo_unit_view(g_open.document, g_open.view.orientation);
        return geo_get_exact_box({g_open.document, units}, elements()[element]);
    }
    static SIZE label()
    {
        const View units = geo_unit_view(g_open.document, g_open.view.orientation);
        return {units.shown_width_px(), units.shown_height_px()};
    }
    static void add_line(LabelPoint from, LabelPoint to)
    {
        ElementRecord line;
        line.kind = ElementKind::shape;
        line.weight = 4;
        line.set_ends(from, to);
        shape_update_line_bounds(line);
        elements().push_back(line);
    }
    static void add_series()
    {
        ElementRecord& number = add_text("1");
        number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
        number.source = "1", number.series_count = 3, number.series_step = 1;
        ser_spread_series(g_open.document, 0);
    }
    static const ElementRecord& on_second_label() { return g_open.document.labels[1].elements.at(0); }
    static void turn(int orientation)
    {
        g_open.document.orientation = g_open.view.orientation = orientation;
        geo_apply_label_size(g_open.document, g_open.view);
    }
};

TEST_F(ChangeCommands, ASeriesComesBackOntoAllLabels)
{
    add_series();
    g_open.selection = {0};
    app_run_command(command_may_leave_label);
    change_label([](Document& document) { document.elements()[0].left = -20; });
    g_open.selection = {0};
    app_run_command(command_keep_on_label);
    EXPECT_EQ(elements()[0].left, 0);
    EXPECT_EQ(on_second_label().left, 0);
    EXPECT_FALSE(on_second_label().has_state(state_may_leave_label));
}

TEST_F(ChangeCommands, GroupsStayTogetherAfterChangesOfSomeMembers)
{
    add_text("Honig");
    add_line({20, 80}, {90, 80});
    add_text("Wein", 100);
    g_open.selection = {0, 1};
    app_run_command(command_group);
    const auto move = [] { return canvas_nudge_selection(0, 5); };
    const LONG apart = seen(1).top - seen(0).top, beside = seen(2).top;

    app_run_command(command_bold);  // only of the text
    EXPECT_EQ(elements()[0].weight, FW_BOLD);
    EXPECT_TRUE(move());
    {
        const UiScript user({press_button(IDOK)});
        app_run_command(command_lines);  // only for the line
        EXPECT_TRUE(user.finished());
    }
    EXPECT_TRUE(move());
    EXPECT_EQ(seen(1).top - seen(0).top, apart);
    EXPECT_EQ(seen(2).top, beside);

    app_run_command(command_ungroup);
    app_run_command(command_bold);
    EXPECT_EQ(g_open.selection, Selection{0});  // others still leave the selection
}

TEST_F(ChangeCommands, InsertAStarWhateverShapeIsSelected)
{
    add_line({20, 80}, {90, 80});
    const Elements before = elements();
    g_open.selection = {0};
    const UiScript user({press_button(IDOK)});
    app_run_command(command_star_5);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(g_canvas.tool.mode, ToolMode::draw_shape);
    EXPECT_EQ(elements(), before);
    canvas_set_tool({ToolMode::select});
}

TEST_F(ChangeCommands, AFixedGroupMovesAgainOnceAllIsFreed)
{
    add_text("Honig", 60);
    add_text("Wein", 100);
    for (const int command : {command_group, command_lock}) {
        g_open.selection = {0, 1};
        app_run_command(command);
    }
    g_open.selection = {0, 1};
    EXPECT_FALSE(canvas_nudge_selection(0, 5));
    app_run_command(command_unlock_all);
    g_open.selection = {0, 1};
    EXPECT_TRUE(canvas_nudge_selection(0, 5));
}

TEST_F(ChangeCommands, TextsOfWhichSomeAreBoldAllBecomeSo)
{
    add_text("Honig");
    add_text("Wein", 100);
    elements()[0].weight = FW_BOLD;
    g_open.selection = {0, 1};
    for (const int weight : {FW_BOLD, FW_NORMAL}) {
        app_run_command(command_bold);
        EXPECT_EQ(elements()[0].weight, weight);
        EXPECT_EQ(elements()[1].weight, weight);
    }
}

TEST_F(ChangeCommands, ATextOfAGroupIsEditedAloneUntilItsSheetCloses)
{
    add_text("Honig");
    add_text("Wein", 100);
    g_open.selection = {0, 1};
    app_run_command(command_group);
    g_open.selection = {0};  // by a double click
    constexpr int centre_across = 1032, bold = 104;
    const UiScript user({[](HWND sheet) {
                             for (const int button : {centre_across, bold})
                                 SendDlgItemMessageA(shown_page(sheet), button, BM_CLICK, 0, 0);
                             return true;
                         },
                         press_button(IDCANCEL)});
    app_run_command(command_font);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(elements()[0].weight, FW_BOLD);
    EXPECT_NE(elements()[1].weight, FW_BOLD);
    EXPECT_EQ(g_open.selection, (Selection{0, 1}));
}

TEST_F(ChangeCommands, AGroupIsPlacedAsAWhole)
{
    add_text("Honig", 60).top = 60;
    ElementRecord star;
    star.kind = ElementKind::polygon;  // is not placed alone
    star.left = star.top = 20;
    star.points.set({{0, 20}, {15, 0}, {30, 20}});
    elements().push_back(star);
    g_open.selection = {0, 1};
    app_run_command(command_group);
    const RECT text = seen(0), drawn = seen(1);
    const UiScript user({[](HWND dialog) {
        constexpr int left = 202;
        SetDlgItemTextA(dialog, left, "20");
        return press(dialog, IDOK), true;
    }});
    app_run_command(command_place);
    EXPECT_TRUE(user.finished());
    EXPECT_NEAR(seen(1).left, mm_to_units(20), 1);
    EXPECT_EQ(seen(0).left - seen(1).left, text.left - drawn.left);
}

TEST_F(ChangeCommands, ASeriesMayEndBeforeTheLabelThatIsEdited)
{
    add_series();
    doc_switch_label(2);
    g_open.selection = {0};
    EXPECT_TRUE(ser_make_number_series(g_hwnd_main, {.first = "7", .count = 2}, 0));
    EXPECT_EQ(elements().at(0).text, "7") << "an empty label would be shown";
    EXPECT_TRUE(g_open.selection.empty());
    EXPECT_EQ(on_second_label().text, "8");
}

TEST_F(ChangeCommands, StretchToTheEdgeThatIsSeen)
{
    for (const int orientation : {0, 90, 180, 270}) {
        SCOPED_TRACE(orientation);
        elements().clear();
        turn(orientation);
        add_line({60, 70}, {90, 110});
        g_open.selection = {0};
        const RECT before = seen(0);
        app_run_command(428);
        const RECT wide = seen(0);
        EXPECT_NEAR(label().cx, wide.right, 2);
        EXPECT_NEAR(before.left, wide.left, 1);
        EXPECT_NEAR(before.top, wide.top, 1);
        app_run_command(252);
        EXPECT_NEAR(0, seen(0).top, 2);
        EXPECT_NEAR(label().cy, seen(0).bottom, 2);
        EXPECT_NEAR(wide.left, seen(0).left, 1);
        undo_step_back();
        undo_step_back();
        const RECT after = seen(0);
        EXPECT_TRUE(EqualRect(&before, &after)) << "one step for each command";
    }
}

TEST_F(ChangeCommands, StretchWhatCanBeStretched)
{
    elements().clear();
    add_line({60, 70}, {90, 110});
    ElementRecord barcode;
    barcode.kind = ElementKind::barcode, barcode.box_width = barcode.box_height = 100;
    elements().insert(elements().begin(), barcode);
    add_line({60, 70}, {90, 100});
    ShapeCode{form_circle, fill_none}.put_into(elements()[2]);
    const ElementRecord circle = elements()[2];
    for (const int to_one_side : {428, 430}) {
        g_open.selection = {0, 1, 2};
        app_run_command(to_one_side);
    }
    EXPECT_EQ(barcode, elements()[0]);
    EXPECT_NEAR(0, seen(1).left, 2);
    EXPECT_NEAR(label().cx, seen(1).right, 2);
    EXPECT_EQ(circle, elements()[2]) << "as wide as high";
}

TEST_F(ChangeCommands, TurnTheWorkSurfaceOnlyWithWhatTurnsWithIt)
{
    constexpr int turn_by_dialog = 621;
    add_text("Wein").style_flags = style_mirrored;
    app_run_command(turn_by_dialog);
    EXPECT_EQ("Diese Funktion wird für gespiegelte Elemente nicht unterstützt!", answers.last());
    elements()[0].style_flags = 0;
    const UiScript user({[](HWND dialog) {
        press(dialog, 90);
        return press(dialog, IDOK), true;
    }});
    app_run_command(turn_by_dialog);
    EXPECT_EQ(90, g_open.view.orientation);
}

// Commands that act at once, each on two texts and each a single step
TEST_F(ChangeCommands, DoWhatTheirMenusSay)
{
    const auto middle = [](int element) {
        const RECT box = seen(element);
        return POINT{(box.left + box.right) / 2, (box.top + box.bottom) / 2};
    };
    const auto is_near = [](LONG a, LONG b) { return std::abs(a - b) <= 2; };
    const auto all_have = [](int state) {
        return std::ranges::all_of(elements(), [=](const ElementRecord& e) { return e.has_state(state); });
    };
    const struct {
        int command;
        std::function<bool()> is_done;
    } cases[] = {
        {660, [&] { return seen(0).left == 20 && seen(1).left == 20; }},
        {670, [&] { return is_near(seen(0).right, seen(1).right) && seen(1).left == 90; }},
        {680, [&] { return seen(0).top == 30 && seen(1).top == 30; }},
        {690, [&] { return is_near(seen(0).bottom, seen(1).bottom) && seen(1).top == 100; }},
        {720, [&] { return is_near(middle(0).x, label().cx / 2) && is_near(middle(1).x, label().cx / 2); }},
        {730, [&] { return is_near(middle(0).y, label().cy / 2) && is_near(middle(1).y, label().cy / 2); }},
        {740, [&] { return is_near(seen(0).left, label().cx - seen(1).right) && seen(1).left - seen(0).left == 70; }},
        {750, [&] { return is_near(seen(0).top, label().cy - seen(1).bottom) && seen(1).top - seen(0).top == 70; }},
        {359, [&] { return all_have(state_centred) && is_near(middle(1).x, label().cx / 2); }},
        {382, [&] { return all_have(state_locked); }},
        {231, [&] { return all_have(state_grouped); }},
        {590, [&] { return elements()[0].has_style(style_mirrored) && elements()[1].has_style(style_mirrored); }},
        {641, [&] { return elements().size() == 4 && elements()[3].text == "Bier" && seen(3).left == seen(1).left; }},
        {701,
         [&] {
             return elements().size() == 4 && is_near(middle(2).x, label().cx - middle(0).x) &&
                    is_near(middle(2).y, label().cy - middle(0).y) && elements()[2].angle == 180;
         }},
        {315, [&] { return elements().empty(); }},
    };
    add_text("Wein", 20).top = 30;
    add_text("Bier", 90).top = 100;
    const Elements before = elements();
    for (const auto& row : cases) {
        g_open.selection = {0, 1};
        app_run_command(row.command);
        EXPECT_TRUE(row.is_done()) << row.command;
        EXPECT_EQ(1, undo_step_count()) << row.command;
        undo_step_back();
        EXPECT_EQ(before, elements()) << row.command;
    }
}

TEST_F(ChangeCommands, MirrorAndFixASeriesOnAllLabels)
{
    add_series();
    const struct {
        int command;
        bool mirrored, locked;
    } cases[] = {{590, true, false}, {710, false, false}, {382, false, true}, {152, false, false}};
    for (const auto& row : cases) {
        g_open.selection = {0};
        app_run_command(row.command);
        EXPECT_EQ(row.mirrored, on_second_label().has_style(style_mirrored)) << row.command;
        EXPECT_EQ(row.locked, on_second_label().has_state(state_locked)) << row.command;
        EXPECT_EQ(elements()[0].left, on_second_label().left) << row.command;
    }
}

// Each of the labels shows a number, a word of its own and two lines, one upon the other.
TEST_F(ChangeCommands, LayElementsOverOthersOnAllLabelsOfASeries)
{
    add_series();
    add_text("Karte");
    add_line({20, 80}, {90, 80});
    add_line({50, 60}, {50, 95});
    std::vector<LabelPosition>& labels = g_open.document.labels;
    for (const int label : {1, 2}) {
        labels[label].elements.insert(labels[label].elements.end(), elements().begin() + 1, elements().end());
        labels[label].elements[1].text = "Los";
    }
    g_open.document.current_label = 1;
    const Elements before = elements();
    const struct {
        int command;
        std::vector<int> order;
    } cases[] = {{command_to_back, {3, 0, 1, 2}}, {command_to_front, {0, 1, 2, 3}}};
    for (const auto& row : cases) {
        canvas_select({static_cast<int>(std::ranges::find(elements(), before[3]) - elements().begin())});
        app_run_command(row.command);
        for (const int label : {0, 1, 2})
            for (size_t i = 0; i < before.size(); ++i) {
                const ElementRecord &now = labels[label].elements.at(i), &expected = before[row.order[i]];
                EXPECT_TRUE(now.kind == expected.kind && now.first_end() == expected.first_end()) << label << ", " << i;
            }
    }
}

TEST_F(ChangeCommands, CutAPictureBesideASeriesOnAllLabels)
{
    add_series();
    ElementRecord logo;
    logo.kind = ElementKind::picture, logo.source = "Logo.png";
    logo.left = 20, logo.top = 60, logo.size_kept = 1;
    logo.box_width = logo.pic_width = 200, logo.box_height = logo.pic_height = 100;
    logo.bitmap = DibDraft(20, 10, 24).finish(), logo.color = 24;
    for (const int label : {0, 1})
        g_open.document.labels[label].elements.push_back(logo);
    add_line({30, 65}, {60, 80});
    ShapeCode{form_rectangle, fill_none}.put_into(elements().back());
    canvas_select({1, 2});
    app_run_command(command_cut_out_picture);
    EXPECT_EQ(elements().size(), 2u);
    for (const int label : {0, 1})
        EXPECT_EQ(g_open.document.labels[label].elements.at(1).kind, ElementKind::cut_picture) << label;
    EXPECT_EQ(undo_step_count(), 1);
}

TEST_F(ChangeCommands, MirrorTheLabelsOfASeriesWhole)
{
    add_series();
    add_text("Karte");
    const ElementRecord text = elements()[1];
    std::vector<LabelPosition>& labels = g_open.document.labels;
    labels[2].elements.push_back(text), labels[3].elements.push_back(text);
    g_open.selection.clear();
    app_run_command(command_mirror_surface);
    EXPECT_TRUE(elements()[1].has_style(style_mirrored));
    EXPECT_TRUE(labels[2].elements[1] == elements()[1]);
    EXPECT_TRUE(labels[2].elements[0].has_style(style_mirrored));
    EXPECT_TRUE(labels[3].elements[0] == text) << "the series ended before";
}

TEST_F(ChangeCommands, MirrorAllLabelsThatLieOnOnePicture)
{
    add_text("Karte");
    Document& document = g_open.document;
    document.labels[1].elements = elements();
    for (const bool has_picture : {false, true}) {
        document.background.kind = has_picture ? LabelBackground::picture : LabelBackground::colour;
        app_run_command(command_mirror_surface);
        EXPECT_EQ(document.background.mirrored, has_picture);
        EXPECT_EQ(document.labels[1].elements[0].has_style(style_mirrored), has_picture);
        undo_step_back();
    }
}

// The second one begins on the last label of the first.
TEST_F(ChangeCommands, MirrorSeriesThatShareALabelTogether)
{
    add_series();
    Document& document = g_open.document;
    document.current_label = 2;
    elements().push_back(elements()[0]);
    elements()[1].link_number = ser_free_link_number(document), elements()[1].series_count = 3;
    ser_spread_series(document, 1);
    document.current_label = 0;
    for (const bool mirrored : {true, false}) {
        app_run_command(command_mirror_surface);
        EXPECT_EQ(document.current_label, 0);
        for (int label = 0; label < 5; ++label)
            for (const ElementRecord& element : document.labels[label].elements)
                EXPECT_EQ(element.has_style(style_mirrored), mirrored) << label;
    }
}

TEST_F(ChangeCommands, HelpLinesHoldOnlyWhatTheUserPutOnThem)
{
    add_text("Anna", 60);
    g_open.document.help_lines = {{.position = 20, .start = 5, .length = 60}};
    elements()[0].help_line_align = on_help_line | on_help_line_only | free_along_help_line;
    view_align_element_to_help_line(g_open.document, elements()[0]);
    g_open.selection = {0};
    canvas_take_elements(g_open.document, {0});
    const Document before = g_open.document;
    const std::function<void()> changes[] = {[] { app_run_command(command_insert_turned_copies); },
                                             [] {
                                                 canvas_paste_at_point({20, 150});
                                             }};
    for (const auto& change : changes) {
        g_open.document = before;
        g_open.selection = {0};
        change();
        const Elements changed = elements();
        EXPECT_NE(changed, before.elements());
        view_align_all_elements(g_open.document);  // as when any line has changed
        EXPECT_EQ(elements(), changed);
    }
}

static void copy_to_other_format()  // that of L7651
{
    constexpr int copy = 600, find_format = 999, term = 600, take = 1000;
    const UiScript user({[](HWND dialog) { return press(dialog, find_format), true; },
                         [](HWND dialog) {
                             if (!GetDlgItem(dialog, term))
                                 return false;
                             SetDlgItemTextA(dialog, term, "l7651");
                             return press(dialog, take), true;
                         }});
    app_run_command(copy);
    EXPECT_EQ("L7651", g_open.document.format.article_number);
}

// Years may go to another sheet. Level texts stay level there.
TEST_F(ChangeCommands, CopyToAnotherFormat)
{
    turn(90);
    add_text("2025").kind = ElementKind::year;
    elements()[0].help_line = 2, elements()[0].help_line_align = on_help_line;
    g_open.selection = {0};
    g_open.modified = true;
    answers.questions = {Answer::no};
    copy_to_other_format();
    EXPECT_TRUE(answers.questions.empty()) << "the label would be lost unasked";
    EXPECT_EQ(90, g_open.view.orientation);
    canvas_paste_at_point({5, 5});
    ASSERT_EQ(1u, elements().size());
    EXPECT_EQ("2025", elements()[0].text);
    EXPECT_EQ(0, elements()[0].help_line_align) << "the line is not there: nothing may hold it";
}

TEST_F(ChangeCommands, CopiesOnAnotherFormatCanBePastedAsWell)
{
    constexpr int paste = 1570;
    add_text("Lindenweg 7");
    g_open.selection = {0};
    answers.questions = {Answer::no};
    copy_to_other_format();
    ASSERT_TRUE(elements().empty());
    app_run_command(paste);
    ASSERT_EQ(1u, elements().size()) << "the label that they come from is gone";
    EXPECT_EQ("Lindenweg 7", elements()[0].text);
    EXPECT_NE(ToolMode::put_clipboard_down, g_canvas.tool.mode);
}

TEST_F(ChangeCommands, GiveATextTheLargestFontForTheWidth)
{
    add_text("Wein", 40);
    g_open.selection = {0};
    app_run_command(225);
    EXPECT_EQ(0, seen(0).left);
    EXPECT_GT(seen(0).right, label().cx * 9 / 10);
    EXPECT_LE(seen(0).right, label().cx + 1);
    const Elements wide = elements();
    app_run_command(252);
    EXPECT_EQ(wide, elements()) << "its height follows from its width";
    EXPECT_EQ("Diese Funktion wird f\xFCr dieses Element nicht unterst\xFCtzt!", answers.last());
}

TEST_F(ChangeCommands, JoinTwoTextsInTheOrderTheyAreRead)
{
    add_text("und Bier", 150).color = RGB(255, 0, 0);
    add_text("Wein ", 10);
    elements()[0].set_state(state_locked, true);
    elements()[1].set_state(state_char_colors, true);
    elements()[1].char_colors.edit().fill(RGB(0, 0, 255));
    const Elements apart = elements();
    g_open.selection = {0, 1};
    app_run_command(570);
    ASSERT_EQ(1u, elements().size());
    EXPECT_EQ("Wein und Bier", elements()[0].text);
    const auto& colors = *elements()[0].char_colors;
    EXPECT_EQ(RGB(0, 0, 255), colors['W']);
    EXPECT_EQ(RGB(0, 0, 255), colors['n']) << "both have it";
    EXPECT_EQ(RGB(255, 0, 0), colors['u']);
    undo_step_back();
    EXPECT_EQ(apart, elements());

    for (const int letters : {60, 510}) {  // more than the label has room for, more than a text can have
        elements()[0].text = std::string(letters, 'x');
        const Elements too_long = elements();
        g_open.selection = {0, 1};
        answers.told.clear();
        app_run_command(570);
        EXPECT_EQ(too_long, elements());
        ElementRecord joined = elements()[0];
        joined.text = "Wein " + joined.text;
        EXPECT_EQ(doc_no_room_for(joined), answers.last());
    }
}

TEST_F(ChangeCommands, BringElementsBackOntoTheLabel)
{
    ElementRecord picture;
    picture.kind = ElementKind::picture;
    picture.size_kept = 1;
    picture.left = -50, picture.top = 20;
    picture.box_width = picture.pic_width = 3000, picture.box_height = picture.pic_height = 200;
    elements().push_back(picture);
    g_open.selection = {0};
    app_run_command(344);
    EXPECT_EQ(picture, elements()[0]) << "it never was allowed to leave";
    app_run_command(343);
    app_run_command(344);
    EXPECT_FALSE(elements()[0].has_state(state_may_leave_label));
    EXPECT_EQ(0, seen(0).left);
    EXPECT_EQ(0, seen(0).top);
    EXPECT_NEAR(label().cx, seen(0).right, 1);
    EXPECT_NEAR(label().cx * 200 / 3000, seen(0).bottom, 1);
}

TEST_F(ChangeCommands, LeaveElementsOutOfPrintsOnlyWithOk)
{
    add_series();
    for (const int button : {IDCANCEL, IDOK}) {
        g_open.selection = {0};
        UiScript user({[=](HWND dialog) {
            SendDlgItemMessageA(dialog, 100, BM_CLICK, 0, 0);
            return press(dialog, button), true;
        }});
        app_run_command(629);
        EXPECT_TRUE(user.finished());
        EXPECT_EQ(button == IDOK, elements()[0].has_state(state_not_printed));
        EXPECT_EQ(button == IDOK, on_second_label().has_state(state_not_printed));
    }
}

static bool type(HWND dialog, int control, const char* text)
{
    SetDlgItemTextA(dialog, control, text);
    return true;
}

TEST_F(ChangeCommands, TakeOverTypedMeasures)
{
    measure_unit = MeasureUnit::mm;
    add_line({60, 70}, {91, 70});
    const ElementRecord before = elements()[0];
    g_open.selection = {0};
    const auto confirm = [](HWND dialog) { return press(dialog, IDOK), true; };
    for (const int command : {980, 325}) {
        UiScript user({confirm});
        app_run_command(command);
        EXPECT_TRUE(user.finished());
        EXPECT_EQ(before, elements()[0]) << command << ": less is shown than is kept";
    }
    UiScript user({[&](HWND dialog) { return type(dialog, 200, "500"), confirm(dialog); },
                   [&](HWND dialog) { return type(dialog, 200, "0"), confirm(dialog); },
                   [&](HWND dialog) { return type(dialog, 200, "20"), type(dialog, 203, "5"), confirm(dialog); }});
    app_run_command(325);
    EXPECT_TRUE(user.finished());
    EXPECT_NEAR(mm_to_units(20), seen(0).right - seen(0).left, 1);
    EXPECT_NEAR(mm_to_units(5), seen(0).top, 1);
    EXPECT_EQ(60, seen(0).left);
    undo_step_back();
    EXPECT_EQ(before, elements()[0]);
}

TEST_F(ChangeCommands, CentreElementsWhileTheyArePlaced)
{
    add_text("Wein");
    const ElementRecord before = elements()[0];
    g_open.selection = {0};
    UiScript user({[](HWND dialog) {
        for (const int button : {1031, 1032})
            SendMessageA(dialog, WM_COMMAND, button, 0);
        return press(dialog, IDCANCEL), true;
    }});
    app_run_command(325);
    EXPECT_NEAR(label().cx, seen(0).left + seen(0).right, 3);
    EXPECT_NEAR(label().cy, seen(0).top + seen(0).bottom, 3);
    undo_step_back();
    EXPECT_EQ(before, elements()[0]);
}

TEST_F(ChangeCommands, WhatStaysInTheMiddleGrowsToBothSides)
{
    measure_unit = MeasureUnit::mm;
    constexpr int join = 570;
    for (const int command : {980, 325, join}) {
        elements().clear();
        add_text("Wein ");
        geo_keep_centred(g_open.scene(), elements()[0], true);
        g_open.selection = {0};
        if (command == join) {
            add_text("und Bier aus eigenem Anbau", 200);
            g_open.selection = {0, 1};
        }
        {
            UiScript user({[](HWND dialog) { return type(dialog, 200, "60"), press(dialog, IDOK), true; },
                           press_button(IDCANCEL)});
            app_run_command(command);
        }
        EXPECT_GT(seen(0).right - seen(0).left, label().cx * 0.6) << command;
        EXPECT_NEAR(label().cx, seen(0).left + seen(0).right, 3) << command;
    }
    EXPECT_TRUE(answers.told.empty());
}

TEST_F(ChangeCommands, WhatLiesBesideTheWorkAreaStaysThere)
{
    const auto apply_width = [](HWND dialog) {
        SetDlgItemTextA(dialog, 200, "20");
        SendMessageA(dialog, WM_COMMAND, MAKEWPARAM(3, BN_CLICKED), 0);
        return press(dialog, IDCANCEL), true;
    };
    const Document empty = g_open.document;
    for (const int orientation : {0, 90, 180, 270}) {
        g_open.selection.clear();
        g_open.document = empty;
        turn(orientation);
        ASSERT_TRUE(bc_make_element(nullptr, {.symbology = Symbology::ean8, .text = "1234567"}));
        ASSERT_TRUE(bc_make_pdf417_element(nullptr, {.text = "Ulm"}));
        ASSERT_TRUE(ser_make_number_series(nullptr, {.type = series_code39, .first = "12", .count = 2}));
        for (ElementRecord& element : elements())
            geo_set_seen_place(g_open.scene(), element, {12, 15});
        g_open.document.set_work_area({0, 120, 120, 80, 80});
        const auto expect_at_its_place = [&](int element, const char* what) {
            const LabelPoint place = geo_get_seen_place(g_open.scene(), elements()[element]);
            EXPECT_NEAR(place.x, 12, 1) << what << " at " << orientation;
            EXPECT_NEAR(place.y, 15, 1) << what << " at " << orientation;
        };
        EXPECT_TRUE(bc_make_element(nullptr, {.symbology = Symbology::ean8, .text = "7654321"}, 0));
        expect_at_its_place(0, "barcode");
        EXPECT_TRUE(bc_make_pdf417_element(nullptr, {.text = "Ulm 7"}, 1));
        expect_at_its_place(1, "PDF417");
        EXPECT_TRUE(ser_make_number_series(nullptr, {.type = series_code39, .first = "34", .count = 2}, 2));
        expect_at_its_place(2, "series");
        g_open.selection = {1};
        {
            const UiScript user({apply_width});
            app_run_command(command_size);
        }
        EXPECT_NEAR(geo_get_seen_size(g_open.scene(), elements()[1]).width, mm_to_units(20), 2) << orientation;
        expect_at_its_place(1, "size");
    }
}

TEST_F(ChangeCommands, SpaceElementsFromTheSheet)
{
    add_text("Wein");
    add_text("Bier");
    g_open.selection = {0, 1};
    UiScript user({[](HWND sheet) {
        HWND page = FindWindowExA(sheet, nullptr, "#32770", nullptr);
        SendDlgItemMessageA(page, 400, BM_CLICK, 0, 0);
        type(page, 101, "50");
        SendMessageA(page, WM_COMMAND, IDOK, 0);
        return press(sheet, IDCANCEL), true;
    }});
    app_run_command(890);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(10, elements()[0].top);
    EXPECT_EQ(60, elements()[1].top);
    undo_step_back();
    EXPECT_EQ(10, elements()[1].top);
}

TEST_F(ChangeCommands, TakeTheTextOutOfTheFrameAroundIt)
{
    add_line({5, 5}, {200, 100});
    add_text("Wein", 40);
    g_open.selection = {0, 1};  // by a right click on the text
    UiScript script({[](HWND sheet) {
        EXPECT_EQ(g_open.selection, Selection{1});
        press(sheet, IDCANCEL);
        return true;
    }});
    app_run_command(920);
    EXPECT_TRUE(script.finished());
}

TEST_F(ChangeCommands, FontOfTheTextBeingTypedLeavesTheCaretInIt)
{
    add_text("Wein", 40);
    canvas_place_caret(0, 4);
    UiScript script({[](HWND sheet) {
        constexpr int bold = 104;
        SendDlgItemMessageA(FindWindowExA(sheet, nullptr, "#32770", nullptr), bold, BM_CLICK, 0, 0);
        press(sheet, IDCANCEL);
        return true;
    }});
    app_run_command(920);
    EXPECT_EQ(elements()[0].weight, FW_BOLD);
    canvas_type_character('!');
    EXPECT_EQ(elements()[0].text, "Wein!");
}

TEST_F(ChangeCommands, WhatIsInsertedWhileTypingStandsThere)
{
    constexpr int date = 780, year = 162, months = 226, code39 = 1440;
    for (const int orientation : {0, 90, 180, 270})
        for (const int command : {date, year, months, code39}) {
            elements().clear();
            turn(orientation);
            g_canvas.clicked = {std::lround(50 / g_open.view.zoom), std::lround(40 / g_open.view.zoom)};
            canvas_begin_text(g_canvas.clicked);
            canvas_type_character('W');
            UiScript script({[=](HWND dialog) {
                if (command == code39)
                    SetWindowTextA(GetFocus(), "1");
                return press(dialog, IDOK), true;
            }});
            app_run_command(command);
            canvas_set_tool(ToolMode::select);  // the text begun behind a year goes
            ASSERT_EQ(elements().size(), 2u) << command;
            EXPECT_GE(seen(1).left, command == code39 ? 49 : seen(0).right - 2) << command << " at " << orientation;
            EXPECT_NEAR(seen(1).top, command == code39 ? seen(0).bottom : 40, 2) << command << " at " << orientation;
            undo_step_back();
            EXPECT_EQ(elements().size(), 1u) << command;
        }
}

TEST_F(ChangeCommands, PicturesFromFilesBeginWhereTheUserHasClicked)
{
    constexpr int picture_from_file = 910;
    const std::string logo = folder / "logo.png", photo = folder / "photo.png";
    save_picture_file(logo, DibDraft(100, 50, 24).finish(), PictureKind::png, 24);
    save_picture_file(photo, DibDraft(3000, 2000, 24).finish(), PictureKind::png, 24);
    for (const int orientation : {0, 90, 180, 270}) {
        elements().clear();
        turn(orientation);
        for (const std::string& file : {logo, photo}) {
            g_canvas.clicked = {std::lround(50 / g_open.view.zoom), std::lround(40 / g_open.view.zoom)};
            canvas_begin_text(g_canvas.clicked);
            answers.files = {file};
            app_run_command(picture_from_file);
            EXPECT_EQ(g_open.selection, Selection{static_cast<int>(elements().size()) - 1});
        }
        ASSERT_EQ(elements().size(), 2u) << "the begun text has gone";
        EXPECT_NEAR(seen(0).left, 50, 2) << orientation;
        EXPECT_NEAR(seen(0).top, 40, 2) << orientation;
        EXPECT_TRUE(geo_lies_on_label(g_open.scene(), elements()[1])) << orientation;
    }
    elements().clear();
    canvas_begin_text({40, 40});
    canvas_type_character('H');
    answers.files = {logo};
    app_run_command(picture_from_file);
    EXPECT_GE(seen(1).top, seen(0).bottom) << "the typed text stays readable";
    canvas_begin_text({40, 40});
    app_run_command(picture_from_file);  // cancelled
    canvas_type_character('W');
    EXPECT_EQ(elements().back().text, "W");
}

TEST_F(ChangeCommands, ReachTheTextBeingTypedAndLeaveTheCaretInIt)
{
    constexpr int date = 780, time = 790, double_size = 1540, color = 492, bold = 362;
    canvas_begin_text({40, 40});  // still empty: it waits for its first letter
    app_run_command(double_size);
    canvas_type_character('W');
    app_run_command(bold);
    {
        const UiScript user({[](HWND dialog) { return press(dialog, IDOK), true; }});
        app_run_command(color);
    }
    canvas_type_character('o');
    ASSERT_EQ(1u, elements().size());
    EXPECT_EQ("Wo", elements()[0].text);
    EXPECT_EQ(FW_BOLD, elements()[0].weight);
    for (const int command : {date, time}) {
        const UiScript user({[](HWND dialog) { return press(dialog, IDOK), true; }});
        app_run_command(command);
        const std::string inserted = elements().back().text;
        canvas_type_character('!');
        EXPECT_EQ(inserted + "!", elements().back().text) << command;
    }
    const ElementRecord before = elements().back();
    EXPECT_TRUE(app_command_available(command_centre_across));
    app_run_command(command_centre_across);
    EXPECT_NE(before.left, elements().back().left);
    for (const int command : {command_keep_centred, command_spacing_to_edges, command_size}) {
        EXPECT_TRUE(app_command_available(command)) << command;
        const UiScript user({[](HWND dialog) { return press(dialog, IDCANCEL), true; }});
        app_run_command(command);
    }
    canvas_type_character('?');
    EXPECT_EQ(before.text + "?", elements().back().text);
    EXPECT_TRUE(elements().back().has_state(state_centred));
    EXPECT_TRUE(app_command_available(command_turn_by_angle));
    EXPECT_FALSE(app_command_available(command_turn_about_centre)) << "the mouse needs a marked one";
    app_run_command(command_mirror);
    EXPECT_TRUE(elements().back().has_style(style_mirrored));
    app_run_command(command_mirror);
    const UiScript user({[](HWND dialog) { return press(dialog, IDOK), true; }});
    app_run_command(command_text_arc);
    EXPECT_TRUE(elements().back().is_arc_text());
}

TEST_F(ChangeCommands, ATextFromItsSheetRunsAsTheLineThatWasBegun)
{
    ElementRecord& title = add_text("Akten", 100);
    title.top = 150, title.angle = 90;
    canvas_place_caret(0, 5);
    canvas_type_character('\r');
    const ElementRecord begun = elements().at(1);
    answers.questions = {Answer::yes};
    const UiScript user({[](HWND sheet) {
        constexpr int letters = 100;
        SetDlgItemTextA(shown_page(sheet), letters, "2027");
        return press(sheet, IDCANCEL), true;
    }});
    app_run_command(command_type_new_text);
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements()[1].text, "2027");
    EXPECT_EQ(elements()[1].angle, 90);
    EXPECT_EQ(elements()[1].left, begun.left);
}

TEST_F(ChangeCommands, TypingEndsAtTheEdge)
{
    constexpr int bold = 362;
    canvas_begin_text({40, 40});
    app_run_command(bold);
    for (const char letter : std::string(200, 'n') + "il")
        canvas_type_character(letter);
    EXPECT_EQ(std::string::npos, elements()[0].text.find('i')) << elements()[0].text;
    canvas_type_character(VK_BACK);
    canvas_type_character('i');
    EXPECT_EQ('i', elements()[0].text.back()) << "there is room again";
    for (const char letter : {'n', 'n'})
        canvas_type_character(letter);
    app_run_command(bold);
    canvas_type_character('l');
    EXPECT_EQ('l', elements()[0].text.back()) << "its letters are narrower now";
}

TEST_F(ChangeCommands, DrawSomethingNewWhateverIsSelected)
{
    constexpr int lines = 385, freehand = 384;
    add_text("Wein");
    for (const int command : {lines, freehand}) {
        g_open.selection = {0};
        bool opened = false;
        const UiScript user({[&](HWND dialog) { return opened = true, press(dialog, IDCANCEL), true; }});
        app_run_command(command);
        EXPECT_EQ(command == lines, opened);
        EXPECT_TRUE(answers.told.empty());
        EXPECT_TRUE(g_open.selection.empty());
    }
    EXPECT_EQ(ToolMode::freehand, g_canvas.tool.mode);
}

TEST_F(ChangeCommands, ReplaceDatesAndBarcodesAlsoOnAFullLabel)
{
    const auto change = [&](int command) {
        const UiScript user({press_button(IDOK)});
        app_run_command(command);
        EXPECT_TRUE(user.finished()) << command;
        EXPECT_EQ(0, std::ranges::count(answers.told, ui_string(txt::maximale_anzahl_von_elementen))) << command;
    };
    change(command_date);
    bc_make_element(g_hwnd_main, {.symbology = Symbology::code39, .text = "12"});
    while (static_cast<int>(elements().size()) < g_open.document.capacity())
        add_text("Wein");
    for (const auto& [index, command] : {std::pair(0, command_date), std::pair(1, command_code39)}) {
        canvas_select({index});
        const ElementKind kind = elements()[index].kind;
        change(command);
        EXPECT_EQ(g_open.document.capacity(), static_cast<int>(elements().size()));
        EXPECT_EQ(kind, elements()[index].kind);
    }
}

TEST_F(ChangeCommands, AMarkedNumberCountsOnWithItsWordsAndOthersGetOneBeside)
{
    constexpr int numbers = command_number_series, bars = command_barcode_series;
    const struct {
        int command;
        std::vector<const char*> texts;
        bool marked;
        const char* shown;
    } cases[] = {{numbers, {"Kiste 2 rot"}, true, "Kiste 2 rot;Kiste 3 rot;"},
                 {numbers, {"07"}, true, "07;08;"},
                 {numbers, {"Kiste 2 rot"}, false, "Kiste 2 rot;55;56;"},  // being typed
                 {numbers, {"Kiste"}, true, "Kiste;55;56;"},
                 {numbers, {"Weg 2", "Wien"}, true, "Weg 2;Wien;55;56;"},
                 {bars, {"Kiste 2"}, true, "Kiste 2;55;56;"}};
    for (const auto& [command, texts, marked, shown] : cases) {
        SCOPED_TRACE(shown);
        doc_reset_document();
        Selection all;
        for (const char* text : texts) {
            all.push_back(static_cast<int>(all.size()));
            add_text(text, 40).move_to({60, 40 + 40 * all.back()});
            elements().back().color = RGB(200, 0, 0);
        }
        if (marked)
            canvas_select(all);
        else
            canvas_place_caret(0, 0);
        const ElementRecord before = elements()[0];
        answers.questions = {Answer::no};
        const UiScript user({[&](HWND dialog) {
            HWND page = shown_page(dialog);
            if (command == bars)
                SendDlgItemMessageA(page, series_code128, BM_CLICK, 0, 0);
            if (GetWindowTextLengthA(GetDlgItem(page, id_first)) == 0)
                SetDlgItemTextA(page, id_first, "55");
            SetDlgItemTextA(page, id_count, "2");
            return press(dialog, IDOK), true;
        }});
        app_run_command(command);
        std::string all_texts;
        for (const LabelPosition& label : g_open.document.labels)
            for (const ElementRecord& element : label.elements)
                all_texts += element.text + ";";
        EXPECT_EQ(all_texts, shown);
        const ElementRecord& after = elements()[0];
        EXPECT_EQ(std::tie(after.color, after.left, after.top), std::tie(before.color, before.left, before.top));
    }
}

TEST_F(ChangeCommands, GivenUpLeaveLabelNameAndSteps)
{
    constexpr int series_manager = 250, search_catalogue = 345;
    undo_take_step(g_open.document);
    add_text("Wein");
    g_open.path = "Wein.ds1";
    for (const int command : {series_manager, search_catalogue}) {
        answers.questions = {Answer::no};  // nothing is to be saved
        const UiScript user({[](HWND dialog) { return press(dialog, IDCANCEL), true; }});
        app_run_command(command);
        ASSERT_EQ(1u, elements().size()) << command;
        EXPECT_EQ("Wein.ds1", g_open.path);
        EXPECT_EQ(1, undo_step_count());
        EXPECT_TRUE(g_open.modified);
    }
}

TEST_F(ChangeCommands, TheSheetViewGoesBackToTheZoomOfBefore)
{
    constexpr int sheet_view = 309, whole_label = 194, zoom_in = 1478;
    for (const int zoom : {whole_label, zoom_in}) {
        app_run_command(zoom);
        const double before = g_open.view.zoom;
        app_run_command(sheet_view);
        EXPECT_TRUE(g_canvas.sheet_only);
        app_run_command(sheet_view);
        EXPECT_FALSE(g_canvas.sheet_only);
        EXPECT_EQ(zoom == whole_label, g_canvas.fit_page);
        EXPECT_EQ(before, g_open.view.zoom);
    }
}

TEST_F(ChangeCommands, ATextFromTheDialogIsOneStep)
{
    const auto enter = [](const char* letters) {
        return UiScript({[=](HWND sheet) {
            if (*letters)
                SetDlgItemTextA(FindWindowExA(sheet, nullptr, "#32770", nullptr), 100, letters);
            press(sheet, IDCANCEL);
            return true;
        }});
    };
    {
        const UiScript script = enter("");
        app_run_command(502);
    }
    EXPECT_TRUE(elements().empty());
    EXPECT_EQ(undo_step_count(), 0);
    {
        const UiScript script = enter("Prosit");
        app_run_command(502);
    }
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].text, "Prosit");
    undo_step_back();
    EXPECT_TRUE(elements().empty());

    canvas_select({});
    for (const char* letters : {"", "Neu"}) {
        const UiScript script = enter(letters);
        for (const UINT message : {WM_LBUTTONDOWN, WM_LBUTTONUP, WM_LBUTTONDBLCLK, WM_LBUTTONUP})
            SendMessageA(g_canvas.canvas, message, 0, MAKELPARAM(70, 50));
        EXPECT_TRUE(script.finished());
        EXPECT_EQ(undo_step_count(), *letters ? 1 : 0);
    }
    EXPECT_NEAR(seen(0).left, 70 * g_open.view.zoom, 2) << "where it was double-clicked";
    canvas_type_character('!');
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].text, "Neu!");
}

TEST_F(ChangeCommands, ASeriesThatMayLeaveTheMiddlePrintsWhereItLies)
{
    constexpr int place = 325, id_centred = 900;
    for (const ElementKind kind : {ElementKind::month_series, ElementKind::register_series}) {
        for (LabelPosition& label : g_open.document.labels)
            label.elements.clear();
        ASSERT_TRUE(ser_make_text_series(g_hwnd_main, kind, 0, series_centred));
        g_open.selection = {0};
        {
            const UiScript user({[](HWND dialog) { return press(dialog, id_centred), true; }, press_button(IDCANCEL)});
            app_run_command(place);
            EXPECT_TRUE(user.finished());
        }
        change_label([](Document& document) {
            ElementRecord& series = document.elements().at(0);
            geo_move_element(series, 5 - series.left, 0);
        });
        LabelFile read = doc_parse_label_file(doc_build_label_file(g_open.document, {}), "test.ds", {});
        doc_complete_file(read, "");
        for (const Document& document : {g_open.document, read.document})
            for (int label = 0; label < 2; ++label) {
                const Elements& all = document.labels[label].elements;
                EXPECT_EQ(5, geo_get_printed_appearance(document, all, all.at(0)).left) << label;
            }
    }
}
