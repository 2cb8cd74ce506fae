#pragma once
#include <optional>
#include <string>
#include <vector>

#include "formats/sheet_format.h"
#include "overlays/sheet_rules.h"

// Printers feed label sheets differently. For each adjusted printer and each format the program keeps how far the first
// and the last label of the sheet must be moved on paper; the labels between them follow evenly. Right and down are
// positive.
struct FeedAdjustment {  // millimetres
    PointMm first = {0, 0}, last = {0, 0};
};
std::optional<FeedAdjustment> prt_find_feed_adjustment(const std::string& printer, const SheetFormat& format);

// False: the printer was never adjusted, or its file cannot be written and is as it was.
bool prt_save_feed_adjustment(const std::string& printer, const SheetFormat& format, const FeedAdjustment& adjustment);

// Those of a format, for all printers, hold for the own one that was made of it, too.
void prt_keep_feed_adjustments(const FormatCode& code, const std::string& name, const std::string& own_name);

// The sheet as that printer must be given it
SheetFormat prt_fit_to_feed(SheetFormat format, const std::optional<FeedAdjustment>& adjustment);
// The parts of the sheet, such as the strips beside its discs, move like labels in their place.
std::vector<PointMm> prt_part_shifts(const SheetFormat& format, const SheetFormat& fitted);
