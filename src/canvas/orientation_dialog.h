#pragma once
#include <windows.h>

#include <optional>

// How the user wants the work area turned: 0, 90, 180 or 270; nothing when he leaves it as it is.
std::optional<int> geo_show_orientation_dialog(HWND owner, int present);
