#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

#include "doc/open_document.h"
#include "geometry/selection_box.h"
#include "strings_main.h"
#include "text_dialogs/text_changes.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/property_sheet.h"

// What the pages of the text sheet share.

INT_PTR CALLBACK FontPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);
INT_PTR CALLBACK TextChangePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);
INT_PTR CALLBACK TextPositionPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);

constexpr const char* text_sheet_position = "FontDialog";

// The record of the sheet and of its pages that are shown alone
struct TextSheet {
    bool loading = false;                   // what a page shows itself is no change of the user
    int direction_button = 0;               // of the gradient: the one pressed last
    bool has_typed = false;                 // a text that is not yet applied
    bool has_chosen_anchor = false;         // of changed texts
    std::string refused_text;               // it waits for smaller letters from another page,
    TextAnchor refused_anchor = {};         // which make room on that side,
    Selection refused_for;                  // as long as this is selected
    std::optional<Document> before_typing;  // as long as a field has the focus
};

// Numbers are taken while they are typed. When one is refused, what was there before its first digit comes back.
bool text_change_by_typing(HWND page, const TextChange& change);

template <class IsSo>
void text_show_check(HWND page, int control, IsSo is_so)  // whether all, some or none of the texts are so
{
    ui_show_common_check(page, control, text_targets(), is_so);
}

// The button "nächsten": the neighbour that `next` finds becomes the selected one.
using NextElement = int (*)(const Scene& scene, int element);
void text_select_next(NextElement next);
void text_enable_next(HWND page, int control);
