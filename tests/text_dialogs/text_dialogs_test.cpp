// The dialogs that change texts of the open label, as a user goes through them.
#include <cmath>

#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/mirroring.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "geometry/text_box_layout.h"
#include "open_label.h"
#include "picture/shapes.h"
#include "render/element_drawer.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/arc_text.h"
#include "text/char_color_presets.h"
#include "text/new_text.h"
#include "text/shape_presets.h"
#include "text/text_metrics.h"
#include "text_dialogs/append_sheet.h"
#include "text_dialogs/arc_dialog.h"
#include "text_dialogs/char_color_dialog.h"
#include "text_dialogs/circle_dialog.h"
#include "text_dialogs/shape_dialog.h"
#include "text_dialogs/spacing_sheet.h"
#include "text_dialogs/text_sheet.h"
#include "text_dialogs/textbox_dialog.h"
#include "ui/dialog_parts.h"

class TextDialogs : public OpenLabel {
protected:
    TextDialogs() { text_measure_default_font("xx", 1); }

    static ElementRecord text(const char* letters, int top = 10)
    {
        ElementRecord text;
        text.kind = ElementKind::text;
        text.left = 20, text.top = top;
        text.text = letters, text.face_name = "Arial", text.font_height = -40;
        return text;
    }
    static void empty_surface(int orientation)
    {
        elements().clear(), g_open.selection.clear();
        g_open.document.orientation = g_open.view.orientation = orientation;
        geo_apply_label_size(g_open.document, g_open.view);
    }
    static void type(HWND dialog, int control, const char* letters)
    {
        HWND field = GetDlgItem(shown_page(dialog), control);
        SetFocus(field);
        SetWindowTextA(field, letters);
    }
    static void choose_text(HWND sheet, int list, const std::string& text)
    {
        choose(sheet, list,
               static_cast<int>(SendDlgItemMessageA(shown_page(sheet), list, CB_FINDSTRINGEXACT,
                                                    static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(text.c_str()))));
    }
};

TEST_F(TextDialogs, OkAddsOnlyWhatHasNotBeenTakenOverYet)
{
    for (const bool is_numbered_before : {false, true}) {
        elements().clear(), g_open.selection.clear();
        undo_clear_all();
        select(text("Apfel")), select(text("Birne", 40));
        UiScript script({[=](HWND sheet) {
            type(sheet, 100, "Nr. ");
            click(sheet, 9);
            EXPECT_EQ(elements()[1].text, "Nr. Birne");
            SendMessageA(sheet, PSM_SETCURSEL, 1, 0);
            if (is_numbered_before) {
                click(sheet, 9);
                SendMessageA(sheet, PSM_SETCURSEL, 0, 0);
                SendMessageA(sheet, PSM_SETCURSEL, 1, 0);
            }
            press(sheet, IDOK);
            return true;
        }});
        text_show_text_input_sheet(nullptr, AppendPage::text);
        EXPECT_EQ(elements()[0].text, "1. Nr. Apfel");
        EXPECT_EQ(elements()[1].text, "2. Nr. Birne");
        EXPECT_EQ(elements()[1].left, 20);
        EXPECT_EQ(undo_step_count(), 1);
    }
}

TEST_F(TextDialogs, ATypedTextIsNotLostWhenTheSheetCloses)
{
    for (const bool wanted : {false, true}) {
        elements().clear(), g_open.selection.clear();
        select(text("Apfel"));
        user.questions = {wanted ? Answer::yes : Answer::no};
        UiScript script({[](HWND sheet) {
            type(sheet, 100, "Birne");
            press(sheet, IDCANCEL);
            return true;
        }});
        text_show_text_property_sheet(nullptr, TextPage::text);
        EXPECT_EQ(elements()[0].text, wanted ? "Birne" : "Apfel");
    }
}

TEST_F(TextDialogs, ARefusedTextStaysInItsField)
{
    select(text("Apfel"));
    const std::string too_long(80, 'W');
    user.questions = {Answer::yes, Answer::no};
    UiScript script({[&](HWND sheet) { return type(sheet, 100, too_long.c_str()), press(sheet, IDCANCEL), true; },
                     [&](HWND sheet) {
                         EXPECT_EQ(too_long, ui_get_text(shown_page(sheet), 100));
                         return press(sheet, IDCANCEL), true;
                     }});
    text_show_text_property_sheet(nullptr, TextPage::text);
    EXPECT_TRUE(script.finished());
    EXPECT_EQ("Apfel", elements()[0].text);
}

TEST_F(TextDialogs, ARefusedTextFitsWithSmallerLetters)
{
    constexpr int letters = 100, apply = 300, size = 202;
    for (const bool comes_back : {false, true}) {
        elements().clear(), g_open.selection.clear();
        select(text("Apfel")), select(text("Birne", 40));
        user.told.clear();
        const std::string longer(40, 'W');
        UiScript script({[&](HWND sheet) {
            type(sheet, letters, longer.c_str());
            SendMessageA(sheet, PSM_SETCURSEL, 0, 0);
            EXPECT_EQ("Apfel", elements()[0].text);
            choose_text(sheet, size, "3");
            if (comes_back) {
                SendMessageA(sheet, PSM_SETCURSEL, 3, 0);
                EXPECT_EQ(longer, ui_get_text(shown_page(sheet), letters));
                EXPECT_EQ(MAKELONG(0, longer.size()), SendDlgItemMessageA(shown_page(sheet), letters, EM_GETSEL, 0, 0))
                    << "marked, so that what is typed next takes its place";
                click(sheet, apply);
            }
            return press(sheet, IDCANCEL), true;
        }});
        text_show_text_property_sheet(nullptr, TextPage::text);
        EXPECT_EQ(longer, elements()[0].text);
        EXPECT_EQ("Birne", elements()[1].text);
        EXPECT_EQ(2u, user.told.size()) << "a question and why it did not fit";
    }
}

TEST_F(TextDialogs, ARefusedNumberBringsBackWhatWasThereBeforeItsFirstDigit)
{
    constexpr int size = 202, spacing = 100;
    const struct {
        TextPage page;
        int field;
        std::initializer_list<const char*> typed;
    } cases[] = {{TextPage::font, size, {"3", "30", "300"}}, {TextPage::spacing, spacing, {"9", "99", "999"}}};
    for (const auto& row : cases) {
        elements().clear(), g_open.selection.clear();
        select(text("Apfel"));
        const ElementRecord before = elements()[0];
        UiScript script({[&](HWND sheet) {
            const HWND page = shown_page(sheet);
            for (const char* number : row.typed) {
                SetDlgItemTextA(page, row.field, number);
                if (row.field == size)
                    SendMessageA(page, WM_COMMAND, MAKEWPARAM(size, CBN_EDITCHANGE), 0);
            }
            return press(sheet, IDCANCEL), true;
        }});
        text_show_text_property_sheet(nullptr, row.page);
        EXPECT_EQ(before, elements()[0]) << row.field;
        EXPECT_FALSE(user.last().empty());
    }
}

TEST_F(TextDialogs, ATextGrowsToTheLeftUpToTheEdge)
{
    constexpr int letters = 100, apply = 300, right = 402;
    for (const int orientation : {0, 90, 180, 270}) {
        empty_surface(orientation);
        ElementRecord apple = text("Apfel");
        geo_place_rotated(g_open.scene(), apple);
        select(apple);
        const UiScript script({[](HWND sheet) {
            click(sheet, right);
            type(sheet, letters, "Apfel, Birne, Quitte");
            click(sheet, apply);
            return press(sheet, IDCANCEL), true;
        }});
        text_show_text_property_sheet(nullptr, TextPage::text);
        EXPECT_EQ(elements()[0].text, "Apfel, Birne, Quitte");
        EXPECT_EQ(geo_get_element_view_box(g_open.scene(), elements()[0]).left, 0) << orientation;
    }
}

TEST_F(TextDialogs, ALongerTextMovesBackFromTheEdge)
{
    constexpr int letters = 100, apply = 300, blank = 123;
    ElementRecord name = text("Emma");
    name.left = 10000;
    geo_bring_onto_label(g_open.scene(), name);
    select(name);
    const UiScript script({[](HWND sheet) {
        type(sheet, letters, "Maximilian");
        EXPECT_FALSE(IsWindowEnabled(GetDlgItem(shown_page(sheet), blank))) << "it would take the typed name away";
        click(sheet, apply);
        EXPECT_TRUE(IsWindowEnabled(GetDlgItem(shown_page(sheet), blank)));
        return press(sheet, IDCANCEL), true;
    }});
    text_show_text_property_sheet(nullptr, TextPage::text);
    EXPECT_EQ(elements()[0].text, "Maximilian");
    EXPECT_LT(elements()[0].left, name.left);
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), elements()[0]));
}

TEST_F(TextDialogs, TheNextTextKeepsItsMiddleAsWell)
{
    constexpr int letters = 100, apply = 300, next = 301, middle = 401;
    select(text("Apfel")), select(text("Birne", 60));
    g_open.selection = {0};
    const auto middle_of = [](int index) {
        const RECT box = geo_get_element_box(g_open.scene(), elements()[index]);
        return (box.left + box.right) / 2;
    };
    const LONG before[] = {middle_of(0), middle_of(1)};
    const UiScript script({[](HWND sheet) {
        click(sheet, middle);
        for (const char* shorter : {"Ap", "Bi"}) {
            type(sheet, letters, shorter);
            click(sheet, apply);
            click(sheet, next);
        }
        return press(sheet, IDCANCEL), true;
    }});
    text_show_text_property_sheet(nullptr, TextPage::text);
    EXPECT_EQ(elements()[1].text, "Bi");
    for (const int index : {0, 1})
        EXPECT_NEAR(middle_of(index), before[index], 1) << index;
}

TEST_F(TextDialogs, TheSheetChangesAllSelectedTextsAtOnce)
{
    constexpr int face = 200, size = 202, spacing = 100, line = 101, below = 500, align = 300;
    g_open.document.help_lines = {{.position = 10, .start = 5, .length = 50},
                                  {.position = 40, .start = 30, .length = 50}};
    select(text("Apfel")), select(text("Birne", 60));
    elements()[0].font_height = -60;
    const std::string other_face = *text_installed_fonts().rbegin();
    UiScript script({[&](HWND sheet) {
        choose_text(sheet, face, other_face);
        choose_text(sheet, size, "18");
        SendMessageA(sheet, PSM_SETCURSEL, 1, 0);
        type(sheet, spacing, "12");
        SendMessageA(sheet, PSM_SETCURSEL, 4, 0);
        choose(sheet, line, 1);  // the second
        click(sheet, below);
        click(sheet, align);
        return press(sheet, IDCANCEL), true;
    }});
    text_show_text_property_sheet(nullptr, TextPage::font);
    for (const ElementRecord& element : elements()) {
        EXPECT_EQ(element.face_name, other_face);
        EXPECT_EQ(element.font_height, -75);  // dots
        EXPECT_EQ(element.letter_spacing, 12);
        const RECT box = geo_get_element_box(g_open.scene(), element);
        EXPECT_NEAR(box.left, mm_to_units(30), 1);
        EXPECT_NEAR(box.top, mm_to_units(40), 1);
    }
    EXPECT_EQ(undo_step_count(), 1);
}

TEST_F(TextDialogs, ASeriesStandsAtTheSamePlaceOnAllLabels)
{
    constexpr int size = 202, always_centred = 100;
    g_open.document.help_lines = {{.position = 40, .start = 30, .length = 50}};
    const auto expect_same_place = [](const char* after) {
        for (const LabelPosition& label : g_open.document.labels)
            EXPECT_TRUE(label.elements[0].left == elements()[0].left && label.elements[0].top == elements()[0].top)
                << after;
    };
    ElementRecord number = text("17");
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text, number.link_number = 7;
    number.help_line_align = on_help_line | at_line_start;
    for (LabelPosition& label : g_open.document.labels)
        label.elements = {number};
    g_open.selection = {0};
    UiScript script({[&](HWND sheet) {
        choose(sheet, size, 30);
        EXPECT_NE(elements()[0].top, number.top);
        expect_same_place("another size on a help line");
        SendMessageA(sheet, PSM_SETCURSEL, 2, 0);
        click(sheet, always_centred);
        elements()[0].left = 150;  // where drawing centres it
        click(sheet, always_centred);
        expect_same_place("no longer centred");
        return press(sheet, IDCANCEL), true;
    }});
    text_show_text_property_sheet(nullptr, TextPage::font);
    EXPECT_TRUE(script.finished());
}

TEST_F(TextDialogs, FontAndColoursComeBackWhenCancelled)
{
    const ElementRecord new_text = text_new_element("");
    for (const bool is_selected : {true, false}) {
        elements().clear(), g_open.selection.clear();
        if (is_selected) {
            ElementRecord& colorful = select(text("Apfel"));
            colorful.char_colors.set(CharColors{}), colorful.set_state(state_char_colors, true);
        }
        const Elements before = elements();
        constexpr int bold = 104, color_button = 123, blue = 602;
        UiScript script({[](HWND dialog) {
                             click(dialog, bold);
                             press(dialog, color_button);
                             return true;
                         },
                         [](HWND sheet) {
                             click(sheet, blue);
                             press(sheet, IDOK);
                             return true;
                         },
                         [=](HWND dialog) {
                             const ElementRecord changed = is_selected ? elements()[0] : text_new_element("");
                             EXPECT_EQ(changed.color, RGB(0, 0, 255));
                             EXPECT_FALSE(changed.char_colors);  // all letters have the chosen colour
                             EXPECT_EQ(changed.weight, FW_BOLD);
                             press(dialog, IDCANCEL);
                             return true;
                         }});
        text_show_font_dialog(nullptr);
        EXPECT_EQ(elements(), before);
        EXPECT_FALSE(g_open.modified);
        EXPECT_EQ(undo_step_count(), 0);
    }
    EXPECT_EQ(text_new_element(""), new_text);
}

TEST_F(TextDialogs, SelectedAndNewTextsGetTheBackgroundThatIsChosen)
{
    constexpr int no_background = 305;
    for (const bool is_selected : {true, false}) {
        elements().clear(), g_open.selection.clear();
        if (is_selected)
            select(text("Apfel"));
        for (const bool expected : {true, false}) {
            UiScript script({[=](HWND dialog) {
                click(dialog, no_background);
                EXPECT_EQ(IsDlgButtonChecked(dialog, no_background), expected ? BST_UNCHECKED : BST_CHECKED);
                return press(dialog, IDOK), true;
            }});
            text_show_font_dialog(nullptr);
            const ElementRecord changed = is_selected ? elements()[0] : text_new_element("");
            EXPECT_EQ(changed.has_state(state_opaque_text), expected);
        }
    }
}

TEST_F(TextDialogs, AGradientLetsTheGroundShineThroughAsTheTextDid)
{
    constexpr int gradient = 444;
    for (const bool was_opaque : {false, true}) {
        elements().clear(), g_open.selection.clear();
        select(text("Apfel"));
        elements()[0].set_state(state_opaque_text, was_opaque);
        UiScript script({[=](HWND dialog) { return click(dialog, gradient), press(dialog, IDOK), true; }});
        text_show_font_dialog(nullptr);
        EXPECT_TRUE(elements()[0].has_style(style_gradient));
        EXPECT_EQ(elements()[0].has_style(style_transparent), !was_opaque);
    }
}

TEST_F(TextDialogs, ASeriesIsChangedAlikeOnAllLabels)
{
    constexpr int justified = 400, line = 101, align = 300;
    g_open.document.help_lines = {{.position = 10, .start = 5, .length = 50}};
    select(text("Ein langer Text"));
    ElementRecord number = text("0001", 50);
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    g_open.document.labels[1].elements = {select(number)};
    UiScript script({[=](HWND sheet) {
        click(sheet, justified);
        SendMessageA(sheet, PSM_SETCURSEL, 4, 0);
        choose(sheet, line, 0);
        click(sheet, align);
        return press(sheet, IDCANCEL), true;
    }});
    text_show_text_property_sheet(nullptr, TextPage::spacing);
    EXPECT_GT(elements()[1].letter_spacing, 0);
    EXPECT_NE(elements()[1].help_line_align, 0);
    EXPECT_EQ(g_open.document.labels[1].elements[0], elements()[1]);
}

TEST_F(TextDialogs, TextsAreOnlyTiedToLinesThatAreThere)
{
    constexpr int line = 101, below = 500, align = 300;
    select(text("Apfel")), select(text("Birne", 60));
    UiScript without_lines({[=](HWND sheet) {
        EXPECT_FALSE(IsWindowEnabled(GetDlgItem(shown_page(sheet), align)));
        return press(sheet, IDCANCEL), true;
    }});
    text_show_text_property_sheet(nullptr, TextPage::position);

    g_canvas.grid.shown = true, g_canvas.grid.step = 50;
    UiScript on_grid({[=](HWND sheet) {
        click(sheet, 401);
        click(sheet, align);
        return press(sheet, IDCANCEL), true;
    }});
    text_show_text_property_sheet(nullptr, TextPage::position);
    g_canvas.grid.shown = false;
    for (const ElementRecord& text : elements()) {
        EXPECT_EQ(0, text.left % 50);
        EXPECT_EQ(0, text.help_line_align) << "it can be moved on";
    }

    g_open.document.guide_variant = 0;  // a new label for a binder spine, with the lines of its product
    g_open.document.format.code = "bP";
    g_open.document.format.label_width = 190;
    UiScript with_lines({[=](HWND sheet) {
        choose(sheet, line, 2);
        click(sheet, below);
        click(sheet, align);
        const Elements tied = elements();
        click(sheet, align);
        EXPECT_EQ(tied, elements()) << "a second click changes nothing";
        return press(sheet, IDCANCEL), true;
    }});
    text_show_text_property_sheet(nullptr, TextPage::position);
    for (const ElementRecord& text : elements())
        EXPECT_NEAR(mm_to_units(129), geo_get_element_box(g_open.scene(), text).right, 2);
}

TEST_F(TextDialogs, HalfAFontNameIsNotOverlooked)
{
    Answers answers;
    constexpr int face = 200, size = 202;
    select(text("Apfel"));
    for (const int field : {face, size}) {
        UiScript script({[=](HWND dialog) {
                             SetDlgItemTextA(dialog, field, field == face ? "Ari" : "1");
                             return press(dialog, IDOK), true;
                         },
                         [](HWND dialog) { return press(dialog, IDCANCEL), true; }});
        text_show_font_dialog(nullptr);
        EXPECT_TRUE(script.finished()) << "closed with a wrong entry in " << field;
        EXPECT_EQ(answers.last().find("Ari") != std::string::npos, field == face) << "no font is called so";
        answers.told.clear();
    }
    elements()[0].set_letter_height(text_font_height(7));
    const UiScript script({[](HWND dialog) { return SetDlgItemTextA(dialog, size, "7,3"), press(dialog, IDOK), true; },
                           [](HWND dialog) { return press(dialog, IDCANCEL), true; }});
    text_show_font_dialog(nullptr);
    EXPECT_FALSE(script.finished()) << "there is no size between 7 and 7,5, so it was taken as 7";
}

TEST_F(TextDialogs, EnterTakesADistanceOverAndTheSheetStays)
{
    select(text("Apfel")), select(text("Birne", 80));
    constexpr int distance = 101;
    UiScript script({[=](HWND sheet) {
                         type(sheet, distance, "10");  // mm
                         return post_key(VK_RETURN), true;
                     },
                     [](HWND sheet) { return elements()[1].top != 80 && (press(sheet, IDCANCEL), true); }});
    text_show_spacing_sheet(nullptr, SpacingPage::lines);
    EXPECT_EQ(elements()[1].top, 10 + 38);
    EXPECT_TRUE(script.finished());
}

TEST_F(TextDialogs, ElementsKeepTheTypedDistanceFromTheEdgeAndFromEachOther)
{
    select(text("Apfel")), select(text("Birne", 100));
    constexpr int gap = 101, across = 201;
    UiScript script({[=](HWND sheet) {
        type(sheet, across, "10");  // mm
        click(sheet, IDOK);
        EXPECT_EQ(elements()[0].top, 10);
        SendMessageA(sheet, PSM_SETCURSEL, 2, 0);
        type(sheet, gap, "5");
        click(sheet, IDOK);
        return press(sheet, IDCANCEL), true;
    }});
    text_show_spacing_sheet(nullptr, SpacingPage::edges);
    const RECT first = geo_get_element_box(g_open.scene(), elements()[0]),
               second = geo_get_element_box(g_open.scene(), elements()[1]);
    EXPECT_NEAR(first.left, mm_to_units(10), 1);
    EXPECT_NEAR(second.left, mm_to_units(10), 1);
    EXPECT_NEAR(second.top - first.bottom, mm_to_units(5), 2);
}

TEST_F(TextDialogs, ShapesGrowWithTheTextAndKeepTheirPlace)
{
    struct {
        int angle, preset;
        const char* letters;
        int left, top, width, height;  // on the label
    } cases[] = {{0, 300, "Wein", 20, 100, 50, 50},
                 {0, 302, "Trockenwein!", 20, 100, 144, 49},
                 {90, 300, "Wein", 20, 50, 50, 50},
                 {0, 303, "Wein", 20, 100, 36, 100},
                 {180, 306, "Weinland", 0, 70, 100, 30}};  // moved onto the label
    for (const auto& c : cases) {
        elements().clear(), g_open.selection.clear();
        ElementRecord before = text(c.letters, 100);
        before.angle = c.angle;
        select(before);
        UiScript script({[&](HWND dialog) {
            CheckRadioButton(dialog, first_shape_preset, last_shape_preset, c.preset);
            press(dialog, IDOK);
            return true;
        }});
        text_show_text_shape_dialog(nullptr);
        const RECT box = geo_get_element_box(g_open.scene(), elements()[0]);
        EXPECT_EQ(elements()[0].kind, ElementKind::text_shape);
        EXPECT_EQ(box.right - box.left, c.width) << c.letters;
        EXPECT_EQ(box.bottom - box.top, c.height) << c.letters;
        EXPECT_EQ(box.left, c.left) << c.letters;
        EXPECT_EQ(box.top, c.top) << c.letters;
    }
}

TEST_F(TextDialogs, AShapeBeginsAsLargeAsTheLabelAllows)
{
    for (const int angle : {0, 90}) {
        elements().clear(), g_open.selection.clear();
        select(text("Ein Text, der als Form viel breiter wird als das ganze Etikett")).angle = angle;
        UiScript script({[](HWND dialog) { return press(dialog, IDOK), true; }});
        text_show_text_shape_dialog(nullptr);
        EXPECT_TRUE(user.told.empty());
        const RECT box = geo_get_element_box(g_open.scene(), elements()[0]);
        const double filled = angle == 0 ? double(box.right - box.left) / g_open.view.label_width_px
                                         : double(box.bottom - box.top) / g_open.view.label_height_px;
        EXPECT_GT(filled, 0.97);
        EXPECT_LE(filled, 1);
    }
}

TEST_F(TextDialogs, AnotherFormKeepsTheSize)
{
    ElementRecord shape = text_give_shape(text("Wein"), "Wein", 300);
    shape.box_width = 120, shape.box_height = 30;
    const ElementRecord other = text_give_shape(shape, "Rotwein", 303);
    EXPECT_EQ(other.box_width, 120);
    EXPECT_EQ(other.box_height, 30);
    EXPECT_EQ(other.points->back().x, 120);
}

TEST_F(TextDialogs, AnotherTextLeavesAFormAsItWasDraggedOrDrawn)
{
    for (const int preset : {303, 0}) {  // 0: that of a line
        elements().clear(), g_open.selection.clear();
        ElementRecord shape = text_give_shape(text("Wein"), "Wein", 303);
        shape.set_shape_preset(preset);
        std::vector<LabelPoint> upper = *shape.points;
        upper[5].y += 9;
        shape.points.set(std::move(upper));
        shape.set_style(style_transparent, false);
        select(shape);
        UiScript script({[](HWND dialog) {
            type(dialog, 100, "Sekt");
            return press(dialog, IDOK), true;
        }});
        text_show_text_shape_dialog(nullptr);
        shape.text = "Sekt";
        EXPECT_TRUE(elements()[0] == shape) << preset;
    }
}

class TextCircle : public TextDialogs {
protected:
    TextCircle()
    {
        SheetFormat& format = g_open.document.format;
        format.shape_code = 35;
        format.label_width = format.label_height = 117, format.inner_diameter = 41;
        geo_apply_label_size(g_open.document, g_open.view);
    }
    static constexpr int outer = 200, outer_text = 100, outer_radius = 501, inner = 201, inner_text = 101;
};

TEST_F(TextCircle, IsSeenWhileItIsTypedAndIsOneStep)
{
    UiScript script({[](HWND dialog) {
                         click(dialog, outer);
                         press(dialog, IDOK);  // refused: it has no text yet
                         type(dialog, outer_text, "Sommer 2025");
                         EXPECT_EQ(elements().at(0).text, "Sommer 2025");
                         click(dialog, inner);
                         type(dialog, inner_text, "Lieder");
                         click(dialog, 2001);  // the lower arc
                         return true;
                     },
                     [](HWND dialog) { return press(dialog, IDOK), true; }});
    text_show_circle_dialog(nullptr);
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_GT(elements()[0].arc_radius, 150);
    EXPECT_EQ(elements()[1].arc_radius, 81);
    EXPECT_TRUE(elements()[1].has_style(style_arc_other_side));
    EXPECT_NEAR(text_arc_middle(elements()[0]), 90, 1) << "the middle of its letters stays at the top";
    EXPECT_NEAR(std::fmod(text_arc_middle(elements()[1]) + 360, 360), 270, 1);
    const RECT box = geo_get_box_on_circle(g_open.scene(), elements()[0]);
    EXPECT_NEAR(box.left + box.right, g_open.view.label_width_px, 2);
    EXPECT_NEAR(box.top + box.bottom, g_open.view.label_height_px, 2);
    EXPECT_EQ(undo_step_count(), 1);
}

TEST_F(TextCircle, LargerLettersStayOnTheLabelUnlessTheirRadiusWasChosen)
{
    constexpr int font = 1235, size = 202;
    struct Row {
        const char* points;
        bool is_chosen;
    };
    for (const auto& [points, is_chosen] : {Row{"24", false}, Row{"24", true}, Row{"200", false}}) {
        elements().clear();
        int radius = 0;
        UiScript script({[&](HWND dialog) {
                             click(dialog, outer);
                             type(dialog, outer_text, "Sommer");
                             if (is_chosen)
                                 type(dialog, outer_radius, ","), type(dialog, outer_radius, "50");
                             radius = elements().at(0).arc_radius;
                             return press(dialog, font), true;
                         },
                         [&](HWND sheet) {
                             choose_text(sheet, size, points);
                             EXPECT_LT(elements().at(0).font_height, -90);
                             return press(sheet, IDCANCEL), true;
                         },
                         [](HWND dialog) { return press(dialog, IDOK), true; }});
        text_show_circle_dialog(nullptr);
        EXPECT_EQ(user.told.empty(), points != std::string("200")) << "of half a number nobody is told that it is none";
        const ArcSize arc = geo_get_arc_size(g_open.scene(), elements().at(0));
        if (is_chosen)
            EXPECT_EQ(elements()[0].arc_radius, radius);
        else if (points == std::string("200"))
            EXPECT_GT(arc.radius, 0) << "no circle is large enough";
        else
            EXPECT_NEAR(arc.radius + arc.height, g_open.view.label_width_px / 2 - 5, 2);
    }
}

TEST_F(TextCircle, ItsFontCanBeChosenBeforeItsText)
{
    constexpr int font = 1235, size = 202;
    UiScript script({[](HWND dialog) {
                         click(dialog, outer);
                         click(dialog, inner);
                         return press(dialog, font), true;
                     },
                     [](HWND sheet) { return choose_text(sheet, size, "24"), press(sheet, IDCANCEL), true; },
                     [](HWND dialog) {
                         type(dialog, outer_text, "Sommer");
                         type(dialog, inner_text, "Lieder");
                         return press(dialog, IDOK), true;
                     }});
    text_show_circle_dialog(nullptr);
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements()[0].text, "Sommer");
    EXPECT_LT(elements()[0].font_height, -90);
    EXPECT_EQ(elements()[1].text, "Lieder");
}

TEST_F(TextCircle, StaysMirroredWhenItsTextChanges)
{
    UiScript script({[](HWND dialog) {
                         click(dialog, inner);
                         type(dialog, inner_text, "Lieder");
                         return press(dialog, IDOK), true;
                     },
                     [](HWND dialog) {
                         type(dialog, inner_text, "Neue Lieder");
                         return press(dialog, IDOK), true;
                     }});
    text_show_circle_dialog(nullptr);
    geo_mirror_on_label(g_open.scene(), g_open.document.elements().at(0));
    text_show_circle_dialog(nullptr);
    EXPECT_EQ(elements().at(0).text, "Neue Lieder");
    EXPECT_TRUE(elements()[0].has_style(style_mirrored));
}

TEST_F(TextCircle, CancelBringsBackWhatWasThere)
{
    {
        UiScript script({[](HWND dialog) {
            click(dialog, outer);
            type(dialog, outer_text, "Sommer");
            press(dialog, IDOK);
            return true;
        }});
        text_show_circle_dialog(nullptr);
    }
    const Elements before = elements();
    UiScript script({[](HWND dialog) {
        click(dialog, outer);  // off
        EXPECT_TRUE(elements().empty());
        press(dialog, IDCANCEL);
        return true;
    }});
    text_show_circle_dialog(nullptr);
    EXPECT_EQ(elements(), before);
    EXPECT_EQ(undo_step_count(), 1);
}

TEST_F(TextDialogs, CharactersGetTheirColoursFromAStoredTable)
{
    CharColors colors = {};
    colors['a'] = RGB(255, 0, 0);
    EXPECT_TRUE(text_save_char_colors("Rot 2.0", colors));
    EXPECT_FALSE(text_save_char_colors("..\\Rot", colors));
    EXPECT_EQ(text_list_char_colors(), std::vector<std::string>{"Rot 2.0"});

    ElementRecord barcode;
    barcode.kind = ElementKind::barcode;
    select(text("Marmelade")), select(barcode);
    UiScript script({[](HWND dialog) {
        SendDlgItemMessageA(dialog, 100, LB_SETCURSEL, 0, 0);
        SendMessageA(dialog, WM_COMMAND, MAKEWPARAM(100, LBN_SELCHANGE), 0);
        click(dialog, 3);
        press(dialog, IDCANCEL);
        return true;
    }});
    text_show_char_color_dialog(nullptr);
    ASSERT_TRUE(elements()[0].char_colors);
    EXPECT_EQ(*elements()[0].char_colors, colors);
    EXPECT_FALSE(elements()[1].char_colors);
    EXPECT_EQ(undo_step_count(), 1);
}

TEST_F(TextDialogs, AStoredColourTableIsReplacedOnlyWhenTheUserWants)
{
    constexpr int save = 4, name = 100;
    CharColors red;
    red.fill(RGB(255, 0, 0));
    ASSERT_TRUE(text_save_char_colors("Preise", red));
    select(text("12,50"));  // black
    user.questions = {Answer::no};
    UiScript script({press_button(save),
                     [=](HWND dialog) { return type(dialog, name, "Preise"), press(dialog, IDOK), true; },
                     [=](HWND dialog) {
                         EXPECT_EQ(text_load_char_colors("Preise"), red);
                         return type(dialog, name, "Neue Preise"), press(dialog, IDOK), true;
                     },
                     press_button(IDCANCEL)});
    text_show_char_color_dialog(nullptr);
    EXPECT_EQ(text_list_char_colors().size(), 2u);
}

TEST_F(TextDialogs, ATextRunsRoundTheCircleThatItIsJoinedWith)
{
    ElementRecord circle;
    circle.kind = ElementKind::shape;
    circle.strike_out = 1;  // its shape
    circle.set_ends({80, 60}, {140, 120});
    ElementRecord field;
    field.kind = ElementKind::db_field;
    field.pair_index = 1, field.partner = 3;
    select(text("Honig vom Hof")), select(circle);
    elements().insert(elements().end(), {field, field});
    ASSERT_TRUE(text_join_selected_with_line());
    ASSERT_EQ(elements().size(), 3u);
    EXPECT_EQ(elements()[1].partner, 2);  // counted anew, for the circle is gone
    const RECT box = geo_get_box_on_circle(g_open.scene(), elements()[0]);
    EXPECT_NEAR((box.left + box.right) / 2, 110, 1);
    EXPECT_NEAR((box.top + box.bottom) / 2, 90, 1);
    EXPECT_GT(box.right - box.left, 60);  // outside
}

TEST_F(TextDialogs, ATextBendsRoundFilledCirclesAndNotRoundItsFrame)
{
    for (const ShapeForm form : {form_ellipse, form_circle, form_rectangle, form_rounded_rectangle, form_square})
        for (const ShapeFill fill : {fill_none, fill_color, fill_gradient}) {
            elements().clear(), g_open.selection.clear();
            ElementRecord shape;
            shape.kind = ElementKind::shape;
            ShapeCode{form, fill}.put_into(shape);
            shape.set_ends({80, 60}, {140, 120});
            select(text("Honig vom Hof")), select(shape);
            EXPECT_EQ(form == form_ellipse || form == form_circle, text_join_selected_with_line())
                << form << " " << fill;
        }
}

// However the hand went, the text reads from left to right, or upwards along a steep line.
TEST_F(TextDialogs, ATextOnAFreehandLineCanBeReadHoweverItWasDrawn)
{
    struct Case {
        std::vector<LabelPoint> drawn;
        int angle;
        std::vector<LabelPoint> read;  // along the tops of its letters
    };
    const Case cases[] = {
        {{{0, 30}, {40, 0}, {100, 10}}, 0, {{0, 30}, {40, 0}, {100, 10}}},
        {{{100, 10}, {40, 0}, {0, 30}}, 0, {{0, 30}, {40, 0}, {100, 10}}},
        {{{0, 0}, {10, 40}, {0, 100}}, 90, {{0, 100}, {10, 40}, {0, 0}}},
        {{{0, 100}, {10, 40}, {0, 0}}, 90, {{0, 100}, {10, 40}, {0, 0}}},
    };
    for (const Case& c : cases) {
        elements().clear(), g_open.selection.clear();
        ElementRecord line;
        line.kind = ElementKind::polygon;
        line.left = 30, line.top = 40;
        line.points.set(c.drawn);
        const SIZE size = shape_points_extent(c.drawn);
        line.box_width = line.orig_width = size.cx;
        line.box_height = line.orig_height = size.cy;
        select(text("Am Fluss")), select(line);
        ASSERT_TRUE(text_join_selected_with_line());
        ASSERT_EQ(elements().size(), 1u);
        EXPECT_EQ(elements()[0].angle, c.angle);
        std::vector<LabelPoint> read = shape_turn_points(*elements()[0].points, c.angle);
        const LabelPoint first = read.front();  // beside the box of the line, where its letters lean
        for (LabelPoint& point : read)
            point = {point.x - first.x + c.read[0].x, point.y - first.y + c.read[0].y};
        EXPECT_EQ(read, c.read);
    }
}

TEST_F(TextDialogs, ATextOnALineAtTheEdgeOfTheLabelIsNotCutOff)
{
    ElementRecord line;
    line.kind = ElementKind::shape;
    line.set_ends({30, 220}, {130, 220});  // the label ends at 226
    select(text("Am Fluss")), select(line);
    ASSERT_TRUE(text_join_selected_with_line());
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), elements()[0]));
}

TEST_F(TextDialogs, ATextIsBentAsToldAndBentAnew)
{
    constexpr int upper = 100, lower = 101, quarter_turn = 223, mm = 401, radius = 501;
    ElementRecord field = text("Honig vom Hof", 100);
    field.sub_kind = sub_kind_second_text, field.text2 = "Sorte";
    select(field);
    UiScript script({[=](HWND dialog) {
                         click(dialog, lower);
                         click(dialog, quarter_turn);
                         click(dialog, mm);
                         type(dialog, radius, "-5");
                         return press(dialog, IDOK), true;
                     },
                     [=](HWND dialog) {  // a radius below 0 has been refused
                         type(dialog, radius, "10");
                         return press(dialog, IDOK), true;
                     }});
    EXPECT_TRUE(text_bend_selected(nullptr));
    ASSERT_TRUE(script.finished());
    const ElementRecord bent = elements()[0];
    EXPECT_GT(bent.arc_amount, 0);
    EXPECT_EQ(bent.arc_radius, 38);  // label units
    EXPECT_NEAR(std::remainder(text_arc_middle(bent) - 270 - 90, 360), 0, 1);
    EXPECT_TRUE(bent.has_style(style_arc_other_side));

    UiScript again({[=](HWND dialog) {
                        EXPECT_EQ(IsDlgButtonChecked(dialog, lower), BST_CHECKED);
                        EXPECT_EQ(IsDlgButtonChecked(dialog, quarter_turn), BST_CHECKED);
                        click(dialog, upper);
                        return press(dialog, IDOK), true;
                    },
                    [](HWND dialog) { return press(dialog, IDCANCEL), true; }});
    EXPECT_TRUE(text_bend_selected(nullptr));
    EXPECT_FALSE(elements()[0].has_style(style_arc_other_side));
    EXPECT_EQ(elements()[0].arc_radius, 38);
    EXPECT_TRUE(elements()[0].has_second_text());  // still an input field
    const Elements before = elements();
    EXPECT_TRUE(text_bend_selected(nullptr));  // and cancelled
    EXPECT_EQ(elements(), before);
    EXPECT_EQ(undo_step_count(), 2);
}

TEST_F(TextDialogs, ABentTextStaysOnTheLabel)
{
    for (const int orientation : {0, 90, 180, 270}) {
        empty_surface(orientation);
        ElementRecord straight = text("Honig vom Hof", 2);
        geo_place_rotated(g_open.scene(), straight);
        for (const bool at_once : {false, true}) {
            elements().clear(), g_open.selection.clear();
            select(straight);
            const UiScript script(
                at_once ? std::vector<UiScript::Step>{}
                        : std::vector<UiScript::Step>{[](HWND dialog) { return press(dialog, IDOK), true; }});
            at_once ? text_bend_selected_at_once(nullptr) : text_bend_selected(nullptr);
            EXPECT_NE(elements()[0].arc_amount, 0);
            const RECT box = geo_get_element_view_box(g_open.scene(), elements()[0]);
            constexpr int rounding_px = 1;
            EXPECT_GE(box.left, -rounding_px) << orientation;
            EXPECT_GE(box.top, -rounding_px) << orientation;
            EXPECT_LE(box.right, g_open.view.shown_width_px() + rounding_px) << orientation;
        }
    }
}

TEST_F(TextDialogs, ATextCircleRunsAlongTheEdgeOfARoundLabelAndAsksWhenItIsChosenAgain)
{
    for (const int orientation : {0, 90, 180, 270}) {
        SCOPED_TRACE(orientation);
        SheetFormat& format = g_open.document.format;
        format.shape_code = shape_round, format.label_height = format.label_width;
        empty_surface(orientation);
        ElementRecord straight = text("Honig vom Hof", 2);
        geo_place_rotated(g_open.scene(), straight);
        select(straight);
        ASSERT_TRUE(text_bend_selected_at_once(nullptr));
        const Scene scene = g_open.scene();
        const POINT centre = geo_get_arc_centre(scene, elements()[0]);
        constexpr int rounding_px = 2;
        EXPECT_NEAR(centre.x, scene.view.shown_width_px() / 2, rounding_px);
        EXPECT_NEAR(centre.y, scene.view.shown_height_px() / 2, rounding_px);
        const RECT box = geo_get_element_view_box(scene, elements()[0]);
        EXPECT_GE(box.top, 0);
        EXPECT_LT(box.top, scene.view.shown_height_px() / 8) << "at its upper edge";

        const Elements before = elements();
        UiScript user({[](HWND dialog) { return press(dialog, IDCANCEL), true; }});
        EXPECT_TRUE(text_bend_selected_at_once(nullptr));
        EXPECT_TRUE(user.finished());
        EXPECT_EQ(elements(), before);

        elements().clear(), g_open.selection.clear();
        ElementRecord foot = text("seit 1998", 2);
        geo_place_rotated(g_open.scene(), foot);
        geo_set_seen_place(g_open.scene(), foot, {20, rounded(scene.view.shown_height_px() * scene.view.zoom * 0.8)});
        select(foot);
        ASSERT_TRUE(text_bend_selected_at_once(nullptr));
        const RECT lower = geo_get_element_view_box(scene, elements()[0]);
        EXPECT_GT(lower.bottom, scene.view.shown_height_px() * 7 / 8) << "where it was written";
        EXPECT_NEAR(text_arc_middle(geo_as_seen(scene, elements()[0])), 270, 0.6);

        elements().clear(), g_open.selection.clear();
        select(text(std::string(120, 'W').c_str(), 2));
        ASSERT_TRUE(text_bend_selected_at_once(nullptr));
        EXPECT_GT(elements()[0].arc_radius, before[0].arc_radius) << "its end would cover its start";
    }
}

TEST_F(TextDialogs, ABentTextKeepsItsPlaceWhenItIsChanged)
{
    ElementRecord bow = text("Honig 2026", 100);
    bow.arc_amount = 1, bow.arc_radius = bow.arc_extra = 60, bow.angle = 75;
    geo_bring_onto_label(g_open.scene(), bow);
    geo_move_element(bow, -30, 0);  // only its letters lie on the label
    ASSERT_TRUE(geo_lies_on_label(g_open.scene(), bow));
    select(bow);
    constexpr int text_field = 500;
    const UiScript script({[=](HWND dialog) {
        type(dialog, text_field, "Honig 2027");
        return press(dialog, IDOK), true;
    }});
    EXPECT_TRUE(text_bend_selected(nullptr));
    EXPECT_EQ(elements()[0].text, "Honig 2027");
    EXPECT_EQ(elements()[0].left, bow.left);
    EXPECT_EQ(elements()[0].top, bow.top);
}

TEST_F(TextDialogs, ABowOfAnotherRadiusKeepsItsCentreAndStaysUpright)
{
    constexpr int radius = 501, pixels = 400;
    for (const int orientation : {0, 90, 180, 270}) {
        empty_surface(orientation);
        ElementRecord bow = text("Teehaus Lindner", 100);
        bow.left = 60, bow.arc_amount = 1, bow.arc_radius = bow.arc_extra = 60;
        text_set_arc_middle(bow, 90);
        geo_place_rotated(g_open.scene(), bow);
        select(bow);
        const POINT centre = geo_get_arc_centre(g_open.scene(), elements()[0]);
        for (const char* next : {"55", "50", "47", "44", "41"}) {
            const UiScript script({[=](HWND dialog) {
                click(dialog, pixels);
                type(dialog, radius, next);
                return press(dialog, IDOK), true;
            }});
            text_bend_selected(nullptr);
        }
        const POINT now = geo_get_arc_centre(g_open.scene(), elements()[0]);
        EXPECT_NEAR(now.x, centre.x, 2) << orientation;
        EXPECT_NEAR(now.y, centre.y, 2) << orientation;
        EXPECT_NEAR(text_arc_middle(geo_as_seen(g_open.scene(), elements()[0])), 90, 0.6) << orientation;
    }
}

TEST_F(TextDialogs, AFewLettersOnALargeCircleCanBeTurnedAlongIt)
{
    constexpr int mm = 401, radius = 501;
    for (const int orientation : {0, 90, 180, 270}) {
        empty_surface(orientation);
        const int width = g_open.view.shown_width_px(), height = g_open.view.shown_height_px();
        ElementRecord straight = text("Honig", height / 4);
        straight.left = width / 2;
        geo_place_rotated(g_open.scene(), straight);
        select(straight);
        const UiScript script({[=](HWND dialog) {
            click(dialog, mm);
            type(dialog, radius, std::to_string(static_cast<int>(units_to_mm(std::min(width, height) / 3))).c_str());
            return press(dialog, IDOK), true;
        }});
        text_bend_selected(nullptr);
        const RECT box = geo_get_element_view_box(g_open.scene(), elements()[0]), label = {0, 0, width, height};
        const RECT all = geo_unite(box, label);
        EXPECT_TRUE(EqualRect(&all, &label)) << orientation;
    }
}

static int ink_on_label(const ElementRecord& element)
{
    const Scene scene = g_open.scene();
    constexpr COLORREF paper = RGB(255, 255, 255);
    PixelBitmap drawn(scene.view.shown_width_px(), scene.view.shown_height_px());
    const MemoryDc dc(nullptr, drawn.bitmap.get());
    fill_area(dc, {0, 0, drawn.width, drawn.height}, paper);
    draw_element(dc, scene, {element}, element);
    GdiFlush();
    int ink = 0;
    for (int y = 0; y < drawn.height; ++y)
        for (int x = 0; x < drawn.width; ++x)
            ink += drawn.colour(x, y) != paper;
    return ink;
}

TEST_F(TextDialogs, ATextIsSeenOnACircleThatIsLargerThanTheLabel)
{
    constexpr int first_side = 100, first_angle = 220, mm = 401, radius = 501;
    for (const int orientation : {0, 90, 180, 270})
        for (const int way : {0, 1, 2, 3, 4, 5, 6, 7}) {
            empty_surface(orientation);
            ElementRecord straight = text("Honig vom Hof", 40);
            geo_place_rotated(g_open.scene(), straight);
            const int ink = ink_on_label(select(straight));
            for (const char* size : {"150", "12"}) {
                const UiScript script({[=](HWND dialog) {
                    click(dialog, first_side + way % 2);
                    click(dialog, first_angle + way / 2);
                    click(dialog, mm);
                    type(dialog, radius, size);
                    return press(dialog, IDOK), true;
                }});
                text_bend_selected(nullptr);
                EXPECT_GT(ink_on_label(elements()[0]), ink * 3 / 4) << orientation << " " << way << " " << size;
            }
        }
}

TEST_F(TextDialogs, ABentTextKeepsTheTurnAndRadiusThatTheMouseGaveIt)
{
    constexpr int lower = 101;
    ElementRecord bent = text("Honig vom Hof", 100);
    bent.arc_amount = 1, bent.arc_radius = bent.arc_extra = 900, bent.angle = 17;
    select(bent);
    const UiScript script({[=](HWND dialog) {
        click(dialog, lower);
        return press(dialog, IDOK), true;
    }});
    text_bend_selected(nullptr);
    EXPECT_TRUE(elements()[0].has_style(style_arc_other_side));
    EXPECT_EQ(elements()[0].arc_radius, 900);
    EXPECT_NEAR(text_arc_middle(elements()[0]), text_arc_middle(bent) + 180, 1) << "it reads in the same direction";
}

TEST_F(TextDialogs, ANewBowStandsWhereItsTextWas)
{
    constexpr int lower = 101, radius = 501, pixels = 400;
    for (const bool is_lower : {false, true}) {
        elements().clear(), g_open.selection.clear();
        select(text("Honig vom Hof", 120)).left = 90;
        const RECT before = geo_get_exact_box(g_open.scene(), elements()[0]);
        const UiScript script({[=](HWND dialog) {
            if (is_lower)
                click(dialog, lower);
            click(dialog, pixels);
            type(dialog, radius, "120");
            return press(dialog, IDOK), true;
        }});
        text_bend_selected(nullptr);
        const RECT bow = geo_get_exact_box(g_open.scene(), elements()[0]);
        EXPECT_NEAR(text_arc_middle(elements()[0]), is_lower ? 270 : 90, 1);
        EXPECT_NEAR(bow.left + bow.right, before.left + before.right, 4);
        EXPECT_NEAR(bow.top, before.top, 2);
    }
}

TEST_F(TextDialogs, ATextBoxIsMadeInItsFrameAndFilledFromAFile)
{
    constexpr int letters = 100, middle = 201, right = 205, justified = 206, file = 900;
    const RECT frame = {20, 40, 320, 160};  // pixels
    g_open.view.zoom = 0.5;
    UiScript script({[](HWND dialog) { return press(dialog, IDOK), true; },  // refused: it has no text yet
                     [=](HWND dialog) {
                         type(dialog, letters, "Zutaten");
                         click(dialog, middle);
                         click(dialog, right);
                         return press(dialog, IDOK), true;
                     }});
    text_show_textbox_dialog(nullptr, &frame);
    ASSERT_TRUE(script.finished());
    ASSERT_EQ(elements().size(), 1u);
    const ElementRecord made = elements()[0];
    EXPECT_EQ(made.kind, ElementKind::text_box);
    EXPECT_EQ(made.source, "Zutaten");
    EXPECT_EQ(made.sub_kind, box_wraps | box_middle | box_right);
    EXPECT_EQ((std::vector<int>{made.left, made.top, made.box_width, made.box_height}),
              (std::vector<int>{10, 20, 150, 60}));

    write_file(folder / "Zutaten.txt", "Äpfel\r\n" + std::string(5000, 'x'));
    for (const int end : {IDCANCEL, IDOK}) {
        user.files = {folder / "Zutaten.txt"};
        user.questions = {Answer::no};  // whether the text shall be taken over, when the dialog is closed
        UiScript change({[=](HWND dialog) {
            click(dialog, justified);
            click(dialog, file);
            return press(dialog, end), true;
        }});
        g_open.selection = {0};
        text_show_textbox_dialog(nullptr);
        if (end == IDCANCEL) {
            EXPECT_EQ(elements()[0], made);
        }
    }
    ElementRecord filled = made;
    filled.source = "Äpfel\r\n" + std::string(1023 - 7, 'x');
    filled.sub_kind = box_wraps | box_middle | box_justified;
    EXPECT_EQ(elements(), Elements{filled});
    EXPECT_EQ(undo_step_count(), 2);
    EXPECT_EQ(user.last(), fill_in(txt::der_text_ist_laenger_als, {textbox_missing_words(elements()[0])}));
    EXPECT_FALSE(textbox_missing_text(elements()[0]).empty());
}
