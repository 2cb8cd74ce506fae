#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Asks for a day and a time and for how they are written on the label: at first the day that is replaced, written
// alike. Without a result the user cancelled.
std::optional<std::string> QuelmidBrowseDialog(HWND owner, std::string replaced = "");

std::vector<std::string> date_texts(const SYSTEMTIME& moment);  // all ways to write it that the dialog offers
std::optional<int> date_way(const std::string& text);           // the one in which a text is written that is a date

// The date within a text that holds a place or ends there; empty where there is none.
std::string_view date_at(std::string_view text, size_t place);
