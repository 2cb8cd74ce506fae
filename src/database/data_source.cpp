#include "database/data_source.h"

#include <algorithm>
#include <map>
#include <utility>

#include "barcode/special_fields.h"
#include "kits/imaging/picture_file.h"
#include "kits/tables/excel_workbook.h"
#include "kits/tables/odbc_tables.h"
#include "strings_main.h"
#include "support/file_stamp.h"
#include "support/files.h"
#include "support/foreign_text.h"
#include "support/message.h"
#include "support/text.h"
#include "ui/choosers.h"
#include "ui/file_errors.h"

static constexpr SourceKind source_kinds[] = {
    {"dBase III (*.dbf)", "*.dbf"},      {"dBase IV (*.dbf)", "*.dbf"},
    {"dBase 5 (*.dbf)", "*.dbf"},        {"Clipper (*.dbf)", "*.dbf"},
    {"FoxPro (*.dbf)", "*.dbf"},         {"FoxBASE (*.dbf)", "*.dbf"},
    {"Access (*.mdb)", "*.mdb;*.accdb"}, {"Excel 8.0 (*.xls)", "*.xls;*.xlsx;*.csv;*.txt;*.ods"},
    {"Excel 5.0 (*.xls)", "*.xls"},      {"Excel 4.0 (*.xls)", "*.xls"},
    {"Excel 3.0 (*.xls)", "*.xls"},      {"Paradox 3.x (*.db)", "*.db"},
    {"Paradox 4.x (*.db)", "*.db"},      {"Paradox 5.x (*.db)", "*.db"},
    {"Btrieve (*.ddf)", "*.ddf"},        {"Lotus 1-2-3 (*.wk1)", "*.wk1"},
    {"Lotus 1-2-3 (*.wk3)", "*.wk3"},    {"Lotus 1-2-3 (*.wk4)", "*.wk4"}};
std::span<const SourceKind> dbs_source_kinds() { return source_kinds; }

bool dbs_is_dbase(const DatabaseLink& link) { return link.source_kind <= last_dbase_kind; }

bool dbs_check_dbase(HWND owner, const DatabaseLink& link)
{
    if (!dbs_is_dbase(link))
        ui_message(owner, txt::diese_funktion_gilt_nur_fuer_dbase, txt::hinweis, MB_OK | MB_ICONSTOP);
    return dbs_is_dbase(link);
}

// Labels from before rows were counted have neither this flag nor a row.
constexpr int without_heading = 0x4000, row_shift = 8, place_bits = 0xFF;

int16_t dbs_pick_table(int place, int heading_row)
{
    const int heading = heading_row == 0 ? without_heading : heading_row << row_shift;
    return static_cast<int16_t>((place & place_bits) | heading);
}

int dbs_heading_row(const DatabaseLink& link)
{
    return link.table_pick & without_heading ? 0 : std::max(link.table_pick >> row_shift & last_heading_row, 1);
}

bool dbs_is_same_table(const DatabaseLink& a, const DatabaseLink& b)
{
    return equal_ignoring_case(a.path, b.path) && a.table == b.table && dbs_heading_row(a) == dbs_heading_row(b);
}

// Spreadsheets take the postcodes of an export for amounts and drop a 0 in front. Where one still has it, those of four
// digits are from abroad; where all have four, the user may live there.
static void tell_short_postcodes(HWND owner, const TableRows& table)
{
    constexpr GEOID germany = 94;
    const bool has_long_ones = GetUserGeoID(GEOCLASS_NATION) == germany;
    for (size_t column = 0; column < table.fields.size(); ++column) {
        const std::string& name = table.fields[column];
        if (!contains_ignoring_case(name, "PLZ") && !contains_ignoring_case(name, "Postleitzahl"))
            continue;
        std::string short_one;
        bool some_are_whole = has_long_ones, some_begin_with_0 = false;
        for (const std::vector<std::string>& record : table.records) {
            const std::string& code = record[column];
            if (code.empty() || code.find_first_not_of("0123456789") != std::string::npos)
                continue;
            if (code.size() == 4 && short_one.empty())
                short_one = code;
            some_are_whole |= code.size() == 5;
            some_begin_with_0 |= code[0] == '0';
        }
        if (!short_one.empty() && some_are_whole && !some_begin_with_0)
            ui_message(owner, fill_in(txt::postleitzahlen_ohne_null, {short_one, name}));
    }
}

std::string dbs_present_table(const DatabaseLink& link)
{
    const auto tables = Tablora_gettabelle(link.path);
    return tables.size() == 1 ? tables[0] : link.table;
}

struct KeptRows {
    DatabaseLink link;
    FileStamp stamp;
    std::shared_ptr<const TableRows> rows;
};
std::shared_ptr<const TableRows> dbs_read_table(const DatabaseLink& link)
{
    if (dbs_is_dbase(link))
        return dbf_get_rows(link.path);
    static KeptRows last;
    const auto stamp = read_file_stamp(link.path);
    if (!stamp)
        return nullptr;
    if (last.rows && last.link == link && last.stamp == *stamp)
        return last.rows;
    auto rows = Tablora_GetDB(link.path, link.table, dbs_heading_row(link));
    if (!rows)
        rows = Tablora_GetDB(link.path, dbs_present_table(link), dbs_heading_row(link));
    if (!rows)
        return nullptr;
    last = {link, *stamp, std::make_shared<const TableRows>(std::move(*rows))};
    return last.rows;
}

void dbs_tell_shortcomings(HWND owner, const DatabaseLink& link)
{
    const auto table = dbs_read_table(link);
    static std::weak_ptr<const TableRows> last_told;
    if (!table || last_told.lock() == table)
        return;
    last_told = table;
    static std::map<std::string, std::wstring> told;  // by table: its people stay the same when it is sorted
    const std::wstring before = std::exchange(told[link.path], table->missing_characters);
    if (!std::ranges::is_permutation(before, table->missing_characters))
        tell_missing_characters(owner, table->missing_characters);
    if (table->missing_results > 0)
        ui_message(owner, fill_in(txt::formeln_ohne_ergebnis, {std::to_string(table->missing_results)}));
    if (table->hidden > 0)
        ui_message(owner, fill_in(txt::zeilen_sind_ausgeblendet, {std::to_string(table->hidden)}));
    if (!dbs_is_dbase(link))
        tell_short_postcodes(owner, *table);
}

void dbs_tell_unreadable(HWND owner, const std::string& path)
{
    if (!read_file(path))
        return ui_tell_load_error(owner, path, ui_string(txt::eine_andere_tabelle_waehlen));
    const std::string driver = odbc_missing_driver(path);
    if (excel_is_protected(path))
        ui_message(owner, txt::datei_hat_ein_kennwort);
    else if (ui_is_of_kind(path, source_kinds[excel8_kind - 1].pattern))
        ui_message(owner, txt::bitte_speichern_sie_die_datei);
    else if (!driver.empty())
        ui_message(owner, fill_in(txt::fuer_diese_datei_braucht_windows, {driver}));
    else
        ui_message(owner, txt::diese_datenbank_laesst_sich_nicht);
}

void dbs_tell_empty(HWND owner, const std::string& path)
{
    ui_error(owner, ui_string(txt::diese_datenbank_enthaelt_noch_keine) + "\n" + path);
}

bool dbs_names_picture(const std::string& value)
{
    static const auto kinds = readable_picture_kinds();  // asked of each value of a column
    return std::ranges::any_of(kinds, [&](const PictureFileKind& kind) { return ui_is_of_kind(value, kind.patterns); });
}

// A column may be called "Bildungsgang" or "Bildschirm" as well as "Bilddatei": then its values tell what it shows.
static bool is_a_word_for_texts(const DatabaseLink& link, size_t column)
{
    const std::string& name = link.fields[column].name;
    const size_t end = picture_field.name.size();
    if (!dbs_is_picture_field(name) || name.size() <= end || !IsCharAlphaA(name[end]))
        return false;
    const auto table = dbs_read_table(link);
    const auto value = [=](const std::vector<std::string>& record) { return record.at(column); };
    return table && std::ranges::none_of(table->records, dbs_names_picture, value) &&
           !std::ranges::all_of(table->records, &std::string::empty, value);
}

void dbs_read_fields(DatabaseLink& link)
{
    link.fields.clear();
    if (link.path.empty())
        return;
    if (dbs_is_dbase(link))
        for (const DbFieldEntry& field : dbf_get_fields(link.path))
            link.fields.push_back({field.name, field.type, field.length, field.decimals});
    else
        for (const std::string& name : dbs_field_names(link))
            link.fields.push_back({name});
    for (size_t column = 0; column < link.fields.size(); ++column)
        if (is_a_word_for_texts(link, column))
            link.fields[column].name.clear();
}

std::vector<std::string> dbs_field_names(const DatabaseLink& link)
{
    std::vector<std::string> names;
    if (!dbs_is_dbase(link)) {
        const auto table = dbs_read_table(link);
        return table ? table->fields : names;
    }
    for (const DbFieldEntry& field : dbf_get_fields(link.path))
        names.push_back(field.name);
    return names;
}
