#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "barcode/series.h"
#include "barcode/series_type.h"

// What a user says of a running number or a barcode series.
struct NumberSeriesRequest {
    int type = series_text;
    std::string first = {};  // digits, with zeros in front
    std::string prefix = {}, suffix = {};
    int step = 1, count = 1;
    bool show_text = true, check_digit = true;  // barcodes
    std::optional<ArcGeometry> geometry = {};   // of a circular one; else it keeps its own
    bool for_cd = false;                        // likewise: as large as the middle of a CD
};

// Puts the series on the open label and on those that follow it on the sheet; when these are empty, the user may have
// the rest of the label there as well. It takes the place and look of an element that it replaces, and a series that is
// changed begins where it did. False: nothing has changed, and the user was told why.
bool ser_make_number_series(HWND owner, const NumberSeriesRequest& request, std::optional<int> replaced = {});

// The same for a list of months (ElementKind::month_series) or of a register.
bool ser_make_text_series(HWND owner, ElementKind kind, int list, SeriesAlignment alignment);
