#pragma once
#include <windows.h>

// The sheet "Hintergrund" for colour, gradient or picture behind the open label. It acts at once.
enum class BackgroundPage { color, picture };
void pic_show_background_sheet(HWND owner, BackgroundPage first_page);
