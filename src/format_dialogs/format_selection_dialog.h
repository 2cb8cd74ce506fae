#pragma once
#include <windows.h>

#include <optional>

#include "doc/document.h"

// Here a new document begins: the user finds a label sheet among all formats, by its kind, brand or own number, sees it
// on paper and as a label behind the dialog, and can take a ready-made template of it.

// False: the user cancelled, and what was open before is open again.
bool fmt_show_selection_dialog(HWND owner);

// Only names a sheet: an empty document on it, or nothing when the user cancelled. The open document stays, with its
// steps of undo.
std::optional<Document> fmt_choose_sheet(HWND owner);
