#pragma once
#include <windows.h>

#include "doc/element_record.h"

// A list box whose rows can be dragged to the label; the function makes what is dropped there.
void dbs_let_drag(HWND list, ElementRecord (*element_of_row)(int row));
