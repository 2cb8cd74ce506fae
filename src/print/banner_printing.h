#pragma once
#include <windows.h>

#include "print/sheet_pages.h"

// The print dialog of banners, then the printing: each on several pages of paper, to be glued together. False: not
// printed.
bool prt_show_banner_dialog(HWND owner, const SheetPages& banners);
