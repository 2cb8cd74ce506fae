#pragma once
#include <windows.h>

#include <optional>
#include <string>

enum class ScanFor { label, file };  // the label gets the picture as a new element

// The user chooses a scanner, scans a page and saves it. Gives the name of the file; nothing when he did not save.
std::optional<std::string> twain_show_scan_dialog(HWND owner, ScanFor use);
