#pragma once
#include "paint/picture_window.h"

// The mouse in a picture window: it paints, picks colours, selects a part of the picture and moves it. Nothing of the
// picture changes before the button is up.
void pic_mouse_down(PictureWindow& window, POINT point);
void pic_mouse_move(PictureWindow& window, POINT point);
void pic_mouse_up(PictureWindow& window, POINT point);
void pic_drop_stroke(PictureWindow& window);  // the button was taken away; nothing has happened

bool pic_set_cursor(const PictureWindow& window);  // false where the window's own one is right
