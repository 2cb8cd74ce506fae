#include <windows.h>
#include <commctrl.h>

#include "paint/combine_dialog.h"
#include "paint/palette_dialog.h"
#include "paint/save_dialog.h"
#include "paint/transform_dialogs.h"
#include "paint/value_dialogs.h"
#include "program.h"
#include "strings_main.h"
#include "support/files.h"
#include "ui.h"

class PaintDialogs : public testing::Test {
protected:
    PaintDialogs() { InitCommonControls(); }

    static UiScript::Step act_and_press(std::function<void(HWND)> act, int button = IDOK)
    {
        return [=](HWND dialog) {
            act(dialog);
            press(dialog, button);
            return true;
        };
    }
    static UiScript::Step type_and_press(int field, const std::string& text, int button = IDOK)
    {
        return act_and_press([=](HWND dialog) { SetDlgItemTextA(dialog, field, text.c_str()); }, button);
    }
    static void click(HWND dialog, int button) { SendDlgItemMessageA(dialog, button, BM_CLICK, 0, 0); }
    static void scroll(HWND dialog, int slider, int position, int request)
    {
        SetFocus(GetDlgItem(dialog, slider));
        SendDlgItemMessageA(dialog, slider, TBM_SETPOS, TRUE, position);
        SendMessageA(dialog, WM_HSCROLL, request, reinterpret_cast<LPARAM>(GetDlgItem(dialog, slider)));
    }
    static int number(HWND dialog, int field) { return static_cast<int>(GetDlgItemInt(dialog, field, nullptr, TRUE)); }

    TestFolder folder;
    Answers user;
    const Dib white = pic_apply_effect(DibDraft(40, 30, 24).finish(), Effect::invert);
};

TEST_F(PaintDialogs, ValueIsTakenWhenItChangesSomething)
{
    struct {
        Effect effect;
        const char* typed;
        int button;
        std::optional<int> value;
    } cases[] = {
        {Effect::contrast, "-100", IDOK, -100},
        {Effect::contrast, "0", IDOK, std::nullopt},
        {Effect::contrast, "50", IDCANCEL, std::nullopt},
        {Effect::solarize, "0", IDOK, 0},
        {Effect::solarize, "0", IDCANCEL, std::nullopt},
        {Effect::halftone, "0", IDOK, 0},
        {Effect::gamma, "499", IDOK, 499},
        {Effect::hue, "-360", IDOK, -360},
    };
    for (const auto& c : cases) {
        UiScript script({type_and_press(144, c.typed, c.button)});
        EXPECT_EQ(pic_ask_effect_value(nullptr, c.effect, white), c.value) << c.typed;
    }
    UiScript script({type_and_press(144, "150"), type_and_press(144, "15")});
    EXPECT_EQ(pic_ask_effect_value(nullptr, Effect::contrast, white), 15);
    EXPECT_EQ(user.told.size(), 1u);  // 150 is too much
}

TEST_F(PaintDialogs, ReleasedSliderAndTypedNumberShowTheEffect)
{
    UiScript script({act_and_press([&](HWND dialog) {
        const auto black_pixels = [dialog] { return WindowPicture(GetDlgItem(dialog, 999)).count(RGB(0, 0, 0)); };
        scroll(dialog, 145, -100, TB_THUMBTRACK);
        EXPECT_EQ(number(dialog, 144), -100);
        EXPECT_EQ(black_pixels(), 0);
        scroll(dialog, 145, -100, TB_ENDTRACK);
        EXPECT_GE(black_pixels(), 40 * 30);
        SetFocus(GetDlgItem(dialog, 144));
        SetDlgItemTextA(dialog, 144, "-10");
        EXPECT_EQ(black_pixels(), 0);
        SetDlgItemTextA(dialog, 144, "-100");
        EXPECT_GE(black_pixels(), 40 * 30);
    })});
    EXPECT_EQ(pic_ask_effect_value(nullptr, Effect::brightness, white), -100);
}

TEST_F(PaintDialogs, FilterIsChosenFromTheList)
{
    const auto choose = [](HWND dialog) {
        SendDlgItemMessageA(dialog, 100, LB_SETCURSEL, 16, 0);
        SendMessageA(dialog, WM_COMMAND, MAKEWPARAM(100, LBN_SELCHANGE), 0);
    };
    UiScript script({act_and_press(choose), act_and_press(choose, IDCANCEL), act_and_press([](HWND) {})});
    EXPECT_EQ(pic_ask_effect_value(nullptr, Effect::filter, white), 16);
    EXPECT_EQ(pic_ask_effect_value(nullptr, Effect::filter, white), std::nullopt);
    EXPECT_EQ(pic_ask_effect_value(nullptr, Effect::filter, white), std::nullopt);
}

TEST_F(PaintDialogs, ZoomCanFitTheWindow)
{
    const auto fit = [](HWND dialog) { click(dialog, 1023); };
    UiScript script({act_and_press(fit), act_and_press(fit), act_and_press(fit)});
    EXPECT_EQ(pic_ask_zoom(nullptr, 100, {2000, 1000}, {500, 400}), 25);
    EXPECT_EQ(pic_ask_zoom(nullptr, 100, {20, 10}, {500, 400}), 800);
    EXPECT_EQ(pic_ask_zoom(nullptr, 100, {32000, 10}, {200, 400}), 100);  // 0 percent is no choice
}

TEST_F(PaintDialogs, RotationIsFreeOrQuick)
{
    struct {
        const char* typed;
        int angle;
    } cases[] = {{"-90", -9000}, {"22,5", 2250}, {"360", 0}};
    for (const auto& c : cases) {
        UiScript script({type_and_press(102, c.typed)});
        EXPECT_EQ(pic_ask_rotation(nullptr).value_or(Rotation()).angle, c.angle) << c.typed;
    }
    UiScript script({[](HWND) { return post_text("400"), post_key(VK_RETURN), true; }, act_and_press([](HWND dialog) {
                         click(dialog, 104);
                         click(dialog, 1002);
                         EXPECT_FALSE(IsWindowEnabled(GetDlgItem(dialog, 102)));
                     })});
    const auto rotation = pic_ask_rotation(nullptr);
    ASSERT_TRUE(rotation);
    EXPECT_EQ(rotation->angle, 18000);
    EXPECT_TRUE(rotation->enlarge);  // always with the quick ones
}

TEST_F(PaintDialogs, SizeKeepsProportions)
{
    const auto size_of = [](std::optional<SIZE> size) {
        return size ? std::pair(size->cx, size->cy) : std::pair(0L, 0L);
    };
    {
        UiScript script({type_and_press(105, "333"), act_and_press([](HWND dialog) {
                             scroll(dialog, 108, 240, TB_ENDTRACK);
                             EXPECT_EQ(number(dialog, 105), 320);
                             click(dialog, 109);
                             SetDlgItemInt(dialog, 105, 100, FALSE);
                         })});
        EXPECT_EQ(size_of(pic_ask_size(nullptr, txt::grafik_groesse_aendern, {640, 480})), std::pair(333L, 250L));
        EXPECT_EQ(size_of(pic_ask_size(nullptr, txt::grafik_groesse_aendern, {640, 480})), std::pair(100L, 240L));
    }
    UiScript script({type_and_press(105, "3"), [](HWND dialog) {
                         if (GetFocus() != GetDlgItem(dialog, 107))
                             return false;  // 15000 is refused there
                         press(dialog, IDCANCEL);
                         return true;
                     }});
    EXPECT_EQ(size_of(pic_ask_size(nullptr, txt::grafik_groesse_aendern, {1, 5000})), std::pair(0L, 0L));
}

TEST_F(PaintDialogs, FewColorsHaveATableAndDithering)
{
    UiScript script({act_and_press([](HWND dialog) {
        EXPECT_TRUE(IsDlgButtonChecked(dialog, 125));
        EXPECT_FALSE(IsWindowEnabled(GetDlgItem(dialog, 127)));
        click(dialog, 122);
        EXPECT_TRUE(IsWindowEnabled(GetDlgItem(dialog, 127)));
        EXPECT_FALSE(IsWindowEnabled(GetDlgItem(dialog, 130)));
        click(dialog, 127);
        click(dialog, 142);
    })});
    const auto resolution = pic_ask_color_resolution(nullptr, 24);
    ASSERT_TRUE(resolution);
    EXPECT_EQ(resolution->bits_per_pixel, 4);
    EXPECT_EQ(resolution->table, ColorTable::best);
    EXPECT_EQ(resolution->dithering, Dithering::ordered);
}

TEST_F(PaintDialogs, CopyGetsTheExtensionOfItsKind)
{
    user.files = {folder / "copy", folder / "copy.png"};
    EXPECT_TRUE(pic_save_copy(nullptr, white));
    EXPECT_TRUE(pic_save_copy(nullptr, white));
    EXPECT_TRUE(file_exists(folder / "copy.jpg"));
    EXPECT_TRUE(file_exists(folder / "copy.png"));
    EXPECT_FALSE(pic_save_copy(nullptr, white));  // cancelled
}

TEST_F(PaintDialogs, ColorIsOneOfThePicture)
{
    const RGBQUAD colors[] = {rgb_quad(0x102030), rgb_quad(0xFF0000), rgb_quad(0x00FF00)};
    UiScript script({act_and_press([](HWND dialog) {
        EXPECT_EQ(number(dialog, 260), 255);  // the one that comes closest to the colour of now
        RECT place;
        GetWindowRect(GetDlgItem(dialog, 258), &place);
        SetCursorPos(place.left + 8, place.top + 8);
        SendDlgItemMessageA(dialog, 258, WM_LBUTTONDOWN, 0, MAKELPARAM(8, 8));
        SendDlgItemMessageA(dialog, 258, WM_LBUTTONUP, 0, MAKELPARAM(8, 8));
    })});
    EXPECT_EQ(pic_choose_palette_color(nullptr, DibDraft(4, 4, 4, colors).finish(), RGB(250, 9, 9)),
              RGB(0x10, 0x20, 0x30));
}

TEST_F(PaintDialogs, CombinesWithOneOfTheOpenPictures)
{
    UiScript script({act_and_press([](HWND dialog) {
        SendDlgItemMessageA(dialog, 213, CB_SETCURSEL, 1, 0);
        click(dialog, 212);
    })});
    const auto choice = pic_ask_combined_picture(nullptr, {"Logo", "Muster"});
    ASSERT_TRUE(choice);
    EXPECT_EQ(choice->index, 1);
    EXPECT_TRUE(choice->is_repeated);
}
