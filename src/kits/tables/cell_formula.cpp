#include "kits/tables/cell_formula.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "kits/tables/cell_format.h"
#include "support/bytes.h"
#include "support/foreign_text.h"
#include "support/text.h"

// A formula is a list of values, operators and functions. Each of these takes the last values before it and leaves one.
// A value that is not known does no harm where a choice leaves it out.
using Values = std::span<const CellResult>;

static constexpr struct {
    uint8_t number;
    std::string_view text;
} errors[] = {{0, "#NULL!"}, {7, "#DIV/0!"}, {15, "#WERT!"}, {23, "#BEZUG!"}, {29, "#NAME?"}, {36, "#ZAHL!"}};
static constexpr std::string_view other_error = "#NV";

static std::string error_text(CellError error)
{
    const auto known = std::ranges::find(errors, static_cast<uint8_t>(error), [](const auto& e) { return e.number; });
    return std::string(known == std::end(errors) ? other_error : known->text);
}

bool is_cell_error(std::string_view text)
{
    return text == other_error || std::ranges::any_of(errors, [&](const auto& error) { return error.text == text; });
}

std::string cell_value_text(const CellValue& value)
{
    if (const auto* error = std::get_if<CellError>(&value))
        return error_text(*error);
    if (const auto* text = std::get_if<std::string>(&value))
        return *text;
    if (const auto* truth = std::get_if<bool>(&value))
        return *truth ? "WAHR" : "FALSCH";
    const auto* number = std::get_if<double>(&value);
    return number ? formatted_number(*number, "General", false) : "";
}

static std::optional<double> number_of(const CellResult& value)
{
    if (!value || std::holds_alternative<std::string>(*value))
        return std::nullopt;
    if (const auto* truth = std::get_if<bool>(&*value))
        return *truth;
    const auto* number = std::get_if<double>(&*value);
    return number ? *number : 0;
}

// ---- Operators

template <class Calculate>
static CellResult calculated(Values values, Calculate calculate)
{
    const auto a = number_of(values[0]), b = number_of(values[1]);
    const double result = a && b ? calculate(*a, *b) : NAN;
    return std::isfinite(result) ? CellResult(result) : std::nullopt;
}

static CellResult joined(Values values)
{
    std::string text;
    for (const CellResult& value : values) {
        if (!value)
            return std::nullopt;
        text += cell_value_text(*value);
    }
    return text;
}

// Texts stand behind all numbers; an empty cell is like an empty text and like 0.
template <class Holds>
static CellResult compared(Values values, Holds holds)
{
    if (!values[0] || !values[1])
        return std::nullopt;
    const auto is_text = [](const CellResult& value) { return std::holds_alternative<std::string>(*value); };
    const auto is_empty = [](const CellResult& value) { return value->index() == 0; };
    const bool first = is_text(values[0]), second = is_text(values[1]);
    if ((first || is_empty(values[0])) && (second || is_empty(values[1])))
        return holds(compare_ignoring_case(cell_value_text(*values[0]), cell_value_text(*values[1])), 0);
    if (first != second)
        return holds(first ? 1 : 0, second ? 1 : 0);
    return holds(*number_of(values[0]), *number_of(values[1]));
}

// ---- Functions

static CellResult chosen(Values values)
{
    const auto condition = values.empty() ? std::nullopt : number_of(values[0]);
    if (!condition)
        return std::nullopt;
    const size_t place = *condition != 0 ? 1 : 2;
    return place < values.size() ? values[place] : CellValue(false);
}

static bool are_known(Values values)
{
    return std::ranges::all_of(values, [](const CellResult& v) { return number_of(v).has_value(); });
}

static CellResult all_hold(Values values)
{
    if (!are_known(values))
        return std::nullopt;
    return std::ranges::all_of(values, [](const CellResult& v) { return *number_of(v) != 0; });
}

static CellResult any_holds(Values values)
{
    if (!are_known(values))
        return std::nullopt;
    return std::ranges::any_of(values, [](const CellResult& v) { return *number_of(v) != 0; });
}

static CellResult rounded(Values values)
{
    return calculated(values, [](double number, double places) {
        const double factor = std::pow(10, std::trunc(places));
        return std::round(number * factor * (1 + 1e-15)) / factor;
    });
}

static CellResult without_blanks(Values values)
{
    if (!values[0])
        return std::nullopt;
    std::string text = trimmed(cell_value_text(*values[0]));
    text.erase(std::unique(text.begin(), text.end(), [](char a, char b) { return a == ' ' && b == ' '; }), text.end());
    return text;
}

static CellResult character(Values values)
{
    const auto code = number_of(values[0]);
    return code && *code >= 1 && *code < 256 ? CellResult(std::string(1, static_cast<char>(static_cast<int>(*code))))
                                             : std::nullopt;
}

static CellResult replaced(Values values)
{
    if (values.size() != 3 || !values[0] || !values[1] || !values[2])
        return std::nullopt;
    std::string text = cell_value_text(*values[0]);
    const std::string old = cell_value_text(*values[1]), by = cell_value_text(*values[2]);
    for (size_t at = 0; !old.empty() && (at = text.find(old, at)) != std::string::npos; at += by.size())
        text.replace(at, old.size(), by);
    return text;
}

// Other patterns than zeros are written as in the country of their user, which the file does not tell.
static CellResult filled_with_zeros(Values values)
{
    const auto number = number_of(values[0]);
    const std::string places = values[1] ? cell_value_text(*values[1]) : "";
    if (!number || places.empty() || places.find_first_not_of('0') != std::string::npos)
        return std::nullopt;
    return formatted_number(*number, places, false);
}

struct Operation {
    uint16_t number;
    uint8_t values;  // that it takes; 0 = the formula tells it
    CellResult (*result)(Values);
};
constexpr Operation operators[] = {
    {0x03, 2, [](Values v) { return calculated(v, std::plus()); }},
    {0x04, 2, [](Values v) { return calculated(v, std::minus()); }},
    {0x05, 2, [](Values v) { return calculated(v, std::multiplies()); }},
    {0x06, 2, [](Values v) { return calculated(v, std::divides()); }},
    {0x08, 2, joined},
    {0x09, 2, [](Values v) { return compared(v, std::less()); }},
    {0x0A, 2, [](Values v) { return compared(v, std::less_equal()); }},
    {0x0B, 2, [](Values v) { return compared(v, std::equal_to()); }},
    {0x0C, 2, [](Values v) { return compared(v, std::greater_equal()); }},
    {0x0D, 2, [](Values v) { return compared(v, std::greater()); }},
    {0x0E, 2, [](Values v) { return compared(v, std::not_equal_to()); }},
};
constexpr Operation functions[] = {
    {1, 0, chosen},     {27, 2, rounded},    {36, 0, all_hold},        {48, 2, filled_with_zeros},
    {37, 0, any_holds}, {111, 1, character}, {118, 1, without_blanks}, {120, 0, replaced},
    {336, 0, joined}};

static bool apply(std::span<const Operation> known, uint16_t number, size_t told, std::vector<CellResult>& values)
{
    const auto found = std::ranges::find(known, number, &Operation::number);
    const size_t count = found == known.end() ? 0 : found->values ? found->values : told;
    if (count == 0 || count > values.size())
        return false;
    CellResult result = found->result(Values(values).last(count));
    values.resize(values.size() - count);
    values.push_back(std::move(result));
    return true;
}

// ---- The formula

static std::string text_in_formula(ByteReader& in, bool is_excel97)
{
    const size_t length = in.u8();
    const bool is_wide = is_excel97 && in.u8() & 1;
    if (!is_wide)
        return in.text(std::min(length, in.left()));
    std::wstring text;
    for (size_t i = 0; i < length; ++i)
        text += static_cast<wchar_t>(in.u16());
    return take_text(text);
}

// Rows and columns that move along with the formula are counted from its own cell where several cells share it.
static CellPlace place_in_formula(ByteReader& in, bool is_excel97, CellPlace from)
{
    constexpr uint16_t row_moves = 0x8000, column_moves = 0x4000;
    const uint16_t row = in.u16(), column = is_excel97 ? in.u16() : in.u8();
    const uint16_t marks = is_excel97 ? column : row, rows = is_excel97 ? 0xFFFF : 0x3FFF;
    return {(row + (marks & row_moves ? from.first : 0)) & rows,
            (column + (marks & column_moves ? from.second : 0)) & 0xFF};
}

CellResult formula_result(std::span<const uint8_t> formula, bool is_excel97, CellPlace place, const CellFinder& cell)
{
    enum : uint8_t { bracket = 0x15, text = 0x17, hint = 0x19, truth = 0x1D, whole = 0x1E, number = 0x1F };
    enum : uint8_t { function = 0x21, function_of_several = 0x22, cell_at = 0x24, cell_from_here = 0x2C };
    std::vector<CellResult> values;
    for (ByteReader in(formula); in.left() > 0;) {
        const uint8_t told = in.u8(), kind = told & 0x40 ? (told | 0x20) & 0x3F : told & 0x3F;  // each in three classes
        switch (kind) {
        case bracket:
            break;
        case text:
            values.push_back(text_in_formula(in, is_excel97));
            break;
        case hint: {  // how far one could leap, and blanks that were typed
            constexpr uint8_t many_leaps = 4;
            if (in.u8() & many_leaps)
                return std::nullopt;
            in.skip(2);
            break;
        }
        case truth:
            values.push_back(in.u8() != 0);
            break;
        case whole:
            values.push_back(static_cast<double>(in.u16()));
            break;
        case number:
            values.push_back(in.f64());
            break;
        case function:
            if (!apply(functions, in.u16(), 0, values))
                return std::nullopt;
            break;
        case function_of_several: {
            const size_t count = in.u8() & 0x7F;
            if (!apply(functions, in.u16(), count, values))
                return std::nullopt;
            break;
        }
        case cell_at:
        case cell_from_here:
            values.push_back(cell(place_in_formula(in, is_excel97, kind == cell_from_here ? place : CellPlace())));
            break;
        default:
            if (!apply(operators, kind, 0, values))
                return std::nullopt;
        }
        if (in.failed())
            return std::nullopt;
    }
    return values.size() == 1 ? values[0] : std::nullopt;
}
