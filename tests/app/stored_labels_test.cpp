// What the menus do with labels that are stored, and with the sheet of the open one.
#include "app/commands.h"
#include "barcode_dialogs/series_maker.h"
#include "canvas/element_clipboard.h"
#include "canvas/gestures.h"
#include "files/document_files.h"
#include "files/label_file_dialogs.h"
#include "geometry/element_box.h"
#include "main_window.h"
#include "picture/shapes.h"
#include "support/settings.h"
#include "ui/command_numbers.h"

static constexpr int id_formats = 1172, id_take = 1000, id_choose = 100;

// In the choice of formats: the label of that size
static UiScript::Step choose_format(const std::string& width, const std::string& height)
{
    return [=](HWND dialog) {
        HWND list = GetDlgItem(dialog, id_formats);
        if (!list || !GetDlgItem(dialog, 305))
            return false;
        int row = 0;
        while (row < ListView_GetItemCount(list) &&
               (list_text(list, row, 1) != width || list_text(list, row, 2) != height))
            ++row;
        ListView_SetItemState(list, row, LVIS_SELECTED | LVIS_FOCUSED, LVIS_SELECTED | LVIS_FOCUSED);
        press(dialog, id_take);
        return true;
    };
}

static UiScript::Step press_on(int control, int button)  // once the dialog with that control is there again
{
    return [=](HWND dialog) {
        if (!GetDlgItem(dialog, control) || GetDlgItem(dialog, id_formats))
            return false;
        press(dialog, button);
        return true;
    };
}

TEST_F(MainWindow, TheOpenLabelGoesToAnotherSheetAndBack)
{
    add_text("Erika Mustermann", 20);
    undo_take_step(g_open.document);
    add_text("Musterstadt", 160);
    g_open.path = "C:\\Karte.ds1";
    const Document before = g_open.document;
    const int steps = undo_step_count();
    {
        UiScript user({press_on(id_choose, id_choose), choose_format("70,0", "36,0"), press_on(id_choose, IDCANCEL)});
        app_run_command(622);
        EXPECT_TRUE(user.finished());
    }
    EXPECT_EQ(before, g_open.document);
    EXPECT_EQ(steps, undo_step_count());

    UiScript user({press_on(id_choose, id_choose), choose_format("70,0", "36,0"), press_on(id_choose, IDOK)});
    app_run_command(622);
    const Document& document = g_open.document;
    EXPECT_EQ(70, document.format.label_width);
    EXPECT_NEAR(160 * 70 / 85, document.elements().at(1).left, 1);
    EXPECT_EQ("C:\\Karte.ds1", g_open.path);
    EXPECT_TRUE(g_open.modified);
    undo_step_back();
    EXPECT_EQ(85, g_open.document.format.label_width);
    EXPECT_EQ(before.elements(), g_open.document.elements());
    EXPECT_EQ(steps, undo_step_count());
}

TEST_F(MainWindow, StoredLabelsGoToAnotherSheet)
{
    add_text("Wein", 160);
    const std::string year = folder / "Jahr 2.5", path = join_path(year, "Wein.ds1");
    CreateDirectoryA(year.c_str(), nullptr);
    ASSERT_TRUE(doc_save_file(path));
    answers.folders = {year};
    const Document open = g_open.document;
    const auto turn_page = [](HWND sheet) {
        PropSheet_PressButton(sheet, PSBTN_NEXT);
        return true;
    };
    UiScript user({turn_page, turn_page, choose_format("70,0", "36,0"), [](HWND sheet) {
                       HWND page = PropSheet_GetCurrentPageHwnd(sheet), list = GetDlgItem(page, 1172);
                       if (!list)
                           return false;
                       SendMessageA(page, WM_COMMAND, 100, 0);  // another folder
                       EXPECT_EQ(1, ListView_GetItemCount(list));
                       ListView_SetItemState(list, 0, LVIS_SELECTED, LVIS_SELECTED);
                       CheckDlgButton(page, 200, BST_CHECKED);
                       SetDlgItemTextA(page, 800, "_neu");
                       PropSheet_PressButton(sheet, PSBTN_FINISH);
                       return true;
                   }});
    app_run_command(284);
    const LabelFile converted = doc_read_label_file(join_path(year, "Wein_neu.ds1"));
    ASSERT_TRUE(converted.whole);
    EXPECT_EQ(70, converted.document.format.label_width);
    EXPECT_NEAR(160 * 70 / 85, converted.document.elements().at(0).left, 1);
    EXPECT_EQ(85, doc_read_label_file(path).document.format.label_width);
    EXPECT_EQ(open, g_open.document);
}

TEST_F(MainWindow, ElementsOfAnotherLabelWaitForTheirPlace)
{
    add_text("Wein", 160).help_line_align = on_help_line;
    add_text("Eintrag im Katalog").kind = ElementKind::memo;
    add_text("Jahr", 20);
    const std::string path = folder / "Wein.ds1";
    ASSERT_TRUE(doc_save_file(path));
    doc_reset_document();
    g_open.document.orientation = g_open.view.orientation = 90;
    const Document open = g_open.document;

    answers.files = {path};
    app_run_command(625);
    EXPECT_EQ(ToolMode::place_import, g_canvas.tool.mode);
    EXPECT_EQ(open, g_open.document);
    ASSERT_EQ(2u, g_element_clipboard.elements.size());
    EXPECT_EQ(90, g_element_clipboard.elements[0].angle) << "seen upright as there";
    EXPECT_EQ(0, g_element_clipboard.elements[0].help_line_align);

    g_canvas.tool = {ToolMode::select};
    answers.files = {folder / "Weg.ds1"};
    app_run_command(625);
    EXPECT_FALSE(g_canvas.tool.is_armed());
    EXPECT_EQ(1u, answers.told.size());
}

TEST_F(MainWindow, AFixedFrameOfAnotherLabelShrinksWithItsTexts)
{
    add_text("Wein", 40);
    ElementRecord frame;
    frame.kind = ElementKind::shape;
    frame.set_ends({4, 4}, {300, 190});
    ShapeCode{form_rectangle, fill_none}.put_into(frame);
    shape_update_line_bounds(frame);
    frame.set_state(state_locked, true);
    g_open.document.elements().push_back(frame);
    const std::string path = folder / "Wein.ds1";
    ASSERT_TRUE(doc_save_file(path));
    doc_reset_document();

    answers.files = {path};
    app_run_command(command_import_elements);
    g_open.view.zoom = 1;
    const GesturePtr place = begin_drawing(ToolMode::place_import, {100, 100});
    place->move({248, 193});
    place->finish();
    ASSERT_EQ(2u, g_open.document.elements().size());
    for (const ElementRecord& element : g_open.document.elements()) {
        const RECT box = geo_get_element_view_box(g_open.scene(), element);
        EXPECT_TRUE(box.left >= 98 && box.top >= 98 && box.right <= 250 && box.bottom <= 195)
            << doc_summary(element) << " " << box.left << ", " << box.top << " to " << box.right << ", " << box.bottom;
    }
}

TEST_F(MainWindow, ASheetTemplateNeverStandsInTheWayOfADocument)
{
    add_text("Vorlage");
    const std::string path = folder / "Liste.dsv";
    ASSERT_TRUE(doc_save_file(path));
    answers.files = {path, path};
    EXPECT_TRUE(doc_open_dsv_file(g_hwnd_main, true));
    EXPECT_EQ(folder / "Liste.ds", g_open.path);
    EXPECT_EQ(app_get_folder(path), ini_read("Path", "DSVLoad"));
    ASSERT_TRUE(doc_save_file(g_open.path));
    EXPECT_TRUE(doc_open_dsv_file(g_hwnd_main, false));
    EXPECT_EQ("", g_open.path) << "that name is taken";
}

// They are read from their files, where what is new on the open one is missing.
TEST_F(MainWindow, AsksForTheOpenLabelBeforeStoredOnesArePrinted)
{
    add_text("Wein");
    ASSERT_TRUE(file_save_document(folder / "Wein.ds1"));
    for (const int command : {command_print_stored_labels, command_print_label_job, command_print_record_job})
        for (const Answer answer : {Answer::cancel, Answer::no}) {
            SCOPED_TRACE(command);
            g_open.modified = true;
            answers.questions = {answer};
            const UiScript user({press_button(IDCANCEL)});
            app_run_command(command);
            EXPECT_TRUE(answers.questions.empty());
            EXPECT_EQ(answer == Answer::no, user.finished()) << "the wizard";
        }
}

TEST_F(MainWindow, AsksForTheCorrectedFirstLabelOfASeriesBeforeStoredOnesArePrinted)
{
    add_text("UV2", 60);
    answers.questions = {Answer::yes};
    ASSERT_TRUE(ser_make_number_series(g_hwnd_main, {.first = "1", .count = 4}));
    g_open.document.labels[0].elements[0].text = "UV3";
    answers.questions = {Answer::yes, Answer::cancel};  // all like the first, but not saved
    app_run_command(command_print_stored_labels);
    EXPECT_TRUE(answers.questions.empty());
    EXPECT_EQ(g_open.document.labels[3].elements[0].text, "UV3");

    g_open.document.labels[0].elements[0].text = "UV4";
    ASSERT_TRUE(file_save_document(folder / "UV.ds"));
    answers.told.clear();
    const UiScript user({press_button(IDCANCEL)});
    app_run_command(command_print_stored_labels);
    EXPECT_TRUE(user.finished()) << "the wizard";
    EXPECT_TRUE(answers.told.empty()) << "asked when that file is printed, not twice: " << answers.last();
}
