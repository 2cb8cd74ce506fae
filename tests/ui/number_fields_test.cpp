#include "ui/number_fields.h"

#include <gtest/gtest.h>

#include "program.h"
#include "support/clipboard.h"
#include "ui.h"
#include "ui/dialog_parts.h"
#include "ui/unit_choice.h"

// A window with two fields.
class NumberFields : public testing::Test {
protected:
    NumberFields()
    {
        window_ = CreateWindowA("#32770", "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 200, 80, nullptr, nullptr,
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
    EXPECT_EQ(type("-1a.5\x1b"), "1,5");
    EXPECT_EQ(type("123\b4"), "124");
    write_clipboard_text(window_, "63,5");
    constexpr char ctrl_v[] = "\x16";
    EXPECT_EQ(type(ctrl_v), "63,5");
    ui_attach_numeric_edit(window_, 1, {.most_characters = 4, .with_minus = true});  // again, and twice
    ui_attach_numeric_edit(window_, 1, {.most_characters = 4, .with_minus = true});
    EXPECT_EQ(type("-1,55"), "-1,5");
    ui_attach_number(window_, 1, 0, 9999, 0);
    EXPECT_EQ(type("2.5a"), "2,5");  // to be refused: 25 is something else
    ui_attach_number(window_, 1, 1, 999, 1);
    EXPECT_EQ(type("1000"), "1000");  // to be refused as well, and not 100 labels printed
    ui_detach_numeric_edit(window_, 1);
    EXPECT_EQ(type("abc"), "abc");
    ui_set_decimal(window_, 1, 0, 1);
    EXPECT_EQ(type("-2.5 mm"), "-2,5");
}

TEST_F(NumberFields, ArrowsCountBetweenTheBoundsAndGoWithTheField)
{
    ui_attach_number(window_, 1, 1, 3, 3);
    SendDlgItemMessageA(window_, 1, WM_KEYDOWN, VK_UP, 1);
    EXPECT_EQ(ui_get_text(window_, 1), "1");
    ui_set_text(window_, 1, "1,7");
    for (const char* next : {"2,7", "2,7"}) {
        SendDlgItemMessageA(window_, 1, WM_KEYDOWN, VK_UP, 1);
        EXPECT_EQ(ui_get_text(window_, 1), next);
    }
    ui_detach_numeric_edit(window_, 1);
    EXPECT_FALSE(FindWindowExA(window_, nullptr, "msctls_updown32", nullptr));
}

TEST_F(NumberFields, WhatIsNotWhollyANumberBetweenTheBoundsIsRefused)
{
    constexpr auto none = "Bitte nur Zahlen eingeben", small = "Zahl ist zu klein", large = "Zahl ist zu groß";
    const struct {
        const char *typed, *whole_fault, *decimal_fault;  // "" = it is taken
    } cases[] = {{"12", "", ""},         {" 12 ", "", ""},
                 {"1.000", none, small}, {"12,5", none, ""},
                 {"12.5", none, ""},     {"1.000,5", none, none},
                 {"", none, none},       {"12a", none, none},
                 {"-", none, none},      {",", none, none},
                 {"-12", small, small},  {"101", large, large},
                 {"1e1", none, none},    {"99999999999", none, large}};
    for (const auto& c : cases) {
        ui_set_text(window_, 1, c.typed);
        answers_.told.assign(1, "");
        EXPECT_EQ(ui_read_number(window_, 1, 2, 100).has_value(), !*c.whole_fault) << c.typed;
        EXPECT_EQ(answers_.last(), c.whole_fault) << c.typed;
        answers_.told.assign(1, "");
        SetFocus(GetDlgItem(window_, 2));
        EXPECT_EQ(ui_read_decimal(window_, 1, 2, 100).has_value(), !*c.decimal_fault) << c.typed;
        EXPECT_EQ(answers_.last(), c.decimal_fault) << c.typed;
        EXPECT_EQ(GetFocus(), GetDlgItem(window_, *c.decimal_fault ? 1 : 2)) << c.typed;
    }
}

TEST_F(NumberFields, MeasuresKeepTheirExactValueInEveryUnitUntilTheyAreChanged)
{
    for (const int button : {400, 401, 402})
        CreateWindowA("BUTTON", "", WS_CHILD | BS_AUTORADIOBUTTON, 0, 0, 9, 9, window_,
                      reinterpret_cast<HMENU>(static_cast<INT_PTR>(button)), nullptr, nullptr);
    constexpr double units = 47.2;
    MeasureFields fields;
    fields.show(window_, 1, units);
    fields.show(window_, 2, mm_to_units(50));
    const struct {
        int button;
        const char *first, *second;
    } cases[] = {{401, "12,5", "50"}, {402, "0,491", "1,969"}, {400, "47", "189"}, {401, "12,5", "50"}};
    for (const auto& c : cases) {
        EXPECT_TRUE(fields.choose_unit(window_, c.button));
        EXPECT_EQ(ui_get_text(window_, 1), c.first);
        EXPECT_EQ(ui_get_text(window_, 2), c.second);
        EXPECT_EQ(fields.read(window_, 1), units);
    }
    ui_set_text(window_, 1, "12,4");
    EXPECT_NEAR(fields.read(window_, 1).value(), mm_to_units(12.4), 1e-9);
    const std::pair<int, const char*> typed[] = {{1, "25,4"}, {2, "25,5"}};  // one place for elements: whole units
    std::vector<int> places;
    for (const auto& [field, text] : typed) {
        ui_set_text(window_, field, text);
        places.push_back(rounded(fields.read(window_, field).value()));
    }
    EXPECT_EQ(places[0], places[1]);
    for (const auto& [field, text] : typed) {
        fields.show(window_, field, places[0]);
        EXPECT_EQ(ui_get_text(window_, field), text);
    }
    ui_set_text(window_, 1, "");
    EXPECT_TRUE(fields.choose_unit(window_, 402));
    EXPECT_TRUE(ui_is_checked(window_, 401));
}
