#include <gtest/gtest.h>

#include "print/print_run.h"
#include "print_queue.h"
#include "program.h"
#include "sample_sheet.h"

constexpr double near_mm = 0.25;
constexpr double above_digits_mm =
    0.7;  // between the top of an 8 point text and that of its digits as PDF readers see it

struct PrintRun : testing::Test {
    TestFolder folder;
    Answers user;
    std::string word = unique_word();
    Printer printer = *prt_open_printer("Etikett");

    // Each label of the page lies where its sheet has it, and no other is printed.
    void expect_labels(const PrintedPage& page, const SheetFormat& format, const std::vector<int>& labels)
    {
        EXPECT_EQ(page.words.size(), labels.size());
        for (const int label : labels) {
            const PrintedWord* found = page.find(word + std::to_string(label + 1));
            ASSERT_TRUE(found) << label;
            const PointMm corner = ovl_get_label_position(format, label);
            EXPECT_NEAR(found->left, corner.x + 2, near_mm) << label;
            EXPECT_NEAR(found->top, corner.y + 2 + above_digits_mm, near_mm) << label;
        }
    }
};

static std::vector<int> up_to(int count)
{
    std::vector<int> numbers(count);
    for (int i = 0; i < count; ++i)
        numbers[i] = i;
    return numbers;
}

TEST_F(PrintRun, FullSheet)
{
    const SheetFormat format = sheet_of_65();
    ASSERT_TRUE(prt_print_document(nullptr, numbered_sheet(format, word), printer, {}));
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    EXPECT_NEAR(pages[0].width, 210, 0.5);
    EXPECT_NEAR(pages[0].height, 297, 0.5);
    expect_labels(pages[0], format, up_to(65));
}

TEST_F(PrintRun, ThreeLabelsOfAStartedSheet)
{
    const SheetFormat format = sheet_of_65();
    PrintOptions options;
    options.sheet.labels.resize(65);
    for (const int label : {7, 30, 64})
        options.sheet.labels[label] = true;
    ASSERT_TRUE(prt_print_document(nullptr, numbered_sheet(format, word), printer, options));
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    expect_labels(pages[0], format, {7, 30, 64});
}
