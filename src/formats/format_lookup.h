#pragma once
#include <optional>

#include "formats/sheet_format.h"

// Formats are known by their code in label files, settings and on the command line. Codes of older program versions are
// translated into those of today.

struct FoundFormat {
    SheetFormat format;
    int doc_kind;  // under which it was found
};
// Searches the groups that belong to the kind of document. For an own format its number is needed too.
std::optional<FoundFormat> fmt_select_by_code(const FormatCode& code, int doc_kind, int own_number = 0);
// Searches the kind given first, then all others.
std::optional<FoundFormat> fmt_select_under_any_kind(const FormatCode& code, int doc_kind);
// Searches all groups of the database.
std::optional<SheetFormat> fmt_find_by_code(const FormatCode& code, int doc_kind);
