#pragma once
#include <windows.h>

#include "doc/element_record.h"

bool pic_may_be_transparent(const ElementRecord& element);  // codes need their ground

// Lets one colour of the selected pictures shine through; the user takes it out of the picture with a pipette.
void pic_show_transparent_dialog(HWND owner);
