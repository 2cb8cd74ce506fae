#include "support/text.h"

#include <windows.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "support/german.h"

// The setting [Sprache] adds to the numbers for texts of another language. There is none yet, so the German text serves
// whatever it says: its neighbours in the table are other German texts.
std::string ui_string(int number)
{
    wchar_t text[1024];
    return from_wide({text, static_cast<size_t>(LoadStringW(nullptr, number, text, std::size(text)))});
}

// Where the placeholder that begins at a "%" ends; 0 when it is none.
static size_t placeholder_length(std::string_view text)
{
    size_t i = 1;
    while (i < text.size() && std::string_view("-+#0123456789.l").find(text[i]) != std::string_view::npos)
        ++i;
    const bool ends = i < text.size() && std::string_view("cdisuxXfgeE").find(text[i]) != std::string_view::npos;
    return ends ? i + 1 : 0;
}

std::string fill_in(const UiText& pattern, std::initializer_list<std::string> values)
{
    const std::string_view text = pattern.value;
    std::string result;
    auto value = values.begin();
    for (size_t i = 0; i < text.size();) {
        const size_t length = text[i] == '%' ? placeholder_length(text.substr(i)) : 0;
        if (text.substr(i, 2) == "%%") {
            result += '%';
            i += 2;
        } else if (length && value != values.end()) {
            result += *value++;
            i += length;
        } else {
            result += text[i++];
        }
    }
    return result;
}

std::string decimal_text(double value, int places)
{
    char text[400];
    snprintf(text, sizeof text, "%.*f", places, value);
    std::replace(text, text + strlen(text), ',', '.');
    return text;
}

double decimal_value(std::string_view text)
{
    std::string number(text);
    std::replace(number.begin(), number.end(), ',', '.');
    const double value = strtod(number.c_str(), nullptr);
    return std::isfinite(value) ? value : 0;
}

std::string shown_decimal(double value, int most_places)
{
    std::string text = decimal_text(value, most_places);
    if (const size_t point = text.find('.'); point != std::string::npos) {
        text.resize(std::max(text.find_last_not_of('0'), point - 1) + 1);
        if (text.back() == '.')
            text.pop_back();
        std::replace(text.begin(), text.end(), '.', ',');
    }
    return text == "-0" ? "0" : text;
}

std::optional<double> typed_decimal(std::string_view text)
{
    const size_t start = text.starts_with('-') ? 1 : 0;
    const auto count = [&](const char* letters) {
        return std::count_if(text.begin() + start, text.end(), [=](char c) { return c && strchr(letters, c); });
    };
    const auto digits = count("0123456789"), marks = count(".,");
    if (digits == 0 || marks > 1 || static_cast<size_t>(digits + marks) != text.size() - start)
        return std::nullopt;
    return decimal_value(text);
}

// 0xC0 to 0xDE are the accented capitals (0xD7 is the multiplication sign), their small letters stand 32 higher; four
// pairs lie elsewhere.
static constexpr struct {
    unsigned char capital, small;
} stray_letters[] = {{0x8A, 0x9A}, {0x8C, 0x9C}, {0x8E, 0x9E}, {0x9F, 0xFF}};

char upper(char letter)
{
    const auto code = static_cast<unsigned char>(letter);
    if ((code >= 'a' && code <= 'z') || (code >= 0xE0 && code <= 0xFE && code != 0xF7))
        return static_cast<char>(code - 32);
    for (auto pair : stray_letters)
        if (code == pair.small)
            return static_cast<char>(pair.capital);
    return letter;
}

char lower(char letter)
{
    const auto code = static_cast<unsigned char>(letter);
    if ((code >= 'A' && code <= 'Z') || (code >= 0xC0 && code <= 0xDE && code != 0xD7))
        return static_cast<char>(code + 32);
    for (auto pair : stray_letters)
        if (code == pair.capital)
            return static_cast<char>(pair.small);
    return letter;
}

std::string upper(std::string text)
{
    for (char& letter : text)
        letter = upper(letter);
    return text;
}

std::string lower(std::string text)
{
    for (char& letter : text)
        letter = lower(letter);
    return text;
}

static constexpr DWORD as_sorted = NORM_IGNORECASE | SORT_STRINGSORT;

std::string german_sort_key(std::string_view text)
{
    std::string key(text.size() * 8 + 32, '\0');
    const int length = LCMapStringA(german, LCMAP_SORTKEY | as_sorted, text.data(), static_cast<int>(text.size()),
                                    key.data(), static_cast<int>(key.size()));
    key.resize(length);
    return key;
}

int compare_ignoring_case(std::string_view a, std::string_view b)
{
    return CompareStringA(german, as_sorted, a.data(), static_cast<int>(a.size()), b.data(),
                          static_cast<int>(b.size())) -
           CSTR_EQUAL;
}

bool equal_ignoring_case(std::string_view a, std::string_view b)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return upper(x) == upper(y); });
}

bool contains_ignoring_case(std::string_view text, std::string_view part)
{
    return upper(std::string(text)).find(upper(std::string(part))) != std::string::npos;
}

std::string trimmed(std::string_view text)
{
    constexpr const char* blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(blanks);
    if (first == std::string_view::npos)
        return "";
    return std::string(text.substr(first, text.find_last_not_of(blanks) - first + 1));
}

constexpr UINT windows_1252 = 1252;

std::wstring to_wide(std::string_view text)
{
    std::wstring wide(text.size(), L'\0');  // one for one in this code page
    MultiByteToWideChar(windows_1252, 0, text.data(), static_cast<int>(text.size()), wide.data(),
                        static_cast<int>(wide.size()));
    return wide;
}

std::string from_wide(std::wstring_view text)
{
    std::string narrow(text.size(), '\0');
    const int length =
        WideCharToMultiByte(windows_1252, WC_NO_BEST_FIT_CHARS, text.data(), static_cast<int>(text.size()),
                            narrow.data(), static_cast<int>(narrow.size()), "?", nullptr);
    narrow.resize(std::max(length, 0));
    return narrow;
}
