#include "files/archive.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "../kits/samples.h"
#include "barcode/series.h"
#include "doc/complete_elements.h"
#include "doc/named_files.h"
#include "element_engines.h"
#include "file_contents.h"
#include "files/archive_file.h"
#include "files/copy_files.h"
#include "kits/fonts/font_files.h"
#include "kits/imaging/dib.h"
#include "kits/imaging/picture_file.h"
#include "kits/tables/tables.h"
#include "label_documents.h"
#include "picture_dialogs/picture_insert.h"
#include "program.h"
#include "strings_main.h"
#include "support/files.h"

static ElementRecord shown(ElementKind kind, const std::string& path)
{
    ElementRecord e;
    e.kind = kind;
    e.source = path;
    return e;
}

static std::string new_file(const std::string& path, const std::string& contents)
{
    create_folders(app_get_folder(path));
    EXPECT_TRUE(write_file(path, contents));
    return path;
}

static size_t count_files(const std::string& folder)
{
    size_t count = 0;
    for (const FolderEntry& entry : list_folder(folder))
        count += entry.is_folder ? count_files(join_path(folder, entry.name)) : 1;
    return count;
}

static std::vector<std::string> names_in(const std::string& archive)
{
    const Bytes file = read_file(archive).value_or(Bytes());
    std::vector<std::string> names;
    for (const ArchiveEntry& entry : archive_entries(file).value_or(std::vector<ArchiveEntry>()))
        names.push_back(app_get_file_name(entry.name));
    return names;
}

TEST(LabelArchive, TakesALabelElsewhereWithAllThatItShows)
{
    const TestFolder folder;
    Answers answers;
    const std::string table = folder / "Kunden.dbf";
    ASSERT_TRUE(dbf_createDB(table, std::vector<DbFieldEntry>{{"NAME", 'C', 20, 0}}));
    Document d = label_document({"Wein", "Honig"});
    d.labels[0].elements.push_back(shown(ElementKind::picture, new_file(folder / "a\\Träger.png", "eins")));
    d.labels[1].elements.push_back(shown(ElementKind::polygon_picture, new_file(folder / "b\\Träger.png", "zwei")));
    d.labels[1].elements.push_back(d.labels[0].elements.back());
    d.labels[0].elements.push_back(shown(ElementKind::db_field, table));
    d.labels[0].elements.back().text = "NAME|";
    d.database.path = table;
    const std::string archive = folder / "Gläser.zds";
    ASSERT_TRUE(xchg_write_archive(nullptr, d, {archive, folder / "Gläser.ds"})) << answers.last();
    EXPECT_EQ(std::vector<std::string>({"Gläser.ds", "Träger.png", "Träger.png", "Kunden.dbf"}), names_in(archive));

    const std::string target = folder / "Ziel";
    ASSERT_TRUE(create_folders(target));
    for (const char* lost : {"a", "b", "Kunden.dbf"})
        delete_folder(folder / lost), DeleteFileA((folder / lost).c_str());
    const auto label = xchg_read_archive(nullptr, archive, target);
    ASSERT_EQ(join_path(target, "Gläser.ds"), label) << answers.last();
    const Document copy = doc_read_label_file(*label).document;
    EXPECT_EQ("Honig", copy.labels[1].elements.at(0).text);
    EXPECT_EQ("eins", contents(copy.labels[0].elements.at(1).source));
    EXPECT_EQ("zwei", contents(copy.labels[1].elements.at(1).source));
    EXPECT_EQ(copy.labels[0].elements.at(1).source, copy.labels[1].elements.at(2).source);
    EXPECT_EQ(join_path(target, "Gläser_ds\\Kunden.dbf"), copy.database.path);
    EXPECT_EQ(1, dbf_test_auf_dbf(copy.database.path));

    // The label that is there now is the user's; he may want to keep it.
    answers.questions = {Answer::no};
    EXPECT_FALSE(xchg_read_archive(nullptr, archive, target));
    EXPECT_EQ(2u, list_folder(target).size());

    // There would be room for the label, but not for what lies in the folder beside it.
    const std::string deep = join_path(target, std::string(MAX_PATH - 20 - target.size(), 't'));
    ASSERT_TRUE(create_folders(deep));
    EXPECT_FALSE(xchg_read_archive(nullptr, archive, deep));
    EXPECT_TRUE(answers.last().ends_with(ui_string(txt::der_dateiname_ist_zusammen_mit))) << answers.last();
    EXPECT_TRUE(list_folder(deep).empty());
}

TEST(LabelArchive, HoldsThePicturesThatRecordsName)
{
    const TestFolder folder;
    Answers answers;
    const std::string table = folder / "Tiere.dbf", there = new_file(folder / "a\\Hund.png", "eins"),
                      lost = folder / "b\\Katze.png";
    ASSERT_TRUE(dbf_createDB(table, std::vector<DbFieldEntry>{{"NAME", 'C', 20, 0}, {"BILD", 'C', 250, 0}}));
    for (const std::string& picture : {there, lost, lost})
        ASSERT_TRUE(dbf_put_record(table, dbf_get_anz_records(table) + 1, std::vector<std::string>{"Tier", picture}));
    Document d = label_document({"Tier"});
    d.labels[0].elements.push_back(shown(ElementKind::db_field, table));
    d.labels[0].elements.back().text = "NAME|";
    d.database.path = table;
    ASSERT_TRUE(xchg_write_archive(nullptr, d, {folder / "Tiere.zds", folder / "Tiere.ds"}));
    EXPECT_EQ(std::vector<std::string>({"Tiere.ds", "Tiere.dbf", "Hund.png"}), names_in(folder / "Tiere.zds"));
    EXPECT_NE(std::string::npos, answers.last().find(":\n" + lost + "\n\n")) << answers.last();
}

// The names in such a table stay as they are.
TEST(LabelArchive, TakesThePhotosOfASpreadsheetAlong)
{
    const TestFolder folder;
    Answers answers;
    const std::string table = folder / "alt\\Artikel.xls";
    Document d = label_document({"Artikel"});
    for (const char* picture : {"tasse.png", "teller.png", "topf.png"})
        new_file(folder / "alt\\" + picture, picture);
    ASSERT_TRUE(write_file(table, *read_file(sample("barcodes-xlwt.xls"))));
    d.database.path = table, d.database.source_kind = 8, d.database.table = "Artikel";
    d.labels[0].elements.push_back(shown(ElementKind::db_field, ""));
    d.labels[0].elements.back().text = "|Bild";
    ASSERT_TRUE(xchg_write_archive(nullptr, d, {folder / "Artikel.zds", folder / "Artikel.ds"})) << answers.last();
    delete_folder(folder / "alt");
    ASSERT_TRUE(create_folders(folder / "neu"));
    const auto label = xchg_read_archive(nullptr, folder / "Artikel.zds", folder / "neu");
    ASSERT_TRUE(label) << answers.last();
    const std::string there = doc_read_label_file(*label).document.database.path;
    EXPECT_EQ(read_file(there), read_file(sample("barcodes-xlwt.xls")));
    EXPECT_EQ(contents(doc_find_file("teller.png", there)), "teller.png");
}

TEST(LabelArchive, OfASingleLabelHoldsItsFilesAlone)
{
    const TestFolder folder;
    Answers answers;
    Document d = label_document({"Wein", "Honig"});
    d.labels[0].elements[0].face_name = "Liberation Sans";
    d.labels[1].elements.push_back(shown(ElementKind::picture, folder / "fehlt.png"));
    const std::string archive = folder / "Wein.zds";
    ASSERT_TRUE(xchg_write_archive(nullptr, d, {archive, folder / "Wein.ds1"}));
    EXPECT_EQ(std::vector<std::string>({"Wein.ds1"}), names_in(archive));
    ASSERT_TRUE(xchg_write_archive(nullptr, d, {archive, folder / "Wein.ds1", true}));
    std::vector<std::string> names = names_in(archive);
    std::ranges::sort(names);
    EXPECT_EQ(std::vector<std::string>({"LiberationSans-Bold.ttf", "LiberationSans-BoldItalic.ttf",
                                        "LiberationSans-Italic.ttf", "LiberationSans-Regular.ttf", "Wein.ds1"}),
              names);
    EXPECT_TRUE(answers.told.empty());
    d.labels[0].elements[0].face_name = "Diese Schrift gibt es nicht";
    ASSERT_TRUE(xchg_write_archive(nullptr, d, {archive, folder / "Wein.ds1", true}));
    EXPECT_NE(std::string::npos, answers.last().find("\nDiese Schrift gibt es nicht\n")) << answers.last();
}

TEST(LabelArchive, FindsMovedPicturesAndGoesWithoutLostOnesIfTheUserLikes)
{
    const TestFolder folder;
    Answers answers;
    Document d = label_document({"Wein"});
    d.labels[0].elements.push_back(shown(ElementKind::picture, folder / "alt\\Logo.png"));
    d.labels[0].elements.push_back(shown(ElementKind::picture, new_file(folder / "Logo.exe", "no picture")));
    const std::string archive = new_file(folder / "Wein.zds", "von gestern");
    answers.questions = {Answer::no};
    EXPECT_FALSE(xchg_write_archive(nullptr, d, {archive, folder / "Wein.ds1"}));
    for (const char* name : {"alt\\Logo.png", "Logo.exe"})
        EXPECT_NE(std::string::npos, answers.last().find("\n" + (folder / name))) << answers.last();
    EXPECT_EQ("von gestern", contents(archive));
    EXPECT_TRUE(xchg_write_archive(nullptr, d, {archive, folder / "Wein.ds1"}));
    EXPECT_EQ(std::vector<std::string>({"Wein.ds1"}), names_in(archive));
    d.labels[0].elements.pop_back();

    new_file(folder / "neu\\Logo.png", "eins");
    answers.folders = {folder / "neu"};
    EXPECT_TRUE(xchg_write_archive(nullptr, d, {archive, folder / "Wein.ds1"}));
    EXPECT_EQ(std::vector<std::string>({"Wein.ds1", "Logo.png"}), names_in(archive));

    d.labels[0].elements[1].source = folder / "anderer Kunde\\Logo.png";
    answers.questions = {Answer::no};
    EXPECT_FALSE(xchg_write_archive(nullptr, d, {archive, folder / "Wein.ds1"})) << "another picture of that name";
}

TEST(LabelArchive, GoesThereAndBackWithoutGatheringCopies)
{
    const TestFolder folder;
    Answers answers;
    const std::string homes[] = {folder / "Büro", folder / "Laden"};
    Document d = label_document({"Wein"});
    d.labels[0].elements.push_back(shown(ElementKind::picture, new_file(folder / "Logo.png", "eins")));
    for (int journey = 0; journey < 10; ++journey) {
        const std::string archive = folder / "Wein.zds", &home = homes[journey % 2];
        ASSERT_TRUE(xchg_write_archive(nullptr, d, {archive, folder / "Wein.ds"}));
        create_folders(home);
        answers.questions = {Answer::yes};
        const auto label = xchg_read_archive(nullptr, archive, home);
        ASSERT_TRUE(label) << answers.last();
        d = doc_read_label_file(*label).document;
        EXPECT_EQ(join_path(home, "Wein_ds\\Logo.png"), d.labels[0].elements[1].source);
        EXPECT_EQ(2u, list_folder(home).size());
        EXPECT_EQ(1u, list_folder(join_path(home, "Wein_ds")).size());
    }

    // A copy of the label may show what came first.
    ASSERT_TRUE(write_file(d.labels[0].elements[1].source, "zwei"));
    ASSERT_TRUE(xchg_write_archive(nullptr, d, {folder / "Wein.zds", folder / "Wein.ds"}));
    answers.questions = {Answer::yes};
    const auto label = xchg_read_archive(nullptr, folder / "Wein.zds", homes[0]);
    ASSERT_TRUE(label);
    EXPECT_EQ("zwei", contents(doc_read_label_file(*label).document.labels[0].elements[1].source));
    EXPECT_EQ("eins", contents(join_path(homes[0], "Wein_ds\\Logo.png")));
}

// Pictures of one name from several folders, on the label, behind it and in the records of its table, which has memos.
TEST(LabelArchive, GoesThereAndBackWithTheSamePicturesInTheSamePlaces)
{
    const TestFolder folder;
    Answers answers;
    const std::string first = new_file(folder / "a\\Fotos\\Träger.png", "eins"),
                      second = new_file(folder / "b\\Fotos\\Träger.png", "zwei"),
                      third = new_file(folder / "c\\Fotos\\Träger.png", "drei"), table = folder / "Kunden.dbf";
    ASSERT_TRUE(dbf_createDB(table, std::vector<DbFieldEntry>{{"BILD", 'C', 250, 0}}));
    new_file(folder / "Träger.png", "vier");
    std::string as_others_write_it = third;
    std::replace(as_others_write_it.begin(), as_others_write_it.end(), '\\', '/');
    for (const std::string& picture :
         {std::string("a/Fotos/Träger.png"), second, as_others_write_it, std::string("Träger.png")})
        ASSERT_TRUE(dbf_append_record(table, std::vector<std::string>{picture}));
    new_file(folder / "Kunden.dbt", "Notizen");
    Document d = label_document({"Wein"});
    d.labels[0].elements.push_back(shown(ElementKind::picture, second));
    d.labels[0].elements.push_back(shown(ElementKind::db_field, table));
    d.labels[0].elements.back().text = "BILD|";
    d.background.kind = LabelBackground::picture, d.background.picture_file = first;
    d.database.path = table;

    const std::string homes[] = {folder / "Büro", folder / "Laden"};
    std::string path = folder / "Wein.ds";
    const auto journey = [&](const std::string& home) {
        const std::string archive = folder / "Wein.zds";
        ASSERT_TRUE(xchg_write_archive(nullptr, d, {archive, path})) << answers.last();
        for (const char* away : {"a", "b", "c"})  // as on another computer
            delete_folder(folder / away);
        const auto label = xchg_read_archive(nullptr, archive, home);
        ASSERT_TRUE(label) << answers.last();
        path = *label;
        d = doc_read_label_file(path).document;
    };
    for (int i = 0; i < 10; ++i) {
        SCOPED_TRACE(i);
        const std::string& home = homes[i % 2];
        create_folders(home);
        journey(home);
        EXPECT_EQ("zwei", contents(d.labels[0].elements[1].source));
        EXPECT_EQ("eins", contents(d.background.picture_file));
        EXPECT_EQ("eins zwei drei vier", picture_of_record(d, 1) + " " + picture_of_record(d, 2) + " " +
                                             picture_of_record(d, 3) + " " + picture_of_record(d, 4));
        EXPECT_EQ(join_path(home, "Wein_ds\\Kunden.dbf"), d.database.path);
        EXPECT_EQ(6u, count_files(join_path(home, "Wein_ds")));
    }

    new_file(app_set_extension(d.database.path, ".dbt"), "andere Notizen");
    journey(homes[0]);
    EXPECT_EQ("andere Notizen", contents(app_set_extension(d.database.path, ".dbt")));
}

// Labels and their table lie together on a server, and an old copy of the table where the colleague keeps his labels.
TEST(LabelArchive, ThatCameWithoutItsTableShowsTheOneThatIsStillThere)
{
    const TestFolder folder;
    Answers answers;
    const std::string server = folder / "Server", home = folder / "Büro", table = join_path(server, "Kunden.dbf");
    new_file(table, "neu"), new_file(join_path(home, "Kunden.dbf"), "alt");
    Document d = label_document({"Wein"});
    d.labels[0].elements.push_back(shown(ElementKind::db_field, ""));
    d.labels[0].elements.back().text = "NAME|";
    d.database.path = table;
    ASSERT_TRUE(doc_write_label_file(d, join_path(server, "Wein.ds")));
    answers.questions = {Answer::no};  // the table stays there
    ASSERT_TRUE(xchg_write_archive(nullptr, d, {folder / "Wein.zds", join_path(server, "Wein.ds")}));
    const auto label = xchg_read_archive(nullptr, folder / "Wein.zds", home);
    ASSERT_TRUE(label) << answers.last();
    Document imported = doc_read_label_file(*label).document;
    doc_find_files(imported, *label);
    EXPECT_EQ(table, imported.database.path);
}

// As a shop sends its labels with new photos each month
TEST(LabelArchive, ShowsTheNewestPhotosOfRecords)
{
    const TestFolder folder;
    Answers answers;
    const std::string home = folder / "Laden", table = join_path(home, "Tiere.dbf"), target = folder / "Büro";
    const std::string names[] = {"Hund.png", "Fotos\\Hund.png", join_path(home, "Archiv\\Hund.png")};
    create_folders(home), create_folders(target);
    ASSERT_TRUE(dbf_createDB(table, std::vector<DbFieldEntry>{{"BILD", 'C', 250, 0}}));
    for (const std::string& name : names)
        ASSERT_TRUE(dbf_append_record(table, std::vector<std::string>{name}));
    Document d = label_document({"Tier"});
    d.labels[0].elements.push_back(shown(ElementKind::db_field, table));
    d.labels[0].elements.back().text = "BILD|";
    d.labels[0].elements.push_back(shown(ElementKind::picture, join_path(home, "Logo.png")));
    d.database.path = table;
    for (const std::string month : {"Mai", "Juni", "Juli", "August", "September", "Oktober", "November", "Oktober"}) {
        SCOPED_TRACE(month);
        for (const std::string& name : names)
            new_file(doc_whole_path(name, table), month + name);
        new_file(join_path(home, "Logo.png"), month);
        ASSERT_TRUE(xchg_write_archive(nullptr, d, {folder / "Tiere.zds", folder / "Tiere.ds"})) << answers.last();
        ASSERT_TRUE(MoveFileA(home.c_str(), (folder / "weg").c_str()));
        const auto label = xchg_read_archive(nullptr, folder / "Tiere.zds", target);
        ASSERT_TRUE(label) << answers.last();
        const Document copy = doc_read_label_file(*label).document;
        for (int record = 1; record <= 3; ++record)
            EXPECT_EQ(month + names[record - 1], picture_of_record(copy, record));
        EXPECT_EQ(month, contents(copy.labels[0].elements.at(2).source));
        ASSERT_TRUE(MoveFileA((folder / "weg").c_str(), home.c_str()));
    }
}

// Tables of other programs often have room for the names of their photos alone.
TEST(LabelArchive, AndCopiesShowNewPhotosWhoseNamesAreTakenThoughTheFieldIsNarrow)
{
    const TestFolder folder;
    Answers answers;
    const std::string home = folder / "Laden", table = join_path(home, "Tiere.dbf"), path = join_path(home, "Tiere.ds"),
                      stick = folder / "Stick", office = folder / "Büro";
    create_folders(home), create_folders(stick), create_folders(office);
    ASSERT_TRUE(dbf_createDB(table, std::vector<DbFieldEntry>{{"BILD", 'C', 8, 0}, {"NAME", 'C', 9, 0}}));
    ASSERT_TRUE(dbf_append_record(table, std::vector<std::string>{"Hund.png", "Waldi"}));
    ASSERT_TRUE(dbf_append_record(table, std::vector<std::string>{"Maus.png", "Größe 1"}));
    ASSERT_TRUE(dbf_append_record(table, std::vector<std::string>{"Igel", "Pieks"}));
    Document d = label_document({"Tier"});
    d.labels[0].elements.push_back(shown(ElementKind::db_field, table));
    d.labels[0].elements.back().text = "BILD|";
    d.database.path = table;
    ASSERT_TRUE(doc_write_label_file(d, path));
    for (const std::string month : {"Mai", "Juni", "Juli"}) {
        SCOPED_TRACE(month);
        new_file(join_path(home, "Hund.png"), month + "Hund"), new_file(join_path(home, "Maus.png"), month + "Maus");
        new_file(join_path(home, "Igel.png"), month + "Igel");
        CopyRun run;
        answers.questions = {Answer::yes};
        EXPECT_TRUE(file_copy_label_file(nullptr, path, stick, run).empty());
        ASSERT_TRUE(xchg_write_archive(nullptr, d, {folder / "Tiere.zds", path})) << answers.last();
        ASSERT_TRUE(xchg_read_archive(nullptr, folder / "Tiere.zds", office)) << answers.last();
        for (const std::string& copied : {stick, office}) {
            const Document copy = doc_read_label_file(join_path(copied, "Tiere.ds")).document;
            EXPECT_EQ(month + "Hund", picture_of_record(copy, 1)) << copied;
            EXPECT_EQ(month + "Maus", picture_of_record(copy, 2)) << copied;
            EXPECT_EQ(month + "Igel", picture_of_record(copy, 3)) << copied << ", named without its extension";
            EXPECT_EQ("Waldi", dbf_get_field(copy.database.path, 1, 1));
            EXPECT_EQ("Größe 1", dbf_get_field(copy.database.path, 2, 1));
        }
    }
}

// Two computers with the same folder, each moved away while the other one works. The photo is changed on both, in its
// place or, as by the editor, in one that its record then names.
TEST(LabelArchive, ShowsWhatWasChangedOnTheOtherComputer)
{
    for (const bool has_new_name : {false, true}) {
        const TestFolder folder;
        Answers answers;
        const std::string home = folder / "Büro", away = folder / "weg", table = join_path(home, "Tiere.dbf"),
                          photo = new_file(join_path(home, "Fotos\\Hund.png"), "neu");
        ASSERT_TRUE(dbf_createDB(table, std::vector<DbFieldEntry>{{"NAME", 'C', 250, 0}, {"BILD", 'C', 250, 0}}));
        ASSERT_TRUE(dbf_append_record(table, std::vector<std::string>{photo, photo}));
        Document d = label_document({"Tier"});
        d.labels[0].elements.push_back(shown(ElementKind::db_field, table));
        d.labels[0].elements.back().text = "BILD|";
        d.database.path = table;
        std::string path = join_path(home, "Tiere.ds"), newest = "neu";
        ASSERT_TRUE(doc_write_label_file(d, path) && create_folders(away));
        for (int journey = 1; journey <= 8; ++journey) {
            SCOPED_TRACE(journey);
            ASSERT_TRUE(xchg_write_archive(nullptr, d, {folder / "Tiere.zds", path})) << answers.last();
            ASSERT_TRUE(MoveFileA(home.c_str(), (folder / "x").c_str()) && MoveFileA(away.c_str(), home.c_str()) &&
                        MoveFileA((folder / "x").c_str(), away.c_str()));
            path = xchg_read_archive(nullptr, folder / "Tiere.zds", home).value_or("");
            d = doc_read_label_file(path).document;
            const std::string place = doc_find_file(dbf_get_field(d.database.path, 1, 1), d.database.path);
            EXPECT_EQ(newest, contents(place)) << place;
            EXPECT_EQ(photo, dbf_get_field(d.database.path, 1, 0)) << "no field of pictures";
            newest = std::to_string(journey);
            ASSERT_TRUE(write_file(place, newest));
            ASSERT_TRUE(!has_new_name || dbf_put_field(d.database.path, 1, 1, place));
        }
    }
}

TEST(LabelArchive, HoldsPastedPictures)
{
    const TestFolder folder;
    Answers answers;
    for (const bool is_saved : {false, true}) {
        const std::string pasted = new_file(pic_new_temp_file(), "geklebt");
        Document d = label_document({"Wein"});
        d.labels[0].elements.push_back(shown(ElementKind::picture, pasted));
        const std::string home = folder / (is_saved ? "gespeichert" : "neu"), path = join_path(home, "Wein.ds");
        ASSERT_TRUE(create_folders(home) && (!is_saved || doc_write_label_file(d, path)));
        ASSERT_TRUE(xchg_write_archive(nullptr, d, {folder / "Wein.zds", path})) << answers.last();
        ASSERT_TRUE(DeleteFileA(pasted.c_str()) && delete_folder(home) && create_folders(home));
        const auto label = xchg_read_archive(nullptr, folder / "Wein.zds", home);
        ASSERT_TRUE(label) << answers.last();
        EXPECT_EQ("geklebt", contents(doc_read_label_file(*label).document.labels[0].elements[1].source)) << is_saved;
    }
}

// As when its stick was pulled out
TEST(LabelArchive, HoldsAPictureThatIsInMemoryAlone)
{
    const TestFolder folder;
    Answers answers;
    Document d = label_document({"Wein"});
    d.labels[0].elements.push_back(shown(ElementKind::picture, "X:\\Stick\\Hund.png"));
    d.labels[0].elements[1].bitmap = DibDraft(3, 2, 24).finish();
    ASSERT_TRUE(xchg_write_archive(nullptr, d, {folder / "Wein.zds", folder / "Wein.ds"})) << answers.last();
    EXPECT_TRUE(answers.told.empty()) << answers.last();
    const auto label = xchg_read_archive(nullptr, folder / "Wein.zds", folder / "");
    ASSERT_TRUE(label) << answers.last();
    EXPECT_EQ(3, load_picture_file(doc_read_label_file(*label).document.labels[0].elements[1].source).dib.width());
}

// Their series stand on the first label alone and are spread when such a file is read.
TEST(LabelArchive, AndCopiesKeepTheSeriesOfOlderSheets)
{
    const TestFolder folder;
    const Answers answers;
    const KeptEngines engines;
    g_element_engines.settle = ser_refresh_sheet_series;
    Document d = label_document({});
    ElementRecord number;
    number.kind = ElementKind::running_number;
    number.source = number.text = "1";
    number.series_count = 6, number.series_step = 1;
    d.labels[0].elements = {number, shown(ElementKind::picture, new_file(folder / "Logo.png", "eins"))};
    Bytes older = doc_build_label_file(d, {});
    older[0] = 19;
    ASSERT_TRUE(write_file(folder / "Wein.ds", older));
    ArchiveWriter archive;
    ASSERT_TRUE(archive.add("Wein.ds", older) && write_file(folder / "Wein.zds", archive.take()));

    ASSERT_TRUE(create_folders(folder / "Stick") && create_folders(folder / "Ziel"));
    CopyRun run;
    EXPECT_TRUE(file_copy_label_file(nullptr, folder / "Wein.ds", folder / "Stick", run).empty());
    EXPECT_TRUE(xchg_read_archive(nullptr, folder / "Wein.zds", folder / "Ziel")) << answers.last();
    for (const char* copy : {"Stick\\Wein.ds", "Ziel\\Wein.ds"})
        EXPECT_EQ(1u, doc_read_label_file(folder / copy).document.labels[5].elements.size()) << copy;
}

// ---- Archives from strangers

static Bytes archive_with(const std::string& label_name, const std::string& file_name)
{
    ArchiveWriter archive;
    archive.add(label_name, doc_build_label_file(label_document({"Wein"}), {}));
    archive.add(file_name, Bytes{'x'});
    return archive.take();
}

TEST(LabelArchive, WritesNothingOutsideTheChosenFolder)
{
    const TestFolder folder;
    const Answers answers;
    const struct {
        const char *label, *file, *written;  // none = refused as a whole
    } cases[] = {
        {"C:\\x\\Wein.ds", "..\\..\\böse.png", "Wein_ds\\böse.png"},
        {"../../Wein.ds", "a/../../b.dbf", "Wein_ds\\b.dbf"},
        {"..\\Wein.ds", "C:c.ttf", "Wein_ds\\c.ttf"},
        {"Wein.ds", "C:\\x\\Karte.vcf", "Wein_ds\\Karte.vcf"},
        {"Wein.ds", "i000.000", "Wein_ds\\i000.000"},  // pasted, from an older version
        {"Wein.ds", "Logo", "Wein_ds\\Logo"},
        {"Wein.ds", "Daten.edi", "Wein_ds\\Daten.edi"},  // of a PDF417 code
        {"Wein.ds", "..", nullptr},
        {"Wein.ds", "x\\", nullptr},
        {"Wein.ds", "NUL.txt", nullptr},
        {"..", "a.txt", nullptr},
        {"Wein.bat", "a.png", nullptr},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.file);
        const std::string archive = folder / "fremd.zds", target = folder / "innen\\Ziel";
        ASSERT_TRUE(write_file(archive, archive_with(c.label, c.file)) && create_folders(target));
        EXPECT_EQ(c.written != nullptr, xchg_read_archive(nullptr, archive, target).has_value());
        EXPECT_EQ(c.written ? 2u : 0u, list_folder(target).size());
        EXPECT_TRUE(!c.written || file_exists(join_path(target, c.written)));
        EXPECT_EQ(1u, list_folder(folder / "innen").size());
        delete_folder(target);
    }
}

TEST(LabelArchive, BringsNothingThatADoubleClickWouldRun)
{
    const TestFolder folder;
    const Answers answers;
    for (const char* name : {"Logo.exe", "Logo.png.lnk", "Logo.hta", "desktop.ini"}) {
        ASSERT_TRUE(write_file(folder / "fremd.zds", archive_with("Wein.ds", name)));
        EXPECT_TRUE(xchg_read_archive(nullptr, folder / "fremd.zds", folder / ""));
        EXPECT_FALSE(folder_exists(folder / "Wein_ds")) << name;
        DeleteFileA((folder / "Wein.ds").c_str());
    }
}

// Older programs counted files that they could not pack.
TEST(LabelArchive, GivesTheLabelWhenFilesAreMissingAtItsEnd)
{
    const TestFolder folder;
    const Answers answers;
    Bytes archive = archive_with("Wein.ds", "a.png");
    archive[0] = 5;
    ASSERT_TRUE(write_file(folder / "alt.zds", archive));
    EXPECT_TRUE(xchg_read_archive(nullptr, folder / "alt.zds", folder / "Ordner")) << answers.last();
    EXPECT_TRUE(file_exists(folder / "Ordner\\Wein_ds\\a.png"));
}

TEST(LabelArchive, DoesNotBelieveSizes)
{
    const Bytes good = archive_with("Wein.ds", "a.txt");
    ASSERT_TRUE(archive_entries(good));
    for (size_t size = 0; size < good.size(); size += 3)
        EXPECT_FALSE(archive_entries(std::span(good).first(size))) << size;
    const size_t unpacked_size = 46 + 4 + 2 + 7;
    for (const uint8_t wrong : {0x00, 0x7F, 0xFF}) {
        Bytes bad = good;
        std::fill_n(bad.begin() + unpacked_size, 4, wrong);
        const auto entries = archive_entries(bad);
        EXPECT_FALSE(entries && archive_unpack(entries->front())) << int{wrong};
    }
    ByteWriter huge;  // would take more memory than there may be
    const Bytes packed(400000);
    huge.u16(1), huge.zeros(44);
    huge.u32(static_cast<uint32_t>(packed.size())), huge.counted_text("Wein.ds"), huge.u32(300u << 20);
    huge.bytes(packed);
    EXPECT_FALSE(archive_entries(huge.result()));
    for (size_t place = 46 + 13; place < good.size(); place += 7) {  // no damage may end the program
        Bytes bad = good;
        bad[place] ^= 0x55;
        for (const ArchiveEntry& entry : archive_entries(bad).value_or(std::vector<ArchiveEntry>()))
            archive_unpack(entry);
    }
}
