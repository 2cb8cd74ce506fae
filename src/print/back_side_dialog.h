#pragma once
#include <windows.h>

#include <optional>

#include "database/chosen_records.h"

// The user picks the label file for the back of what he has marked, among those for the sheet in use. Nothing when he
// cancelled.
std::optional<BackSide> prt_show_back_side_dialog(HWND owner);
