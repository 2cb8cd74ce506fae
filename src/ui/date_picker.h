#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

// Asks for a day and a time and for how they are written on the label: at first like the date that they replace.
// Without a result the user cancelled.
std::optional<std::string> QuelmidBrowseDialog(HWND owner, std::string replaced = "");

std::vector<std::string> date_texts(const SYSTEMTIME& moment);  // all ways to write it that the dialog offers
std::optional<int> date_way(const std::string& text);           // the one in which a text is written that is a date
