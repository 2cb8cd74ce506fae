#pragma once
#include <windows.h>

#include <functional>
#include <optional>

// The sheet "Farbe auswählen". It begins without a colour where several things have different ones; then there is no
// result either until the user chooses one. `show` gets each colour that he tries, so that he sees it in place, and the
// first one again when he closes the sheet without OK; then there is no result.
std::optional<COLORREF> color_show_color_sheet(HWND owner, std::optional<COLORREF> current,
                                               const std::function<void(COLORREF)>& show = {});
