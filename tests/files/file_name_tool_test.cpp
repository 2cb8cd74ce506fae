#include "files/file_name_tool.h"

#include <commctrl.h>
#include <gtest/gtest.h>

#include "canvas/work_surface.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "label_documents.h"
#include "program.h"
#include "text/text_metrics.h"
#include "ui/dialog_parts.h"
#include "ui/main_window.h"

class FileNames : public testing::Test {
protected:
    FileNames()
    {
        g_text_font.lfHeight = -40;
        g_text_font.lfWeight = FW_NORMAL;
    }
    ~FileNames() override { g_text_font = before_; }

private:
    LOGFONTA before_ = g_text_font;
};

TEST_F(FileNames, BecomeAColumnAsLongAsTheLabel)
{
    Document d = label_document({});
    for (const int orientation : {0, 90}) {
        d.labels[0].work_area_in_force = false;
        const View view = geo_unit_view(d, orientation);
        const std::vector<ListedName> names(100, {"Rechnung.doc", TreeImage::page});
        const NameColumn column = file_make_name_column({d, view}, names, true);
        EXPECT_EQ(column.left_out.size(), names.size() - column.elements.size() / 2);
        EXPECT_GT(column.elements.size(), 10u);
        const ElementRecord& last_text = column.elements.at(column.elements.size() - 2);
        const LONG end = geo_get_exact_box({d, view}, last_text).bottom;
        EXPECT_LE(end, view.shown_height_px()) << orientation;
        EXPECT_GT(end, view.shown_height_px() - 25) << orientation;

        d.set_work_area({0, 20, 30, 120, 110});
        const RECT room = geo_get_room(d, view);
        const NameColumn in_work_area = file_make_name_column({d, view}, {20, {"a.doc", TreeImage::page}}, true);
        EXPECT_GT(in_work_area.elements.size(), 2u);
        for (const ElementRecord& element : in_work_area.elements) {
            const RECT box = geo_get_exact_box({d, view}, element);
            EXPECT_TRUE(box.left >= room.left && box.top >= room.top && box.right <= room.right &&
                        box.bottom <= room.bottom);
        }
    }
}

TEST_F(FileNames, EndBeforeOneThatIsTooWide)
{
    const Document d = label_document({});
    const View view = geo_unit_view(d);
    const std::vector<ListedName> names = {
        {"Briefe", TreeImage::closed_folder}, {std::string(90, 'W'), TreeImage::page}, {"c", TreeImage::page}};
    const NameColumn column = file_make_name_column({d, view}, names, false);
    EXPECT_EQ(column.left_out, (std::vector<std::string>{names[1].text, "c"}));
    ASSERT_EQ(1u, column.elements.size());
    EXPECT_EQ(800, column.elements[0].weight);
}

TEST(FileNameTool, GoesUpToTheRootAndNoFurther)
{
    constexpr int id_path = 100, id_files = 101, id_up = 200;
    const TestFolder folder;
    const Answers answers;
    folders.data = folder / "Ordner\\";  // as users may type it
    file_show_file_name_tool(nullptr);
    const auto leads_up = [] {
        return SendDlgItemMessageA(g_modeless_dialog, id_files, LB_FINDSTRINGEXACT, static_cast<WPARAM>(-1),
                                   reinterpret_cast<LPARAM>("[..]")) >= 0;
    };
    EXPECT_TRUE(leads_up());
    SendMessageA(g_modeless_dialog, WM_COMMAND, id_up, 0);
    EXPECT_EQ(app_get_folder(folder / ""), ui_get_text(g_modeless_dialog, id_path));
    for (int times = 0; leads_up() && times < 20; ++times)
        SendMessageA(g_modeless_dialog, WM_COMMAND, id_up, 0);
    EXPECT_EQ((folder / "").substr(0, 3), ui_get_text(g_modeless_dialog, id_path));
    DestroyWindow(g_modeless_dialog);
}

static HTREEITEM child_named(HWND tree, HTREEITEM item, const std::string& name)
{
    TreeView_Expand(tree, item, TVE_EXPAND);
    char text[MAX_PATH] = "";
    for (item = TreeView_GetChild(tree, item); item; item = TreeView_GetNextSibling(tree, item)) {
        TVITEMA asked = {};
        asked.mask = TVIF_HANDLE | TVIF_TEXT;
        asked.hItem = item, asked.pszText = text, asked.cchTextMax = sizeof text;
        SendMessageA(tree, TVM_GETITEMA, 0, reinterpret_cast<LPARAM>(&asked));
        if (equal_ignoring_case(text, name))
            break;
    }
    return item;
}

TEST(FileNameTool, PutsTheWholeNameOnTheLabel)
{
    constexpr int id_tree = 301, id_put_checked = 201;
    const TestFolder folder;
    const Answers user;
    const std::wstring song = to_wide(folder / "Ordner\\") + L"\u0141ied f\u00FCr dich.mp3";
    CloseHandle(CreateFileW(song.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_NEW, 0, nullptr));
    g_open = {};
    g_open.document = label_document({});
    file_show_file_name_tool(nullptr);
    HWND tree = GetDlgItem(g_modeless_dialog, id_tree);
    HTREEITEM item = TreeView_GetRoot(tree);
    const std::string path = take_path(song);
    for (size_t start = path.find('\\') + 1, end; start; start = end + 1) {
        end = path.find('\\', start);
        item = child_named(tree, item, path.substr(start, end - start));
        ASSERT_TRUE(item) << path;
    }
    TreeView_SetCheckState(tree, item, TRUE);
    SendMessageA(g_modeless_dialog, WM_COMMAND, id_put_checked, 0);
    ASSERT_EQ(1u, g_open.document.elements().size());
    EXPECT_EQ("Lied für dich.mp3", g_open.document.elements()[0].text);
    EXPECT_EQ(1u, user.told.size()) << "of the letter that is missing";
    DestroyWindow(g_modeless_dialog);
    g_open = {};
}

TEST(FileNameTool, DragsAllSelectedNamesAtOnce)
{
    constexpr int id_files = 101, id_choose_folder = 400;
    const TestFolder folder;
    Answers user;
    for (const char* song : {"Amsel.mp3", "Drossel.mp3", "Fink.mp3", "Star.mp3"})
        ASSERT_TRUE(write_file(folder / song, "x"));
    WorkSurface surface;
    file_show_file_name_tool(nullptr);
    user.folders = {folder / ""};
    SendMessageA(g_modeless_dialog, WM_COMMAND, id_choose_folder, 0);
    HWND list = GetDlgItem(g_modeless_dialog, id_files);
    const auto press = [&](int row, WPARAM keys) {
        RECT place;
        SendMessageA(list, LB_GETITEMRECT, row, reinterpret_cast<LPARAM>(&place));
        SendMessageA(list, WM_LBUTTONDOWN, MK_LBUTTON | keys, MAKELPARAM(place.left + 5, place.top + 2));
    };
    const auto drop = [&] {
        g_open.selection.clear(), surface.elements().clear();
        surface.move({20, 20});
        surface.release({20, 20});
        std::string names;
        for (const ElementRecord& element : surface.elements())
            names += element.text.front();
        return names;
    };
    press(1, 0);
    EXPECT_EQ(drop(), "D");
    press(3, MK_SHIFT);
    EXPECT_EQ(drop(), "DFS");
    press(2, 0);  // one of them
    EXPECT_EQ(drop(), "DFS");
    press(0, 0);
    EXPECT_EQ(drop(), "A");
    DestroyWindow(g_modeless_dialog);
}
