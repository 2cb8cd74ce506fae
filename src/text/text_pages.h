#pragma once
#include <windows.h>

#include "doc/open_document.h"
#include "strings_main.h"
#include "text/text_changes.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/property_sheet.h"

// What the pages of the text sheet share.

INT_PTR CALLBACK FontPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);
INT_PTR CALLBACK TextChangePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);
INT_PTR CALLBACK TextPositionPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);

constexpr const char* text_sheet_position = "FontDialog";

// A box with three states: whether all, some or none of the texts are so.
template <class IsSo>
void text_show_check(HWND page, int control, IsSo is_so)
{
    const auto common = text_common([&](const ElementRecord& text) { return static_cast<bool>(is_so(text)); });
    CheckDlgButton(page, control, !common ? BST_INDETERMINATE : *common ? BST_CHECKED : BST_UNCHECKED);
}

// The button "nächsten": the neighbour that `next` finds becomes the selected one.
using NextElement = int (*)(const Scene& scene, int element);
void text_select_next(NextElement next);
void text_enable_next(HWND page, int control);
