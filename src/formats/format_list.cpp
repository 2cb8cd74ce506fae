#include "formats/format_list.h"

#include <windows.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "formats/format_applier.h"
#include "formats/format_lookup.h"
#include "formats/own_formats.h"
#include "formats/own_measures.h"
#include "formats/product.h"
#include "formats/recent_formats.h"
#include "strings_main.h"
#include "support/text.h"

static constexpr FormatListGroup groups[] = {
    {6, txt::aktenordner_2840, 5, 1, 5},
    {2, txt::aufkleber, 1, 1, 1},
    {4, txt::cd_beschriftung, 3, 4, 3},
    {5, txt::datentraeger, 4, 1, 4},
    {12, txt::sonstige, 13, 2, 13},
    {3, txt::endlospapier, 2, 1, 2},
    {9, txt::karten_schilder, 8, 2, 8},
    {11, txt::photokarten, 10, 2, 10},
    {10, txt::tischkarten, 9, 2, 9},
    {8, txt::umschlaege, 7, 3, 7},
    {7, txt::video_2850, 6, 1, 6},
    {1, txt::visitenkarten, 0, 0, 0},
    {0, txt::eigene_formate_32440, 14, 1, 14},
};
std::span<const FormatListGroup> format_list_groups() { return groups; }

// ---- Rows

std::string fmt_paper_text(int paper_code, double width, double height)
{
    switch (paper_code) {
    case 1:
        return "Letter";
    case 9:
        return height >= 200 ? "DIN A4" : "DIN A5";
    case 11:
        return "DIN A5";
    case -1:
        return "Endlos";
    }
    static constexpr struct {
        double width, height;
        const char* text;
    } sizes[] = {{297, 420, "DIN A3"},
                 {420, 594, "DIN A2"},
                 {594, 841, "DIN A1"},
                 {841, 1189, "DIN A0"},
                 {220, 110, "DIN-lang"}};
    for (const auto& size : sizes)
        if (size.width == width && size.height == height)
            return size.text;
    return "Unbekannt";
}

static std::string folder_name(std::string_view text, bool with_blanks)
{
    std::string name(text.substr(0, text.find_last_not_of(' ') + 1));
    for (char& letter : name)
        if (std::string_view(".&-+/\\*?\"<>|").find(letter) != std::string_view::npos ||
            (letter == ' ' && !with_blanks))
            letter = '_';
    return name;
}

std::string fmt_make_template_subfolder(std::string_view brand, std::string_view second_text)
{
    std::string first = folder_name(brand, true), second = folder_name(second_text, false);
    if (first.empty())
        first = "NN";
    else if (first.back() == '_')
        first.pop_back();
    if (second.empty())
        second = "NA";
    return ("\\" + first + "\\" + second).substr(0, 70);
}

static std::string with_comma(std::string text)
{
    std::ranges::replace(text, '.', ',');
    return text;
}

// As users compare them, who set blanks, hyphens, capitals and decimal points as they like
static std::string compact(std::string text)
{
    std::erase_if(text, [](char letter) { return letter == ' ' || letter == '-'; });
    return upper(with_comma(text));
}

// What people say in place of a word of the descriptions. Rows also serve the names that those above them give.
static constexpr struct {
    std::string_view described, said;
} everyday_words[] = {
    {"Sichtreiter", "Hängeregister"},
    {"Hängeregister", "Hängemappen"},
    {"Ordnerrücken", "Aktenordner"},
    {"Adressetiketten", "Absenderetiketten"},
    {"Versandetiketten", "Paketetiketten"},
    {"Universaletiketten", "Preisetiketten"},
    {"Universaletiketten", "Flaschenetiketten"},
    {"Universaletiketten", "Haushaltsetiketten"},
    {"Typenschild", "Inventar"},
    {"Regalschilder", "Preisschilder"},
    {"Namensetiketten", "Namensschilder"},
    {"Namensschilder", "Besucherausweise"},
    {"Tischkarte", "Platzkarte"},
    {"Glückwunschkarten", "Grußkarten"},
    {"Videoetiketten", "Videokassettenetiketten"},
    {"umschlag", "kuvert"},
    {"Foto", "Photo"},
    {"etiketten", "aufkleber"},
    {"Etiketten", "Aufkleber"},
};

static std::string names_of(const FormatRecord& record)
{
    std::vector<std::string> names = {record.description};
    for (const auto& [described, said] : everyday_words)
        for (size_t i = 0, known = names.size(); i < known; ++i)
            if (const size_t at = names[i].find(described); at != std::string::npos)
                names.push_back(std::string(names[i]).replace(at, described.size(), said));
    std::string all = record.brand + '\n' + record.article_number;
    for (const std::string& name : names)
        all += '\n' + name;
    return all;
}

FormatListItem fmt_make_list_item(const FormatRecord& record, int list_group)
{
    const bool is_own = record.code == own_format_code;
    const std::string names = names_of(record);
    return {record,
            list_group,
            ui_string(groups[list_group].type_text),
            fmt_paper_text(record.paper_code, record.sheet_width, record.sheet_height),
            fmt_make_template_subfolder(record.brand, is_own ? record.article_number : record.extra_text),
            names,
            compact(names)};
}

std::vector<FormatListItem> fmt_list_all_formats()
{
    std::vector<FormatListItem> items;
    for (int group = 0; group <= own_list_group; ++group) {
        const int database_group = groups[group].database_group;
        for (const FormatRecord& record : database_group ? format_group(database_group) : own_formats())
            items.push_back(fmt_make_list_item(record, group));
    }
    return items;
}

std::string FormatListItem::text(int column) const
{
    switch (column) {
    case column_type:
        return type_text;
    case column_width:
        return with_comma(record.width_text);
    case column_height:
        return with_comma(record.height_text);
    case column_label_count:
        return std::to_string(label_count());
    case column_brand:
        return record.brand;
    case column_article_number:
        return record.article_number;
    case column_paper:
        return paper_text;
    case column_description:
        return record.description + (record.is_own() ? fmt_number_behind_name(record) : "");
    case column_code:
        return record.code;
    case column_number:
        return std::to_string(record.number);
    case column_template_subfolder:
        return template_subfolder;
    }
    return "";
}

SheetFormat FormatListItem::sheet_format() const { return fmt_apply_record(record, groups[list_group].group); }

// ---- Filters

template <int Category>
static bool in_category(const FormatRecord& record)
{
    return record.category == Category;
}
template <int First, int Second = First>
static bool has_shape(const FormatRecord& record)
{
    return record.shape_code == First || record.shape_code == Second;
}
static bool is_whole_sheet(const FormatRecord& record)
{
    return record.columns * record.rows + record.extra_labels == 1 && record.label_width == 210 &&
           record.label_height == 297;
}
template <InLists Kind>
static bool is_known_as(const FormatRecord& record)
{
    return fmt_product(record.code).in_lists == Kind;
}
static bool is_combined(const FormatRecord& record) { return record.extra_labels != 0; }

static constexpr FormatType types[] = {
    {txt::aktenordner_2840, in_category<5>},
    {txt::aufkleber, in_category<1>},
    {txt::cd_beschriftung, in_category<3>},
    {txt::cd_labels, has_shape<shape_ring>},
    {txt::cd_visitenkarten, has_shape<shape_round_in_square>},
    {txt::datentraeger, in_category<4>},
    {txt::sonstige, is_whole_sheet},
    {txt::endlospapier, in_category<2>},
    {txt::plastikkarten, is_known_as<InLists::plastic_card>},
    {txt::photokarten, in_category<10>},
    {txt::runde_etiketten_4960, has_shape<shape_ring, shape_round>},
    {txt::tischkarten, in_category<9>},
    {txt::umschlaege, in_category<7>},
    {txt::video_2850, in_category<6>},
    {txt::visitenkarten, in_category<0>},
};
static constexpr FormatType special_types[] = {{txt::din_formate, is_known_as<InLists::DIN>},
                                               {txt::kombiformate, is_combined},
                                               {txt::eigene_formate_32440, in_category<category_own>}};
std::span<const FormatType> format_types() { return types; }
std::span<const FormatType> special_format_types() { return special_types; }

static constexpr const char* brands[] = {"Abiszet",     "AC-Concept", "agipa",      "ALFAC",      "Arti",
                                         "Arto",        "Artoz",      "Avery",      "BASF",       "B&S",
                                         "boeder",      "BT-Label",   "CANSON",     "CD-Booklet", "CD-Easy-Sticker",
                                         "CD-Inlet",    "CD-Label",   "Centra",     "Classic",    "CRAYON",
                                         "Crystal",     "DataB.",     "DATALINE",   "Dec",        "DecoTeC",
                                         "Devauzet",    "DURABLE",    "ELBA",       "ENDISCH",    "EPSON",
                                         "ERO",         "ETTIKETTI",  "Eurodisk",   "FALKEN",     "folex",
                                         "FUJIFILM",    "GRIZZLY",    "HARNOK",     "Herma",      "Herlitz",
                                         "HP",          "I.M.",       "Idento",     "IM-PRESS",   "Jac",
                                         "Kalisto",     "KDG",        "Kodak",      "KRONENBERG", "LaserWare",
                                         "LeLabel",     "LEYBOLD",    "MAXI",       "May+Spies",  "MC",
                                         "millenium",   "METO",       "MMORE",      "Mod.",       "Multi",
                                         "Neato",       "Nierle",     "office",     "on-t.o.p",   "Peka",
                                         "Photolux",    "PPD",        "PressIT",    "PrintFIT",   "Prints.",
                                         "PROMAXX",     "PWA",        "Rank-Xerox", "REGULUS",    "RHEIN-MAIN",
                                         "ROTEX",       "Röss.",      "Sauder",     "ScanMos",    "Schleicher&Schuell",
                                         "sensitisers", "sigel",      "Standard",   "TRAXDATA",   "Umschlag",
                                         "UNICORN",     "VELOFLEX",   "Voba",       "Z-Label",    "Ziegler",
                                         "Zweckform"};
std::span<const char* const> format_brands() { return brands; }

FormatFilter fmt_brand_filter(const std::string& brand)
{
    constexpr size_t compared = 11;  // longer names are cut in some records
    return [start = brand.substr(0, compared)](const FormatListItem& item) {
        return std::string_view(item.record.brand).substr(0, compared) == start;
    };
}

FormatFilter fmt_recent_filter()
{
    return [recent = fmt_load_recent_formats()](const FormatListItem& item) {
        const std::string key = fmt_settings_key(item.record.code, item.record.name);
        return std::find(recent.begin(), recent.end(), key) != recent.end();
    };
}

// ---- Searching

static bool is_digit(char letter) { return letter >= '0' && letter <= '9'; }

// Its words and numbers: "L7651-25" has three, "A4" is one.
static std::vector<std::string> pieces_of(const std::string& term)
{
    std::vector<std::string> pieces;
    char before = ' ';
    for (size_t i = 0; i < term.size(); before = term[i++]) {
        const bool is_number = is_digit(term[i]);
        if (!is_number && !IsCharAlphaA(term[i]))
            continue;
        const bool is_long_number = is_number && i + 1 < term.size() && is_digit(term[i + 1]);
        if (is_digit(before) ? !is_number : !IsCharAlphaA(before) || is_long_number)
            pieces.emplace_back();
        pieces.back() += term[i];
    }
    return pieces;
}

// 38 is not found in 138.
static bool holds_piece(const std::string& names, const std::string& piece)
{
    if (!is_digit(piece[0]))
        return contains_ignoring_case(names, piece);
    for (size_t at = names.find(piece); at != std::string::npos; at = names.find(piece, at + 1))
        if (at == 0 || !is_digit(names[at - 1]))
            return true;
    return false;
}

static FormatFilter with_name_like(const std::string& term)
{
    return [typed = compact(term)](const FormatListItem& item) {
        return item.compact_names.find(typed) != std::string::npos;
    };
}

// For "64 x 34", "63,5x33,9 mm" or "64*34": either side may come first.
static FormatFilter with_size_like(std::string term, double tolerance_mm)
{
    double first = 0, second = 0;
    int end = 0;
    std::ranges::replace(term, ',', '.');
    const bool is_size = sscanf(term.c_str(), "%lf %*[mM xX*×] %lf %n", &first, &second, &end) == 2 &&
                         (term.substr(end).empty() || equal_ignoring_case(term.substr(end), "mm"));
    const auto is_near = [=](double measured, double size) { return std::abs(measured - size) <= tolerance_mm; };
    return [=](const FormatListItem& item) {
        const double width = item.record.label_width, height = item.record.label_height;
        return is_size && ((is_near(first, width) && is_near(second, height)) ||
                           (is_near(first, height) && is_near(second, width)));
    };
}

// By its size, as a ruler tells it or about so, else as it is typed, else all its pieces in any order, else its article
// number alone, else without the last words, such as "quer", which are no numbers.
static std::vector<FormatFilter> searches_for_name(std::string term)
{
    constexpr size_t article_digits = 4;  // measures have fewer
    const std::vector<std::string> pieces = pieces_of(term);
    std::vector<FormatFilter> searches = {
        with_size_like(term, 0.5), with_size_like(term, 1), with_name_like(term), [pieces](const FormatListItem& item) {
            return !pieces.empty() && std::ranges::all_of(pieces, [&](const std::string& piece) {
                return holds_piece(item.names, piece);
            });
        }};
    for (const std::string& piece : pieces)
        if (is_digit(piece[0]) && piece.size() >= article_digits)
            searches.push_back(
                [piece](const FormatListItem& item) { return holds_piece(item.record.article_number, piece); });
    for (size_t blank;
         (blank = term.rfind(' ')) != std::string::npos && std::ranges::none_of(term.substr(blank), is_digit);)
        searches.push_back(with_name_like(term = trimmed(term.substr(0, blank))));
    return searches;
}

std::vector<FormatFilter> fmt_searches(int column, const std::string& term)
{
    if (column == column_brand || column == column_article_number || column == column_description)
        return searches_for_name(term);
    if (column == column_label_count)
        return {[count = atoi(term.c_str())](const FormatListItem& item) { return count == item.label_count(); }};
    return {[column, start = with_comma(term)](const FormatListItem& item) {
        return equal_ignoring_case(trimmed(item.text(column)).substr(0, start.size()), start);
    }};
}

// ---- Order

namespace {
struct SortKey {
    double number = 0, next_number = 0;
    std::string text = {};
    auto operator<=>(const SortKey&) const = default;
};

// Bytes that compare as the user's country sorts the texts
std::string text_key(const std::string& text)
{
    constexpr DWORD flags = LCMAP_SORTKEY | NORM_IGNORECASE;
    const int length = static_cast<int>(text.size());
    std::string key(text.size() * 8 + 32, '\0');
    key.resize(std::max(
        LCMapStringA(LOCALE_USER_DEFAULT, flags, text.data(), length, key.data(), static_cast<int>(key.size())), 0));
    return key;
}

SortKey sort_key(const FormatListItem& item, int column)
{
    const std::string text = item.text(column);
    switch (column) {
    case column_number:  // keeps the order
        return {};
    case column_label_count:
        return {.number = static_cast<double>(item.label_count())};
    case column_width:
    case column_height:
        return {decimal_value(text), decimal_value(item.text(column == column_width ? column_height : column_width))};
    }
    return {.text = text.empty() ? text : text_key(text)};
}
}  // namespace

void fmt_sort_rows(std::vector<int>& rows, const std::vector<FormatListItem>& items, int column, bool descending)
{
    std::vector<std::pair<SortKey, int>> keyed;
    keyed.reserve(rows.size());
    for (const int row : rows)
        keyed.emplace_back(sort_key(items[row], column), row);
    std::stable_sort(keyed.begin(), keyed.end(), [descending](const auto& a, const auto& b) {
        return descending ? b.first < a.first : a.first < b.first;
    });
    std::transform(keyed.begin(), keyed.end(), rows.begin(), [](const auto& pair) { return pair.second; });
}
