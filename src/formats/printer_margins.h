#pragma once
#include <windows.h>

#include <optional>

#include "formats/sheet_format.h"

struct PrinterMargins {  // what the printer cannot reach, millimetres
    double x = 0, y = 0;
};

// What choosing a format asks of the printer. The program fills it in at start.
struct FormatPrinter {
    std::optional<PrinterMargins> (*margins)(HWND owner) = [](HWND) {  // nothing: there is none, the user was told
        return std::optional(PrinterMargins());
    };
    // Labels lie where it cannot print: whether the user takes the format all the same.
    bool (*accept_losses)(HWND owner, const SheetFormat& format) = [](HWND, const SheetFormat&) { return true; };
};
inline FormatPrinter g_format_printer;
