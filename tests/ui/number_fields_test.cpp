#include "ui/number_fields.h"

#include "program.h"
#include "ui.h"
#include "ui/dialog_parts.h"

// A window with two fields.
class NumberFields : public testing::Test {
protected:
    NumberFields()
    {
        window_ = CreateWindowA("STATIC", "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 200, 80, nullptr, nullptr,
                                nullptr, nullptr);
        for (int id : {1, 2})
            CreateWindowA("EDIT", "", WS_CHILD | WS_VISIBLE | WS_BORDER | ES_AUTOHSCROLL, 10, id * 25, 80, 20, window_,
                          reinterpret_cast<HMENU>(static_cast<INT_PTR>(id)), nullptr, nullptr);
    }
    ~NumberFields() override { DestroyWindow(window_); }

    std::string type(const std::string& text)
    {
        ui_set_text(window_, 1, "");
        for (unsigned char letter : text)
            SendDlgItemMessageA(window_, 1, WM_CHAR, letter, 1);
        return ui_get_text(window_, 1);
    }

    TestFolder folder_;
    Answers answers_;
    HWND window_;
};

TEST_F(NumberFields, LetThroughWhatBelongsToANumber)
{
    ui_attach_numeric_edit(window_, 1, {});
    EXPECT_EQ(type("-1a,5\x1b"), "1.5");
    EXPECT_EQ(type("123\b4"), "124");
    ui_attach_numeric_edit(window_, 1, {.most_characters = 4, .with_minus = true});  // again, and twice
    ui_attach_numeric_edit(window_, 1, {.most_characters = 4, .with_minus = true});
    EXPECT_EQ(type("-1,55"), "-1.5");
    ui_detach_numeric_edit(window_, 1);
    EXPECT_EQ(type("abc"), "abc");
}

TEST_F(NumberFields, ArrowsCountBetweenTheBoundsAndGoWithTheField)
{
    ui_attach_number(window_, 1, 1, 3, 3);
    SendDlgItemMessageA(window_, 1, WM_KEYDOWN, VK_UP, 1);
    EXPECT_EQ(ui_get_text(window_, 1), "1");
    ui_set_text(window_, 1, "1.7");
    for (const char* next : {"2.7", "2.7"}) {
        SendDlgItemMessageA(window_, 1, WM_KEYDOWN, VK_UP, 1);
        EXPECT_EQ(ui_get_text(window_, 1), next);
    }
    ui_set_text(window_, 1, "4");
    EXPECT_FALSE(ui_read_number(window_, 1, 1, 3));
    EXPECT_EQ(answers_.last(), "Zahl ist zu groß");
    ui_detach_numeric_edit(window_, 1);
    EXPECT_FALSE(FindWindowExA(window_, nullptr, "msctls_updown32", nullptr));
}

TEST_F(NumberFields, MeasuresAreShownAndReadInTheUnitOfTheUser)
{
    struct {
        MeasureUnit unit;
        const char *first, *second;
        double back;
    } const cases[] = {{MeasureUnit::pixel, "378", "0", 378},
                       {MeasureUnit::mm, "100", "0", 378.125},
                       {MeasureUnit::inch, "3.937008", "0.000000", 378.125}};
    for (const auto& c : cases) {
        ui_show_unit_fields(window_, {1, 2}, {378.125, 0.4}, c.unit);
        EXPECT_EQ(ui_get_text(window_, 1), c.first);
        const auto read = ui_read_unit_fields(window_, {1}, c.unit);
        ASSERT_TRUE(read);
        EXPECT_NEAR(read->first, c.back, 0.1);
    }
    ui_show_unit_fields_1dp(window_, {1}, {.first = 47.2}, MeasureUnit::mm);
    EXPECT_EQ(ui_get_text(window_, 1), "12.5");
    ui_set_text(window_, 2, "-1");
    EXPECT_FALSE(ui_read_unit_fields(window_, {1, 2}, MeasureUnit::mm));
}

TEST_F(NumberFields, DigitsAreCheckedUpToACount)
{
    EXPECT_TRUE(ui_check_digits(nullptr, "12a4", 2));
    EXPECT_TRUE(answers_.told.empty());
    EXPECT_FALSE(ui_check_digits(nullptr, "12a4", 3));
    EXPECT_EQ(answers_.last(), "Bitte nur Zahlen eingeben");
}
