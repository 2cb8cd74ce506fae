#pragma once
#include <windows.h>

#include <string>

#include "barcode/barcode_request.h"

enum class SeriesPage { number, barcode, month, registers };

// Whether a text can become such a series: digits, and as running number also "Kiste 1" when it alone is selected.
bool ser_can_count(const std::string& text, SeriesPage page);

// The sheet that makes and changes series. A text that can count, selected or being typed, becomes the series; so
// does a selected barcode on the page for barcodes, which begins with what has been said of one.
void ser_show_series_sheet(HWND owner, SeriesPage first_page, const BarcodeRequest& first = {});
