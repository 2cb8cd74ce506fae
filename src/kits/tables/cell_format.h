#pragma once
#include <optional>
#include <string>

// The text that a sheet shows for a number, by the pattern of its cell: "#,##0.00 €" makes 1234.5 to "1.234,50 €",
// "00000" keeps the first zero of a post code, "dd.mm.yyyy" gives a date. Written as in German. Numbers without a
// pattern ("General") have as many digits as the cell has room for.
constexpr int any_room = 99;
std::string formatted_number(double value, const std::string& pattern, bool from_1904, int room = any_room);
// The day of a number that is shown as a date, such as 20240214, or 214 where the year is not shown; 0 for a time
std::optional<int> shown_day(double value, const std::string& pattern, bool from_1904);
std::string formatted_text(const std::string& text, const std::string& pattern);
