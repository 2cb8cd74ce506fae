#pragma once
#include <windows.h>

#include "formats/format_list.h"

// Looks for formats by what a column of the list holds, while the user types. True: a new document is open on the
// format that was found.
bool fmt_show_search_dialog(HWND owner, const FormatFilter& within, bool sheet_only);  // see FormatChooser
