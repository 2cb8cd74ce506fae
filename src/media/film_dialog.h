#pragma once
#include <windows.h>

// The user looks through an AVI film and copies pictures of it to the label.
void vid_show_avi_frame_dialog(HWND owner);
