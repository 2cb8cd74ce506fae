#include "kits/dbase/dbase_table.h"

#include <windows.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <new>

#include "kits/dbase/code_page.h"
#include "kits/dbase/column_names.h"
#include "support/clock.h"
#include "support/files.h"
#include "support/german.h"
#include "support/known_digits.h"
#include "support/paths.h"
#include "support/text.h"

// Places in the first 32 bytes of the file.
constexpr size_t at_date = 1, at_count = 4, at_record_size = 10, at_encrypted = 15, at_index = 28, at_language = 29;
constexpr size_t header_start = 32, description_size = 32;
constexpr uint8_t end_of_fields = 0x0D, end_of_file = 0x1A, deleted = '*', windows_language = 0x03;
constexpr char notes_type = '0';

// ---- Reading

static DbaseField read_field(std::span<const uint8_t> description, size_t offset)
{
    DbaseField field;
    std::copy(description.begin(), description.end(), field.description.begin());
    ByteReader in(description);
    field.name = trimmed(in.fixed_text(11));
    field.type = static_cast<char>(in.u8());
    in.skip(4);
    field.length = in.u8();
    field.decimals = in.u8();
    if (field.type == 'C') {  // Clipper and FoxPro have longer texts
        field.length += 256 * field.decimals;
        field.decimals = 0;
    }
    field.offset = offset;
    return field;
}

// FoxPro numbers its notes as the fields stand: whether a text fills its field, and whether there is a value at all.
static void number_notes(DbaseTable& table)
{
    constexpr size_t at_flags = 18;
    constexpr uint8_t may_be_missing = 2;
    int bit = 0;
    for (DbaseField& field : table.fields) {
        if (field.type == 'V' || field.type == 'Q')
            field.length_bit = bit++;
        if (field.description[at_flags] & may_be_missing)
            field.null_bit = bit++;
    }
}

static void read_memo(const std::string& path, DbaseTable& table)
{
    if (std::none_of(table.fields.begin(), table.fields.end(), [](const DbaseField& f) { return f.type == 'M'; }))
        return;
    auto memo = read_file(app_set_extension(path, ".dbt"));
    if (!memo) {
        memo = read_file(app_set_extension(path, ".fpt"));
        table.foxpro_memo = true;
    }
    table.memo = memo.value_or(Bytes());
}

static bool holds(const DbaseTable& table, int record, int field)
{
    return record >= 1 && record <= table.record_count() && field >= 0 && field < static_cast<int>(table.fields.size());
}

// The text of a memo by the number of its block. Each program has its own way to say where it ends.
static std::string memo_text(const DbaseTable& table, uint32_t block)
{
    const auto high_first = [](std::span<const uint8_t> b) {
        return b.size() < 4 ? 0u : b[0] << 24 | b[1] << 16 | b[2] << 8 | b[3];
    };
    ByteReader in(table.memo);
    if (block == 0 || in.left() < 512)
        return {};
    if (table.foxpro_memo) {
        const size_t block_size = std::max(table.memo[6] << 8 | table.memo[7], 1);
        in.seek(block * block_size + 4);
        const uint32_t length = high_first(in.bytes(4));
        return in.text(std::min<size_t>(length, in.left()));
    }
    in.seek(20);
    const size_t told_size = in.u16();
    const bool dbase4 = (table.header[0] & 0x8F) == 0x8B || (table.header[0] & 7) == 4;
    in.seek(block * (dbase4 && told_size ? told_size : 512));
    if (dbase4) {
        in.skip(4);
        const uint32_t with_start = in.u32();
        return with_start < 8 ? "" : in.text(std::min<size_t>(with_start - 8, in.left()));
    }
    const auto rest = in.bytes(in.left());  // perhaps much more than this text
    return std::string(rest.begin(), std::find(rest.begin(), rest.end(), end_of_file));
}

// Where dBase's editor broke a line to show it, nobody typed a new one.
static std::string without_soft_breaks(std::string text)
{
    for (size_t at = 0; (at = text.find("\x8D\n", at)) != std::string::npos;)
        text.erase(at, 2);
    return text;
}

static size_t place_of(const DbaseTable& table, int record, const DbaseField& field)
{
    return table.records[record - 1] * table.record_size + field.offset;
}

static bool is_noted(const DbaseTable& table, int record, int bit)
{
    return bit >= 0 && bit < 8 * table.notes->length &&
           table.data[place_of(table, record, *table.notes) + bit / 8] >> bit % 8 & 1;
}

template <class Value>
static Value value_at(const DbaseTable& table, size_t place)
{
    Value value;
    memcpy(&value, &table.data[place], sizeof value);
    return value;
}

static std::string with_comma(std::string number)
{
    std::replace(number.begin(), number.end(), '.', ',');
    return number;
}

// Cents, and smaller parts where there are any
static std::string currency_text(int64_t ten_thousandths)
{
    char text[32];
    snprintf(text, sizeof text, "%s%lld.%04lld", ten_thousandths < 0 ? "-" : "", std::abs(ten_thousandths / 10000),
             std::abs(ten_thousandths % 10000));
    const std::string_view all = text;
    return std::string(all.substr(0, all.size() - (all.ends_with("00") ? 2 : all.ends_with('0') ? 1 : 0)));
}

// A day is counted as astronomers do; at midnight the day alone is meant.
static std::string moment_text(int32_t day, int32_t milliseconds)
{
    constexpr int day_of_1970 = 2440588;
    if (day <= 0)
        return {};
    const std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(day - day_of_1970))};
    const int seconds = (milliseconds + 500) / 1000;
    char text[64];
    const int size = snprintf(text, sizeof text, "%02u.%02u.%04d", static_cast<unsigned>(date.day()),
                              static_cast<unsigned>(date.month()), static_cast<int>(date.year()));
    if (seconds > 0)
        snprintf(text + size, sizeof text - size, " %02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
    return text;
}

// Numbers and times that FoxPro holds as the computer does; nothing for other fields
static std::optional<std::string> binary_text(const DbaseTable& table, const DbaseField& field, size_t place)
{
    char text[400];
    if (field.type == 'I' && field.length == 4)
        return std::to_string(value_at<int32_t>(table, place));
    if (field.length != 8)
        return std::nullopt;
    switch (field.type) {
    case 'Y':
        return with_comma(currency_text(value_at<int64_t>(table, place)));
    case 'B': {
        const double value = value_at<double>(table, place);
        snprintf(text, sizeof text, field.decimals ? "%.*f" : "%.*g",
                 field.decimals ? std::min(field.decimals, usual_digits) : known_digits(value), value);
        return with_comma(text);
    }
    case 'T':
        return moment_text(value_at<int32_t>(table, place), value_at<int32_t>(table, place + 4));
    }
    return std::nullopt;
}

// Of texts and memos, in the characters of the table; nothing for other fields
static std::optional<std::string> text_bytes(const DbaseTable& table, int record, const DbaseField& field)
{
    const size_t place = place_of(table, record, field);
    ByteReader in(table.data);
    in.seek(place);
    std::string text = in.fixed_text(field.length);
    switch (field.type) {
    case 'M':
        text = without_soft_breaks(memo_text(
            table, field.length == 4 ? value_at<uint32_t>(table, place) : strtoul(text.c_str(), nullptr, 10)));
        break;
    case 'V':
        if (is_noted(table, record, field.length_bit))
            text.resize(std::min<size_t>(table.data[place + field.length - 1], text.size()));
        break;
    case 'C':
    case 'L':
        break;
    default:
        return std::nullopt;  // also pictures and what else only their own programs read
    }
    text.erase(std::find(text.begin(), text.end(), '\0'), text.end());
    text.erase(text.find_last_not_of(' ') + 1);
    return text;
}

static std::string truth_text(const std::string& letter)
{
    if (letter.empty() || letter == "?")  // neither yes nor no
        return "";
    return strchr("TtYyJj", letter[0]) ? "Ja" : "Nein";
}

std::string dbase_text(const DbaseTable& table, int record, int field)
{
    if (!holds(table, record, field))
        return {};
    const DbaseField& description = table.fields[field];
    const size_t place = place_of(table, record, description);
    if (is_noted(table, record, description.null_bit))
        return {};
    if (const auto text = binary_text(table, description, place))
        return *text;
    if (const auto text = text_bytes(table, record, description))
        return description.type == 'L' ? truth_text(*text) : dbase_decoded(*text, table.code_page);
    ByteReader in(table.data);
    in.seek(place);
    const std::string text = trimmed(in.fixed_text(description.length));
    switch (description.type) {
    case 'N':
    case 'F':
        return text.starts_with('*') ? "" : with_comma(text);  // stars: it had no room or never had a value
    case 'D':
        return text.size() == 8 ? text.substr(6) + "." + text.substr(4, 2) + "." + text.substr(0, 4) : text;
    }
    return {};
}

static bool has_other_letters(std::string_view text)
{
    return std::ranges::any_of(text, [](char letter) { return static_cast<uint8_t>(letter) >= 0x80; });
}

static void find_code_page(DbaseTable& table)
{
    std::vector<std::string> texts;
    const auto add = [&](const std::string& text) {
        if (has_other_letters(text))
            texts.push_back(text);
    };
    for (const DbaseField& field : table.fields) {
        add(field.name);
        if (!strchr("CVM", field.type))
            continue;
        for (int record = 1; record <= table.record_count(); record++)
            add(text_bytes(table, record, field).value_or(""));
    }
    table.code_page = dbase_code_page(table.header[at_language], texts);
    std::vector<std::string> names;
    for (const DbaseField& field : table.fields)
        names.push_back(dbase_decoded(field.name, table.code_page));
    tidy_column_names(names);
    for (size_t field = 0; field < names.size(); field++)
        table.fields[field].name = names[field];
}

std::optional<DbaseTable> read_dbase_table(const std::string& path)
try {
    const auto file = read_file(path);
    if (!file)
        return std::nullopt;
    ByteReader in(*file);
    DbaseTable table;
    const auto header = in.bytes(header_start);
    if (header.empty())
        return std::nullopt;
    table.header.assign(header.begin(), header.end());
    in.seek(at_count);
    const uint32_t told_count = in.u32();
    const size_t header_size = in.u16();
    table.record_size = in.u16();
    const bool is_foxpro = header[0] >= 0x30 && header[0] <= 0x32;
    const bool is_dbase2 = (header[0] & 7) == 2 && !is_foxpro, may_be_dbase7 = (header[0] & 7) == 4;
    if (is_dbase2 || header[at_encrypted] || header_size <= header_start || header_size > file->size() ||
        table.record_size < 2)
        return std::nullopt;

    in.seek(header_start);
    size_t offset = 1;  // after the mark of deleted records
    while (in.position() < header_size && (*file)[in.position()] != end_of_fields) {
        const auto description = in.bytes(description_size);
        if (description.empty() || in.position() > header_size)
            return std::nullopt;
        const DbaseField field = read_field(description, offset);
        offset += field.length;
        if (is_foxpro && field.type == notes_type)
            table.notes = field;
        else
            table.fields.push_back(field);
    }
    if (table.notes)
        number_notes(table);
    if (table.fields.empty() || offset > table.record_size || (may_be_dbase7 && offset < table.record_size))
        return std::nullopt;
    const auto rest = in.bytes(header_size - in.position());
    table.header_end.assign(rest.begin(), rest.end());

    const size_t count = std::min<size_t>(told_count, in.left() / table.record_size);
    table.lost_records = static_cast<int>(std::min<size_t>(told_count - count, INT32_MAX));
    const auto data = in.bytes(count * table.record_size);
    table.data.assign(data.begin(), data.end());
    const auto file_end = in.bytes(table.lost_records ? 0 : in.left());
    table.file_end.assign(file_end.begin(), file_end.end());
    for (size_t record = 0; record < count; record++)
        if (table.data[record * table.record_size] != deleted)
            table.records.push_back(static_cast<uint32_t>(record));
    read_memo(path, table);
    find_code_page(table);
    return table;
} catch (const std::bad_alloc&) {  // told like a damaged file
    return std::nullopt;
}

int find_dbase_field(const DbaseTable& table, const std::string& name)
{
    for (size_t field = 0; field < table.fields.size(); field++)
        if (equal_ignoring_case(table.fields[field].name, name))
            return static_cast<int>(field);
    return -1;
}

// ---- Writing

bool write_dbase_table(const std::string& path, const DbaseTable& table)
{
    ByteWriter out;
    const size_t descriptions = table.fields.size() + table.notes.has_value();
    out.bytes(std::span(table.header).first(at_count));
    out.u32(static_cast<uint32_t>(table.data.size() / table.record_size));
    out.u16(static_cast<uint16_t>(header_start + descriptions * description_size + table.header_end.size()));
    out.u16(static_cast<uint16_t>(table.record_size));
    out.bytes(std::span(table.header).subspan(at_record_size + 2));
    for (const DbaseField& field : table.fields)
        out.bytes(field.description);
    if (table.notes)
        out.bytes(table.notes->description);
    out.bytes(table.header_end);
    out.bytes(table.data);
    out.bytes(table.file_end);
    return write_file(path, out.result());
}

// Other records or fields than before
static void note_change(DbaseTable& table)
{
    const SYSTEMTIME today = local_time();
    table.header[at_date] = static_cast<uint8_t>(today.wYear - 1900);
    table.header[at_date + 1] = static_cast<uint8_t>(today.wMonth);
    table.header[at_date + 2] = static_cast<uint8_t>(today.wDay);
}

// A number as the field holds it: right-aligned, all its decimals written.
static std::optional<std::string> number_for(const DbaseField& field, std::string text)
{
    text = trimmed(text);
    const bool has_comma = text.find(',') != std::string::npos;
    if (has_comma && text.rfind('.') < text.find(','))
        std::erase(text, '.');  // which group the digits then
    std::replace(text.begin(), text.end(), ',', '.');
    const size_t point = std::min(text.find('.'), text.size());
    const std::string whole = text.substr(0, point);
    std::string decimals = text.substr(std::min(point + 1, text.size()));
    while (has_comma && static_cast<int>(decimals.size()) > field.decimals && decimals.ends_with('0'))
        decimals.pop_back();  // "12,50" fits where one decimal does
    const size_t sign = !whole.empty() && (whole[0] == '-' || whole[0] == '+');
    const std::string digits = whole.substr(sign) + decimals;
    if (text.empty())
        return std::string(field.length, ' ');
    if (digits.empty() || digits.find_first_not_of("0123456789") != std::string::npos ||
        static_cast<int>(decimals.size()) > field.decimals)
        return std::nullopt;
    decimals.resize(field.decimals, '0');
    text = field.decimals ? whole + "." + decimals : whole;
    if (static_cast<int>(text.size()) > field.length)
        return std::nullopt;
    return std::string(field.length - text.size(), ' ') + text;
}

static std::optional<std::string> date_for(const std::string& text)
{
    unsigned day, month;
    int year, end = 0;
    if (trimmed(text).empty())
        return std::string(8, ' ');
    constexpr int first_with_four_digits = 1000;  // nobody means the year 202
    if (sscanf(text.c_str(), "%2u.%2u.%4d%n", &day, &month, &year, &end) != 3 || end != static_cast<int>(text.size()))
        return std::nullopt;
    if (text.size() - 1 - text.find_last_not_of("0123456789") == 2)
        year = year_of_two_digits(year);
    if (year < first_with_four_digits ||
        !(std::chrono::year(year) / std::chrono::month(month) / std::chrono::day(day)).ok())
        return std::nullopt;
    char date[32];
    snprintf(date, sizeof date, "%04d%02u%02u", year, month, day);
    return date;
}

static std::optional<std::string> bytes_for(const DbaseTable& table, const DbaseField& field, const std::string& text)
{
    std::optional<std::string> bytes;
    switch (field.type) {
    case 'C':
        bytes = dbase_encoded(text, table.code_page);
        break;
    case 'N':
    case 'F':
        bytes = number_for(field, text);
        break;
    case 'D':
        bytes = date_for(text);
        break;
    case 'L':
        if (equal_ignoring_case(text, "ja") || equal_ignoring_case(text, "nein"))
            bytes = truth_text(text) == "Ja" ? "T" : "F";
        else if (text.size() <= 1 && strchr("TtFfYyNnJj?", text[0]))
            bytes = text;
        break;
    }
    if (!bytes || static_cast<int>(bytes->size()) > field.length)
        return std::nullopt;
    bytes->resize(field.length, ' ');
    return bytes;
}

bool dbase_field_takes(const DbaseTable& table, int field, const std::string& text)
{
    return field >= 0 && field < static_cast<int>(table.fields.size()) &&
           bytes_for(table, table.fields[field], text).has_value();
}

bool put_dbase_text(DbaseTable& table, int record, int field, const std::string& text)
{
    if (!holds(table, record, field))
        return false;
    if (dbase_text(table, record, field) == text)
        return true;
    const DbaseField& description = table.fields[field];
    const auto bytes = bytes_for(table, description, text);
    if (!bytes)
        return false;
    std::copy(bytes->begin(), bytes->end(), table.data.begin() + place_of(table, record, description));
    if (table.code_page == 1252 && !table.header[at_language])  // as its umlauts told, and the last one may be gone
        table.header[at_language] = windows_language;
    if (const int bit = description.null_bit; is_noted(table, record, bit))
        table.data[place_of(table, record, *table.notes) + bit / 8] ^= 1 << bit % 8;
    return true;
}

// FoxPro holds numbers, times and the places of memos in binary too. There blanks would be a value.
static bool is_binary(const DbaseField& field)
{
    constexpr int memo_digits = 10;
    return !strchr("CNFDL", field.type) && field.length != memo_digits;
}

void append_dbase_record(DbaseTable& table)
{
    const size_t start = table.data.size();
    table.records.push_back(static_cast<uint32_t>(start / table.record_size));
    table.data.resize(start + table.record_size, ' ');
    const auto clear = [&](const DbaseField& field) {
        std::fill_n(table.data.begin() + start + field.offset, field.length, uint8_t{0});
    };
    for (const DbaseField& field : table.fields)
        if (is_binary(field))
            clear(field);
    if (table.notes)
        clear(*table.notes);
    note_change(table);
}

bool delete_dbase_record(DbaseTable& table, int record)
{
    if (!holds(table, record, 0))
        return false;
    table.data[table.records[record - 1] * table.record_size] = deleted;
    table.records.erase(table.records.begin() + record - 1);
    note_change(table);
    return true;
}

// Gives every record another layout: its first bytes, then some new ones, then the rest from a further place on.
static void rebuild_records(DbaseTable& table, size_t first, size_t added, size_t rest_from)
{
    Bytes data;
    const size_t old_size = table.record_size;
    table.record_size = first + added + old_size - rest_from;
    data.reserve(table.data.size() / old_size * table.record_size);
    for (auto record = table.data.begin(); record != table.data.end(); record += old_size) {
        data.insert(data.end(), record, record + first);
        data.insert(data.end(), added, ' ');
        data.insert(data.end(), record + rest_from, record + old_size);
    }
    table.data = std::move(data);
}

// FoxPro keeps the offset in the file.
static void set_offset(DbaseField& field, size_t offset)
{
    field.offset = offset;
    for (int byte = 0; byte < 4; byte++)
        field.description[12 + byte] = static_cast<uint8_t>(offset >> 8 * byte);
}

// The fields from one on, and FoxPro's notes, lie further on or back than before.
static void move_fields(DbaseTable& table, size_t first, int bytes)
{
    for (size_t field = first; field < table.fields.size(); field++)
        set_offset(table.fields[field], table.fields[field].offset + bytes);
    if (table.notes)
        set_offset(*table.notes, table.notes->offset + bytes);
    note_change(table);
}

constexpr size_t largest_record = 65535;

static bool widen(DbaseTable& table, int field, int length)
{
    DbaseField& wider = table.fields[field];
    const int added = length - wider.length;
    if (wider.type != 'C' || added <= 0 || length > longest_dbase_text || table.record_size + added > largest_record)
        return false;
    const size_t end = wider.offset + wider.length;
    wider.length = length;
    wider.description[16] = static_cast<uint8_t>(length);
    move_fields(table, field + 1, added);
    rebuild_records(table, end, added, end);
    return true;
}

bool widen_dbase_field(DbaseTable& table, int field, const std::string& text)
{
    const std::string bytes = dbase_encoded(text, table.code_page).value_or(text);
    return dbase_field_takes(table, field, text) || widen(table, field, static_cast<int>(bytes.size()));
}

bool add_dbase_field(DbaseTable& table, const std::string& name, int length)
{
    constexpr size_t most_fields = 255;
    if (const int present = find_dbase_field(table, name); present >= 0)
        return widen(table, present, length);
    const size_t offset = table.fields.empty() ? 1 : table.fields.back().offset + table.fields.back().length;
    if (name.empty() || name.size() > longest_dbase_name || length < 1 || length > longest_dbase_text ||
        table.fields.size() >= most_fields || table.record_size + length > largest_record)
        return false;
    DbaseField field{{name, 'C', length, 0}};
    std::copy(name.begin(), name.end(), field.description.begin());
    field.description[11] = 'C';
    field.description[16] = static_cast<uint8_t>(length);
    set_offset(field, offset);
    move_fields(table, table.fields.size(), length);
    table.fields.push_back(field);
    rebuild_records(table, offset, length, offset);
    return true;
}

bool delete_dbase_field(DbaseTable& table, int field)
{
    if (field < 0 || field >= static_cast<int>(table.fields.size()) || table.fields.size() == 1)
        return false;
    const DbaseField gone = table.fields[field];
    if (gone.null_bit >= 0 || gone.length_bit >= 0)
        return false;              // the notes on all others would have to move up
    table.header[at_index] &= ~1;  // its keys may name the field, and then nobody else could open the table
    table.fields.erase(table.fields.begin() + field);
    move_fields(table, field, -gone.length);
    rebuild_records(table, gone.offset, 0, gone.offset + gone.length);
    return true;
}

std::optional<DbaseTable> new_dbase_table(std::span<const DbFieldEntry> text_fields)
{
    DbaseTable table;
    table.header.resize(header_start);
    table.header[0] = 0x03;  // dBase III without memo, which all programs read
    table.header[at_language] = windows_language;
    table.header_end = {end_of_fields};
    table.file_end = {end_of_file};
    for (const DbFieldEntry& field : text_fields)
        if (!add_dbase_field(table, field.name, field.length))
            return std::nullopt;
    return table.fields.empty() ? std::nullopt : std::optional(table);
}
