#include "print/label_run.h"

#include <gtest/gtest.h>

#include "barcode/series.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "print/partial_print_dialog.h"
#include "print/run_files.h"
#include "sample_sheet.h"

static ElementRecord running_number(int first, int count)
{
    ElementRecord number = text_at(1, 1, std::to_string(first));
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.source = number.text, number.series_count = static_cast<int16_t>(count), number.series_step = 1;
    number.link_number = 1;
    return number;
}

static RunDesign design(Elements elements)
{
    RunDesign design = {doc_new_on_format(sheet_of_65(), 1)};
    design.document.labels.resize(1);
    design.document.labels[0].elements = std::move(elements);
    return design;
}

static LabelRun letters(std::vector<int> copies)
{
    LabelRun run;
    run.format = sheet_of_65();
    run.format.columns = run.format.rows = 2;
    run.copies = std::move(copies);
    run.front = [](int label) { return design({text_at(1, 1, std::string(1, static_cast<char>('a' + label)))}); };
    return run;
}

TEST(LabelRun, CopiesFollowEachOtherOverTheSheets)
{
    LabelRun run = letters({1, 6, 0, 2});
    EXPECT_EQ(laid_out(prt_run_pages(run)), "a b b b | b b b d | d . . . ");
    run.taken.assign(3, true);
    EXPECT_EQ(laid_out(prt_run_pages(run)), ". . . a | b b b b | b b d d ");
    EXPECT_EQ(laid_out(prt_run_pages(run, {1, 2})), "b b b b | b b d d ");  // alone they are the same
    EXPECT_EQ(prt_count_sheets(letters({0})), 0);
}

TEST(LabelRun, EachBackLiesBehindItsOwnFront)
{
    LabelRun run = letters({3, 2, 4});
    run.taken.assign(2, true);
    run.back = [](int label) -> std::optional<RunDesign> {
        if (label == 1)
            return std::nullopt;
        return design({text_at(1, 1, std::string(1, static_cast<char>('A' + label)))});
    };
    EXPECT_EQ(laid_out(prt_run_pages(run)),
              ". . a a | back . . A A | a b b c | back A . . C | c c c . | back C C C . ");
}

TEST(LabelRun, BacksAreReadWhenTheCardIsTurnedLikeAPage)
{
    struct Case {
        int front, back, turned_by;
        size_t parts = 0;  // with them the sheet was turned to write on one, such as the strips of discs
    };
    for (const Case& c : {Case{0, 0, 0}, Case{90, 90, 180}, Case{270, 270, 180}, Case{90, 270, 0}, Case{0, 90, 0},
                          Case{90, 90, 0, 2}}) {
        LabelRun run = letters({1});
        const auto side = [&](int orientation) {
            RunDesign made = design({text_at(10, 20, "Danke")});
            made.document.orientation = orientation;
            made.document.parts.resize(c.parts);
            made.document.background.kind = LabelBackground::picture;
            made.designed = made.document;
            return made;
        };
        run.front = [=](int) { return side(c.front); };
        run.back = [=](int) { return side(c.back); };
        const PaperSide page = prt_run_pages(run).compose(1);
        const Document& sheet = page.sheets.at(0);
        EXPECT_TRUE(page.misfits.empty()) << "the user has laid the text over the edge";
        const ElementRecord& text = sheet.labels[0].elements.at(0);
        const View units = geo_unit_view(sheet);
        const ElementRecord designed = text_at(10, 20, "Danke");
        const bool is_turned = c.turned_by != 0;
        EXPECT_EQ(text.angle, c.turned_by) << c.front << ' ' << c.back;
        EXPECT_EQ(text.left, is_turned ? units.label_width_px - designed.left : designed.left);
        EXPECT_EQ(text.top, is_turned ? units.label_height_px - designed.top : designed.top);
        EXPECT_EQ(sheet.background.angle, c.turned_by);
    }
}

TEST(LabelRun, ABackWithoutLabelsHasItsCutMarks)
{
    LabelRun run = letters({1});
    run.back = [](int) { return std::nullopt; };
    EXPECT_EQ(prt_run_pages(run).compose(1).sheets.size(), 1u);
}

TEST(LabelRun, TextsThatAreKeptCentredLieInTheMiddle)
{
    LabelRun run = letters({1});
    run.front = [](int) {
        ElementRecord text = text_at(1, 1, "Mitte");
        text.set_state(state_centred, true);
        return design({text});
    };
    const Document sheet = prt_run_pages(run).compose(0).sheets.at(0);
    const View units = geo_unit_view(sheet);
    const RECT box = geo_get_element_box({sheet, units}, sheet.labels[0].elements[0]);
    EXPECT_NEAR(box.left + box.right, units.label_width_px, 1);
}

TEST(LabelRun, SeriesCountOnOverAllCopies)
{
    LabelRun run = letters({2, 1, 2});
    run.front = [](int) { return design({running_number(8, 4)}); };
    EXPECT_EQ(laid_out(prt_run_pages(run)), "8 8 8 8 | 8 . . . ");
    run.counts_on = true;
    EXPECT_EQ(laid_out(prt_run_pages(run)), "8 9 10 11 | . . . . ");  // the series ends after four
    run.copies = {1, 1};
    run.back = run.front;
    EXPECT_EQ(laid_out(prt_run_pages(run)), "8 9 . . | back 8 9 . . ");
}

TEST(LabelRun, LabelsKeepTheBackgroundOfTheirDocument)
{
    LabelRun run = letters({1, 1, 1});
    run.front = [front = run.front](int label) {
        auto made = front(label);
        made->document.background.color = label == 1 ? RGB(255, 0, 0) : RGB(0, 255, 0);
        return made;
    };
    const PaperSide page = prt_run_pages(run).compose(0);
    ASSERT_EQ(page.sheets.size(), 2u);
    EXPECT_EQ(page.sheets[0].background.color, RGB(0, 255, 0));
    EXPECT_TRUE(page.sheets[0].labels[1].elements.empty());
    EXPECT_EQ(page.sheets[0].labels[2].elements.size(), 1u);
    EXPECT_EQ(page.sheets[1].labels[1].elements.size(), 1u);
}

TEST(LabelRun, ABackgroundAloneIsPrintedOnEachOfItsPlaces)
{
    LabelRun run = letters({2, 1, 1});
    run.front = [front = run.front](int label) {
        auto made = front(label);
        made->document.background.kind = LabelBackground::colour;
        if (label != 1)
            made->document.labels[0].elements.clear();
        return made;
    };
    std::string printed;
    for (const Document& sheet : prt_run_pages(run).compose(0).sheets)
        for (int place = 0; place < 4; ++place)
            if (doc_is_printed(sheet, place))
                printed += std::to_string(place);
    EXPECT_EQ(printed, "0123");
}

// Two discs on a sheet, each with six strips beside it. "1:a | 7:b": what the strips of each page say
struct DiscRun : testing::Test {
    DiscRun()
    {
        run = letters({1, 1, 1});
        run.format.code = "uI", run.format.columns = 1;
    }
    std::string strips()
    {
        const SheetPages pages = prt_run_pages(run);
        std::string text;
        for (int page = 0; page < pages.count; ++page) {
            text += page > 0 ? "| " : "";
            for (const Document& sheet : pages.compose(page).sheets)
                for (size_t part = 0; part < sheet.parts.size(); ++part)
                    for (const ElementRecord& element : sheet.parts[part])
                        text += std::to_string(part) + ":" + element.text + " ";
        }
        return text;
    }
    LabelRun run;
};

TEST_F(DiscRun, DiscsTakeTheirStripsAlong)
{
    run.front = [front = run.front, format = run.format](int label) {
        auto made = front(label);
        made->document.format = format;
        made->document.background.color = label == 1 ? 1 : 0;
        made->document.parts.resize(12);
        made->document.parts[1] = made->document.labels[0].elements;
        return made;
    };
    EXPECT_EQ(strips(), "1:a 7:b | 1:c ");
    run.taken.assign(1, true);
    EXPECT_EQ(strips(), "7:a | 1:b 7:c ");
}

TEST_F(DiscRun, WhatTheSheetHasOnceIsPrintedOnceHoweverManyDesignsHaveIt)
{
    run.format.code = "CD", run.format.rows = 3;
    run.front = [front = run.front, format = run.format](int label) {
        auto made = front(label);
        made->document.format = format;
        made->document.background.color = label;
        made->document.parts = {{text_at(1, 1, "Film")}};
        return made;
    };
    EXPECT_EQ(strips(), "0:Film ");
}

TEST_F(DiscRun, StripsOfAStoredSheetStayWithTheirDisc)
{
    Document file = doc_new_on_format(run.format, 1);
    file.parts.resize(12);
    file.labels[0].elements = file.parts[1] = {text_at(1, 1, "a")};
    file.labels[1].elements = file.parts[8] = {text_at(6, 1, "b")};  // which sticks out of its strip
    run.front = [&](int label) { return prt_run_design(file, "", file.labels[1 - label].elements, 1 - label); };
    run.copies = {1, 1};
    EXPECT_EQ(strips(), "2:b 7:a ");
    EXPECT_TRUE(prt_run_pages(run).compose(0).misfits.empty());
    run.copies = {1};
    EXPECT_EQ(strips(), "2:b ");
}

// As on a sheet with one disc and strips for the cases of several
TEST_F(DiscRun, StripsBesideAnEmptyDiscArePrintedWhileItsPlaceIsFree)
{
    Document file = doc_new_on_format(run.format, 1);
    file.parts.resize(12);
    file.labels[0].elements = file.parts[1] = {text_at(1, 1, "a")};
    file.parts[8] = {text_at(1, 1, "b")};
    run.front = [&](int) { return prt_run_design(file, "", file.labels[0].elements, 0); };
    run.copies = {3};
    EXPECT_EQ(strips(), "1:a 7:a | 1:a 8:b ");
}

TEST_F(DiscRun, AFileThatIsGoneLeavesItsPlaceEmpty)
{
    Document file = doc_new_on_format(run.format, 1);
    file.labels.resize(1);
    file.parts.resize(12);
    file.parts[1] = {text_at(1, 1, "b")};
    run.front = [&](int label) { return RunDesign{label == 0 ? Document() : file}; };
    run.copies = {1, 1};
    EXPECT_EQ(strips(), "7:b ");
}

TEST(PartialPrint, NextRangeEndsWithTheRun)
{
    EXPECT_EQ(prt_next_range({1, 4}, 10), (SheetRange{5, 4}));
    EXPECT_EQ(prt_next_range({5, 4}, 10), (SheetRange{9, 2}));
    EXPECT_FALSE(prt_next_range({9, 2}, 10));
}
