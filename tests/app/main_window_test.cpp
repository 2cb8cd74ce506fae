#include "main_window.h"

#include <gtest/gtest.h>

#include <string_view>
#include <utility>

#include "app/commands.h"
#include "app/font_boxes.h"
#include "app/menus.h"
#include "app/status_bar.h"
#include "app/view_zoom.h"
#include "barcode/series.h"
#include "canvas/element_clipboard.h"
#include "canvas/label_change.h"
#include "canvas/selecting.h"
#include "canvas/sheet_overview.h"
#include "canvas/text_input.h"
#include "canvas/text_place.h"
#include "canvas/view_aids.h"
#include "doc/candidate_format.h"
#include "files/catalogue_entry_dialog.h"
#include "files/document_files.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "kits/imaging/picture_file.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/measure.h"
#include "support/settings.h"
#include "text/arc_text.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "text_dialogs/arc_dialog.h"
#include "ui/command_numbers.h"
#include "ui/help.h"
#include "ui/main_window.h"

static UiScript::Step close_file_management()
{
    return [](HWND sheet) { return press(sheet, IDCANCEL), true; };
}

static UiScript::Step save_as(const char* name)
{
    return [=](HWND sheet) {
        const HWND page = FindWindowExA(sheet, nullptr, "#32770", nullptr);
        SetDlgItemTextA(page, 900, name);
        return press(page, 702), true;
    };
}

// Whoever says "Ja" and then cancels the file's name wants neither to lose his work nor to leave.
TEST_F(MainWindow, AsksBeforeWorkIsLost)
{
    struct {
        const char* what;
        Answer answer;
        std::vector<UiScript::Step> steps;
        bool leaves;
    } const cases[] = {
        {"cancelled", Answer::cancel, {}, false},
        {"cancelled at the file's name", Answer::yes, {close_file_management()}, false},
        {"not to be saved", Answer::no, {}, true},
        {"saved", Answer::yes, {save_as("Wein")}, true},
    };
    add_text("Wein");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        g_open.modified = true;
        answers.questions = {c.answer};
        UiScript user(c.steps);
        EXPECT_EQ(c.leaves, app_confirm_discard());
        EXPECT_TRUE(user.finished());
        EXPECT_EQ(1u, g_open.document.elements().size());
    }
    EXPECT_TRUE(file_exists(g_open.path)) << g_open.path;
    answers.told.clear();
    EXPECT_TRUE(app_confirm_discard()) << "nothing has changed since";
    EXPECT_TRUE(answers.told.empty());
    DeleteFileA(g_open.path.c_str());
    answers.questions = {Answer::cancel};
    EXPECT_FALSE(app_confirm_discard()) << "a colleague has deleted it";
    EXPECT_EQ(0u, answers.last().find("Wein.ds1\n")) << "who has changed yesterday's label sees what he replaces";
    EXPECT_TRUE(answers.last().find("an ihrem Platz") != std::string::npos) << "who has changed nothing hears why";
}

TEST_F(MainWindow, LinesAndBackgroundsAreWorkTooAndCanBeSaved)
{
    const Document blank = g_open.document;
    EXPECT_FALSE(app_command_available(command_save));
    void (*const works[])(Document&) = {
        [](Document& document) { document.background.kind = LabelBackground::colour; },
        [](Document& document) { document.help_lines = {{.position = 20, .length = 50}}; },
        [](Document& document) { document.division = {.tabs = 20, .letters = true, .printed = true}; },
    };
    for (const auto& work : works) {
        SCOPED_TRACE(&work - works);
        doc_open(blank, "");
        work(g_open.document);
        g_open.modified = true;
        answers.questions = {Answer::cancel};
        EXPECT_FALSE(app_confirm_discard());
        EXPECT_TRUE(app_command_available(command_save));
    }
}

// Out of a sheet that stays unsaved, too: then the label goes that was saved.
TEST_F(MainWindow, ANewLabelIsSavedOnTheWayToItsExport)
{
    constexpr int id_name = 900, id_save = 702, id_with_fonts = 223;
    for (const char* name : {"Met", "Wein"}) {
        doc_open(g_open.document, "");
        add_text(name);
        if (name == std::string("Wein"))
            g_open.document.labels.at(1).elements = g_open.document.elements();
        const UiScript user(
            {[=](HWND sheet) {
                 SetDlgItemTextA(shown_page(sheet), id_name, name);
                 return press(shown_page(sheet), id_save), true;
             },
             [](HWND dialog) { return GetDlgItem(dialog, id_with_fonts) && (press(dialog, IDCANCEL), true); }});
        app_run_command(command_export_archive);
        EXPECT_TRUE(user.finished()) << name;
    }
}

TEST_F(MainWindow, ASheetSavedYesterdayIsFoundWhereOpeningBegins)
{
    constexpr int id_files = 405, id_open = 602;
    add_text("Chor");
    const std::string path = join_path(folders.data, "Chor.ds");
    ASSERT_TRUE(file_save_document(path));
    doc_open(g_open.document, "");
    g_open.sheet_view = false;
    const UiScript user({[=](HWND sheet) {
        const HWND files = GetDlgItem(shown_page(sheet), id_files);
        if (!ListView_GetItemCount(files))
            return false;
        ListView_SetItemState(files, 0, LVIS_SELECTED, LVIS_SELECTED);
        return press(shown_page(sheet), id_open), true;
    }});
    app_run_command(command_open);
    EXPECT_EQ(g_open.path, path);
}

TEST_F(MainWindow, SavesWhenClosedBesideAWindowThatRefusesCommands)
{
    add_text("Wein");
    ASSERT_TRUE(file_save_document(folder / "Wein.ds1"));
    cat_show_entry_dialog(g_hwnd_main);
    ASSERT_TRUE(g_canvas.commands_refused);
    EXPECT_FALSE(app_command_available(288));
    g_open.modified = true;
    answers.questions = {Answer::yes};
    EXPECT_TRUE(app_confirm_discard());
    EXPECT_FALSE(g_open.modified);
    EXPECT_TRUE(app_command_available(288));
}

TEST_F(MainWindow, AsksForTheCatalogueEntryBeingTypedBeforeItCloses)
{
    constexpr int title = 201;
    add_text("Wein");
    ASSERT_TRUE(file_save_document(folder / "Wein.ds1"));
    cat_show_entry_dialog(g_hwnd_main);
    SetDlgItemTextA(g_modeless_dialog, title, "Riesling");
    for (const Answer answer : {Answer::cancel, Answer::no}) {
        answers.questions = {answer};
        EXPECT_EQ(answer == Answer::no, SendMessageA(g_hwnd_main, WM_QUERYENDSESSION, 0, 0));
        EXPECT_EQ(answer == Answer::no, g_modeless_dialog == nullptr);
    }
}

TEST_F(MainWindow, SavesWhenClosedWhileTheNextCommandWouldShowItsHelp)
{
    add_text("Wein");
    ASSERT_TRUE(file_save_document(folder / "Wein.ds1"));
    for (const bool by_pointer : {true, false}) {
        g_open.modified = true;
        g_canvas.tool = {by_pointer ? ToolMode::help_pointer : ToolMode::select};
        help_request.page = !by_pointer;
        answers.questions = {Answer::yes};
        EXPECT_TRUE(app_confirm_discard());
        EXPECT_FALSE(g_open.modified);
    }
}

// Windows ends the program without closing its window.
TEST_F(MainWindow, KeepsPlaceAndFormatWhenWindowsShutsDown)
{
    undo_take_step(g_open.document);
    ASSERT_FALSE(list_folder(folders.temp, "0#tmpund.*").empty());
    SetWindowPos(g_hwnd_main, nullptr, 30, 40, 700, 500, SWP_NOZORDER);
    g_open.modified = false;
    EXPECT_TRUE(SendMessageA(g_hwnd_main, WM_QUERYENDSESSION, 0, 0));
    SendMessageA(g_hwnd_main, WM_ENDSESSION, FALSE, 0);
    EXPECT_EQ(1, undo_step_count()) << "another program did not agree";
    SendMessageA(g_hwnd_main, WM_ENDSESSION, TRUE, 0);
    EXPECT_EQ(700, ini_read_int("Main", "W"));
    EXPECT_EQ("iv", ini_read("Auswahl", "ID"));
    EXPECT_TRUE(list_folder(folders.temp, "0#tmpund.*").empty()) << "the next start would take them for rescued work";
}

// What a dialog shows meanwhile is not what the user has made, and what he enters there only he can take or leave.
TEST_F(MainWindow, DoesNotEndOverAnOpenDialog)
{
    add_text("Wein");
    undo_take_step(g_open.document);
    canvas_select({0});
    const UiScript user({[&](HWND dialog) {
        EXPECT_FALSE(SendMessageA(g_hwnd_main, WM_QUERYENDSESSION, 0, 0));
        SendMessageA(g_hwnd_main, WM_CLOSE, 0, 0);
        EXPECT_TRUE(answers.told.empty());
        SendMessageA(g_hwnd_main, WM_ENDSESSION, TRUE, 0);
        EXPECT_FALSE(list_folder(folders.temp, "0#tmpund.*").empty()) << "by force: the next start offers it";
        return press(dialog, IDCANCEL), true;
    }});
    app_run_command(command_font);
    EXPECT_TRUE(user.finished());
}

TEST_F(MainWindow, NewLabelForgetsTheOldOne)
{
    constexpr int new_label = 147;
    add_text("Wein");
    canvas_select({0});
    g_element_clipboard.elements = g_open.document.elements();
    g_open.view.zoom = 0.25;
    g_canvas.fit_page = false;
    answers.questions = {Answer::no};
    app_run_command(new_label);
    handle_messages();
    EXPECT_TRUE(g_open.document.elements().empty());
    EXPECT_TRUE(g_open.selection.empty());
    EXPECT_TRUE(g_element_clipboard.elements.empty());
    EXPECT_TRUE(g_canvas.fit_page) << "all of it is seen";
}

TEST_F(MainWindow, NewLabelHasALargerWorkSurfaceWhereItsNeighboursLeaveRoom)
{
    constexpr int new_label = 147;
    SheetFormat& format = g_open.document.format;
    const double close = format.label_width, apart = format.label_width + 10;
    struct {
        double pitch;
        bool wanted;
        double units;
    } const cases[] = {{apart, true, 15}, {apart, false, 0}, {close, true, 0}};
    for (const auto& c : cases) {
        format.pitch_x = c.pitch, format.pitch_y = apart;
        g_wants_larger_surface = c.wanted;
        app_run_command(new_label);
        EXPECT_NEAR(c.units, mm_to_units(format.surface_margin_x), 1e-9);
        EXPECT_NEAR(c.units, mm_to_units(format.surface_margin_y), 1e-9);
    }
    g_wants_larger_surface = true;
}

// Else each number would come out alone on a sheet.
TEST_F(MainWindow, SeriesOfASingleLabelArePrintedFromItsFile)
{
    add_text("|<Januar").kind = ElementKind::month_series;
    g_open.document.elements()[0].series_count = 12;
    for (const int command : {650 /* Drucken */, 1588 /* Druck Vorschau */}) {
        answers.told.clear();
        answers.questions = {Answer::no};
        app_run_command(command);
        EXPECT_TRUE(answers.last().starts_with("Um Serien zu drucken")) << command;
    }
}

// He sees but the open label and takes it for all of them.
TEST_F(MainWindow, WhatWasAddedToALabelAfterItsSeriesCanBePrintedOnAll)
{
    Document& document = g_open.document;
    add_text("1").kind = ElementKind::running_number;
    ElementRecord& number = document.elements()[0];
    number.sub_kind = sub_kind_number_as_text, number.source = "1", number.series_count = 20, number.series_step = 1;
    ser_spread_series(document, 0);
    add_text("Archiv", 60);
    const std::vector<LabelPosition> before = document.labels;
    for (const Answer answer : {Answer::no, Answer::yes}) {
        answers.questions = {answer};
        const UiScript user({press_button(IDCANCEL)});
        app_run_command(command_print_sheet);
        EXPECT_TRUE(answers.questions.empty()) << "he was asked";
        for (int label = 0; label < static_cast<int>(document.labels.size()); ++label) {
            const Elements& elements = document.labels[label].elements;
            EXPECT_EQ(elements.at(0).text, std::to_string(label + 1));
            EXPECT_EQ(elements.back().text == "Archiv", label == 0 || answer == Answer::yes) << label;
        }
    }
    EXPECT_GT(g_canvas.layout.panel_width, 0) << "the overview shows that what comes next is on one label";
    undo_step_back();
    EXPECT_TRUE(document.labels == before);
}

static bool typed_with(std::initializer_list<int> held, int key, UINT press = WM_KEYDOWN, LPARAM details = 0)
{
    BYTE keys[256] = {}, before[256];
    GetKeyboardState(before);
    for (int pressed : held)
        keys[pressed] = 0x80;
    SetKeyboardState(keys);
    MSG message = {};
    message.hwnd = GetFocus();
    message.message = press;
    message.wParam = key;
    message.lParam = details;
    const bool typed = !app_is_command_key(message);
    SetKeyboardState(before);
    return typed;
}

TEST_F(MainWindow, RightAltKeyTypesCharacters)
{
    const int before = static_cast<int>(measure_unit);
    EXPECT_FALSE(typed_with({VK_CONTROL, VK_LCONTROL}, '1')) << "100 %";
    for (int key : {int{'Q'} /* @ */, int{'M'} /* µ */, int{'E'} /* € */, VK_OEM_102 /* | */})
        EXPECT_TRUE(typed_with({VK_CONTROL, VK_LCONTROL, VK_MENU, VK_RMENU}, key)) << key;
    EXPECT_EQ(before, static_cast<int>(measure_unit));
}

TEST_F(MainWindow, KeysOfEditingBelongToTheBoxThatHasTheFocus)
{
    add_text("Wein");
    const HWND faces = GetWindow(GetDlgItem(g_hwnd_main, 1), GW_CHILD), sizes = GetWindow(faces, GW_HWNDNEXT);
    for (const HWND box : {faces, sizes, g_canvas.canvas}) {
        SetFocus(box);
        const bool in_box = box != g_canvas.canvas;
        for (const char key : {'A', 'C', 'X', 'V', 'Z'}) {
            EXPECT_EQ(typed_with({VK_CONTROL, VK_LCONTROL}, key), in_box) << key;
            EXPECT_EQ(GetFocus(), box) << key;
        }
        EXPECT_FALSE(typed_with({VK_CONTROL, VK_LCONTROL}, '1')) << "100 %";
    }
}

// Who puts a field on the label from its list takes it back or deletes it at once.
TEST_F(MainWindow, KeysInAListBesideTheLabelAreMeantForTheLabel)
{
    const struct {
        const char* control;
        WPARAM key;
        bool is_for_label;
    } cases[] = {{"LISTBOX", VK_DELETE, true}, {"LISTBOX", VK_DOWN, false}, {"EDIT", VK_DELETE, false}};
    g_modeless_dialog = CreateWindowA("STATIC", "", WS_POPUP, 0, 0, 9, 9, g_hwnd_main, nullptr, nullptr, nullptr);
    for (const auto& c : cases) {
        MSG message = {};
        HWND control = CreateWindowA(c.control, "", WS_CHILD, 0, 0, 9, 9, g_modeless_dialog, nullptr, nullptr, nullptr);
        message.hwnd = control, message.message = WM_KEYDOWN, message.wParam = c.key;
        app_give_key_to_label(message);
        EXPECT_EQ(message.hwnd, c.is_for_label ? g_canvas.canvas : control) << c.control << c.key;
    }
    DestroyWindow(std::exchange(g_modeless_dialog, nullptr));
}

static int menus_opened = 0;

static LRESULT CALLBACK count_menus(HWND frame, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    if (message == WM_SYSCOMMAND && (wparam & 0xFFF0) == SC_KEYMENU)
        return ++menus_opened, 0;
    return DefSubclassProc(frame, message, wparam, lparam);
}

TEST_F(MainWindow, CommandsWithAltLeaveTheKeysToTheLabel)
{
    constexpr LPARAM with_alt = 1 << 29;
    SetWindowSubclass(g_hwnd_main, count_menus, 1, 0);
    const auto menus_after = [&](std::initializer_list<int> keys) {
        menus_opened = 0;
        SendMessageA(g_hwnd_main, WM_SYSKEYDOWN, VK_MENU, with_alt);
        for (const int key : keys)
            EXPECT_FALSE(typed_with({VK_MENU, VK_LMENU}, key, WM_SYSKEYDOWN, with_alt));
        SendMessageA(g_hwnd_main, WM_KEYUP, VK_MENU, 0);
        return menus_opened;
    };
    EXPECT_EQ(menus_after({}), 1);
    EXPECT_EQ(menus_after({VK_BACK}), 0) << "what is typed next would choose from the menus";
}

TEST_F(MainWindow, KeysOfGreyedCommandsTellWhatMustBeSelected)
{
    add_text("Wein");
    const auto told_by = [&](int key) {
        answers.told.clear();
        typed_with({VK_CONTROL, VK_LCONTROL}, key);
        return answers.last();
    };
    g_open.document.elements()[0].kind = ElementKind::barcode;
    g_open.selection = {0};
    EXPECT_FALSE(app_command_available(command_font));
    EXPECT_EQ(ui_string(txt::diese_funktion_wird_fuer_dieses_32508), told_by('F'));
    g_open.selection.clear();
    EXPECT_FALSE(app_command_available(command_copy));
    EXPECT_NE("", told_by('C'));
    answers.told.clear();
    typed_with({VK_SHIFT, VK_LSHIFT}, VK_F5);
    EXPECT_EQ("", answers.last()) << "nothing is selected, as the user wants it";
    g_canvas.commands_refused = true;
    EXPECT_EQ("", told_by('C')) << "a window holds work that is not on the label yet";
    g_canvas.commands_refused = false;
}

TEST(FillingZoom, ShowsTheWholeLabel)
{
    EXPECT_DOUBLE_EQ(0.5, app_filling_zoom({800, 600}, {400, 100}));
    EXPECT_DOUBLE_EQ(2, app_filling_zoom({800, 600}, {400, 1200}));
    EXPECT_DOUBLE_EQ(1, app_filling_zoom({0, -5}, {400, 1200})) << "no window yet";
    EXPECT_DOUBLE_EQ(1, app_filling_zoom({800, 600}, {0, 0}));
}

TEST_F(MainWindow, StatusBarTellsFontPlaceAngleAndFormat)
{
    measure_unit = MeasureUnit::pixel;
    EXPECT_EQ("", app_status_texts(g_open.scene(), {}, 0, true)[panel_font]);
    add_text("Wein").angle = 400;
    EXPECT_EQ("Schr.:Arial", app_status_texts(g_open.scene(), {}, 0, true)[panel_font]) << "it is being typed";
    EXPECT_EQ("", app_status_texts(g_open.scene(), {}, 0, false)[panel_font]);
    add_text("Bier", 100).face_name = "Eine Schrift mit langem Namen";
    const StatusTexts one = app_status_texts(g_open.scene(), {0}, 0, true);
    EXPECT_EQ("Schr.:Arial", one[panel_font]);
    EXPECT_EQ("X:  10", one[panel_x]);
    EXPECT_EQ("Winkel:  40\xB0", one[panel_angle]);
    EXPECT_EQ(g_open.document.format.name, one[panel_format]);
    const StatusTexts both = app_status_texts(g_open.scene(), {0, 1}, 1, true);
    EXPECT_EQ("Winkel: ", both[panel_angle]) << "they differ";
    EXPECT_EQ(24u, both[panel_font].size());

    ElementRecord bow = add_text("Sonnenhof", 100);
    bow.arc_amount = 1, bow.arc_radius = bow.arc_extra = 60;
    for (const int orientation : {0, 90}) {
        g_open.view.orientation = orientation;
        for (const int turn : {0, 180}) {  // as its dialog tells it
            ElementRecord& shown = g_open.document.elements()[2] = bow;
            text_set_arc_middle(shown, 90 + turn);
            geo_place_rotated(g_open.scene(), shown);
            EXPECT_EQ(turn == 0 ? "Winkel:   0\xB0" : "Winkel: 180\xB0",
                      app_status_texts(g_open.scene(), {2}, 2, false)[panel_angle]);
        }
    }
    g_open.view.orientation = 0;
    measure_unit = MeasureUnit::mm;
}

TEST_F(MainWindow, StatusBarTellsThatADuplicateHidesItsOriginalUntilItIsMoved)
{
    for (const bool grouped : {false, true}) {
        doc_open(g_open.document, "");
        g_open.document.elements().clear();
        for (const char* text : {"Wein", "Bier"}) {
            ElementRecord& element = add_text(text, text[0]);
            element.set_state(state_grouped, grouped), element.group_number = grouped;
        }
        g_open.selection = {0, 1};
        const std::string before = app_status_hint();
        app_run_command(command_duplicate);
        EXPECT_EQ(app_status_hint(), answers.last()) << grouped;
        for (const int copy : g_open.selection)
            g_open.document.elements()[copy].left += 20;
        EXPECT_EQ(app_status_hint(), before) << grouped;
    }
}

TEST_F(MainWindow, PlacesInTheStatusBarFollowUnitAndPrinter)
{
    add_text("Wein", 189);
    struct {
        MeasureUnit unit;
        double printer_offset_mm;
        const char* text;
    } const cases[] = {
        {MeasureUnit::pixel, 10, "X: 189"},  {MeasureUnit::mm, 0, "X: 50 mm"},      {MeasureUnit::mm, 10, "X: 51 mm"},
        {MeasureUnit::mm, -900, "X:  0 mm"}, {MeasureUnit::inch, 10, "X:2,007 i."},
    };
    add_text("Bier", 189);
    for (const auto& c : cases) {
        measure_unit = c.unit;
        for (const Selection& selection : {Selection{}, {0}, {0, 1}})  // it is being typed, alone, with others
            EXPECT_EQ(c.text, app_status_texts(g_open.scene(), selection, 0, selection.empty(),
                                               {c.printer_offset_mm, 0})[panel_x]);
    }
    measure_unit = MeasureUnit::mm;
}

TEST_F(MainWindow, WholeLabelNeedsNoScrolling)
{
    for (const bool rulers : {false, true}) {
        g_canvas.rulers = rulers;
        app_show_whole_label();
        EXPECT_EQ(g_canvas.scroll_max.x, 0) << rulers;
        EXPECT_EQ(g_canvas.scroll_max.y, 0) << rulers;
    }
}

TEST_F(MainWindow, RulersShowAnotherUnitAtOnce)
{
    const WindowPicture millimetres(g_canvas.desk);
    app_run_command(193);
    EXPECT_NE(WindowPicture(g_canvas.desk).colours, millimetres.colours);
    app_run_command(190);
    EXPECT_EQ(WindowPicture(g_canvas.desk).colours, millimetres.colours);
}

TEST(FontSizes, ArePointsForUsersAndDotsInElements)
{
    const std::pair<double, int> sizes[] = {{7.5, -31}, {8, -33}, {10, -42}, {12, -50}, {72, -300}};
    for (const auto& [points, dots] : sizes)
        EXPECT_EQ(text_font_height(points), dots) << points;
    for (double points = 6; points <= 400; points += 0.5)  // the box goes on showing what was chosen
        EXPECT_EQ(text_font_size(text_font_height(points)), shown_decimal(points, 1));
    EXPECT_EQ(text_font_size(-40), "10") << "as labels had it before";
}

static void choose(HWND box, const char* entry)
{
    SetFocus(box);  // only then is its list filled
    SendMessageA(box, CB_SELECTSTRING, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(entry));
    SendMessageA(GetParent(box), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(box), CBN_SELENDOK),
                 reinterpret_cast<LPARAM>(box));
}

TEST_F(MainWindow, FontBoxesChangeTheSelectedTexts)
{
    const HWND toolbar = GetDlgItem(g_hwnd_main, 1);
    const HWND faces = GetWindow(toolbar, GW_CHILD), sizes = GetWindow(faces, GW_HWNDNEXT);
    const auto text = [](int index) -> const ElementRecord& { return g_open.document.elements()[index]; };
    add_text("Wein");
    add_text("Ein Text, der rechts anst\xF6\xDFt", 200);
    g_open.selection = {0, 1};
    g_text_font.lfCharSet = SYMBOL_CHARSET;  // the last text had signs in place of letters
    choose(faces, "Courier New");
    EXPECT_EQ(SendMessageA(faces, CB_GETCOUNT, 0, 0), std::ssize(text_installed_fonts(false))) << "OpenType, too";
    choose(sizes, "24");
    EXPECT_EQ(ANSI_CHARSET, g_text_font.lfCharSet);
    EXPECT_EQ("Courier New", text(0).face_name);
    EXPECT_EQ("Courier New", text(1).face_name);
    EXPECT_EQ(-50, text(0).font_height) << "the other one would leave the label, and the user was told";
    choose(sizes, "14");
    for (const int index : {0, 1})
        EXPECT_EQ(text_font_height(14), text(index).font_height);
    EXPECT_LT(text(1).left, 200) << "it has moved as far as it needs";
    const int steps = undo_step_count();
    choose(faces, "Courier New");
    EXPECT_EQ(steps, undo_step_count()) << "nothing has changed";
    undo_step_back();
    undo_step_back();
    EXPECT_EQ("Arial", text(0).face_name);

    change_label([](Document& document) { document.elements()[0].set_letter_height(text_font_height(7.5)); });
    canvas_select({0});
    char shown[9];
    GetWindowTextA(sizes, shown, sizeof shown);
    EXPECT_STREQ(shown, "7,5") << "which is not in the list";
    const auto type_size = [&](std::string_view typed) {
        SetFocus(sizes);
        for (const char letter : typed)
            SendMessageA(sizes, WM_CHAR, letter, 1);
        SendMessageA(sizes, WM_KEYDOWN, VK_RETURN, 0);
        return text(0).font_height;
    };
    EXPECT_EQ(text_font_height(8.5), type_size("8,5")) << "nor is this one";
    EXPECT_EQ(text_font_height(5), type_size("5")) << "and not 50";
    EXPECT_EQ(text_font_height(9), type_size("1\x01"
                                             "9"))
        << "Ctrl+A has marked what was there";
    g_open.selection.clear();  // new texts have room for any size
    const FormatCode code = std::exchange(g_open.document.format.code, banner_code);
    type_size("500");
    EXPECT_EQ(text_font_size(g_text_font.lfHeight), "500") << "and not 50";
    g_open.document.format.code = code;
    type_size("500");
    EXPECT_EQ(text_font_size(g_text_font.lfHeight), "400") << "the largest that there is";
    canvas_select({0});
    type_size("8,5");

    canvas_select({0, 1});
    GetWindowTextA(sizes, shown, sizeof shown);
    EXPECT_STREQ(shown, "") << "they differ";
    change_label([](Document& document) { document.elements()[1].set_letter_height(text_font_height(8.5)); });
    GetWindowTextA(sizes, shown, sizeof shown);
    EXPECT_STREQ(shown, "8,5");

    RECT box;
    GetWindowRect(sizes, &box);
    SetCursorPos(box.left + 5, box.top + 5);
    choose(sizes, "24");
    EXPECT_EQ(GetFocus(), sizes) << "a double click has closed the list, and a size may be typed";
    EXPECT_EQ(text_font_height(8.5), text(0).font_height);
    SetCursorPos(0, 0);
}

TEST_F(MainWindow, TellsAtOnceThatATypedFontIsNotInstalled)
{
    const HWND faces = GetWindow(GetDlgItem(g_hwnd_main, 1), GW_CHILD);
    add_text("Wein");
    canvas_select({0});
    const struct {
        std::string typed;
        const char* face;
        bool is_missing;
    } rows[] = {{"Courier N", "Courier New", false},
                {"Couxxia", "Courier New", true},
                {"Arail\b\b\bial", "Arial", false},
                {"Couxxia\b\b\b\b\b\b\b", "Arial", false}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.typed);
        answers.told.clear();
        SetFocus(faces);
        for (const char letter : row.typed)
            SendMessageA(faces, WM_CHAR, letter, 1);
        SendMessageA(faces, WM_KEYDOWN, VK_RETURN, 0);
        EXPECT_EQ(g_open.document.elements()[0].face_name, row.face);
        char shown[LF_FACESIZE];
        GetWindowTextA(faces, shown, sizeof shown);
        EXPECT_STREQ(shown, row.face);
        EXPECT_EQ(answers.last().find(row.typed) != std::string::npos, row.is_missing);
        EXPECT_EQ(answers.told.size(), row.is_missing);
    }
    SetFocus(faces);
    SendMessageA(faces, WM_CHAR, '#', 1);
    SendMessageA(faces, WM_KEYDOWN, VK_DOWN, 0);
    SendMessageA(faces, WM_KEYDOWN, VK_RETURN, 0);
    EXPECT_TRUE(answers.told.empty()) << "a font of the list was chosen after all";
}

TEST_F(MainWindow, ANewBowAtTheTopGetsLargerLetters)
{
    const HWND sizes = GetWindow(GetWindow(GetDlgItem(g_hwnd_main, 1), GW_CHILD), GW_HWNDNEXT);
    add_text("Goldene Hochzeit");
    g_open.selection = {0};
    ASSERT_TRUE(text_bend_selected_at_once(nullptr));
    choose(sizes, "16");
    const ElementRecord& bow = g_open.document.elements()[0];
    EXPECT_EQ(text_font_height(16), bow.font_height);
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), bow));
    choose(sizes, "300");
    EXPECT_EQ(text_font_height(16), bow.font_height) << "no place has room for it";
}

TEST_F(MainWindow, LargerLettersRoundALabelStayInsideItsEdge)
{
    doc_open(doc_new_on_format(fmt_select_by_code("0o", 1).value().format, 1), "");
    add_text("Honig vom Hof");
    g_open.selection = {0};
    ASSERT_TRUE(text_bend_selected_at_once(nullptr));
    const auto top_of_text = [] { return geo_get_element_view_box(g_open.scene(), g_open.document.elements()[0]).top; };
    const int top = top_of_text();
    choose(GetWindow(GetWindow(GetDlgItem(g_hwnd_main, 1), GW_CHILD), GW_HWNDNEXT), "16");
    EXPECT_EQ(text_font_height(16), g_open.document.elements()[0].font_height);
    constexpr int rounding_px = 5;
    EXPECT_NEAR(top_of_text(), top, rounding_px);
}

TEST_F(MainWindow, ATextCircleIsMadeOfTheTypedTextOnceItHasLetters)
{
    add_text("");
    g_open.selection = {0};
    app_run_command(command_text_circle);
    EXPECT_EQ(1u, answers.told.size());
    canvas_place_caret(0, 0);
    canvas_type_character('A');
    app_run_command(command_text_circle);
    EXPECT_EQ(1u, answers.told.size());
    EXPECT_NE(0, g_open.document.elements()[0].arc_amount);
}

TEST_F(MainWindow, WhoWantsAFieldRoundACdReadsThatItRunsStraight)
{
    doc_open(doc_new_on_format(fmt_select_by_code("br", 1).value().format, 1), "");
    add_text("|TITEL");
    g_open.document.elements()[0].kind = ElementKind::db_field;
    g_open.selection = {0};
    app_run_command(command_text_circle);
    ASSERT_EQ(1u, answers.told.size());
    EXPECT_TRUE(answers.last().starts_with("Text aus einer Tabelle steht immer gerade.")) << answers.last();
}

TEST_F(MainWindow, TextsStayOnTheirHelpLineWhateverTheirSize)
{
    constexpr int size = 980;
    const auto type_width = [](HWND dialog) { return SetDlgItemTextA(dialog, 200, "20"), press(dialog, IDOK), true; };
    const struct {
        const char* name;
        std::function<void()> change;
    } cases[] = {
        {"size box", [] { choose(GetWindow(GetWindow(GetDlgItem(g_hwnd_main, 1), GW_CHILD), GW_HWNDNEXT), "24"); }},
        {"bold", [] { tb_switch_bold(); }},
        {"size dialog",
         [=] {
             const UiScript user({type_width});
             app_run_command(size);
         }},
        {"typing",
         [] {
             canvas_place_caret(0, 4);
             canvas_type_character('!');
         }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        doc_open(doc_new_on_format(fmt_select_by_code("iv", 1).value().format, 1), "");
        g_open.document.help_lines = {{.position = 30, .start = 10, .length = 60}};
        ElementRecord& text = add_text("Wein");
        text.help_line_align = on_help_line | on_help_line_only | at_line_end;
        view_align_element_to_help_line(g_open.document, text);
        const auto end = [] {
            const RECT box =
                geo_get_exact_box({g_open.document, geo_unit_view(g_open.document)}, g_open.document.elements()[0]);
            return std::pair(box.right, box.bottom);
        };
        const auto before = end();
        const ElementRecord drawn = text;
        canvas_select({0});
        c.change();
        EXPECT_NE(drawn, g_open.document.elements()[0]);
        EXPECT_EQ(before, end());
    }
}

TEST_F(MainWindow, TheFontOfATextBeingTypedIsAChangeToSaveAndAStepOfItsOwn)
{
    add_text("Wein");
    canvas_place_caret(0, 4);
    canvas_type_character('e');
    g_open.modified = false;
    choose(GetWindow(GetDlgItem(g_hwnd_main, 1), GW_CHILD), "Courier New");
    EXPECT_EQ("Courier New", g_open.document.elements()[0].face_name);
    EXPECT_TRUE(g_open.modified);
    canvas_type_character('!');
    undo_step_back();
    EXPECT_EQ("Courier New", g_open.document.elements()[0].face_name);
    EXPECT_EQ("Weine", g_open.document.elements()[0].text);
    undo_step_back();
    EXPECT_EQ("Arial", g_open.document.elements()[0].face_name);
    EXPECT_EQ("Weine", g_open.document.elements()[0].text);
}

TEST_F(MainWindow, AfterAStepBackNewTextsLookAsBeforeIt)
{
    add_text("Wein");
    canvas_select({0});
    const ElementRecord before = text_new_element("");
    choose(GetWindow(GetWindow(GetDlgItem(g_hwnd_main, 1), GW_CHILD), GW_HWNDNEXT), "24");
    const ElementRecord larger = text_new_element("");
    EXPECT_NE(before, larger);
    undo_step_back();
    EXPECT_EQ(before, text_new_element(""));
    undo_step_forward();
    EXPECT_EQ(larger, text_new_element(""));
}

TEST_F(MainWindow, SeriesLookTheSameOnAllLabels)
{
    constexpr int keep_centred = 359;
    ElementRecord& months = add_text("|<Januar");
    months.kind = ElementKind::month_series;
    months.series_count = 12;
    ser_spread_series(g_open.document, 0);
    add_text("Wein");
    for (const int label : {1, 2})
        g_open.document.labels[label].elements.push_back(g_open.document.elements().back());
    g_open.document.labels[1].elements.back().text = "Most";
    g_open.selection = {0, 1};
    choose(GetWindow(GetWindow(GetDlgItem(g_hwnd_main, 1), GW_CHILD), GW_HWNDNEXT), "24");
    tb_switch_bold();
    app_run_command(keep_centred);

    const Elements& second_label = g_open.document.labels[1].elements;
    EXPECT_EQ(text_font_height(24), second_label[0].font_height);
    EXPECT_EQ(FW_BOLD, second_label[0].weight);
    EXPECT_TRUE(second_label[0].has_state(state_centred));
    EXPECT_EQ(-50, second_label[1].font_height) << "a text of its own";
    EXPECT_FALSE(second_label[1].has_state(state_centred));
    EXPECT_TRUE(g_open.document.labels[2].elements[1].has_state(state_centred)) << "it stands there, too";
}

TEST_F(MainWindow, KeepsItsPlaceWhenClosedMinimised)
{
    MoveWindow(g_hwnd_main, 30, 40, 700, 500, FALSE);
    ShowWindow(g_hwnd_main, SW_MINIMIZE);
    SendMessageA(g_hwnd_main, WM_CLOSE, 0, 0);
    EXPECT_EQ(700, ini_read_int("Main", "W"));
    EXPECT_EQ(500, ini_read_int("Main", "H"));
}

// The file of a single label would lose the copies.
TEST_F(MainWindow, CopiesOnOtherLabelsMakeItASheet)
{
    constexpr int copy_to_others = 940;
    add_text("Wein");
    g_open.selection = {0};
    answers.questions = {Answer::no};
    app_run_command(copy_to_others);
    EXPECT_FALSE(g_open.sheet_view);

    const UiScript user({[](HWND choice) { return press(choice, IDCANCEL), true; }});
    answers.questions = {Answer::yes};
    app_run_command(copy_to_others);
    EXPECT_TRUE(user.finished());
    EXPECT_TRUE(g_open.sheet_view);
}

TEST_F(MainWindow, TheWayToTheOtherLabelsIsShown)
{
    EXPECT_EQ("", view_way_to_other_labels()) << "nothing is written yet";
    add_text("Tante Gerda");
    EXPECT_TRUE(view_way_to_other_labels().ends_with("Strg+Bild ab"));
    answers.questions = {Answer::yes};
    view_choose_next_label(1);
    EXPECT_EQ(1, g_open.document.current_label);
    EXPECT_EQ("", view_way_to_other_labels());
    view_choose_next_label(-1);
    EXPECT_TRUE(view_way_to_other_labels().ends_with("kopieren: Strg+K"));
    g_open.document.elements().back().text.clear();
    EXPECT_EQ("", view_way_to_other_labels()) << "only the caret is there";
}

TEST_F(MainWindow, APictureOfTheLabelReplacesAFileOnlyIfWanted)
{
    constexpr int save_as_picture = 153;
    const std::string file = folder / "Wein.bmp";
    ASSERT_TRUE(write_file(file, "alt"));
    for (const Answer answer : {Answer::no, Answer::yes}) {
        answers.files = {folder / "Wein"};  // the extension is added
        answers.questions = {answer};
        app_run_command(save_as_picture);
        EXPECT_EQ(answer == Answer::yes, load_picture_file(file).dib.width() > 0);
    }
}

TEST_F(MainWindow, SheetsWithEditBoxesAreFormsToFillIn)
{
    constexpr int new_document = 147, camera = 990;
    add_text("Name").kind = ElementKind::edit_box;
    const std::string form = folder / "Formular.ds", design = folder / "Formular.ds1";
    ASSERT_TRUE(file_save_document(design));
    ASSERT_TRUE(file_save_document(form));
    EXPECT_FALSE(g_canvas.filling_in) << "it is still being designed";
    ASSERT_TRUE(file_load_document(form));
    EXPECT_TRUE(g_canvas.filling_in);
    app_run_command(camera);
    EXPECT_EQ(answers.last(), "Für diese Funktion brauchen Sie ein Datenbankfeld vom Typ Bild!");
    ASSERT_TRUE(file_load_document(design));
    EXPECT_FALSE(g_canvas.filling_in);
    ASSERT_TRUE(file_load_document(form));
    answers.questions = {Answer::no};
    app_run_command(new_document);
    EXPECT_FALSE(g_canvas.filling_in);
}
