#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "files/catalogue.h"

// What the dialogs of the label catalogue share. They lie in the top right corner of the screen, beside the label that
// they tell of.

void cat_set_up_fields(HWND dialog);
void cat_show_fields(HWND dialog, const CatalogueEntry& entry, size_t place);
CatalogueEntry cat_typed_entry(HWND dialog);

// The user chooses a catalogue, which is then the one in use.
enum class CatalogueFile { exists, may_be_new };
std::optional<std::string> cat_choose_catalogue_file(HWND owner, CatalogueFile file);

// The catalogue, or an empty one after telling the user that it cannot be read
Catalogue cat_read_or_tell(HWND owner, const std::string& path);

// False: a colleague has changed or deleted the entry, and the user does not want his own beside that.
bool cat_may_store(HWND owner, const std::string& path, const CatalogueEntry& before);
