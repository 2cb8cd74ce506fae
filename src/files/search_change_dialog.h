#pragma once
#include <windows.h>

#include <string>
#include <vector>

struct StoredLabel {
    std::string path;
    int label;  // its index on the sheet
};

// Replaces a text on some stored labels, at first the one that the user has looked for. True when files were changed.
bool doc_show_search_change_dialog(HWND owner, const std::vector<StoredLabel>& labels, const std::string& text,
                                   bool match_case);
