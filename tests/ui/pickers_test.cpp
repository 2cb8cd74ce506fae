#include <gtest/gtest.h>

#include <optional>
#include <utility>

#include "program.h"
#include "slowness.h"
#include "support/clock.h"
#include "ui.h"
#include "ui/angle_picker.h"
#include "ui/date_picker.h"

static SYSTEMTIME christmas() { return {2025, 12, 3, 24, 14, 5, 59, 0}; }

TEST(DatePicker, GivesTheTextChosenForTheMomentShown)
{
    const TestFolder folder;
    const auto clock = local_time;
    local_time = christmas;
    UiScript user({[](HWND dialog) {
        SendDlgItemMessageA(dialog, 102, LB_SETCURSEL, 3, 0);
        press(dialog, IDOK);
        return true;
    }});
    EXPECT_EQ(QuelmidBrowseDialog(nullptr), "Mittwoch, 24. Dezember 2025");
    local_time = clock;
    EXPECT_EQ(date_texts(christmas()).back(), "24.12.2025, 14:05 Uhr");
}

TEST(DatePicker, KnowsDatesByTheWayTheyAreWritten)
{
    const std::pair<const char*, std::optional<int>> texts[] = {
        {"27.01.2027", 0}, {"5. März 2027", 2},  {"Freitag, 5. März 2027", 3}, {"Mai 2027", 4}, {"14:00", {}},
        {"1:87", {}},      {"Ausweis 2027", {}}, {"bis 27.01.2027", {}},       {"12.50", {}},   {"", {}}};
    for (const auto& [text, way] : texts)
        EXPECT_EQ(date_way(text), way) << text;
}

TEST(DatePicker, BeginsAtTheDateThatItReplaces)
{
    const TestFolder folder;
    for (const char* text :
         {"27.01.2031", "09.11.31", "5. März 2031", "Mittwoch, 5. März 2031", "Mai 2031", "10/2031"}) {
        const UiScript user({[](HWND dialog) { return press(dialog, IDOK), true; }});
        EXPECT_EQ(QuelmidBrowseDialog(nullptr, text), text);
    }
}

TEST(DatePicker, FindsTheDateAtTheCaret)
{
    const std::string text = "seit 5. März 2026 (abgefüllt), haltbar bis: 27.01.2027. Los 12/20261";
    const std::pair<const char*, const char*> behind[] = {
        {"seit", ""},  {"seit ", "5. März 2026"}, {"März", "5. März 2026"},     {"2026", "5. März 2026"},
        {"2026 ", ""}, {"27.01.", "27.01.2027"},  {"27.01.2027", "27.01.2027"}, {"Los 12", ""}};
    for (const auto& [words, date] : behind)
        EXPECT_EQ(date_at(text, text.find(words) + std::string(words).size()), date) << words;
    EXPECT_EQ(date_at("", 0), "");
    const DWORD start = GetTickCount();
    EXPECT_EQ(date_at("Name " + std::string(400, '.'), 200), "");
    EXPECT_LT(GetTickCount() - start, 5000u * slowness()) << "a line of dots to write on";
}

TEST(AnglePicker, TurnsCounterClockwiseByMouseButtonsAndField)
{
    const struct {
        int right, down, angle, quarter;
    } places[] = {{50, 0, 0, 0},      {50, -50, 45, 90}, {0, -50, 90, 90},
                  {-50, 1, 180, 180}, {5, 50, 275, 270}, {50, 3, 355, 0}};
    for (const auto& place : places) {
        EXPECT_EQ(dial_angle(place.right, place.down, false), place.angle);
        EXPECT_EQ(dial_angle(place.right, place.down, true) % 360, place.quarter);
    }

    const TestFolder folder;
    const auto by = [](int button, const char* typed) {
        return [=](HWND dialog) {
            SendMessageA(dialog, WM_COMMAND, button, reinterpret_cast<LPARAM>(GetDlgItem(dialog, button)));
            if (typed)
                SetDlgItemTextA(dialog, 101, typed);
            press(dialog, IDOK);
            return true;
        };
    };
    UiScript user({by(201, nullptr), by(203, "17"), by(203, "-30"), by(203, nullptr)});
    EXPECT_EQ(PavrikBrowseDialog(nullptr, 30, false), 90);
    EXPECT_EQ(PavrikBrowseDialog(nullptr, 30, false), 17);
    EXPECT_EQ(PavrikBrowseDialog(nullptr, 30, false), 330);
    EXPECT_EQ(PavrikBrowseDialog(nullptr, -80, true), 270);
}
