#pragma once
#include <windows.h>

#include <functional>
#include <optional>

// The sheet "Farbe auswählen". `show` gets each colour that the user tries, so that he sees it in place, and the first
// one again when he closes the sheet without OK; then there is no result.
std::optional<COLORREF> color_show_color_sheet(HWND owner, COLORREF current,
                                               const std::function<void(COLORREF)>& show = {});

// The command "Farbe ändern" for the selected elements of the open document, and for what is typed or drawn next.
void color_change_selected();
// The colour of texts, of lines and of what is filled; a text loses the colours of its single characters.
void color_apply_to_selection(COLORREF color);
