#pragma once
#include "doc/element_record.h"

// The menu command that changes an element of that kind; 0 = none
int canvas_edit_command(const ElementRecord& element);

void canvas_open_selected();  // as a double click does
