#pragma once
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "barcode/encoders.h"
#include "support/measure.h"

constexpr double least_bar_mm = 0.19;  // what readers can be trusted with, for the narrowest bar

enum class Symbology {  // the picker shows their pages in this order
    ean13,
    ean8,
    code39,
    code93,
    codabar,
    code25,  // interleaved
    code128,
    upc_a,
    upc_e,
    code25_industrial,
    code25_arc,  // circular
    arc_mixed,   // circular in two halves, with a straight Code 39 between them
};

// Some codes begin with a character that the user chooses.
struct StartCharacters {
    std::string_view choices;  // a letter each
    char usual;
    char shortest;                                                 // for texts that it suits
    bool are_readable;                                             // by people, in the text below
    std::string (*data_of)(const std::string& text, char choice);  // empty when the text does not suit
    std::string (*text_of)(const std::string& data, bool has_check);
    char (*choice_of)(const std::string& data);
};

// All that is particular to a symbology. A new one is a row more and its encoder.
struct SymbologyRow {
    Symbology symbology;
    const char* name;  // under which label files keep it
    BarcodeEncoder* encode;
    bool is_circular = false;

    // What it says
    std::string_view characters = "0123456789";
    size_t digits = 0;                  // just so many, without the check digit; 0 = any number of characters
    std::string_view first_digit = {};  // always the same, and not typed
    bool in_pairs = false;              // an even number of digits, the check digit among them
    int complaint = 0;                  // tells the user about another number of them; 0 = a general text
    const StartCharacters* start = nullptr;

    // What proves it read rightly
    char (*check)(std::string_view digits) = nullptr;  // where the number of digits is fixed
    size_t check_characters = 1;
    bool check_is_optional = false;
    bool check_is_usual = true;  // else scanners hand it on as a part of what they read

    // Its narrowest bar at natural size, and how narrow that may become
    double bar_mm = units_to_mm(1), narrowest_mm = least_bar_mm;

    // Where users find it
    int command = 0;                  // that edits it
    const char* help_page = nullptr;  // of its page in the picker; none: it has no page of its own
    bool has_extras = false;          // that page also offers an add-on and several sizes
    int series = 0;                   // see SeriesType
    std::string_view field = {};      // fields of tables whose names begin so hold it
    char field_letter = 0;
};
std::span<const SymbologyRow> bc_symbologies();
const SymbologyRow& bc_row(Symbology symbology);
std::optional<Symbology> bc_find_symbology(std::string_view name);

std::optional<BarSymbol> bc_encode(Symbology symbology, const std::string& data, const BarcodeOptions& options);
