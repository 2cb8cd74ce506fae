#pragma once
#include <windows.h>

#include <string>

#include "doc/document.h"
#include "print/printer.h"
#include "print/sheet_drawer.h"
#include "print/sheet_pages.h"
#include "render/sheet_picture.h"

// How an envelope goes into the printer: along which side of the feed, and whether with its narrow side first
struct EnvelopeFeed {
    SheetPlacement placement = SheetPlacement::left;
    bool turned = false;
};

struct PrintOptions {
    std::string job_name = {};  // the file's; empty = it has none
    int copies = 1;
    bool paper_from_printer = false;  // else the settings of the printer follow the sheet
    SheetChoice sheet;
    EnvelopeFeed envelope;
};

// False: the user cancelled or was told why not.
bool prt_print_pages(HWND owner, const SheetPages& pages, Printer printer, const PrintOptions& options);

// Between fronts and backs on a printer of one side. False: the user does not go on.
bool prt_let_turn_pile(HWND owner);

// Where the sheet lies on the paper of a device context
SheetView prt_place_sheet(HDC dc, const SheetFormat& format, PointMm printer_offset, const EnvelopeFeed& envelope = {});
