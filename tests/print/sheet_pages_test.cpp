#include <gtest/gtest.h>

#include <functional>
#include <regex>

#include "barcode/series.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/text_box_layout.h"
#include "print/adjustment_table.h"
#include "print/feed_adjustment.h"
#include "print/job_grid.h"
#include "print/page_check.h"
#include "print/picked_pages.h"
#include "print/sheet_pages.h"
#include "print/sheet_picker.h"
#include "program.h"
#include "render/sheet_picture.h"
#include "sample_sheet.h"
#include "support/files.h"
#include "support/paths.h"

// ---- Pages of a series

static SheetFormat sheet_of_4()
{
    SheetFormat format = sheet_of_65();
    format.columns = format.rows = 2;
    return format;
}

static void add_series(Document& document, int first_label, int count, const std::string& prefix = "")
{
    document.current_label = first_label;
    ElementRecord number = text_at(1, 1, prefix + "1");
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.prefix = prefix, number.source = "1";
    number.series_count = static_cast<int16_t>(count), number.series_step = 1;
    number.link_number = ser_free_link_number(document);
    document.elements().push_back(number);
    ser_spread_series(document, static_cast<int>(document.elements().size()) - 1);
}

static Document series_from(int first_label, int count, const SheetFormat& format = sheet_of_4())
{
    Document document = doc_new_on_format(format, 1);
    add_series(document, first_label, count);
    return document;
}

// "1 2 3 4 | 5 6": what the labels of each page say
static std::string numbers(const Document& document)
{
    std::string text;
    for (int page = 0; page < prt_count_pages(document); ++page) {
        text += page > 0 ? "| " : "";
        for (const LabelPosition& label : prt_compose_page(document, page).labels)
            for (const ElementRecord& element : label.elements)
                text += element.text + " ";
    }
    return text;
}

TEST(SheetPages, NoNumberOfASeriesIsLostOrDoubled)
{
    EXPECT_EQ(numbers(series_from(0, 4)), "1 2 3 4 ");
    EXPECT_EQ(numbers(series_from(0, 5)), "1 2 3 4 | 5 ");
    EXPECT_EQ(numbers(series_from(1, 7)), "1 2 3 | 4 5 6 | 7 ");
    EXPECT_EQ(numbers(series_from(3, 2)), "1 | 2 ");
    Document with_gap = series_from(0, 8);
    with_gap.labels[1].elements.clear();
    EXPECT_EQ(numbers(with_gap), "1 3 4 | 5 6 7 8 ");
    Document with_shorter = series_from(0, 8);
    ElementRecord shorter = with_shorter.elements()[0];
    shorter.link_number = 2, shorter.series_count = 4;
    with_shorter.elements().push_back(shorter);
    ser_spread_series(with_shorter, 1);
    EXPECT_EQ(numbers(with_shorter), "1 1 2 2 3 3 4 4 | 5  6  7  8  ");
    Document with_last_deleted = series_from(0, 4);
    ser_clear_labels(with_last_deleted, {false, true, false, true});
    EXPECT_EQ(numbers(with_last_deleted), "1 3 ");
    Document with_another = series_from(0, 2);
    ElementRecord longer = with_another.elements()[0];
    ElementRecord& other = with_another.labels[2].elements.emplace_back(longer);
    other.link_number = 2, other.text = other.source = "71", other.series_count = 1;
    longer.series_count = 5;
    ser_spread_changed_series(with_another, longer);
    EXPECT_EQ(numbers(with_another), "1 2 71 3 | 4 5 ");
}

// Its labels say t 1 1, t 2 2 and so on: a text and two series.
TEST(SheetPages, WhatIsDoneToASingleLabelIsNotThereAgainOnTheNextSheet)
{
    const struct {
        std::function<void(Elements&)> change;  // of the second label
        const char* pages;
    } cases[] = {
        {[](Elements& label) { label.clear(); }, "t 1 1 t 3 3 t 4 4 | t 5 5 t 6 6 t 7 7 t 8 8 "},
        {[](Elements& label) { label.pop_back(); }, "t 1 1 t 2 t 3 3 t 4 4 | t 5 5 t 6 6 t 7 7 t 8 8 "},
        {[](Elements& label) { label.resize(1); }, "t 1 1 t t 3 3 t 4 4 | t 5 5 t 6 6 t 7 7 t 8 8 "},
        {[](Elements& label) { label = {text_at(1, 1, "own")}; }, "t 1 1 own t 3 3 t 4 4 | t 5 5 t 6 6 t 7 7 t 8 8 "},
        {[](Elements& label) { label[0].text = "own"; }, "t 1 1 own 2 2 t 3 3 t 4 4 | t 5 5 t 6 6 t 7 7 t 8 8 "}};
    for (const auto& [change, pages] : cases) {
        Document document = series_from(0, 8);
        for (LabelPosition& label : document.labels) {
            label.elements.insert(label.elements.begin(), text_at(9, 1, "t"));
            label.elements.push_back(label.elements.back());
            label.elements.back().link_number = 2;
        }
        change(document.labels[1].elements);
        EXPECT_EQ(numbers(document), pages);
        std::string stored;  // labels of the same sheet that are printed one by one
        for (const JobRow& row : prt_job_rows(document))
            for (const std::string& text : row.texts)
                stored += text + " ";
        EXPECT_EQ(stored, std::regex_replace(std::string(pages), std::regex("\\| "), ""));
    }
}

// The sheet has 4 columns. Each case gives what stands on its labels beside the number, and then on those of the next.
TEST(SheetPages, WhatAFewLabelsHaveStaysOnTheFirstSheetUnlessItIsAColumn)
{
    const std::pair<const char*, const char*> cases[] = {
        {"ww.. .... .... ....", ".... .... .... ...."}, {"wwww .... .... ....", ".... .... .... ...."},
        {"g... g... g... g...", "g... g... g... g..."}, {"xw.. g... g... g...", "g... g... g... g..."},
        {"gggg .... gggg ....", "gggg .... gggg ...."}, {"aaaa abbb bbbc cccc", "aaaa abbb bbbc cccc"}};
    SheetFormat format = sheet_of_4();
    format.columns = format.rows = 4;
    for (const auto& [first, next] : cases) {
        Document document = series_from(0, 32, format);
        std::string beside = first, found;
        std::erase(beside, ' ');
        for (size_t label = 0; label < beside.size(); ++label)
            if (beside[label] != '.')
                document.labels[label].elements.push_back(text_at(9, 1, std::string(1, beside[label])));
        for (const LabelPosition& label : prt_compose_page(document, 1).labels) {
            found += found.size() % 5 == 4 ? " " : "";
            found += label.elements.size() > 1 ? label.elements[1].text : ".";
        }
        EXPECT_EQ(found, next) << first;
    }
}

TEST(SheetPages, NameTextsThatLieOverOthersUntilTheyArePrintedSo)
{
    const auto found = [](const Document& document) {
        std::string texts;
        for (const Misfit& misfit : prt_document_pages(document, "").compose(0).misfits)
            texts += std::to_string(misfit.label + 1) + ": " + misfit.element + "; ";
        return texts;
    };
    const auto add_to_all = [](Document& document, ElementRecord text) {
        text.origin = 7;
        for (LabelPosition& label : document.labels)
            label.elements.push_back(text);
    };
    const auto move = [](Document document, std::vector<int> labels) {
        for (const int label : labels)
            document.labels[label].elements[0].top = document.labels[label].elements[1].top;
        return document;
    };
    Document document = series_from(0, 2);
    add_series(document, 2, 2, "B");
    add_to_all(document, text_at(1, 6, "Rosa"));
    EXPECT_EQ(found(document), "");
    EXPECT_EQ(found(move(document, {2, 3})), "3: B1 + Rosa; 4: B2 + Rosa; ");
    document = move(document, {0, 1, 2, 3});
    EXPECT_EQ(found(document), "1: 1 + Rosa; 2: 2 + Rosa; 3: B1 + Rosa; 4: B2 + Rosa; ");
    Answers user;
    user.buttons = {IDCANCEL, IDOK};
    const SheetPages pages = prt_document_pages(document, "");
    EXPECT_FALSE(prt_may_print(nullptr, pages, {}));
    EXPECT_TRUE(prt_may_print(nullptr, pages, {}));
    EXPECT_EQ(found(document), "") << "they are meant so";

    document = series_from(0, 4);
    add_series(document, 0, 4);
    EXPECT_EQ(found(document), "") << "a shadow";
    add_series(document, 0, 4, "B");
    EXPECT_NE(found(document).find("4: 4 + B4; "), std::string::npos);
}

TEST(SheetPages, ADiscThatStaysEmptyNeedsNoStrip)
{
    SheetFormat discs = sheet_of_4();
    discs.code = "CC", discs.columns = 1;
    Document document = series_from(0, 3, discs);
    document.parts[0] = document.parts[3] = {text_at(1, 1, "a")};  // one beside each disc
    EXPECT_FALSE(prt_compose_page(document, 0).parts[3].empty());
    EXPECT_FALSE(prt_compose_page(document, 1).parts[0].empty());
    EXPECT_TRUE(prt_compose_page(document, 1).parts[3].empty());
    document.labels[1].elements.clear();  // a strip for another case, on each sheet
    EXPECT_FALSE(prt_compose_page(document, 1).parts[3].empty());
}

TEST(SheetPages, CentredTextsOfPartsLieInTheMiddleOfTheirPart)
{
    SheetFormat discs = sheet_of_4();
    discs.code = "CC", discs.columns = 1;
    Document document = series_from(0, 2, discs);
    ElementRecord title = text_at(1, 1, "a");
    title.set_state(state_centred, true);
    document.parts[0] = {title};
    Document page = prt_compose_page(document, 0);
    page.current_part = 0;
    const View units = geo_unit_view(page);
    const RECT box = geo_get_element_box({page, units}, page.elements().at(0));
    EXPECT_NEAR(box.left + box.right, units.label_width_px, 1);
}

TEST(SheetPages, NumbersOfEachLengthAreCentred)
{
    Document document = series_from(0, 12);
    for (LabelPosition& label : document.labels)
        for (ElementRecord& element : label.elements)
            element.set_state(state_centred, true);
    const View units = geo_unit_view(document);
    for (const int page : {0, 2})
        for (const LabelPosition& label : prt_compose_page(document, page).labels) {
            const RECT box = geo_get_element_box({document, units}, label.elements.at(0));
            EXPECT_NEAR(box.left + box.right, units.label_width_px, 1) << label.elements[0].text;
        }
}

// ---- Picking labels

TEST(SheetPicker, ABackgroundAloneIsPrintedOnTheEditedLabel)
{
    Document document = doc_new_on_format(sheet_of_4(), 1);
    document.current_label = 2;
    EXPECT_FALSE(SheetPicker(document).is_any_picked());
    document.background.kind = LabelBackground::picture;
    EXPECT_EQ(SheetPicker(document).labels(), (std::vector<bool>{false, false, true, false}));
    document.labels[0].elements = {text_at(2, 2, "a")};
    EXPECT_EQ(SheetPicker(document).labels(), (std::vector<bool>{true, false, false, false}));
}

TEST(SheetPicker, ACoverSheetIsPrintedWhenOnlyItsRowsAre)
{
    constexpr bool free_layout = true, own_layout = false;
    for (const bool is_free : {free_layout, own_layout}) {
        SheetFormat format = single_sheet(210, 297, DMPAPER_A4);
        format.group = format_group_register;
        Document document = doc_new_on_format(format, 1);
        document.division.tabs = is_free ? 12 : -1;
        EXPECT_FALSE(SheetPicker(document).is_any_picked());
        document.division.printed = true;
        EXPECT_TRUE(SheetPicker(document).is_any_picked());
    }
}

TEST(SheetPicker, ClicksPickLabelsRowsAndColumns)
{
    Document document = numbered_sheet(sheet_of_4(), "n");
    document.labels[3].elements.clear();
    SheetPicker picker(document);
    picker.fit_into({0, 0, 218, 305});  // a pixel is a millimetre, the paper begins at 8, 8
    const auto picked = [&] {
        std::string text;
        for (const bool label : picker.labels())
            text += label ? 'x' : '-';
        return text;
    };
    EXPECT_EQ(picked(), "xxx-");
    EXPECT_TRUE(picker.click({20, 25}));  // first label
    EXPECT_EQ(picked(), "-xx-");
    EXPECT_TRUE(picker.click({3, 8 + 21}));  // beside the first row: all, then none
    EXPECT_EQ(picked(), "xxx-");
    EXPECT_TRUE(picker.click({3, 8 + 21}));
    EXPECT_EQ(picked(), "--x-");
    EXPECT_TRUE(picker.click({8 + 24, 3}));  // above the first column
    EXPECT_EQ(picked(), "x-x-");
    EXPECT_FALSE(picker.click({8 + 60, 8 + 40}));  // an empty label
    EXPECT_TRUE(picker.click({150, 200}));         // paper
    EXPECT_EQ(picked(), "x-x-");
    picker.pick_all(false);
    EXPECT_FALSE(picker.is_any_picked());
}

// Else the user prints another label than the one that he sees at this place beside his work surface.
TEST(SheetPicker, ATurnedSheetLiesAsOnTheWorkSurface)
{
    const struct {
        int orientation;
        RECT area;  // a pixel is a millimetre
        POINT third_label, first_row, first_column;
    } cases[] = {{90, {0, 0, 322, 218}, {8 + 297 - 38, 8 + 12}, {8 + 297 - 21, 3}, {3, 8 + 24}},
                 {180, {0, 0, 218, 322}, {8 + 210 - 12, 8 + 297 - 38}, {3, 8 + 297 - 21}, {8 + 210 - 24, 3}},
                 {270, {0, 0, 322, 218}, {25 + 38, 8 + 210 - 12}, {25 + 21, 3}, {20, 8 + 210 - 24}}};
    for (const auto& [orientation, area, third_label, first_row, first_column] : cases) {
        Document document = numbered_sheet(sheet_of_4(), "n");
        document.orientation = orientation;
        SheetPicker picker(document);
        picker.fit_into(area);
        picker.click(third_label);
        EXPECT_EQ(picker.labels(), (std::vector<bool>{true, true, false, true})) << orientation;
        picker.click(first_row);
        EXPECT_EQ(picker.labels(), (std::vector<bool>{false, false, false, true})) << orientation;
        picker.click(first_column);
        EXPECT_EQ(picker.labels(), (std::vector<bool>{true, false, true, true})) << orientation;
    }
}

TEST(SheetPicker, ASingleLabelGoesWhereTheFirstClickSays)
{
    Document document = doc_new_on_format(sheet_of_4(), 1);
    document.labels[0].elements = {text_at(2, 2, "a")};
    SheetPicker picker(document);
    picker.fit_into({0, 0, 218, 305});  // a pixel is a millimetre, the paper begins at 8, 8
    picker.click({8 + 60, 25});
    EXPECT_EQ(picker.labels(), (std::vector<bool>{false, true, false, false}));
    picker.click({20, 25});  // a second one
    EXPECT_EQ(picker.labels(), (std::vector<bool>{true, true, false, false}));
}

// The third disc reaches into the corners of the boxes around the others.
TEST(SheetPicker, ASingleDiscTakesItsStripAlong)
{
    SheetFormat discs = sheet_of_65();
    discs.code = "CC", discs.columns = 1, discs.rows = 2, discs.label_width = discs.label_height = 117;
    discs.left_offset = 56, discs.top_offset = 15, discs.pitch_y = 133;
    Document document = doc_new_on_format(discs, 1);
    document.labels[0].elements = document.parts[0] = {text_at(2, 2, "a")};
    SheetPicker picker(document);
    picker.fit_into({0, 0, 218, 305});
    picker.click({8 + 90, 8 + 170});  // not on its own place
    EXPECT_EQ(picker.parts(), (std::vector<bool>{false, false, false, true, false, false}));

    document.parts[3] = {text_at(2, 2, "b")};  // of the other disc, which has nothing else
    EXPECT_EQ(SheetPicker(document).single_label(), -1);
}

TEST(SheetPicker, TheFirstOfASeriesThatGoesOnIsNotAlone)
{
    Document document = doc_new_on_format(sheet_of_4(), 1);
    ElementRecord& number = document.labels[3].elements.emplace_back(text_at(2, 2, "1"));
    EXPECT_EQ(SheetPicker(document).single_label(), 3);
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.source = "1", number.series_count = 6, number.series_step = 1;
    EXPECT_EQ(SheetPicker(document).single_label(), -1);
}

TEST(SheetPicker, NumbersMoveOnWithoutTheLabelsThatHaveNoneAnyMore)
{
    const POINT places[] = {{20, 25}, {60, 25}, {20, 46}, {60, 46}};
    const struct {
        const char* last_text;
        std::vector<int> left_out;
        const char* printed;
    } cases[] = {{"t", {0, 1}, ". . t1 t2 "},
                 {"t", {0, 1, 3}, ". . t1 . | t2 . . . "},
                 {"other", {0, 1}, ". . t1 t2 | other . . . "},
                 {"other", {0, 3}, ". t1 t2 . | other . . . "},
                 {"", {0, 1}, ". . t1 t2 "},
                 {"", {0, 2}, ". t1 . . | t2 . . . "}};  // used from the end
    for (const auto& [last_text, left_out, printed] : cases) {
        Document document = series_from(0, 2);
        for (size_t label = 0; label < 4; ++label)
            if (const std::string text = label < 3 ? "t" : last_text; !text.empty())
                document.labels[label].elements.insert(document.labels[label].elements.begin(), text_at(9, 1, text));
        SheetPicker picker(document);
        picker.fit_into({0, 0, 218, 305});  // a pixel is a millimetre, the paper begins at 8, 8
        for (const int label : left_out)
            picker.click(places[label]);
        EXPECT_EQ(laid_out(prt_run_pages(prt_run_on_free_places(document, "", picker))), printed);
    }
}

TEST(SheetPicker, OnlyNumbersOfSeriesThatArePickedAreWanted)
{
    struct Series {
        int first_label, count;
    };
    const struct {
        Series a, b;
        int first_picked;
        std::vector<std::string> left_out;
        const char* moved_on;
        int sheets, sheets_when_moved_up;
    } cases[] = {{{0, 3}, {3, 3}, 3, {}, ". . . b1 b2 b3 ", 1, 0},
                 {{3, 3}, {0, 9}, 3, {}, ". . . a1 a2 a3 ", 1, 0},
                 {{0, 3}, {3, 3}, 4, {"b1"}, ". . . . b1 b2 | b3 . . . . . ", 1, 0},
                 {{0, 3}, {3, 3}, 2, {"a1", "a2"}, ". . a1 a2 a3 b1 | b2 b3 . . . . ", 1, 0},
                 {{0, 4}, {2, 4}, 4, {"a1", "a2", "a3", "a4"}, ". . . . a1 a2 | a3b1 a4b2 b3 b4 . . ", 1, 0},
                 {{0, 3}, {3, 9}, 3, {}, ". . . b1 b2 b3 | b4 b5 b6 b7 b8 b9 ", 3, 2}};
    for (const auto& [a, b, first_picked, left_out, moved_on, sheets, sheets_when_moved_up] : cases) {
        SCOPED_TRACE(moved_on);
        SheetFormat format = sheet_of_4();
        format.rows = 3;
        Document document = doc_new_on_format(format, 1);
        add_series(document, a.first_label, a.count, "a");
        add_series(document, b.first_label, b.count, "b");
        SheetPicker picker(document);
        picker.fit_into({0, 0, 218, 305});  // a pixel is a millimetre, the paper begins at 8, 8
        for (int label = 0; label < first_picked; ++label)
            picker.click({20 + 40 * (label % 2), 25 + 21 * (label / 2)});
        document = prt_with_picked_series(document, picker);
        EXPECT_EQ(prt_numbers_left_out(document, picker), left_out);
        EXPECT_EQ(laid_out(prt_run_pages(prt_run_on_free_places(document, "", picker))), moved_on);
        EXPECT_EQ(prt_count_pages(document), sheets);
        EXPECT_EQ(prt_sheets_when_moved_up(document, picker), sheets_when_moved_up);
    }
}

TEST(SheetPicker, EachDiscIsPickedAlone)
{
    SheetFormat discs = sheet_of_65();
    discs.code = "C1", discs.shape_code = 35;
    discs.columns = 1, discs.rows = 3;
    discs.label_width = discs.label_height = 117;
    discs.left_offset = 5, discs.top_offset = 6, discs.pitch_x = 83, discs.pitch_y = 168;
    const Document document = numbered_sheet(discs, "n");
    SheetPicker picker(document);
    picker.fit_into({0, 0, 218, 305});  // a pixel is a millimetre, the paper begins at 8, 8
    EXPECT_TRUE(picker.click({8 + 110, 8 + 118}));
    EXPECT_EQ(picker.labels(), (std::vector<bool>{true, true, false}));
    EXPECT_TRUE(picker.click({8 + 60, 8 + 60}));
    EXPECT_EQ(picker.labels(), (std::vector<bool>{false, true, false}));
}

// ---- Adjustments in their files

TEST(Adjustments, EachPrinterHasItsOffsetAndFeedFile)
{
    const TestFolder folder;
    const std::string long_name(80, 'x');
    ASSERT_TRUE(prt_save_printer_adjustment("Büro", {4.2, 5}));
    ASSERT_TRUE(prt_save_printer_adjustment(long_name, {1, 2}));
    ASSERT_TRUE(prt_save_printer_adjustment(long_name, {-1, 2.5}));  // the same printer again
    EXPECT_EQ(read_file(folder / "zordrgb.lib")->size(), 2 + 2 * 95u);

    const auto office = prt_lookup_printer_adjustment("Büro");
    ASSERT_TRUE(office);
    EXPECT_FLOAT_EQ(office->offset.x, 4.2);
    EXPECT_EQ(office->feed_file, "ZORVERRGB0.lib");
    EXPECT_FLOAT_EQ(prt_lookup_printer_adjustment(long_name)->offset.x, -1);
    EXPECT_FALSE(prt_lookup_printer_adjustment("büro"));
}

TEST(Adjustments, StayKnownWhileTheServerIsAway)
{
    const TestFolder folder;
    const SheetFormat format = sheet_of_65();
    ASSERT_TRUE(prt_save_printer_adjustment("Büro", {4, 5}));
    ASSERT_TRUE(prt_save_feed_adjustment("Büro", format, {{1, 2}, {3, 4}}));
    ASSERT_TRUE(prt_find_feed_adjustment("Büro", format));

    const std::string server = app_get_folder(folders.program), away = server + "-weg";
    ASSERT_TRUE(MoveFileA(server.c_str(), away.c_str()));
    const auto offset = prt_lookup_printer_adjustment("Büro");
    const auto feed = prt_find_feed_adjustment("Büro", format);
    EXPECT_FALSE(prt_save_printer_adjustment("Büro", {7, 7})) << "what was seen must not come back as a new file";
    ASSERT_TRUE(MoveFileA(away.c_str(), server.c_str()));
    ASSERT_TRUE(offset && feed);
    EXPECT_EQ(offset->offset.x, 4);
    EXPECT_EQ(feed->first.x, 1);

    ASSERT_TRUE(DeleteFileA((folder / "zordrgb.lib").c_str()));
    EXPECT_FALSE(prt_lookup_printer_adjustment("Büro")) << "deleted, not out of reach";
}

TEST(Adjustments, CutFileGivesItsWholeRecords)
{
    const TestFolder folder;
    prt_save_printer_adjustment("A", {1, 1});
    prt_save_printer_adjustment("B", {2, 2});  // stands in front
    Bytes file = *read_file(folder / "zordrgb.lib");
    file.pop_back();
    write_file(folder / "zordrgb.lib", file);
    EXPECT_TRUE(prt_lookup_printer_adjustment("B"));
    EXPECT_FALSE(prt_lookup_printer_adjustment("A"));
}

TEST(Adjustments, FeedIsKeptByCodeOrByNameOfAnOwnFormat)
{
    const TestFolder folder;
    SheetFormat standard = sheet_of_65(), own = standard;
    own.code = own_format_code, own.name = "Müllers Etikett";
    EXPECT_FALSE(prt_save_feed_adjustment("Büro", standard, {}));  // the printer comes first
    prt_save_printer_adjustment("Büro", {4, 5});
    ASSERT_TRUE(prt_save_feed_adjustment("Büro", standard, {.first = {1, 2}, .last = {3, 4}}));
    ASSERT_TRUE(prt_save_feed_adjustment("Büro", own, {.first = {-1, 0}}));
    EXPECT_EQ(read_file(folder / "ZORVERRGB0.lib")->size(), 2 + 30u);
    EXPECT_EQ(read_file(folder / "eZORVERRGB0.lib")->size(), 4 + 4 + 93u);
    EXPECT_EQ(prt_find_feed_adjustment("Büro", standard)->last.y, 4);
    EXPECT_EQ(prt_find_feed_adjustment("Büro", own)->first.x, -1);
    own.name = "Meiers Etikett";
    EXPECT_FALSE(prt_find_feed_adjustment("Büro", own));
}

TEST(Adjustments, StripsMoveLikeTheDiscNextToThem)
{
    struct {
        const char* code;
        int rows;
        double left, top, pitch;
        std::vector<int> discs;  // next to each strip
    } const sheets[] = {
        {"uI", 2, 46.5, 16, 149, {0, 0, 0, 0, 0, 0, 1, 1, 1, 1, 1, 1}},
        {"CD", 3, 3, 8, 152, {0, 2, 1}},  // the third disc lies between the others
    };
    for (const auto& sheet : sheets) {
        SCOPED_TRACE(sheet.code);
        SheetFormat discs;
        discs.code = sheet.code, discs.columns = 1, discs.rows = sheet.rows;
        discs.label_width = discs.label_height = discs.pitch_x = 117, discs.pitch_y = sheet.pitch;
        discs.left_offset = sheet.left, discs.top_offset = sheet.top;
        const SheetFormat fitted = prt_fit_to_feed(discs, FeedAdjustment{.first = {1, -2}, .last = {0, 1.5}});
        const SheetView before;
        SheetView adjusted;
        adjusted.part_shifts = prt_part_shifts(discs, fitted);
        ASSERT_EQ(sheet.discs.size(), adjusted.part_shifts.size());
        for (int strip = 0; strip < static_cast<int>(sheet.discs.size()); ++strip) {
            const int disc = sheet.discs[strip];
            const double moved = ovl_get_label_position(fitted, disc).y - ovl_get_label_position(discs, disc).y;
            EXPECT_NEAR(moved, adjusted.part_shifts[strip].y, 0.6) << strip;
            const RECT from = ovl_get_part_rect(before, discs, strip), to = ovl_get_part_rect(adjusted, fitted, strip);
            EXPECT_EQ(1, to.left - from.left) << strip;
        }
    }
}

TEST(Adjustments, TheLastLabelMovesWhereverItLies)
{
    const struct {
        const char* code;
        int columns, rows;
    } sheets[] = {{"xx", 5, 13}, {"C1", 1, 3}, {"Cb", 1, 2}};  // a grid, three discs, two that are staggered
    for (const auto& [code, columns, rows] : sheets) {
        SheetFormat format = sheet_of_65();
        format.code = code, format.columns = columns, format.rows = rows;
        const SheetFormat fitted = prt_fit_to_feed(format, FeedAdjustment{.first = {1, -2}, .last = {0.5, 3}});
        const int last = format.label_count() - 1;
        const PointMm before = ovl_get_label_position(format, last), after = ovl_get_label_position(fitted, last);
        EXPECT_NEAR(after.x - before.x, 1.5, 1e-9) << code;
        EXPECT_NEAR(after.y - before.y, 1, 1e-9) << code;
    }
}

TEST(Adjustments, OneColumnHasNoLastLabelToMoveAcross)
{
    SheetFormat format = sheet_of_65();
    format.columns = 1;
    const SheetFormat fitted = prt_fit_to_feed(format, FeedAdjustment{.first = {1, 1}, .last = {5, 12}});
    EXPECT_EQ(fitted.pitch_x, format.pitch_x);
    EXPECT_DOUBLE_EQ(fitted.pitch_y, format.pitch_y + 1);
}

TEST(SheetPages, NameTheLinesForWhichATextBoxIsTooLow)
{
    Document sheet = doc_new_on_format(sheet_of_65(), 1);
    ElementRecord box = text_at(2, 2, "");
    box.kind = ElementKind::text_box, box.sub_kind = box_wraps;
    box.box_width = 100, box.source = "Zutaten:\r\nHonig\r\nNüsse";
    for (const int height : {60, 30}) {  // three lines, two
        box.box_height = height;
        sheet.elements() = {box};
        const std::vector<Misfit> misfits = prt_document_pages(sheet, "").compose(0).misfits;
        ASSERT_EQ(misfits.size(), height < 60) << height;
        if (!misfits.empty()) {
            EXPECT_EQ(misfits[0].lack, Lack::lines);
            EXPECT_EQ(misfits[0].element, "Nüsse");
        }
    }
}
