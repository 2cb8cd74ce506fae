#include <gtest/gtest.h>

#include <ranges>
#include <tuple>

#include "barcode/series.h"
#include "kits/table/table.h"
#include "print/adjust_dialogs.h"
#include "print/adjustment_table.h"
#include "print/begun_sheet.h"
#include "print/check_sheets.h"
#include "print/even_labels.h"
#include "print/feed_adjustment.h"
#include "print/feed_wizard.h"
#include "print/label_run_dialog.h"
#include "print/paper_panel.h"
#include "print/print_dialog.h"
#include "print/print_preview.h"
#include "print/run_files.h"
#include "print_queue.h"
#include "program.h"
#include "sample_sheet.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "ui.h"
#include "ui/dialog_parts.h"
#include "ui/painted_control.h"

constexpr int id_copies = 1154, id_all = 1102, id_empty_place = 1106, id_same_numbers = 1107, id_whole_sheets = 1108,
              id_some_of_several = 1110, id_full_sheets = 1111, id_whole_sheets_of_several = 1109, id_sheet = 125,
              id_count = 213;

struct PrintDialogs : testing::Test {
    PrintDialogs() { prt_note_begun_sheet(document.format, 0); }  // by an earlier test
    ~PrintDialogs() override { prt_keep_program_printer(""); }
    void expect_alone_again(POINT place, const std::string& text) const;
    TestFolder folder;
    Answers user;
    std::string word = unique_word();
    Document document = numbered_sheet(sheet_of_65(), word);
};

static void click_sheet(HWND dialog, POINT place)  // pixels from the corner of the sheet's picture
{
    SendDlgItemMessageA(dialog, id_sheet, WM_LBUTTONDOWN, 0, MAKELPARAM(place.x, place.y));
}

// Picks what lies there on the sheet; that text is printed, nothing else and without questions.
void PrintDialogs::expect_alone_again(POINT place, const std::string& text) const
{
    UiScript script({press_button(id_all), [&](HWND dialog) {
                         click_sheet(dialog, place);
                         return press(dialog, IDOK), true;
                     }});
    prt_show_print_dialog(nullptr, document, "");
    EXPECT_TRUE(script.finished());
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    ASSERT_EQ(pages[0].words.size(), 1u);
    EXPECT_EQ(pages[0].words[0].text, text);
}

TEST_F(PrintDialogs, PrintsTheLabelsThatWerePickedOnTheChosenPrinter)
{
    UiScript script({[&](HWND dialog) {
                         press(dialog, id_all);
                         return true;
                     },
                     [](HWND) { return post_key(VK_RETURN), true; },  // nothing is picked
                     [&](HWND dialog) {
                         if (user.told.empty())
                             return false;
                         SendMessageA(GetFocus(), WM_KEYDOWN, VK_SPACE, 1);  // without a mouse
                         choose_printer(dialog, "Zweitdrucker");
                         ui_set_text(dialog, id_copies, "0");
                         press(dialog, IDOK);
                         return true;
                     },
                     [&](HWND dialog) {
                         if (user.told.size() < 2)
                             return false;
                         ui_set_text(dialog, id_copies, "1");
                         press(dialog, IDOK);
                         return true;
                     }});
    prt_show_print_dialog(nullptr, document, "");
    EXPECT_TRUE(script.finished());
    ASSERT_EQ(user.told.size(), 2u);
    EXPECT_EQ(user.told[0], ui_string(txt::bitte_markieren_sie_einen_aufkleber));
    EXPECT_EQ(user.told[1], ui_string(txt::zahl_ist_zu_klein));
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    ASSERT_EQ(pages[0].words.size(), 1u);
    EXPECT_EQ(pages[0].words[0].text, word + "1");
}

static bool is_shown(HWND dialog, int control)
{
    return (GetWindowLongPtrA(GetDlgItem(dialog, control), GWL_STYLE) & WS_VISIBLE) != 0;
}

TEST_F(PrintDialogs, AnotherPrinterPrintsAsManyCopies)
{
    UiScript script({[](HWND dialog) {
        ui_set_text(dialog, id_copies, "2");
        choose_printer(dialog, "Zweitdrucker");
        EXPECT_EQ(ui_get_text(dialog, id_copies), "2");
        EXPECT_TRUE(is_shown(dialog, id_full_sheets)) << "the hint on copies";
        return press(dialog, IDCANCEL), true;
    }});
    prt_show_print_dialog(nullptr, document, "");
    EXPECT_TRUE(script.finished());
}

TEST_F(PrintDialogs, TellsHowLabelsComeOnABegunSheetWhereNothingStands)
{
    for (const int label : {2, 5, 6, 7, 8, 9})
        document.labels[label].elements.clear();
    const auto is_told = [](HWND dialog) { return is_shown(dialog, id_empty_place); };
    UiScript script({[&](HWND dialog) {
        EXPECT_EQ(ui_get_text(dialog, id_count), "Aufkleber: 59");
        click_sheet(dialog, {8 + 15, 8 + 15});
        EXPECT_FALSE(is_told(dialog));
        EXPECT_EQ(ui_get_text(dialog, id_count), "Aufkleber: 58");
        click_sheet(dialog, {8 + 100, 8 + 15});
        EXPECT_TRUE(is_told(dialog));
        click_sheet(dialog, {8 + 15, 8 + 15});
        EXPECT_FALSE(is_told(dialog));
        click_sheet(dialog, {3, 8 + 49});  // beside the empty second row
        EXPECT_TRUE(is_told(dialog));
        SendMessageA(dialog, WM_COMMAND, id_all, 0);  // none
        return press(dialog, IDCANCEL), true;
    }});
    prt_show_print_dialog(nullptr, document, "");
    EXPECT_TRUE(script.finished());
}

static Document numbered_by_series(const std::string& word, int count, const SheetFormat& format = sheet_of_65(),
                                   int first = 0)
{
    ElementRecord number = text_at(2, 2, word + "1");
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.prefix = word, number.source = "1";
    number.series_count = static_cast<int16_t>(count), number.series_step = 1, number.link_number = 1;
    Document document = doc_new_on_format(format, 1);
    document.current_label = first;
    document.elements() = {number};
    ser_spread_series(document, 0);
    return document;
}

TEST_F(PrintDialogs, TellsThatDifferentLabelsKeepTheirPlacesWhileOnlySomeAreChosen)
{
    for (const bool is_series : {false, true}) {
        UiScript script({[&](HWND dialog) {
            const auto is_told = [=] { return is_shown(dialog, id_some_of_several); };
            EXPECT_FALSE(is_told());
            SendMessageA(dialog, WM_COMMAND, id_all, 0);
            EXPECT_FALSE(is_told());
            click_sheet(dialog, {8 + 15, 8 + 15});
            EXPECT_TRUE(is_told());
            EXPECT_EQ(ui_get_text(dialog, id_some_of_several).find(word + "1.") != std::string::npos, is_series)
                << "numbers that have moved on lie elsewhere on the paper";
            click_sheet(dialog, {8 + 60, 8 + 15});
            EXPECT_EQ(is_told(), !is_series) << "numbers can move up: a question offers it";
            SendMessageA(dialog, WM_COMMAND, id_all, 0);
            EXPECT_FALSE(is_told());
            SendMessageA(dialog, WM_COMMAND, id_all, 0);
            click_sheet(dialog, {8 + 205, 8 + 320});
            EXPECT_EQ(is_told(), !is_series) << "the series may begin on the last place";
            return press(dialog, IDCANCEL), true;
        }});
        prt_show_print_dialog(nullptr, is_series ? numbered_by_series(word, 65) : document, "");
        EXPECT_TRUE(script.finished());
    }
}

TEST_F(PrintDialogs, TellsWhatCopiesAreToThoseWhoMayWantMoreLabels)
{
    Document single = document;
    for (Elements& elements : single.labels | std::views::drop(1) | std::views::transform(&LabelPosition::elements))
        elements.clear();
    Document several = document;
    several.labels.back().elements.clear();
    SheetFormat large = sheet_of_65();
    large.columns = large.rows = 1;
    Document one_place = doc_new_on_format(large, 1);
    one_place.elements() = {text_at(2, 2, word)};
    const struct {
        Document sheet;
        int hint, after_all_or_none;
    } cases[] = {{numbered_by_series(word, 65), id_same_numbers, id_same_numbers},
                 {single, id_whole_sheets, id_full_sheets},
                 {several, id_whole_sheets_of_several, id_whole_sheets_of_several},
                 {document, id_full_sheets, id_whole_sheets_of_several},
                 {one_place, 0, 0}};
    for (const auto& [sheet, hint, after_all_or_none] : cases) {
        const auto expect_hint = [](HWND dialog, int expected) {
            for (const int control : {id_same_numbers, id_whole_sheets, id_whole_sheets_of_several, id_full_sheets})
                EXPECT_EQ(is_shown(dialog, control), control == expected);
        };
        UiScript script({[&](HWND dialog) {
            expect_hint(dialog, 0);
            ui_set_text(dialog, id_copies, "3");
            expect_hint(dialog, hint);
            SendMessageA(dialog, WM_COMMAND, id_all, 0);
            expect_hint(dialog, after_all_or_none);
            ui_set_text(dialog, id_copies, "1");
            expect_hint(dialog, 0);
            return press(dialog, IDCANCEL), true;
        }});
        prt_show_print_dialog(nullptr, sheet, "");
        EXPECT_TRUE(script.finished());
    }
    for (const int labels : {1, 65}) {
        LabelRun run;
        run.format = document.format;
        run.copies = {labels};
        run.front = [&](int) { return prt_run_design(document, "", document.elements()); };
        UiScript script({[&](HWND dialog) {
            ui_set_text(dialog, id_copies, "3");
            EXPECT_EQ(is_shown(dialog, id_whole_sheets), labels == 1);
            return press(dialog, IDCANCEL), true;
        }});
        prt_show_run_dialog(nullptr, run, RunOf::stored_labels);
        EXPECT_TRUE(script.finished());
    }
}

// Ten labels without a name came out, and nobody could see why.
TEST_F(PrintDialogs, TellsThatNothingComesFromTheTableYet)
{
    constexpr int id_lacks_fields = 1112;
    for (const char* table : {"", "Kunden.dbf"}) {
        document.database.path = table;
        UiScript script({[&](HWND dialog) {
            EXPECT_EQ(is_shown(dialog, id_lacks_fields), *table != '\0');
            return press(dialog, IDCANCEL), true;
        }});
        prt_show_print_dialog(nullptr, document, "");
        EXPECT_TRUE(script.finished());
    }
}

// Who asked for three copies because he wanted three labels clicked twice and had two.
TEST_F(PrintDialogs, WhoWantsCopiesClicksForMoreLabelsBesideTheFirst)
{
    for (size_t label = 1; label < document.labels.size(); ++label)
        document.labels[label].elements.clear();
    UiScript script({[](HWND dialog) {
        ui_set_text(dialog, id_copies, "3");
        EXPECT_EQ(ui_get_text(dialog, id_count), "3 Aufkleber\nauf 3 Bögen");
        click_sheet(dialog, {8 + 60, 8 + 15});
        click_sheet(dialog, {8 + 15, 8 + 40});
        EXPECT_EQ(ui_get_text(dialog, id_count), "9 Aufkleber\nauf 3 Bögen");
        ui_set_text(dialog, id_copies, "1");
        EXPECT_EQ(ui_get_text(dialog, id_count), "Aufkleber: 3");
        return press(dialog, IDOK), true;
    }});
    prt_show_print_dialog(nullptr, document, "");
    EXPECT_TRUE(script.finished());
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    EXPECT_EQ(pages[0].words.size(), 3u);
}

// Who wants to know whether his sheets suffice saw 89 records, but not that they are 231 labels.
TEST_F(PrintDialogs, TellsHowManyLabelsAndSheetsARunNeeds)
{
    document.format.columns = 1, document.format.rows = 2;
    LabelRun run;
    run.format = document.format;
    run.copies = {3, 1};
    run.front = [&](int) { return prt_run_design(document, "", document.elements()); };
    for (const auto& [what, records] : {std::pair(RunOf::records, "Datensätze: 2\n"), {RunOf::stored_labels, ""}}) {
        UiScript script({[&](HWND dialog) {
            EXPECT_EQ(ui_get_text(dialog, id_count), records + std::string("4 Aufkleber\nauf 2 Bögen"));
            click_sheet(dialog, {8 + 15, 8 + 30});  // the second label of the first sheet
            EXPECT_EQ(ui_get_text(dialog, id_count), records + std::string("4 Aufkleber\nauf 3 Bögen"));
            ui_set_text(dialog, id_copies, "2");
            EXPECT_EQ(ui_get_text(dialog, id_count), records + std::string("8 Aufkleber\nauf 6 Bögen"));
            return press(dialog, IDCANCEL), true;
        }});
        prt_show_run_dialog(nullptr, run, what);
        EXPECT_TRUE(script.finished());
    }
}

// What the dialog of runs says above the sheet
constexpr int id_first_label = 310;
static const std::string plain = "Erste zu bedruckende Karte/Aufkleber:";
static std::string free_from(const std::string& place)
{
    return "Erste Karte/Aufkleber (vorhin frei ab Nr. " + place + "):";
}

// Who prints his next labels, or had cancelled to change them, printed on the bare places of a used sheet.
TEST_F(PrintDialogs, TellsWhereTheSheetOfBeforeIsStillFree)
{
    LabelRun run;
    run.format = document.format;
    run.front = [&](int) { return prt_run_design(document, "", {text_at(2, 2, word)}); };
    const struct {
        bool chooses;
        int button;
        std::string told;
    } cases[] = {{true, IDOK, plain},
                 {true, IDCANCEL, free_from("3")},
                 {false, IDCANCEL, free_from("2")},
                 {false, IDOK, free_from("2")},
                 {false, IDCANCEL, free_from("5")}};
    for (const auto& [chooses, button, told] : cases) {
        run.copies.push_back(1);  // others may be chosen now
        UiScript script({[&](HWND dialog) {
            EXPECT_EQ(ui_get_text(dialog, id_first_label), told);
            if (chooses)
                click_sheet(dialog, {8 + 60, 8 + 15});
            return press(dialog, button), true;
        }});
        EXPECT_EQ(prt_show_run_dialog(nullptr, run, RunOf::records), button == IDOK);
        EXPECT_TRUE(script.finished());
    }
}

// His next records were printed over those labels.
TEST_F(PrintDialogs, LabelsThatWerePrintedOnTheBegunSheetMeanwhileAreNoLongerFree)
{
    LabelRun run;
    run.format = document.format;
    run.copies = {4};
    run.front = [&](int) { return prt_run_design(document, "", {text_at(2, 2, word)}); };
    const auto show_run = [&](const std::string& told, int button) {
        UiScript script({[&](HWND dialog) {
            EXPECT_EQ(ui_get_text(dialog, id_first_label), told);
            return press(dialog, button), true;
        }});
        prt_show_run_dialog(nullptr, run, RunOf::records);
    };
    const auto print_labels = [&](const std::vector<POINT>& places) {
        UiScript script({[&](HWND dialog) {
            if (!places.empty())
                press(dialog, id_all), handle_messages();
            for (const POINT place : places)
                click_sheet(dialog, place);
            return press(dialog, IDOK), true;
        }});
        prt_show_print_dialog(nullptr, document, "");
    };
    show_run(plain, IDOK);
    show_run(free_from("5"), IDCANCEL);
    print_labels({{8 + 195, 8 + 15}, {8 + 15, 8 + 40}, {8 + 60, 8 + 40}});
    show_run(free_from("8"), IDCANCEL);
    print_labels({});  // a new sheet, and all of it
    show_run(free_from("8"), IDCANCEL);
    print_labels({{8 + 205, 8 + 320}});
    show_run(plain, IDCANCEL);
}

TEST_F(PrintDialogs, OneLabelOfALongSeriesIsPrintedAgainWithoutQuestions)
{
    document = numbered_by_series(word, 150);
    expect_alone_again({8 + 60, 8 + 15}, word + "2");
}

TEST_F(PrintDialogs, ALabelBehindTheNumbersOfALongSeriesIsPrintedWithoutThem)
{
    document = numbered_by_series(word, 150);
    document.labels.back().elements = {text_at(2, 2, word + "Archiv")};
    expect_alone_again({8 + 205, 8 + 320}, word + "Archiv");
}

// Its numbers may be wanted on them.
TEST_F(PrintDialogs, LabelsThatAShorterSeriesHasLeftStillBelongToIt)
{
    document = numbered_by_series(word, 2);
    for (size_t label = 0; label < 4; ++label)
        document.labels[label].elements.push_back(text_at(2, 12, word + "Archiv"));
    user.questions = {Answer::yes};
    UiScript script({[&](HWND dialog) {
        for (const int place : {15, 60})
            click_sheet(dialog, {8 + place, 8 + 15});
        return press(dialog, IDOK), true;
    }});
    prt_show_print_dialog(nullptr, document, "");
    EXPECT_TRUE(script.finished());
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    EXPECT_TRUE(pages[0].find(word + "1") && pages[0].find(word + "2"));
}

TEST_F(PrintDialogs, AStripBesideNumberedDiscsIsPrintedAgainWithoutThem)
{
    SheetFormat discs = sheet_of_65();
    discs.code = "CC", discs.columns = 1, discs.rows = 2, discs.label_width = discs.label_height = 117;
    discs.left_offset = 56, discs.top_offset = 15, discs.pitch_y = 133;
    document = numbered_by_series(word, 6, discs);
    document.parts[0] = {text_at(2, 2, word + "Archiv")};
    expect_alone_again({8 + 25, 8 + 70}, word + "Archiv");
}

TEST_F(PrintDialogs, SomeLabelsOfALongSeriesCanBePrintedAgain)
{
    document = numbered_by_series(word, 150);
    // Two sheets, though one has room for all, but neither the numbers left out nor the other sheets; whoever cancels
    // finds all that he has chosen.
    user.questions = {Answer::no,     Answer::yes, Answer::cancel, Answer::yes, Answer::no,
                      Answer::cancel, Answer::yes, Answer::no,     Answer::no};
    UiScript script({press_button(id_all),
                     [&](HWND dialog) {
                         choose_printer(dialog, "Zweitdrucker");
                         ui_set_text(dialog, id_copies, "2");
                         click_sheet(dialog, {8 + 15, 8 + 15});
                         click_sheet(dialog, {8 + 60, 8 + 15});
                         EXPECT_EQ(ui_get_text(dialog, id_count), "Aufkleber: 2\nSeite 1 von 3");
                         return press(dialog, IDOK), true;
                     },
                     [&](HWND dialog) {
                         if (user.questions.size() > 8)
                             return false;
                         EXPECT_EQ(user.last(), fill_in(txt::mehr_boegen_als_noetig, {"2", "1"}));
                         return press(dialog, IDOK), true;
                     },
                     [&](HWND dialog) {
                         if (user.questions.size() > 6)
                             return false;
                         EXPECT_EQ(ui_get_text(dialog, id_copies), "2");
                         return press(dialog, IDOK), true;
                     },
                     [&](HWND dialog) { return user.questions.size() == 3 && (press(dialog, IDOK), true); }});
    prt_show_print_dialog(nullptr, document, "");
    EXPECT_TRUE(script.finished());
    EXPECT_TRUE(user.questions.empty());
    EXPECT_EQ(prt_program_printer_name(), "Zweitdrucker");
    const auto pages = printed_pages(word);  // of one job
    ASSERT_FALSE(pages.empty());
    ASSERT_EQ(pages[0].words.size(), 2u);
    EXPECT_TRUE(pages[0].find(word + "1") && pages[0].find(word + "2"));
}

TEST_F(PrintDialogs, AllNumbersOfASeriesFindRoomBehindUsedPlaces)
{
    constexpr int used = 3;
    for (const int numbers : {300, 60}) {  // 60 find room on the sheet that they end on
        document = numbered_by_series(word + "n", numbers);
        user.questions = {Answer::yes};
        UiScript script({[&](HWND dialog) {
            for (const int place : {15, 60, 100})
                click_sheet(dialog, {8 + place, 8 + 15});
            return press(dialog, IDOK), true;
        }});
        prt_show_print_dialog(nullptr, document, "");
        EXPECT_TRUE(script.finished());
        EXPECT_NE(user.last().find(word + "n3"), std::string::npos) << "the question names them";
        const auto pages = printed_pages(word);
        ASSERT_EQ(pages.size(), (numbers + used + 64) / 65);
        for (int number = 1; number <= numbers; ++number) {
            const int place = number - 1 + used;
            const PrintedWord* found = pages[place / 65].find(word + "n" + std::to_string(number));
            ASSERT_TRUE(found) << number;
            EXPECT_NEAR(found->left, ovl_get_label_position(document.format, place % 65).x + 2, 0.5) << number;
        }
    }
}

static const auto real_question = show_question;

// Used places are left out from the first on; who picks labels from none, or prints a sheet again, wants these.
TEST_F(PrintDialogs, EnterPrintsAllNumbersOnlyBehindUsedPlaces)
{
    using Clicks = std::vector<POINT>;
    const Clicks first_row = {{3, 8 + 24}}, second_row = {{3, 8 + 49}};
    const struct {
        const char* what;
        bool from_none;
        Clicks clicks;
        size_t printed;
    } cases[] = {{"the first row is used", false, first_row, 15},
                 {"the same again", false, first_row, 10},
                 {"two from none", true, {{8 + 15, 8 + 49}, {8 + 60, 8 + 49}}, 2},
                 {"the last row from none", true, {{3, 8 + 73}}, 5},
                 {"the middle was not wanted", false, second_row, 10}};
    SheetFormat format = sheet_of_65();
    format.rows = 3;
    document = numbered_by_series(word, 15, format);
    for (const auto& [what, from_none, clicks, printed] : cases) {
        SCOPED_TRACE(what);
        show_question = real_question;
        std::vector<UiScript::Step> steps = {
            [&](HWND dialog) {
                for (const POINT place : clicks)
                    click_sheet(dialog, place);
                return press(dialog, IDOK), true;
            },
            [](HWND dialog) { return !GetDlgItem(dialog, id_sheet) && (post_key(VK_RETURN), true); }};
        if (from_none)
            steps.insert(steps.begin(), press_button(id_all));
        UiScript script(steps);
        prt_show_print_dialog(nullptr, document, "");
        EXPECT_TRUE(script.finished());
        size_t words = 0;
        for (const PrintedPage& page : printed_pages(word))
            words += page.words.size();
        EXPECT_EQ(words, printed);
    }
}

// What was written on the first is meant for all; what stands on another or was copied to some is not. That is asked
// once.
TEST_F(PrintDialogs, EnterLeavesWhatSomeLabelsHaveThereUnlessItIsTheFirst)
{
    for (const auto& [labels, everywhere] : {std::pair(std::vector{0}, true), {{4}, false}, {{2, 5}, false}}) {
        document = numbered_by_series(word, 8);
        for (const int label : labels)
            document.labels[label].elements.push_back(text_at(2, 12, "für Kinder"));
        bool has_changed = false;
        const auto are_even = [&, &sheet = document] {
            return prt_are_labels_even(nullptr, sheet, "", false, [&](const SheetChange&) { has_changed = true; });
        };
        show_question = real_question;
        UiScript script({[](HWND) { return post_key(VK_RETURN), true; }});
        EXPECT_TRUE(are_even());
        EXPECT_TRUE(script.finished());
        EXPECT_EQ(has_changed, everywhere);
        EXPECT_TRUE(everywhere || are_even());
    }
}

// It cannot count along there. Whoever wants it so is told once.
TEST_F(PrintDialogs, TheNumberOfASeriesInATextBoxIsToldBeforePrinting)
{
    const std::string first = word + "1";
    const struct {
        std::string text;
        size_t labels;  // that have it
        bool is_told;
    } cases[] = {{"Anna Berger\r\nNr. " + first, 8, true},
                 {"Anna Berger\r\nNr. " + first + "18", 8, false},
                 {"Anna Berger\r\nNr. " + first, 1, false},
                 {"Anna Berger\r\nNr. " + word + "2", 8, false}};
    for (const auto& [text, labels, is_told] : cases) {
        document = numbered_by_series(word, 8);
        for (size_t label = 0; label < 8; ++label) {
            ElementRecord box = text_at(2, 12, "");
            box.kind = ElementKind::text_box, box.origin = 1;
            box.set_box_text(label < labels ? text : "Nr. " + word + std::to_string(label + 1));
            document.labels[label].elements.push_back(box);
        }
        const auto are_even = [&] {
            return prt_are_labels_even(nullptr, document, "", false, [](const SheetChange&) {});
        };
        const std::string warning = fill_in(txt::nummer_steht_in_textbox, {first});
        const auto times_told = [&] {
            return std::ranges::count_if(user.told, [&](const std::string& told) { return told.starts_with(warning); });
        };
        user.told.clear();
        user.buttons = {IDCANCEL, IDOK};
        EXPECT_EQ(are_even(), !is_told) << text;
        EXPECT_TRUE(are_even());
        EXPECT_TRUE(are_even());
        EXPECT_EQ(times_told(), is_told ? 2 : 0) << text;
    }
}

TEST_F(PrintDialogs, ANewLookOfOneNameIsAskedAboutOnceAndLeavesTheOthersTheirWords)
{
    constexpr COLORREF blue = RGB(0, 0, 255);
    for (const bool with_heading : {true, false})
        for (const Answer answer : {Answer::no, Answer::yes}) {
            document = doc_new_on_format(sheet_of_65(), 1);
            for (int label = 0; label < 5; ++label) {
                Elements& elements = document.labels[label].elements;
                elements = {text_at(2, 2, "Geschenk von"), text_at(2, 12, word + std::to_string(label))};
                elements[0].origin = 1, elements[1].origin = 2;
                if (label == 1)
                    elements[0].color = with_heading ? blue : 0, elements[1].color = blue + (answer == Answer::yes);
            }
            const Document before = document;
            user.told.clear();
            user.questions = {answer};
            for (int time = 0; time < 2; ++time)
                EXPECT_TRUE(prt_are_labels_even(nullptr, document, "", false,
                                                [&](const SheetChange& make_even) { make_even(document); }));
            ASSERT_EQ(user.told.size(), 1u);
            EXPECT_NE(user.told[0].find(fill_in(txt::in_anderer_farbe, {word + "1"})), std::string::npos)
                << user.told[0];
            Document expected = before;
            for (int label = 0; label < 5 && answer == Answer::yes; ++label)
                for (int line = 0; line < 2; ++line)
                    expected.labels[label].elements[line].color = before.labels[1].elements[line].color;
            EXPECT_EQ(document.labels, expected.labels);
        }
}

TEST_F(PrintDialogs, ASeriesBehindOneThatWasPrintedBeforeIsPrintedAlone)
{
    SheetFormat format = sheet_of_65();
    format.rows = 2;
    for (const int count : {5, 12}) {
        document = numbered_by_series(word + "old", 5, format);
        const Document other = numbered_by_series(word + "new", count, format, 5);
        for (size_t label = 5; label < 10; ++label) {
            document.labels[label] = other.labels[label];
            document.labels[label].elements[0].link_number = 2;
        }
        user.told.clear();
        UiScript script({[&](HWND dialog) {
            click_sheet(dialog, {3, 8 + 24});  // not the first row
            EXPECT_TRUE(is_shown(dialog, id_some_of_several));
            return press(dialog, IDOK), true;
        }});
        prt_show_print_dialog(nullptr, document, "");
        EXPECT_TRUE(script.finished());
        EXPECT_EQ(user.told.size(), count > 5 ? 1u : 0u) << "whether it fills the next sheets: " << user.last();
        const auto pages = printed_pages(word);
        ASSERT_EQ(pages.size(), count > 5 ? 2u : 1u);
        EXPECT_EQ(pages[0].words.size(), 5u);
        for (int number = 1; number <= count; ++number)
            EXPECT_TRUE(pages[number > 5].find(word + "new" + std::to_string(number))) << number;
    }
}

TEST_F(PrintDialogs, ASeriesThatBeginsFarDownNeedNotDoSoOnTheNextSheets)
{
    document = numbered_by_series(word + "n", 9, sheet_of_65(), 62);
    for (const auto& [answer, sheets] : {std::pair(Answer::yes, 2u), std::pair(Answer::no, 3u)}) {
        user.questions = {answer};
        UiScript script({press_button(IDOK)});
        prt_show_print_dialog(nullptr, document, "");
        EXPECT_TRUE(script.finished());
        const auto pages = printed_pages(word);
        ASSERT_EQ(pages.size(), sheets);
        EXPECT_EQ(pages[1].words.size(), answer == Answer::yes ? 6u : 3u);
    }
}

TEST_F(PrintDialogs, AFinishedLabelIsPrintedOnEachPlaceThatIsPicked)
{
    for (size_t label = 1; label < document.labels.size(); ++label)
        document.labels[label].elements.clear();
    UiScript script({[](HWND dialog) {
        click_sheet(dialog, {8 + 15, 8 + 15});  // not on its own place
        click_sheet(dialog, {8 + 60, 8 + 15});
        click_sheet(dialog, {8 + 15, 8 + 40});
        return press(dialog, IDOK), true;
    }});
    prt_show_print_dialog(nullptr, document, "");
    EXPECT_TRUE(script.finished());
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    ASSERT_EQ(pages[0].words.size(), 2u);
    const SheetFormat& format = document.format;
    EXPECT_NEAR(pages[0].words[0].left, format.left_offset + format.pitch_x + 2, 0.5);
    EXPECT_NEAR(pages[0].words[1].left, format.left_offset + 2, 0.5);
    EXPECT_NEAR(pages[0].words[1].top - pages[0].words[0].top, format.pitch_y, 0.5);
}

TEST_F(PrintDialogs, SheetsThatWerePrintedInPartsAreNotPrintedAgain)
{
    constexpr int id_part = 200, id_first = 500, id_count = 501;
    document.format.columns = 1, document.format.rows = 2;
    LabelRun run;
    run.format = document.format;
    run.copies.assign(5, 1);
    run.front = [&](int label) {
        return prt_run_design(document, "", {text_at(2, 2, word + "L" + std::to_string(label))});
    };
    user.questions = {Answer::yes, Answer::cancel, Answer::yes};
    UiScript script({press_button(id_part),
                     [](HWND dialog) {
                         if (!GetDlgItem(dialog, id_first))
                             return false;
                         ui_set_text(dialog, id_first, "3");
                         EXPECT_EQ(ui_get_text(dialog, id_count), "1");
                         ui_set_text(dialog, id_first, "2");
                         EXPECT_EQ(ui_get_text(dialog, id_count), "2");  // to the end again
                         ui_set_text(dialog, id_count, "1");
                         SendMessageA(dialog, WM_COMMAND, IDOK, 0);
                         SendMessageA(dialog, WM_COMMAND, IDOK, 0);  // as if it went on by itself
                         EXPECT_EQ(ui_get_text(dialog, id_first), "3");
                         return press(dialog, IDCANCEL), true;
                     },
                     [](HWND dialog) {
                         if (!GetDlgItem(dialog, id_part))
                             return false;
                         click_sheet(dialog, {8 + 15, 8 + 15});  // the first label, where it began already
                         return press(dialog, IDOK), true;
                     },
                     [&](HWND dialog) { return user.questions.size() == 1 && (press(dialog, IDOK), true); }});
    EXPECT_TRUE(prt_show_run_dialog(nullptr, run, RunOf::records));
    EXPECT_TRUE(script.finished());
    std::string printed;
    for (const std::string last : {"L3", "L4"})  // each in a job of its own
        for (const PrintedPage& page : printed_pages(word + last))
            for (const PrintedWord& label : page.words)
                printed += label.text.substr(word.size()) + " ";
    EXPECT_EQ(printed, "L2 L3 L0 L1 L4 ");
}

TEST_F(PrintDialogs, OnlySheetsThatWerePrintedAsTheyAreNowCountAsDone)
{
    constexpr int id_part = 200, id_left = 300, id_as_before = 302, id_first = 500, id_count = 501;
    document.format.columns = 1, document.format.rows = 2;
    LabelRun run;
    run.format = document.format;
    run.copies.assign(4, 1);
    run.front = [&](int) {
        RunDesign design = prt_run_design(document, "", {text_at(2, 2, word + std::string(60, 'W'))});
        design.designed.labels[0].elements = {text_at(2, 2, word)};  // so there is a question before each print
        return design;
    };
    run.taken = {true};
    prt_note_printed(run);
    run.taken = {};
    user.buttons = {IDCANCEL, IDOK, IDCANCEL};
    UiScript script({[](HWND dialog) {
                         click_sheet(dialog, {8 + 15, 8 + 15});
                         return press(dialog, id_part), true;
                     },
                     [&](HWND dialog) {
                         if (!GetDlgItem(dialog, id_first))
                             return false;
                         EXPECT_FALSE(is_shown(dialog, id_as_before)) << "the user has said where it begins";
                         ui_set_text(dialog, id_count, "1");
                         for (const char* left : {"noch 4", "noch 2"}) {  // cancelled, then printed
                             SendMessageA(dialog, WM_COMMAND, IDOK, 0);
                             EXPECT_EQ(ui_get_text(dialog, id_left), left);
                         }
                         EXPECT_TRUE(prt_taken_when_printed(run).empty());
                         return press(dialog, IDCANCEL), true;
                     },
                     [](HWND dialog) {
                         if (!GetDlgItem(dialog, id_part))
                             return false;
                         click_sheet(dialog, {8 + 15, 8 + 40});  // now other labels lie on the sheets
                         return press(dialog, IDOK), true;
                     },
                     [&](HWND dialog) { return user.buttons.empty() && (press(dialog, IDCANCEL), true); }});
    EXPECT_FALSE(prt_show_run_dialog(nullptr, run, RunOf::records));
    EXPECT_TRUE(script.finished());
    EXPECT_EQ(user.told.size(), 3u) << user.last();
    EXPECT_EQ(printed_pages(word).size(), 1u);
}

TEST_F(PrintDialogs, ASingleSheetBeginsWhereItIsShownAlsoWhenPartsOfItWereWanted)
{
    constexpr int id_part = 200;
    LabelRun run;
    run.format = document.format;
    run.copies = {1};
    run.front = [&](int) { return prt_run_design(document, "", {text_at(2, 2, word)}); };
    run.taken = {true};
    prt_note_printed(run);
    run.taken = {};
    UiScript script(
        {press_button(id_part), [&](HWND dialog) { return !user.told.empty() && (press(dialog, IDOK), true); }});
    EXPECT_TRUE(prt_show_run_dialog(nullptr, run, RunOf::records));
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    EXPECT_NEAR(pages[0].words.at(0).left, run.format.left_offset + 2, 0.5);
}

TEST_F(PrintDialogs, SheetsThatArePrintedAgainHoldTheSameLabelsAsBefore)
{
    constexpr int id_part = 200, id_first = 500, id_count = 501, id_as_before = 302;
    document.format.columns = 1, document.format.rows = 2;
    LabelRun run;
    run.format = document.format;
    run.copies.assign(4, 1);
    run.front = [&](int label) {
        return prt_run_design(document, "", {text_at(2, 2, word + "L" + std::to_string(label))});
    };
    run.taken = {true, false};  // L0 | L1 L2 | L3
    prt_note_printed(run);
    EXPECT_EQ(prt_taken_when_printed(run), std::vector<bool>{true});
    run.taken = {};
    user.questions = {Answer::no};
    UiScript script({press_button(id_part),
                     [](HWND dialog) {
                         if (!GetDlgItem(dialog, id_first))
                             return false;
                         EXPECT_TRUE(GetWindowLongA(GetDlgItem(dialog, id_as_before), GWL_STYLE) & WS_VISIBLE);
                         ui_set_text(dialog, id_first, "2");
                         ui_set_text(dialog, id_count, "1");
                         SendMessageA(dialog, WM_COMMAND, IDOK, 0);
                         return press(dialog, IDCANCEL), true;
                     },
                     [](HWND dialog) { return GetDlgItem(dialog, id_part) && (press(dialog, IDCANCEL), true); }});
    EXPECT_FALSE(prt_show_run_dialog(nullptr, run, RunOf::records));
    EXPECT_TRUE(script.finished());
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    ASSERT_EQ(pages[0].words.size(), 2u);
    EXPECT_EQ(pages[0].words[0].text, word + "L1");

    run.taken = {true};
    prt_note_printed(run);
    run.front = [&](int) { return prt_run_design(document, "Neu.ds", {text_at(2, 2, "right")}); };
    EXPECT_FALSE(prt_taken_when_printed(run).empty()) << "a text was corrected, and the label saved";
    run.copies.push_back(1);
    EXPECT_TRUE(prt_taken_when_printed(run).empty()) << "more labels than then";
    run.copies.pop_back();
    run.format.rows = 1;  // which has no place behind the used one
    EXPECT_TRUE(prt_taken_when_printed(run).empty());
}

TEST_F(PrintDialogs, CancelPrintsNothing)
{
    UiScript script({press_button(IDCANCEL)});
    prt_show_print_dialog(nullptr, document, "");
    EXPECT_TRUE(printed_pages(word, 2).empty());
}

TEST_F(PrintDialogs, PrintingTheLinesOfARegisterLeavesItsLabelsAsPicked)
{
    constexpr int id_lines = 334;
    document.format.group = format_group_register;
    document.division.tabs = 12;
    UiScript script({[](HWND dialog) {
        press(dialog, id_all);
        SendDlgItemMessageA(dialog, id_lines, BM_CLICK, 0, 0);
        press(dialog, IDOK);
        return press(dialog, IDCANCEL), true;
    }});
    prt_show_print_dialog(nullptr, document, "");
    EXPECT_EQ(user.last(), ui_string(txt::bitte_markieren_sie_einen_aufkleber));
}

TEST_F(PrintDialogs, LinesOfBinderSpinesAreThoseOfTheProductOrElseTheUsersOwn)
{
    constexpr int id_lines = 334;
    document.format.group = format_group_spine;
    document.format.label_width = 192;
    document.guide_variant = 0;  // as new labels for binders have it
    document.help_lines = {{.printed = true, .position = 10, .length = 20}};
    for (const FormatCode code : {"iv", "bP"}) {
        document.format.code = code;
        UiScript script({[=](HWND dialog) {
            EXPECT_EQ(ui_is_checked(dialog, id_lines), code == "iv") << code;
            return press(dialog, IDCANCEL), true;
        }});
        prt_show_print_dialog(nullptr, document, "");
        EXPECT_TRUE(script.finished());
    }
}

TEST_F(PrintDialogs, OtherWindowsNeedNotBePaintedAgain)
{
    HWND other = CreateWindowA("STATIC", "", WS_POPUP | WS_VISIBLE, 0, 0, 40, 40, nullptr, nullptr, nullptr, nullptr);
    int painted = 0;
    ui_set_painter(other, [&](HDC, const RECT&) { ++painted; });
    handle_messages();
    EXPECT_EQ(painted, 1);
    SheetFormat envelope = single_sheet(229, 162, DMPAPER_ENV_C5);
    envelope.group = format_group_envelope;
    for (const SheetFormat& format : {document.format, envelope}) {
        UiScript script({press_button(IDCANCEL)});
        prt_show_print_dialog(nullptr, numbered_sheet(format, word), "");
        EXPECT_TRUE(script.finished());
    }
    EXPECT_EQ(painted, 1);
    DestroyWindow(other);
}

TEST_F(PrintDialogs, EachJobBeginsWithOneCopy)
{
    for (const char* copies : {"3", "2"}) {
        UiScript script({[=](HWND dialog) {
            EXPECT_EQ(ui_get_text(dialog, id_copies), "1");
            ui_set_text(dialog, id_copies, copies);
            press(dialog, IDOK);
            return true;
        }});
        prt_show_print_dialog(nullptr, document, "");
        EXPECT_TRUE(script.finished());
    }
}

TEST_F(PrintDialogs, EnvelopesGoInAsTheLastOneThatWasPrinted)
{
    constexpr int id_turn = 123, id_middle = 129;
    SheetFormat format = single_sheet(229, 162, DMPAPER_ENV_C5);
    format.group = format_group_envelope;
    document = numbered_sheet(format, word);
    for (const int key : {VK_ESCAPE, VK_RETURN}) {
        UiScript script({[=](HWND dialog) {
            ui_focus(dialog, id_turn);
            press(dialog, id_turn);
            press(dialog, id_middle);
            return post_key(key), true;
        }});
        prt_show_print_dialog(nullptr, document, "");
        const EnvelopeFeed next = paper_panel_options(format).envelope;
        EXPECT_EQ(next.turned, key == VK_RETURN);
        EXPECT_EQ(next.placement, key == VK_RETURN ? SheetPlacement::centred : SheetPlacement::left);
    }
}

TEST_F(PrintDialogs, TellWhyASheetGetsNoCutMarks)
{
    constexpr int cut_marks = 333;
    for (const double margin_mm : {0.0, 10.0}) {
        Document document = doc_new_on_format(sheet_of_65(), 1);
        document.format.left_offset = static_cast<float>(margin_mm);
        std::string told;
        UiScript user({[&](HWND dialog) {
            RECT box;
            GetWindowRect(GetDlgItem(dialog, cut_marks), &box);
            MapWindowPoints(nullptr, dialog, reinterpret_cast<POINT*>(&box), 2);
            char text[256] = "";
            TTHITTESTINFOA place = {};
            place.hwnd = dialog, place.pt = {box.left + 5, box.top + 5};
            place.ti.cbSize = sizeof place.ti, place.ti.lpszText = text;
            if (SendMessageA(static_cast<HWND>(GetPropA(dialog, "tooltips")), TTM_HITTESTA, 0,
                             reinterpret_cast<LPARAM>(&place)))
                told = text;
            return press(dialog, IDCANCEL), true;
        }});
        prt_show_print_dialog(nullptr, document, "");
        constexpr size_t beginning = 40;  // tooltips show all of theirs but give no more than 80 letters away
        const std::string reason = ui_string(txt::schnittlinien_brauchen_rand);
        EXPECT_EQ(told.substr(0, beginning), margin_mm > 0 ? "" : reason.substr(0, beginning));
    }
}

// Their dialog has no box to switch them off. The sheets after them are cut like those before.
TEST_F(PrintDialogs, EnvelopesGetNoCutMarksFromTheSheetBefore)
{
    const SheetFormat labels = sheet_of_65();
    SheetFormat envelope = labels;
    envelope.group = format_group_envelope;
    PrintOptions wanted;
    wanted.sheet.cut_marks = true;
    paper_panel_keep(labels, wanted);
    const PrintOptions of_envelope = paper_panel_options(envelope);
    EXPECT_FALSE(of_envelope.sheet.cut_marks);
    paper_panel_keep(envelope, of_envelope);
    EXPECT_TRUE(paper_panel_options(labels).sheet.cut_marks);
    paper_panel_keep(labels, {});
}

TEST_F(PrintDialogs, ProgramKeepsThePrinterThatWasAdjusted)
{
    UiScript script({[](HWND dialog) {
                         choose_printer(dialog, "Zweitdrucker");
                         press(dialog, 1104);
                         return true;
                     },
                     [](HWND dialog) {
                         if (!GetDlgItem(dialog, 112))
                             return false;
                         ui_set_text(dialog, 101, "4,5");
                         ui_set_text(dialog, 102, "0");
                         SendDlgItemMessageA(dialog, 102, WM_KEYDOWN, VK_DOWN, 1);  // the arrow: to -1
                         press(dialog, IDOK);
                         return true;
                     },
                     [](HWND dialog) {
                         if (GetDlgItem(dialog, 112))
                             return false;
                         press(dialog, IDCANCEL);
                         return true;
                     }});
    prt_show_adjust_print_dialog(nullptr, document);
    EXPECT_TRUE(script.finished());
    EXPECT_EQ(prt_program_printer_name(), "Zweitdrucker");
    const auto adjustment = prt_lookup_printer_adjustment("Zweitdrucker");
    ASSERT_TRUE(adjustment);
    EXPECT_EQ(adjustment->offset.x, 4.5);
    EXPECT_EQ(adjustment->offset.y, -1);
    EXPECT_EQ(prt_program_printer_name(), "Zweitdrucker");
    prt_keep_program_printer("");
    EXPECT_EQ(prt_program_printer_name(), "Etikett");  // the system's default was never changed
}

TEST_F(PrintDialogs, WhatTheUserHasSetForAPrinterComesBackWithIt)
{
    constexpr int tray = 259;
    const Printer before = *prt_open_printer("Zweitdrucker");
    Printer with_tray = before;
    with_tray.mode().dmDefaultSource = tray;
    prt_keep_program_printer(with_tray);
    prt_keep_program_printer("Etikett");
    EXPECT_NE(prt_current_printer(nullptr)->mode().dmDefaultSource, tray);
    prt_keep_program_printer("Zweitdrucker");
    EXPECT_EQ(prt_current_printer(nullptr)->mode().dmDefaultSource, tray);
    prt_keep_program_printer(before);
}

TEST_F(PrintDialogs, OffersTheOffsetOfPlainPaperAfterAnEnvelope)
{
    Printer printer = *prt_open_printer("Laserdrucker");
    ASSERT_TRUE(prt_set_paper(printer, sheet_of_65()));
    const PointMm plain = prt_printer_offset(printer.name, &printer.mode());
    ASSERT_TRUE(prt_set_paper(printer, single_sheet(110, 220, 0)));
    const UiScript script({press_button(IDOK)});
    prt_show_adjust_dialog(nullptr, document, printer);
    const auto adjustment = prt_lookup_printer_adjustment(printer.name);
    ASSERT_TRUE(adjustment);
    EXPECT_NEAR(adjustment->offset.x, plain.x, 0.1);
    EXPECT_NEAR(adjustment->offset.y, plain.y, 0.1);
}

static UiScript::Step enter_shift(const char* across, const char* down, int way_across, int button)
{
    return [=](HWND sheet) {
        HWND page = shown_page(sheet);
        ui_set_text(page, 444, across);
        ui_set_text(page, 333, down);
        CheckRadioButton(page, 400, 401, way_across);
        PostMessageA(sheet, PSM_PRESSBUTTON, button, 0);
        return true;
    };
}

TEST_F(PrintDialogs, FeedWizardKeepsWhatWasFinished)
{
    const Printer printer = *prt_open_printer("Etikett");
    prt_save_printer_adjustment("Etikett", {0, 0});
    constexpr int left = 400, right = 401;
    HWND first_page = nullptr, second_page = nullptr;
    {
        UiScript script(
            {[&](HWND sheet) {
                 first_page = shown_page(sheet);
                 SendMessageA(GetFocus(), WM_CHAR, '7', 0);
                 EXPECT_EQ(ui_get_text(first_page, 444), "7") << "not 70: the 0 goes";
                 return enter_shift("1,5", "2", left, PSBTN_NEXT)(sheet);
             },
             [&](HWND sheet) {
                 second_page = shown_page(sheet);
                 return second_page != first_page && enter_shift("0.8", "0", right, PSBTN_BACK)(sheet);
             },
             [&](HWND sheet) {
                 return shown_page(sheet) == first_page && (PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_NEXT, 0), true);
             },
             [&](HWND sheet) {
                 return shown_page(sheet) == second_page && (PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_NEXT, 0), true);
             },
             [&](HWND sheet) {
                 if (shown_page(sheet) == second_page)
                     return false;
                 PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_FINISH, 0);
                 return true;
             }});
        prt_show_feed_wizard(nullptr, document, printer);
        EXPECT_TRUE(script.finished());
    }
    UiScript cancelling({enter_shift("9", "9", left, PSBTN_CANCEL)});
    prt_show_feed_wizard(nullptr, document, printer);

    const auto feed = prt_find_feed_adjustment("Etikett", document.format);
    ASSERT_TRUE(feed);
    EXPECT_EQ(feed->first.x, -1.5);
    EXPECT_EQ(feed->first.y, 2);
    EXPECT_FLOAT_EQ(feed->last.x, 0.8);
}

TEST_F(PrintDialogs, FeedWizardRefusesAMinus)
{
    prt_save_printer_adjustment("Etikett", {0, 0});
    UiScript script({[&](HWND sheet) {
        HWND first_page = shown_page(sheet);
        for (const char letter : {'-', '2'})
            SendDlgItemMessageA(first_page, 444, WM_CHAR, letter, 0);
        SendMessageA(sheet, PSM_PRESSBUTTON, PSBTN_NEXT, 0);
        EXPECT_EQ(shown_page(sheet), first_page);
        EXPECT_EQ(user.last(), ui_string(txt::zahl_ist_zu_klein));
        return PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_CANCEL, 0), true;
    }});
    prt_show_feed_wizard(nullptr, document, *prt_open_printer("Etikett"));
    EXPECT_TRUE(script.finished());
}

TEST_F(PrintDialogs, PreviewPagesThroughTheSheets)
{
    constexpr int id_next = 200, id_previous = 201, id_page = 300, id_misfits = 301;
    std::string very_long;
    for (int i = 0; i < 100; ++i)
        very_long += " Kunigunde";
    std::vector<int> composed;
    const SheetPages pages = {
        document.format, 3, [&](int page) {
            composed.push_back(page);
            PaperSide side = {{document}};
            side.number = page;
            if (page == 1)
                side.misfits = {{.label = 4, .element = "Ottilie" + very_long, .missing_mm = 2.5}};
            return side;
        }};
    UiScript script({[&](HWND dialog) {
        EXPECT_FALSE(IsWindowEnabled(GetDlgItem(dialog, id_previous)));
        for (const int button : {id_next, id_next, id_next, id_previous}) {
            EXPECT_EQ(IsWindowVisible(GetDlgItem(dialog, id_misfits)) != FALSE, composed.back() == 1);
            SendMessageA(dialog, WM_COMMAND, MAKEWPARAM(button, BN_CLICKED), 0);
        }
        EXPECT_EQ(ui_get_text(dialog, id_page), "Seite 2 von 3");
        const std::string misfits = ui_get_text(dialog, id_misfits);
        EXPECT_NE(misfits.find("Seite 2, Nr. 5"), std::string::npos) << misfits;
        EXPECT_NE(misfits.find("Ottilie"), std::string::npos) << misfits;
        EXPECT_GT(height_of(ui_place_of(dialog, id_misfits)), 2 * height_of(ui_place_of(dialog, id_page)))
            << "all of it is seen";
        return press(dialog, IDCANCEL), true;
    }});
    prt_show_preview_of(nullptr, pages);
    EXPECT_TRUE(script.finished());
    EXPECT_EQ(composed, (std::vector<int>{0, 1, 2, 2, 1}));
}

TEST_F(PrintDialogs, TheSheetOfASeriesThatIsSeenInThePreviewCanBePrintedAlone)
{
    constexpr int id_next = 200, id_print = 9;
    SheetFormat format = sheet_of_65();
    format.rows = 2;
    document = numbered_by_series(word, 24, format);
    ElementRecord month = text_at(2, 12, "Januar");
    month.kind = ElementKind::month_series, month.series_count = 12, month.link_number = 2;
    document.elements().push_back(month);
    ser_spread_series(document, 1);
    const struct {
        Answer all_sheets;
        const char* told;
        size_t sheets;
    } cases[] = {{Answer::yes, "24 Aufkleber\nauf 3 Bögen", 3}, {Answer::no, "Aufkleber: 10", 1}};
    for (const auto& [all_sheets, told, sheets] : cases) {
        user.questions = {Answer::cancel, all_sheets};
        UiScript script({[&](HWND preview) {
                             for (const int button : {id_next, id_print})
                                 SendMessageA(preview, WM_COMMAND, MAKEWPARAM(button, BN_CLICKED), 0);
                             return press(preview, id_print), true;  // it is still there
                         },
                         [&](HWND dialog) {
                             EXPECT_EQ(ui_get_text(dialog, id_count), told);
                             return press(dialog, IDOK), true;
                         }});
        const auto wanted = prt_show_preview(nullptr, document, "");
        ASSERT_TRUE(wanted);
        prt_show_print_dialog(nullptr, *wanted, "");
        EXPECT_TRUE(script.finished());
        const auto pages = printed_pages(word);
        ASSERT_EQ(pages.size(), sheets);
        const PrintedPage& second = pages[sheets > 1];
        EXPECT_EQ(second.words.size(), 12u);
        for (const std::string& text : {word + "11", word + "20", std::string("November"), std::string("Dezember")})
            EXPECT_TRUE(second.find(text)) << text;
    }
}

TEST_F(PrintDialogs, PreviewOfASingleLabelTellsHowMoreOfThemComeOntoTheSheet)
{
    constexpr int id_more_places = 302;
    for (const size_t labels : {2, 1}) {
        for (size_t label = labels; label < document.labels.size(); ++label)
            document.labels[label].elements.clear();
        UiScript script({[&](HWND dialog) {
            EXPECT_EQ(is_shown(dialog, id_more_places), labels == 1);
            return press(dialog, IDCANCEL), true;
        }});
        EXPECT_FALSE(prt_show_preview(nullptr, document, ""));
        EXPECT_TRUE(script.finished());
    }
}

// ---- Check sheets

TEST_F(PrintDialogs, CheckSheetNumbersTheLabelsOnBothSides)
{
    constexpr double near_mm = 3;  // numbers are centred
    document.format.columns = 2, document.format.rows = 8;
    const SheetFormat& format = document.format;
    ASSERT_TRUE(prt_print_check_sheet(nullptr, document, *prt_open_printer("Duplexdrucker"), {.with_back_side = true}));
    const auto pages = printed_pages("ckseite");
    ASSERT_EQ(pages.size(), 2u);
    for (int label = 0; label < format.label_count(); ++label) {
        const PointMm corner = ovl_get_label_position(format, label);
        const double across = corner.x + format.label_width / 2, down = corner.y + format.label_height / 2;
        const std::string number = std::to_string(label + 1);
        const PrintedWord *front = pages[0].find(number), *back = pages[1].find(number);
        ASSERT_TRUE(front && back) << number;
        EXPECT_NEAR(front->left, across, near_mm);
        EXPECT_NEAR(front->top, down, near_mm);
        EXPECT_NEAR(back->left, format.sheet_width - across, near_mm);
        EXPECT_NEAR(back->top, down, near_mm);
    }
}

TEST_F(PrintDialogs, CheckSheetOfTheFeedWizardShowsWhatIsBeingTried)
{
    constexpr int left = 400, id_check_sheet = 100;
    SheetFormat& format = document.format;
    format.columns = 7, format.rows = 29;  // no other job has a number 203
    format.pitch_x = format.label_width = 25, format.pitch_y = format.label_height = 9;
    const Printer printer = *prt_open_printer("Etikett");
    UiScript script({[&](HWND sheet) {
        HWND page = shown_page(sheet);
        ui_set_text(page, 444, "6");
        ui_set_text(page, 333, "4");
        CheckRadioButton(page, 400, 401, left);
        press(page, id_check_sheet);
        return PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_CANCEL, 0), true;
    }});
    prt_show_feed_wizard(nullptr, document, printer);
    const auto tried = printed_pages("-w 203");
    ASSERT_TRUE(prt_print_check_sheet(nullptr, document, printer));
    const auto plain = printed_pages("-w 203");
    ASSERT_EQ(tried.size(), 1u);
    ASSERT_EQ(plain.size(), 1u);
    const PrintedWord *moved = tried[0].find("101"), *number = plain[0].find("101");
    ASSERT_TRUE(moved && number);
    EXPECT_NEAR(moved->left - number->left, -6, 0.3);
    EXPECT_NEAR(moved->top - number->top, 4, 0.3);
}
