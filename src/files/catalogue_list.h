#pragma once
#include <windows.h>

#include <array>
#include <optional>
#include <vector>

#include "files/catalogue.h"

// Lists of catalogue entries in dialogs: list views with LVS_OWNERDATA, which ask for the rows that they show.

constexpr int catalogue_columns = 9;  // the number, then the fields

struct CatalogueList {
    HWND window = nullptr;
    const Catalogue* catalogue = nullptr;
    std::vector<int> rows = {};                           // places in the catalogue, in the order of the list
    std::array<bool, catalogue_columns> descending = {};  // how the next click sorts by a column
};

struct CatalogueSearch {
    int field = 0;          // in the order of the columns, from 0 for the first title
    std::string text = {};  // begins the field, or stands anywhere in the remarks; empty = all entries
};
std::vector<int> cat_find_entries(const Catalogue& catalogue, const CatalogueSearch& search);

void cat_init_list_columns(CatalogueList& list, HWND window, const Catalogue& catalogue);
void cat_fill_list(CatalogueList& list, std::vector<int> places);
std::vector<std::string> cat_field_names();  // of the columns that can be searched

// Called with each notification of the dialog. True: the list has answered it, return TRUE.
bool cat_answer_list(CatalogueList& list, NMHDR& notice);
// The place of the entry that the user has just selected
std::optional<int> cat_newly_selected(const CatalogueList& list, const NMHDR& notice);
