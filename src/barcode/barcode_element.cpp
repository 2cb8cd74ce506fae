#include "barcode/barcode_element.h"

std::optional<BarSymbol> bc_element_symbol(const ElementRecord&) { return std::nullopt; }
