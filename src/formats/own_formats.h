#pragma once
#include <optional>
#include <string>
#include <vector>

#include "formats/sheet_format.h"

struct FormatRecord;

// Formats that users defined. They lie in a library in the program folder, which all workstations share, and travel
// between installations in exchange files of the same layout. In both they are numbered from 1 in their order.
using OwnFormats = std::vector<FormatRecord>;

constexpr int max_own_formats = 65535;

FormatRecord fmt_own_record(const SheetFormat& format);
std::string fmt_number_behind_name(const FormatRecord& format);  // " (2)" where an older one is named alike, else ""

// The Windows number of the paper that a sheet of the user needs; 0 = printers find it by its size
int fmt_paper_of_size(double width_mm, double height_mm);

// Formats that cannot be laid out on a sheet are left out. Nothing when the file cannot be read.
std::optional<OwnFormats> fmt_read_own_formats(const std::string& path);
bool fmt_write_own_formats(const std::string& path, const OwnFormats& formats);  // false: the old file is still there

std::string own_library_path();
const OwnFormats& own_formats();  // the library as it was read last
bool fmt_load_own_library();      // false: it cannot be read, the one read before is still there

// Whether a label has its name, which tells its measures, from an own format before they were corrected
bool fmt_was_own_format(const SheetFormat& of_label, const SheetFormat& format);
// Whether its own format was corrected after a label had taken it: labels keep their measures.
bool fmt_has_old_measures(const SheetFormat& of_label);

// All change the library as it is now: a format is found as it was seen, wherever colleagues have moved it. Added and
// changed ones come to the front. False: nothing has changed.
bool fmt_add_own_format(const SheetFormat& format);
bool fmt_replace_own_format(FormatRecord seen, const SheetFormat& format);
bool fmt_has_own_format(FormatRecord seen);  // or a colleague has changed or deleted it
bool fmt_delete_own_format(FormatRecord seen);
// What is kept for a format, such as how printers feed its sheet, holds for the own one that was made of it, too.
extern void (*g_own_format_made)(const FormatCode& code, const std::string& name, const std::string& own_name);
// Those whose description the library has not yet; in front, in their order.
bool fmt_add_new_own_formats(const OwnFormats& formats);

// Measures of own formats by name, on this computer alone. They keep what the library has not: fractions of diameters,
// and formats that were changed for one label.
void fmt_write_own_format_ini(const SheetFormat& format);
void fmt_add_diameter_fractions(SheetFormat& format);  // of the library
void fmt_read_own_shape(SheetFormat& format);          // of a label file, which has neither diameters nor corners
