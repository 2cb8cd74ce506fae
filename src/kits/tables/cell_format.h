#pragma once
#include <string>

// The text that a sheet shows for a number, by the pattern of its cell: "#,##0.00 €" makes 1234.5 to "1.234,50 €",
// "00000" keeps the first zero of a post code, "dd.mm.yyyy" gives a date. Written as in German.
std::string formatted_number(double value, const std::string& pattern, bool from_1904);
