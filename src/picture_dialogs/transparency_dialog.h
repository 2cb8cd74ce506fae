#pragma once
#include <windows.h>

// Lets one colour of the selected pictures shine through; the user takes it out of the picture with a pipette.
void pic_show_transparent_dialog(HWND owner);
