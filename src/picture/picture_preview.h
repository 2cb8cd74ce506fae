#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "kits/imaging/dib.h"

// Static controls that show a picture, smaller when it has no room.
void pic_show_preview(HWND control, const Dib& picture);  // none = empty

// A picture file; empty for label files and programs, a question mark for what cannot be read. False unless it is
// shown.
bool pic_preview_file(HWND control, const std::string& path);

bool pic_is_never_a_picture(const std::string& path);  // by its extension

// The colour of the picture that the user sees nearest to a point of the control; none: the point lies beside that
std::optional<COLORREF> pic_preview_color(HWND control, const Dib& picture, POINT point);
