#include "ui/tree_items.h"

UniqueImageList doc_make_tree_images(HWND tree)
{
    UniqueImageList images = ui_load_picture_list("TREEVIEW");
    TreeView_SetImageList(tree, images.get(), TVSIL_NORMAL);
    return images;
}

static void set_image(TVITEMA& item, TreeImage image)
{
    item.mask |= TVIF_IMAGE | TVIF_SELECTEDIMAGE;
    item.iImage = item.iSelectedImage = static_cast<int>(image);
}

HTREEITEM doc_add_tree_item(HWND tree, HTREEITEM parent, const UiText& text, TreeImage image, LPARAM data,
                            HTREEITEM after)
{
    TVINSERTSTRUCTA added = {};
    added.hParent = parent;
    added.hInsertAfter = after;
    added.item.mask = TVIF_TEXT | TVIF_PARAM;
    added.item.pszText = const_cast<char*>(text.value.c_str());
    added.item.lParam = data;
    set_image(added.item, image);
    return reinterpret_cast<HTREEITEM>(SendMessageA(tree, TVM_INSERTITEMA, 0, reinterpret_cast<LPARAM>(&added)));
}

void ui_show_folder_state(const NMTREEVIEWA& expanded)
{
    TVITEMA item = {};
    item.mask = TVIF_HANDLE;
    item.hItem = expanded.itemNew.hItem;
    set_image(item, expanded.action == TVE_EXPAND ? TreeImage::open_folder : TreeImage::closed_folder);
    SendMessageA(expanded.hdr.hwndFrom, TVM_SETITEMA, 0, reinterpret_cast<LPARAM>(&item));
}

LPARAM ui_tree_data(HWND tree, HTREEITEM item)
{
    TVITEMA asked = {};
    asked.mask = TVIF_HANDLE | TVIF_PARAM;
    asked.hItem = item;
    SendMessageA(tree, TVM_GETITEMA, 0, reinterpret_cast<LPARAM>(&asked));
    return asked.lParam;
}

std::string ui_tree_text(HWND tree, HTREEITEM item)
{
    char text[MAX_PATH] = "";
    TVITEMA asked = {};
    asked.mask = TVIF_HANDLE | TVIF_TEXT;
    asked.hItem = item;
    asked.pszText = text;
    asked.cchTextMax = sizeof text;
    SendMessageA(tree, TVM_GETITEMA, 0, reinterpret_cast<LPARAM>(&asked));
    return text;
}
