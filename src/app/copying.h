#pragma once
#include <windows.h>

#include "doc/element_record.h"

// Copies of what is selected on the open label.

void app_duplicate_selection();                           // over their originals; they are selected then
bool app_can_be_copied(const ElementRecord& element);     // what hangs on a database or a whole sheet cannot
bool app_suits_any_format(const ElementRecord& element);  // the same for another sheet, which may be a form as well
void app_take_selection();                                // into the element clipboard

// As elements; for other programs texts as text, all else as a picture. False: the elements are not there.
bool app_fill_system_clipboard(HWND owner);
bool app_has_elements_on_clipboard();
bool app_take_from_system_clipboard(HWND owner);  // elements, if any are there, into the element clipboard
void app_save_label_picture(HWND owner);          // asks for the file
