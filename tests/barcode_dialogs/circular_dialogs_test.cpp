#include "barcode_dialogs/circular_dialogs.h"
#include "barcode/circular.h"
#include "barcode/series_type.h"
#include "open_label.h"
#include "support/measure.h"
#include "text/text_metrics.h"
#include "ui/dialog_parts.h"

class CircularDialogs : public OpenLabel {
protected:
    CircularDialogs() { text_measure_default_font("xx", 1); }
    static void type(HWND dialog, int field, const char* text)
    {
        SetFocus(GetDlgItem(dialog, field));
        SetDlgItemTextA(dialog, field, text);
    }
};

TEST_F(CircularDialogs, MakeACodeAndChangeItInPlace)
{
    UiScript first({[](HWND dialog) {
                        type(dialog, 100, "123");
                        press(dialog, IDOK);  // refused: an odd number of digits
                        return true;
                    },
                    [](HWND dialog) {
                        click(dialog, 122);  // the check digit makes it even
                        click(dialog, 602);  // begins at 180 degrees
                        press(dialog, IDOK);
                        return true;
                    }});
    bc_show_code25_arc_dialog(nullptr);
    EXPECT_EQ(user.told.size(), 1u);
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].source, "1236");
    EXPECT_EQ(bc_arc_geometry(elements()[0]).start_angle, 180);
    EXPECT_EQ(undo_step_count(), 1);

    UiScript second({[](HWND dialog) {
        char code[20];
        GetDlgItemTextA(dialog, 100, code, sizeof code);
        EXPECT_STREQ(code, "123");
        EXPECT_EQ(ui_get_text(dialog, 500), "10") << "the radius in millimetres";
        type(dialog, 100, "129");
        press(dialog, IDOK);
        return true;
    }});
    bc_show_code25_arc_dialog(nullptr);
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].source.substr(0, 3), "129");
}

TEST_F(CircularDialogs, ASeriesGoesOverTheLabels)
{
    UiScript script({[](HWND dialog) {
        click(dialog, 301);
        type(dialog, 100, "000100");
        click(dialog, 1000);
        type(dialog, 101, "2");
        type(dialog, 102, "3");
        press(dialog, IDOK);
        return true;
    }});
    bc_show_code25_arc_mixed_dialog(nullptr);
    const auto& labels = g_open.document.labels;
    const char* codes[] = {"000100", "000102", "000104"};
    for (int i = 0; i < 3; ++i) {
        ASSERT_EQ(labels[i].elements.size(), 1u) << i;
        EXPECT_EQ(labels[i].elements[0].source, codes[i]);
        EXPECT_EQ(labels[i].elements[0].sub_kind, series_arc_mixed6);
    }
    EXPECT_TRUE(labels[3].elements.empty());
    EXPECT_EQ(undo_step_count(), 1);
}

TEST_F(CircularDialogs, ALowLabelIsEnlargedOnlyForACodeThatIsMade)
{
    g_open.document.format.label_height = 45;
    geo_apply_label_size(g_open.document, g_open.view);
    for (const int end : {IDCANCEL, IDOK}) {
        UiScript script({[=](HWND dialog) {
            type(dialog, 100, "12");
            click(dialog, IDOK);  // refused
            type(dialog, 100, "1234");
            press(dialog, end);
            return true;
        }});
        bc_show_code25_arc_mixed_dialog(nullptr);
        EXPECT_EQ(g_open.document.format.surface_margin_y > 0, end == IDOK);
    }
}

TEST_F(CircularDialogs, ASeriesForCdsIsRefusedOnALabelThatIsTooLow)
{
    constexpr int code = 100, for_cd = 900, series = 1000;
    g_open.document.format.label_height = 20;
    geo_apply_label_size(g_open.document, g_open.view);
    UiScript script({[=](HWND dialog) {
                         type(dialog, code, "1234");
                         click(dialog, for_cd);
                         click(dialog, series);
                         return press(dialog, IDOK), true;
                     },
                     press_button(IDCANCEL)});
    bc_show_code25_arc_dialog(nullptr);
    EXPECT_EQ(user.told.size(), 1u);
    EXPECT_TRUE(elements().empty());
}

TEST_F(CircularDialogs, CodesShrunkToTheLabelStayRound)
{
    g_open.document.format.label_height = 30;
    geo_apply_label_size(g_open.document, g_open.view);
    UiScript script({[](HWND dialog) {
        type(dialog, 100, "12345678");
        press(dialog, IDOK);
        return true;
    }});
    bc_show_code25_arc_dialog(nullptr);
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_LT(elements()[0].box_height, geo_unit_view(g_open.document).label_height_px);
    EXPECT_EQ(elements()[0].box_width, elements()[0].box_height);
}
