// Help lines as a user makes and changes them on the sheet "Ansichtshilfen".
#include <utility>

#include "canvas/help_line_wizard.h"
#include "canvas/view_aids_sheet.h"
#include "doc/help_lines.h"
#include "kits/table/table.h"
#include "open_label.h"
#include "support/measure.h"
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

TEST_F(HelpLineDialogs, GridsTakeTheStepsThatTheyPropose)
{
    g_canvas.grid = {};
    UiScript script({[](HWND sheet) {
        for (const int proposed : {220, 250, 200}) {
            click(sheet, proposed);
            click(sheet, 1);
            EXPECT_EQ(std::exchange(g_canvas.grid.shown, false), true) << proposed;
        }
        press(sheet, IDCANCEL);
        return true;
    }});
    view_show_view_aids_sheet(nullptr, ViewAidsPage::grid);
    EXPECT_EQ(g_canvas.grid.step, mm_to_units(50));
    EXPECT_TRUE(user.told.empty());
}

static auto go_on(const char* number, int button = PSBTN_NEXT)
{
    return [=](HWND wizard) {
        if (number)
            SetDlgItemTextA(shown_page(wizard), 100, number);
        SendMessageA(wizard, PSM_PRESSBUTTON, button, 0);
        return true;
    };
}

TEST_F(HelpLineDialogs, TheWizardMakesEvenlySpacedLines)
{
    UiScript script({go_on("3"), go_on(nullptr), go_on(nullptr), go_on(nullptr), go_on("50"), go_on("10"), go_on("20"),
                     go_on("15", PSBTN_FINISH)});
    view_run_help_line_wizard(nullptr);
    ASSERT_EQ(lines().size(), 3u);
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(lines()[i].position, 20 + 15 * i);
        EXPECT_EQ(lines()[i].start, 10);
        EXPECT_EQ(lines()[i].length, 50);
    }
}

TEST_F(HelpLineDialogs, NothingIsHeldByLinesThatWereReplaced)
{
    lines() = {{.position = 5, .length = 50}};
    ASSERT_EQ(view_write_help_line_preset(nullptr, "Rand", g_open.document), PresetSaved::yes);
    const std::function<void()> replacements[] = {
        [] {
            const UiScript script({go_on("1"), go_on(nullptr), go_on(nullptr), go_on(nullptr), go_on("50"), go_on("10"),
                                   go_on("20", PSBTN_FINISH)});
            view_run_help_line_wizard(nullptr);
        },
        [] { view_read_help_line_preset("Rand", g_open.document); }};
    for (const auto& replace : replacements) {
        lines() = {{.position = 10, .length = 50}, {.position = 30, .length = 50}};
        Elements& elements = g_open.document.elements();
        elements.assign(2, ElementRecord{});
        for (int16_t line : {0, 1})
            elements[line].help_line = line, elements[line].help_line_align = on_help_line | on_help_line_only;
        replace();
        ASSERT_EQ(lines().size(), 1u);
        for (const ElementRecord& element : elements)
            EXPECT_EQ(element.help_line_align, 0);
    }
}
