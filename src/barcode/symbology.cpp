#include "barcode/symbology.h"

static constexpr const char* names[] = {"EAN 13",   "EAN 8",      "UPC A",        "UPC E",
                                        "CODABAR",  "CODE 39",    "CODE 93",      "CODE 128",
                                        "CODE 2/5", "CODE 2/5 i", "CODE 2/5 arc", "CODE 2/5 arc mixed"};

const char* bc_symbology_name(Symbology symbology) { return names[static_cast<int>(symbology)]; }

std::optional<Symbology> bc_find_symbology(std::string_view name)
{
    for (int i = 0; i < static_cast<int>(std::size(names)); ++i)
        if (name == names[i])
            return static_cast<Symbology>(i);
    return std::nullopt;
}
