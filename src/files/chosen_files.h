#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "files/result_list.h"

// Small things that dialogs share in which stored labels are chosen.

// The marked files come behind those chosen earlier; a file may be chosen more than once. False: none is marked. Both
// tell the user then.
bool prt_add_chosen_files(const ResultList& found, ResultList& chosen);
void prt_remove_chosen_files(ResultList& chosen);

// What files must contain to be listed; nothing when the user cancelled.
std::optional<std::string> prt_show_search_dialog(HWND owner, const std::string& text);
