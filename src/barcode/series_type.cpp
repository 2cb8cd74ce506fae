#include "barcode/series_type.h"

std::optional<Symbology> ser_symbology(int type)
{
    if (type == series_arc_mixed6)
        type = series_arc_mixed4;
    for (const SymbologyRow& row : bc_symbologies())
        if (row.series != 0 && row.series == type)
            return row.symbology;
    return std::nullopt;
}

bool ser_has_fixed_digits(int type)
{
    const auto symbology = ser_symbology(type);
    return symbology && (bc_row(*symbology).digits > 0 || bc_row(*symbology).is_circular);
}

std::optional<size_t> ser_digits_wanted(int type)
{
    if (type == series_arc_mixed4 || type == series_arc_mixed6)
        return type == series_arc_mixed4 ? 4 : 6;
    const auto symbology = ser_symbology(type);
    const size_t digits = symbology ? bc_row(*symbology).digits : 0;
    return digits ? std::optional(digits) : std::nullopt;
}
