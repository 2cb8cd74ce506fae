#pragma once
#include <optional>

#include "barcode/symbology.h"
#include "doc/element_record.h"

// The symbol of a barcode element, or of a running number that is shown as one, with its readable text. Nothing when
// its data is no such barcode. Drawers call it each time: elements keep no picture of their bars.
std::optional<BarSymbol> bc_element_symbol(const ElementRecord& element);
std::optional<Symbology> bc_element_symbology(const ElementRecord& element);
std::string bc_readable_text(const ElementRecord& element);  // what people read of it, also where it stands not below
