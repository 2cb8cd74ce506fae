#include "ui/property_sheet.h"

#include <commctrl.h>

#include "program.h"
#include "strings_main.h"
#include "ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

struct Record {
    int changes = 0;
    bool may_leave = true;
    int helps = 0;
};

// Any template does as a page.
static INT_PTR CALLBACK page_proc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(page, {.position_key = "Probe"}, message, wparam, lparam))
        return *done;
    if (message != WM_NOTIFY)
        return FALSE;
    auto& record = dialog_record<Record>(page);
    const auto& notice = *reinterpret_cast<NMHDR*>(lparam);
    switch (notice.code) {
    case PSN_HELP:
        ++record.helps;
        break;
    case PSN_SETACTIVE:
        wizard_offer(page, record.changes > 0, record.changes ? WizardStep::finish : WizardStep::next);
        break;
    case PSN_WIZNEXT:
    case PSN_WIZFINISH:
    case PSN_APPLY:
        ++record.changes;
        return sheet_answer(page, notice, record.may_leave);
    }
    return FALSE;
}
static constexpr SheetPage pages[] = {{"DBDRK2_ANZ", txt::ja, page_proc}, {"VIDEOHELP", txt::nein, page_proc}};

class SheetTest : public testing::Test {
protected:
    TestFolder folder_;
    Answers answers_;
    Record record_;
};

static UiScript::Step sheet_button(int button)
{
    return [=](HWND sheet) { return PostMessageA(sheet, PSM_PRESSBUTTON, button, 0), true; };
}

TEST_F(SheetTest, AWizardGoesOnOnlyWhenThePageAllows)
{
    record_.may_leave = false;
    UiScript user({sheet_button(PSBTN_NEXT), [&](HWND) { return record_.changes == 1; },
                   [&](HWND) { return record_.may_leave = true; }, sheet_button(PSBTN_NEXT),
                   [](HWND sheet) { return IsWindowVisible(GetDlgItem(sheet, 12325)) != 0; },
                   sheet_button(PSBTN_FINISH)});
    EXPECT_GT(run_wizard(nullptr, txt::hinweis, pages, 0, &record_), 0);
    EXPECT_EQ(record_.changes, 3);
}

TEST_F(SheetTest, WizardsSayWhichStepAPageIs)
{
    std::string captions;
    UiScript user({[&](HWND wizard) { return captions = ui_get_window_text(wizard), true; }, sheet_button(PSBTN_NEXT),
                   [&](HWND wizard) {
                       captions += ", " + ui_get_window_text(wizard);
                       return press(wizard, IDCANCEL), true;
                   }});
    run_wizard(nullptr, txt::hinweis, pages, 0, &record_);
    EXPECT_EQ(captions, "Ja 1/2, Nein 2/2");
}

TEST_F(SheetTest, AWizardThatHasDoneItsWorkIsClosedByEnter)
{
    const auto working_proc = [](HWND page, UINT message, WPARAM wparam, LPARAM lparam) CALLBACK -> INT_PTR {
        if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lparam)->code == PSN_WIZFINISH)
            wizard_offer_close(page);
        return page_proc(page, message, wparam, lparam);
    };
    const SheetPage working[] = {{"DBDRK2_ANZ", txt::ja, working_proc}};
    record_ = {.changes = 1, .may_leave = false};
    std::string closes;
    UiScript user({sheet_button(PSBTN_FINISH), [&](HWND sheet) {
                       if (GetFocus() != GetDlgItem(sheet, IDCANCEL))
                           return false;
                       closes = ui_get_text(sheet, IDCANCEL);
                       return press(sheet, IDCANCEL), true;
                   }});
    EXPECT_EQ(run_wizard(nullptr, txt::hinweis, working, 0, &record_), 0);
    EXPECT_EQ(closes, "Schließen");
}

TEST_F(SheetTest, PagesThatActAtOnceHaveNoOk)
{
    std::string close_text;
    bool has_ok = true;
    UiScript user({[&](HWND sheet) {
        close_text = ui_get_text(sheet, IDCANCEL);
        has_ok = IsWindowVisible(GetDlgItem(sheet, IDOK));
        return press(sheet, IDCANCEL), true;
    }});
    EXPECT_EQ(run_sheet(nullptr, txt::hinweis, pages, 1, false, &record_), 0);
    EXPECT_EQ(close_text, "Schließen");
    EXPECT_FALSE(has_ok);

    UiScript second({[&](HWND sheet) { return press(sheet, IDOK), true; }});
    EXPECT_GT(run_sheet(nullptr, txt::hinweis, pages, 0, true, &record_), 0);
    EXPECT_EQ(record_.changes, 1);
}

TEST_F(SheetTest, F1AsksForThePageFromItsButtonsToo)
{
    UiScript user({[](HWND sheet) {
        HELPINFO info = {};
        info.cbSize = sizeof info;
        SendMessageA(GetDlgItem(sheet, IDCANCEL), WM_HELP, 0, reinterpret_cast<LPARAM>(&info));
        return press(sheet, IDCANCEL), true;
    }});
    run_sheet(nullptr, txt::hinweis, pages, 0, true, &record_);
    EXPECT_EQ(record_.helps, 1);
}

TEST_F(SheetTest, AWizardThatGrowsGivesTheRoomToItsPage)
{
    constexpr int id_help = 9, by = 60;
    const auto place = [](HWND parent, int control) {
        RECT area;
        GetWindowRect(GetDlgItem(parent, control), &area);
        MapWindowPoints(nullptr, parent, reinterpret_cast<POINT*>(&area), 2);
        return area;
    };
    const auto growing_proc = [](HWND page, UINT message, WPARAM wparam, LPARAM lparam) CALLBACK -> INT_PTR {
        if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lparam)->code == PSN_SETACTIVE)
            wizard_let_grow(page, 100);
        return page_proc(page, message, wparam, lparam);
    };
    const SheetPage growing[] = {{"DBDRK2_ANZ", txt::ja, growing_proc}};
    UiScript user({[&](HWND sheet) {
        HWND page = shown_page(sheet);
        const RECT help = place(sheet, id_help), field = place(page, 100);
        RECT window;
        GetWindowRect(sheet, &window);
        const int width = window.right - window.left, height = window.bottom - window.top;
        SetWindowPos(sheet, nullptr, 0, 0, width + by, height + by, SWP_NOMOVE | SWP_NOZORDER);
        EXPECT_EQ(place(sheet, id_help).left, help.left + by);
        EXPECT_EQ(place(sheet, id_help).bottom, help.bottom + by);
        EXPECT_EQ(place(page, 100).left, field.left);
        EXPECT_EQ(place(page, 100).right, field.right + by);
        EXPECT_EQ(place(page, 100).bottom, field.bottom + by);
        return press(sheet, IDCANCEL), true;
    }});
    run_wizard(nullptr, txt::hinweis, growing, 0, &record_);
    EXPECT_TRUE(user.finished());
}
