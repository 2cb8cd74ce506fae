#pragma once
#include <windows.h>

// Where a picture lies in its window: enlarged or made smaller, and moved by scroll bars when it has no room. Pixels of
// the screen, where not told otherwise.
struct PictureView {
    SIZE picture = {1, 1};  // in its own pixels
    int zoom = 100;         // percent
    SIZE window = {};       // without scroll bars
    POINT scroll = {};
    POINT scroll_end = {};  // 0 where there is no bar

    SIZE zoomed() const;
    RECT place() const;
    POINT pixel_at(POINT point) const;  // of the picture; the point may lie outside
    RECT place_of(const RECT& pixels) const;
};

int pic_fitting_zoom(SIZE picture, SIZE window);  // shows all of it, never enlarged

// For the room that there is without any scroll bar. The other one keeps the middle of the window where it is.
void pic_lay_out(PictureView& view, SIZE room);
void pic_set_zoom(PictureView& view, int percent, SIZE room);
