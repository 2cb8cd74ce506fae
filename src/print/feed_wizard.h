#pragma once
#include <windows.h>

#include "doc/document.h"
#include "print/printer.h"

// Three pages on which the user prints check sheets and enters how far the first and the last label of the document's
// sheet must be moved on that printer. Nothing is kept unless he finishes.
void prt_show_feed_wizard(HWND owner, const Document& document, const Printer& printer);
