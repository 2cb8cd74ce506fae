#pragma once
#include <windows.h>

#include "doc/document.h"

// The print dialog of a banner, then the printing: page by page, to be glued together.
void prt_show_simple_print_dialog(HWND owner, const Document& banner);
