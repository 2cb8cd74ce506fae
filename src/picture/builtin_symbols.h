#pragma once
#include <optional>

#include "doc/element_record.h"

// Pictures that the program brings along: "Euro", "MappeZu", "MappeAuf" and "Datei". Elements name them in place of a
// file, and files hold the name alone.

Dib pic_restore_builtin_symbol(const ElementRecord& symbol);  // none for another name

// An element with one of them, unturned, a pixel a dot or of that height in label units. Nothing for another name.
std::optional<ElementRecord> pic_make_symbol(const std::string& name, LabelPoint place, int height = 0);
