#pragma once
#include <optional>

#include "formats/sheet_format.h"

// Formats are known by their code in label files, settings and on the command line. Codes of older program versions are
// translated into those of today.

struct FoundFormat {
    SheetFormat format;
    int doc_kind;  // under which it was found
};
// Searches the groups that belong to the kind of document. Own formats are found by their settings key.
std::optional<FoundFormat> fmt_select_by_code(const FormatCode& code, int doc_kind);
// Searches the kind given first, then all others.
std::optional<FoundFormat> fmt_select_under_any_kind(const FormatCode& code, int doc_kind);
// Searches all groups of the database.
std::optional<SheetFormat> fmt_find_by_code(const FormatCode& code, int doc_kind);

constexpr int continuous_paper = -1;  // the paper code of sheets that hang together, with holes along both sides

// The envelopes of the database, and own formats of such a size: office printers take most of them only turned.
bool fmt_is_envelope(const SheetFormat& format);

// Names of own formats hold measures with points, by which all that is stored finds them. Users read commas.
std::string fmt_shown_name(const std::string& name);

// By what settings remember a format: its code, behind it the name of an own one, which others may move in the library.
std::string fmt_settings_key(const FormatCode& code, const std::string& name);
