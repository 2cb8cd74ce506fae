#include "database/article_number.h"

#include <algorithm>
#include <map>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "barcode/barcode_request.h"

enum class CheckDigits { there, there_in_short_numbers, missing, unknown };

constexpr size_t most_lost_zeros = 2;

static CheckDigits look_through(Symbology symbology, const std::vector<std::string>& numbers)
{
    constexpr int enough_right = 3;  // a digit is right by chance in one of ten numbers
    int right = 0, wrong = 0;
    for (const std::string& text : numbers) {
        const std::string number = bc_suit_text(symbology, text);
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

namespace {
struct Known {
    std::vector<std::string> numbers;
    CheckDigits digits = CheckDigits::unknown;
    bool has_own_without = false;  // the shop's own numbers, which begin with 2
};
}  // namespace

static bool lacks_digit_of_own(Symbology symbology, const std::string& number)
{
    return number.size() == bc_row(symbology).digits && number.starts_with('2');
}

// Asked for each value of a column, which rarely says something new.
static const Known& check_digits_of(Symbology symbology, const TableRows& table, int column)
{
    static std::map<std::pair<Symbology, int>, Known> known;
    constexpr size_t enough_records = 1000;
    const auto records = std::span(table.records).first(std::min(table.records.size(), enough_records));
    Known& last = known[{symbology, column}];
    if (!std::ranges::equal(records, last.numbers, {},
                            [=](const auto& record) -> const std::string& { return record.at(column); })) {
        last.numbers.clear();
        for (const auto& record : records)
            last.numbers.push_back(record.at(column));
        last.digits = look_through(symbology, last.numbers);
        constexpr int more_than_mistyped = 3;
        last.has_own_without = std::ranges::count_if(last.numbers, [=](const std::string& text) {
                                   return lacks_digit_of_own(symbology, bc_suit_text(symbology, text));
                               }) >= more_than_mistyped;
    }
    return last;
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
    const Known& known = check_digits_of(symbology, table, column);
    switch (known.digits) {
    case CheckDigits::there:
        if (known.has_own_without && lacks_digit_of_own(symbology, number))
            return number;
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
