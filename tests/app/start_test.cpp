// The whole program, started in a folder of its own as users start it.
#include "app/commands.h"
#include "app/program_folders.h"
#include "app/settings.h"
#include "formats/format_applier.h"
#include "formats/own_formats.h"
#include "main_window.h"
#include "support/files.h"
#include "support/instance_folder.h"
#include "support/local_folder.h"
#include "support/settings.h"
#include "ui/command_numbers.h"
#include "ui/help.h"

class Start : public testing::Test {
protected:
    Start()
    {
        for (const char* file : {"Quorvantel_Server.lib", "vorlagen\\Demostart.dv1", "vorlagen\\Demostart.png"})
            CopyFileA((built_program_folder() + file).c_str(), (folder / file).c_str(), FALSE);
        g_switches = {};  // not as the tests before have left them
        GetCurrentDirectoryA(sizeof folder_before, folder_before);
        SetCurrentDirectoryA((folder / "").c_str());
        WritePrivateProfileStringA("Path", "SETUP", (folder / "").c_str(), program_ini);  // as the installation does
        delete_folder(local_folder("0#tmps"));  // what a run has left that was killed here would be offered
        create_folders(settings_folder());
        write_file(settings_file(), Bytes());
        WritePrivateProfileStringA("ANFANG", "ANZEIGEN", "0", settings_file().c_str());
    }
    ~Start()
    {
        WritePrivateProfileStringA("Path", "SETUP", nullptr, program_ini);
        SetCurrentDirectoryA(folder_before);
    }

    std::string settings_folder() const { return folder / ("DIZOVO\\" + computer_name() + "\\"); }
    std::string settings_file() const { return settings_folder() + program_ini; }

    // Runs the program until its window waits for the user, looks at it and closes it.
    int run(const std::string& command_line, void (*look)())
    {
        static void (*looking)();
        looking = look;
        const UINT_PTR timer = SetTimer(nullptr, 0, 50, [](HWND, UINT, UINT_PTR timer, DWORD) CALLBACK {
            if (!IsWindowVisible(g_canvas.canvas) || !IsWindowEnabled(g_hwnd_main))
                return;
            KillTimer(nullptr, timer);
            looking();
            g_open.modified = false;
            PostMessageA(g_hwnd_main, WM_CLOSE, 0, 0);
        });
        const int result = app_win_main(GetModuleHandleA(nullptr), to_wide(command_line), SW_SHOWNORMAL);
        KillTimer(nullptr, timer);
        return result;
    }

    TestFolder folder;
    Answers answers;
    char folder_before[MAX_PATH];
};

static std::string window_title()
{
    char title[256];
    GetWindowTextA(g_hwnd_main, title, sizeof title);
    return title;
}

TEST_F(Start, ShowsTheSample)
{
    run("", [] {
        EXPECT_EQ("Quorvantel Server Demo - unbekannt", window_title());
        EXPECT_GT(g_open.document.elements().size(), 5u);
    });
    EXPECT_TRUE(answers.told.empty()) << answers.last();
}

// What was rescued can only be read with the formats. The user would be promised work that does not come.
TEST_F(Start, OffersNoEmptyLabelAfterACrash)
{
    SheetFormat format;
    format.code = "iv", format.columns = 2, format.rows = 5;
    Document label = doc_new_on_format(format, 1);
    {
        InstanceFolder crashed(local_folder("0#tmps"));
        ASSERT_TRUE(write_file(crashed.path() + "0#tmpund.00000001", doc_build_label_file(label, {})));
        crashed.leave();
    }
    run("", [] { EXPECT_EQ(redo_step_count(), 0); });
    EXPECT_TRUE(answers.told.empty()) << answers.last();
}

// Its group names the folder in which its labels are saved.
TEST_F(Start, BeginsWithTheFirstSheetWhereNoneWasUsed)
{
    WritePrivateProfileStringA("DemoDatei starten", "default", "0", settings_file().c_str());
    WritePrivateProfileStringA("Start", "Format", "1", settings_file().c_str());
    run("", [] {
        const FoundFormat first = fmt_select_by_code("iv", 1).value();
        EXPECT_EQ(first.format.code, g_open.document.format.code);
        EXPECT_EQ(first.format.group, g_open.document.format.group);
        EXPECT_EQ(first.doc_kind, g_open.document.doc_kind);
    });
}

TEST_F(Start, BeginsWithTheOwnSheetUsedLast)
{
    WritePrivateProfileStringA("DemoDatei starten", "default", "0", settings_file().c_str());
    WritePrivateProfileStringA("Start", "Format", "1", settings_file().c_str());
    run("", [] {
        SheetFormat format = g_open.document.format;
        for (const char* description : {"in Gebrauch", "danach angelegt"}) {
            format.description = description;
            EXPECT_TRUE(fmt_add_own_format(format));
        }
        doc_open(doc_new_on_format(fmt_apply_record(own_formats().at(1), format_group_own), 1), "");
    });
    run("", [] { EXPECT_EQ("in Gebrauch", g_open.document.format.description); });
}

TEST_F(Start, BeginsWithTheChosenSheetWhateverWasUsedLast)
{
    static const auto open_sheet = [](const char* code) {
        const FoundFormat found = fmt_select_by_code(code, 1).value();
        doc_open(doc_new_on_format(found.format, found.doc_kind), "");
    };
    run("", [] {
        open_sheet("0U");
        app_run_command(command_start_with_format);
        open_sheet("0X");
    });
    run("", [] { EXPECT_EQ("0U", g_open.document.format.code); });
}

TEST_F(Start, OpensTheFileOfTheCommandLine)
{
    const std::string file = folder /
                             "Ordner\\Gr\xFC\xDF"
                             "e 1.2 an alle.ds1";
    CopyFileA((folder / "vorlagen\\Demostart.dv1").c_str(), file.c_str(), FALSE);
    CopyFileA((folder / "vorlagen\\Demostart.png").c_str(), (folder / "Ordner\\Demostart.png").c_str(), FALSE);
    run("\"" + file + "\"", [] {
        EXPECT_EQ(
            "Quorvantel Server Demo - Gr\xFC\xDF"
            "e 1.2 an alle.ds1",
            window_title());
    });
    EXPECT_TRUE(answers.told.empty()) << answers.last();
}

// A label in an unpacked mail may have anything beside it, and the system calls the program from there.
TEST_F(Start, TakesNothingThatLiesBesideTheFileItOpens)
{
    CopyFileA((folder / "vorlagen\\Demostart.dv1").c_str(), (folder / "Ordner\\Wein.ds1").c_str(), FALSE);
    CopyFileA((folder / format_database).c_str(), (folder / "Ordner\\").append(format_database).c_str(), FALSE);
    SetCurrentDirectoryA((folder / "Ordner").c_str());
    run("Wein.ds1", [] {
        EXPECT_EQ("Quorvantel Server Demo - Wein.ds1", window_title());
        EXPECT_FALSE(folders.program.ends_with("Ordner\\"));
    });
}

TEST_F(Start, TakesDamagedSettingsForNone)
{
    write_file(settings_file(), Bytes(3000, 0xFF));
    for (const auto& [section, key] : {std::pair{"Main", "W"},
                                       {"Einheit", "Masstab"},
                                       {"Einheit", "ZOOM"},
                                       {"Auswahl", "default"},
                                       {"Auswahl", "ID"},
                                       {"DEMOSTART", "Name"}})
        WritePrivateProfileStringA(section, key, "-99999999999 \xFF\\..\\*", settings_file().c_str());
    WritePrivateProfileStringA("ANFANG", "ANZEIGEN", "0", settings_file().c_str());
    const UiScript user({[](HWND format_choice) { return press(format_choice, IDCANCEL), true; }});
    run("", [] { EXPECT_FALSE(g_open.document.format.name.empty()); });
}

TEST_F(Start, WhoDoesNotWantToBeginGetsTheHelp)
{
    static std::string started;
    const auto before = start_program;
    start_program = [](const std::string& program, const std::string&) { return !(started = program).empty(); };
    write_file(folder / "Quorvantel.chm", "x");
    WritePrivateProfileStringA("ANFANG", "ANZEIGEN", "1", settings_file().c_str());
    const UiScript user({[](HWND start_screen) { return press(start_screen, IDCANCEL), true; }});
    EXPECT_EQ(0, run("", [] { ADD_FAILURE() << "the user did not want that"; }));
    EXPECT_EQ(folder / "Quorvantel.chm", started);
    EXPECT_EQ(1, ini_read_int("ANFANG", "ANZEIGEN")) << "he is asked again";
    start_program = before;
}

TEST_F(Start, SaysWhatIsMissing)
{
    write_file(folder / format_database, Bytes{1, 2, 3});
    EXPECT_EQ(0, run("", [] { ADD_FAILURE() << "it cannot work without formats"; }));
    EXPECT_TRUE(answers.last().starts_with("Formate nicht vorhanden")) << answers.last();
}

TEST_F(Start, FindsItsFilesWhereverItIsCalledFrom)
{
    const std::string here = folder / "", elsewhere = folder / "Ordner\\";
    EXPECT_EQ(here, app_find_program_folder(here, elsewhere, elsewhere));
    EXPECT_EQ(here, app_find_program_folder(elsewhere, here, elsewhere));
    EXPECT_EQ(here, app_find_program_folder(elsewhere, elsewhere, here));
    write_file(elsewhere + format_database, Bytes());
    EXPECT_EQ("", app_find_program_folder(elsewhere, elsewhere, elsewhere)) << "an empty file is none";
}

TEST_F(Start, KeepsSettingsElsewhereWhenItsFolderIsReadOnly)
{
    EXPECT_EQ(folder / "DIZOVO\\", app_writable_folder(folder / "", "DIZOVO"));
    const std::string own = app_writable_folder("Z:\\sys\\", "DIZOVO");
    EXPECT_TRUE(folder_exists(own)) << own;
    EXPECT_FALSE(own.starts_with("Z:\\sys"));
}

TEST_F(Start, GivesUsersWhoMayNotWriteThereTheirOwnCopyOfWhatTheyChange)
{
    const std::string program = folder / "Ordner\\", own = local_folder("Eigene Dateien");
    delete_folder(own);
    create_folders(program + "Kataloge");
    for (const char* file : {"redevuve.vur", "eZORVERRGB0.lib", "Kataloge\\alle.kds", "Quorvantel.chm"})
        write_file(program + file, "x");
    EXPECT_EQ(program, app_user_files_folder(program));
    // Where the program tries out whether it can write
    create_folders(program + "probe-" + computer_name() + std::to_string(GetCurrentProcessId()) + ".tmp");
    EXPECT_EQ(own, app_user_files_folder(program));
    for (const char* file : {"redevuve.vur", "eZORVERRGB0.lib", "Kataloge\\alle.kds"})
        EXPECT_TRUE(file_exists(own + file)) << file;
    EXPECT_FALSE(file_exists(own + "Quorvantel.chm"));

    DeleteFileA((own + "redevuve.vur").c_str());
    app_user_files_folder(program);
    EXPECT_FALSE(file_exists(own + "redevuve.vur")) << "what the user has deleted does not come back";
    delete_folder(own);
}

TEST(DataFolder, IsThatOfTheInstallationUntilTheUserChoosesAnother)
{
    const TestFolder folder;
    const auto install = [&](const char* name) { ini_write("Daten", "Path", folder / name, folder / "inst.ini"); };
    const auto found_at_start = [] { return app_find_data_folder(), folders.data; };
    install("Server");
    EXPECT_EQ(folder / "Ordner", found_at_start()) << "as long as the server is away";
    create_folders(folder / "Server");
    EXPECT_EQ(folder / "Server", found_at_start());
    ini_write("Daten", "Path", folder / "Eigene");
    EXPECT_EQ(folder / "Eigene", found_at_start());
    create_folders(folder / "Neuer Server");
    install("Neuer Server");
    EXPECT_EQ(folder / "Neuer Server", found_at_start());
}

TEST(DataFolder, IsAskedForWhereTheUserMayNotWriteIntoTheUsualOne)
{
    const TestFolder folder;
    ini_write("Daten", "Path", ".\\Ordner", folder / "inst.ini");
    // Where the program tries out whether it can write
    create_folders(folder / ("Ordner\\probe-" + computer_name() + std::to_string(GetCurrentProcessId()) + ".tmp"));
    UiScript user({[](HWND dialog) {
        SetDlgItemTextA(dialog, 1093, "D:\\Meine Etiketten");
        return press(dialog, IDOK), true;
    }});
    for (int start = 0; start < 2; ++start) {
        app_find_data_folder();
        EXPECT_EQ("D:\\Meine Etiketten", folders.data);
    }
}

TEST(CommandLine, NamesAFileOrAFormat)
{
    struct {
        const char *line, *file, *format, *archive = "";
    } cases[] = {
        {"", "", ""},
        {"\"C:\\Meine Etiketten\\Wein.ds1\"", "C:\\Meine Etiketten\\Wein.ds1", ""},
        {"C:\\Meine Etiketten\\Wein.DSV", "C:\\Meine Etiketten\\Wein.DSV", ""},
        {"\"C:\\Alte Karten\\Wein.car\"", "C:\\Alte Karten\\Wein.car", ""},
        {"C:\\Brief.doc", "", ""},
        {"\"C:\\Post\\e_Wein.zds\"", "", "", "C:\\Post\\e_Wein.zds"},
        {"-0U", "", "0U"},
        {"abc", "", ""},
        {"\"", "", ""},
    };
    for (const auto& c : cases) {
        const StartRequest request = app_parse_command_line(to_wide(c.line));
        EXPECT_EQ(c.file, request.file) << c.line;
        EXPECT_EQ(c.format, request.format_code) << c.line;
        EXPECT_EQ(c.archive, request.archive) << c.line;
    }
}
