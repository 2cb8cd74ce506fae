#pragma once
#include <windows.h>

#include "doc/element_record.h"

bool text_can_be_bent(const ElementRecord& element);  // by the dialog: it has letters enough

// The selected text of the open label; false when it cannot be bent.
bool text_bend_selected(HWND owner);  // with the dialog
// Along the edge of a round label, else round half a circle. Of a bow it asks how it shall be instead.
bool text_bend_selected_at_once(HWND owner);
bool text_join_selected_with_line();  // along the selected line or ellipse, which goes
