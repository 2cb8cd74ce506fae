#pragma once
#include <windows.h>

#include <functional>
#include <string>

#include "doc/document.h"

// Pages as they would be printed, one at a time.
struct PreviewPages {
    int count = 1;
    std::function<Document(int page)> compose;  // from 0
    std::string description = {};               // the line in the margin
};

// True: the user wants to print now.
bool prt_show_preview_of(HWND owner, const PreviewPages& pages);
bool prt_show_preview(HWND owner, const Document& document, const std::string& file_name);
