#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "kits/imaging/dib.h"
#include "ui/dialog_look.h"

// "Datei speichern unter" for a picture, in the kind that the user chooses. Gives the file's name; nothing when he
// cancelled.
std::optional<std::string> pic_save_as_dialog(HWND owner, const Dib& picture);

// The same for any such dialog of the program.
inline constexpr DialogLook save_picture_look = {.position_key = "SaveDialog", .help_page = "Speichern_unter.htm"};
struct PictureSaveDialog {
    int title;                   // in the string table
    const char* folder_setting;  // in the section "Path"
    int quality;                 // of JPEG pictures: 2 is the best
    bool for_label = false;
    int type = 3;           // the one chosen last, from 1; JFIF 4:4:4
    std::string name = {};  // proposed
    const DialogLook& look = save_picture_look;
};
std::optional<std::string> pic_save_by_dialog(HWND owner, const Dib& picture, PictureSaveDialog& dialog);
