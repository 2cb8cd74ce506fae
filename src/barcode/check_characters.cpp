#include "barcode/check_characters.h"

#include <algorithm>
#include <string>

bool bc_is_digits(std::string_view text)
{
    return !text.empty() && std::all_of(text.begin(), text.end(), [](char c) { return c >= '0' && c <= '9'; });
}

char bc_check_modulo10(std::string_view digits)
{
    if (!bc_is_digits(digits))
        return 0;
    int sum = 0, weight = 3;  // 3 for the last digit, then in turn
    for (auto digit = digits.rbegin(); digit != digits.rend(); ++digit, weight = 4 - weight)
        sum += (*digit - '0') * weight;
    return static_cast<char>('0' + (10 - sum % 10) % 10);
}

// UPC E leaves out zeros of an UPC A number; its last digit tells which.
static std::string expand_upc_e(std::string_view digits)
{
    const std::string d(digits.substr(1));
    const char last = d[5];
    if (last <= '2')
        return "0" + d.substr(0, 2) + last + "0000" + d.substr(2, 3);
    if (last == '3')
        return "0" + d.substr(0, 3) + "00000" + d.substr(3, 2);
    if (last == '4')
        return "0" + d.substr(0, 4) + "00000" + d.substr(4, 1);
    return "0" + d.substr(0, 5) + "0000" + last;
}

char bc_check_upc_e(std::string_view digits)
{
    return digits.size() == 7 && digits[0] == '0' && bc_is_digits(digits) ? bc_check_modulo10(expand_upc_e(digits)) : 0;
}

// The sum of the values of all characters, weighted from the last one; -1 when one is unknown.
static int sum_of_values(std::string_view text, std::string_view characters, int most_weight)
{
    int sum = 0, weight = 0;
    for (auto character = text.rbegin(); character != text.rend(); ++character) {
        const size_t value = characters.find(*character);
        if (value == std::string_view::npos)
            return -1;
        weight = weight % most_weight + 1;
        sum += static_cast<int>(value) * weight;
    }
    return sum;
}

char bc_check_codabar(std::string_view text)
{
    const int sum = sum_of_values(text, codabar_characters, 1);
    return sum < 0 ? 0 : codabar_characters[(16 - sum % 16) % 16];
}

char bc_check_code39(std::string_view text)
{
    const int sum = sum_of_values(text, code39_characters, 1);
    return sum < 0 ? 0 : code39_characters[sum % 43];
}

char bc_check_code93(std::string_view text, int most_weight)
{
    const int sum = sum_of_values(text, code93_characters, most_weight);
    return sum < 0 ? 0 : code93_characters[sum % 47];
}

char bc_check_code128(std::string_view text)
{
    int sum = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const int value = static_cast<unsigned char>(text[i]) - 32;
        if (value < 0 || value > 105)
            return 0;
        sum += value * static_cast<int>(i == 0 ? 1 : i);
    }
    return static_cast<char>(sum % 103 + 32);
}
