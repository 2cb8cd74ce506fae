// Help lines as a user makes and changes them on the sheet "Ansichtshilfen".
#include "canvas/help_line_wizard.h"
#include "canvas/view_aids_sheet.h"
#include "kits/table/table.h"
#include "open_label.h"
#include "ui/dialog_parts.h"

class HelpLineDialogs : public OpenLabel {
protected:
    static std::vector<HelpLine>& lines() { return g_open.document.help_lines; }
    static void type(HWND dialog, int field, const char* text)
    {
        SetFocus(GetDlgItem(shown_page(dialog), field));
        SetDlgItemTextA(shown_page(dialog), field, text);
    }
    static HWND table(HWND sheet) { return GetDlgItem(shown_page(sheet), 101); }
};

TEST_F(HelpLineDialogs, FieldsMakeNewLinesAndChangeTheSelectedOne)
{
    UiScript script({[](HWND sheet) {
        type(sheet, 308, "12,5");
        click(sheet, 600);
        click(sheet, 201);  // an upright one as it is proposed
        click(sheet, 600);
        EXPECT_EQ(lines().size(), 2u);
        CKTBLSetSelection(table(sheet), {1, 1, 6, 1});
        EXPECT_EQ(ui_get_text(shown_page(sheet), 308), "12,5");
        type(sheet, 306, "40");
        type(sheet, 306, "400");  // does not fit: the line stays
        EXPECT_EQ(lines()[0].length, 40);
        click(sheet, 203);
        click(sheet, 207);
        press(sheet, IDCANCEL);
        return true;
    }});
    view_show_view_aids_sheet(nullptr, ViewAidsPage::help_lines);
    ASSERT_EQ(lines().size(), 2u);
    EXPECT_EQ(lines()[0].position, 12.5f);
    EXPECT_EQ(lines()[0].start, 30);
    EXPECT_TRUE(lines()[0].printed);
    EXPECT_EQ(lines()[1],
              (HelpLine{.vertical = true, .color = RGB(0, 0, 255), .position = 0, .start = 1, .length = 60}));
    EXPECT_EQ(undo_step_count(), 1);
}

TEST_F(HelpLineDialogs, AGroupMovesAsAWhole)
{
    for (const float position : {10.0f, 20.0f})
        lines().push_back({.position = position, .length = 50});
    UiScript script({[](HWND sheet) {
                         click(sheet, 603);
                         PostMessageA(shown_page(sheet), WM_COMMAND, 602, 0);
                         return true;
                     },
                     [](HWND dialog) {
                         if (!GetDlgItem(dialog, 400))
                             return false;
                         click(dialog, 400);  // up
                         type(dialog, 100, "15");
                         click(dialog, IDOK);  // the first would leave the surface
                         type(dialog, 100, "5");
                         click(dialog, IDOK);
                         press(dialog, IDCANCEL);
                         return true;
                     },
                     [](HWND sheet) { return press(sheet, IDCANCEL), true; }});
    view_show_view_aids_sheet(nullptr, ViewAidsPage::help_lines);
    EXPECT_EQ(lines()[0].position, 5);
    EXPECT_EQ(lines()[1].position, 15);
    EXPECT_EQ(user.told.size(), 1u);
}

TEST_F(HelpLineDialogs, TheWizardMakesEvenlySpacedLines)
{
    const auto go_on = [](const char* number) {
        return [=](HWND wizard) {
            if (number)
                SetDlgItemTextA(shown_page(wizard), 100, number);
            SendMessageA(wizard, PSM_PRESSBUTTON, number && std::string("15") == number ? PSBTN_FINISH : PSBTN_NEXT, 0);
            return true;
        };
    };
    UiScript script({go_on("3"), go_on(nullptr), go_on(nullptr), go_on(nullptr), go_on("50"), go_on("10"), go_on("20"),
                     go_on("15")});
    view_run_help_line_wizard(nullptr);
    ASSERT_EQ(lines().size(), 3u);
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(lines()[i].position, 20 + 15 * i);
        EXPECT_EQ(lines()[i].start, 10);
        EXPECT_EQ(lines()[i].length, 50);
    }
}
