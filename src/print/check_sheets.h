#pragma once
#include <windows.h>

#include "doc/document.h"
#include "overlays/sheet_rules.h"
#include "print/feed_adjustment.h"
#include "print/printer.h"

// Printouts on plain paper that help to adjust a printer. False: nothing was printed.

// Two lines from which the user measures how far the printer's first dot lies from the paper's corner
bool prt_print_adjust_test_page(HWND owner, Printer printer);
void prt_draw_adjust_test_picture(HDC dc, const RECT& area);  // the same with the distances to measure, for a dialog

// A cross through each label, placed with that offset of the printer
bool prt_print_adjust_control_sheet(HWND owner, const Document& document, Printer printer, PointMm offset);

// Outline and number of each label as the printer is adjusted, or with a feed adjustment that is being tried out; a
// second page for the back side when labels have one.
struct CheckSheet {
    std::optional<FeedAdjustment> tried = {};
    bool with_back_side = false;
};
bool prt_print_check_sheet(HWND owner, const Document& document, Printer printer, const CheckSheet& sheet = {});
