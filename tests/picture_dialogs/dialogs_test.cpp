#include "canvas/label_change.h"
#include "geometry/orientation.h"
#include "open_label.h"
#include "picture/color_mix.h"
#include "picture/color_sheet.h"
#include "picture_dialogs/background_sheet.h"
#include "picture_dialogs/line_sheet.h"
#include "picture_dialogs/transparency_dialog.h"
#include "strings_main.h"
#include "text/new_text.h"
#include "text_dialogs/selection_color.h"

class PictureDialogs : public OpenLabel {
protected:
    static ElementRecord shape(ShapeForm form, ShapeFill fill)
    {
        ElementRecord shape;
        shape.kind = ElementKind::shape;
        shape.weight = 1;
        shape.color = RGB(255, 0, 0), shape.color2 = RGB(0, 0, 255);
        ShapeCode{form, fill}.put_into(shape);
        shape.set_ends({10, 10}, {40, 20});
        shape_update_line_bounds(shape);
        return shape;
    }

    // Does something in a dialog and then presses a button of it.
    static UiScript::Step then_press(
        int button, std::function<void(HWND)> act = [](HWND) {})
    {
        return [=](HWND dialog) {
            act(dialog);
            ::press(dialog, button);
            return true;
        };
    }
};

TEST(ColorMix, FollowsLightAndInk)
{
    struct {
        COLORREF color;
        ColorParts ink;
    } cases[] = {
        {RGB(255, 255, 255), {0, 0, 0, 0}}, {RGB(0, 0, 0), {0, 0, 0, 100}}, {RGB(255, 0, 0), {0, 100, 100, 0}}};
    for (const auto& c : cases) {
        EXPECT_EQ(ink_of(c.color), c.ink);
        EXPECT_EQ(color_of_ink(c.ink), c.color);
    }
    EXPECT_EQ(GetRValue(color_of_ink({50, 0, 0, 60})), 0);
}

TEST_F(PictureDialogs, ColorSheetShowsWhatIsTriedAndTakesItBack)
{
    std::vector<COLORREF> shown;
    const auto show = [&](COLORREF color) { shown.push_back(color); };
    {
        UiScript user({then_press(IDCANCEL, [](HWND sheet) { click(sheet, 602); })});
        EXPECT_EQ(color_show_color_sheet(nullptr, RGB(1, 2, 3), show), std::nullopt);
    }
    EXPECT_EQ(shown, (std::vector<COLORREF>{RGB(0, 0, 255), RGB(1, 2, 3)}));
    {
        constexpr int green = 21, blue = 22;
        UiScript user({then_press(IDOK, [=](HWND sheet) {
            SetDlgItemTextA(shown_page(sheet), green, "300");
            EXPECT_EQ(GetDlgItemInt(shown_page(sheet), green, nullptr, FALSE), 255u);
            SetDlgItemTextA(shown_page(sheet), blue, "");  // another number will be typed
            EXPECT_EQ(GetWindowTextLengthA(GetDlgItem(shown_page(sheet), blue)), 0);
        })});
        EXPECT_EQ(color_show_color_sheet(nullptr, RGB(1, 2, 3)), RGB(1, 255, 0));
    }
}

TEST_F(PictureDialogs, EnterTakesTheClickedColor)
{
    BYTE keys[256] = {};
    UiScript user({[&](HWND sheet) {
        keys[VK_RETURN] = 0x80;
        SetKeyboardState(keys);
        click(sheet, 601);
        return true;
    }});
    EXPECT_EQ(color_show_color_sheet(nullptr, RGB(1, 2, 3)), RGB(0, 255, 0));
    keys[VK_RETURN] = 0;
    SetKeyboardState(keys);
}

TEST_F(PictureDialogs, AnotherColorHoldsForTheSelectionAndWhatComesNextOfItsKind)
{
    select(shape(form_ellipse, fill_none));
    const Elements before = elements();
    const COLORREF text_before = g_text_color;
    const auto choose_green = [](HWND sheet) { click(sheet, 601); };
    {
        UiScript user({then_press(IDCANCEL, choose_green)});
        color_change_selected();
    }
    EXPECT_EQ(elements(), before);
    EXPECT_EQ(g_text_color, text_before);
    {
        UiScript user({then_press(IDOK, choose_green)});
        color_change_selected();
    }
    EXPECT_EQ(elements()[0].color2, RGB(0, 255, 0));
    EXPECT_EQ(g_next_shape.color2, RGB(0, 255, 0));
    EXPECT_EQ(g_text_color, text_before) << "or a name beside a red square becomes red";

    g_open.selection.clear();
    UiScript user({then_press(IDOK, choose_green)});
    color_change_selected();
    EXPECT_EQ(g_text_color, RGB(0, 255, 0));
    g_text_color = text_before;
}

// On the next label a white field without its frame was gone.
TEST_F(PictureDialogs, AnotherColorLeavesTheFrameThatWasChosenApart)
{
    ElementRecord field = shape(form_rectangle, fill_color);
    field.color = RGB(1, 1, 1), field.color2 = RGB(2, 2, 2);
    select(field);
    UiScript user({then_press(IDOK, [](HWND sheet) {
        for (const char* red : {"2", "255"})  // typed one after the other, and seen on the label
            SetDlgItemTextA(shown_page(sheet), 20, red);
    })});
    color_change_selected();
    EXPECT_EQ(elements()[0].color, RGB(255, 1, 1));
    EXPECT_EQ(elements()[0].color2, RGB(2, 2, 2));
    EXPECT_EQ(g_next_shape.color, RGB(255, 1, 1));
    EXPECT_NE(g_next_shape.color2, RGB(255, 1, 1));
}

TEST_F(PictureDialogs, DifferentColorsStayUntilOneIsChosen)
{
    select(shape(form_ellipse, fill_none));
    ElementRecord other = shape(form_ellipse, fill_none);
    other.color2 = RGB(2, 2, 2);
    select(other);
    const Elements before = elements();
    {
        UiScript user({then_press(
            IDOK, [](HWND sheet) { EXPECT_EQ(GetWindowTextLengthA(GetDlgItem(shown_page(sheet), 20)), 0); })});
        color_change_selected();
    }
    EXPECT_EQ(elements(), before);
    UiScript user({then_press(IDOK, [](HWND sheet) { SetDlgItemTextA(shown_page(sheet), 20, "0"); })});
    color_change_selected();
    for (const ElementRecord& line : elements())
        EXPECT_EQ(line.color2, RGB(0, 0, 0));
}

TEST_F(PictureDialogs, LineSheetChangesTheSelectionInOneStep)
{
    select(shape(form_ellipse, fill_none));
    select(shape(form_rectangle, fill_color));
    const Elements before = elements();
    const auto change = [](HWND sheet) {
        EXPECT_EQ(IsDlgButtonChecked(shown_page(sheet), 301), unsigned{BST_UNCHECKED});  // they differ
        EXPECT_EQ(IsDlgButtonChecked(shown_page(sheet), 333), unsigned{BST_INDETERMINATE});
        choose(sheet, 104, 4);
        click(sheet, 304);
    };
    {
        UiScript user({then_press(IDCANCEL, change)});
        shape_show_line_sheet(nullptr, 385);
    }
    EXPECT_EQ(elements(), before);
    EXPECT_EQ(undo_step_count(), 0);
    {
        UiScript user({then_press(IDOK, change)});
        shape_show_line_sheet(nullptr, 385);
    }
    for (const ElementRecord& circle : elements()) {
        EXPECT_EQ(circle.pen_width(), 4);
        EXPECT_EQ(ShapeCode::of(circle).form, form_circle);
        EXPECT_EQ(circle.box_width, 10 + 4);  // as wide as high, and room for the pen
    }
    EXPECT_EQ(undo_step_count(), 1);
}

TEST_F(PictureDialogs, GradientRunsTheOtherWayAndBack)
{
    ElementRecord box = shape(form_rectangle, fill_gradient);
    box.gradient_color = RGB(0, 255, 0);
    select(box);
    UiScript user({then_press(IDOK, [&](HWND sheet) {
        click(sheet, 504);  // upwards
        EXPECT_EQ(elements()[0].gradient_dir, 90);
        EXPECT_EQ(elements()[0].color, RGB(0, 255, 0));
        click(sheet, 500);
    })});
    shape_show_line_sheet(nullptr, 385);
    EXPECT_EQ(elements()[0], box);
}

TEST_F(PictureDialogs, GradientThatRunsUpwardsBeginsBelowWithItsFirstColor)
{
    const auto choose_upwards_then_blue = [](HWND sheet) {
        click(sheet, 504);
        click(sheet, 123);
    };
    const auto choose_blue = [](HWND colors) { click(colors, 602); };
    select(shape(form_rectangle, fill_gradient));
    {
        UiScript user({then_press(IDOK, choose_upwards_then_blue), then_press(IDOK, choose_blue)});
        shape_show_line_sheet(nullptr, 385);
    }
    EXPECT_EQ(elements()[0].gradient_color, RGB(0, 0, 255));

    LabelBackground& background = g_open.document.background;
    background.kind = LabelBackground::gradient;
    UiScript user({then_press(IDCANCEL, choose_upwards_then_blue), then_press(IDOK, choose_blue)});
    pic_show_background_sheet(nullptr, BackgroundPage::color);
    EXPECT_EQ(background.second_color, RGB(0, 0, 255));
    EXPECT_EQ(background.color, RGB(255, 255, 255));
}

TEST_F(PictureDialogs, LineSheetLeavesAloneWhatTheUserDoesNotTouch)
{
    for (const int corner_mm : {8, 3}) {
        ElementRecord box = shape(form_rounded_rectangle, fill_none);
        box.letter_spacing = static_cast<int16_t>(corner_mm);
        select(box);
    }
    const Elements before = elements();
    UiScript user({then_press(IDOK)});
    shape_show_line_sheet(nullptr, 385);
    EXPECT_EQ(elements(), before);
    EXPECT_EQ(undo_step_count(), 0);
}

TEST_F(PictureDialogs, HalfMillimetresOfACornerAreRefused)
{
    Answers answers;
    select(shape(form_rounded_rectangle, fill_none));
    const auto type = [](const char* corner) {
        return then_press(IDOK, [corner](HWND sheet) {
            SetDlgItemTextA(shown_page(sheet), 403, "");
            for (const char* letter = corner; *letter; letter++)
                SendDlgItemMessageA(shown_page(sheet), 403, WM_CHAR, *letter, 1);
        });
    };
    UiScript user({type("2,5"), type("3")});
    shape_show_line_sheet(nullptr, 385);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(answers.last(), "Bitte nur Zahlen eingeben");
    EXPECT_EQ(elements()[0].corner_mm(), 3);
}

TEST_F(PictureDialogs, LineSheetChoosesWhatIsDrawnNext)
{
    struct {
        int command;
        ElementKind kind;
        int code, preset;
        ToolMode tool;
        int corner_mm = 0;
    } cases[] = {{645, ElementKind::shape, 1, 0, ToolMode::draw_shape},
                 {444, ElementKind::shape, 5, 0, ToolMode::draw_shape, 5},
                 {432, ElementKind::polygon, 99, 0, ToolMode::freehand},
                 {158, ElementKind::polygon, 99, 0, ToolMode::polygon_by_clicks},
                 {438, ElementKind::polygon, 2, 4, ToolMode::draw_shape},
                 {385, ElementKind::shape, 0, 0, ToolMode::draw_shape}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.command);
        UiScript user({then_press(IDOK)});
        shape_show_line_sheet(nullptr, c.command);
        EXPECT_EQ(g_canvas.tool.shape.kind, c.kind);
        EXPECT_EQ(g_canvas.tool.shape.shape_code(), c.code);
        EXPECT_EQ(g_canvas.tool.shape.sub_kind, c.preset);
        EXPECT_EQ(g_canvas.tool.shape.corner_mm(), c.corner_mm);
        EXPECT_EQ(g_canvas.tool.mode, c.tool);
    }
}

TEST_F(PictureDialogs, LinesThatAreDrawnCanOnlyBeFreedFromTheirDirection)
{
    constexpr int horizontal = 3000, vertical = 3001;
    struct {
        ShapeForm form;
        int lock, orientation;
        bool offers_horizontal, offers_vertical;
    } cases[] = {{form_line, 0, 0, false, false},
                 {form_line, 1, 0, true, false},
                 {form_line, 1, 90, false, true},
                 {form_rounded_rectangle, 1, 0, false, false}};
    const auto look = [&](bool offers_horizontal, bool offers_vertical) {
        UiScript user({then_press(IDOK, [&](HWND sheet) {
            EXPECT_EQ(IsWindowVisible(GetDlgItem(shown_page(sheet), horizontal)), offers_horizontal);
            EXPECT_EQ(IsWindowVisible(GetDlgItem(shown_page(sheet), vertical)), offers_vertical);
        })});
        shape_show_line_sheet(nullptr, 385);
        EXPECT_TRUE(user.finished());
    };
    look(true, true);  // nothing selected: the next line
    for (const auto& c : cases) {
        elements().clear(), g_open.selection.clear();
        g_open.view.orientation = c.orientation;
        ElementRecord drawn = shape(c.form, fill_none);
        drawn.letter_spacing = static_cast<int16_t>(c.lock);
        select(drawn);
        look(c.offers_horizontal, c.offers_vertical);
    }
}

TEST_F(PictureDialogs, WidthDialogCanBeCancelled)
{
    select(shape(form_line, fill_none));
    const Elements before = elements();
    const ElementRecord next_before = g_next_shape;
    UiScript user({then_press(IDCANCEL, [](HWND dialog) { choose(dialog, 104, 30); })});
    shape_show_line_width_dialog(nullptr);
    EXPECT_EQ(elements(), before);
    EXPECT_EQ(g_next_shape, next_before);
}

TEST_F(PictureDialogs, AWidthHoldsForTheNextShapeTooAndAFillingLeavesTheFrame)
{
    constexpr int width = 104, filled = 333;
    ElementRecord& ellipse = select(shape(form_ellipse, fill_none));
    ellipse.color = RGB(9, 9, 9), ellipse.set_pen_color(RGB(200, 0, 0));
    const ElementRecord next_before = g_next_shape;
    UiScript user({then_press(IDOK, [](HWND dialog) {
        choose(dialog, width, 7);
        click(dialog, filled);
    })});
    shape_show_line_width_dialog(nullptr);
    EXPECT_EQ(elements()[0].pen_width(), 7);
    EXPECT_EQ(elements()[0].pen_color(), RGB(200, 0, 0));
    EXPECT_EQ(g_next_shape.pen_width(), 7);
    g_next_shape = next_before;
}

TEST_F(PictureDialogs, BackgroundIsChosenAtOnce)
{
    elements().push_back(shape(form_line, fill_none));  // an empty label has nothing to go back to
    user.files = {picture_file("ground.png", 8, 8)};
    const LabelBackground& background = g_open.document.background;
    {
        UiScript user({then_press(IDCANCEL, [&](HWND sheet) {
            click(sheet, 444);
            EXPECT_EQ(background.kind, LabelBackground::gradient);
            click(sheet, 222);
            EXPECT_EQ(background.kind, LabelBackground::none);
        })});
        pic_show_background_sheet(nullptr, BackgroundPage::color);
    }
    EXPECT_EQ(undo_step_count(), 0);
    {
        UiScript user({then_press(IDCANCEL, [](HWND sheet) { click(sheet, 333); })});
        pic_show_background_sheet(nullptr, BackgroundPage::picture);
    }
    EXPECT_EQ(background.kind, LabelBackground::picture);
    EXPECT_EQ(background.bitmap.width(), 8);
    EXPECT_EQ(undo_step_count(), 1);
}

TEST_F(PictureDialogs, WhoChangesTheBackgroundOfAFinishedSheetIsToldThatAllLabelsHaveIt)
{
    g_open.document.labels.resize(2);
    for (LabelPosition& label : g_open.document.labels)
        label.elements = {shape(form_line, fill_none)};
    for (const bool had_one : {false, true}) {
        g_open.document.background.kind = had_one ? LabelBackground::colour : LabelBackground::none;
        UiScript script({then_press(IDCANCEL, [](HWND sheet) { click(sheet, 444); })});
        pic_show_background_sheet(nullptr, BackgroundPage::color);
        EXPECT_EQ(std::ranges::count(user.told, ui_string(txt::hintergrund_gilt_fuer_alle)), had_one);
    }
}

TEST_F(PictureDialogs, ABackgroundStandsUprightAsItIsSeen)
{
    for (const int orientation : {0, 90, 180, 270}) {
        g_open.view.orientation = orientation;
        user.files = {picture_file("ground.png", 8, 8)};
        const UiScript clicks({then_press(IDCANCEL, [](HWND sheet) { click(sheet, 333); })});
        pic_show_background_sheet(nullptr, BackgroundPage::picture);
        EXPECT_EQ(geo_add_orientation(g_open.view, g_open.document.background.angle) % 360, 0) << orientation;
    }
    g_open.view.orientation = 0;
}

TEST_F(PictureDialogs, PicturesKeepTheirTransparencyUntilItIsChosen)
{
    ElementRecord picture;
    picture.kind = ElementKind::picture;
    picture.bitmap = DibDraft(20, 20, 24).finish();
    select(picture);
    picture.set_style(style_transparent, true);
    picture.color2 = RGB(255, 0, 0);
    select(picture);
    const Elements before = elements();
    {
        UiScript user({then_press(IDOK)});
        pic_show_transparent_dialog(nullptr);
    }
    EXPECT_EQ(elements(), before);
    UiScript user({then_press(IDOK, [](HWND dialog) { CheckDlgButton(dialog, 100, BST_CHECKED); })});
    pic_show_transparent_dialog(nullptr);
    EXPECT_TRUE(elements()[0].has_style(style_transparent));
    EXPECT_EQ(elements()[0].color2, RGB(255, 255, 255));
    EXPECT_EQ(elements()[1].color2, RGB(255, 0, 0));

    elements()[0].set_style(style_transparent, false);
    g_open.selection = {0};
    constexpr int palette = 123;
    UiScript green({press_button(palette), then_press(IDOK, [](HWND sheet) { click(sheet, 601); }), then_press(IDOK)});
    pic_show_transparent_dialog(nullptr);
    EXPECT_TRUE(elements()[0].has_style(style_transparent)) << "who chooses the colour wants it";
    EXPECT_EQ(elements()[0].color2, RGB(0, 255, 0));
}

TEST_F(PictureDialogs, ColorOfAPictureBecomesTransparent)
{
    DibDraft red_below(20, 20, 24), scan(2000, 2000, 24);
    for (int pixel = 0; pixel < 200; ++pixel)
        red_below.set(pixel % 20, 10 + pixel / 20, rgb_value(RGB(255, 0, 0)));
    for (int y = 0; y < 2000; ++y)
        for (int x = 0; x < 2000; ++x)  // paper that looks evenly grey, with dots from 190 to 230
            scan.set(x, y, (190 + (x * 7 + y * 13) % 41) * 0x010101);
    const struct {
        Dib picture;
        int red, others;
    } cases[] = {{red_below.finish(), 255, 0}, {scan.finish(), 210, 210}};
    for (const auto& [dib, red, others] : cases) {
        ElementRecord picture;
        picture.kind = ElementKind::picture;
        picture.bitmap = dib;
        g_open.selection.clear();
        select(picture);
        UiScript user({then_press(IDOK, [](HWND dialog) {
            RECT place;
            GetWindowRect(GetDlgItem(dialog, 2000), &place);
            SetCursorPos((place.left + place.right) / 2, (place.top + place.bottom) / 2 + 5);
            SendMessageA(dialog, WM_LBUTTONDOWN, MK_LBUTTON, 0);
        })});
        pic_show_transparent_dialog(nullptr);
        const ElementRecord& changed = elements()[g_open.selection.front()];
        EXPECT_TRUE(changed.has_style(style_transparent));
        EXPECT_NEAR(GetRValue(changed.color2), red, 3);
        EXPECT_NEAR(GetGValue(changed.color2), others, 3);
        EXPECT_NEAR(GetBValue(changed.color2), others, 3);
    }
}
