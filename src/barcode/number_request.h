#pragma once
#include <optional>
#include <string>

#include "barcode/encoders.h"
#include "barcode/series_type.h"
#include "doc/document.h"

// What a user says of a running number or a barcode series.
struct NumberSeriesRequest {
    int type = series_text;
    std::string first = {};    // digits, with zeros in front
    bool first_typed = false;  // anew, though it may be the one that the series had
    std::string prefix = {}, suffix = {};
    int step = 1, count = 1;
    bool show_text = true, check_digit = true;  // barcodes
    std::optional<ArcGeometry> geometry = {};   // of a circular one; else it keeps its own
    bool for_cd = false;                        // likewise: as large as the middle of a CD
};

// The element becomes the first one of the series, in its place and look. A text in an arc becomes a barcode that
// stands upright at that orientation of the work area.
ElementRecord ser_build_number(const NumberSeriesRequest& request, ElementRecord element, int orientation = 0);
// The text that tells what is wrong with the first and the last number of a series; 0 = nothing
int ser_find_complaint(const Document& document, const ElementRecord& first);

// A text or barcode that says the same as a series beside it, a text also among other words, as an element of that
// series. Nothing for others, and for codes that cannot have all its numbers.
std::optional<ElementRecord> ser_count_with(const Document& document, const ElementRecord& series,
                                            const ElementRecord& element);
