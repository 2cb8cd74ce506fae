#pragma once
#include "doc/document.h"

// Another window has begun to drag elements to the label. Where the button comes up on the canvas they are put, one
// below the other; elsewhere nothing happens.
void canvas_begin_drop(Elements elements);
void canvas_put_below(const Elements& elements);  // the same without a mouse: below what the label has

ElementRecord canvas_new_db_field(const std::string& text, int field);  // as new texts look; pictures get a box
void canvas_give_picture_box(ElementRecord& field);                     // if it is for pictures and has none
