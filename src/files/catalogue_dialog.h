#pragma once
#include <windows.h>

#include <functional>

#include "files/catalogue.h"

// Leafs through a catalogue; the work surface shows the label of each entry. The last one seen is open afterwards, in
// place of the document, whose changes were asked about before.
void cat_show_catalogue_dialog(HWND owner);

// Finds entries by a text. `show` is called with the place of each that the user selects.
void cat_show_search_dialog(HWND owner, const Catalogue& catalogue, const std::function<void(int place)>& show);
