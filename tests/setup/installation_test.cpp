#include "medium.h"
#include "setup/closing_steps.h"
#include "setup/copy_run.h"
#include "setup/registration.h"
#include "setup/target_dialogs.h"
#include "support/settings.h"
#include "test_files.h"
#include "ui.h"

class Installation : public testing::Test {
protected:
    std::string copy(const InstallRun& run)
    {
        FileProgress progress(nullptr, 0, 0, 1);
        return inst_copy_program_files(run, log, progress);
    }
    TestMedium medium;
    InstallLog log{medium.windows() + "Dismantler.ini"};
};

TEST_F(Installation, TellsWhatIsMissingOnTheMedium)
{
    DeleteFileA((medium.cd() + "SETUP.INI").c_str());
    EXPECT_FALSE(inst_find_product(medium.cd(), medium.windows()));
    EXPECT_EQ(medium.answers.last(), "Installation ist nicht komplett!");
    DeleteFileA((medium.cd() + "EXE\\Quorvantel_Server_Demo.exe").c_str());
    EXPECT_FALSE(inst_find_product(medium.cd(), medium.windows()));
    EXPECT_EQ(medium.answers.last(), "Setup ist nicht komplett!");
}

TEST_F(Installation, LogsWhatItMakes)
{
    const InstallRun run = medium.run();
    ASSERT_EQ(copy(run), "");
    EXPECT_TRUE(file_exists(run.program_file()));
    EXPECT_TRUE(file_exists(medium.windows() + "Dismantler.exe"));
    EXPECT_FALSE(file_exists(run.program_folder + "Dismantler.exe"));  // there it would take the first log for its own

    const std::vector<std::string> dirs = logged_folders(log.path()), files = logged_files(log.path());
    const std::string program = app_get_folder(run.program_folder);
    ASSERT_GE(dirs.size(), 5u);
    EXPECT_EQ(std::vector(dirs.end() - 5, dirs.end()),
              (std::vector<std::string>{app_get_folder(program), program, program + "\\Ordner", program + "\\vorlagen",
                                        program + "\\vorlagen\\Standard"}));
    EXPECT_EQ(files.size(), 3u);
    EXPECT_EQ(files.back(), program + "\\vorlagen\\Standard\\Übersicht.dv1");
}

TEST_F(Installation, ThatFailsSaysWhereAndDoesNotLookComplete)
{
    const InstallRun run = medium.run();
    create_folders(run.program_folder + "vorlagen\\Standard\\Übersicht.dv1");  // no file can be there
    EXPECT_EQ(copy(run), run.program_folder + "vorlagen\\Standard\\Übersicht.dv1");
    EXPECT_FALSE(file_exists(run.program_file()));
}

TEST_F(Installation, ThatFindsNoFolderLeavesTheNextOneItsNames)
{
    write_file(medium.folder / "Programme", std::string("no folder can be there"));
    const InstallRun run = medium.run();
    EXPECT_EQ(copy(run), run.program_folder);
    EXPECT_TRUE(list_folder(medium.windows()).empty());
    EXPECT_TRUE(list_folder(medium.folder / "Start").empty());

    InstallRun corrected = run;
    corrected.program_folder = medium.folder / "Etiketten\\";
    EXPECT_EQ(corrected.uninstaller(), medium.windows() + "Dismantler.exe");
}

TEST_F(Installation, ThatIsCutOffHasLoggedWhatItWasToMake)
{
    static int left;
    left = 6;  // two settings, each in a copy and in its place, the uninstaller and the log
    const auto before = std::exchange(file_write, [](HANDLE file, const void* bytes, size_t size) {
        DWORD written = 0;
        return left-- > 0 && WriteFile(file, bytes, static_cast<DWORD>(size), &written, nullptr) && written == size;
    });
    EXPECT_NE(copy(medium.run()), "");
    file_write = before;
    EXPECT_EQ(logged_files(log.path()).size(), 3u);
}

// The second one is cut off half-way.
TEST_F(Installation, OfEachFolderHasAnUninstallerAndALogOfItsOwn)
{
    InstallRun first = medium.run(), second = medium.run();
    second.program_folder = medium.folder / "Programme\\Zweites\\";
    InstallLog first_log(first.install_log());
    FileProgress progress(nullptr, 0, 0, 1);
    ASSERT_EQ(inst_copy_program_files(first, first_log, progress), "");
    inst_finish_install(first, first_log);
    const std::vector<std::string> files = logged_files(first_log.path());

    InstallLog second_log(second.install_log());
    create_folders(second.program_folder + "vorlagen\\Standard\\Übersicht.dv1");
    EXPECT_NE(inst_copy_program_files(second, second_log, progress), "");
    EXPECT_EQ(logged_files(first_log.path()), files);
    EXPECT_EQ(first.uninstaller(), medium.windows() + "Dismantler.exe");
    EXPECT_EQ(second.uninstaller(), medium.windows() + "Dismantler-2.exe");
    EXPECT_TRUE(file_exists(second.uninstaller()));
    EXPECT_EQ(ini_read("Path", "Execute", "", second_log.path()), second.program_folder);
    EXPECT_EQ(list_folder(medium.folder / "Start\\Fennmoor ®", "Deinstallation*.lnk").size(), 2u);

    InstallLog again(first.install_log());  // an update
    ASSERT_EQ(inst_copy_program_files(first, again, progress), "");
    EXPECT_EQ(logged_files(first_log.path()), files);
}

TEST_F(Installation, OfASecondFolderKeepsTheLinksOfTheFirst)
{
    for (const char* folder : {"Erstes\\", "Zweites\\"}) {
        InstallRun run = medium.run();
        run.program_folder = medium.folder / folder;
        InstallLog own_log(run.install_log());
        FileProgress progress(nullptr, 0, 0, 1);
        ASSERT_EQ(inst_copy_program_files(run, own_log, progress), "");
        inst_finish_install(run, own_log);
    }
    EXPECT_EQ(list_folder(medium.folder / "Desktop").size(), 2u);
    EXPECT_EQ(list_folder(medium.folder / "Start\\Fennmoor ®").size(), 6u);  // program, manual, uninstaller
}

TEST_F(Installation, LetsUsersWriteOnlyWhereNothingWasBefore)
{
    const InstallRun run = medium.run();
    create_folders(run.program_folder + "vorlagen\\Eigene");
    create_folders(run.program_folder + "Ordner");  // made while the folder was chosen
    ASSERT_EQ(copy(run), "");
    EXPECT_EQ(logged_new_folders(log.path()),
              (std::vector<std::string>{run.program_folder + "Ordner", run.program_folder + "vorlagen\\Standard"}));
}

TEST_F(Installation, KeepsTheUsersOfAnOlderOneIfWanted)
{
    const InstallRun run = medium.run();
    write_file(medium.cd() + "EXE\\Users.mdb", std::string("neu"));
    write_file(medium.cd() + "EXE\\lies.txt", std::string("neu"));
    create_folders(run.program_folder);
    write_file(run.program_folder + "Users.mdb", std::string("alt"));
    write_file(run.program_folder + "lies.txt", std::string("alt"));
    medium.answers.buttons = {IDNO};
    ASSERT_EQ(copy(run), "");
    EXPECT_EQ(read_file(run.program_folder + "Users.mdb")->front(), 'a');
    EXPECT_EQ(read_file(run.program_folder + "lies.txt")->front(), 'n');
}

TEST_F(Installation, UnpacksThePicturesWithTheirPassword)
{
    InstallRun run = medium.run();
    const std::string archive = medium.cd() + "BilderZip\\Bilder.zip", pictures = run.program_folder + "BILDER\\";
    create_folders(medium.cd() + "BilderZip");
    ASSERT_TRUE(write_file(archive, *read_file(file_beside(__FILE__, "pictures.zip"))));

    EXPECT_EQ(copy(run), "");  // the password is missing
    EXPECT_TRUE(medium.answers.last().ends_with("\nTiere/Käfer.txt")) << medium.answers.last();
    EXPECT_EQ(medium.answers.told.size(), 1u);
    EXPECT_TRUE(file_exists(run.program_file()));
    EXPECT_TRUE(list_folder(pictures + "Tiere").empty());

    ini_write("BilderZip", "Kennwort", "GEHEIM123", run.settings_file());
    ASSERT_EQ(copy(run), "");
    EXPECT_EQ(read_file(pictures + "Tiere\\Käfer.txt"), Bytes({'K', 0xE4, 'f', 'e', 'r'}));
    EXPECT_EQ(read_file(pictures + "offen.txt"), Bytes({'o', 'f', 'f', 'e', 'n'}));
    EXPECT_FALSE(file_exists(run.program_folder + "draussen.txt"));  // "../draussen.txt" in the archive
}

TEST_F(Installation, LinksTheProgramAndOpensItsLabels)
{
    InstallRun run = medium.run();
    ini_write("Version", "Desktop", "Etiketten: 1/2", run.settings_file());
    ASSERT_EQ(copy(run), "");
    inst_finish_install(run, log);

    EXPECT_EQ(run.product.display_name, "Etiketten: 1/2");
    EXPECT_TRUE(file_exists(medium.folder / "Desktop\\Etiketten 12.lnk"));
    EXPECT_EQ(list_folder(medium.folder / "Start\\Fennmoor ®", "*.lnk").size(), 3u);  // program, manual, uninstaller
    EXPECT_EQ(ini_read("Path", "SETUP", "", medium.windows() + "Quorvantel_Server_Demo.ini"), run.program_folder);

    const auto opens_with = [](const std::string& extension) {
        char command[MAX_PATH + 10] = "";
        LONG size = sizeof command;
        RegQueryValueA(HKEY_CLASSES_ROOT, (extension + "\\shell\\open\\command").c_str(), command, &size);
        return std::string(command);
    };
    remove_associations("C:\\anderes.exe");
    for (const char* extension : {".DS1", ".DS", ".DV1", ".DSV", ".ZDS"})
        EXPECT_EQ(opens_with(extension), run.program_file() + " \"%1\"") << extension;
    EXPECT_TRUE(remove_associations(run.program_file()));
    for (const char* extension : {".DS1", ".DS", ".DV1", ".DSV", ".ZDS"})
        EXPECT_EQ(opens_with(extension), "") << extension;

    RegSetValueA(HKEY_CLASSES_ROOT, ".DS", REG_SZ, "Other.Program", 0);
    associate_documents(run.program_file());
    EXPECT_EQ(opens_with(".DS"), "") << "taken from another program";
    remove_associations(run.program_file());
    RegDeleteKeyA(HKEY_CLASSES_ROOT, ".DS");
}

TEST(ProgramFolder, IsCheckedBeforeItIsTaken)
{
    const struct {
        std::string typed;
        FolderFault fault;
    } cases[] = {
        {"C:\\Program Files\\Etiketten", FolderFault::none},
        {"D:\\Etiketten\\", FolderFault::none},
        {"C:\\WindowsEtiketten", FolderFault::none},
        {"\\\\server.firma.de\\Programme", FolderFault::none},
        {"\\\\server\\Programme\\Etiketten", FolderFault::none},
        {"\\\\server", FolderFault::incomplete},
        {"\\\\server\\Programme\\..\\b", FolderFault::forbidden},
        {"Programme", FolderFault::incomplete},
        {"D:Etiketten", FolderFault::incomplete},
        {"D:\\" + std::string(97, 'x'), FolderFault::incomplete},
        {"D:\\", FolderFault::forbidden},
        {"D:\\Prog.1", FolderFault::forbidden},
        {"D:\\a\\..\\b", FolderFault::forbidden},
        {"D:\\Etik*", FolderFault::forbidden},
        {"c:\\WINDOWS", FolderFault::forbidden},
        {"c:\\windows\\Etiketten", FolderFault::forbidden},
    };
    for (const auto& [typed, fault] : cases)
        EXPECT_EQ(inst_check_folder(typed, "C:\\Windows\\"), fault) << typed;
}
