// The dialogs that create and change tables and their records, as a user goes through them.
#include <algorithm>

#include "../kits/samples.h"
#include "database/change_table_dialog.h"
#include "database/create_table_dialog.h"
#include "database/record_editor.h"
#include "database/record_search.h"
#include "database/table_backup.h"
#include "kits/table/table.h"
#include "kits/tables/tables.h"
#include "program.h"
#include "strings_main.h"
#include "support/copy_file.h"
#include "support/files.h"
#include "support/foreign_text.h"
#include "ui.h"

using Texts = std::vector<std::string>;

constexpr int id_name = 100, id_type = 101, id_length = 102, id_grid = 101;

static UiScript::Step type_field(const char* name, const char* length, int button)
{
    return [=](HWND dialog) {
        SetDlgItemTextA(dialog, id_name, name);
        SetDlgItemTextA(dialog, id_length, length);
        return press(dialog, button), true;
    };
}

static UiScript::Step choose_type(int type, int button)
{
    return [=](HWND dialog) {
        SendDlgItemMessageA(dialog, id_type, CB_SETCURSEL, type, 0);
        SendMessageA(dialog, WM_COMMAND, MAKEWPARAM(id_type, CBN_SELCHANGE), 0);
        return press(dialog, button), true;
    };
}

static UiScript::Step type_value(int row, const char* value, int button)
{
    return [=](HWND dialog) {
        HWND grid = GetDlgItem(dialog, id_grid);
        CKTBLStartEdit(grid, row, 2, value);
        CKTBLEndEdit(grid, true);
        return press(dialog, button), true;
    };
}

class TableDialogs : public testing::Test {
protected:
    TableDialogs()
    {
        const DbFieldEntry fields[] = {{"NAME", 'C', 8}, {"ORT", 'C', 20}};
        dbf_createDB(path_, fields);
        for (const auto& record : {Texts{"Huber", "Ulm"}, Texts{"Maier", "Köln"}, Texts{"Hube", "Wien"}})
            dbf_put_record(path_, dbf_get_anz_records(path_) + 1, record);
    }
    std::vector<Texts> records() const { return dbf_get_rows(path_)->records; }

    TestFolder folder_;
    Answers answers_;
    std::string path_ = folder_ / "Kunden.dbf";
};

TEST_F(TableDialogs, CreateATableOfTheDescribedFields)
{
    constexpr int add = 300, save = 333, picture = 1;
    answers_.files = {folder_ / "Neu.dbf"};
    UiScript user({type_field("NAME", "30", add), type_field("ORT", "", add), type_field("name", "20", add),
                   type_field("GRÖSSE", "20", add), type_field("ZU LANG", "255", add),
                   choose_type(picture, save)});  // the last without adding it
    EXPECT_EQ(dbs_show_create_dialog(nullptr), folder_ / "Neu.dbf");
    EXPECT_EQ(answers_.told, Texts{"Den Feldnamen gibt es schon!"});
    const auto fields = dbf_get_fields(folder_ / "Neu.dbf");
    ASSERT_EQ(fields.size(), 3u);
    EXPECT_EQ(fields[0].length, 30);
    EXPECT_EQ(fields[1].length, 40) << "the usual one";
    EXPECT_EQ(fields[2].name, "BILD");
    EXPECT_EQ(fields[2].length, 250);
}

// Selecting it has put it into the boxes, and what stands there is saved as well.
TEST_F(TableDialogs, AFieldDeletedFromTheNewTableStaysAwayAndAChangedSizeCounts)
{
    constexpr int grid = 104, add = 300, remove = 301, save = 333;
    answers_.files = {folder_ / "Neu.dbf"};
    const auto select_second = [](HWND dialog) { CKTBLSelectRows(GetDlgItem(dialog, grid), {2}); };
    const auto remove_second = [=](HWND dialog) {
        select_second(dialog);
        return press(dialog, remove), true;
    };
    const auto widen_second = [=](HWND dialog) {
        CKTBLClearSelection(GetDlgItem(dialog, grid));
        select_second(dialog);
        SetDlgItemTextA(dialog, id_length, "80");
        return press(dialog, save), true;
    };
    UiScript user({type_field("NAME", "30", add), type_field("NOTIZ", "60", add), type_field("ORT", "20", add),
                   remove_second, widen_second});
    dbs_show_create_dialog(nullptr);
    const auto fields = dbf_get_fields(folder_ / "Neu.dbf");
    ASSERT_EQ(fields.size(), 2u);
    EXPECT_EQ(fields[1].name, "ORT");
    EXPECT_EQ(fields[1].length, 80);
}

TEST_F(TableDialogs, AddAndRemoveFields)
{
    constexpr int add = 1001, remove = 1002, save = 333;
    answers_.buttons = {IDNO};  // no copy before adding
    const auto select_first = [](HWND dialog) {
        CKTBLSetSelection(GetDlgItem(dialog, id_grid), {1, 1, 2, 1});
        return press(dialog, remove), true;
    };
    UiScript user({press_button(add), type_field("LAND", "3", save), type_field("ORT", "20", save),
                   type_field("Ort", "40", save), press_button(IDCANCEL), select_first, press_button(IDCANCEL)});
    dbs_show_edit_dialog(nullptr, path_);
    EXPECT_EQ(std::ranges::count(answers_.told, "Den Feldnamen gibt es schon!"), 1) << "it has that size already";
    EXPECT_EQ(dbf_get_fields(path_)[0].length, 40);
    EXPECT_EQ(dbf_get_rows(path_)->fields, (Texts{"ORT", "LAND"}));
    EXPECT_EQ(records()[1], (Texts{"Köln", ""}));
}

TEST_F(TableDialogs, ChangeAddAndDeleteRecords)
{
    constexpr int next = 202, save = 333, remove = 999, add = 1000, close = 444;
    answers_.buttons = {IDNO};                       // no copy before deleting
    answers_.questions = {Answer::yes, Answer::no};  // a name is too long, and the field stays as it is
    UiScript user({type_value(2, "Neu-Ulm", next), type_value(1, "Maierhofer", add), type_value(1, "Zeus", save),
                   press_button(200), press_button(remove), press_button(close)});
    dbs_show_record_edit_dialog(nullptr, path_, 1);
    EXPECT_EQ(records(), (std::vector<Texts>{{"Maierhof", "Köln"}, {"Hube", "Wien"}, {"Zeus", ""}}));
}

static UiScript::Step confirm(int row, const char* value)
{
    return [=](HWND dialog) {
        CKTBLStartEdit(GetDlgItem(dialog, id_grid), row, 2, value);
        PostMessageA(GetFocus(), WM_KEYDOWN, VK_RETURN, 0);
        return true;
    };
}

TEST_F(TableDialogs, AFieldBecomesLongerForALongText)
{
    constexpr int save = 333, close = 444;
    const std::string name = "Wolkenstein-Trautmannsdorf", too_long(300, 'x');
    const auto before = file_write;
    file_write = [](HANDLE, const void*, size_t) { return false; };
    const auto try_again = [&](HWND) {
        if (ui_get_window_text(GetFocus()) != name)
            return false;
        file_write = before;
        PostMessageA(GetFocus(), WM_KEYDOWN, VK_RETURN, 0);
        return true;
    };
    UiScript user({confirm(1, name.c_str()), try_again, type_value(2, too_long.c_str(), save), press_button(close)});
    dbs_show_record_edit_dialog(nullptr, path_, 2);
    file_write = before;
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(records(), (std::vector<Texts>{{"Huber", "Ulm"}, {name, too_long.substr(0, 254)}, {"Hube", "Wien"}}));
}

TEST_F(TableDialogs, ARefusedValueIsThereToBeCorrected)
{
    constexpr int save = 333, close = 444;
    ASSERT_TRUE(copy_file(sample("shown\\utf8-calc.dbf"), path_));
    const auto complete_the_year = [](HWND) {
        if (ui_get_window_text(GetFocus()) != "31.12.202")
            return false;
        SetWindowTextA(GetFocus(), "31.12.2026");
        PostMessageA(GetFocus(), WM_KEYDOWN, VK_RETURN, 0);
        return true;
    };
    UiScript user({confirm(3, "31.12.202"), complete_the_year, press_button(save), press_button(close)});
    dbs_show_record_edit_dialog(nullptr, path_, 1);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(answers_.told.size(), 1u);
    EXPECT_EQ(records()[0][2], "31.12.2026");
}

TEST_F(TableDialogs, EnterInTheLastFieldOfANewRecordBeginsTheNext)
{
    constexpr int add = 1000, close = 444;
    const UiScript user({confirm(2, "Neu-Ulm"), type_value(1, "Huber", add), confirm(2, "Graz"), confirm(2, "Linz"),
                         press_button(close)});
    answers_.questions = {Answer::yes};  // the first one was there before: it waits to be saved
    dbs_show_record_edit_dialog(nullptr, path_, 1);
    const auto all = records();
    ASSERT_EQ(all.size(), 5u);
    EXPECT_EQ(all[0], (Texts{"Huber", "Neu-Ulm"}));
    EXPECT_EQ(all[3], (Texts{"", "Graz"}));
    EXPECT_EQ(all[4], (Texts{"", "Linz"}));
}

TEST_F(TableDialogs, EnterBeginsTheNextRecordAlsoWhereTheLastFieldStaysEmpty)
{
    constexpr int add = 1000, close = 444;
    const UiScript::Step enter = [](HWND dialog) {
        return PostMessageA(GetDlgItem(dialog, id_grid), WM_KEYDOWN, VK_RETURN, 0) != 0;
    };
    const UiScript user({enter, enter, press_button(add), confirm(1, "Anna"), enter, enter, enter, enter, enter,
                         confirm(1, "Bert"), enter, press_button(close)});
    dbs_show_record_edit_dialog(nullptr, path_, 1);
    const auto all = records();
    ASSERT_EQ(all.size(), 5u) << "neither the record that was there nor an empty one is stored";
    EXPECT_EQ(all[3], (Texts{"Anna", ""}));
    EXPECT_EQ(all[4], (Texts{"Bert", ""}));
}

TEST_F(TableDialogs, AfterAMessageTheUserGoesOnInTheSameField)
{
    constexpr int save = 333, close = 444;
    UiScript user({[](HWND dialog) {
                       CKTBLStartEdit(GetDlgItem(dialog, id_grid), 2, 2, "Mosk");
                       SendMessageA(GetFocus(), WM_KEYDOWN, VK_END, 0);
                       MessageBoxA(dialog, "Hinweis", "", MB_OK);
                       SendMessageA(GetFocus(), WM_CHAR, 'a', 0);
                       SendMessageA(GetFocus(), WM_CHAR, 'u', 0);
                       return press(dialog, save), true;
                   },
                   press_button(IDOK), press_button(close)});
    dbs_show_record_edit_dialog(nullptr, path_, 1);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(records()[0], (Texts{"Huber", "Moskau"}));
}

TEST_F(TableDialogs, EnterInTheLastFieldKeepsWhatCannotBeWritten)
{
    constexpr int add = 1000, close = 444;
    const auto before = file_write;
    file_write = [](HANDLE, const void*, size_t) { return false; };
    answers_.questions = {Answer::no, Answer::no};
    UiScript user({press_button(add), confirm(2, "Graz"), [&](HWND dialog) {
                       if (answers_.told.empty())
                           return false;
                       EXPECT_EQ(CKTBLGetText(GetDlgItem(dialog, id_grid), 2, 2), "Graz");
                       return press(dialog, close), true;
                   }});
    dbs_show_record_edit_dialog(nullptr, path_, 1);
    file_write = before;
    EXPECT_EQ(answers_.told.size(), 2u) << "the refusal, and the question of the close button";
}

TEST_F(TableDialogs, DeleteNothingBeforeTheCopyIsMade)
{
    constexpr int remove = 999, close = 444;
    const std::string copy = folder_ / "Kopie.dbf";
    answers_.buttons = {IDCANCEL, IDYES, IDOK, IDYES};
    answers_.files = {path_, copy};  // the table itself is refused
    const auto delete_record = [&](HWND dialog) {
        EXPECT_EQ(records().size(), 3u);
        return press(dialog, remove), true;
    };
    UiScript user({delete_record, delete_record, delete_record, press_button(remove), press_button(close)});
    dbs_show_record_edit_dialog(nullptr, path_, 3);
    EXPECT_EQ(records(), (std::vector<Texts>{{"Huber", "Ulm"}})) << "the copy serves for all that follow";
    EXPECT_EQ(std::ranges::count(answers_.told, ui_string(txt::kopie_braucht_anderen_namen)), 1);
    ASSERT_TRUE(dbf_get_rows(copy));
    EXPECT_EQ(dbf_get_rows(copy)->records.size(), 3u);
}

TEST_F(TableDialogs, KeepWhatIsTypedWhenItCannotBeWritten)
{
    constexpr int save = 333, close = 444;
    const auto before = file_write;
    file_write = [](HANDLE, const void*, size_t) { return false; };
    answers_.questions = {Answer::cancel, Answer::no};
    UiScript user({type_value(1, "Neu", save), press_button(close), press_button(close)});
    dbs_show_record_edit_dialog(nullptr, path_, 1);
    file_write = before;
    EXPECT_TRUE(answers_.told[0].starts_with("Kann Datei nicht speichern!"));
    EXPECT_EQ(answers_.told.size(), 3u);
    EXPECT_EQ(records()[0][0], "Huber");
}

// The network is down for a while, or the stick is pulled out.
TEST_F(TableDialogs, KeepTheRecordWhileTheTableIsAway)
{
    constexpr int next = 202, save = 333, close = 444;
    const std::string elsewhere = folder_ / "weg.dbf";
    const auto pull_out = [&](HWND dialog) {
        EXPECT_TRUE(MoveFileA(path_.c_str(), elsewhere.c_str()));
        return press(dialog, next), true;
    };
    const auto put_back = [&](HWND) {
        EXPECT_EQ(answers_.told.size(), 1u) << "that the table is away";
        return MoveFileA(elsewhere.c_str(), path_.c_str()) != 0;
    };
    UiScript user({pull_out, put_back, type_value(2, "Bonn", save), press_button(close)});
    dbs_show_record_edit_dialog(nullptr, path_, 1);
    EXPECT_EQ(records(), (std::vector<Texts>{{"Huber", "Bonn"}, {"Maier", "Köln"}, {"Hube", "Wien"}}));
}

TEST_F(TableDialogs, KeepWhatIsTypedAndTheRecordThatAColleagueHasChanged)
{
    constexpr int save = 333, close = 444;
    answers_.questions = {Answer::no, Answer::yes, Answer::yes};
    const auto colleague_changes_it = [&](HWND) { return dbf_put_field(path_, 2, 1, "Linz"), true; };
    const auto save_as_new = [&](HWND dialog) {
        EXPECT_EQ(records().size(), 3u);
        return press(dialog, save), true;
    };
    UiScript user({colleague_changes_it, type_value(2, "Bonn", save), save_as_new, type_value(2, "Graz", close)});
    dbs_show_record_edit_dialog(nullptr, path_, 2);
    EXPECT_TRUE(answers_.told.at(0).starts_with("Dieser Datensatz wurde inzwischen"));
    EXPECT_EQ(records(),
              (std::vector<Texts>{{"Huber", "Ulm"}, {"Maier", "Linz"}, {"Hube", "Wien"}, {"Maier", "Graz"}}));
}

TEST_F(TableDialogs, ChangeOrDeleteTheRecordThatWasShownAlsoWhenAColleagueDeletesOneBeforeIt)
{
    constexpr int save = 333, remove = 999, close = 444;
    answers_.buttons = {IDNO};  // no copy before deleting
    const auto colleague_deletes_the_first = [&](HWND) { return dbf_delete_record(path_, 1), true; };
    UiScript user({press_button(203), colleague_deletes_the_first, type_value(2, "Bonn", save),
                   colleague_deletes_the_first, press_button(remove), press_button(close)});
    dbs_show_record_edit_dialog(nullptr, path_, 1);
    EXPECT_EQ(answers_.told.size(), 2u) << answers_.last();
    EXPECT_EQ(records().size(), 0u);
}

// Memos are only read: the new record has none.
TEST_F(TableDialogs, KeepWhatIsTypedAlsoWhereTheTableHasMemos)
{
    constexpr int save = 333, close = 444;
    for (const char* name : {"kunden", "fox"}) {
        path_ = folder_ / name + ".dbf";
        ASSERT_TRUE(copy_file(sample(std::string(name) + ".dbf"), path_));
        for (const std::string& memos : dbs_memo_files(sample(std::string(name) + ".dbf")))
            ASSERT_TRUE(copy_file(memos, app_set_extension(path_, file_extension(memos))));
        const int count = dbf_get_anz_records(path_);
        const auto colleague_deletes_it = [&](HWND) { return dbf_delete_record(path_, 1), true; };
        UiScript user({colleague_deletes_it, type_value(1, "9", save), press_button(close)});
        dbs_show_record_edit_dialog(nullptr, path_, 1);
        ASSERT_EQ(dbf_get_anz_records(path_), count) << name << answers_.last();
        EXPECT_EQ(records().back()[0], "9");
    }
}

TEST_F(TableDialogs, PutNoValueIntoAnotherColumnThanTheUserSaw)
{
    constexpr int save = 333, add = 1000, close = 444;
    answers_.questions = {Answer::no};
    const auto colleague_deletes_a_column = [&](HWND) { return dbf_delete_field(path_, "NAME"), true; };
    const auto leave_what_is_typed = [&](HWND dialog) {
        EXPECT_EQ(CKTBLGetText(GetDlgItem(dialog, id_grid), 1, 2), "Zeus");
        return press(dialog, add), true;
    };
    UiScript user({press_button(add), type_value(1, "Zeus", 0), colleague_deletes_a_column, press_button(save),
                   leave_what_is_typed, type_value(1, "Bonn", save), press_button(close)});
    dbs_show_record_edit_dialog(nullptr, path_, 1);
    EXPECT_TRUE(answers_.told.at(0).starts_with("Die Datenbank wurde inzwischen"));
    EXPECT_EQ(records(), (std::vector<Texts>{{"Ulm"}, {"Köln"}, {"Wien"}, {"Bonn"}}));
}

// Who only looks leaves no empty records behind.
TEST_F(TableDialogs, ARecordComesIntoTheTableWithItsFirstValue)
{
    constexpr int last = 203, add = 1000, remove = 999, save = 333, close = 444;
    {
        UiScript user({press_button(add), press_button(save), press_button(last), press_button(add),
                       press_button(remove), press_button(add), press_button(close)});
        dbs_show_record_edit_dialog(nullptr, path_, 1);
    }
    EXPECT_EQ(records().size(), 3u);
    const std::string empty = folder_ / "leer.dbf";
    ASSERT_TRUE(dbf_createDB(empty, std::vector<DbFieldEntry>{{"NAME", 'C', 8}}));
    {
        UiScript user({press_button(last), press_button(close)});
        dbs_show_record_edit_dialog(nullptr, empty, 1);
    }
    EXPECT_EQ(dbf_get_anz_records(empty), 0);
    UiScript user({type_value(1, "Anna", save), press_button(close)});
    dbs_show_record_edit_dialog(nullptr, empty, 1);
    EXPECT_EQ(dbf_get_rows(empty)->records, std::vector<Texts>{{"Anna"}});
}

TEST_F(TableDialogs, DeleteTakesThePictureOutOfItsField)
{
    constexpr int save = 333, close = 444;
    ASSERT_TRUE(dbf_add_field(path_, "BILD", 50));
    ASSERT_TRUE(dbf_put_field(path_, 1, 2, "C:\\Fotos\\Huber.jpg"));
    UiScript user({[](HWND dialog) {
                       HWND grid = GetDlgItem(dialog, id_grid);
                       CKTBLSetSelection(grid, {2, 3, 2, 3});
                       SendMessageA(grid, WM_KEYDOWN, VK_DELETE, 0);
                       return press(dialog, save), true;
                   },
                   press_button(close)});
    dbs_show_record_edit_dialog(nullptr, path_, 1);
    EXPECT_EQ(records()[0], (Texts{"Huber", "Ulm", ""}));
}

TEST_F(TableDialogs, FindOneRecordAfterTheOther)
{
    constexpr int search = 120, next = 121, text = 300;
    const auto type_text = [](HWND dialog) {
        SetDlgItemTextA(dialog, text, "hube");
        return press(dialog, search), true;
    };
    UiScript user({type_text, press_button(next), press_button(next), press_button(IDOK)});
    EXPECT_EQ(dbs_show_search_dialog(nullptr, dbf_get_rows(path_)), 3);
    EXPECT_EQ(answers_.told, Texts{"Nichts gefunden!"});
}
