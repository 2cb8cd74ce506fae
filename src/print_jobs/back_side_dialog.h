#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "formats/sheet_format.h"

// The user picks the label file for the back of what he has marked, among those for the same sheet, or none. They are
// looked for beside the front, until he chooses another folder. Nothing when he cancelled.
std::optional<std::string> prt_show_back_side_dialog(HWND owner, const SheetFormat& format,
                                                     const std::string& folder_of_front);
