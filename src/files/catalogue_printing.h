#pragma once
#include <windows.h>

#include "files/catalogue.h"

// Prints a catalogue as a table that lies across the sheet. The user can sort it before.
void cat_show_print_dialog(HWND owner, const Catalogue& catalogue);
