#include "barcode_dialogs/barcode_picker.h"
#include "open_label.h"

using TypedNumbers = OpenLabel;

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
    const struct {
        int command;
        const char *typed, *data;  // data: none = refused
        Answer answer = Answer::cancel;
    } cases[] = {
        {1410, "4006381333931", "4006381333931"},
        {1410, "4 006381 333931", "4006381333931"},
        {1410, "4006381333932", nullptr},
        {1410, "614141000036", "0614141000036", Answer::yes},
        {1410, "614141000036", "6141410000366", Answer::no},
        {1410, "614141000036", nullptr},
        {1420, "96385074", "96385074"},
        {1420, "96385075", nullptr},
        {616, "036000291452", "0360002914522"},
        {616, "036000291453", nullptr},
        {617, "04252614", "04252614"},
        {617, "4252614", "04252614"},
        {1440, "REGAL-7", "REGAL-7"},  // nobody wants a check character unless he says so
        {1430, "40156", "A40156A"},
        {1460, "123", "1236"},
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
