#pragma once
#include <windows.h>

#include <functional>
#include <optional>

// The sheet "Farbe auswählen". `show` gets each colour that the user tries, so that he sees it in place, and the first
// one again when he closes the sheet without OK; then there is no result.
std::optional<COLORREF> color_show_color_sheet(HWND owner, COLORREF current,
                                               const std::function<void(COLORREF)>& show = {});
