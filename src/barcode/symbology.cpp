#include "barcode/symbology.h"

#include <algorithm>

#include "barcode/check_characters.h"
#include "barcode/series_type.h"
#include "strings_main.h"
#include "ui/command_numbers.h"

// ---- Start characters

// Texts of database fields may bring their own start and stop letter.
static std::string codabar_data(const std::string& text, char letter)
{
    const auto is_end = [](char c) { return c >= 'A' && c <= 'D'; };
    return text.size() > 2 && is_end(text.front()) && is_end(text.back()) ? text : letter + text + letter;
}

static std::string codabar_text(const std::string& data, bool has_check)
{
    return bc_without_ends(data, 1, 1 + has_check);
}

static constexpr StartCharacters codabar_start = {
    "ABCD", 'A', 'A', true, codabar_data, codabar_text, [](const std::string& data) { return data[0]; }};

// The set that was asked for when it has all characters, else set B: the barcode always says what was typed. The
// control codes of set A lie where Windows has the euro sign and quotation marks.
static std::string code128_data(const std::string& text, char set)
{
    if (text.find_first_not_of(code128_characters) != std::string::npos)
        return {};
    if (set == 'C' && bc_is_digits(text) && text.size() % 2 == 0) {
        std::string data(1, code128_start_c);
        for (size_t pair = 0; pair < text.size(); pair += 2)
            data += static_cast<char>((text[pair] - '0') * 10 + text[pair + 1] - '0' + 32);
        return data;
    }
    const bool small_letters = std::any_of(text.begin(), text.end(), [](char c) { return c >= 96; });
    return (set == 'A' && !small_letters ? code128_start_a : code128_start_b) + text;
}

static std::string code128_text(const std::string& data, bool has_check)
{
    const std::string codes = bc_without_ends(data, 1, has_check);
    return data.starts_with(code128_start_c) ? bc_code128_digits(codes) : codes;
}

static char code128_set(const std::string& data)
{
    return data[0] == code128_start_a ? 'A' : data[0] == code128_start_c ? 'C' : 'B';
}

static constexpr StartCharacters code128_start = {"ABC", 'B', 'C', false, code128_data, code128_text, code128_set};

// ---- The table

constexpr double article_bar_mm = 0.33;  // as shops want it; four fifths of it at least

static constexpr SymbologyRow rows[] = {
    {.symbology = Symbology::ean13,
     .name = "EAN 13",
     .encode = bc_encode_ean13,
     .digits = 12,
     .complaint = txt::barcode_ean_13_ist_12_stellig,
     .check = bc_check_modulo10,
     .bar_mm = article_bar_mm,
     .narrowest_mm = 0.8 * article_bar_mm,
     .command = command_ean13,
     .help_page = "EAN_13.htm",
     .has_extras = true,
     .series = series_ean13,
     .field = "EAN13",
     .field_letter = '1'},
    {.symbology = Symbology::ean8,
     .name = "EAN 8",
     .encode = bc_encode_ean8,
     .digits = 7,
     .complaint = txt::barcode_ean_8_ist_7_stellig,
     .check = bc_check_modulo10,
     .bar_mm = article_bar_mm,
     .narrowest_mm = 0.8 * article_bar_mm,
     .command = command_ean8,
     .help_page = "EAN_8.htm",
     .series = series_ean8,
     .field = "EAN8",
     .field_letter = '2'},
    {.symbology = Symbology::code39,
     .name = "CODE 39",
     .encode = bc_encode_code39,
     .characters = code39_characters,
     .check_is_optional = true,
     .check_is_usual = false,
     .command = command_code39,
     .help_page = "Code_39.htm",
     .series = series_code39,
     .field = "CODE39",
     .field_letter = '4'},
    {.symbology = Symbology::code93,
     .name = "CODE 93",
     .encode = bc_encode_code93,
     .characters = code39_characters,
     .check_characters = 2,
     .command = command_code93,
     .help_page = "Code93.htm",
     .series = series_code93,
     .field = "CODE93",
     .field_letter = '5'},
    {.symbology = Symbology::codabar,
     .name = "CODABAR",
     .encode = bc_encode_codabar,
     .characters = codabar_characters.substr(0, 16),
     .start = &codabar_start,
     .check_is_optional = true,
     .check_is_usual = false,
     .command = command_codabar,
     .help_page = "Codabar.htm",
     .series = series_codabar,
     .field = "CODABAR",
     .field_letter = '3'},
    {.symbology = Symbology::code25,
     .name = "CODE 2/5",
     .encode = bc_encode_code25_interleaved,
     .in_pairs = true,
     .complaint = txt::barcode_code_2_5_braucht_eine_gerade,
     .check_is_optional = true,
     .command = command_code25,
     .help_page = "Code2_5.htm",
     .field = "CODE25",
     .field_letter = '6'},
    {.symbology = Symbology::code128,
     .name = "CODE 128",
     .encode = bc_encode_code128,
     .characters = code128_characters,
     .start = &code128_start,
     .command = command_code128,
     .help_page = "Code_128.htm",
     .series = series_code128,
     .field = "CODE128",
     .field_letter = '7'},
    {.symbology = Symbology::upc_a,
     .name = "UPC A",
     .encode = bc_encode_upca,
     .digits = 11,
     .check = bc_check_modulo10,
     .bar_mm = article_bar_mm,
     .narrowest_mm = 0.8 * article_bar_mm,
     .command = command_upc_a,
     .help_page = "UPC_A.htm"},
    {.symbology = Symbology::upc_e,
     .name = "UPC E",
     .encode = bc_encode_upce,
     .digits = 6,
     .first_digit = "0",
     .check = bc_check_upc_e,
     .bar_mm = article_bar_mm,
     .narrowest_mm = 0.8 * article_bar_mm,
     .command = command_upc_e,
     .help_page = "UPC_E.htm"},
    {.symbology = Symbology::code25_industrial,
     .name = "CODE 2/5 i",
     .encode = bc_encode_code25_industrial,
     .in_pairs = true,
     .complaint = txt::barcode_code_2_5_braucht_eine_gerade,
     .check_is_optional = true,
     .command = command_code25},
    {.symbology = Symbology::code25_arc,
     .name = "CODE 2/5 arc",
     .encode = bc_encode_code25_arc,
     .is_circular = true,
     .in_pairs = true,
     .complaint = txt::barcode_code_2_5_braucht_eine_gerade,
     .check_is_optional = true,
     .command = command_code25_arc,
     .series = series_code25_arc},
    {.symbology = Symbology::arc_mixed,
     .name = "CODE 2/5 arc mixed",
     .encode = bc_encode_arc_mixed,
     .is_circular = true,
     .in_pairs = true,
     .complaint = txt::barcode_code_2_5_braucht_eine_gerade,
     .check_is_optional = true,
     .series = series_arc_mixed4},
};
static_assert([] {
    for (size_t i = 0; i < std::size(rows); ++i)
        if (rows[i].symbology != static_cast<Symbology>(i))
            return false;
    return true;
}());

std::span<const SymbologyRow> bc_symbologies() { return rows; }

const SymbologyRow& bc_row(Symbology symbology) { return rows[static_cast<int>(symbology)]; }

std::optional<Symbology> bc_find_symbology(std::string_view name)
{
    const auto row = std::ranges::find(rows, name, &SymbologyRow::name);
    return row == std::end(rows) ? std::nullopt : std::optional(row->symbology);
}

std::optional<BarSymbol> bc_encode(Symbology symbology, const std::string& data, const BarcodeOptions& options)
{
    return data.empty() ? std::nullopt : bc_row(symbology).encode(data, options);
}
