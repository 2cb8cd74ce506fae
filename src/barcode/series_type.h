#pragma once
#include <optional>

#include "barcode/symbology.h"

// How a running number is shown: the sub-kind of its element.
enum SeriesType : int {
    series_text = 600,
    series_ean8,
    series_ean13,
    series_code39,
    series_code93,
    series_code128,
    series_codabar,
    series_arc_mixed4,
    series_arc_mixed6,
    series_code25_arc,
};

constexpr std::optional<Symbology> ser_symbology(int type)  // nothing for plain text
{
    constexpr Symbology symbologies[] = {Symbology::ean8,      Symbology::ean13,     Symbology::code39,
                                         Symbology::code93,    Symbology::code128,   Symbology::codabar,
                                         Symbology::arc_mixed, Symbology::arc_mixed, Symbology::code25_arc};
    if (type < series_ean8 || type > series_code25_arc)
        return std::nullopt;
    return symbologies[type - series_ean8];
}

// EAN codes and circular ones have room for just so many digits.
constexpr bool ser_has_fixed_digits(int type)
{
    return type == series_ean8 || type == series_ean13 || type >= series_arc_mixed4;
}

constexpr std::optional<size_t> ser_digits_wanted(int type)  // nothing: as many as the first number has
{
    switch (type) {
    case series_ean8:
        return 7;
    case series_ean13:
        return 12;
    case series_arc_mixed4:
        return 4;
    case series_arc_mixed6:
        return 6;
    default:
        return std::nullopt;
    }
}
