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

std::optional<Symbology> ser_symbology(int type);   // nothing for plain text
bool ser_has_fixed_digits(int type);                // EAN codes and circular ones: they have room for no others
std::optional<size_t> ser_digits_wanted(int type);  // nothing: as many as the first number has
