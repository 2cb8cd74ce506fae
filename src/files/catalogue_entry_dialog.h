#pragma once
#include <windows.h>

// "Aufkleber katalogisieren", a window beside the label: enters the open document, which has its file, into a
// catalogue. Texts of the label can be dragged into its titles. The label keeps its entry in a memo element, and is to
// be saved once more then.
void cat_show_entry_dialog(HWND owner);
