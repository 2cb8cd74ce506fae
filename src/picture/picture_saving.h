#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "kits/imaging/dib.h"

// "Datei speichern unter" for a picture, in the kind that the user chooses. Gives the file's name; nothing when he
// cancelled or was told that it cannot be saved.
std::optional<std::string> pic_save_as_dialog(HWND owner, const Dib& picture);
