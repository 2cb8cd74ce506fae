#include <gtest/gtest.h>

#include "barcode/barcode_element.h"
#include "barcode/series_type.h"
#include "barcode_dialogs/barcode_picker.h"
#include "barcode_dialogs/series_sheet.h"
#include "open_label.h"
#include "ui/dialog_parts.h"

using TypedNumbers = OpenLabel;

struct TypedCase {
    int kind;                  // the command or the type of series
    const char *typed, *data;  // data: none = refused
    Answer answer = Answer::cancel;
};

static UiScript::Step type(const std::string& text, int button)
{
    return [=](HWND dialog) {
        SetDlgItemTextA(shown_page(dialog), 100, text.c_str());
        press(shown_page(dialog), button);
        return true;
    };
}

// Nobody may get another article than he has typed.
TEST_F(TypedNumbers, AreCheckedAndTwelveDigitsMayHaveTheirCheckDigit)
{
    const TypedCase cases[] = {
        {1410, "4006381333931", "4006381333931"},
        {1410, "4 006381 333931", "4006381333931"},
        {1410, "978-3-16-148410-0", "9783161484100"},
        {1410, "4006381333932", nullptr},
        {1410, "614141000036", "0614141000036", Answer::yes},
        {1410, "614141000036", "6141410000366", Answer::no},
        {1410, "614141000036", nullptr},
        {1420, "96385074", "96385074"},
        {1420, "96385075", nullptr},
        {616, "036000291452", "0360002914522"},
        {616, "036000291453", nullptr},
        {616, "36000", nullptr},
        {617, "04252614", "04252614"},
        {617, "4252614", "04252614"},
        {1440, "REGAL-7", "REGAL-7"},  // nobody wants a check character unless he says so
        {1440, "Regal-7", "REGAL-7"},
        {1440, " REGAL 7  ", "REGAL 7"},
        {1430, "40156", "A40156A"},
        {1460, "123", "1236"},
        {1460, "04012345678901", "04012345678901"},
        {1460, "04012345678902", nullptr},
    };
    for (const auto& [command, typed, data, answer] : cases) {
        elements().clear();
        g_open.selection.clear();
        user.told.clear();
        user.questions = {answer};
        std::vector<UiScript::Step> steps = {type(typed, IDOK)};
        if (!data)
            steps.push_back(type(typed, IDCANCEL));
        UiScript script(std::move(steps));
        bc_show_type_picker(nullptr, command);
        ASSERT_EQ(elements().size(), data ? 1u : 0u) << typed;
        EXPECT_TRUE(data || !user.told.empty()) << typed;
        EXPECT_EQ(data ? elements()[0].source : "", data ? data : "");
    }
}

// With keys, which a field takes only as long as it has room
static UiScript::Step type_in_series(int type, const std::string& first, int button)
{
    return [=](HWND dialog) {
        if (button == IDOK)
            click(dialog, type);
        const HWND field = GetDlgItem(shown_page(dialog), 100);
        SetFocus(field);
        for (const char letter : first)
            SendMessageA(field, WM_CHAR, letter, 1);
        press(dialog, button);
        return true;
    };
}

TEST_F(TypedNumbers, BeginASeriesAsTheyBecomeASingleBarcode)
{
    const TypedCase cases[] = {
        {series_ean13, "4006381333931", "4006381333931"},
        {series_ean13, "4 006381 333931", "4006381333931"},
        {series_ean13, "4006381333932", nullptr},
        {series_ean13, "614141000036", "0614141000036", Answer::yes},
        {series_ean13, "614141000036", "6141410000366", Answer::no},
        {series_ean8, "96385074", "96385074"},
        {series_code39, "4711", "4711"},
        {series_codabar, "4711", "A4711A"},
        {series_ean13, "20260401", "\210202604017", Answer::yes},  // Code 128: start B, check character 7
        {series_ean13, "20260401", nullptr, Answer::no},
    };
    for (const auto& [type, typed, data, answer] : cases) {
        for (LabelPosition& label : g_open.document.labels)
            label.elements.clear();
        g_open.selection.clear();
        user.questions = {answer};
        std::vector<UiScript::Step> steps = {type_in_series(type, typed, IDOK)};
        if (!data)
            steps.push_back(type_in_series(type, "", IDCANCEL));
        UiScript script(std::move(steps));
        ser_show_series_sheet(nullptr, SeriesPage::barcode);
        ASSERT_EQ(elements().size(), data ? 1u : 0u) << typed;
        EXPECT_EQ(data ? bc_element_symbol(elements()[0])->data : "", data ? data : "");
    }
}

TEST_F(TypedNumbers, GoOnInACodeThatHasTheirLetters)
{
    const struct {
        const char* typed;
        Answer answer;
        const char *prefix, *first;
        int type;
    } cases[] = {{"S-00431", Answer::yes, "S-", "00431", series_code128},
                 {"2026/117", Answer::yes, "2026/", "117", series_code128},
                 {"4b0063", Answer::no, "", "40063", series_ean13},
                 {"978-3 16", Answer::yes, "", "978316", series_ean13}};
    for (const auto& [typed, answer, prefix, first, type] : cases) {
        user.questions = {answer};
        UiScript script({[&](HWND dialog) {
            const HWND page = shown_page(dialog), field = GetDlgItem(page, 100);
            SetFocus(field);
            for (const char letter : std::string(typed))
                SendMessageA(field, WM_CHAR, letter, 1);
            SetFocus(GetDlgItem(page, 102));
            EXPECT_EQ(ui_get_text(page, 104) + "|" + ui_get_text(page, 100), std::string(prefix) + "|" + first);
            EXPECT_TRUE(IsDlgButtonChecked(page, type)) << typed;
            press(dialog, IDCANCEL);
            return true;
        }});
        ser_show_series_sheet(nullptr, SeriesPage::barcode);
    }
}

// The page gets the click, as the last number of an EAN 13 is greyed.
TEST_F(TypedNumbers, DoNotRunIntoTheFirstOneAfterAClickOnTheGreyedLast)
{
    UiScript script({[](HWND dialog) {
        const HWND page = shown_page(dialog), first = GetDlgItem(page, 100);
        const auto type = [](const char* digits) {
            for (const char digit : std::string(digits))
                SendMessageA(GetFocus(), WM_CHAR, digit, 1);
        };
        SetFocus(first);
        type("260401");
        const RECT last = ui_place_of(page, 103);
        SendMessageA(page, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(last.left + 5, last.top + 5));
        type("260456");
        EXPECT_EQ(ui_get_text(page, 100), "260401");
        EXPECT_TRUE(IsDlgButtonChecked(page, series_ean13));
        press(dialog, IDCANCEL);
        return true;
    }});
    ser_show_series_sheet(nullptr, SeriesPage::barcode);
}
