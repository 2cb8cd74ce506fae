#include <gtest/gtest.h>

#include "app/commands.h"
#include "app/status_bar.h"
#include "app/view_zoom.h"
#include "barcode/barcode_request.h"
#include "barcode/barcode_size.h"
#include "canvas/label_change.h"
#include "doc/designs.h"
#include "doc/saved_state.h"
#include "doc/undo.h"
#include "files/document_files.h"
#include "format_dialogs/banner_dialog.h"
#include "format_dialogs/format_change_dialog.h"
#include "format_dialogs/format_selection_dialog.h"
#include "formats/format_applier.h"
#include "formats/format_list.h"
#include "formats/format_lookup.h"
#include "formats/own_formats.h"
#include "main_window.h"
#include "overlays/envelope_aids.h"
#include "picture/shapes.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/measure.h"
#include "support/settings.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "ui/command_numbers.h"

static constexpr int id_list = 1172, id_tree = 305, id_find_format = 999, id_take = 1000, id_term = 600;

static void type_into(HWND dialog, int control, const char* text)
{
    SetDlgItemTextA(dialog, control, text);  // tells the dialog as typing does
}

static std::string cell(HWND dialog, int row, int column)
{
    return list_text(GetDlgItem(dialog, id_list), row, column);
}

static int rows(HWND dialog) { return static_cast<int>(SendDlgItemMessageA(dialog, id_list, LVM_GETITEMCOUNT, 0, 0)); }

// Whatever column was chosen the last time
TEST_F(MainWindow, ASheetIsFoundByItsArticleNumberAndByItsName)
{
    ini_write("Auswahl", "Suche", column_description, format_list_ini);
    const UiScript user({[](HWND dialog) {
                             HWND tree = GetDlgItem(dialog, id_tree);
                             HTREEITEM all_kinds = TreeView_GetNextSibling(tree, TreeView_GetRoot(tree));
                             TreeView_SelectItem(tree, TreeView_GetNextSibling(tree, all_kinds));  // DIN sheets alone
                             return press(dialog, id_find_format), true;
                         },
                         [](HWND dialog) {
                             if (!GetDlgItem(dialog, id_term))
                                 return false;
                             type_into(dialog, id_term, "l7651");
                             EXPECT_EQ(rows(dialog), 1);
                             EXPECT_EQ(cell(dialog, 0, 5), "L7651");
                             return press(dialog, id_take), true;
                         }});
    EXPECT_TRUE(fmt_show_selection_dialog(g_hwnd_main));
    EXPECT_EQ(g_open.document.format.article_number, "L7651");

    ini_write("Auswahl", "Suche", column_article_number, format_list_ini);
    const UiScript again({press_button(id_find_format),
                          [](HWND dialog) {
                              if (!GetDlgItem(dialog, id_term))
                                  return false;
                              type_into(dialog, id_term, "namensschild");
                              EXPECT_GT(rows(dialog), 0);
                              EXPECT_EQ(cell(dialog, 0, column_description).substr(0, 6), "Namens");
                              type_into(dialog, id_term, "70x37");
                              EXPECT_GT(rows(dialog), 0);
                              EXPECT_NE(cell(dialog, 0, column_description).find(" 70 x 37"), std::string::npos);
                              return press(dialog, IDCANCEL), true;
                          },
                          [](HWND dialog) { return !GetDlgItem(dialog, id_term) && (press(dialog, IDCANCEL), true); }});
    EXPECT_FALSE(fmt_show_selection_dialog(g_hwnd_main));
    EXPECT_EQ(g_open.document.labels.size(), 65u);
    EXPECT_TRUE(IsWindowVisible(g_canvas.canvas));
}

TEST_F(MainWindow, TheSortedColumnHasRoomForItsNameBesideTheArrow)
{
    const UiScript user({[](HWND dialog) {
        HWND list = GetDlgItem(dialog, id_list);
        NMLISTVIEW click = {};
        click.hdr = {list, id_list, static_cast<UINT>(LVN_COLUMNCLICK)}, click.iSubItem = column_width;
        SendMessageA(dialog, WM_NOTIFY, id_list, reinterpret_cast<LPARAM>(&click));
        constexpr int arrow_px = 16;
        EXPECT_GT(
            ListView_GetColumnWidth(list, column_width),
            ListView_GetStringWidth(list, "Breite") + arrow_px + 3 * Header_GetBitmapMargin(ListView_GetHeader(list)));
        return press(dialog, IDCANCEL), true;
    }});
    EXPECT_FALSE(fmt_show_selection_dialog(g_hwnd_main));
}

// In "aktuelles Format wechseln": the sheet with that article number, or none for the one that is selected at first.
static std::vector<UiScript::Step> change_to(const std::string& article_number)
{
    const auto in_change = [](HWND dialog) { return GetDlgItem(dialog, 101) && !GetDlgItem(dialog, id_tree); };
    std::vector<UiScript::Step> steps = {press_button(100)};
    if (article_number.empty()) {
        steps.push_back([](HWND dialog) { return GetDlgItem(dialog, id_tree) && (press(dialog, id_take), true); });
    } else {
        steps.push_back(
            [](HWND dialog) { return GetDlgItem(dialog, id_tree) && (press(dialog, id_find_format), true); });
        steps.push_back([=](HWND dialog) {
            if (!GetDlgItem(dialog, id_term))
                return false;
            EXPECT_FALSE(IsWindowVisible(GetDlgItem(dialog, 1152))) << "templates are no sheets";
            type_into(dialog, id_term, article_number.c_str());
            return press(dialog, id_take), true;
        });
    }
    steps.push_back([=](HWND dialog) { return in_change(dialog) && (press(dialog, IDOK), true); });
    return steps;
}

TEST_F(MainWindow, TheWayBackToAFormatGivesBackTheSizes)
{
    std::vector<int> heights;
    for (const char* article_number : {"l7163", "l7651", "l7163"}) {
        const UiScript user(change_to(article_number));
        ASSERT_TRUE(fmt_show_change_format_dialog(g_hwnd_main)) << article_number;
        if (g_open.document.elements().empty())
            add_text("Erika Mustermann").set_state(state_centred, true);
        heights.push_back(g_open.document.elements().at(0).font_height);
    }
    EXPECT_GT(heights[1], heights[0]);
    EXPECT_EQ(heights[2], heights[0]);
}

TEST_F(MainWindow, AnotherFormatTellsWhatBecameOfTheLettersAndNewTextsKeepTheChosenSize)
{
    const auto told = [](const char* before, const char* now) {
        return fill_in(txt::schrift_ist_jetzt, {before, now});
    };
    const struct {
        const char* article_number;
        std::string message;
    } changes[] = {{"l7163", ""},               // 99,1 x 38,1 mm, still without texts
                   {"l7651", told("12", "4")},  // 38,1 x 21,2 mm
                   {"l7163", told("4", "12")},
                   {"l7166", ""}};  // 99,1 x 93,1 mm
    for (const auto& [article_number, message] : changes) {
        answers.told.clear();
        const UiScript user(change_to(article_number));
        ASSERT_TRUE(fmt_show_change_format_dialog(g_hwnd_main)) << article_number;
        EXPECT_EQ(answers.told.empty() ? "" : answers.last(), message) << article_number;
        if (g_open.document.elements().empty()) {
            add_text("Erika Mustermann").set_letter_height(text_font_height(12));
            text_take_look_of(g_open.document.elements()[0]);
        }
        EXPECT_EQ(text_font_size(text_new_element("").letter_height()), "12") << article_number;
    }
}

TEST_F(MainWindow, WhoLeavesASavedLabelForAnEmptyOneReadsHowItsContentsMove)
{
    add_text("Riesling");
    ASSERT_TRUE(file_save_document(folder / "Riesling.ds"));
    g_open.path = folder / "Riesling.ds";
    const UiScript user({press_button(id_take)});
    app_run_command(command_choose_format);
    ASSERT_TRUE(doc_is_blank(g_open.document));
    EXPECT_EQ(app_status_hint(), ui_string(txt::neues_format_beginnt_leer));
    change_label([](Document&) { add_text("Silvaner"); });
    EXPECT_NE(app_status_hint(), ui_string(txt::neues_format_beginnt_leer));
}

TEST_F(MainWindow, ASmallLabelIsShownLargeAfterAChangeOfTheFormat)
{
    g_open.sheet_view = true;
    const UiScript user(change_to("l7651"));  // 38,1 x 21,2 mm
    app_run_command(command_change_format);
    EXPECT_EQ(g_open.document.format.article_number, "L7651");
    EXPECT_EQ(g_open.document.zoom_percent, 200);
}

TEST_F(MainWindow, AFormatThatIsTooSmallForABarcodeSaysSo)
{
    for (const char* article_number : {"l7163", "l7651"}) {
        const UiScript user(change_to(article_number));
        ASSERT_TRUE(fmt_show_change_format_dialog(g_hwnd_main)) << article_number;
        if (!g_open.document.elements().empty())
            break;
        EXPECT_TRUE(answers.told.empty());
        ElementRecord code = bc_build_element(bc_request_for_code(Symbology::code128, "12345678")).value();
        bc_size_element(code, {300, 100});
        code.move_to({20, 20});
        g_open.document.elements() = {code};
    }
    EXPECT_EQ(answers.last(), fill_in(txt::barcode_ist_zu_schmal, {"12345678"}));
}

TEST_F(MainWindow, WhatIsEnteredBetweenTwoChangesOfTheFormatStays)
{
    add_text("Erika Mustermann");
    for (const char* article_number : {"l7163", "l7651"}) {
        const UiScript user(change_to(article_number));
        ASSERT_TRUE(fmt_show_change_format_dialog(g_hwnd_main)) << article_number;
        g_open.document.description.title += article_number;
    }
    EXPECT_EQ(g_open.document.description.title, "l7163l7651");
}

TEST_F(MainWindow, AnotherFormatWaitsToBeSavedUntilItIsTakenBack)
{
    doc_note_saved();
    const UiScript user(change_to("l7163"));
    ASSERT_TRUE(fmt_show_change_format_dialog(g_hwnd_main));
    change_label([](Document& document) { document.description.title = "Treuekarte"; });
    undo_step_back();
    EXPECT_TRUE(g_open.modified);
    undo_step_back();
    EXPECT_FALSE(g_open.modified);
}

TEST_F(MainWindow, ASheetThatHasLostLabelsDoesNotReplaceItsFileUnasked)
{
    doc_open(doc_new_on_format(fmt_select_by_code("iv", 1).value().format, 1), folder / "Schilder.ds");
    for (const int label : {0, 6}) {
        doc_enter_label(g_open.document, label);
        add_text(label ? "Riesling" : "Silvaner");
    }
    ASSERT_TRUE(file_save_document(g_open.path));
    const std::string file = g_open.path;
    const auto saved = read_file(file);

    answers.questions = {Answer::yes};
    const UiScript user(change_to("l7168"));
    ASSERT_TRUE(fmt_show_change_format_dialog(g_hwnd_main));
    EXPECT_NE(answers.told.front().find("Riesling"), std::string::npos);
    EXPECT_EQ(answers.told.front().find("Silvaner"), std::string::npos);
    const auto save = [&] {
        const UiScript cancel({[](HWND sheet) { return press(sheet, IDCANCEL), true; }});
        app_run_command(command_save);
        return cancel.finished();
    };
    EXPECT_TRUE(save()) << "asks for a name";
    EXPECT_EQ(read_file(file), saved);
    undo_step_back();
    EXPECT_EQ(g_open.path, file) << "nothing is missing any more";
    undo_step_forward();
    EXPECT_TRUE(save());
    EXPECT_EQ(read_file(file), saved);
}

TEST_F(MainWindow, ACorrectedOwnFormatReachesTheLabel)
{
    SheetFormat format = g_open.document.format;
    format.description = "Flaschen";
    ASSERT_TRUE(fmt_add_own_format(format));
    const FormatRecord first = own_formats().at(0);
    doc_open(doc_new_on_format(fmt_apply_record(first, format_group_own), 1), "");
    g_open.document.format.number = 0;  // as after loading
    format.left_offset += 1;
    ASSERT_TRUE(fmt_replace_own_format(first, format));
    const UiScript user(change_to(""));
    ASSERT_TRUE(fmt_show_change_format_dialog(g_hwnd_main));
    EXPECT_EQ(g_open.document.format.left_offset, format.left_offset);
}

TEST_F(MainWindow, BrowsingShowsEachFormatAndCancelBringsTheDocumentBack)
{
    undo_take_step(g_open.document);
    add_text("Erika Mustermann");
    undo_take_step(g_open.document);
    g_open.path = "C:\\Ordner\\Mein Etikett.ds1";
    constexpr COLORREF white = RGB(255, 255, 255);
    g_text_font.lfHeight = -100, g_text_color = white;
    g_next_shape.set_pen_color(white);
    const Document before = g_open.document;
    const UiScript user({[](HWND dialog) {
        HWND list = GetDlgItem(dialog, id_list);
        EXPECT_GT(rows(dialog), 1200);
        ListView_SetItemState(list, 7, LVIS_SELECTED | LVIS_FOCUSED, LVIS_SELECTED | LVIS_FOCUSED);
        EXPECT_EQ(g_open.document.format.article_number, cell(dialog, 7, 5));
        EXPECT_TRUE(g_open.document.elements().empty());
        EXPECT_EQ(text_new_element("").color, RGB(0, 0, 0)) << "white letters could not be seen there";
        EXPECT_EQ(g_next_shape.pen_color(), RGB(0, 0, 0)) << "nor could white lines";
        return press(dialog, IDCANCEL), true;
    }});
    answers.questions = {Answer::no};  // he does not mean that format
    EXPECT_FALSE(fmt_show_selection_dialog(g_hwnd_main));
    EXPECT_EQ(g_open.document, before);
    EXPECT_EQ(g_open.path, "C:\\Ordner\\Mein Etikett.ds1");
    EXPECT_TRUE(g_open.modified);
    EXPECT_GT(undo_step_count(), 0);
    EXPECT_EQ(text_new_element("").font_height, -100);
    EXPECT_EQ(text_new_element("").color, white);
    EXPECT_EQ(g_next_shape.pen_color(), white);
}

TEST_F(MainWindow, ANewLabelBeginsWithBlackLettersOfTheUsualSizeAndEmptyFrames)
{
    const ElementRecord usual = text_new_element("");
    ShapeCode{form_rectangle, fill_color}.put_into(g_next_shape);
    g_next_shape.color = RGB(255, 255, 200);
    ElementRecord title = add_text("Honig");
    title.color = RGB(255, 255, 255), title.font_height = -300;
    text_take_look_of(title);
    g_open.modified = false;
    ui_run_command(command_new);
    EXPECT_EQ(text_new_element(""), usual);
    EXPECT_EQ(ShapeCode::of(g_next_shape).fill, fill_none) << "in black it would cover all that it surrounds";
}

TEST_F(MainWindow, CancelLeavesTheViewOfAFormThatIsBeingDesigned)
{
    add_text("Name").kind = ElementKind::edit_box;
    g_open.sheet_view = true;
    app_set_zoom(zoom_step_of_percent(50));
    ASSERT_FALSE(g_canvas.fit_page);
    const UiScript user({press_button(IDCANCEL)});
    EXPECT_FALSE(fmt_show_selection_dialog(g_hwnd_main));
    EXPECT_FALSE(g_canvas.filling_in) << "it would be locked";
    EXPECT_FALSE(g_canvas.fit_page);
    EXPECT_EQ(zoom_step_of_percent(50).divisor, g_open.view.zoom);
}

TEST_F(MainWindow, NewWithoutAFormatSaysWhatIsMissing)
{
    const UiScript user({[this](HWND dialog) {
        ListView_SetItemState(GetDlgItem(dialog, id_list), -1, 0, LVIS_SELECTED);
        HWND tree = GetDlgItem(dialog, id_tree);
        TreeView_SelectItem(tree, TreeView_GetNextSibling(tree, TreeView_GetRoot(tree)));
        SendMessageA(dialog, WM_COMMAND, id_take, 0);
        EXPECT_EQ("Bitte markieren Sie ein Format!", answers.last());
        return press(dialog, IDCANCEL), true;
    }});
    EXPECT_FALSE(fmt_show_selection_dialog(g_hwnd_main));
}

static void select(HWND dialog, int row)
{
    HWND list = GetDlgItem(dialog, id_list);
    ListView_SetItemState(list, -1, 0, LVIS_SELECTED);
    ListView_SetItemState(list, row, LVIS_SELECTED, LVIS_SELECTED);
    EXPECT_EQ(g_open.document.format.article_number, cell(dialog, row, 5));
}

// Who had closed the window with its X went on working on the sheet of before.
TEST_F(MainWindow, WhoClosesTheChoiceAfterAClickOnAnotherFormatIsAskedWhetherHeMeansIt)
{
    const FormatCode before = g_open.document.format.code;
    const auto close_on = [](int row, bool with_search) {
        std::vector<UiScript::Step> steps;
        if (with_search)
            steps = {press_button(id_find_format), [](HWND dialog) {
                         return GetDlgItem(dialog, id_term) && (type_into(dialog, id_term, "70x37"), true);
                     }};
        steps.push_back([=](HWND dialog) {
            if (row >= 0)
                select(dialog, row);
            return PostMessageA(dialog, WM_CLOSE, 0, 0), true;
        });
        if (with_search)  // unless the window has gone along
            steps.push_back(
                [](HWND dialog) { return !GetDlgItem(dialog, id_term) && (press(dialog, IDCANCEL), true); });
        return steps;
    };
    const struct {
        int row;  // that is clicked; -1: none, the one of the open label or the first one found is marked
        bool with_search;
        std::vector<Answer> answers;
    } cases[] = {{-1, false, {}},         {-1, true, {}},           {7, false, {Answer::no}},
                 {3, true, {Answer::no}}, {3, true, {Answer::yes}}, {7, false, {Answer::yes}}};
    for (const auto& [row, with_search, given] : cases) {
        SCOPED_TRACE(std::to_string(row) + (with_search ? " with search" : ""));
        doc_open(doc_new_on_format(fmt_select_by_code(before, 1).value().format, 1), "");
        add_text("Riesling");
        answers.told.clear();
        answers.questions = {given.begin(), given.end()};
        const UiScript user(close_on(row, with_search));
        const bool begins = !given.empty() && given[0] == Answer::yes;
        EXPECT_EQ(fmt_show_selection_dialog(g_hwnd_main), begins);
        EXPECT_EQ(answers.told.size(), given.size());
        EXPECT_EQ(g_open.document.format.code != before, begins);
        EXPECT_EQ(g_open.document.elements().empty(), begins);
        if (begins) {
            EXPECT_EQ(answers.last(), "Mit „" + fmt_shown_name(g_open.document.format.name) + "“ neu beginnen?");
        }
    }
}

TEST_F(MainWindow, AfterASearchGivenUpTheSheetChosenBeforeIsThereAgain)
{
    std::string chosen;
    const UiScript user({[&](HWND dialog) {
                             select(dialog, 7);
                             chosen = g_open.document.format.code;
                             return press(dialog, id_find_format), true;
                         },
                         [&](HWND dialog) {
                             if (!GetDlgItem(dialog, id_term))
                                 return false;
                             type_into(dialog, id_term, "l7651");
                             select(dialog, 0);
                             return press(dialog, IDCANCEL), true;
                         },
                         [&](HWND dialog) {
                             if (GetDlgItem(dialog, id_term))
                                 return false;
                             EXPECT_EQ(g_open.document.format.code, chosen);
                             return press(dialog, IDCANCEL), true;
                         }});
    answers.questions = {Answer::no, Answer::no};  // to begin with either
    EXPECT_FALSE(fmt_show_selection_dialog(g_hwnd_main));
    EXPECT_TRUE(user.finished());
}

TEST_F(MainWindow, ATemplateBecomesANewDocumentOnTheSheetOfAnyBrand)
{
    const SheetFormat format = fmt_find_by_code("v5", 0).value();  // 8 cards with gaps
    const std::string templates = folder / "vorlagen\\Standard\\85x54\\";
    ASSERT_TRUE(create_folders(templates));
    add_text("Vorlage");
    ASSERT_TRUE(doc_save_file(templates + "Karte mit Name.dv1"));
    const auto original = read_file(templates + "Karte mit Name.dv1");
    doc_open(doc_new_on_format(format, 0), "");

    const UiScript user({[](HWND dialog) {
        EXPECT_EQ(SendDlgItemMessageA(dialog, 1152, LB_GETCOUNT, 0, 0), 1);
        SendDlgItemMessageA(dialog, 1152, LB_SETCURSEL, 0, 0);
        SetFocus(GetDlgItem(dialog, 1152));
        SendMessageA(dialog, WM_COMMAND, IDOK, 0);  // the Enter key
        return true;
    }});
    EXPECT_TRUE(fmt_show_selection_dialog(g_hwnd_main));
    ASSERT_EQ(g_open.document.elements().size(), 1u);
    EXPECT_EQ(g_open.document.elements()[0].text, "Vorlage");
    EXPECT_EQ(g_open.document.format, format);
    EXPECT_EQ(g_open.path, templates + "Karte mit Name.ds1");
    EXPECT_EQ(read_file(templates + "Karte mit Name.dv1"), original);
}

TEST_F(MainWindow, TheSeriesOfATemplateGoesOnOverTheWholeSheet)
{
    const std::string templates = folder / "vorlagen\\Standard\\85x54\\";
    ASSERT_TRUE(create_folders(templates));
    ElementRecord number;
    number.kind = ElementKind::running_number;
    number.text = number.source = "7";
    number.sub_kind = sub_kind_number_as_text, number.series_count = 2;
    g_open.document.elements() = {number};
    ASSERT_TRUE(doc_save_file(templates + "Nummern.dv1"));
    doc_open(doc_new_on_format(g_open.document.format, 0), "");

    const UiScript user({[](HWND dialog) {
        CheckDlgButton(dialog, 901, BST_CHECKED);
        SendDlgItemMessageA(dialog, 1152, LB_SETCURSEL, 0, 0);
        return press(dialog, 1165), true;
    }});
    EXPECT_TRUE(fmt_show_selection_dialog(g_hwnd_main));
    ASSERT_LT(2u, g_open.document.labels.size());
    EXPECT_EQ(1u, g_open.document.labels[1].elements.size());
    EXPECT_EQ(0u, g_open.document.labels[2].elements.size());
}

TEST_F(MainWindow, TheTableOfAStoredLabelDoesNotStayWithTheNextOne)
{
    for (const bool is_stored : {false, true}) {
        doc_open(doc_new_on_format(g_open.document.format, 0), is_stored ? "C:\\Karte.ds1" : "");
        g_open.document.database.path = "C:\\Kunden.dbf";
        add_text("|NAME").kind = ElementKind::db_field;
        const UiScript user({press_button(id_take)});
        EXPECT_TRUE(fmt_show_selection_dialog(g_hwnd_main));
        EXPECT_EQ(is_stored ? "" : "C:\\Kunden.dbf", g_open.document.database.path);
    }
}

TEST_F(MainWindow, TheOpenTableStaysWithAnotherSheetAndThatOfATemplateOnlyLookedAtDoesNot)
{
    const std::string templates = folder / "vorlagen\\Standard\\85x54\\";
    ASSERT_TRUE(create_folders(templates));
    add_text("Vorlage");
    g_open.document.database.path = "C:\\Muster.dbf";
    ASSERT_TRUE(doc_save_file(templates + "Karte.dv1"));
    doc_open(doc_new_on_format(g_open.document.format, 0), "");
    g_open.document.database.path = "C:\\Kunden.dbf";
    const UiScript user({[](HWND dialog) {
        SendDlgItemMessageA(dialog, 1152, LB_SETCURSEL, 0, 0);
        SendMessageA(dialog, WM_COMMAND, MAKEWPARAM(1152, LBN_SELCHANGE), 0);
        EXPECT_EQ(1u, g_open.document.elements().size());
        return press(dialog, id_take), true;
    }});
    EXPECT_TRUE(fmt_show_selection_dialog(g_hwnd_main));
    EXPECT_TRUE(g_open.document.elements().empty());
    EXPECT_EQ("C:\\Kunden.dbf", g_open.document.database.path);
    EXPECT_TRUE(doc_is_as_saved());
}

TEST_F(MainWindow, AFormOpensAsANewDocumentAndItsPreviewGoesAgain)
{
    ASSERT_TRUE(create_folders(folder / "vorlagen"));
    CopyFileA((built_program_folder() + "vorlagen\\quittung.dsx").c_str(), (folder / "vorlagen\\quittung.dsx").c_str(),
              FALSE);
    add_text("Meine Arbeit");
    const Document before = g_open.document;
    const auto choose_receipt = [](HWND dialog) {
        HWND tree = GetDlgItem(dialog, 300);
        const HTREEITEM forms = TreeView_GetChild(tree, TreeView_GetRoot(tree));
        TreeView_SelectItem(tree, TreeView_GetChild(tree, TreeView_GetNextSibling(tree, forms)));
    };
    {
        const UiScript user({[&](HWND dialog) {
            CheckDlgButton(dialog, 1039, BST_CHECKED);
            choose_receipt(dialog);
            EXPECT_GT(g_open.document.elements().size(), 10u);
            HWND tree = GetDlgItem(dialog, 300);
            TreeView_SelectItem(tree, TreeView_GetRoot(tree));
            EXPECT_TRUE(g_open.document.elements().empty());
            return press(dialog, IDCANCEL), true;
        }});
        EXPECT_FALSE(doc_show_design_dialog(g_hwnd_main));
        EXPECT_EQ(g_open.document, before);
    }
    const UiScript user({[&](HWND dialog) {
        choose_receipt(dialog);
        return press(dialog, 200), true;
    }});
    EXPECT_TRUE(doc_show_design_dialog(g_hwnd_main));
    EXPECT_EQ(g_open.path, folder / "vorlagen\\quittung.ds");
}

TEST_F(MainWindow, ABannerIsMadeInItsDialog)
{
    const UiScript user({[](HWND dialog) {
                             CheckRadioButton(dialog, 3201, 3202, 3202);
                             for (const char* refused : {"1", "30"}) {  // lying pages: that many are too long
                                 SetDlgItemTextA(dialog, 3302, refused);
                                 press(dialog, IDOK);
                             }
                             return true;
                         },
                         [](HWND dialog) {
                             SetDlgItemTextA(dialog, 3302, "4");
                             return press(dialog, IDOK), true;
                         }});
    EXPECT_TRUE(fmt_show_banner_dialog(g_hwnd_main));
    EXPECT_EQ(g_open.document.format.label_height, 4 * 290);
    EXPECT_EQ(ini_read("Banner", "Anzahl"), "4");
}

TEST_F(MainWindow, TheAddressOfEachEnvelopeBeginsBelowTheStampAndOnItsWindow)
{
    for (const char* code :
         {"*9", "U1", "U2", "U3", "U4", "U5", "U6", "U7", "U8", "U9", "Ua", "Ub", "Uc", "Ud", "Ue", "Uf", "Ug"}) {
        const SheetFormat envelope = fmt_select_by_code(code, 3).value().format;
        const AddressFrame frame = fmt_standard_frame(code).value();
        const int left_mm = rounded(units_to_mm(frame.x)), top_mm = rounded(units_to_mm(frame.y));
        EXPECT_GE(top_mm, 40) << envelope.name;
        EXPECT_LE(top_mm + frame.height_mm + 10, envelope.sheet_height) << envelope.name;
        EXPECT_LE(left_mm + frame.width_mm + 10, envelope.sheet_width) << envelope.name;
        const bool has_window = envelope.name.find("mit Fenster") != std::string::npos;
        EXPECT_TRUE(!has_window || left_mm == 20) << envelope.name;
    }
}

TEST_F(MainWindow, TheAddressOfAnEnvelopeMovesToTypedMeasures)
{
    constexpr int place_address = 1170, from_left = 101, pixel = 400, mm = 401;
    const SheetFormat envelope = fmt_select_by_code("U1", 3).value().format;
    doc_open(doc_new_on_format(envelope, 3), "");
    const AddressFrame before = fmt_envelope_aids(envelope).frame;
    const UiScript user({[&](HWND dialog) {
        const auto frame_after = [&](std::initializer_list<int> buttons) {
            for (const int button : buttons)
                SendDlgItemMessageA(dialog, button, BM_CLICK, 0, 0);
            SendMessageA(dialog, WM_COMMAND, IDOK, 0);
            return fmt_envelope_aids(envelope).frame;
        };
        EXPECT_EQ(frame_after({pixel, mm}), before) << "less is shown than is kept";
        type_into(dialog, from_left, "20");
        EXPECT_EQ(frame_after({pixel}).x, rounded(mm_to_units(20)));
        EXPECT_EQ(frame_after({}).y, before.y);
        type_into(dialog, from_left, "9999");
        EXPECT_EQ(frame_after({}).x, rounded(mm_to_units(20))) << "that is beside the envelope";
        return press(dialog, IDCANCEL), true;
    }});
    app_run_command(place_address);
    EXPECT_TRUE(user.finished());
}

TEST_F(MainWindow, ThePictureBelowASheetIsFoundAgain)
{
    CopyFileA((built_program_folder() + "ppd_m.hl4").c_str(), (folder / "ppd_m.hl4").c_str(), FALSE);
    doc_open(doc_new_on_format(fmt_select_by_code("m1", 2).value().format, 2), "");
    EXPECT_TRUE(g_open.document.work_area_picture.bitmap);
    add_text("Zum Geburtstag");
    ASSERT_TRUE(doc_save_file(folder / "Karte.ds1"));
    ASSERT_TRUE(doc_load_file(folder / "Karte.ds1"));
    EXPECT_TRUE(g_open.document.work_area_picture.bitmap);
    EXPECT_TRUE(answers.told.empty()) << answers.last();
}
