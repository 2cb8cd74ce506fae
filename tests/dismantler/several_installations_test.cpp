// One program folder for two computers, and two program folders on one
#include <gtest/gtest.h>
#include <shlwapi.h>

#include "../setup/medium.h"
#include "setup/closing_steps.h"
#include "setup/copy_run.h"
#include "setup/uninstaller.h"
#include "support/settings.h"

class SeveralInstallations : public testing::Test {
protected:
    InstallRun install(InstallKind kind, const std::string& folder = "Server\\Etiketten\\")
    {
        InstallRun run = medium.run();
        run.kind = kind;
        run.program_folder = medium.folder / folder;
        InstallLog log(run.install_log());
        FileProgress progress(nullptr, 0, 0, 1);
        EXPECT_EQ(inst_copy_program_files(run, log, progress), "");
        inst_finish_install(run, log);
        return run;
    }
    void uninstall(const InstallRun& installed)
    {
        FileProgress progress(nullptr, 0, 0, 1);
        EXPECT_TRUE(uninst_delete_program(uninst_read_log(installed.install_log()), progress));
    }
    TestMedium medium;
};

static std::string text_of(const std::string& path)
{
    const Bytes bytes = read_file(path).value_or(Bytes());
    return std::string(bytes.begin(), bytes.end());
}

TEST_F(SeveralInstallations, OfOneFolderLoseNothingThatUsersHaveMadeOrSet)
{
    const std::string program = medium.folder / "Server\\Etiketten\\", exe = program + "Quorvantel_Server_Demo.exe",
                      links_of_second = medium.folder / "Zweiter\\Start\\Fennmoor ®",
                      standard = "vorlagen\\Standard\\Karte.dv1";
    write_file(medium.cd() + "EXE\\" + standard, std::string("old"));
    const InstallRun first = install(InstallKind::first);
    medium.sit_at("Zweiter");
    const InstallRun second = install(InstallKind::this_computer);
    EXPECT_FALSE(list_folder(links_of_second).empty());

    Sleep(20);  // the clock of files may be slow
    const std::string own[] = {"Ordner\\Wein.ds1",   "redevuve.vur",
                               "zordrgb.lib",        "DIZOVO\\PC-1\\Quorvantel_Server_Demo.ini",
                               "Kataloge\\alle.kds", "DIZOVO\\PC-2\\Quorvantel_Server_Demo.ini",
                               "inst.ini",           "vorlagen\\Standard\\Übersicht.dv1"};
    const std::string made = "[Daten]\r\nPath=\\\\server\\Etiketten\r\n";
    for (const std::string& file : own) {
        create_folders(app_get_folder(program + file));
        write_file(program + file, made);
    }
    const auto expect_all_kept = [&](const char* after) {
        for (const std::string& file : own)
            EXPECT_EQ(text_of(program + file), made) << file << " after " << after;
    };

    medium.sit_at("");
    for (const std::string& file : {std::string("Quorvantel_Server_Demo.exe"), standard})
        write_file(medium.cd() + "EXE\\" + file, std::string("new"));
    install(InstallKind::update);
    EXPECT_EQ(text_of(exe), "new");
    EXPECT_EQ(text_of(program + standard), "new");
    expect_all_kept("the update");

    medium.sit_at("Zweiter");
    uninstall(second);
    EXPECT_EQ(text_of(exe), "new") << "the first computer goes on with it";
    EXPECT_FALSE(folder_exists(links_of_second));
    EXPECT_TRUE(list_folder(medium.windows(), "*.ini").empty());
    expect_all_kept("the removal from the second computer");

    medium.sit_at("");
    uninstall(first);
    EXPECT_FALSE(file_exists(exe));
    expect_all_kept("the removal");
}

TEST_F(SeveralInstallations, OnOneComputerOpenLabelsAgainWhenTheNewerIsRemoved)
{
    const InstallRun older = install(InstallKind::first, "Alt\\"), newer = install(InstallKind::first, "Neu\\");
    const auto opens_with = [] {
        char command[MAX_PATH + 10] = "";
        DWORD size = sizeof command;
        SHGetValueA(HKEY_CLASSES_ROOT, ".DS1\\shell\\open\\command", "", nullptr, command, &size);
        return std::string(command);
    };
    const auto stands_in_list = [](const InstallRun& run) {
        const std::string key =
            "Software\\Microsoft\\Windows\\CurrentVersion\\Uninstall\\Quorvantel " + file_stem(run.uninstaller());
        return SHGetValueA(HKEY_LOCAL_MACHINE, key.c_str(), "UninstallString", nullptr, nullptr, nullptr) ==
               ERROR_SUCCESS;
    };
    EXPECT_EQ(opens_with(), newer.program_file() + " \"%1\"");
    EXPECT_TRUE(stands_in_list(newer));
    uninstall(newer);
    EXPECT_EQ(opens_with(), older.program_file() + " \"%1\"");
    EXPECT_EQ(ini_read("Path", "SETUP", "", older.program_ini()), older.program_folder);
    EXPECT_TRUE(stands_in_list(older));
    uninstall(older);
    EXPECT_EQ(opens_with(), "");
    EXPECT_FALSE(stands_in_list(older));
}
