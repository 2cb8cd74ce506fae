#pragma once
#include <windows.h>

#include "doc/element_record.h"

// A list box whose selected rows are dragged to the label together; the function makes what is dropped there. Enter and
// a double click put them there as well.
void dbs_let_drag(HWND list, ElementRecord (*element_of_row)(int row));
