// The dialogs that change texts of the open label, as a user goes through them.
#include "picture/open_label.h"
#include "render/element_box.h"
#include "text/append_sheet.h"
#include "text/arc_dialog.h"
#include "text/char_color_dialog.h"
#include "text/char_color_presets.h"
#include "text/circle_dialog.h"
#include "text/new_text.h"
#include "text/shape_dialog.h"
#include "text/shape_presets.h"
#include "text/spacing_sheet.h"
#include "text/text_metrics.h"
#include "text/text_sheet.h"

class TextDialogs : public OpenLabel {
protected:
    TextDialogs() { text_measure_default_font("xx", 1); }

    static ElementRecord text(const char* letters, int top = 10)
    {
        ElementRecord text;
        text.kind = ElementKind::text;
        text.left = 20, text.top = static_cast<int16_t>(top);
        text.text = letters, text.face_name = "Arial", text.font_height = -40;
        return text;
    }
    static void type(HWND dialog, int control, const char* letters)
    {
        HWND field = GetDlgItem(shown_page(dialog), control);
        SetFocus(field);
        SetWindowTextA(field, letters);
    }
};

TEST_F(TextDialogs, OkAddsOnlyWhatHasNotBeenTakenOverYet)
{
    select(text("Apfel")), select(text("Birne", 40));
    UiScript script({[](HWND sheet) {
        type(sheet, 100, "Nr. ");
        click(sheet, 9);
        EXPECT_EQ(elements()[1].text, "Nr. Birne");
        SendMessageA(sheet, PSM_SETCURSEL, 1, 0);
        press(sheet, IDOK);
        return true;
    }});
    text_show_text_input_sheet(nullptr, AppendPage::text);
    EXPECT_EQ(elements()[0].text, "1. Nr. Apfel");
    EXPECT_EQ(elements()[1].text, "2. Nr. Birne");
    EXPECT_EQ(elements()[1].left, 20);
    EXPECT_EQ(undo_step_count(), 1);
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

TEST_F(TextDialogs, FontAndColoursComeBackWhenCancelled)
{
    const ElementRecord new_text = text_new_element("");
    for (const bool is_selected : {true, false}) {
        elements().clear(), g_open.selection.clear();
        if (is_selected)
            select(text("Apfel"));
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

TEST_F(TextDialogs, HalfAFontNameIsNotOverlooked)
{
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
    }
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
        before.angle = static_cast<int16_t>(c.angle);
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

TEST_F(TextDialogs, AShapeThatIsTooLargeChangesNothing)
{
    select(text("Ein Text, der als Form viel breiter wird als das ganze Etikett"));
    const Elements before = elements();
    UiScript script({[](HWND dialog) { return press(dialog, IDOK), true; },
                     [](HWND dialog) { return press(dialog, IDCANCEL), true; }});
    text_show_text_shape_dialog(nullptr);
    EXPECT_EQ(user.told.size(), 1u);
    EXPECT_EQ(elements(), before);
    EXPECT_EQ(undo_step_count(), 0);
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
    const RECT box = geo_get_element_box(g_open.scene(), elements()[0]);
    EXPECT_NEAR(box.left + box.right, g_open.view.label_width_px, 2);
    EXPECT_NEAR(box.top + box.bottom, g_open.view.label_height_px, 2);
    EXPECT_EQ(undo_step_count(), 1);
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
    EXPECT_TRUE(text_save_char_colors("Rot.txt", colors));
    EXPECT_FALSE(text_save_char_colors("..\\Rot", colors));
    EXPECT_EQ(text_list_char_colors(), std::vector<std::string>{"Rot"});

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

TEST_F(TextDialogs, ATextRunsRoundTheCircleThatItIsJoinedWith)
{
    ElementRecord circle;
    circle.kind = ElementKind::shape;
    circle.strike_out = 1;  // its shape
    circle.set_ends({80, 60}, {140, 120});
    select(text("Honig vom Hof")), select(circle);
    ASSERT_TRUE(text_join_selected_with_line());
    ASSERT_EQ(elements().size(), 1u);
    const RECT box = geo_get_element_box(g_open.scene(), elements()[0]);
    EXPECT_NEAR((box.left + box.right) / 2, 110, 1);
    EXPECT_NEAR((box.top + box.bottom) / 2, 90, 1);
    EXPECT_GT(box.right - box.left, 60);  // outside
}
