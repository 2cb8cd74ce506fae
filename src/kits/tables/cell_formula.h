#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

// Some programs store the formulas of a workbook without what they give. The usual ones of lists are worked out here:
// joined texts, choices, and what is calculated from a few cells.

enum class CellError : uint8_t {};                                                     // as workbooks number them
using CellValue = std::variant<std::monostate, double, bool, std::string, CellError>;  // the first: an empty cell
using CellResult = std::optional<CellValue>;                                           // none = it is not known
using CellPlace = std::pair<size_t, size_t>;                                           // row and column from 0
using CellFinder = std::function<CellResult(CellPlace)>;

std::string cell_value_text(const CellValue& value);  // as a formula joins it with others

bool is_cell_error(std::string_view text);  // "#WERT!", as sheets show it

// The formula as workbooks hold it; those before Excel 97 have shorter letters and places.
CellResult formula_result(std::span<const uint8_t> formula, bool is_excel97, CellPlace place, const CellFinder& cell);
