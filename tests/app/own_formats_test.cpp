#include "formats/own_formats.h"

#include <gtest/gtest.h>

#include "app/commands.h"
#include "barcode/series.h"
#include "canvas/work_areas.h"
#include "doc/candidate_format.h"
#include "files/format_change_wizard.h"
#include "format_dialogs/format_selection_dialog.h"
#include "format_dialogs/own_format_edit_dialog.h"
#include "format_dialogs/own_format_exchange.h"
#include "format_dialogs/own_formats_dialog.h"
#include "formats/format_applier.h"
#include "formats/format_list.h"
#include "formats/recent_formats.h"
#include "main_window.h"
#include "print/adjustment_table.h"
#include "print/feed_adjustment.h"
#include "print_jobs/composition_wizard.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/command_numbers.h"
#include "ui/dialog_parts.h"

static constexpr int id_next = 12324, id_finish = 12325, id_list = 1172;

// Fills a page of the wizard and goes on.
static UiScript::Step page_with(std::vector<std::pair<int, const char*>> texts, int button = id_next)
{
    return [=](HWND wizard) {
        const auto page = shown_page(wizard);
        for (const auto& [control, text] : texts)
            if (!page || !GetDlgItem(page, control))
                return false;
        for (const auto& [control, text] : texts)
            SetDlgItemTextA(page, control, text);
        return press(wizard, button), true;
    };
}

TEST_F(MainWindow, AnOwnSheetIsMadeUsedSavedAndLoaded)
{
    Answers answers;
    answers.questions = {Answer::no};  // drop what was entered?
    const UiScript user({press_button(2001), page_with({{300, "Eigen"}, {301, "E-1"}, {302, "Flaschen"}}),
                         press_button(id_next),  // A4
                         page_with({{307, "80,5"}, {308, "50"}}, IDCANCEL), press_button(id_next),
                         page_with({{303, "10"}, {304, "12"}}), page_with({{305, "2"}, {306, "5"}}),
                         page_with({{309, "3"}, {310, "0"}}, id_finish), [](HWND manager) {
                             if (!GetDlgItem(manager, id_list))
                                 return false;
                             EXPECT_EQ(SendDlgItemMessageA(manager, id_list, LVM_GETITEMCOUNT, 0, 0), 1);
                             return press(manager, 2000), true;
                         }});
    ASSERT_TRUE(fmt_show_own_formats_dialog(g_hwnd_main));
    const SheetFormat made = g_open.document.format;
    EXPECT_TRUE(answers.told.at(0).starts_with("Was Sie hier eingegeben haben, geht dann verloren"));
    EXPECT_EQ(made.description, "Flaschen");
    EXPECT_EQ(made.label_width, 80.5);
    EXPECT_EQ(made.pitch_x, 83.5);
    EXPECT_EQ(g_open.document.labels.size(), 10u);

    add_text("Apfelsaft");
    const std::string path = folder / "Saft.ds1";
    ASSERT_TRUE(doc_save_file(path));
    const LabelFile loaded = doc_read_label_file(path);
    ASSERT_TRUE(loaded.whole);
    EXPECT_EQ(loaded.document.format.name, made.name);
    EXPECT_EQ(loaded.document.format.label_width, 80.5);
    EXPECT_EQ(loaded.document.format.pitch_x, 83.5);
    EXPECT_EQ(loaded.document.elements().at(0).text, "Apfelsaft");
}

TEST_F(MainWindow, TheSheetInUseIsTakenOverChangedAndDeleted)
{
    const Answers answers;
    const Document before = g_open.document;
    const double width = before.format.label_width;
    const auto in_manager = [](int command) {
        return [command](HWND dialog) {
            if (!GetDlgItem(dialog, id_list))
                return false;
            return press(dialog, command), true;
        };
    };
    const UiScript user({in_manager(2002),
                         [](HWND dialog) { return SetDlgItemTextA(dialog, 712, "meins"), press(dialog, IDOK), true; },
                         in_manager(2003),
                         [=](HWND dialog) {
                             SetDlgItemTextA(dialog, 307, "900");  // wider than the sheet
                             SendMessageA(dialog, WM_COMMAND, IDOK, 0);
                             EXPECT_EQ(own_formats().at(0).label_width, width);
                             SetDlgItemTextA(dialog, 307, decimal_text(width - 1, 1).c_str());
                             return press(dialog, IDOK), true;
                         },
                         [=](HWND dialog) {
                             if (!GetDlgItem(dialog, id_list))
                                 return false;
                             EXPECT_EQ(own_formats().at(0).description, "meins");
                             EXPECT_NEAR(own_formats().at(0).label_width, width - 1, 0.05);
                             SendMessageA(dialog, WM_COMMAND, 2004, 0);
                             return press(dialog, IDCANCEL), true;
                         }});
    EXPECT_FALSE(fmt_show_own_formats_dialog(g_hwnd_main));
    EXPECT_TRUE(own_formats().empty());
    EXPECT_EQ(g_open.document, before);
}

TEST_F(MainWindow, AFormatThatAColleagueHasChangedMeanwhileIsNotReplacedUnnoticed)
{
    for (const bool wants_both : {false, true}) {
        static OwnFormats changed;
        changed = {fmt_own_record(g_open.document.format)};
        ASSERT_TRUE(fmt_write_own_formats(own_library_path(), changed));
        Answers answers;
        answers.questions = {Answer::yes, wants_both ? Answer::yes : Answer::no};  // the first one keeps the change
        const auto in_manager = [](int command) {
            return [=](HWND dialog) {
                const HWND list = GetDlgItem(dialog, id_list);
                ListView_SetItemState(list, 0, LVIS_SELECTED | LVIS_FOCUSED, LVIS_SELECTED | LVIS_FOCUSED);
                return list && (press(dialog, command), true);
            };
        };
        const UiScript user({in_manager(2003),
                             [](HWND dialog) {
                                 changed[0].description = "vom Kollegen";
                                 fmt_write_own_formats(own_library_path(), changed);
                                 SetDlgItemTextA(dialog, 712, "eigenes");
                                 return press(dialog, IDOK), true;
                             },
                             in_manager(IDCANCEL)});
        EXPECT_FALSE(fmt_show_own_formats_dialog(g_hwnd_main));
        EXPECT_TRUE(answers.last().starts_with("Dieses Format wurde inzwischen")) << answers.last();
        ASSERT_EQ(own_formats().size(), wants_both ? 2u : 1u);
        EXPECT_EQ(own_formats().back().description, "vom Kollegen");
        EXPECT_EQ(own_formats().front().description, wants_both ? "eigenes" : "vom Kollegen");
    }
}

TEST_F(MainWindow, WhatAColleagueAddsIsListedAtOnce)
{
    ASSERT_TRUE(fmt_write_own_formats(own_library_path(), {}));
    ASSERT_TRUE(fmt_load_own_library());
    ASSERT_TRUE(fmt_write_own_formats(own_library_path(), {fmt_own_record(g_open.document.format)}));
    const UiScript user({[](HWND dialog) {
        const auto count = SendDlgItemMessageA(dialog, id_list, LVM_GETITEMCOUNT, 0, 0);
        EXPECT_EQ(static_cast<LRESULT>(fmt_list_all_formats().size()), count);
        return press(dialog, IDCANCEL), true;
    }});
    EXPECT_FALSE(fmt_show_selection_dialog(g_hwnd_main));
    EXPECT_EQ(1u, own_formats().size());
}

TEST_F(MainWindow, OwnFormatsTravelInAnExchangeFile)
{
    constexpr int id_add = 666, id_add_all = 667, id_open = 333, id_save = 999, id_offered = 1150;
    const std::string path = folder / "tausch.xlb";
    Answers answers;
    answers.files = {path, path};
    SheetFormat format = g_open.document.format;
    for (const char* description : {"c", "b", "a"}) {
        format.description = description;
        ASSERT_TRUE(fmt_add_own_format(format));
    }
    answers.questions = {Answer::no};  // drop what was gathered?
    {
        const UiScript user(
            {press_button(id_add_all), press_button(IDCANCEL), press_button(id_save), press_button(IDCANCEL)});
        fmt_show_own_format_export(g_hwnd_main);
        EXPECT_TRUE(user.finished());
        EXPECT_EQ(answers.told.size(), 1u) << "what is saved may be left";
        answers.told.clear();
    }
    ASSERT_TRUE(fmt_write_own_formats(own_library_path(), {}));
    const UiScript user({[](HWND dialog) {
        SendMessageA(dialog, WM_COMMAND, id_open, 0);
        for (const int row : {0, 2})
            ListView_SetItemState(GetDlgItem(dialog, id_offered), row, LVIS_SELECTED, LVIS_SELECTED);
        SendMessageA(dialog, WM_COMMAND, id_add, 0);
        SendMessageA(dialog, WM_COMMAND, id_save, 0);
        return press(dialog, IDCANCEL), true;
    }});
    fmt_show_own_format_import(g_hwnd_main);
    ASSERT_EQ(own_formats().size(), 2u);
    EXPECT_EQ(own_formats()[0].description, "a");
    EXPECT_EQ(own_formats()[1].description, "c");
    EXPECT_TRUE(answers.told.empty());

    answers.files = {path};
    const UiScript again({[](HWND dialog) {
        SendMessageA(dialog, WM_COMMAND, id_open, 0);
        SendMessageA(dialog, WM_COMMAND, id_add_all, 0);
        SendMessageA(dialog, WM_COMMAND, id_save, 0);
        EXPECT_EQ(SendDlgItemMessageA(dialog, 1151, LVM_GETITEMCOUNT, 0, 0), 2) << "those left out";
        return press(dialog, IDCANCEL), true;
    }});
    fmt_show_own_format_import(g_hwnd_main);
    EXPECT_EQ(own_formats().size(), 3u);
    EXPECT_TRUE(answers.last().ends_with("\n\na\nc")) << answers.last();
}

static SheetFormat own_sheet_of_four(double margin_mm, double gap_mm)
{
    SheetFormat format = g_open.document.format;
    format.code = own_format_code;
    format.name = "alt";
    format.columns = 2, format.rows = 2;
    format.label_width = format.label_height = 50, format.pitch_x = format.pitch_y = 50 + gap_mm;
    format.left_offset = format.top_offset = margin_mm;
    format.sheet_width = 210, format.sheet_height = 297;
    return format;
}

TEST_F(MainWindow, TheSheetOfALabelGrowsAndItsLabelsKeepTheirNumbers)
{
    doc_open(fmt_make_document({own_sheet_of_four(0, 5), 1}, true), "");
    doc_switch_label(2);  // the second row
    add_text("unten");
    const int left = g_open.document.elements()[0].left;
    doc_switch_label(0);
    ElementRecord& number = add_text("1");
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.source = "1", number.series_step = 1, number.series_count = 6;
    ser_redistribute_series(g_open.document, 0);
    ASSERT_EQ(g_open.document.labels[2].elements.size(), 2u);
    g_open.document.labels[1].elements.clear();

    const Answers answers;
    const UiScript user({[](HWND dialog) {
        SetDlgItemTextA(dialog, 300, "neu");
        SetDlgItemTextA(dialog, 305, "1");  // fewer columns
        SendMessageA(dialog, WM_COMMAND, IDOK, 0);
        EXPECT_TRUE(IsWindow(dialog));
        SetDlgItemTextA(dialog, 305, "3");
        SetDlgItemTextA(dialog, 307, "60");
        return press(dialog, IDOK), true;
    }});
    EXPECT_TRUE(fmt_show_own_format_edit_dialog(g_hwnd_main));
    EXPECT_EQ(g_open.document.format.name, "neu");
    ASSERT_EQ(g_open.document.labels.size(), 6u);
    ASSERT_EQ(g_open.document.labels[2].elements.size(), 2u);
    EXPECT_EQ(g_open.document.labels[2].elements[0].left, left);
    EXPECT_EQ(g_open.document.labels[2].elements[1].text, "3");
    EXPECT_TRUE(g_open.document.labels[1].elements.empty()) << "as the user left it";
    ASSERT_EQ(g_open.document.labels[5].elements.size(), 1u);
    EXPECT_EQ(g_open.document.labels[5].elements[0].text, "6");
    EXPECT_EQ(g_open.document.work_areas[0].width, cut(mm_to_units(60)));
    EXPECT_GT(g_open.document.format.surface_margin_x, 0);

    const UiScript closer({[](HWND dialog) {
        SetDlgItemTextA(dialog, 300, "eng");
        SetDlgItemTextA(dialog, 309, "0");  // between the columns
        return press(dialog, IDOK), true;
    }});
    EXPECT_TRUE(fmt_show_own_format_edit_dialog(g_hwnd_main));
    EXPECT_EQ(g_open.document.format.surface_margin_x, 0) << "colour beside a label would reach onto the next one";
}

// "Arbeitsfläche vergrößern" proposes half the gap, and takes more.
TEST_F(MainWindow, ACorrectedSheetKeepsTheWorkSurfaceThatTheUserEnlarged)
{
    const Answers answers;
    for (const double margin_mm : {1.0, 5.0}) {
        doc_open(fmt_make_document({own_sheet_of_four(5, 2), 1}, false), "");
        canvas_set_work_surface_margins(g_open.document, mm_to_units(margin_mm), mm_to_units(margin_mm), false);

        const UiScript user({[](HWND dialog) {
            SetDlgItemTextA(dialog, 300, "neu");
            SetDlgItemTextA(dialog, 303, "5,5");  // beside the first label
            return press(dialog, IDOK), true;
        }});
        EXPECT_TRUE(fmt_show_own_format_edit_dialog(g_hwnd_main));
        EXPECT_EQ(g_open.document.format.left_offset, 5.5);
        EXPECT_NEAR(g_open.document.format.surface_margin_x, margin_mm, 0.01);
    }
}

TEST_F(MainWindow, ACorrectedSheetIsFedAsBefore)
{
    for (const char* printer : {"Büro", "Lager"}) {
        ASSERT_TRUE(prt_save_printer_adjustment(printer, {4, 5}));
        ASSERT_TRUE(prt_save_feed_adjustment(printer, g_open.document.format, {.first = {-1.5, 1}}));
    }
    const Answers answers;
    {
        const UiScript user({press_button(2002), press_button(IDOK), [](HWND manager) {
                                 return GetDlgItem(manager, id_list) && (press(manager, IDCANCEL), true);
                             }});
        EXPECT_FALSE(fmt_show_own_formats_dialog(g_hwnd_main));
    }
    const FormatRecord made = own_formats().at(0);
    SheetFormat format = fmt_apply_record(made, format_group_own);
    doc_open(fmt_make_document({format, 1}, false), "");

    format.label_width -= 0.5;  // for new labels
    ASSERT_TRUE(fmt_replace_own_format(made, format));
    const UiScript user({[](HWND dialog) {  // for the open one
        SetDlgItemTextA(dialog, 300, "neu");
        return press(dialog, IDOK), true;
    }});
    ASSERT_TRUE(fmt_show_own_format_edit_dialog(g_hwnd_main));

    for (const std::string& name : {made.name, own_formats().at(0).name, g_open.document.format.name}) {
        SheetFormat corrected = format;
        corrected.name = name;
        for (const char* printer : {"Büro", "Lager"}) {
            const auto feed = prt_find_feed_adjustment(printer, corrected);
            EXPECT_TRUE(feed && feed->first.x == -1.5) << name << " on " << printer;
        }
    }
}

TEST_F(MainWindow, StoredLabelsFollowACorrectedOwnSheet)
{
    SheetFormat format = g_open.document.format;
    format.description = "Flaschen";
    ASSERT_TRUE(fmt_add_own_format(format));
    const FormatRecord made = own_formats().at(0);
    format = fmt_apply_record(made, format_group_own);
    doc_open(fmt_make_document({format, 1}, false), "");
    add_text("Apfelsaft");
    const std::string path = join_path(folders.data, "Saft.ds1");
    ASSERT_TRUE(doc_save_file(path));
    format.top_offset += 1.5;
    ASSERT_TRUE(fmt_replace_own_format(made, format));

    const UiScript user(
        {press_button(id_next), press_button(id_next),  // the sheet in use; none chosen yet
         [](HWND selection) { return GetDlgItem(selection, id_list) && (press(selection, IDOK), true); },
         [](HWND wizard) {
             const HWND files = GetDlgItem(shown_page(wizard), id_list);
             if (!files)
                 return false;
             ListView_SetItemState(files, -1, LVIS_SELECTED, LVIS_SELECTED);
             return press(wizard, id_finish), true;
         }});
    fmt_show_format_change_wizard(g_hwnd_main);
    EXPECT_TRUE(user.finished());
    EXPECT_NEAR(doc_read_label_file(path).document.format.top_offset, format.top_offset, 0.05);
}

TEST_F(MainWindow, EnterGoesOnOnceAWizardHasItsFormat)
{
    constexpr int id_change = 100;
    void (*const composition)(HWND) = [](HWND owner) { prt_show_composition_wizard(owner, g_open.document.format); };
    for (const auto show : {fmt_show_format_change_wizard, composition}) {
        const UiScript user(
            {[](HWND wizard) {
                 return ui_focus(shown_page(wizard), id_change), press(shown_page(wizard), id_change), true;
             },
             [](HWND selection) { return GetDlgItem(selection, id_list) && (press(selection, IDOK), true); },
             [](HWND wizard) { return GetFocus() == GetDlgItem(wizard, id_next) && (press(wizard, IDCANCEL), true); }});
        show(g_hwnd_main);
        EXPECT_TRUE(user.finished());
    }
}

// Else he would print it at the old place again.
TEST_F(MainWindow, TheUserLearnsThatTheOpenLabelKeepsTheMeasuresOfACorrectedSheet)
{
    SheetFormat format = g_open.document.format;
    format.description = "Flaschen";
    ASSERT_TRUE(fmt_add_own_format(format));
    doc_open(fmt_make_document({fmt_apply_record(own_formats().at(0), format_group_own), 1}, false), "");
    add_text("Apfelsaft");
    const double top_mm = g_open.document.format.top_offset;

    const auto change = [](int field, const std::string& text) {
        const auto in_manager = [](int command) {
            return [=](HWND dialog) { return GetDlgItem(dialog, id_list) && (press(dialog, command), true); };
        };
        const Answers answers;
        const UiScript user(
            {in_manager(2003),
             [=](HWND dialog) { return SetDlgItemTextA(dialog, field, text.c_str()), press(dialog, IDOK), true; },
             in_manager(IDCANCEL)});
        EXPECT_FALSE(fmt_show_own_formats_dialog(g_hwnd_main));
        return answers.last().starts_with("Der offene Aufkleber");
    };
    EXPECT_TRUE(change(304, decimal_text(top_mm + 1.5, 1)));
    EXPECT_NEAR(own_formats().at(0).top_offset, top_mm + 1.5, 0.05);
    EXPECT_EQ(top_mm, g_open.document.format.top_offset);

    // The next day
    const auto print = [&](int answer) {
        Answers answers;
        answers.buttons = {answer};
        const UiScript user({press_button(IDCANCEL)});
        app_run_command(command_print_sheet);
        return answers.told.size();
    };
    EXPECT_EQ(print(IDCANCEL), 1u);
    EXPECT_EQ(print(IDOK), 1u);
    EXPECT_EQ(print(IDOK), 0u) << "he means it";
    g_open.path = "Wein.ds1";
    EXPECT_EQ(print(IDOK), 1u) << "another label on the same sheet";

    EXPECT_FALSE(change(304, decimal_text(top_mm, 1))) << "it has these measures";
    EXPECT_FALSE(fmt_has_old_measures(g_open.document.format));
    EXPECT_TRUE(change(307, decimal_text(format.label_width - 0.5, 1)));
    EXPECT_TRUE(fmt_has_old_measures(g_open.document.format)) << "though the sheet has another name now";
    SheetFormat of_one_label = g_open.document.format;
    of_one_label.name += " schmal";
    EXPECT_FALSE(fmt_has_old_measures(of_one_label)) << "the user has named it himself";
}

// The old sheet is in no list any more.
TEST_F(MainWindow, LabelsOfACorrectedOwnSheetAreStillFoundForPrinting)
{
    constexpr int id_folder = 100, id_add = 103;
    for (double SheetFormat::*const measure : {&SheetFormat::label_width, &SheetFormat::left_offset}) {
        SheetFormat format = g_open.document.format;
        format.description = measure == &SheetFormat::label_width ? "Flaschen" : "Dosen";
        ASSERT_TRUE(fmt_add_own_format(format));
        const FormatRecord made = own_formats().at(0);
        format = fmt_apply_record(made, format_group_own);
        doc_open(fmt_make_document({format, 1}, false), "");
        add_text("Apfelsaft");
        const std::string file = format.description + ".ds1";
        ASSERT_TRUE(doc_save_file(folder / file));

        const auto choose_all = [](HWND wizard) {
            const HWND page = shown_page(wizard), files = GetDlgItem(page, id_list);
            if (!files)
                return false;
            SendMessageA(page, WM_COMMAND, id_folder, 0);
            EXPECT_EQ(1, ListView_GetItemCount(files));
            ListView_SetItemState(files, -1, LVIS_SELECTED, LVIS_SELECTED);
            SendMessageA(page, WM_COMMAND, id_add, 0);
            return press(wizard, id_next), true;
        };
        const auto close = [](HWND wizard) {
            return !GetDlgItem(shown_page(wizard), id_list) && (press(wizard, IDCANCEL), true);
        };
        const auto print = [&](const SheetFormat& chosen) {
            answers.folders = {folder / ""};
            answers.told.clear();
            const UiScript user({press_button(id_next), choose_all, close});
            prt_show_composition_wizard(g_hwnd_main, chosen);
            EXPECT_TRUE(user.finished());
        };
        print(format);
        EXPECT_TRUE(answers.told.empty());
        format.*measure -= 0.5;
        ASSERT_TRUE(fmt_replace_own_format(made, format));
        const SheetFormat corrected = fmt_apply_record(own_formats().at(0), format_group_own);
        const SheetFormat& open = g_open.document.format;  // is proposed, and its name may be the same as before
        for (const SheetFormat& chosen : {corrected, open.name == corrected.name ? open : corrected}) {
            print(chosen);
            ASSERT_EQ(1u, answers.told.size());
            EXPECT_NE(std::string::npos, answers.last().find(file)) << "has the old measures";
        }
    }
}

TEST_F(MainWindow, TheProgramStartsWithAnOwnSheetThatWasCorrected)
{
    ASSERT_TRUE(fmt_add_own_format(g_open.document.format));
    const FormatRecord made = own_formats().at(0);
    SheetFormat format = fmt_apply_record(made, format_group_own);
    doc_open(fmt_make_document({format, 1}, false), "");
    app_store_format_choice("Start");
    fmt_add_recent_format(fmt_settings_key(made.code, made.name));

    format.label_width -= 0.5;  // which is part of its name
    ASSERT_TRUE(fmt_replace_own_format(made, format));
    const auto start = fmt_select_by_code(ini_read("Start", "ID"), 1);
    ASSERT_TRUE(start);
    EXPECT_NEAR(start->format.label_width, format.label_width, 0.05);
    EXPECT_TRUE(fmt_recent_filter()(fmt_make_list_item(own_formats().at(0), own_list_group)));
}
