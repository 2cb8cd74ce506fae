#include <gtest/gtest.h>

#include <algorithm>
#include <optional>

#include "app/commands.h"
#include "app/view_zoom.h"
#include "barcode_dialogs/series_maker.h"
#include "doc/linked_elements.h"
#include "files/document_files.h"
#include "main_window.h"
#include "print/print_queue.h"
#include "print/printer.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/paths.h"
#include "ui/command_numbers.h"

// Tickets are numbered first, and one sees but the first of them.
TEST_F(MainWindow, PrintsOnEachTicketWhatWasAddedLater)
{
    constexpr int tickets = 240;
    const std::string later = unique_word();
    ASSERT_TRUE(ser_make_number_series(g_hwnd_main, {.first = "1", .count = tickets}));
    add_text(later.c_str(), 60);
    constexpr ZoomStep small = zoom_step_of_percent(50);
    app_set_zoom(small);
    answers.questions = {Answer::yes};
    UiScript user({press_button(IDOK)});
    app_run_command(command_print_sheet);
    EXPECT_TRUE(user.finished());
    EXPECT_NE(answers.last().find(later), std::string::npos) << "the question names it";
    EXPECT_EQ(g_open.view.zoom, small.divisor) << "the user has chosen it";
    size_t printed = 0;
    for (const PrintedPage& page : printed_pages(later))
        printed += std::ranges::count(page.words, later, &PrintedWord::text);
    EXPECT_EQ(printed, tickets);
}

TEST_F(MainWindow, PrintsAllLabelsLikeTheOnlyOneThatWasCorrected)
{
    add_text("UV2", 60);
    answers.questions = {Answer::yes};
    ASSERT_TRUE(ser_make_number_series(g_hwnd_main, {.first = "1", .count = 4}));
    for (const int label : {0, 1, 3}) {
        Elements& elements = g_open.document.labels[label].elements;
        const Elements before = elements;
        elements[0].text = "UV3";
        answers.questions = {Answer::yes};
        UiScript user({press_button(IDCANCEL)});
        app_run_command(command_print_sheet);
        EXPECT_TRUE(user.finished());
        EXPECT_EQ(g_open.document.labels[2].elements[0].text, "UV3") << label;
        app_run_command(command_undo);
        g_open.document.labels[label].elements = before;
    }
}

TEST_F(MainWindow, AsksOnceWhetherAHeadingThatWasChangedOnOnePriceTagIsMeantForAll)
{
    add_text("Angebot", 60);
    add_text("Artikel", 120);
    auto& labels = g_open.document.labels;
    doc_set_origins(labels[0].elements);
    for (size_t label = 1; label < labels.size(); ++label)
        labels[label].elements = labels[0].elements, labels[label].elements[1].text = std::to_string(label);
    const auto print = [&](const char* heading, std::optional<Answer> answer) {
        labels[2].elements[0].text = heading;
        answers.questions.assign(answer.has_value(), answer.value_or(Answer::yes));
        const size_t told = answers.told.size();
        UiScript user({press_button(IDCANCEL)});
        app_run_command(command_print_sheet);
        EXPECT_TRUE(user.finished());
        return answers.told.size() - told;
    };
    EXPECT_EQ(print("Angebot", {}), 0u);
    EXPECT_EQ(print("Neu", {Answer::no}), 1u);
    EXPECT_EQ(print("Neu", {}), 0u) << "asks again";
    EXPECT_EQ(print("Rabatt", {Answer::yes}), 1u);
    EXPECT_EQ(labels[1].elements[0].text + labels[1].elements[1].text, "Rabatt1");
    labels[2].elements[0].color = RGB(200, 0, 0);
    EXPECT_EQ(print("Rabatt", {Answer::no}), 1u);
    EXPECT_NE(answers.last().find("Rabatt (andere Farbe) (Aufkleber Nr. 3)"), std::string::npos) << answers.last();
}

TEST_F(MainWindow, TellsThatARemarkOnAColumnComesAgainOnTheNextSheetButNotOneOnAFewLabels)
{
    const Document first = g_open.document;
    const int labels = static_cast<int>(first.labels.size()), columns = first.format.columns;
    const struct {
        int more;
        std::vector<int> further;  // labels with the remark
        bool is_column;
    } cases[] = {{0, {}, false}, {2, {}, false}, {2, {1}, false}, {0, {}, true}, {2, {}, true}};
    for (auto [more, further, is_column] : cases) {
        doc_open(first, "");
        ASSERT_TRUE(ser_make_number_series(g_hwnd_main, {.first = "1", .count = labels + more}));
        add_text("Rollstuhl", 60);
        for (int label = columns; is_column && label < labels; label += columns)
            further.push_back(label);
        for (const int label : further)
            g_open.document.labels[label].elements.push_back(g_open.document.elements().back());
        answers.questions = {Answer::cancel};
        app_run_command(command_print_sheet);
        EXPECT_NE(answers.last().find("Rollstuhl (Aufkleber Nr. 1"), std::string::npos) << answers.last();
        EXPECT_EQ(answers.last().find("weiteren Bogen") != std::string::npos, more > 0 && is_column) << answers.last();
    }
}

// The parts of an order have names of their own, or the sheet goes through two shifts. With two numbers more the first
// names would be printed again.
TEST_F(MainWindow, TellsWhichTextsOfSomeLabelsComeAgainOnTheNextSheet)
{
    add_text("Teil", 60);
    const Document first = g_open.document;
    const int labels = static_cast<int>(first.labels.size());
    const struct {
        int alike;  // labels that follow each other
        const char *comes_again, *does_not;
    } cases[] = {{1, "Teil 2", "Teil 3"}, {labels / 2, "Teil 1", "Teil 2"}};
    for (const auto& [alike, comes_again, does_not] : cases) {
        for (const int more : {0, 2}) {
            doc_open(first, "");
            answers.questions = {Answer::yes};
            ASSERT_TRUE(ser_make_number_series(g_hwnd_main, {.first = "1", .count = labels + more}));
            for (int label = 0; label < labels; ++label)
                g_open.document.labels[label].elements[0].text = "Teil " + std::to_string(label / alike + 1);
            const size_t told = answers.told.size();
            answers.buttons = {IDCANCEL};
            UiScript user({press_button(IDCANCEL)});
            app_run_command(command_print_sheet);
            EXPECT_EQ(user.finished(), more == 0) << "the dialog comes unasked";
            ASSERT_EQ(answers.told.size(), told + (more > 0)) << alike;
        }
        EXPECT_NE(answers.last().find(comes_again), std::string::npos) << answers.last();
        EXPECT_EQ(answers.last().find(does_not), std::string::npos) << answers.last();
    }
}

// On the label that is still open here a dose may be wrong by now.
TEST_F(MainWindow, TellsOnceThatAColleagueHasCorrectedWhatIsPrinted)
{
    const std::string path = join_path(folders.data, "Dosis.ds1");
    add_text("0,4 ml", 60);
    ASSERT_TRUE(file_save_document(path));
    Document corrected = g_open.document;
    corrected.elements()[0].text = "0,1 ml";
    Sleep(20);  // else its time is the same
    write_file(path, doc_build_label_file(corrected, {.single_label = true}));
    const auto print = [&](bool anyway, int command = command_print_sheet) {
        answers.buttons = {anyway ? IDOK : IDCANCEL};
        UiScript user({press_button(IDCANCEL)});
        app_run_command(command);
        return user.finished();
    };
    EXPECT_FALSE(print(false, command_preview)) << "it would show the old dose";
    EXPECT_FALSE(print(false));
    EXPECT_TRUE(answers.last().starts_with("Jemand hat diese Datei geändert"));
    const size_t told = answers.told.size();
    EXPECT_TRUE(print(true));
    EXPECT_TRUE(print(true));
    EXPECT_EQ(answers.told.size(), told + 1);
}

// Else the next labels would come from the tray that he has just changed there.
TEST_F(MainWindow, SettingsOfThePrinterThatWereChangedInWindowsHold)
{
    constexpr int tray = 259;
    const Printer usual = *prt_current_printer(g_hwnd_main);
    Printer with_tray = usual;
    with_tray.mode().dmDefaultSource = tray;
    prt_keep_program_printer(with_tray);
    const auto tray_in_use = [] { return prt_current_printer(g_hwnd_main)->mode().dmDefaultSource; };
    SendMessageA(g_hwnd_main, WM_DEVMODECHANGE, 0, reinterpret_cast<LPARAM>("Other printer"));
    EXPECT_EQ(tray_in_use(), tray);
    SendMessageA(g_hwnd_main, WM_DEVMODECHANGE, 0, reinterpret_cast<LPARAM>(usual.name.c_str()));
    EXPECT_EQ(tray_in_use(), usual.mode().dmDefaultSource);
    prt_keep_program_printer("");
}
