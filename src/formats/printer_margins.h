#pragma once
#include <windows.h>

#include <optional>

// What of a sheet the printer cannot reach. The program fills the function in at start; nothing = there is no printer,
// and the user was told.
struct PrinterMargins {  // millimetres
    double x = 0, y = 0;
};
inline std::optional<PrinterMargins> (*fmt_printer_margins)(HWND owner) = [](HWND) {
    return std::optional(PrinterMargins());
};
