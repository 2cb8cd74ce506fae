#include "files/copy_files.h"

#include <gtest/gtest.h>

#include <commctrl.h>

#include <chrono>
#include <filesystem>

#include "doc/named_files.h"
#include "file_contents.h"
#include "files/copy_dialog.h"
#include "kits/tables/tables.h"
#include "label_documents.h"
#include "program.h"
#include "support/files.h"
#include "ui.h"

using namespace std::chrono_literals;

static ElementRecord picture(const std::string& path, const std::string& bytes)
{
    create_folders(app_get_folder(path));
    write_file(path, bytes);
    ElementRecord e;
    e.kind = ElementKind::picture;
    e.source = path;
    return e;
}

TEST(CopyLabelFile, TakesPicturesAlongThoughTheyShareAName)
{
    const TestFolder folder;
    const Answers answers;
    Document d = label_document({"Wein"});
    d.labels[0].elements.push_back(picture(folder / "a\\Träger.png", "eins"));
    d.labels[1].elements.push_back(picture(folder / "b\\Träger.png", "zwei"));
    const std::string path = folder / "Gläser.ds";
    write_label_file(path, d);

    const std::string target = folder / "Stick";
    ASSERT_TRUE(create_folders(target));
    CopyRun run;
    EXPECT_TRUE(file_copy_label_file(nullptr, path, target, run).empty());
    const Document copy = doc_read_label_file(join_path(target, "Gläser.ds")).document;
    const std::string first = copy.labels[0].elements.at(1).source, second = copy.labels[1].elements.at(0).source;
    EXPECT_EQ(target, app_get_folder(first));
    EXPECT_EQ(read_file(folder / "a\\Träger.png"), read_file(first));
    EXPECT_EQ(read_file(folder / "b\\Träger.png"), read_file(second));
}

TEST(CopyLabelFile, NamesWhatIsMissing)
{
    const TestFolder folder;
    const Answers user;
    CopyRun run;
    Document d = label_document({"Wein"});
    d.labels[0].elements.push_back(picture(folder / "a\\Logo.png", "eins"));
    const std::string path = folder / "Wein.ds1", lost = folder / "a\\Logo.png";
    write_label_file(path, d);
    DeleteFileA(lost.c_str());
    ASSERT_TRUE(create_folders(folder / "Stick"));
    EXPECT_EQ(std::vector({lost}), file_copy_label_file(nullptr, path, folder / "Stick", run));
    EXPECT_TRUE(file_exists(folder / "Stick\\Wein.ds1"));
    EXPECT_EQ(std::vector({lost}), file_copy_label_file(nullptr, lost, folder / "Stick", run));
}

static Document label_with_table(const std::string& table)
{
    write_file(table, std::string_view("Namen"));
    Document d = label_document({"|NAME"});
    d.labels[0].elements[0].kind = ElementKind::db_field;
    d.database.path = table;
    return d;
}

TEST(CopyLabelFile, AsksOnceWhetherDatabasesGoAlong)
{
    const TestFolder folder;
    const std::string table = folder / "Kunden.dbf";
    for (const auto& [answer, name] : {std::pair(Answer::yes, "mit"), std::pair(Answer::no, "ohne")}) {
        const std::string target = folder / name;
        ASSERT_TRUE(create_folders(target));
        Answers user;
        user.questions = {answer};
        CopyRun run;
        for (const char* label : {"Honig.ds1", "Wein.ds1"}) {
            write_label_file(folder / label, label_with_table(table));
            EXPECT_TRUE(file_copy_label_file(nullptr, folder / label, target, run).empty());
            const std::string copy = join_path(target, label);
            EXPECT_EQ(doc_find_file(doc_read_label_file(copy).document.database.path, copy),
                      answer == Answer::yes ? join_path(target, "Kunden.dbf") : table);
        }
        EXPECT_EQ(user.told.size(), 1u) << user.last();
    }
}

// Writes a label that shows the pictures of a new table beside it. What is in each file is told by `owner` and its
// name.
static std::string write_label_of_pictures(const std::string& home, const std::vector<std::string>& names,
                                           const std::string& owner = "")
{
    const std::string table = join_path(home, "Tiere.dbf"), path = join_path(home, app_get_file_name(home) + ".ds1");
    EXPECT_TRUE(create_folders(home));
    EXPECT_TRUE(dbf_createDB(table, std::vector<DbFieldEntry>{{"BILD", 'C', 250, 0}}));
    for (const std::string& name : names) {
        picture(doc_whole_path(name, table), owner + name);
        EXPECT_TRUE(dbf_append_record(table, std::vector<std::string>{name}));
    }
    Document d = label_document({"|BILD"});
    d.labels[0].elements[0].kind = ElementKind::db_field;
    d.database.path = table;
    d.labels[0].elements.push_back(picture(join_path(home, "Logos\\Hund.png"), owner + "Logo"));
    write_label_file(path, d);
    return path;
}

TEST(CopyLabelFile, TakesThePicturesAlongThatRecordsShow)
{
    const TestFolder folder;
    const std::string home = folder / "Tiere";
    const std::vector<std::string> names = {"Hund.png", "Fotos/Hund.png", join_path(home, "Archiv\\Hund.png")};
    const std::string path = write_label_of_pictures(home, names);
    ASSERT_TRUE(create_folders(folder / "Stick"));
    Answers user;
    user.questions = {Answer::yes};
    CopyRun run;
    EXPECT_TRUE(file_copy_label_file(nullptr, path, folder / "Stick", run).empty());
    ASSERT_TRUE(MoveFileA(home.c_str(), (folder / "weg").c_str()));
    const Document copy = doc_read_label_file(folder / "Stick\\Tiere.ds1").document;
    for (int record = 1; record <= 3; ++record)
        EXPECT_EQ(names[record - 1], picture_of_record(copy, record));
    EXPECT_EQ("Logo", contents(copy.labels[0].elements.at(1).source));
}

// Offices often keep their photos in the same place on each computer. Copying once more leaves no second table.
TEST(CopyLabelFile, ShowsTheCopiedPicturesWhereOthersLieInTheOldPlaces)
{
    const TestFolder folder;
    const std::string home = folder / "Tiere", stick = folder / "Stick";
    const std::vector<std::string> names = {folder / "Fotos\\Hund.png", folder / "Archiv\\.\\Hund.png", "..\\Logo.png",
                                            "Logo.png"};
    const std::string path = write_label_of_pictures(home, names);
    ASSERT_TRUE(create_folders(stick));
    const Answers user;
    for (int i = 0; i < 2; ++i) {
        CopyRun run;
        EXPECT_TRUE(file_copy_label_file(nullptr, path, stick, run).empty());
    }
    for (const std::string& name : names)
        picture(doc_whole_path(name, join_path(home, "Tiere.dbf")), "anderes");
    const Document copy = doc_read_label_file(join_path(stick, "Tiere.ds1")).document;
    EXPECT_EQ(join_path(stick, "Tiere.dbf"), copy.database.path);
    for (int record = 1; record <= 4; ++record)
        EXPECT_EQ(names[record - 1], picture_of_record(copy, record));
}

TEST(CopyLabelFile, KeepsThePicturesOfTablesApart)
{
    const TestFolder folder;
    const std::string stick = folder / "Stick";
    ASSERT_TRUE(create_folders(stick));
    Answers user;
    CopyRun run;
    for (const char* owner : {"Nord", "West", "Ost"})
        EXPECT_TRUE(
            file_copy_label_file(nullptr, write_label_of_pictures(folder / owner, {"Hund.png"}, owner), stick, run)
                .empty());
    ASSERT_TRUE(MoveFileA(stick.c_str(), (folder / "Laden").c_str()));
    for (const std::string owner : {"Nord", "West", "Ost"}) {
        Document copy = doc_read_label_file(folder / ("Laden\\" + owner + ".ds1")).document;
        doc_find_files(copy, folder / ("Laden\\" + owner + ".ds1"));
        EXPECT_EQ(owner + "Hund.png", picture_of_record(copy, 1));
        EXPECT_EQ(owner + "Logo", contents(copy.labels[0].elements.at(1).source));
    }
    EXPECT_EQ(user.told.size(), 1u) << user.last();
}

// Else a stick is full of the same photos, and a change of the table reaches one label only.
TEST(CopyLabelFile, LeavesLabelsTheirCommonTable)
{
    const TestFolder folder;
    const std::string stick = folder / "Stick", path = write_label_of_pictures(folder / "Tiere", {"Hund.png"}),
                      other = folder / "Tiere\\Zwinger.ds1";
    ASSERT_TRUE(create_folders(stick) && CopyFileA(path.c_str(), other.c_str(), TRUE));
    Answers user;
    CopyRun run;
    for (const std::string& label : {path, other})
        EXPECT_TRUE(file_copy_label_file(nullptr, label, stick, run).empty());
    ASSERT_TRUE(MoveFileA(stick.c_str(), (folder / "Laden").c_str()));
    for (const char* label : {"Laden\\Tiere.ds1", "Laden\\Zwinger.ds1"}) {
        Document copy = doc_read_label_file(folder / label).document;
        doc_find_files(copy, folder / label);
        EXPECT_EQ(folder / "Laden\\Tiere.dbf", copy.database.path);
        EXPECT_EQ("Hund.png", picture_of_record(copy, 1));
    }
    EXPECT_EQ(5u, list_folder(folder / "Laden").size()) << "two labels, their logo, the table and its picture";
}

TEST(CopyLabelFile, KeepsItsTableWhereAnotherOfThatNameLies)
{
    const TestFolder folder;
    Answers user;
    const std::string label = folder / "Wein.ds1", table = folder / "Kunden.dbf", stick = folder / "Stick";
    ASSERT_TRUE(create_folders(stick));
    for (const std::string& path : {table, join_path(stick, "Kunden.dbf")})
        ASSERT_TRUE(dbf_createDB(path, std::vector<DbFieldEntry>{{"ORT", 'C', 20, 0}}));
    Document d = label_document({"|ORT|"});
    d.labels[0].elements[0].kind = ElementKind::db_field, d.database.path = table;
    write_label_file(label, d);
    user.questions = {Answer::no};  // the table stays where it is
    CopyRun run;
    EXPECT_TRUE(file_copy_label_file(nullptr, label, stick, run).empty());
    const std::string copy = join_path(stick, "Wein.ds1");
    Document copied = doc_read_label_file(copy).document;
    doc_find_files(copied, copy);
    EXPECT_EQ(copied.database.path, table);
}

TEST(CopyLabelFile, AsksOnceForAnotherDiskWhenTheOneThereTakesNothing)
{
    const TestFolder folder;
    std::vector<std::string> labels;
    for (const char* name : {"Hunde", "Katzen"})
        labels.push_back(write_label_of_pictures(folder / name, {"1.png", "2.png", "3.png"}, name));
    ASSERT_TRUE(create_folders(folder / "Stick"));
    Answers user;
    user.buttons = {IDCANCEL};
    user.questions = {Answer::yes};  // with the table
    const auto drives = drive_type;
    const auto writing = file_write;
    drive_type = [](const std::string&) -> UINT { return DRIVE_REMOVABLE; };
    file_write = [](HANDLE, const void*, size_t) { return false; };
    CopyRun run;
    for (const std::string& label : labels)
        EXPECT_EQ(label, file_copy_label_file(nullptr, label, folder / "Stick", run).at(0));
    file_write = writing, drive_type = drives;
    EXPECT_EQ(2u, user.told.size()) << user.last();
    EXPECT_TRUE(list_folder(folder / "Stick").empty());
}

TEST(CopyLabelFile, NamesTheMemosThatStayBehind)
{
    const TestFolder folder;
    const Answers answers;
    Document d = label_with_table(folder / "Kunden.dbf");
    const std::string path = folder / "Wein.ds1", memos = folder / "Kunden.dbt";
    write_label_file(path, d);
    write_file(memos, std::string_view("Texte"));
    ASSERT_TRUE(create_folders(folder / "Stick"));
    const UniqueHandle in_use(CreateFileA(memos.c_str(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr));
    CopyRun run;
    EXPECT_EQ(std::vector({memos}), file_copy_label_file(nullptr, path, folder / "Stick", run));
}

// The fields of a strip or a disc are filled as well.
TEST(CopyLabelFile, KnowsTheDatabaseOfParts)
{
    Document d = label_document({"Wein"});
    d.database.path = "C:\\Kunden.dbf";
    EXPECT_FALSE(file_uses_database(d, CopyScope::label));
    ElementRecord field;
    field.kind = ElementKind::db_field;
    d.parts = {{}, {field}};
    EXPECT_TRUE(file_uses_database(d, CopyScope::label));
}

static bool mark(HWND list, const char* name)
{
    LVFINDINFOA wanted = {};
    wanted.flags = LVFI_STRING;
    wanted.psz = name;
    const auto row =
        static_cast<int>(SendMessageA(list, LVM_FINDITEMA, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(&wanted)));
    ListView_SetItemState(list, row, LVIS_SELECTED, LVIS_SELECTED);
    return row >= 0;
}

TEST(CopyDialog, CopiesWhatWasChosenAndKeepsWhatTheUserWants)
{
    constexpr int found = 1172, add = 103, chosen = 1173, remove = 104, copy = 109;
    const TestFolder folder;
    Answers user;
    const std::string lost = folder / "Rebe.png";
    for (const char* name : {"Honig", "Met", "Wein", "Zimt"}) {
        Document label = label_document({name});
        label.elements().push_back(picture(lost, "weg"));
        write_label_file(join_path(folders.data, name + std::string(".ds1")), label);
    }
    DeleteFileA(lost.c_str());
    const std::string target = folder / "Stick";
    create_folders(target);
    for (const char* name : {"Met", "Zimt"})
        write_label_file(join_path(target, name + std::string(".ds1")), label_document({"alt"}));
    constexpr auto noon = std::chrono::sys_seconds(std::chrono::sys_days(std::chrono::May / 4 / 2020)) + 12h;
    std::filesystem::last_write_time(target + "\\Met.ds1", std::chrono::file_clock::from_sys(noon));
    user.folders = {target};
    user.questions = {Answer::no, Answer::no};  // close without copying them? replace those there?
    const UiScript script({[=](HWND dialog) {
                               SendDlgItemMessageA(dialog, found, WM_CHAR, 'A' - '@', 0);  // Ctrl+A
                               return press(dialog, add), press(dialog, add), true;
                           },
                           [=](HWND dialog) {  // sizes come while the user looks
                               return list_text(GetDlgItem(dialog, found), 2, 2) != "";
                           },
                           [=](HWND dialog) {
                               EXPECT_TRUE(mark(GetDlgItem(dialog, chosen), "Honig.ds1"));
                               return press(dialog, remove), true;
                           },
                           press_button(IDCANCEL), press_button(copy), press_button(IDCANCEL)});
    file_show_copy_dialog(nullptr);
    EXPECT_EQ(list_folder(target).size(), 3u);
    EXPECT_EQ(texts_in(join_path(target, "Met.ds1")), "alt|");
    EXPECT_EQ(texts_in(join_path(target, "Wein.ds1")), "Wein|");
    ASSERT_EQ(user.told.size(), 3u) << user.last();
    EXPECT_LT(user.told[1].find("Zimt.ds1"), user.told[1].find("Met.ds1")) << "a colleague may have changed it";
    EXPECT_NE(user.told[1].find("Met.ds1\n      dort vom 04.05.2020"), std::string::npos) << user.told[1];
    EXPECT_TRUE(user.last().ends_with(lost)) << "is the last word: nothing is lost by closing";
}
