#include "ui/help.h"

#include "program.h"
#include "support/clock.h"
#include "support/files.h"
#include "support/local_folder.h"
#include "support/settings.h"
#include "ui.h"

static std::vector<std::string> pages, programs;
static uint64_t now = 100000;

class HelpTest : public testing::Test {
protected:
    HelpTest()
    {
        pages.clear();
        programs.clear();
        now += 100000;
        open_help_page = [](HWND, const std::string& file, const std::string& page) {
            pages.push_back(file + "|" + page);
            return true;
        };
        start_program = [](const std::string& program, const std::string& arguments) {
            programs.push_back(app_get_file_name(program) + " " + arguments);
            return true;
        };
        clock_ms = [] { return now; };
    }
    ~HelpTest() override
    {
        open_help_page = page_before_;
        start_program = program_before_;
        clock_ms = clock_before_;
    }

    decltype(open_help_page) page_before_ = open_help_page;
    decltype(start_program) program_before_ = start_program;
    decltype(clock_ms) clock_before_ = clock_ms;
    TestFolder folder_;
    Answers answers_;
};

TEST_F(HelpTest, WhoWasTypingGoesOnThere)
{
    write_file(folders.help_file, "x");
    HWND window = CreateWindowA("STATIC", "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 200, 80, nullptr, nullptr,
                                nullptr, nullptr);
    HWND field = CreateWindowA("EDIT", "", WS_CHILD | WS_VISIBLE, 0, 0, 80, 20, window, nullptr, nullptr, nullptr);
    SetFocus(field);
    help_show_topic(window, "a.htm");
    EXPECT_EQ(GetFocus(), field);
    DestroyWindow(window);
}

TEST_F(HelpTest, ASecondRequestWithin1900MillisecondsOpensNothingAndForgetsKeysOnly)
{
    help_show_topic(nullptr, "a.htm");
    EXPECT_EQ(answers_.last(), "Die Datei " + folders.help_file + " ist nicht vorhanden!");

    write_file(folders.help_file, "x");
    help_show_topic(nullptr, "a.htm");
    PostThreadMessageA(GetCurrentThreadId(), WM_KEYDOWN, VK_F1, 1);
    PostThreadMessageA(GetCurrentThreadId(), WM_COMMAND, 260, 0);
    now += 1899;
    help_show_topic(nullptr, "b.htm");
    now += 1;
    help_show_topic(nullptr, "c.htm");
    EXPECT_EQ(pages, (std::vector{folders.help_file + "|a.htm", folders.help_file + "|c.htm"}));

    MSG message;
    EXPECT_FALSE(PeekMessageA(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE));
    EXPECT_TRUE(PeekMessageA(&message, nullptr, WM_COMMAND, WM_COMMAND, PM_REMOVE));
}

TEST_F(HelpTest, AMissingViewerIsToldEachTime)
{
    write_file(folders.help_file, "no help file");  // the test system has no viewer either
    open_help_page = page_before_;
    for (int request = 0; request < 2; ++request)
        help_show_topic(nullptr, "a.htm");
    EXPECT_EQ(answers_.told.size(), 2u);
}

TEST_F(HelpTest, FromAFileServerALocalCopyIsShownWhichFollowsUpdates)
{
    const auto type_before = std::exchange(drive_type, [](const std::string&) { return UINT{DRIVE_REMOTE}; });
    const std::string copy = local_folder("Hilfe") + "Quorvantel.chm";
    for (const char* version : {"first", "2nd"}) {
        write_file(folders.help_file, version);
        now += 100000;
        help_show_topic(nullptr, "a.htm");
        EXPECT_EQ(pages.back(), copy + "|a.htm");
        EXPECT_EQ(read_file(copy)->size(), strlen(version));
    }
    DeleteFileA(folders.help_file.c_str());  // the server is away
    now += 100000;
    help_show_topic(nullptr, "a.htm");
    EXPECT_EQ(pages.size(), 3u);
    EXPECT_TRUE(answers_.told.empty());
    drive_type = type_before;
    DeleteFileA(copy.c_str());
}

TEST_F(HelpTest, MoviesNeedAFolderAPlayerAndTheMovie)
{
    EXPECT_FALSE(help_play_video(nullptr, "IM0103.SCM"));

    ini_write("VideoHilfe", "Path", folders.videos);
    write_file(folder_ / "Meine Filme\\x", "");
    create_folders(folder_ / "Meine Filme");
    for (const char* name : {"scplayer.exe", "IM0103.SCM"})
        write_file(folder_ / "Meine Filme\\" + std::string(name), "x");
    UiScript user({[&](HWND dialog) { return press(dialog, IDOK), true; },  // no player there: stays open
                   [&](HWND dialog) {
                       SetDlgItemTextA(dialog, 300, (folder_ / "Meine Filme").c_str());
                       return press(dialog, IDOK), true;
                   }});
    EXPECT_TRUE(help_play_video(nullptr, "IM0103.SCM"));
    EXPECT_EQ(ini_read("VideoHilfe", "Path"), folder_ / "Meine Filme");
    EXPECT_EQ(programs, std::vector{"scplayer.exe \"" + (folder_ / "Meine Filme\\IM0103.SCM") + "\" /H /S /C"});

    EXPECT_TRUE(help_play_video(nullptr, "fehlt.SCM"));
    EXPECT_EQ(answers_.last(), "Die Datei fehlt.SCM ist nicht vorhanden!");
    EXPECT_EQ(programs.size(), 1u);
}

TEST(StartedPrograms, AreNotLookedForInTheFolderOfALabel)
{
    const TestFolder folder;
    char before[MAX_PATH], system[MAX_PATH];
    GetCurrentDirectoryA(sizeof before, before);
    GetSystemDirectoryA(system, sizeof system);
    ASSERT_TRUE(CopyFileA(join_path(system, "hostname.exe").c_str(), (folder / "hostname.exe").c_str(), TRUE));
    SetCurrentDirectoryA((folder / "").c_str());
    EXPECT_FALSE(start_program("hostname.exe", ""));
    EXPECT_FALSE(start_program(".\\hostname.exe", ""));
    SetCurrentDirectoryA(before);
    EXPECT_TRUE(start_program(join_path(system, "hostname.exe"), ""));
}
