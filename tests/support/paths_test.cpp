#include "support/paths.h"

#include <gtest/gtest.h>

#include "program.h"
#include "support/files.h"
#include "support/settings.h"
#include "support/shown_path.h"

TEST(Paths, PartsOfAPath)
{
    struct {
        const char *path, *name, *folder, *extension, *as_dsm;
    } const cases[] = {
        {"C:\\a\\b.ds", "b.ds", "C:\\a", ".ds", "C:\\a\\b.DSM"},
        {"b.ds", "b.ds", "b.ds", ".ds", "b.DSM"},
        {"C:\\a\\", "", "C:\\a", "", "C:\\a\\.DSM"},
        {"C:\\a.b\\name", "name", "C:\\a.b", "", "C:\\a.b\\name.DSM"},
        {"C:\\Muster 1.2.DS1", "Muster 1.2.DS1", "C:", ".ds1", "C:\\Muster 1.2.DSM"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(app_get_file_name(c.path), c.name);
        EXPECT_EQ(app_get_folder(c.path), c.folder);
        EXPECT_EQ(file_extension(c.path), c.extension);
        EXPECT_EQ(app_set_extension(c.path, ".DSM"), c.as_dsm);
    }
}

TEST(Paths, KnowsWholePaths)
{
    for (const char* path : {"C:\\Etiketten", "C:\\", "\\\\server\\Etiketten"})
        EXPECT_TRUE(is_absolute_path(path)) << path;
    for (const char* path : {"", "C", "C:", "Etiketten", ".\\Etiketten"})
        EXPECT_FALSE(is_absolute_path(path)) << path;
}

TEST(Paths, NamesAUserMayType)
{
    for (const char* name : {"Weinetikett 2024", "Grüße.ds", "com10", "a.b.c"})
        EXPECT_TRUE(is_plain_file_name(name)) << name;
    for (const char* name : {"", "a\\b", "..", "C:x", "a?", "NUL", "com1.txt", "ende.", "tab\t", "nul .txt", "LPT².a.b",
                             "Conin$", "aux  .ds"})
        EXPECT_FALSE(is_plain_file_name(name)) << name;
}

TEST(Paths, FoldersAreMadeAndDeletedWhole)
{
    const TestFolder folder;
    EXPECT_TRUE(create_folders(folder / "x\\y\\z\\"));
    EXPECT_TRUE(folder_exists(folder / "x\\y\\z"));
    EXPECT_FALSE(create_folders("Q:\\nirgends\\x"));
    EXPECT_TRUE(delete_folder(folder / "x"));
    EXPECT_FALSE(folder_exists(folder / "x"));
    EXPECT_FALSE(delete_folder(""));
}

TEST(Paths, NamesWithOtherLettersComeInByTheirShortOnes)
{
    const TestFolder folder;
    const std::wstring place = to_wide(folder / "Größe\\") + L"\u0141\u00F3d\u017A",
                       file = place + L"\\Wein \u2264 8.ds1";
    create_folders(folder / "Größe");
    CreateDirectoryW(place.c_str(), nullptr);
    CloseHandle(CreateFileW(file.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_NEW, 0, nullptr));

    const std::string taken = take_path(file);
    EXPECT_TRUE(taken.starts_with(folder / "Größe\\")) << "what the program can tell stays as it is";
    EXPECT_TRUE(file_exists(taken));
    const auto found = list_folder(take_path(place), "*.ds1");
    ASSERT_EQ(1u, found.size());
    EXPECT_EQ(app_get_file_name(taken), found[0].name);
    EXPECT_EQ(shown_path(taken), folder / "Größe\\Lódz\\Wein ? 8.ds1");

    const std::wstring table = place + L"\\M\u00FC\u015Fteri.accdb";
    CloseHandle(CreateFileW(table.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_NEW, 0, nullptr));
    EXPECT_TRUE(has_extension(take_path(table), ".accdb"));

    EXPECT_TRUE(write_file(taken, "Honig"));
    EXPECT_NE(INVALID_FILE_ATTRIBUTES, GetFileAttributesW(file.c_str())) << "it keeps its name when it is replaced";

    Answers user;
    EXPECT_EQ("", take_chosen_path(nullptr, place + L"\\\u0141.ds1")) << "a new file has no short name";
    EXPECT_EQ(1u, user.told.size());
}

static uint64_t bytes_free;
static std::optional<uint64_t> told_bytes(const std::string&) { return bytes_free; }

TEST(Paths, FreeSpaceIsCheckedBeforeWriting)
{
    const Answers answers;
    const auto before = std::exchange(free_bytes, told_bytes);
    bytes_free = 400 * 1050;
    EXPECT_FALSE(app_check_free_space(nullptr, "a:\\x.ds"));
    EXPECT_EQ(answers.told.size(), 1u);
    EXPECT_TRUE(app_check_free_space(nullptr, "\\\\server\\x.ds"));
    bytes_free = 500 * 1050;
    EXPECT_TRUE(app_check_free_space(nullptr, "A:\\x.ds"));
    bytes_free = uint64_t{8} << 40;
    EXPECT_EQ(app_get_free_space(3), 4294967295u);  // larger than the number holds
    free_bytes = before;
}

TEST(Settings, StayRightWhenTheProgramFolderIsCopied)
{
    const TestFolder folder;
    const std::string outside = "C:\\Eigene Dateien", copy = folder / "Kopie\\";
    ini_write("Daten", "Path", folders.data);
    ini_write("Path", "Load", outside);
    ini_write("Path", "Save", app_get_folder(folders.program + "x"));
    create_folders(copy + "DIZOVO");
    ASSERT_TRUE(CopyFileA(ini_path(program_ini).c_str(), (copy + "DIZOVO\\" + program_ini).c_str(), TRUE));
    EXPECT_EQ(ini_read("Daten", "Path"), folders.data);
    folders.program = copy, folders.settings = copy + "DIZOVO\\";
    EXPECT_EQ(ini_read("Daten", "Path"), copy + "Ordner");
    EXPECT_EQ(ini_read("Path", "Load"), outside);
    EXPECT_EQ(ini_read("Path", "Save"), folder / "Kopie");
}

TEST(Settings, NamesWithoutAFolderLieInTheSettingsFolder)
{
    const TestFolder folder;
    EXPECT_EQ(ini_path("C:\\x\\y.ini"), "C:\\x\\y.ini");
    EXPECT_EQ(ini_path("\\\\server\\y.ini"), "\\\\server\\y.ini");
    EXPECT_TRUE(ini_write("Größe", "Breite", 12));
    EXPECT_TRUE(file_exists(folder / "DIZOVO\\Quorvantel_Server_Demo.ini"));
    EXPECT_EQ(ini_read_int("Größe", "Breite"), 12);
    EXPECT_EQ(ini_read("Größe", "Höhe", "keine"), "keine");

    const std::string long_value(5000, 'x');
    ini_write("a", "b", long_value, folder / "lang.ini");
    EXPECT_EQ(ini_read("a", "b", "", folder / "lang.ini"), long_value);
}

// Format codes are any two characters.
TEST(Settings, QuotesAndBlanksAreReadAsTheyWereWritten)
{
    const TestFolder folder;
    for (const std::string value : {"''", "\"\"", "' ", " '", "\"", "  ", "=;", "\"a", ""}) {
        ini_write("Auswahl", "ID", value);
        EXPECT_EQ(value, ini_read("Auswahl", "ID", "?"));
    }
}
