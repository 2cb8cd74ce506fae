#pragma once
#include <windows.h>

#include <optional>
#include <span>
#include <string>

#include "kits/imaging/picture_file.h"

// "Datei speichern unter" for a picture, in the kind that the user chooses. Gives the file's name; nothing when he
// cancelled.
std::optional<std::string> pic_save_as_dialog(HWND owner, const Dib& picture);

// The same for any such dialog of the program.
struct SaveType {
    const char *name, *extension;  // as the user reads it; with its dot
    PictureKind kind;
    int bits_per_pixel, quality = 0;
};
struct PictureSaveDialog {
    int title;  // in the string table
    std::span<const SaveType> types;
    const char* folder_setting;  // in the section "Path"
    int type = 1;                // the one chosen last, from 1
    std::string name = {};       // proposed
};
std::optional<std::string> pic_save_by_dialog(HWND owner, const Dib& picture, PictureSaveDialog& dialog);
