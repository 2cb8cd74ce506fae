#include "database/article_number.h"

#include <algorithm>
#include <span>
#include <string_view>

#include "barcode/barcode_request.h"

enum class CheckDigits { there, there_in_short_numbers, missing, unknown };

constexpr size_t most_lost_zeros = 2;

static CheckDigits check_digits_of(Symbology symbology, const TableRows& table, int column)
{
    constexpr size_t enough_records = 1000;
    constexpr int enough_right = 3;  // a digit is right by chance in one of ten numbers
    int right = 0, wrong = 0;
    for (const auto& record : std::span(table.records).first(std::min(table.records.size(), enough_records))) {
        const std::string number = bc_suit_text(symbology, record.at(column));
        if (bc_is_proven(symbology, number))
            return CheckDigits::there;
        if (bc_with_lost_zeros(symbology, number, most_lost_zeros))
            ++right;
        else if (number.size() == bc_row(symbology).digits)
            ++wrong;
    }
    if (right >= enough_right && right > 4 * wrong)
        return CheckDigits::there_in_short_numbers;
    return wrong > right ? CheckDigits::missing : CheckDigits::unknown;
}

// Trade gives no article a number with 02, 04 or 05 in front: it is rather one that lacks its check digit, whose last
// digit is right by chance.
static bool may_lack_check_digit(Symbology symbology, const std::string& number)
{
    return number.size() == bc_row(symbology).digits && std::string_view("245").find(number[0]) != std::string::npos;
}

std::optional<std::string> dbs_article_number(Symbology symbology, const TableRows& table, int column,
                                              const std::string& text)
{
    const size_t digits = bc_row(symbology).digits;
    const std::string number = bc_suit_text(symbology, text);
    if (digits == 0 || number.size() > digits)
        return number;
    switch (check_digits_of(symbology, table, column)) {
    case CheckDigits::there:
        if (may_lack_check_digit(symbology, number))
            break;
        [[fallthrough]];
    case CheckDigits::there_in_short_numbers:
        return bc_with_lost_zeros(symbology, number, most_lost_zeros);
    case CheckDigits::missing:
        return number;
    case CheckDigits::unknown:
        break;
    }
    return std::nullopt;
}
