#include "kits/tables/excel_workbook.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <optional>
#include <span>

#include "kits/tables/cell_format.h"
#include "kits/tables/compound_file.h"
#include "support/bytes.h"
#include "support/files.h"
#include "support/text.h"

// A workbook is a list of records: kind, size, contents. What is too long for one goes on in records of its own.
enum RecordKind : uint16_t {
    begin_part = 0x809,
    end_part = 0x0A,
    date_mode = 0x22,
    file_pass = 0x2F,
    continued = 0x3C,
    bound_sheet = 0x85,
    rk_numbers = 0xBD,
    rich_text = 0xD6,
    cell_kind = 0xE0,
    shared_texts = 0xFC,
    shared_text = 0xFD,
    plain_number = 0x203,
    plain_text = 0x204,
    truth_or_error = 0x205,
    formula = 0x06,
    formula_text = 0x207,
    rk_number = 0x27E,
    number_pattern = 0x41E,
};

struct Record {
    uint16_t kind;
    std::span<const uint8_t> bytes;
};

struct Workbook {
    Bytes stream;
    bool has_unicode = false;  // since Excel 97
    bool from_1904 = false;
    std::vector<std::string> texts;
    std::map<int, std::string> patterns;
    std::vector<int> formats;                            // the number of the pattern of each kind of cell
    std::vector<std::pair<std::string, size_t>> sheets;  // and where they begin in the stream
};

// ---- Records

static std::optional<Bytes> workbook_stream(const std::string& path)
{
    const auto file = read_file(path);
    if (!file)
        return std::nullopt;
    auto stream = compound_stream(*file, "Workbook");
    return stream ? std::move(stream) : compound_stream(*file, "Book");  // before Excel 97
}

// The records from a place on to the end of the part that begins there; parts in it are left out.
static std::vector<Record> records_of_part(const Bytes& stream, size_t start)
{
    std::vector<Record> records;
    ByteReader in(stream);
    in.seek(start);
    for (int depth = 0; in.left() >= 4;) {
        const uint16_t kind = in.u16();
        const size_t size = in.u16();
        const auto bytes = in.bytes(std::min(size, in.left()));
        depth += kind == begin_part;
        if (depth <= 1)
            records.push_back({kind, bytes});
        if (kind == end_part && --depth <= 0)
            break;
    }
    return records;
}

// Reads on from one record into those that continue it.
class RecordReader {
public:
    RecordReader(std::span<const Record> records, size_t first) : next_(records.subspan(first + 1))
    {
        in_ = ByteReader(records[first].bytes);
    }
    bool at_end()
    {
        while (in_.left() == 0 && !next_.empty() && next_.front().kind == continued) {
            in_ = ByteReader(next_.front().bytes);
            next_ = next_.subspan(1);
        }
        return in_.left() == 0;
    }
    uint8_t u8() { return at_end() ? 0 : in_.u8(); }
    uint16_t u16() { return at_end() ? 0 : in_.u16(); }
    uint32_t u32() { return at_end() ? 0 : in_.u32(); }
    void skip(size_t size)
    {
        for (size_t here; size > 0 && !at_end(); size -= here)
            in_.skip(here = std::min(size, in_.left()));
    }
    std::string text(const Workbook& book, size_t length)
    {
        return book.has_unicode ? unicode(length) : in_.text(std::min(length, in_.left()));
    }

private:
    // Letters of one or two bytes; each record that continues a text tells anew which.
    std::string unicode(size_t length)
    {
        uint8_t flags = u8();
        const size_t rich_text_size = flags & 8 ? u16() * size_t{4} : 0, far_east_size = flags & 4 ? u32() : 0;
        std::wstring wide;
        while (wide.size() < length) {
            if (in_.left() == 0) {
                if (at_end())
                    break;
                flags = in_.u8();
            }
            wide += static_cast<wchar_t>(flags & 1 ? in_.u16() : in_.u8());
        }
        skip(rich_text_size);
        skip(far_east_size);
        return from_wide(wide);
    }

    ByteReader in_{{}};
    std::span<const Record> next_;
};

// ---- What holds for the whole workbook

static bool read_globals(Workbook& book)
{
    const std::vector<Record> records = records_of_part(book.stream, 0);
    for (size_t i = 0; i < records.size(); i++) {
        RecordReader in(records, i);
        switch (records[i].kind) {
        case begin_part:
            book.has_unicode = in.u16() >= 0x600;
            break;
        case file_pass:
            return false;
        case date_mode:
            book.from_1904 = in.u16() == 1;
            break;
        case bound_sheet: {
            const size_t start = in.u32();
            in.skip(1);
            const bool has_cells = in.u8() == 0;  // else a diagram or macros
            const size_t length = in.u8();
            if (has_cells)
                book.sheets.emplace_back(in.text(book, length), start);
            break;
        }
        case cell_kind:
            in.skip(2);
            book.formats.push_back(in.u16());
            break;
        case number_pattern: {
            const int number = in.u16();
            const size_t length = book.has_unicode ? in.u16() : in.u8();
            book.patterns[number] = in.text(book, length);
            break;
        }
        case shared_texts:
            in.skip(4);
            for (uint32_t left = in.u32(); left > 0 && !in.at_end(); left--) {
                const size_t length = in.u16();
                book.texts.push_back(in.text(book, length));
            }
            break;
        }
    }
    return !book.sheets.empty();
}

// Patterns that every workbook has without telling them.
static std::string usual_pattern(int number)
{
    constexpr struct {
        int number;
        const char* pattern;
    } usual[] = {{1, "0"},         {2, "0.00"},        {3, "#,##0"},      {4, "#,##0.00"},  {9, "0%"},
                 {10, "0.00%"},    {14, "dd.mm.yyyy"}, {15, "d. mmm yy"}, {16, "d. mmm"},   {17, "mmm yy"},
                 {18, "hh:mm"},    {19, "hh:mm:ss"},   {20, "hh:mm"},     {21, "hh:mm:ss"}, {22, "dd.mm.yyyy hh:mm"},
                 {37, "#,##0"},    {38, "#,##0"},      {39, "#,##0.00"},  {40, "#,##0.00"}, {45, "mm:ss"},
                 {46, "[h]:mm:ss"}};
    for (const auto& known : usual)
        if (known.number == number)
            return known.pattern;
    return "General";
}

// ---- Cells

static std::string number_text(const Workbook& book, size_t kind, double value)
{
    const int format = kind < book.formats.size() ? book.formats[kind] : 0;
    const auto told = book.patterns.find(format);
    return formatted_number(value, told != book.patterns.end() ? told->second : usual_pattern(format), book.from_1904);
}

// A number in 30 bits: whole or the upper part of a fraction, both perhaps to be divided by 100.
static double rk_value(uint32_t rk)
{
    const uint64_t upper = static_cast<uint64_t>(rk & ~3u) << 32;
    double value;
    memcpy(&value, &upper, sizeof value);
    if (rk & 2)
        value = static_cast<int32_t>(rk) >> 2;
    return rk & 1 ? value / 100 : value;
}

static double f64(RecordReader& in)
{
    const uint64_t low = in.u32(), bits = low | static_cast<uint64_t>(in.u32()) << 32;
    double value;
    memcpy(&value, &bits, sizeof value);
    return value;
}

static const char* truth_text(bool value) { return value ? "WAHR" : "FALSCH"; }

static void put(ExcelSheet& sheet, size_t row, size_t column, std::string text)
{
    constexpr size_t most_columns = 256;  // that a sheet has; more are damage and could fill the memory
    if (text.empty() || column >= most_columns)
        return;
    if (row >= sheet.rows.size())
        sheet.rows.resize(row + 1);
    if (column >= sheet.rows[row].size())
        sheet.rows[row].resize(column + 1);
    sheet.rows[row][column] = std::move(text);
}

// What a record with a single cell says. Nothing for other records, and for a formula whose text follows it.
static std::optional<std::string> cell_text(const Workbook& book, const Record& record, RecordReader& in)
{
    const size_t look = in.u16();
    switch (record.kind) {
    case shared_text: {
        const size_t text = in.u32();
        if (text < book.texts.size())
            return book.texts[text];
        return std::nullopt;
    }
    case plain_text:
    case rich_text: {
        const size_t length = in.u16();
        return in.text(book, length);
    }
    case plain_number:
        return number_text(book, look, f64(in));
    case rk_number:
        return number_text(book, look, rk_value(in.u32()));
    case truth_or_error: {
        const bool value = in.u8(), is_error = in.u8();
        if (is_error)
            return std::nullopt;
        return truth_text(value);
    }
    case formula: {
        const auto result = record.bytes.subspan(std::min<size_t>(6, record.bytes.size()));
        if (result.size() < 8)
            return std::nullopt;
        if (result[6] != 0xFF || result[7] != 0xFF)
            return number_text(book, look, f64(in));
        if (result[0] == 1)
            return truth_text(result[2]);
        return std::nullopt;
    }
    default:
        return std::nullopt;
    }
}

static ExcelSheet read_sheet(const Workbook& book, const std::string& name, size_t start)
{
    ExcelSheet sheet{name, {}};
    const std::vector<Record> records = records_of_part(book.stream, start);
    size_t formula_row = 0, formula_column = 0;
    for (size_t i = 0; i < records.size(); i++) {
        const Record& record = records[i];
        RecordReader in(records, i);
        if (record.kind == formula_text) {  // what the formula before it gave
            const size_t length = in.u16();
            put(sheet, formula_row, formula_column, in.text(book, length));
            continue;
        }
        const size_t row = in.u16(), column = in.u16();
        if (record.kind == rk_numbers) {
            const size_t cells = (std::max<size_t>(record.bytes.size(), 6) - 6) / 6;
            for (size_t cell = 0; cell < cells; cell++) {
                const size_t look = in.u16();
                put(sheet, row, column + cell, number_text(book, look, rk_value(in.u32())));
            }
            continue;
        }
        if (record.kind == formula)
            formula_row = row, formula_column = column;
        if (const auto text = cell_text(book, record, in))
            put(sheet, row, column, *text);
    }
    return sheet;
}

std::optional<std::vector<ExcelSheet>> read_excel_sheets(const std::string& path)
{
    Workbook book;
    book.stream = workbook_stream(path).value_or(Bytes());
    if (!read_globals(book))
        return std::nullopt;
    std::vector<ExcelSheet> sheets;
    for (const auto& [name, start] : book.sheets)
        sheets.push_back(read_sheet(book, name, start));
    return sheets;
}
