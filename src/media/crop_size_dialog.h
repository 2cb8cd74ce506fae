#pragma once
#include "media/crop_view.h"

// The size of the frame in numbers
void vid_show_size_dialog(HWND owner, CropView& view);
