#include <gtest/gtest.h>

#include <algorithm>

#include "kits/tables/tables.h"
#include "samples.h"
#include "support/files.h"
#include "support/foreign_text.h"
#include "support/paths.h"

// Small tables of other programs. Beside each stands what its own program shows in the cells, where two programs were
// asked and differ a star.
using Texts = std::vector<std::string>;

static std::vector<Texts> parts_of(const std::string& text)
{
    std::vector<Texts> rows(1, Texts(1));
    for (const char letter : text)
        if (letter == '\n')
            rows.push_back(Texts(1));
        else if (letter == '\t')
            rows.back().emplace_back();
        else if (letter != '\r')
            rows.back().back() += letter;
    rows.pop_back();
    return rows;
}

class TableOfOthers : public testing::TestWithParam<const char*> {};

TEST_P(TableOfOthers, ShowsWhatItsOwnProgramShows)
{
    const std::string path = sample("shown\\" + std::string(GetParam()));
    const Bytes file = *read_file(app_set_extension(path, ".txt"));
    const std::vector<Texts> shown = parts_of(take_text_file(std::string(file.begin(), file.end())));
    std::vector<Texts> read;
    int missing_results = 0;
    if (has_extension(path, ".dbf")) {
        const auto table = dbf_get_rows(path);
        ASSERT_TRUE(table);
        read = table->records;
        read.insert(read.begin(), table->fields);
    } else {
        const auto table = Tablora_GetDB(path, Tablora_gettabelle(path).at(0), false);
        ASSERT_TRUE(table);
        read = table->records;
        missing_results = table->missing_results;
    }
    ASSERT_EQ(read.size(), shown.size());
    int left_empty = 0;
    for (size_t row = 0; row < shown.size(); ++row)
        for (size_t column = 0; column < read[row].size(); ++column) {
            const std::string expected = column < shown[row].size() ? shown[row][column] : "";
            const bool is_left_empty = missing_results > 0 && read[row][column].empty() && !expected.empty();
            left_empty += is_left_empty;
            EXPECT_TRUE(is_left_empty || expected == "*" || read[row][column] == expected)
                << read[row][column] << " is not " << expected << " in row " << row << ": " << shown[row].back();
        }
    EXPECT_EQ(left_empty, missing_results) << "what stays empty is told";
}

INSTANTIATE_TEST_SUITE_P(Tables, TableOfOthers,
                         testing::Values("formate-xlwt.xls", "anreden-xlwt.xls", "anreden-calc.xls", "preise-perl.xls",
                                         "preise-poi.xls", "preise-gnumeric.xls", "helfer-calc.xls",
                                         "einnahme-calc.xls", "nummern-calc.xls", "haltbar-calc.xls",
                                         "geschuetzt-calc.xls", "geschuetzt-poi.xls", "fox-python.dbf",
                                         "dos-python.dbf", "notiz-perl.dbf", "utf8-calc.dbf", "windows-calc.dbf"),
                         [](const auto& info) {
                             std::string name = info.param;
                             std::ranges::replace_if(
                                 name, [](char c) { return !isalnum(c); }, '_');
                             return name;
                         });

// Calc does not store what they give.
TEST(TableOfCalc, HasTheResultsOfFormulasThatMakeLinesAndNumbers)
{
    for (const std::string name : {"einnahme-calc", "nummern-calc"}) {
        const auto table = Tablora_GetDB(sample("shown\\" + name + ".xls"), name, 1);
        ASSERT_TRUE(table);
        EXPECT_EQ(table->missing_results, 0) << name;
    }
}
