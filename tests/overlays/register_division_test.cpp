#include "overlays/register_division.h"

#include <gtest/gtest.h>

#include <algorithm>

using Kind = RegisterMark::Kind;

static std::vector<RegisterMark> marks_of(const char* code, const RegisterDivision& division = {})
{
    return ovl_register_marks(code, division, 297);
}

static std::string labels_of(const std::vector<RegisterMark>& marks)
{
    std::string labels;
    for (const RegisterMark& mark : marks)
        labels += mark.text.empty() ? "" : mark.text + " ";
    return labels;
}

static auto count(const std::vector<RegisterMark>& marks, Kind kind)
{
    return std::ranges::count(marks, kind, &RegisterMark::kind);
}

TEST(RegisterDivision, ProductsHaveTheirOwnLayout)
{
    struct {
        const char *code, *labels;
        int lines, boxes;
    } cases[] = {
        {"BF", "1 2 3 4 5 6 7 8 9 10 11 12 ", 12, 24},
        {"By", "1 2 3 4 5 ", 6 + 5 * 4, 0},  // the sixth row has nothing left to number
        {"B1", "1 2 3 4 5 6 7 8 9 0 ", 10 + 10 * 2, 0},
        {"BK", "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 18 19 20 21 22 23 24 25 26 27 28 29 30 31 ", 7 + 31, 0},
        {"Be", "A B C D E F G H I,J K L M N O P,Q R S SCH ST T ", 19, 0},  // the last line is off the sheet
        {"BX", "Dez. Nov. Okt. Sept. Aug. Juli Juni Mai April März Febr. Jan. ", 5 + 12, 0}};
    for (const auto& row : cases) {
        const auto marks = marks_of(row.code);
        EXPECT_EQ(labels_of(marks), row.labels) << row.code;
        EXPECT_EQ(count(marks, Kind::line), row.lines) << row.code;
        EXPECT_EQ(count(marks, Kind::box), row.boxes) << row.code;
    }
    const RegisterMark first = marks_of("BF").front();
    EXPECT_EQ(first.top, 4.9);
    EXPECT_EQ(first.from, 181);
}

TEST(RegisterDivision, OtherSheetsFollowTheUser)
{
    EXPECT_TRUE(marks_of("BR").empty());
    EXPECT_EQ(marks_of("BR", {.tabs = 5}).size(), 5u);
    struct {
        RegisterDivision division;
        const char* last;
    } cases[] = {{{.tabs = 15, .numbers = true}, "15"},
                 {{.tabs = 12, .letters = true}, "Jan."},
                 {{.tabs = 20, .letters = true}, "X-Z"},
                 {{.tabs = 24, .letters = true}, "X-Z"},
                 {{.tabs = 31, .letters = true}, "X-Z"}};  // tabs beyond the alphabet have no label
    for (const auto& row : cases) {
        const std::string labels = labels_of(marks_of("iv", row.division));
        EXPECT_TRUE(labels.ends_with(std::string(row.last) + " ")) << row.division.tabs << ": " << labels;
    }
    EXPECT_NE(labels_of(marks_of("iv", {.tabs = 20, .letters = true})),
              labels_of(marks_of("iv", {.tabs = 20, .style = true, .letters = true})));
}
