#pragma once
#include <windows.h>

#include <functional>
#include <string>
#include <string_view>

#include "barcode/barcode_request.h"

// The pages of the type picker.

struct BarcodePage {
    const SymbologyRow* kind;
    std::string accepted_text = {};  // what the field held before the last key
    std::string first_text = {};     // and when the page opened
    BarcodeRequest of_series = {};   // with which a series shall begin
};

// A list of characters with their codes, of which the chosen one can be put behind what stands in a field.
void bc_list_characters(HWND list, std::string_view characters);
void bc_append_chosen_character(HWND dialog, int list, int field, size_t most_characters);
// There the space bar does what a double click does, and leaves the focus for the next one. The answer to WM_VKEYTOITEM
// and WM_CHARTOITEM.
INT_PTR bc_on_list_key(UINT message, WPARAM wparam, const std::function<void()>& append_chosen);

INT_PTR CALLBACK BarcodeDialogProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);  // with a BarcodePage
INT_PTR CALLBACK Pdf417PageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);

// How the picker ends
enum class PickerResult { closed, made, series_wanted };
void bc_end_picker(HWND page, PickerResult result);
