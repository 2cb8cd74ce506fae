#pragma once
#include <windows.h>

#include "barcode/symbology.h"

enum class SeriesPage { number, barcode, month, registers };

// The sheet that makes and changes series. With a digit text selected or being typed, that becomes the series.
void ser_show_series_sheet(HWND owner, SeriesPage first_page, Symbology first_symbology = Symbology::ean13);
