#include "doc/named_files.h"

#include <gtest/gtest.h>

#include <utility>

#include "program.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/settings.h"

static std::vector<std::string> asked;

// A document that was copied from the folder "alt" to the folder "neu" with what lay beside it
class NamedFiles : public testing::Test {
protected:
    std::string file(const std::string& name)
    {
        create_folders(app_get_folder(folder / name));
        EXPECT_TRUE(write_file(folder / name, name));
        return folder / name;
    }

    TestFolder folder;
    const std::string document = file("neu\\Karte.ds");
    Answers user;
};

TEST_F(NamedFiles, AreThoseOfTheDocumentThatNamesThem)
{
    for (const char* name : {"alt\\Karte_ds\\i000.bmp", "neu\\Karte_ds\\i000.bmp", "neu\\i000.bmp", "alt\\Hund.bmp",
                             "neu\\Hund.bmp", "alt\\nur dort.bmp", "neu\\Tiere\\Katze.bmp", "neu\\Katze.bmp",
                             "hier\\Maus.bmp", "alt\\Brief.ds1", "Logos\\Firma.bmp", "neu\\Firma.bmp",
                             "vorlagen\\Biene.png", "bilder\\Tiere\\Igel.bmp", "neu\\Archiv\\Wappen.bmp", "Wappen.bmp"})
        file(name);
    const struct {
        std::string named, found;
    } cases[] = {
        {folder / "alt\\Karte_ds\\i000.bmp", folder / "neu\\Karte_ds\\i000.bmp"},
        {folder / "neu\\Karte_ds\\i000.bmp", folder / "neu\\Karte_ds\\i000.bmp"},
        {folder / "neu\\i000.bmp", folder / "neu\\i000.bmp"},
        {folder / "alt\\Hund.bmp", folder / "neu\\Hund.bmp"},
        {folder / "alt\\nur dort.bmp", folder / "alt\\nur dort.bmp"},
        {folder / "Logos\\Firma.bmp", folder / "Logos\\Firma.bmp"},  // no label comes from there
        {"X:\\weg\\Tiere\\Katze.bmp", folder / "neu\\Tiere\\Katze.bmp"},
        {"\\\\server\\weg\\Katze.bmp", folder / "neu\\Katze.bmp"},
        {"Tiere\\Katze.bmp", folder / "neu\\Tiere\\Katze.bmp"},
        {"Tiere\\Katze", folder / "neu\\Tiere\\Katze.bmp"},  // as a table names it
        {"X:\\weg\\Hund", folder / "neu\\Hund.bmp"},
        {"Maus", ""},
        {"C:\\altes Programm\\vorlagen\\Biene.png", folder / "vorlagen\\Biene.png"},
        {"S:\\bilder\\Tiere\\Igel.bmp", ""},  // the company's, not ours of that name
        {"X:\\weg\\Biene.png", ""},
        {"X:\\weg\\Maus.bmp", ""},
        {"Maus.bmp", ""},
    };
    // A whole archive has another drive now, or was brought back into another folder.
    const std::string archived = file("neu\\Archiv\\Etiketten\\2024\\Karte.ds1");
    const std::string other_drive = "Q" + (folder / "Wappen.bmp").substr(1);
    EXPECT_EQ(doc_find_file("N:\\Amt\\Archiv\\Wappen.bmp", archived), folder / "neu\\Archiv\\Wappen.bmp");
    EXPECT_EQ(doc_find_file(other_drive, archived), folder / "Wappen.bmp");
    EXPECT_EQ(doc_find_file("N:\\Bilder\\Wappen.bmp", archived), "") << "of that name only";
    char before[MAX_PATH];
    GetCurrentDirectoryA(sizeof before, before);
    SetCurrentDirectoryA((folder / "hier").c_str());  // which is nobody's
    for (const auto& [named, found] : cases)
        EXPECT_EQ(doc_find_file(named, document), found) << named;
    SetCurrentDirectoryA(before);
}

TEST_F(NamedFiles, ThePictureOfOtherLabelsStaysWhenOneOfItsNameIsPutBesideTheDocument)
{
    const std::string logo = file("alt\\Firma.bmp");
    file("alt\\Brief.ds1");
    const std::string stored = doc_name_to_store(logo, document);
    const std::string beside = file("neu\\Firma.bmp");
    EXPECT_EQ(doc_find_file(stored, document), logo);
    DeleteFileA(logo.c_str());
    EXPECT_EQ(doc_find_file(stored, document), beside) << "they came along on a stick";
}

TEST_F(NamedFiles, OfADocumentFromAStickAreNotThoseOnTheNextStick)
{
    const std::string on_stick = file("Stick\\1.jpg"), beside = file("neu\\1.jpg");
    const std::string elsewhere = "\\\\?\\";  // as if on another drive
    EXPECT_EQ(doc_find_file(on_stick, elsewhere + document), on_stick);
    const auto drives = std::exchange(drive_type, [](const std::string&) -> UINT { return DRIVE_REMOVABLE; });
    EXPECT_EQ(doc_find_file(on_stick, elsewhere + document), elsewhere + beside);
    EXPECT_EQ(doc_find_file(on_stick, document), on_stick) << "the same stick";
    const std::string list = file("Stick\\Liste.xls"), stored = doc_name_to_store(list, elsewhere + document, true);
    file("neu\\Liste.xls");
    EXPECT_EQ(doc_find_file(stored, elsewhere + document), list) << "a copy put beside the label grows old";
    drive_type = drives;
}

TEST_F(NamedFiles, AreAskedForUntilTheUserGoesOnWithoutThem)
{
    std::vector<std::string> names = {folder / "alt\\Hund.bmp", folder / "weg\\Tiere\\Katze.bmp", "X:\\a\\1.bmp",
                                      "X:\\b\\1.bmp", folder / "weg\\Rose.bmp"};
    for (const char* name : {"neu\\da\\Hund.bmp", "neu\\da\\Tiere\\Katze.bmp", "neu\\da\\1.bmp"})
        file(name);
    const std::string rose = names[4], place = folder / "neu\\da\\";
    const auto find_all = [&] {
        std::vector<NamedFile> files;
        for (std::string& name : names)
            files.push_back({&name});
        FileFinder finder;
        finder.find_all(files, document);
        finder.note_damaged({"Foto.jpg"});
        finder.tell_missing(nullptr);
    };
    asked.clear();
    run_folder_dialog = [](HWND, const std::string& title, const std::string&) -> std::optional<std::string> {
        asked.push_back(title);
        return std::nullopt;
    };
    find_all();
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_NE(asked[0].find("\\Hund.bmp\n"), std::string::npos) << asked[0];
    for (const std::string& name : names)
        EXPECT_NE(user.last().find(name), std::string::npos) << user.last();
    EXPECT_NE(user.last().find("Foto.jpg"), std::string::npos) << "damaged ones stand in the same list";

    static std::string answer;
    answer = folder / "neu\\da";
    run_folder_dialog = [](HWND, const std::string&, const std::string&) { return std::optional(answer); };
    find_all();
    EXPECT_EQ(names, (std::vector<std::string>{place + "Hund.bmp", place + "Tiere\\Katze.bmp", place + "1.bmp",
                                               place + "1.bmp", rose}));
}

// Cameras give all photos the same names.
TEST_F(NamedFiles, APlaceThatIsToldIsThatOfTheFolderAskedFor)
{
    for (const char* name : {"neu\\Kunden\\Huber\\1.jpg", "neu\\Kunden\\Huber\\2.jpg", "neu\\Kunden\\Meier\\2.jpg",
                             "Ablage\\1.jpg", "Ablage\\2.jpg"})
        file(name);
    static std::vector<std::string> answers;
    static std::string shown_first;
    run_folder_dialog = [](HWND, const std::string&, const std::string& first) {
        const std::string answer = answers.front();
        answers.erase(answers.begin());
        shown_first = first;
        return std::optional(answer);
    };
    const auto find = [&](const std::string& was, std::vector<std::string> told) {
        std::string huber = was + "Huber\\1.jpg", meier = was + "Meier\\2.jpg";
        answers = std::move(told);
        FileFinder().find_all({{&huber}, {&meier}}, folder / "andere\\Karte.ds");
        EXPECT_TRUE(answers.empty());
        return huber.substr(std::string(folder / "").size()) + " " + meier.substr(std::string(folder / "").size());
    };
    EXPECT_EQ(find(folder / "alt\\Kunden\\", {folder / "neu\\Kunden\\Huber"}),
              "neu\\Kunden\\Huber\\1.jpg neu\\Kunden\\Meier\\2.jpg");
    EXPECT_EQ(find(folder / "fort\\Kunden\\", {folder / "Ablage", folder / "neu\\Kunden\\Meier"}),
              "Ablage\\1.jpg neu\\Kunden\\Meier\\2.jpg");
    EXPECT_EQ(shown_first, folder / "Ablage\\") << "so Enter is enough where all lies in one folder now";

    // A wrong folder, or that photo alone is gone: this search goes on there, other labels hear nothing yet.
    answers = {folder / "Ablage"};
    FileFinder finder;
    EXPECT_EQ(finder.find(folder / "weg\\Anna.jpg", document), "");
    EXPECT_EQ(doc_find_file(folder / "weg\\1.jpg", document), "");
    EXPECT_EQ(finder.find(folder / "weg\\2", document), folder / "Ablage\\2.jpg") << "as a table names it";
    EXPECT_EQ(finder.find(folder / "weg\\1.jpg", document), folder / "Ablage\\1.jpg");
}

TEST_F(NamedFiles, AreAskedForWhereTheyWere)
{
    static std::string shown_first;
    run_folder_dialog = [](HWND, const std::string&, const std::string& first) -> std::optional<std::string> {
        shown_first = first;
        return std::nullopt;
    };
    file("Kita\\Fotos 2026\\Anna.jpg");  // once "Fotos"
    for (const char* stored : {"Kita\\Fotos\\Anna.jpg", "Kita\\Fotos\\.\\.\\Anna.jpg"}) {
        FileFinder().find(folder / stored, document);
        EXPECT_EQ(shown_first, folder / "Kita\\") << stored;
    }
    FileFinder().find(folder / "Kita\\Fotos 2026\\Ben.jpg", document);
    EXPECT_EQ(shown_first, folder / "Kita\\Fotos 2026\\");
    FileFinder().find(folder / "fort\\Kita\\Fotos\\Ben.jpg", document);
    EXPECT_NE(shown_first, folder / "") << "every computer may have that one";

    // What was told another program may have been wrong: it is proposed, not taken.
    ini_write("Verschobene Ordner", "X:\\Kita\\Fotos", folder / "Kita\\Fotos 2026");
    EXPECT_EQ(FileFinder().find("X:\\Kita\\Fotos\\Anna.jpg", document), "");
    EXPECT_EQ(shown_first, folder / "Kita\\Fotos 2026");
}

// Windows would offer the user's login to it. Here "\\\\?" stands for one.
TEST_F(NamedFiles, NoServerIsAskedThatOnlyALabelNames)
{
    const std::string picture = file("Server\\Logo.bmp"), on_server = "\\\\fremd\\Logos\\Logo.bmp";
    const char* const prefix = getenv("WINEPREFIX");
    if (!prefix)
        GTEST_SKIP() << "only Wine has servers that are folders";
    const std::string servers = std::string("Z:") + in_backslashes(prefix) + "\\dosdevices\\unc\\fremd";
    create_folders(servers + "\\Logos");
    ASSERT_TRUE(CopyFileA(picture.c_str(), (servers + "\\Logos\\Logo.bmp").c_str(), FALSE));
    ASSERT_TRUE(file_exists(on_server));
    std::string name = on_server;
    const std::vector<NamedFile> files = {{&name}};

    for (const char* spelling :
         {"\\\\fremd\\Logos\\Logo.bmp", "//fremd/Logos/Logo.bmp", "\\\\?\\UNC\\FREMD\\Logos\\Logo.bmp"}) {
        EXPECT_EQ(doc_find_file(spelling, document), "") << spelling;
        EXPECT_FALSE(file_exists(spelling) || read_file(spelling)) << spelling;
    }
    user.buttons = {IDNO, IDYES};
    FileFinder().find_all(files, document);
    EXPECT_FALSE(file_exists(on_server));
    EXPECT_EQ(user.told.size(), 1u) << "and no question for a folder";
    FileFinder().find_all(files, document);
    EXPECT_TRUE(file_exists(on_server)) << "the user knows it";
    EXPECT_EQ(doc_find_file("\\\\fremd\\Logos\\Logo.bmp", document), on_server);
    delete_folder(servers);
}

TEST_F(NamedFiles, AreAskedForOnceForEachFolderThatIsGone)
{
    asked.clear();
    static std::string answer;
    run_folder_dialog = [](HWND, const std::string& title, const std::string&) {
        asked.push_back(title.substr(0, title.find(':')) + title.substr(title.rfind('\\')));  // the folder differs
        return answer.empty() ? std::nullopt : std::optional(answer);
    };
    FileFinder first;
    for (const char* name : {"Tiere\\Hund.bmp", "Tiere\\Katze.bmp", "Blumen\\Rose.bmp"})
        EXPECT_EQ(first.find(folder / "alt\\Bilder\\" + name, document), "");
    const std::string hint = "\n" + ui_string(txt::abbrechen_macht_ohne_weiter);
    EXPECT_EQ(asked, std::vector<std::string>(
                         {"Verzeichnis für Bild\\Hund.bmp" + hint, "Verzeichnis für Bild\\Rose.bmp" + hint}));
    first.tell_missing(nullptr);
    for (const char* name : {"Hund.bmp", "Katze.bmp", "Rose.bmp"})
        EXPECT_NE(user.last().find(name), std::string::npos) << user.last();

    // Who tells where one folder is has told it of those beside it.
    const std::string dog = file("da\\Bilder\\Tiere\\Hund.bmp"), rose = file("da\\Bilder\\Blumen\\Rose.bmp");
    asked.clear(), answer = folder / "da\\Bilder\\Tiere";
    FileFinder second;
    EXPECT_EQ(second.find(folder / "alt\\Bilder\\Tiere\\Hund.bmp", document), dog);
    EXPECT_EQ(second.find(folder / "alt\\Bilder\\Tiere\\Katze.bmp", document), "");
    EXPECT_EQ(second.find(folder / "alt\\Bilder\\Blumen\\Rose.bmp", document), rose);
    EXPECT_EQ(second.find("X:\\andere\\Hund.bmp", document, "Etikett"), dog);
    EXPECT_EQ(asked, std::vector<std::string>(
                         {"Verzeichnis für Bild\\Hund.bmp" + hint, "Verzeichnis für Etikett\\Hund.bmp" + hint}));
    first.tell_missing(nullptr);
    EXPECT_EQ(user.last().find("Rose.bmp"), std::string::npos) << "has come back with the answer: " << user.last();
    EXPECT_NE(user.last().find("Katze.bmp"), std::string::npos);

    // Tables name pictures by their number alone: "1.bmp" of one list is not that of another.
    const std::string member = file("Fotos\\1.bmp");
    asked.clear(), answer = folder / "Fotos";
    FileFinder third;
    EXPECT_EQ(third.find("1.bmp", folder / "Mitglieder\\Liste.dbf"), member);
    EXPECT_EQ(doc_find_file("1.bmp", folder / "Mitglieder\\Liste.dbf"), member);
    EXPECT_EQ(doc_find_file("1.bmp", folder / "Artikel\\Liste.dbf"), "");

    EXPECT_EQ(ini_read("Verschobene Ordner", folder / "Mitglieder"), folder / "Fotos\\") << "for the next program";
    EXPECT_EQ(FileFinder().find(folder / "fort\\Ida.bmp", document), "");
    EXPECT_EQ(ini_read("Verschobene Ordner", folder / "fort"), "") << "not there";

    // All that came from one folder may be sorted into several.
    const std::string rooms[] = {file("Saal 1\\Rad.bmp"), file("Saal 2\\Topf.bmp"), file("Saal 3\\Globus.bmp")};
    for (const int told : {0, 1, 0, 2})
        doc_note_moved_folder("X:\\Museum\\", with_backslash(app_get_folder(rooms[told])));
    for (const std::string& picture : rooms)
        EXPECT_EQ(doc_find_file("X:\\Museum\\" + app_get_file_name(picture), document), picture);

    // Whoever names the folder where it should be has told nothing of others.
    const std::string other = file("anderswo\\2.bmp");
    EXPECT_EQ(third.find(folder / "Fotos\\2.bmp", document), "");
    EXPECT_EQ(doc_find_moved_file(other), "");
}
