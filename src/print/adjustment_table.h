#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "overlays/sheet_rules.h"

// Every printer places the paper a little differently. The user measures how far from the paper's corner its first dot
// lies; all that is printed is moved by that. The file lies in the program folder, for all workstations.
struct PrinterAdjustment {
    PointMm offset;
    std::string feed_file;  // holds the feed adjustments of the printer's sheets
};
std::optional<PrinterAdjustment> prt_lookup_printer_adjustment(const std::string& printer);
bool prt_save_printer_adjustment(const std::string& printer, PointMm offset);  // false: the old file is still there

// The measured offset, or what the driver tells of a printer that was not adjusted
PointMm prt_printer_offset(const std::string& printer);

// Back sides have an offset of their own, kept in the settings of this computer.
PointMm prt_back_side_offset(const std::string& printer);
void prt_save_back_side_offset(const std::string& printer, PointMm offset);
