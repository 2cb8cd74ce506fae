#pragma once
#include <windows.h>

#include <span>

// A row of captioned tabs over a page area, window class "fpTabPro3220". The pages are the caller's: children of the
// tabs, laid into the page area, shown and hidden when the tabs tell their parent. The caption of the active tab is
// blue.

HWND tabs_create(HWND parent, int id, std::span<const char* const> captions);  // fills the parent
void tabs_activate(HWND tabs, int tab);                                        // tells the parent as a click does
int tabs_active(HWND tabs);                                                    // from 0; -1 before the first
bool tabs_turn_page(const MSG& key);                                           // Ctrl+Tab, Ctrl+PgUp, Ctrl+PgDn
bool tabs_have_focus(HWND tabs);                                               // the row itself, not a page
RECT tabs_page_area(HWND tabs);                                                // in the tabs' own coordinates

// Messages to the parent: the tab concerned and the other one (-1 = none yet).
constexpr UINT tab_left = 1537;
constexpr UINT tab_activated = 1538;
