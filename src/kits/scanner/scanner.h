#pragma once
#include <windows.h>

#include "kits/imaging/dib.h"

// Pictures from scanners and cameras with a TWAIN driver.

bool scanner_choose(HWND owner);  // the user chooses the one to use; false when there is none

struct ScannedPage {
    bool has_scanner = false;
    Dib picture = {};  // none: the user cancelled, or the scanner told him what went wrong
};
ScannedPage scanner_scan_page(HWND owner);  // runs the scanner's own window
