#pragma once
#include <windows.h>

#include "doc/document.h"

// Puts all that stands on another label into the element clipboard, as the work area of the open one shows it. Database
// fields bring their table along; a label that has another one shows its columns of the same names. False: there is
// nothing.
bool file_take_elements(HWND owner, Document label);
