#pragma once
#include <windows.h>

#include <string>

// "Barcode scannen": what a scanner reads, or the user types, becomes a barcode or texts.
void scan_show_scan_dialog(HWND owner);

// Puts lines below one another on the open label, from its top. Gives back those that have no room there.
std::string scan_add_lines(const std::string& lines);
