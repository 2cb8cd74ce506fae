#pragma once
#include <windows.h>

#include "barcode/barcode_request.h"

enum class SeriesPage { number, barcode, month, registers };

// The sheet that makes and changes series. With a digit text selected or being typed, that becomes the series; so does
// a selected barcode on the page for barcodes, which begins with what has been said of one.
void ser_show_series_sheet(HWND owner, SeriesPage first_page, const BarcodeRequest& first = {});
