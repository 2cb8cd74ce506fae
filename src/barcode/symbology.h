#pragma once
#include <optional>
#include <string_view>

enum class Symbology {
    ean13,
    ean8,
    upc_a,
    upc_e,
    codabar,
    code39,
    code93,
    code128,
    code25,  // interleaved
    code25_industrial,
    code25_arc,  // circular
    arc_mixed,   // circular in two halves, with a straight Code 39 between them
};

// The name under which label files keep it
const char* bc_symbology_name(Symbology symbology);
std::optional<Symbology> bc_find_symbology(std::string_view name);
