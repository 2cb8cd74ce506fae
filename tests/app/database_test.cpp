// A table behind the open label, from opening it to a label that was loaded again.
#include "ui/controls/database.h"
#include "../kits/samples.h"
#include "app/commands.h"
#include "canvas/drop.h"
#include "canvas/selecting.h"
#include "database/data_source.h"
#include "database/document_link.h"
#include "database/form_record.h"
#include "doc/banner.h"
#include "doc/candidate_format.h"
#include "files/document_files.h"
#include "files/field_window.h"
#include "kits/table/table.h"
#include "kits/tables/tables.h"
#include "main_window.h"
#include "support/files.h"
#include "ui/dialog_parts.h"

using Texts = std::vector<std::string>;

class OpenTable : public MainWindow {
protected:
    OpenTable()
    {
        const DbFieldEntry fields[] = {{"NAME", 'C', 20}, {"ORT", 'C', 20}};
        dbf_createDB(table_, fields);
        dbf_put_record(table_, 1, Texts{"Huber", "Ulm"});
        dbf_put_record(table_, 2, Texts{"Maier", "Wien"});
        open_table();
    }
    void open_table()
    {
        answers.files = {table_};
        app_run_command(270);
    }
    static void add_field(const char* text, int field)
    {
        g_open.document.elements().push_back(canvas_new_db_field(text, field));
        g_open.modified = true;
    }
    static std::string text_of(int element) { return g_open.document.elements().at(element).text; }

    std::string table_ = folder / "Kunden.dbf";
};

static UiScript::Step select_record(int row, int button)
{
    return [=](HWND dialog) {
        ListView_SetItemState(GetDlgItem(dialog, 1172), row, LVIS_SELECTED, LVIS_SELECTED);
        return press(dialog, button), true;
    };
}

TEST_F(OpenTable, IsNamedInTheTitleAndLeftBehindByANewLabel)
{
    EXPECT_TRUE(ui_get_window_text(g_hwnd_main).ends_with(" : Kunden.dbf"));
    fmt_open_candidate({g_open.document.format, 1}, false, false);
    EXPECT_EQ(g_open.document.database.path, "");
    open_table();
    doc_reset_document();
    EXPECT_EQ(g_open.document.database.path, "");
}

TEST_F(OpenTable, LeavesNothingMarkedSoThatTheStatusBarTellsHowToGoOn)
{
    add_field("Huber", -1);
    canvas_select({0});
    open_table();
    EXPECT_EQ(g_open.selection, Selection());
}

TEST_F(OpenTable, IsTheOneThatTheSeriesManagerOffers)
{
    constexpr int manage_series = 250;
    const auto go_on = [](HWND) { return post_key(VK_RETURN), true; };
    UiScript user({go_on, go_on, go_on, [&](HWND wizard) {
                       EXPECT_EQ(CKTBLGetText(GetDlgItem(shown_page(wizard), id_summary), 4, 2), table_);
                       return post_key(VK_RETURN), true;
                   }});
    app_run_command(manage_series);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(g_open.document.database.path, table_);
    ASSERT_TRUE(g_modeless_dialog);
    EXPECT_EQ(SendDlgItemMessageA(g_modeless_dialog, id_field_list, LB_GETCOUNT, 0, 0), 2);
    DestroyWindow(g_modeless_dialog);
}

TEST_F(OpenTable, ANewLabelGetsOneThoughTheListOfFieldsIsStillThere)
{
    dbs_open_field_window(g_hwnd_main);
    SetFocus(g_hwnd_main);
    doc_reset_document();
    open_table();
    EXPECT_EQ(g_open.document.database.path, table_);
    EXPECT_EQ(g_modeless_dialog, nullptr);
}

TEST_F(OpenTable, ANewLabelGetsItWithAFieldFromTheListThatIsStillThere)
{
    dbs_open_field_window(g_hwnd_main);
    doc_reset_document();
    SendMessageA(g_modeless_dialog, WM_ACTIVATE, WA_CLICKACTIVE, 0);
    ASSERT_NE(g_modeless_dialog, nullptr);
    HWND list = GetDlgItem(g_modeless_dialog, id_field_list);
    SendMessageA(list, LB_SETSEL, TRUE, 1);
    SendMessageA(list, WM_KEYDOWN, VK_RETURN, 0);
    DestroyWindow(g_modeless_dialog);
    EXPECT_EQ(text_of(0), "|ORT");
    EXPECT_EQ(g_open.document.database.path, table_);
}

TEST_F(OpenTable, StaysWhenAnEarlierStepIsTakenBack)
{
    undo_take_step(g_open.document);
    g_open.document.elements().emplace_back().text = "Text";
    table_ = folder / "Andere.dbf";
    ASSERT_TRUE(dbf_createDB(table_, std::vector<DbFieldEntry>{{"FIRMA", 'C', 20}}));
    open_table();
    undo_step_back();
    EXPECT_EQ(g_open.document.database.path, table_);
    EXPECT_TRUE(g_open.document.elements().empty());
}

TEST_F(OpenTable, AnotherOneBeginsAnEmptyLabel)
{
    add_field("|NAME", 0);
    answers.questions = {Answer::cancel, Answer::no, Answer::no};  // keep the label? save it first?
    table_ = folder / "Andere.dbf";
    const DbFieldEntry fields[] = {{"FIRMA", 'C', 20}};
    ASSERT_TRUE(dbf_createDB(table_, fields));
    open_table();
    EXPECT_EQ(text_of(0), "|NAME") << "the user has cancelled";
    open_table();
    EXPECT_TRUE(g_open.document.elements().empty());
    EXPECT_EQ(g_open.document.database.field_name(0), "FIRMA");
}

TEST_F(OpenTable, OneThatGotAnotherNameKeepsTheDesign)
{
    add_field("|ORT", 1);
    add_field("|NAME", 0);
    ASSERT_TRUE(dbf_delete_field(table_, "NAME"));
    const std::string before = table_;
    table_ = folder / "Kunden 2027.dbf";
    ASSERT_TRUE(MoveFileA(before.c_str(), table_.c_str()));
    answers.questions = {Answer::yes};  // the label stays, though a column is missing
    open_table();
    ASSERT_EQ(g_open.document.elements().size(), 2u);
    EXPECT_EQ(g_open.document.elements()[0].db_table, 0);
    EXPECT_EQ(g_open.document.database.path, table_);
    EXPECT_NE(answers.last().find("NAME"), std::string::npos) << answers.last();
    undo_step_back();
    EXPECT_EQ(g_open.document.database.path, before);
}

// Whichever button ends the list of fields, and whatever kind of file the label has already
TEST_F(OpenTable, ASeriesHasOneFile)
{
    for (const int button : {IDCANCEL, static_cast<int>(id_save)})
        for (const std::string file : {"", "Kunden.ds1", "Kunden.dsm"}) {
            SCOPED_TRACE(file + " " + std::to_string(button));
            doc_open(g_open.document, "");
            add_field("|NAME", 0);
            ASSERT_TRUE(file.empty() || file_save_document(folder / file));
            g_open.modified = true;
            answers.files = {folder / "Serie"};
            dbs_open_field_window(g_hwnd_main, true);
            SendMessageA(g_modeless_dialog, WM_COMMAND, button, 0);
            EXPECT_EQ(g_open.path, folder / (file.empty() ? "Serie.dsm" : file));
            EXPECT_EQ(g_open.modified, button == IDCANCEL && !file.empty());
            EXPECT_EQ(g_modeless_dialog, nullptr);
            DeleteFileA((folder / "Serie.dsm").c_str());
        }
}

TEST_F(OpenTable, UnreadableFilesLeaveTheTableOpen)
{
    const std::string before = table_;
    const std::pair<const char*, const char*> files[] = {
        {"Preise.dat", "Diese Datenbank lässt sich nicht öffnen!"},
        {"Preise.xls", "Bitte speichern Sie die Tabelle in Excel"},
        {"Preise.db", "Für diese Datei braucht Windows einen ODBC-Treiber"},  // no machine of ours has it
    };
    for (const auto& [name, told] : files) {
        SCOPED_TRACE(name);
        table_ = folder / name;
        ASSERT_TRUE(write_file(table_, "no table"));
        open_table();
        EXPECT_TRUE(answers.last().starts_with(told)) << answers.last();
        EXPECT_EQ(g_open.document.database.path, before);
    }
}

TEST_F(OpenTable, RecordsAreShownOnTheLabelAndTakenAwayAgain)
{
    add_field("|NAME", 0);
    const Document design = g_open.document;
    std::string shown;
    UiScript user({select_record(1, 0), [&](HWND dialog) {
                       shown = text_of(0);
                       return press(dialog, IDCANCEL), true;
                   }});
    app_run_command(661);
    EXPECT_EQ(shown, "Maier");
    EXPECT_EQ(g_open.document, design);
}

TEST_F(OpenTable, GivesSingleValuesToTheLabelAlsoWhenItIsAWorkbook)
{
    DatabaseLink& link = g_open.document.database;
    link.path = sample("preise97.xls"), link.source_kind = excel8_kind, link.table = "Preise";
    const auto table = dbs_read_table(link);
    ASSERT_TRUE(table);
    app_run_command(290);
    ASSERT_NE(g_modeless_dialog, nullptr) << answers.last();
    HWND list = GetDlgItem(g_modeless_dialog, id_values);
    EXPECT_EQ(SendMessageA(list, LB_GETCOUNT, 0, 0), std::ssize(table->fields));
    SendMessageA(g_modeless_dialog, WM_COMMAND, id_next_record, 0);
    SendMessageA(list, LB_SETCURSEL, 0, 0);
    SendMessageA(list, WM_KEYDOWN, VK_RETURN, 0);
    DestroyWindow(g_modeless_dialog);
    EXPECT_EQ(text_of(0), table->records[1][0]);
}

// The next one selected has another number by then.
TEST_F(OpenTable, AfterARecordIsDeletedFromTheListNoOtherOpens)
{
    constexpr int edit = 100, remove = 999, close = 444;
    add_field("|NAME", 0);
    answers.buttons = {IDNO};  // no copy of the table
    HWND editor = nullptr;
    bool other_opened = true;
    UiScript user({select_record(-1, edit),
                   [&](HWND dialog) {
                       if (!GetDlgItem(dialog, close))
                           return false;
                       editor = dialog;
                       press(dialog, remove);
                       return press(dialog, close), true;
                   },
                   [&](HWND dialog) {
                       if (dialog == editor)
                           return false;
                       other_opened = GetDlgItem(dialog, close);
                       return press(dialog, IDCANCEL), true;
                   }});
    app_run_command(661);
    EXPECT_FALSE(other_opened);
    EXPECT_EQ(dbf_get_anz_records(table_), 1);
}

TEST_F(OpenTable, ARecordEditedFromTheListStaysSelected)
{
    constexpr int edit = 100, grid = 101, save = 333, close = 444;
    add_field("|NAME", 0);
    std::string shown;
    int selected = -1;
    UiScript user({[](HWND dialog) {
                       ListView_SetItemState(GetDlgItem(dialog, 1172), -1, 0, LVIS_SELECTED);
                       return select_record(1, edit)(dialog);
                   },
                   [](HWND editor) {
                       if (!GetDlgItem(editor, close))
                           return false;
                       CKTBLStartEdit(GetDlgItem(editor, grid), 1, 2, "Mayer");
                       press(editor, save);
                       return press(editor, close), true;
                   },
                   [&](HWND dialog) {
                       if (GetDlgItem(dialog, close))
                           return false;
                       selected = ListView_GetNextItem(GetDlgItem(dialog, 1172), -1, LVNI_SELECTED);
                       shown = text_of(0);
                       return press(dialog, IDCANCEL), true;
                   }});
    app_run_command(661);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(shown, "Mayer");
    EXPECT_EQ(selected, 1);
}

TEST_F(OpenTable, AShownRecordCanBecomeAnOrdinaryLabel)
{
    constexpr int take = 4;
    add_field("|NAME", 0);
    g_open.path = folder / "Serie.ds1";
    UiScript user({select_record(1, take)});
    app_run_command(661);
    EXPECT_EQ(g_open.document.elements().at(0).kind, ElementKind::text);
    EXPECT_EQ(text_of(0), "Maier");
    EXPECT_TRUE(g_open.document.database.path.empty());
    EXPECT_TRUE(g_open.path.empty()) << "the design keeps its file";
    undo_step_back();
    EXPECT_EQ(text_of(0), "|NAME");
}

TEST_F(OpenTable, AShownRecordIsTakenOntoTheStripsOfItsLabelAsWell)
{
    constexpr int take = 4, strip = 0, strip_of_other = 3;
    Document discs = doc_new_on_format(fmt_select_by_code("Cb", 1).value().format, 1);
    discs.database = g_open.document.database;
    const ElementRecord field = canvas_new_db_field("|NAME", 0);
    for (Elements* elements : {&discs.elements(), &discs.parts.at(strip), &discs.parts.at(strip_of_other)})
        elements->push_back(field);
    doc_open(std::move(discs), "");
    UiScript user({select_record(1, take)});
    app_run_command(661);
    const std::vector<Elements>& parts = g_open.document.parts;
    EXPECT_EQ(text_of(0), "Maier");
    EXPECT_EQ(parts.at(strip).at(0).text, "Maier");
    EXPECT_EQ(parts.at(strip).at(0).kind, ElementKind::text);
    EXPECT_EQ(parts.at(strip_of_other).at(0), field) << "waits for a record of its own";
}

TEST_F(OpenTable, IsFoundAgainWithItsFieldsAfterLoading)
{
    add_field("|NAME", 0);
    add_field("ORT|", 1);
    const std::string label = folder / "Serie.ds1", moved = folder / "vorlagen\\Kunden.dbf";
    ASSERT_TRUE(file_save_document(label));
    ASSERT_TRUE(dbf_delete_field(table_, "NAME"));
    ASSERT_TRUE(MoveFileA(table_.c_str(), moved.c_str()));
    answers.folders = {folder / "vorlagen"};
    ASSERT_TRUE(file_load_document(label));
    EXPECT_EQ(g_open.document.database.path, moved);
    EXPECT_EQ(g_open.document.elements().at(1).db_table, 0) << "ORT is the first field now";
}

TEST_F(OpenTable, IsFoundAgainFromATemplateChosenWithItsFormat)
{
    add_field("|ORT", 1);
    const std::string file = folder / "Serie.dv1";
    ASSERT_TRUE(file_save_document(file));
    create_folders(folder / "neu");
    const std::string moved = folder / "neu\\Kunden.dbf";
    ASSERT_TRUE(MoveFileA(table_.c_str(), moved.c_str()));
    answers.folders = {folder / "neu"};
    ASSERT_TRUE(fmt_load_template_document(file, std::nullopt, false));
    EXPECT_EQ(g_open.document.database.path, moved);
}

TEST_F(OpenTable, FieldsOfTheLabelFollowThoseOfTheTable)
{
    add_field("|NAME", 0);
    add_field("|ORT", 1);
    ElementRecord box = g_open.document.elements()[1];
    box.kind = ElementKind::db_edit_box;
    box.source = "ORT";
    g_open.document.elements().push_back(box);
    g_open.document.parts = {g_open.document.elements()};
    ASSERT_TRUE(dbf_delete_field(table_, "NAME"));
    dbs_follow_changed_fields({"NAME", "ORT"});
    ASSERT_EQ(g_open.document.elements().size(), 2u);
    EXPECT_EQ(g_open.document.parts[0], g_open.document.elements());
    for (const ElementRecord& element : g_open.document.elements()) {
        EXPECT_EQ(element.text, "|ORT");
        EXPECT_EQ(element.db_table, 0);
    }
}

TEST_F(OpenTable, FieldsKeepTheirColumnsAfterAnotherProgramPutOneInFront)
{
    add_field("|NAME", 0);
    add_field("|ORT", 1);
    dbs_follow_changed_fields({"ANREDE", "NAME", "ORT"});  // the user has deleted that one
    ASSERT_EQ(g_open.document.elements().size(), 2u);
    EXPECT_EQ(g_open.document.elements()[0].db_table, 0);
    EXPECT_EQ(g_open.document.elements()[1].db_table, 1);

    g_open.document.elements()[0].db_table = 1;  // as before the columns changed places
    g_open.document.elements()[1].db_table = 0;
    answers.files = {folder / "neu.dbf"};
    app_run_command(1290);
    EXPECT_EQ(text_of(0), "|NAME");
    EXPECT_EQ(text_of(1), "|ORT");
}

TEST_F(OpenTable, ASavedSeriesOpensOnTheLabelWithItsFields)
{
    for (const int label : {1, 0}) {
        g_open.document.elements().clear();
        ASSERT_TRUE(doc_switch_label(label));
        add_field("|NAME", 0);
        ASSERT_TRUE(file_save_document(folder / "Serie.dsm"));
        ASSERT_TRUE(file_load_document(folder / "Serie.dsm"));
        EXPECT_EQ(g_open.document.current_label, label);
        EXPECT_EQ(g_open.sheet_view, label > 0) << "an overview with one filled label looks as if the others were lost";
    }
}

TEST_F(OpenTable, RecordsArePrintedFromAnotherLabelAndFromTheFileOfOne)
{
    const auto print = [&] {
        answers.questions = {Answer::no};  // he does not want to print stored labels
        std::string title;
        const UiScript user({[&](HWND dialog) {
            title = ui_get_window_text(dialog);
            return press(dialog, IDCANCEL), true;
        }});
        app_run_command(650);
        return title;
    };
    const std::string records = "Datensätze auswählen 1/2";
    add_field("|NAME", 0);
    ElementRecord& number = add_text("1");
    number.kind = ElementKind::running_number, number.source = "1", number.series_count = 8;
    ASSERT_TRUE(doc_switch_label(1));
    EXPECT_EQ(print(), records);
    EXPECT_EQ(g_open.document.current_label, 0);
    ASSERT_TRUE(file_save_document(folder / "Serie.ds1"));
    ASSERT_TRUE(file_load_document(folder / "Serie.ds1"));
    EXPECT_EQ(print(), records);

    ASSERT_TRUE(fmt_set_banner_format(g_hwnd_main, {}));
    add_field("|NAME", 0);
    EXPECT_EQ(print(), records);
}

TEST_F(OpenTable, StaysForTheFieldsOfOtherLabels)
{
    add_field("|NAME", 0);
    g_open.document.labels.at(1) = g_open.document.labels.at(0);
    UiScript user({select_record(1, 4)});
    app_run_command(661);
    EXPECT_EQ(text_of(0), "Maier");
    EXPECT_EQ(g_open.document.database.path, table_);
}

TEST_F(OpenTable, AFormShowsTheColumnOfItsFieldWhereverItStands)
{
    add_field("", 1);
    g_open.document.elements()[0].kind = ElementKind::db_edit_box;
    g_open.document.elements()[0].source = "ORT";
    ASSERT_TRUE(dbf_delete_field(table_, "NAME"));
    dbs_show_record_again();
    EXPECT_EQ(text_of(0), "Ulm");
}

TEST_F(OpenTable, AFormSavedWhileItShowsARecordKnowsItsFieldsByName)
{
    add_field("ORT|", 1);
    add_field("", 0);
    g_open.document.elements()[1].kind = ElementKind::db_edit_box;
    g_open.document.elements()[1].source = "NAME";
    const std::string form = folder / "Formular.ds";
    ASSERT_TRUE(file_save_document(form));
    ASSERT_TRUE(file_load_document(form));
    EXPECT_EQ(text_of(0), "Ulm");
    ASSERT_TRUE(file_save_document(form));
    ASSERT_TRUE(dbf_delete_field(table_, "NAME"));
    ASSERT_TRUE(file_load_document(form));
    EXPECT_EQ(text_of(0), "Ulm");
    EXPECT_EQ(text_of(1), "");
}

// The user drags the first row of the window beside the label to a place on it.
static void drag_first_row()
{
    HWND list = GetDlgItem(g_modeless_dialog, 101);
    SendMessageA(list, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(5, 5));
    SendMessageA(g_canvas.canvas, WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(60, 40));
    SendMessageA(g_canvas.canvas, WM_LBUTTONUP, 0, MAKELPARAM(60, 40));
}

TEST_F(OpenTable, FieldsAreDraggedToTheLabelAndAligned)
{
    constexpr int arrange = 360, right = 211;
    app_run_command(arrange);
    ASSERT_TRUE(g_modeless_dialog);
    drag_first_row();
    ASSERT_EQ(g_open.document.elements().size(), 1u);
    const ElementRecord field = g_open.document.elements()[0];
    EXPECT_EQ(field.kind, ElementKind::db_field);
    EXPECT_EQ(field.text, "|NAME");
    EXPECT_EQ(GetFocus(), g_canvas.canvas) << "keys do not reach the new field";
    SendMessageA(g_modeless_dialog, WM_COMMAND, right, 0);
    EXPECT_EQ(text_of(0), "NAME|");
    ASSERT_TRUE(DeleteFileA(table_.c_str()));  // the server is away
    drag_first_row();
    EXPECT_EQ(text_of(1), "|NAME");
    SendMessageA(g_modeless_dialog, WM_COMMAND, IDCANCEL, 0);
    EXPECT_FALSE(g_modeless_dialog);
}

TEST_F(OpenTable, TheFieldWindowShowsAColumnThatAnotherProgramHasAdded)
{
    constexpr int arrange = 360;
    app_run_command(arrange);
    ASSERT_TRUE(dbf_add_field(table_, "PLZ", 5));
    SendMessageA(g_modeless_dialog, WM_ACTIVATE, WA_CLICKACTIVE, 0);
    EXPECT_EQ(SendDlgItemMessageA(g_modeless_dialog, id_field_list, LB_GETCOUNT, 0, 0), 3);
    DestroyWindow(g_modeless_dialog);
}

TEST_F(OpenTable, TheFieldWindowTellsWhyAColumnShowsNoPhotosOrBarcodes)
{
    constexpr int arrange = 360, of_pictures = 405, of_barcodes = 406;
    const struct {
        const char *column, *value;
        int hint;
    } cases[] = {{"FOTO", "Anna.JPG", of_pictures},
                 {"BILD2", "Anna.jpg", 0},
                 {"NAME", "Anna", 0},
                 {"EAN", "4012345678901", of_barcodes},
                 {"EAN13", "4012345678901", 0}};
    for (const auto& [column, value, hint] : cases) {
        table_ = folder / (std::string(column) + ".dbf");
        ASSERT_TRUE(dbf_createDB(table_, std::vector<DbFieldEntry>{{column, 'C', 20}}));
        dbf_put_record(table_, 1, Texts{value});
        open_table();
        app_run_command(arrange);
        for (const int control : {of_pictures, of_barcodes}) {
            const bool is_shown = GetWindowLongA(GetDlgItem(g_modeless_dialog, control), GWL_STYLE) & WS_VISIBLE;
            EXPECT_EQ(is_shown && !ui_get_text(g_modeless_dialog, control).empty(), control == hint) << column;
        }
        DestroyWindow(g_modeless_dialog);
    }
}

// Its keys go to the label, which must not lose the picture that is being edited.
TEST_F(OpenTable, TheFieldWindowIsHiddenWithTheLabel)
{
    constexpr int arrange = 360;
    app_run_command(arrange);
    for (const bool shown : {true, false, true}) {
        ShowWindow(g_hwnd_main, shown ? SW_SHOW : SW_HIDE);
        EXPECT_EQ(shown, IsWindowVisible(g_modeless_dialog) != 0);
    }
    DestroyWindow(g_modeless_dialog);
}

TEST_F(OpenTable, TheLabelRestsWhileTheFieldWindowAsks)
{
    constexpr int arrange = 360;
    app_run_command(arrange);
    bool label_rested = false, window_rested = false;
    UiScript user(
        {[&](HWND box) { return label_rested = !IsWindowEnabled(g_hwnd_main), press(box, IDOK), true; },
         [&](HWND box) { return window_rested = !IsWindowEnabled(g_modeless_dialog), press(box, IDOK), true; }});
    MessageBoxA(g_modeless_dialog, "", "", MB_OK);
    MessageBoxA(g_hwnd_main, "", "", MB_OK);
    EXPECT_TRUE(label_rested);
    EXPECT_TRUE(window_rested);
    EXPECT_TRUE(IsWindowEnabled(g_hwnd_main) && IsWindowEnabled(g_modeless_dialog));
    DestroyWindow(g_modeless_dialog);
}

TEST_F(OpenTable, PairsOfFieldsAreMadeOneAfterTheOther)
{
    constexpr int arrange = 360, pair = 213, fill_frame = 215;
    for (const int field : {0, 1, 0, 1})
        add_field(field ? "|ORT" : "|NAME", field);
    app_run_command(arrange);
    const auto press_for = [](int button, Selection fields) {
        g_open.selection = std::move(fields);
        SendMessageA(g_modeless_dialog, WM_COMMAND, button, 0);
    };
    press_for(pair, {0, 1});
    EXPECT_TRUE(g_open.selection.empty());
    press_for(pair, {2, 3});
    std::string partners;
    for (const ElementRecord& field : g_open.document.elements())
        partners += std::to_string(field.partner);
    EXPECT_EQ(partners, "1032");
    press_for(pair, {0, 1, 2});
    EXPECT_EQ(answers.last(), "Bitte markieren Sie genau zwei Datenbankfelder mit Text!");
    press_for(fill_frame, {0});
    EXPECT_TRUE(answers.last().starts_with("Bilder zeigen nur Felder, deren Name mit BILD beginnt"));
    EXPECT_NE(answers.last().find("Lange gehen"), std::string::npos) << "who looks for a frame may want lines to break";
    DestroyWindow(g_modeless_dialog);
}

TEST_F(OpenTable, SingleValuesBecomeOrdinaryTextsWhileCommandsWait)
{
    constexpr int take_value = 290, next = 202, arrange = 360;
    app_run_command(take_value);
    HWND window = g_modeless_dialog;
    ASSERT_TRUE(window);
    SendMessageA(window, WM_COMMAND, next, 0);
    drag_first_row();
    ASSERT_EQ(g_open.document.elements().size(), 1u);
    EXPECT_EQ(g_open.document.elements()[0].kind, ElementKind::text);
    EXPECT_EQ(text_of(0), "Maier");
    app_run_command(arrange);
    EXPECT_EQ(g_modeless_dialog, window);
    SendMessageA(window, WM_COMMAND, IDCANCEL, 0);
    app_run_command(arrange);
    EXPECT_TRUE(g_modeless_dialog);
    DestroyWindow(g_modeless_dialog);
}
