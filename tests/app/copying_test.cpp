#include "app/commands.h"
#include "barcode_dialogs/series_maker.h"
#include "canvas/label_change.h"
#include "canvas/selecting.h"
#include "canvas/text_place.h"
#include "main_window.h"
#include "strings_main.h"
#include "text/new_text.h"
#include "ui/command_numbers.h"

static std::string texts_of(const LabelPosition& label)
{
    std::string texts;
    for (const ElementRecord& element : label.elements)
        texts += element.text + " ";
    return texts;
}

static void copy_to_all_labels()
{
    constexpr int id_all = 102;
    UiScript user({[](HWND dialog) {
        SendMessageA(dialog, WM_COMMAND, id_all, 0);
        return press(dialog, IDOK), true;
    }});
    app_run_command(command_copy_to_other_labels);
    EXPECT_TRUE(user.finished());
}

TEST_F(MainWindow, ALabelThatBecameASheetForItsCopiesIsOneAgainInOneStep)
{
    add_text("Saal");
    canvas_select({0});
    answers.questions = {Answer::yes};
    copy_to_all_labels();
    EXPECT_TRUE(g_open.sheet_view);
    for (const LabelPosition& label : g_open.document.labels)
        EXPECT_EQ(texts_of(label), "Saal ");
    EXPECT_EQ(undo_step_count(), 1);
    app_run_command(command_undo);
    EXPECT_FALSE(g_open.sheet_view);
    EXPECT_EQ(texts_of(g_open.document.labels[0]), "Saal ");
    EXPECT_EQ(texts_of(g_open.document.labels[1]), "");
}

TEST_F(MainWindow, WhoMarksNothingCopiesAllAndEmptiesThisLabelAlone)
{
    for (const char* text : {"", "Saal", "Reihe 1"})
        add_text(text);
    canvas_place_caret(0, 0);                        // in a line whose letters have just been erased
    answers.questions = {Answer::yes, Answer::yes};  // to work on the sheet, and that all is meant
    copy_to_all_labels();
    EXPECT_EQ(texts_of(g_open.document.labels[1]), "Saal Reihe 1 ");
    app_run_command(command_clear_work_area);
    EXPECT_EQ(texts_of(g_open.document.labels[0]), "");
    EXPECT_EQ(texts_of(g_open.document.labels[1]), "Saal Reihe 1 ");
    app_run_command(command_copy_to_other_labels);
    EXPECT_EQ(answers.last(), ui_string(txt::hier_steht_noch_nichts));
    app_run_command(command_undo);
    EXPECT_EQ(texts_of(g_open.document.labels[0]), "Saal Reihe 1 ");
}

// What was inserted last is still marked. Once there are copies, it is meant alone.
TEST_F(MainWindow, WhoCopiesTheLastInsertedToOtherLabelsIsAskedWhetherAllIsMeant)
{
    answers.questions = {Answer::yes};  // to work on the sheet
    for (const auto& [all, wanted] : {std::pair(Answer::yes, "Saal Reihe 1 "), {Answer::no, "Reihe 1 "}}) {
        doc_reset_document();
        add_text("Saal");
        add_text("Reihe 1");
        canvas_select({1});
        answers.questions.push_back(all);
        copy_to_all_labels();
        EXPECT_EQ(texts_of(g_open.document.labels[1]), wanted);
    }
    const size_t told = answers.told.size();
    copy_to_all_labels();
    EXPECT_EQ(answers.told.size(), told);
}

TEST_F(MainWindow, AMarkedTextLeavesTheNamesOfOtherLabelsAloneAndWhoCopiesAllIsAsked)
{
    add_text("Hochzeit");
    answers.questions = {Answer::yes};  // to work on the sheet
    canvas_select({0});
    copy_to_all_labels();
    ElementRecord name = g_open.document.elements()[0];
    name.text = "Anna", name.top += 100, name.origin = 0;
    g_open.document.labels[1].elements.push_back(name);
    for (const bool is_marked : {true, false}) {
        canvas_select(is_marked ? Selection{0} : Selection());
        answers.told.clear(), answers.questions = {Answer::yes}, answers.buttons = {IDYES};
        copy_to_all_labels();
        EXPECT_EQ(texts_of(g_open.document.labels[1]), is_marked ? "Hochzeit Anna " : "Hochzeit ");
        EXPECT_EQ(answers.told.size(), is_marked ? 0u : 2u);
    }
}

TEST_F(MainWindow, WhoCopiesTheLastInsertedOfTheNextSortIsAskedWhileLabelsAreEmpty)
{
    answers.questions = {Answer::yes, Answer::no};  // to work on the sheet, and the last one alone
    for (const bool has_empty : {true, false}) {
        doc_reset_document();
        g_open.sheet_view = true;
        std::vector<LabelPosition>& labels = g_open.document.labels;
        for (LabelPosition& label : labels)
            label.elements = {text_new_element("Berg"), text_new_element("oben")};
        labels[0].elements = {text_new_element("Tal"), text_new_element("unten")};
        if (has_empty)
            labels.back().elements.clear();
        canvas_select({1});
        answers.told.clear();
        const UiScript user({press_button(IDCANCEL)});
        app_run_command(command_copy_to_other_labels);
        EXPECT_TRUE(user.finished());
        EXPECT_EQ(std::ranges::count(answers.told, fill_in(txt::nur_eines_markiert, {"unten"})), has_empty);
    }
}

TEST_F(MainWindow, WhoGivesUpCopyingToOtherLabelsHasNothingToTakeBackOrSave)
{
    add_text("Saal");
    g_open.modified = false;
    canvas_select({0});
    const UiScript user({press_button(IDCANCEL)});
    app_run_command(command_copy_to_other_labels);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(undo_step_count(), 0);
    EXPECT_FALSE(g_open.modified);
}

TEST_F(MainWindow, WhatWasTakenBackCanComeAgainAfterADialogThatWasGivenUpWhileANewTextWasBegun)
{
    add_text("Saal");
    change_label([](Document& sheet) { sheet.elements()[0].text = "Foyer"; });
    undo_step_back();
    add_text("");
    canvas_place_caret(1, 0);
    const UiScript user({press_button(IDCANCEL)});
    app_run_command(command_copy_to_other_labels);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(undo_step_count(), 0);
    undo_step_forward();
    EXPECT_EQ(texts_of(g_open.document.labels[0]), "Foyer ");
}

TEST_F(MainWindow, NumbersAloneAreOnTheOtherLabelsAlready)
{
    ASSERT_TRUE(ser_make_number_series(g_hwnd_main, {.first = "1", .count = 10}));
    canvas_select({0});
    const UiScript user({press_button(IDCANCEL)});
    app_run_command(command_copy_to_other_labels);
    EXPECT_FALSE(user.finished()) << "there is nothing to choose labels for";
    EXPECT_EQ(answers.last(), ui_string(txt::diese_funktion_wird_fuer_dieses_32508));
}

// The user may have selected the number, too.
TEST_F(MainWindow, WhatIsCopiedToAllLabelsStaysBelowTheirNumbers)
{
    ASSERT_TRUE(ser_make_number_series(g_hwnd_main, {.first = "1", .count = 9}));
    doc_enter_label(g_open.document, 9);
    ASSERT_TRUE(ser_make_number_series(g_hwnd_main, {.first = "10", .count = 3}));
    doc_enter_label(g_open.document, 0);
    add_text("Grund");
    std::swap(g_open.document.elements()[0], g_open.document.elements()[1]);
    for (const std::vector<int>& selection : {std::vector{0}, std::vector{0, 1}}) {
        const Document before = g_open.document;
        canvas_select(selection);
        copy_to_all_labels();
        EXPECT_EQ(texts_of(g_open.document.labels[0]), "Grund 1 ");
        EXPECT_EQ(texts_of(g_open.document.labels[9]), "Grund 10 ");
        g_open.document = before;
    }
}
