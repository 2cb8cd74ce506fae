#pragma once
#include <windows.h>

#include <memory>
#include <string>

#include "doc/document.h"

// Shows in dialogs what a label file holds. The open document is not touched.

using PreviewedFile = std::shared_ptr<const Document>;  // none when it cannot be read
PreviewedFile file_read_preview(const std::string& path);

constexpr int whole_sheet = -1;
void file_draw_preview(HDC dc, const Document& document, int label, const RECT& area);  // as large as it has room
void file_show_preview(HWND control, PreviewedFile file, int label = whole_sheet);
void file_show_preview(HWND control, const std::string& path);  // a single label alone; empty = nothing
