#include <gtest/gtest.h>
#include <shlwapi.h>

#include <utility>

#include "../setup/medium.h"
#include "setup/closing_steps.h"
#include "setup/copy_run.h"
#include "setup/install_log.h"
#include "setup/uninstaller.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui.h"

class Uninstall : public testing::Test {
protected:
    // Installed into a folder that the installer made, with one file of the user.
    Uninstall() : program(medium.folder / "ZOR\\Etiketten\\"), log(medium.windows() + "Dismantler.ini")
    {
        for (const std::string folder :
             {"ZOR", "ZOR\\Etiketten", "ZOR\\Etiketten\\Ordner", "ZOR\\Etiketten\\vorlagen"}) {
            log.add_folder(medium.folder / folder);
            create_folders(medium.folder / folder);
        }
        for (const std::string file : {"Quorvantel_Server_Demo.exe", "vorlagen\\Karte.dv1"})
            add_file(program + file);
        ini_write("Path", "Execute", program, log.path());
        ini_write("Gruppe", "Name", "Fennmoor ®", log.path());
    }
    void add_file(const std::string& path)
    {
        log.add_file(path);
        log.save();
        write_file(path, std::string("x"));
    }
    bool uninstall()
    {
        FileProgress progress(nullptr, 0, 0, 1);
        return uninst_delete_program(uninst_read_log(log.path()), progress);
    }
    TestMedium medium;
    std::string program;
    InstallLog log;
};

TEST_F(Uninstall, LeavesNothing)
{
    create_folders(program + "DIZOVO\\PC-7");
    create_folders(program + "BackUp");
    write_file(program + "vorlagen\\~1a4-0.neu", std::string("x"));  // the installer was ended while it wrote
    write_file(medium.windows() + "m_s.ini", std::string("x"));
    create_folders(program + "Ordner\\Aktenordner");
    ini_write("Path", "SETUP", program, medium.windows() + "Quorvantel_Server_Demo.ini");
    ini_write("Daten", "Path", ".\\Ordner", program + "inst.ini");
    create_folders(medium.folder / "Start\\Fennmoor ®");
    inst_create_shell_link(medium.folder / "Start\\Fennmoor ®", "Programm", program + "Quorvantel_Server_Demo.exe");
    inst_create_shell_link(medium.folder / "Desktop", "Quorvantel Server Demo", program + "Quorvantel_Server_Demo.exe");
    EXPECT_TRUE(uninstall());
    EXPECT_FALSE(folder_exists(medium.folder / "ZOR"));
    EXPECT_TRUE(list_folder(medium.windows()).empty());
    EXPECT_TRUE(list_folder(medium.folder / "Start").empty());
    EXPECT_TRUE(list_folder(medium.folder / "Desktop").empty());
}

TEST_F(Uninstall, KeepsWhatTheUserMade)
{
    write_file(program + "Ordner\\meine.ds1", std::string("x"));
    create_folders(medium.folder / "Start\\Fennmoor ®");
    inst_create_shell_link(medium.folder / "Start\\Fennmoor ®", "Rechner", "C:\\Windows\\System32\\notepad.exe");
    EXPECT_TRUE(uninstall());
    EXPECT_TRUE(file_exists(program + "Ordner\\meine.ds1"));
    EXPECT_FALSE(folder_exists(program + "vorlagen"));
    EXPECT_EQ(list_folder(medium.folder / "Start\\Fennmoor ®").size(), 1u);
}

TEST_F(Uninstall, AndTheNextInstallationKeepTemplatesThatTheUserChanged)
{
    const auto install = [&] {
        InstallRun run = medium.run();
        run.program_folder = program;
        InstallLog new_log(run.install_log());
        FileProgress progress(nullptr, 0, 0, 1);
        EXPECT_EQ(inst_copy_program_files(run, new_log, progress), "");
        inst_finish_install(run, new_log);
    };
    const std::string overview = program + "vorlagen\\Standard\\Übersicht.dv1";
    install();
    Sleep(20);  // the clock of files may be slow
    write_file(overview, std::string("mine"));
    DeleteFileA((program + "Quorvantel_Server_Demo.exe").c_str());  // as virus scanners do
    install();
    EXPECT_TRUE(uninstall());
    install();
    EXPECT_TRUE(uninstall());
    EXPECT_EQ(read_file(overview).value_or(Bytes()).size(), 4u);
    EXPECT_FALSE(file_exists(program + "vorlagen\\Karte.dv1"));
    EXPECT_FALSE(file_exists(log.path()));
}

TEST_F(Uninstall, DeletesNothingOutsideTheProgramFolder)
{
    const std::string others[] = {medium.folder / "Brief.txt", medium.folder / "ZOR\\Brief.txt",
                                  medium.folder / "ZOR\\Etiketten2"};
    for (const std::string& other : others)
        add_file(other);
    log.add_file(program + "..\\..\\Brief.txt");
    log.save();
    EXPECT_TRUE(uninstall());
    for (const std::string& other : others)
        EXPECT_TRUE(file_exists(other)) << other;

    for (const std::string& other : others)
        add_file(other);
    ini_write("Path", "Execute", medium.folder / "" + std::string("..\\..\\..\\..\\..\\..\\..\\.."), log.path());
    uninstall();  // "C:\" is no program folder
    EXPECT_TRUE(file_exists(others[0]));
}

// It still runs, so it goes at the next restart of Windows. Before that the program may be installed again.
TEST_F(Uninstall, DoesNotDeleteTheUninstallerOfTheNextInstallation)
{
    const std::string own = medium.windows() + "Dismantler.exe";
    write_file(own, std::string("old"));
    uninst_delete_itself(own);
    write_file(own, std::string("new"));

    std::string deleted_at_restart(1 << 20, '\0');
    auto size = static_cast<DWORD>(deleted_at_restart.size());
    SHGetValueA(HKEY_LOCAL_MACHINE, "System\\CurrentControlSet\\Control\\Session Manager",
                "PendingFileRenameOperations", nullptr, deleted_at_restart.data(), &size);
    EXPECT_NE(deleted_at_restart.find(own), std::string::npos);  // under a longer name
    EXPECT_EQ(deleted_at_restart.find(own + '\0'), std::string::npos);
}

TEST_F(Uninstall, WaitsForTheProgramAndAsks)
{
    UninstallRun run = uninst_read_log(log.path());
    const std::string program_file = program + "Quorvantel_Server_Demo.exe";
    UniqueHandle running(CreateFileA(program_file.c_str(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr));
    medium.answers.buttons = {IDYES, IDOK, IDNO, IDYES};
    const auto next = [](HWND sheet) { return PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_NEXT, 0) != 0; };
    const auto told = [&](size_t count) {
        return [=, this](HWND) { return medium.answers.told.size() == count && file_exists(program_file); };
    };
    UiScript user({next, told(2), [&](HWND) { return running.reset(), true; }, next, told(3), next,
                   [](HWND sheet) { return IsWindowVisible(GetDlgItem(sheet, 12325)) != 0; },
                   [](HWND sheet) { return PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_FINISH, 0) != 0; }});
    uninst_run_wizard(nullptr, run);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(medium.answers.told[1], "Bitte beenden Sie zuerst das Programm!");
    EXPECT_FALSE(folder_exists(program));
}

// Other computers are not always known: those who may not write there leave nothing.
TEST_F(Uninstall, AsksWhetherAProgramOnAServerGoesForAll)
{
    const auto type_before = std::exchange(drive_type, [](const std::string&) { return UINT{DRIVE_REMOTE}; });
    UninstallRun run = uninst_read_log(log.path());
    medium.answers.buttons = {IDNO};
    UiScript user({[](HWND sheet) { return PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_NEXT, 0) != 0; },
                   [](HWND sheet) { return IsWindowVisible(GetDlgItem(sheet, 12325)) != 0; },
                   [](HWND sheet) { return PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_FINISH, 0) != 0; }});
    uninst_run_wizard(nullptr, run);
    drive_type = type_before;
    EXPECT_TRUE(user.finished());
    EXPECT_TRUE(file_exists(program + "Quorvantel_Server_Demo.exe"));
    EXPECT_FALSE(file_exists(log.path()));
}

TEST_F(Uninstall, DoesNothingWhileTheServerIsAway)
{
    ini_write("Path", "Execute", "Q:\\Etiketten\\", log.path());
    UninstallRun run = uninst_read_log(log.path());
    medium.answers.buttons = {IDOK, IDYES};
    UiScript user({[](HWND sheet) { return PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_NEXT, 0) != 0; },
                   [&](HWND sheet) { return !medium.answers.told.empty() && (press(sheet, IDCANCEL), true); }});
    uninst_run_wizard(nullptr, run);
    EXPECT_TRUE(medium.answers.told[0].starts_with("Q:\\Etiketten ist nicht erreichbar!"));
    EXPECT_FALSE(logged_files(log.path()).empty());
}
