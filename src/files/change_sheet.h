#pragma once
#include <windows.h>

#include "files/file_list.h"
#include "files/text_replacement.h"

// "In Datei ändern": finds the label files of a folder that hold a year or a text, and gives those that the user marks
// another one.
void doc_show_change_element_sheet(HWND owner, int first_page = 0);

struct TextSearch {
    std::vector<FileListEntry> files;
    std::vector<std::string> unreadable;    // may hold the text, but cannot be read whole
    std::vector<std::string> within_texts;  // of a search for a year or a whole text: these hold it as part of a text
    std::vector<std::string> elsewhere;     // show the text in what is not changed here, such as text boxes
};
// Label files of all kinds that hold the text, in a folder and, if wanted, in those below it; by name.
TextSearch file_find_text(HWND owner, const std::string& folder, bool with_subfolders, const TextReplacement& text);
