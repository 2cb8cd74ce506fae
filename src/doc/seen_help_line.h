#pragma once
#include <vector>

#include "doc/document.h"

// Help lines as the user reads and types them: millimetres on the work surface the way it is turned.

struct SurfaceSize {
    double width, height;
};
SurfaceSize help_line_surface(const SheetFormat& format, int orientation);
SurfaceSize help_line_label(const SheetFormat& format, int orientation);  // the label on it

struct SeenHelpLine {
    bool vertical = false;
    double from_top = 0, from_left = 0, length = 0;  // of its upper or left end
};
SeenHelpLine help_line_as_seen(const HelpLine& line, const SheetFormat& format, int orientation);
void help_line_place(HelpLine& line, const SeenHelpLine& seen, const SheetFormat& format, int orientation);

// What keeps a line from lying on the surface. Half a millimetre beyond it is let pass, for measures are rounded.
enum class HelpLineFault { none, from_top, from_left, length };
HelpLineFault help_line_fault(const SeenHelpLine& seen, const SheetFormat& format, int orientation);

// Takes lines away, given by their places in rising order. Elements stay on the lines that they lie on.
void doc_remove_help_lines(Document& document, const std::vector<int>& lines);

// The old ones go, and with them what held the elements that lay on them.
void doc_replace_help_lines(Document& document, std::vector<HelpLine> lines);
