#pragma once
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

// Windows-1252 text, as it stands in the program and in its files, and the texts of the string table.

std::string ui_string(int number);  // a text of the string table, empty when there is none

// A text given by its number in the string table (`txt::name`) or as it is.
struct UiText {
    UiText(int number) : value(ui_string(number)) {}
    UiText(std::string text) : value(std::move(text)) {}
    UiText(const char* text) : value(text) {}
    std::string value;
};

// Puts the values in place of "%s", "%d", "%i", "%c" ... of a pattern, one after the other.
std::string fill_in(const UiText& pattern, std::initializer_list<std::string> values);
std::string decimal_text(double value, int places);  // with a point, as files hold numbers
double decimal_value(std::string_view text);         // takes a comma or a point; 0 when it is no number

// Numbers as users read and type them: with a comma, and with no more places than they need.
std::string shown_decimal(double value, int most_places);
std::optional<double> typed_decimal(std::string_view text);  // takes a point too; nothing when it is not all a number

char upper(char letter);  // knows the umlauts
char lower(char letter);
std::string upper(std::string text);
std::string lower(std::string text);
int compare_ignoring_case(std::string_view a, std::string_view b);  // below 0, 0 or above 0; like a dictionary
bool equal_ignoring_case(std::string_view a, std::string_view b);
bool contains_ignoring_case(std::string_view text, std::string_view part);
std::string trimmed(std::string_view text);  // without blanks, tabs and line ends at both ends

std::wstring to_wide(std::string_view text);
std::string from_wide(std::wstring_view text);  // '?' for what Windows-1252 does not have
