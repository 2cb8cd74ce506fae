#pragma once
#include <windows.h>

#include <optional>

#include "barcode/number_request.h"
#include "barcode/series.h"

// Puts the series on the open label and on those that follow it on the sheet; when these are empty, the user may have
// the rest of the label there as well. It takes the place and look of an element that it replaces, and a series that is
// changed begins where it did, or on the open label if he wants its other words or numbers from there on only. False:
// nothing has changed, and the user knows why.
bool ser_make_number_series(HWND owner, NumberSeriesRequest request, std::optional<int> replaced = {});

// The same for a list of months (ElementKind::month_series) or of a register.
bool ser_make_text_series(HWND owner, ElementKind kind, int list, SeriesAlignment alignment);
