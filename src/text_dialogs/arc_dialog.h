#pragma once
#include <windows.h>

#include "doc/element_record.h"

bool text_can_be_bent(const ElementRecord& element);  // by the dialog: it has letters enough

// The selected text of the open label; false when it cannot be bent.
bool text_bend_selected(HWND owner);  // with the dialog
bool text_bend_selected_at_once();    // round half a circle
bool text_join_selected_with_line();  // along the selected line or ellipse, which goes
