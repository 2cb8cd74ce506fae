#include "ui/choosers.h"

#include <gtest/gtest.h>
#include <shlobj.h>

#include "file_dialog.h"
#include "program.h"
#include "support/files.h"
#include "ui.h"
#include "ui/dialog_parts.h"

static HWND folder_field(HWND dialog) { return FindWindowExA(dialog, nullptr, "Edit", nullptr); }

TEST(FolderDialog, AFolderCanBeTyped)
{
    const TestFolder folder;
    const std::string wanted = folder / "Etiketten für Müller";
    ASSERT_TRUE(create_folders(wanted));
    const UiScript user({[&](HWND dialog) {
                             if (!folder_field(dialog))
                                 return false;
                             SetWindowTextA(folder_field(dialog), (wanted + "x").c_str());
                             return press(dialog, IDOK), true;
                         },
                         [&](HWND message) {  // there is no such folder
                             return !folder_field(message) && (press(message, IDOK), true);
                         },
                         [&](HWND dialog) {
                             if (!folder_field(dialog))
                                 return false;
                             SetWindowTextA(folder_field(dialog), wanted.c_str());
                             return press(dialog, IDOK), true;
                         }});
    EXPECT_EQ(ui_choose_folder(nullptr), wanted);

    const UiScript agreeing({[&](HWND dialog) {  // once it shows the folder
        return folder_field(dialog) && ui_get_window_text(folder_field(dialog)) == wanted &&
               (press(dialog, IDOK), true);
    }});
    EXPECT_EQ(ui_choose_folder(nullptr, wanted), wanted);
}

TEST(FolderDialog, ATypedNameMeansAFolderBelowOrBesideTheShownOne)
{
    const TestFolder folder;
    const std::string shown = folder / "2025";
    for (const char* name : {"2025\\Akten", "2026"})
        ASSERT_TRUE(create_folders(folder / name));
    const auto type = [](const char* name) {
        return [=](HWND dialog) {
            HWND field = folder_field(dialog);
            if (!field || ui_get_window_text(field).empty())
                return false;
            SendMessageA(field, EM_SETSEL, 0, -1);
            SendMessageA(field, EM_REPLACESEL, FALSE, reinterpret_cast<LPARAM>(name));
            return press(dialog, IDOK), true;
        };
    };
    for (const auto& [typed, expected] : {std::pair("Akten", "2025\\Akten"), {"2026", "2026"}}) {
        const UiScript user({[&](HWND dialog) {  // once it shows the folder
                                 return folder_field(dialog) && ui_get_window_text(folder_field(dialog)) == shown;
                             },
                             type("Sicherung"),  // which is nowhere
                             [](HWND message) { return !folder_field(message) && (press(message, IDOK), true); },
                             type(typed)});
        EXPECT_EQ(ui_choose_folder(nullptr, shown), folder / expected);
    }
}

TEST(SaveDialog, ALostFolderDoesNotLeadToThatOfTheProgram)
{
    const Answers user;
    static std::wstring first;
    run_save_dialog = [](OPENFILENAMEW& dialog) { return first = dialog.lpstrInitialDir, FALSE; };
    FileChoice choice;
    choice.folder = "X:\\Etiketten";
    ui_choose_save_file(nullptr, choice);
    EXPECT_EQ(first, wide_path(known_folder(CSIDL_PERSONAL)));
    choice.folder = app_get_folder("C:\\Etikett.ds1");
    ui_choose_save_file(nullptr, choice);
    EXPECT_EQ(first, L"C:\\");
}

// In the system's dialog, which knows nothing of our endings.
TEST(OpenDialog, ATypedNameGetsTheEndingOfTheChosenKind)
{
    const TestFolder folder;
    for (const char* name : {"Größe 2.5.ds1", "Größe 2.5.ds", "Alt.vms"})
        ASSERT_TRUE(write_file(folder / name, name));
    const struct {
        int kind;
        const char *typed, *expected;
    } cases[] = {{1, "Größe 2.5", "Größe 2.5.ds1"},
                 {2, "Größe 2.5", "Größe 2.5.ds"},
                 {2, "Größe 2.5.ds1", "Größe 2.5.ds1"},  // what was typed holds
                 {3, "Alt", "Alt.vms"}};
    for (const auto& [kind, typed, expected] : cases) {
        AnswersBesideFileDialog answers;
        FileChoice choice;
        choice.filter = "Etikett (*.ds1)|*.ds1|Bogen (*.ds)|*.ds|Alt (*.vit)|*.vit;*.vms|Alle|*.*|";
        choice.filter_index = kind;
        choice.folder = folder / "";
        const UiScript user({[](HWND dialog) { return type_file(dialog, "Fehlt"); },  // asked again
                             [&](HWND dialog) { return !answers.told.empty() && type_file(dialog, typed); }});
        EXPECT_EQ(ui_choose_open_file(nullptr, choice), folder / expected) << typed << kind;
        EXPECT_EQ(answers.told.size(), 1u);
    }
}

TEST(SaveDialog, WhatFollowsADotIsNotAlwaysAnExtension)
{
    const TestFolder folder;
    Answers user;
    FileChoice choice;
    choice.filter = "Bitmap (*.bmp)|*.bmp|Foto (*.jpg)|*.jpg;*.jpeg|";
    choice.filter_index = 2;
    const std::pair<const char*, const char*> cases[] = {{"Größe 2.5", "Größe 2.5.jpg"},
                                                         {"Dr.Meier", "Dr.Meier.jpg"},
                                                         {"Hund", "Hund.jpg"},
                                                         {"Hund.JPEG", "Hund.JPEG"},
                                                         {"Hund.Bmp", "Hund.Bmp"}};
    for (const auto& [typed, expected] : cases) {
        user.files = {folder / typed};
        EXPECT_EQ(ui_choose_save_file(nullptr, choice), folder / expected);
    }

    ASSERT_TRUE(write_file(folder / "Dr.Meier.jpg", "alt"));  // the system has asked about another name
    user.files = {folder / "Dr.Meier", folder / "Dr.Huber"};
    user.questions = {Answer::no};
    EXPECT_EQ(ui_choose_save_file(nullptr, choice), folder / "Dr.Huber.jpg");
}
