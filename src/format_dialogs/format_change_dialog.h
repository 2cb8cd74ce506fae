#pragma once
#include <windows.h>

#include <string>

// Carries the open document over to another sheet. False: the user cancelled, or chose no other one.
bool fmt_show_change_format_dialog(HWND owner);

// The strip with the old and the new format's names, here and in the wizard for stored labels
void fmt_show_format_names(HWND table, const std::string& from, const std::string& to);
