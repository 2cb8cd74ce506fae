#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

#include "overlays/sheet_rules.h"

// Every printer places the paper a little differently. The user measures on a test sheet how far from the paper's
// corner its first dot lies; all that is printed is moved by that. All who use the program share the file.
struct PrinterAdjustment {
    PointMm offset;
    std::string feed_file;  // holds the feed adjustments of the printer's sheets
};
constexpr double farthest_shift_mm = 50;  // what users enter beyond it is a slip, and would print empty sheets
std::optional<PrinterAdjustment> prt_lookup_printer_adjustment(const std::string& printer);
std::vector<std::string> prt_adjusted_printers();
bool prt_save_printer_adjustment(const std::string& printer, PointMm offset);  // false: the old file is still there

// The measured offset, or what the driver tells of a printer that was not adjusted: for the paper of a job's settings,
// else for that of the test sheet.
PointMm prt_printer_offset(const std::string& printer, const DEVMODEA* settings = nullptr);

// Other papers have other edges that the printer does not reach, and so have turned ones. What holds for all of them is
// by how much the measured offset differs from the one that the driver tells of the test sheet.
PointMm prt_measured_offset(const std::string& printer, const DEVMODEA* settings, PointMm measured);

// Back sides can have an offset of their own, kept in the settings of this computer; else it is that of the front.
bool prt_is_back_adjusted(const std::string& printer);  // by either
PointMm prt_back_side_offset(const std::string& printer, const DEVMODEA* settings = nullptr);
void prt_save_back_side_offset(const std::string& printer, PointMm offset);
