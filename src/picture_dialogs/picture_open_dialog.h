#pragma once
#include <windows.h>

#include <optional>
#include <string>

struct PictureChoice {
    std::string path;
    std::optional<COLORREF> transparent;  // the colour that the user wants to shine through
};
// "Bild/Grafik laden, importieren" with its preview. Nothing when the user cancels. The settings remember the last
// folder for each purpose.
std::optional<PictureChoice> pic_choose_picture_file(HWND owner, const char* purpose = "Bild");
