#include "ui/folder_dialogs.h"

#include "program.h"
#include "support/settings.h"
#include "ui.h"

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
