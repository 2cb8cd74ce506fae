#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

// Asks for a day and a time and for how they are written on the label. Without a result the user cancelled.
std::optional<std::string> QuelmidBrowseDialog(HWND owner);

std::vector<std::string> date_texts(const SYSTEMTIME& moment);  // all ways to write it that the dialog offers
