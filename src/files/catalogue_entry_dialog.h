#pragma once
#include <windows.h>

// "Aufkleber katalogisieren", a window beside the label: enters the open document, which is saved, into a catalogue.
// Texts of the label can be dragged into the titles. The label keeps its entry in a memo element and is saved with it.
void cat_show_entry_dialog(HWND owner);
