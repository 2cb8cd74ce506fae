#include "files/folder_tree.h"

#include <algorithm>

#include "doc/named_files.h"
#include "files/label_folders.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/paths.h"
#include "ui/tree_items.h"

static HTREEITEM add_folder(HWND tree, HTREEITEM parent, HTREEITEM place, const std::string& name)
{
    HTREEITEM folder = doc_add_tree_item(tree, parent, name, TreeImage::closed_folder, 0, place);
    TVITEMA item = {};
    item.mask = TVIF_SELECTEDIMAGE;
    item.hItem = folder;
    item.iSelectedImage = static_cast<int>(TreeImage::open_folder);
    SendMessageA(tree, TVM_SETITEMA, 0, reinterpret_cast<LPARAM>(&item));
    return folder;
}

std::string file_selected_folder(HWND tree)
{
    std::string path;
    HTREEITEM folder = TreeView_GetSelection(tree);
    for (; folder && folder != TreeView_GetRoot(tree); folder = TreeView_GetParent(tree, folder))
        path = path.empty() ? ui_tree_text(tree, folder) : join_path(ui_tree_text(tree, folder), path);
    return path;
}

// What lies in a folder comes when that is chosen: a whole drive would take its time.
static void add_folders_below(HWND tree, HTREEITEM folder, const std::string& path, HTREEITEM place)
{
    if (folder == TreeView_GetRoot(tree) || TreeView_GetChild(tree, folder))
        return;
    for (const FolderEntry& entry : list_folder(join_path(folders.data, path)))
        if (entry.is_folder && !entry.name.starts_with('.') && !doc_is_folder_beside(entry.name))
            add_folder(tree, folder, place, entry.name);
    TreeView_Expand(tree, folder, TVE_EXPAND);
}

void file_open_selected_folder(HWND tree, HTREEITEM place)
{
    add_folders_below(tree, TreeView_GetSelection(tree), file_selected_folder(tree), place);
}

// The last one on the way that is still there
static HTREEITEM show_folder(HWND tree, const std::string& path, HTREEITEM place)
{
    HTREEITEM folder = TreeView_GetRoot(tree);
    for (size_t start = 0; start < path.size();) {
        const size_t end = std::min(path.find('\\', start), path.size());
        HTREEITEM below = TreeView_GetChild(tree, folder);
        while (below && !equal_ignoring_case(ui_tree_text(tree, below), path.substr(start, end - start)))
            below = TreeView_GetNextSibling(tree, below);
        if (!below)
            break;
        folder = below;
        add_folders_below(tree, folder, path.substr(0, end), place);
        start = end + 1;
    }
    return folder;
}

void file_fill_folder_tree(HWND tree, const std::string& selected, const std::string& elsewhere, HTREEITEM place)
{
    TreeView_DeleteAllItems(tree);
    HTREEITEM root = add_folder(tree, TVI_ROOT, TVI_LAST, ui_string(txt::ordner));
    for (const std::string& name : file_label_folders())
        add_folder(tree, root, place, name);
    HTREEITEM folder = show_folder(tree, selected, place);
    if (!elsewhere.empty()) {
        HTREEITEM item = add_folder(tree, TVI_ROOT, TVI_LAST, elsewhere);
        if (selected == elsewhere)
            folder = item;
    }
    TreeView_Expand(tree, root, TVE_EXPAND);
    TreeView_SelectItem(tree, folder);
    TreeView_EnsureVisible(tree, folder);
    SendMessageA(tree, WM_HSCROLL, MAKEWPARAM(SB_THUMBPOSITION, 0), 0);  // a long path would push the folders out
}
