#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "doc/document.h"
#include "doc/view.h"
#include "geometry/selection_box.h"

// Elements that are kept for other labels, in "elemente.lib" in the program folder.

std::string cat_library_file();
bool cat_can_be_kept(const ElementRecord& element);  // what belongs to a table, a series or a form cannot

// As the file has them, without pictures. Missing or empty = none; nothing when the file cannot be read whole: then
// nobody may write it.
std::optional<Elements> cat_read_element_library(const std::string& path);

// Both read the file anew, since other computers may have changed it. False: it is as it was, and the user knows why.
bool cat_add_to_library(const std::string& path, const Elements& added);
bool cat_remove_from_library(const std::string& path, const Elements& removed);

// The selected elements as the work area shows them, with their common corner at 0, 0
Elements cat_take_from_label(const Scene& scene, const Selection& selection);
// The other way: elements for the upper left corner of the work area, made smaller together when they have no room
Elements cat_fit_on_label(const Scene& scene, Elements elements);

void cat_open_element_library(HWND owner);
