#pragma once
#include <windows.h>

#include <string>
#include <vector>

#include "doc/document.h"
#include "doc/view.h"
#include "ui/tree_items.h"

// "Dateinamen holen", a window beside the label: names of files are dragged to it, or those of whole folders are put
// there one below the other, as labels of discs and binders list their contents.
void file_show_file_name_tool(HWND owner);

struct ListedName {
    std::string text;
    TreeImage image;  // folders are bold and stand further left
};
struct NameColumn {
    Elements elements;
    std::vector<std::string> left_out;  // the column ends before the first that has no room
};
// As many as the label has room for, each with the picture of a folder or file if wanted
NameColumn file_make_name_column(const Scene& scene, const std::vector<ListedName>& names, bool with_pictures);
