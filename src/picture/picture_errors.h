#pragma once
#include <windows.h>

#include "kits/imaging/picture_file.h"
#include "support/text.h"

// Tells what went wrong with a picture file.
void pic_show_kit_error(HWND owner, PictureError error, const UiText& caption, const std::string& text);
