#pragma once
#include <windows.h>

#include <optional>

#include "kits/imaging/dib.h"
#include "media/crop_frame.h"

// A picture with the frame round the part that is taken, which the user drags.
struct CropView {
    Dib picture;
    RECT frame = {};

    SIZE room() const { return {picture.width(), picture.height()}; }

    struct Drag {
        CropGrip grip;
        POINT pressed;
        RECT frame;
    };
    std::optional<Drag> drag = {};
};

// The window shows the view as long as it lives; invalidate it after a change.
HWND vid_create_crop_window(HWND parent, CropView& view);
