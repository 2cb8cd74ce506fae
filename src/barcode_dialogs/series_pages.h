#pragma once
#include <windows.h>

#include <functional>
#include <optional>

#include "barcode/barcode_request.h"
#include "barcode/series_type.h"

// The pages of the series sheet share this.
struct SeriesSheet {
    std::optional<int> replaced = {};  // element that becomes the series
    int first_type = series_ean13;
    BarcodeRequest first = {};  // what a new one begins with, when it has a text
    HWND last_page = nullptr;
    bool has_asked = false;           // whether a number shall become a barcode
    bool is_bar_type_chosen = false;  // by the user
};

// Of a number that is replaced by a barcode, or the other way round. Where the user would rather have both, nothing is
// replaced any more: false.
bool ser_may_become(HWND owner, SeriesSheet& sheet, bool barcode);

INT_PTR CALLBACK SerialZahlPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);
INT_PTR CALLBACK SerialBarcodePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);
INT_PTR CALLBACK MonthSerPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);
INT_PTR CALLBACK RegisterSerPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);

// Answers the notices of the sheet: when the user accepts, only the page that he saw last makes its series.
INT_PTR ser_answer_sheet(HWND page, const NMHDR& notice, const std::function<bool()>& make);
