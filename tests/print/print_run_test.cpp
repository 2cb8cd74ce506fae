#include <gtest/gtest.h>

#include <utility>

#include "barcode/series.h"
#include "kits/imaging/picture_file.h"
#include "print/adjustment_table.h"
#include "print/feed_adjustment.h"
#include "print/label_run.h"
#include "print/print_job.h"
#include "print/print_run.h"
#include "print_queue.h"
#include "program.h"
#include "sample_sheet.h"
#include "strings_main.h"
#include "support/clock.h"
#include "support/files.h"

constexpr double near_mm = 0.25;
constexpr double above_digits_mm =
    0.7;  // between the top of an 8 point text and that of its digits as PDF readers see it

struct PrintRun : testing::Test {
    TestFolder folder;
    Answers user;
    std::string word = unique_word();
    Printer printer = *prt_open_printer("Etikett");

    std::vector<PrintedPage> print(const Document& document, const PrintOptions& options = {})
    {
        EXPECT_TRUE(print_document(document, printer, options)) << user.last();
        return printed_pages(word);
    }

    // The text of a label lies where the sheet has it, moved by so much.
    void expect_text(const PrintedPage& page, const std::string& text, PointMm label, PointMm moved = {0, 0})
    {
        const PrintedWord* found = page.find(text);
        ASSERT_TRUE(found) << text;
        EXPECT_NEAR(found->left, label.x + 2 + moved.x, near_mm) << text;
        EXPECT_NEAR(found->top, label.y + 2 + above_digits_mm + moved.y, near_mm) << text;
    }
    void expect_labels(const PrintedPage& page, const SheetFormat& format, const std::vector<int>& labels)
    {
        EXPECT_EQ(page.words.size(), labels.size());
        for (const int label : labels)
            expect_text(page, word + std::to_string(label + 1), ovl_get_label_position(format, label));
    }
};

static std::vector<int> up_to(int count)
{
    std::vector<int> numbers(count);
    for (int i = 0; i < count; ++i)
        numbers[i] = i;
    return numbers;
}

TEST_F(PrintRun, FullSheetOf65)
{
    const SheetFormat format = sheet_of_65();
    const auto pages = print(numbered_sheet(format, word));
    ASSERT_EQ(pages.size(), 1u);
    EXPECT_NEAR(pages[0].width, 210, 0.5);
    EXPECT_NEAR(pages[0].height, 297, 0.5);
    expect_labels(pages[0], format, up_to(65));
}

// Drivers turn mirrored letters the wrong way; as outlines they are no words of the page.
TEST_F(PrintRun, MirroredTextsAreOutlinesWhateverTheirColours)
{
    for (const float arc_amount : {0.0F, 1.0F}) {
        word = unique_word();
        Document document = numbered_sheet(sheet_of_65(), word);
        document.labels.resize(1);
        ElementRecord mirrored = text_at(2, 10, "QQQ");
        mirrored.arc_amount = arc_amount, mirrored.arc_radius = mirrored.arc_extra = 20;
        mirrored.style_flags = style_mirrored;
        mirrored.set_state(state_char_colors, true);
        mirrored.char_colors.edit().fill(RGB(200, 0, 0));
        document.elements().push_back(mirrored);
        const auto pages = print(document);
        ASSERT_EQ(pages.size(), 1u);
        EXPECT_EQ(pages[0].words.size(), 1u) << arc_amount;
    }
}

TEST_F(PrintRun, FinerPrinterPrintsAtTheSamePlaces)
{
    printer.mode().dmPrintQuality = printer.mode().dmYResolution = 600;
    const SheetFormat format = sheet_of_65();
    ASSERT_TRUE(prt_set_paper(printer, format));
    const UniqueDc info(CreateICA("WINSPOOL", printer.name.c_str(), nullptr, &printer.mode()));
    EXPECT_EQ(GetDeviceCaps(info.get(), LOGPIXELSX), 600);
    const auto pages = print(numbered_sheet(format, word));
    ASSERT_EQ(pages.size(), 1u);
    expect_labels(pages[0], format, up_to(65));
}

// One of them was designed on a work surface that reaches 8 mm beyond the label.
TEST_F(PrintRun, LabelsOfDifferentWorkSurfacesLieAtTheirPlaces)
{
    const SheetFormat format = sheet_of_65();
    LabelRun run;
    run.format = format, run.copies = {1, 1};
    run.front = [&](int label) {
        Document design = doc_new_on_format(format, 1);
        design.labels.resize(1);
        design.format.surface_margin_x = design.format.surface_margin_y = label * 16;
        design.labels[0].elements = {text_at(2 + label * 8, 2 + label * 8, word + std::to_string(label + 1))};
        return RunDesign{design};
    };
    ASSERT_TRUE(prt_print_pages(nullptr, prt_run_pages(run), printer, {}));
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    expect_labels(pages[0], format, {0, 1});
}

// Makes the pages on which it goes on, and cannot be seen there.
static ElementRecord number_with_labels_to_come(int count)
{
    ElementRecord number = text_at(2, 10, "1");
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.source = "1", number.series_count = static_cast<int16_t>(count), number.series_step = 1;
    number.set_state(state_not_printed, true);
    return number;
}

TEST_F(PrintRun, ThreeLabelsOfAStartedSheetAndThenANewOne)
{
    const SheetFormat format = sheet_of_65();
    Document sheet = numbered_sheet(format, word);
    for (int label = 0; label < 65; ++label)
        sheet.labels[label].elements.push_back(number_with_labels_to_come(2 * 65 - label));
    PrintOptions options;
    options.sheet.labels.resize(65);
    for (const int label : {7, 30, 64})
        options.sheet.labels[label] = true;
    const auto pages = print(sheet, options);
    ASSERT_EQ(pages.size(), 2u);
    expect_labels(pages[0], format, {7, 30, 64});
    expect_labels(pages[1], format, up_to(65));
}

TEST_F(PrintRun, StripsThatAStartedSheetLacksAreOnTheNextOne)
{
    SheetFormat format = sheet_of_65();
    format.code = "uI";  // discs with strips beside them
    Document sheet = doc_new_on_format(format, 1);
    sheet.labels[0].elements = {text_at(2, 2, word + "1"), number_with_labels_to_come(2)};
    sheet.parts.resize(12);
    sheet.parts[1] = {text_at(1, 1, "CD")};
    PrintOptions options;
    options.sheet.parts.resize(12);
    const auto pages = print(sheet, options);
    ASSERT_EQ(pages.size(), 2u);
    EXPECT_FALSE(pages[0].find("CD"));
    EXPECT_TRUE(pages[1].find("CD"));
}

TEST_F(PrintRun, PictureOfTheLastLabelLiesWhereItBelongs)
{
    const SheetFormat format = sheet_of_65();
    ElementRecord picture = text_at(5, 4, "");
    picture.kind = ElementKind::picture;
    picture.bitmap = DibDraft(60, 30, 24).finish();                            // black
    picture.box_width = 236, picture.box_height = 118, picture.size_kept = 1;  // dots: 20 x 10 mm
    ElementRecord name = text_at(6, 5, word);
    name.font_height = -8, name.color = RGB(255, 255, 255);
    Document document = doc_new_on_format(format, 1);
    document.labels[64].elements = {picture, name};

    ASSERT_TRUE(print_document(document, printer));
    const PrintedInk ink = printed_ink(word);
    const PointMm corner = ovl_get_label_position(format, 64);
    EXPECT_NEAR(ink.left, corner.x + 5, near_mm);
    EXPECT_NEAR(ink.top, corner.y + 4, near_mm);
    EXPECT_NEAR(ink.width, 20, near_mm);
    EXPECT_NEAR(ink.height, 10, near_mm);
}

TEST_F(PrintRun, DescriptionLineStandsInTheMargin)
{
    SheetFormat format = sheet_of_65();
    format.rows = 10;  // 74 mm are left below
    Document document = numbered_sheet(format, "n");
    document.description.print_items[5] = 1;
    document.description.print_footer = true;
    ASSERT_TRUE(prt_print_pages(nullptr, prt_document_pages(document, prt_description_line(document, word + ".ds")),
                                printer, {}));
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    const PrintedWord* name = pages[0].find(word + ".ds");
    ASSERT_TRUE(name);
    EXPECT_NEAR(name->top, 297 - 74.3 / 2, 2);

    document.format.rows = 13;
    EXPECT_EQ(prt_description_line(document, word), "");  // no room
}

static ElementRecord series_at(double x_mm, double y_mm, const std::string& prefix, int count)
{
    ElementRecord element = text_at(x_mm, y_mm, prefix + "1");
    element.kind = ElementKind::running_number;
    element.sub_kind = sub_kind_number_as_text;
    element.prefix = prefix, element.source = "1";
    element.series_count = static_cast<int16_t>(count), element.series_step = 1, element.link_number = 1;
    return element;
}

TEST_F(PrintRun, SeriesGoesOnFromSheetToSheet)
{
    const SheetFormat format = sheet_of_65();
    constexpr int first_label = 5, numbers = 150;  // 60 on each sheet
    Document document = doc_new_on_format(format, 1);
    document.labels[0].elements = {text_at(2, 2, "once")};
    document.current_label = first_label;
    document.elements() = {series_at(2, 2, word + "n", numbers)};
    ser_spread_series(document, 0);

    const auto pages = print(document);
    ASSERT_EQ(pages.size(), 3u);
    EXPECT_TRUE(pages[0].find("once"));
    EXPECT_FALSE(pages[1].find("once"));
    for (int number = 1; number <= numbers; ++number)
        expect_text(pages[(number - 1) / 60], word + "n" + std::to_string(number),
                    ovl_get_label_position(format, first_label + (number - 1) % 60));
    EXPECT_EQ(pages[2].words.size(), 30u);
}

static SheetFormat labels_across(double width, double height)
{
    SheetFormat format = single_sheet(width, height, 0);
    format.columns = 3, format.rows = 4;
    format.label_width = format.pitch_x = width / 4, format.label_height = format.pitch_y = height / 5;
    format.left_offset = format.top_offset = 10;
    return format;
}

TEST_F(PrintRun, PaperFollowsTheSheet)
{
    constexpr int a5 = 11, user_defined = 256, continuous = -1;
    const struct {
        const char* printer;
        SheetFormat format;
        bool is_turned = false;  // the paper, whose page is seen as the sheet lies
    } sheets[] = {{"Etikett", single_sheet(148, 210, a5)},
                  {"Etikett", single_sheet(215.9, 279.4, DMPAPER_A4)},
                  {"Etikett", labels_across(297, 210), true},
                  {"Etikettenrolle", single_sheet(100, 50, user_defined)},
                  {"Etikettenrolle", single_sheet(100, 50, continuous)},
                  {"Etikettenrolle", single_sheet(50, 100, 0), true},    // designed upright
                  {"Etikettendrucker", single_sheet(89, 36, 0), true}};  // it lists its labels upright
    for (const auto& [name, format, is_turned] : sheets) {
        word = unique_word() + "x";
        printer = *prt_open_printer(name);
        const auto pages = print(numbered_sheet(format, word));
        ASSERT_EQ(pages.size(), 1u);
        EXPECT_NEAR(pages[0].width, is_turned ? format.sheet_height : format.sheet_width, 1);  // drivers round papers
        EXPECT_NEAR(pages[0].height, is_turned ? format.sheet_width : format.sheet_height, 1);
        expect_labels(pages[0], format, up_to(format.label_count()));
    }
}

// Its driver would take the size and print the corner that fits.
TEST_F(PrintRun, SheetsThatAreTooLargeForThePrinterAreRefused)
{
    const auto small = prt_open_printer("Kleindrucker");
    ASSERT_TRUE(small);
    EXPECT_FALSE(print_document(numbered_sheet(sheet_of_65(), word), *small));
    EXPECT_EQ(user.last(), ui_string(txt::das_gewaehlte_format_laesst_sich_an));
    for (const SIZE size : {SIZE{148, 210}, {100, 50}}) {
        Printer printer = *small;
        EXPECT_TRUE(prt_set_paper(printer, single_sheet(size.cx, size.cy, 0))) << size.cx;
    }
    Printer printer = *small;
    prt_set_test_paper(printer);
    EXPECT_EQ(printer.mode().dmPaperSize, DMPAPER_A5) << "to measure its offset on";
}

TEST_F(PrintRun, EnvelopesGoInWithTheirNarrowSideFirst)
{
    for (const SIZE size : {SIZE{220, 110}, {229, 162}, {250, 176}}) {
        word = unique_word();
        SheetFormat format = single_sheet(size.cx, size.cy, 0);
        format.group = format_group_own;
        PrintOptions options;
        options.envelope.turned = true;  // its top edge to the right
        const auto pages = print(numbered_sheet(format, word), options);
        ASSERT_EQ(pages.size(), 1u);
        EXPECT_NEAR(pages[0].width, size.cy, 1);
        EXPECT_NEAR(pages[0].height, size.cx, 1);
        const PrintedWord* text = pages[0].find(word + "1");
        ASSERT_TRUE(text);
        EXPECT_GT(text->left, size.cy - 12);
        EXPECT_NEAR(text->top, 2, 1);
    }
}

TEST_F(PrintRun, AdjustmentsMoveTheSheetAndSpreadItsLabels)
{
    const SheetFormat format = sheet_of_65();
    ASSERT_TRUE(prt_save_printer_adjustment("Etikett", {1.5, -2}));
    ASSERT_TRUE(prt_save_feed_adjustment("Etikett", format, {.first = {1, 0.5}, .last = {-0.8, 2.4}}));
    const auto pages = print(numbered_sheet(format, word));
    ASSERT_EQ(pages.size(), 1u);
    expect_text(pages[0], word + "1", ovl_get_label_position(format, 0), {1 - 1.5, 0.5 + 2});
    expect_text(pages[0], word + "65", ovl_get_label_position(format, 64), {1 - 0.8 - 1.5, 0.5 + 2.4 + 2});
}

TEST_F(PrintRun, PrinterThatDoesNotReachTheEdgesPrintsBothSidesAtTheirPlaces)
{
    printer = *prt_open_printer("Laserdrucker");
    EXPECT_GT(prt_printer_offset(printer.name).x, 4);
    const SheetFormat format = sheet_of_65();
    const SheetPages sides = {
        format, 2, [&](int page) { return PaperSide{.sheets = {numbered_sheet(format, word)}, .is_back = page == 1}; }};
    ASSERT_TRUE(prt_print_pages(nullptr, sides, printer, {})) << user.last();
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 2u);
    for (const int label : {0, 64}) {
        const std::string text = word + std::to_string(label + 1);
        const PointMm front = ovl_get_label_position(format, label);
        const PointMm back = {format.sheet_width - front.x - format.label_width, front.y};
        expect_text(pages[0], text, front);
        expect_text(pages[1], text, back);
    }
}

TEST_F(PrintRun, WhatWasMeasuredOnUprightPaperHoldsForSheetsAcross)
{
    printer = *prt_open_printer("Laserdrucker");
    const SheetFormat format = labels_across(297, 210);
    const PointMm told = prt_printer_offset(printer.name), label = ovl_get_label_position(format, 0);
    for (const PointMm moved : {PointMm{0, 0}, {2, 1}}) {  // to the right and down on the upright paper
        ASSERT_TRUE(prt_save_printer_adjustment(printer.name, {told.x - moved.x, told.y - moved.y}));
        prt_save_back_side_offset(printer.name, {told.x, told.y});
        word = unique_word() + "x";
        const auto compose = [&](int page) {
            return PaperSide{.sheets = {numbered_sheet(format, word)}, .is_back = page == 1};
        };
        ASSERT_TRUE(prt_print_pages(nullptr, {format, 2, compose}, printer, {})) << user.last();
        const auto pages = printed_pages(word);
        ASSERT_EQ(pages.size(), 2u);
        expect_text(pages[0], word + "1", label, {-moved.y, moved.x});
        expect_text(pages[1], word + "1", {format.sheet_width - label.x - format.label_width, label.y});
    }
}

TEST_F(PrintRun, WhatWasMeasuredOnPlainPaperHoldsForPapersWithOtherMargins)
{
    printer = *prt_open_printer("Laserdrucker");
    const PointMm told = prt_printer_offset(printer.name);
    ASSERT_TRUE(prt_save_printer_adjustment(printer.name, {told.x - 2, told.y - 1}));
    const SheetFormat a5 = single_sheet(148, 210, DMPAPER_A5);
    Printer with_a5 = printer;
    ASSERT_TRUE(prt_set_paper(with_a5, a5));
    EXPECT_GT(told.x, prt_printer_offset(printer.name, &with_a5.mode()).x + 3) << "no other margins";
    const auto pages = print(numbered_sheet(a5, word));
    ASSERT_EQ(pages.size(), 1u);
    expect_text(pages[0], word + "1", {0, 0}, {2, 1});
}

TEST_F(PrintRun, BackSidesFollowTheFrontUntilTheyAreAdjusted)
{
    ASSERT_TRUE(prt_save_printer_adjustment("Etikett", {4.5, 5}));
    EXPECT_EQ(prt_back_side_offset("Etikett").x, 4.5);
    EXPECT_EQ(prt_back_side_offset("Etikett").y, 5);
    prt_save_back_side_offset("Etikett", {0, 6});
    EXPECT_EQ(prt_back_side_offset("Etikett").x, 0);
    EXPECT_EQ(prt_back_side_offset("Etikett").y, 6);
}

// By its own settings the printer would print the second sheet on the back of the first.
TEST_F(PrintRun, OnlyBackSidesArePrintedOnTheBack)
{
    static std::string file;
    file = folder / "job.ps";
    const PrinterCalls real = g_printer_calls;
    g_printer_calls.start_document = [](HDC dc, const DOCINFOA* document) WINAPI {
        DOCINFOA to_file = *document;
        to_file.lpszOutput = file.c_str();
        return StartDocA(dc, &to_file);
    };
    printer = *prt_open_printer("Duplexdrucker");
    printer.mode().dmDuplex = DMDUP_VERTICAL;
    printer.mode().dmFields |= DM_DUPLEX;
    const SheetFormat format = sheet_of_65();
    for (const bool has_backs : {false, true}) {
        const auto compose = [&](int) { return PaperSide{{numbered_sheet(format, word)}}; };
        EXPECT_TRUE(prt_print_pages(nullptr, {format, 2, compose, has_backs}, printer, {}));
        const auto job = read_file(file);
        ASSERT_TRUE(job);
        const std::string commands(job->begin(), job->end());
        EXPECT_EQ(commands.find("/Duplex true") != std::string::npos, has_backs);
        EXPECT_EQ(commands.find("/Duplex false") != std::string::npos, !has_backs);
    }

    // A printer of one side: all backs after all fronts, also when the user has cancelled by mistake in between
    std::vector<int> order;
    const auto compose = [&](int page) {
        order.push_back(page);
        return PaperSide{{numbered_sheet(format, word)}};
    };
    user.buttons = {IDCANCEL};
    user.questions = {Answer::yes, Answer::no};
    EXPECT_TRUE(prt_print_pages(nullptr, {format, 4, compose, true}, *prt_open_printer("Etikett"), {}));
    EXPECT_EQ(std::vector(order.end() - 4, order.end()), (std::vector{0, 2, 1, 3}));  // after the check of all pages
    g_printer_calls = real;
}

// ---- What goes wrong

TEST_F(PrintRun, PrinterThatRefusesIsToldAndPrintsNothing)
{
    static int aborted, ended;
    const PrinterCalls real = g_printer_calls;
    const auto refuse = [](HDC) WINAPI { return 0; };
    const auto abort_counted = [](HDC dc) WINAPI { return ++aborted, AbortDoc(dc); };
    const auto end_counted = [](HDC dc) WINAPI { return ++ended, EndDoc(dc); };

    PrinterCalls refusals[4] = {real, real, real, real};
    refusals[0].start_document = [](HDC, const DOCINFOA*) WINAPI { return 0; };
    refusals[1].start_page = refuse;
    refusals[2].end_page = refuse;
    refusals[3].end_document = refuse;
    for (PrinterCalls& calls : refusals) {
        const auto number = &calls - refusals;
        calls.abort_document = abort_counted;
        if (number != 3)
            calls.end_document = end_counted;
        g_printer_calls = calls;
        aborted = ended = 0;
        user.told.clear();
        EXPECT_FALSE(print_document(numbered_sheet(sheet_of_65(), word), printer)) << number;
        EXPECT_EQ(user.last(), ui_string(txt::drucker_ist_nicht_bereit_bitte)) << number;
        EXPECT_EQ(ended, 0) << number;
        EXPECT_EQ(aborted, number == 1 || number == 2) << number;
    }
    g_printer_calls = real;
    EXPECT_TRUE(printed_pages(word, 3).empty());
}

TEST_F(PrintRun, UserWhoNamesNoFileForThePrinterHearsOfNoError)
{
    const PrinterCalls real = g_printer_calls;
    g_printer_calls.start_document = [](HDC, const DOCINFOA*) WINAPI { return SetLastError(ERROR_CANCELLED), -1; };
    EXPECT_FALSE(print_document(numbered_sheet(sheet_of_65(), word), printer));
    EXPECT_TRUE(user.told.empty()) << user.last();
    g_printer_calls = real;
}

TEST_F(PrintRun, SheetThatThePrinterDoesNotTakeIsRefused)
{
    EXPECT_FALSE(print_document(numbered_sheet(single_sheet(4000, 100, DMPAPER_A4), word), printer));
    EXPECT_EQ(user.last(), ui_string(txt::das_gewaehlte_format_laesst_sich_an));
}

TEST_F(PrintRun, PaperThatTheUserHasLeftToThePrinterMayBeTooSmall)
{
    ASSERT_TRUE(prt_set_paper(printer, single_sheet(148, 210, DMPAPER_A5)));
    PrintOptions options;
    options.paper_from_printer = true;
    user.buttons = {IDCANCEL};
    EXPECT_FALSE(print_document(numbered_sheet(sheet_of_65(), word), printer, options));
    EXPECT_TRUE(user.last().starts_with(ui_string(txt::papier_des_druckers_zu_klein))) << user.last();
    user.buttons = {IDOK, IDCANCEL};
    EXPECT_TRUE(print_document(numbered_sheet(sheet_of_65(), word), printer, options)) << user.last();
}

TEST_F(PrintRun, PrinterThatIsGoneIsTold)
{
    printer.name = "Weggenommen";
    EXPECT_FALSE(print_document(numbered_sheet(sheet_of_65(), word), printer));
    EXPECT_EQ(user.last(), ui_string(txt::drucker_ist_nicht_bereit_bitte));
}

// A colleague moves it. The question before the job has not named it.
TEST_F(PrintRun, PictureThatGoesWhileTheJobIsPrintedIsToldAndPrintsNothing)
{
    static std::string moved;
    moved = folder / "logo.bmp";
    ASSERT_EQ(save_picture_file(moved, DibDraft(2, 2, 24).finish(), PictureKind::bmp, 24), PictureError::none);
    ElementRecord picture, missed;
    picture.kind = missed.kind = ElementKind::picture;
    picture.source = moved, missed.source = folder / "fehlt.bmp";
    SheetPages pages = prt_document_pages(numbered_sheet(sheet_of_65(), word), "");
    pages.count = 3;
    pages.compose = [&, first = pages.compose](int number) {
        PaperSide page = first(0);
        picture.bitmap = load_picture_file(moved).dib;
        page.sheets[0].labels[number].elements = {number == 2 ? picture : missed};
        prt_complete_page(page);
        return page;
    };
    const PrinterCalls real = g_printer_calls;
    g_printer_calls.start_page = [](HDC dc) WINAPI { return DeleteFileA(moved.c_str()), StartPage(dc); };
    EXPECT_FALSE(prt_print_pages(nullptr, pages, printer, {}));
    g_printer_calls = real;
    ASSERT_EQ(user.told.size(), 2u);
    EXPECT_TRUE(user.told[0].find("fehlt.bmp") != std::string::npos) << user.told[0];
    EXPECT_EQ(user.told[1], "Diese Dateien fehlen oder sind beschädigt:\n" + moved);
    EXPECT_TRUE(printed_pages(word, 3).empty());
}

static void press_cancel()
{
    SendMessageA(FindWindowA("#32770", ui_string(txt::bitte_warten).c_str()), WM_COMMAND,
                 MAKEWPARAM(IDCANCEL, BN_CLICKED), 0);
}

// What is missing is printed later from the sheet on that the user is told.
TEST_F(PrintRun, CancelledJobTellsHowManySheetsAreDoneWhetherTheyHaveBacksOrNot)
{
    const SheetFormat format = sheet_of_65();
    static uint64_t now_ms = 0;
    const auto real_clock = std::exchange(clock_ms, [] { return now_ms += 500; });  // the window is there at once
    for (const char* name : {"Etikett", "Duplexdrucker"}) {
        int composed = 0;
        const auto compose = [&](int page) {
            if (++composed > 6 && page == 4)  // after the check of all pages
                press_cancel();
            return PaperSide{{numbered_sheet(format, word)}};
        };
        EXPECT_FALSE(prt_print_pages(nullptr, {format, 6, compose, true}, *prt_open_printer(name), {}));
        EXPECT_EQ(user.last(), fill_in(txt::druck_abgebrochen, {"2", "3"})) << name;
    }
    clock_ms = real_clock;
}

TEST_F(PrintRun, CancelInTheMiddleOfAPageLeavesNoHalfJob)
{
    const auto job = PrintJob::start(nullptr, printer);
    ASSERT_TRUE(job);
    const Document sheet = numbered_sheet(sheet_of_65(), word);
    int labels = 0;
    const auto draw = [&](HDC dc) {
        const bool whole = prt_draw_sheet(dc, sheet, prt_place_sheet(dc, sheet.format, {0, 0}), {}, View::printer, [&] {
            if (++labels == 30) {
                Sleep(400);  // until the window with the button is there
                job->go_on();
                press_cancel();
            }
            return job->go_on();
        });
        EXPECT_FALSE(whole);
    };
    EXPECT_FALSE(job->add_page(draw));
    EXPECT_EQ(labels, 30);
    EXPECT_FALSE(job->finish());
    EXPECT_EQ(user.told.size(), 1u) << "what was printed and what was not";
    EXPECT_TRUE(printed_pages(word, 3).empty());
}
