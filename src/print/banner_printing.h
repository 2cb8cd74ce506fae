#pragma once
#include <windows.h>

#include <span>

#include "doc/document.h"

// The print dialog of banners of one format, then the printing: page by page, to be glued together. False: not printed.
bool prt_show_simple_print_dialog(HWND owner, std::span<const Document> banners);
