#include "ui/folder_dialogs.h"

#include "program.h"
#include "support/files.h"
#include "support/settings.h"
#include "ui.h"
#include "ui/help.h"

constexpr int id_folder = 1093, id_browse = 111;

static std::string shown_folder(HWND dialog)
{
    char folder[MAX_PATH] = "";
    GetDlgItemTextA(dialog, id_folder, folder, sizeof folder);
    return folder;
}

TEST(FolderDialogs, TheDataFolderIsTakenAtOnceAndKept)
{
    const TestFolder folder;
    Answers answers;
    const std::string usual = folders.data;
    const auto forget_folder = [](HWND dialog) {
        SetDlgItemTextA(dialog, id_folder, "");
        return press(dialog, IDOK), true;
    };
    UiScript cancelling({forget_folder, press_button(IDCANCEL)});
    EXPECT_FALSE(app_choose_data_folder());
    EXPECT_EQ("Bitte machen Sie eine Eingabe", answers.last());
    EXPECT_EQ(usual, folders.data);

    answers.folders = {"D:\\Meine Ordner"};
    UiScript taking({[&](HWND dialog) {
                         EXPECT_EQ(usual, shown_folder(dialog));
                         return press(dialog, id_browse), true;
                     },
                     press_button(IDOK)});
    EXPECT_TRUE(app_choose_data_folder());
    EXPECT_EQ("D:\\Meine Ordner", folders.data);
    EXPECT_EQ("D:\\Meine Ordner", ini_read("Daten", "Path"));
}

TEST(FolderDialogs, HelpFilesAreCopiedOrNothingIsKept)
{
    const TestFolder folder;
    Answers answers;
    write_file(folders.help_file, "Hilfe");
    const std::string target = folder / "Kataloge";
    answers.folders = {folder / "fehlt", target};
    UiScript cancelling({press_button(id_browse), press_button(IDOK), press_button(IDCANCEL)});
    EXPECT_FALSE(help_show_remote_help_dialog());
    EXPECT_EQ("Dateien konnten nicht kopiert werden!", answers.last());
    EXPECT_EQ("", ini_read("CHM", "Path"));

    UiScript copying({press_button(id_browse), press_button(IDOK)});
    EXPECT_TRUE(help_show_remote_help_dialog()) << "the first steps are missing, which does not matter";
    EXPECT_TRUE(file_exists(target + "\\Quorvantel.chm"));
    EXPECT_EQ(target, ini_read("CHM", "Path"));
    UiScript looking({[&](HWND dialog) {
        EXPECT_EQ(target, shown_folder(dialog));
        return press(dialog, IDCANCEL), true;
    }});
    EXPECT_FALSE(help_show_remote_help_dialog());
}
