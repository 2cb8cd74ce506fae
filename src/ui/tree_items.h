#pragma once
#include <string>

#include "support/text.h"
#include "ui/pictures.h"

// Trees of folders and what lies in them.
enum class TreeImage { closed_folder, open_folder, page, format };

UniqueImageList doc_make_tree_images(HWND tree);  // must live as long as the tree
HTREEITEM doc_add_tree_item(HWND tree, HTREEITEM parent, const UiText& text, TreeImage image, LPARAM data = 0,
                            HTREEITEM after = TVI_LAST);
void ui_show_folder_state(const NMTREEVIEWA& expanded);  // at TVN_ITEMEXPANDED: an open folder looks open
LPARAM ui_tree_data(HWND tree, HTREEITEM item);
std::string ui_tree_text(HWND tree, HTREEITEM item);
