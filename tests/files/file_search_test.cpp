#include "files/file_search.h"

#include <gtest/gtest.h>

#include <commctrl.h>

#include "kits/table/table.h"
#include "label_documents.h"
#include "print/job_grid.h"
#include "program.h"
#include "ui.h"

TEST(FileSearch, FindsTextsInAnyCaseOrAsWrittenAndOpensTheLabel)
{
    constexpr int text = 1182, match_case = 1233, with_subfolders = 999, search = 200, results = 1172, open = 1001;
    const TestFolder folder;
    const Answers answers;
    write_label_file(join_path(folders.data, "Birne.ds1"), label_document({"süßer Most"}));
    write_label_file(join_path(folders.data, "Apfel.ds1"), label_document({"Süßer Saft"}));
    write_label_file(join_path(folders.data, "Honig.ds1"), label_document({"Honig"}));
    create_folders(join_path(folders.data, "2024\\Säfte"));
    write_label_file(join_path(folders.data, "2024\\Säfte\\Quitte.ds1"), label_document({"Süßer Saft"}));
    const UiScript user({[](HWND dialog) {
                             SetDlgItemTextA(dialog, text, "süßer");
                             return press(dialog, search), true;
                         },
                         [](HWND dialog) {
                             EXPECT_EQ(ListView_GetItemCount(GetDlgItem(dialog, results)), 3);
                             SendDlgItemMessageA(dialog, with_subfolders, BM_CLICK, 0, 0);
                             return press(dialog, search), true;
                         },
                         [](HWND dialog) {
                             HWND list = GetDlgItem(dialog, results);
                             EXPECT_EQ(ListView_GetItemCount(list), 2);
                             SendDlgItemMessageA(dialog, match_case, BM_CLICK, 0, 0);
                             return press(dialog, search), true;
                         },
                         [](HWND dialog) {
                             HWND list = GetDlgItem(dialog, results);
                             EXPECT_EQ(ListView_GetItemCount(list), 1);
                             EXPECT_EQ(list_text(list, 0, 0), "Birne.ds1");
                             return press(dialog, open), true;
                         }});
    file_show_search_dialog(nullptr);
    EXPECT_EQ(g_open.path, join_path(folders.data, "Birne.ds1"));
    doc_open({}, "");
}

TEST(FileSearch, GoesOnInTheFolderThatTheUserHasChosen)
{
    constexpr int text = 1182, search = 200, results = 1172, choose_folder = 1000;
    const TestFolder folder;
    Answers answers;
    create_folders(folder / "Archiv");
    write_label_file(folder / "Archiv\\Villa.ds1", label_document({"Wein"}));
    answers.folders = {folder / "Archiv"};
    const UiScript::Step look_for_file = [](HWND dialog) {
        SetDlgItemTextA(dialog, text, "villa");
        return press(dialog, search), true;
    };
    const UiScript::Step is_found = [](HWND dialog) {
        EXPECT_EQ(ListView_GetItemCount(GetDlgItem(dialog, results)), 1);
        return press(dialog, IDCANCEL), true;
    };
    {
        const UiScript user({press_button(choose_folder), look_for_file, is_found});
        file_show_search_dialog(nullptr);
    }
    const UiScript next_time({look_for_file, is_found});
    file_show_search_dialog(nullptr);
    EXPECT_TRUE(answers.told.empty());
}

TEST(FileSearch, FindsLabelsInAllKindsOfFilesOrInTheChosenOne)
{
    constexpr int text = 1182, search = 200, results = 1172, kind = 1185;
    const TestFolder folder;
    const Answers answers;
    write_label_file(join_path(folders.data, "Oma.ds1"), label_document({"Feier"}));
    write_label_file(join_path(folders.data, "Tanten.ds"), label_document({"Feier", "Tante Gerda"}));
    const auto shown = [](HWND dialog) {
        HWND list = GetDlgItem(dialog, results);
        return list_text(list, 0, 0) + "|" + list_text(list, 1, 0);
    };
    const UiScript user({[](HWND dialog) {
                             SetDlgItemTextA(dialog, text, "feier");
                             return press(dialog, search), true;
                         },
                         [&](HWND dialog) {
                             EXPECT_EQ(shown(dialog), "Oma.ds1|Tanten.ds");
                             SendDlgItemMessageA(dialog, kind, CB_SETCURSEL, 2, 0);
                             return press(dialog, search), true;
                         },
                         [&](HWND dialog) {
                             EXPECT_EQ(shown(dialog), "Tanten.ds|");
                             return press(dialog, IDCANCEL), true;
                         }});
    file_show_search_dialog(nullptr);
    EXPECT_TRUE(user.finished());
}

TEST(FileSearch, LooksForLabelsWhereTheirFolderHasBeenMoved)
{
    constexpr int text = 1182, search = 200, results = 1172, browse = 111;
    const TestFolder folder;
    Answers answers;
    create_folders(folder / "Aufkleber");
    write_label_file(folder / "Aufkleber\\Villa.ds1", label_document({"Wein"}));
    folders.data = folder / "Etiketten";
    answers.folders = {folder / "Aufkleber"};
    const UiScript user({press_button(browse), press_button(IDOK),
                         [](HWND dialog) {
                             SetDlgItemTextA(dialog, text, "villa");
                             return press(dialog, search), true;
                         },
                         [](HWND dialog) {
                             EXPECT_EQ(ListView_GetItemCount(GetDlgItem(dialog, results)), 1);
                             return press(dialog, IDCANCEL), true;
                         }});
    file_show_search_dialog(nullptr);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(answers.told.size(), 1u);
}

TEST(FileSearch, ChangesNoLabelThatAColleagueHasPutInThePlaceOfTheMarkedOne)
{
    constexpr int text = 1182, search = 200, results = 1172, show_labels = 201, labels = 101, change = 1190;
    const TestFolder folder;
    const Answers answers;
    const std::string path = join_path(folders.data, "Karte.ds1");
    write_label_file(path, label_document({"Wein A"}));
    const UiScript user({[](HWND dialog) {
                             SetDlgItemTextA(dialog, text, "Wein");
                             return press(dialog, search), true;
                         },
                         [](HWND dialog) {
                             ListView_SetItemState(GetDlgItem(dialog, results), 0, LVIS_SELECTED, LVIS_SELECTED);
                             return press(dialog, show_labels), true;
                         },
                         [&](HWND dialog) {
                             CKTBLSelectRows(GetDlgItem(dialog, labels), {1});
                             write_label_file(path, label_document({"Wein C"}));
                             return press(dialog, change), true;
                         },
                         press_button(IDCANCEL)});
    file_show_search_dialog(nullptr);
    EXPECT_TRUE(user.finished());
    EXPECT_TRUE(answers.last().find("\n" + path) != std::string::npos) << answers.last();
}

TEST(FileSearch, PrintsAllLabelsThatWereGivenANumber)
{
    constexpr int text = 1182, search = 200, results = 1172, show_labels = 201, labels = 101, copies = 1192,
                  print = 1002, count = 100;
    const TestFolder folder;
    const Answers answers;
    write_label_file(join_path(folders.data, "Umzug.ds"), label_document({"Bad 1", "Bad 2", "Bad 3"}));
    HWND grid = nullptr;
    const auto press_for_row = [&](int row, int button) -> UiScript::Step {
        return [&grid, row, button](HWND dialog) {
            if (!GetDlgItem(dialog, results))
                return false;
            grid = GetDlgItem(dialog, labels);
            CKTBLSelectRows(grid, {row});
            return press(dialog, button), true;
        };
    };
    const UiScript::Step twice = [](HWND dialog) {
        return !GetDlgItem(dialog, results) && SetDlgItemInt(dialog, count, 2, FALSE) && (press(dialog, IDOK), true);
    };
    std::vector<int> printed;
    const UiScript user({[](HWND dialog) {
                             SetDlgItemTextA(dialog, text, "Bad");
                             return press(dialog, search), true;
                         },
                         [](HWND dialog) { return press(dialog, show_labels), true; }, press_for_row(1, copies), twice,
                         press_for_row(3, copies), twice, press_for_row(3, print),
                         [&](HWND dialog) {
                             printed = CKTBLGetSelectedRows(grid);
                             return !GetDlgItem(dialog, results) && (press(dialog, IDCANCEL), true);
                         },
                         press_button(IDCANCEL)});
    file_show_search_dialog(nullptr);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(printed, (std::vector{1, 3}));
}

TEST(FileSearch, AClickOnANumberMeansThatLabelAlone)
{
    constexpr int text = 1182, search = 200, show_labels = 201, labels = 101, mark_all = 1200;
    const TestFolder folder;
    const Answers answers;
    write_label_file(join_path(folders.data, "Umzug.ds"), label_document({"Bad 1", "Bad 2", "Bad 3"}));
    const auto rows_after_click = [](HWND grid, int column) {
        POINT point = {};
        while (CKTBLHitTest(grid, point) != TableCell{2, column})
            if (point.x += 5; point.x > 1000)
                point = {0, point.y + 5};
        SendMessageA(grid, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(point.x, point.y));
        SendMessageA(grid, WM_LBUTTONUP, 0, MAKELPARAM(point.x, point.y));
        return CKTBLGetSelectedRows(grid);
    };
    const UiScript user({[](HWND dialog) {
                             SetDlgItemTextA(dialog, text, "Bad");
                             return press(dialog, search), true;
                         },
                         [](HWND dialog) { return press(dialog, show_labels), true; },
                         [](HWND dialog) { return press(dialog, mark_all), true; },
                         [&](HWND dialog) {
                             HWND grid = GetDlgItem(dialog, labels);
                             EXPECT_EQ(rows_after_click(grid, job_column::file), (std::vector{1, 2, 3}));
                             EXPECT_EQ(rows_after_click(grid, job_column::copies), std::vector{2});
                             return press(dialog, IDCANCEL), true;
                         }});
    file_show_search_dialog(nullptr);
    EXPECT_TRUE(user.finished());
}
