#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "files/result_list.h"

// Small things that dialogs share in which stored labels are chosen.

// The marked files come behind those chosen earlier; a file may be chosen more than once. With nothing marked both tell
// the user and give false.
bool prt_add_chosen_files(const ResultList& found, ResultList& chosen);
bool prt_remove_chosen_files(ResultList& chosen);

// What files must contain to be listed; nothing when the user cancelled.
std::optional<std::string> prt_show_search_dialog(HWND owner, const std::string& text);
