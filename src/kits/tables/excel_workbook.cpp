#include "kits/tables/excel_workbook.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <optional>

#include "kits/tables/cell_format.h"
#include "kits/tables/compound_file.h"
#include "support/bytes.h"
#include "support/files.h"
#include "support/foreign_text.h"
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

struct Workbook {
    Bytes stream;
    bool has_unicode = false;  // since Excel 97
    bool from_1904 = false;
    std::vector<std::string> texts;
    std::map<int, std::string> patterns;
    std::vector<int> formats;                            // the number of the pattern of each kind of cell
    std::vector<std::pair<std::string, size_t>> sheets;  // and where they begin in the stream
    TableMemory memory;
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

// Goes through the records from a place on to the end of the part that begins there; parts in it are left out. What is
// read of a record goes on in those that continue it.
class RecordReader {
public:
    RecordReader(const Bytes& stream, size_t start) : stream_(stream) { stream_.seek(start); }

    bool next()
    {
        while (!ended_ && stream_.left() >= 4) {
            begin_record();
            depth_ += kind_ == begin_part;
            const bool is_of_part = depth_ <= 1;
            ended_ = kind_ == end_part && --depth_ <= 0;
            if (is_of_part)
                return true;
        }
        return false;
    }
    uint16_t kind() const { return kind_; }
    size_t left() const { return in_.left(); }  // of the record itself
    bool at_end()
    {
        while (in_.left() == 0 && next_kind() == continued)
            begin_record();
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
    void begin_record()
    {
        kind_ = stream_.u16();
        const size_t size = stream_.u16();
        in_ = ByteReader(stream_.bytes(std::min(size, stream_.left())));
    }
    uint16_t next_kind() const { return ByteReader(stream_).u16(); }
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
        return take_text(wide);
    }

    ByteReader stream_, in_{{}};
    uint16_t kind_ = 0;
    int depth_ = 0;
    bool ended_ = false;
};

// ---- What holds for the whole workbook

constexpr size_t longest_pattern = 255;  // that Excel lets anybody type

static bool has_sheet(const Workbook& book, const std::string& name)
{
    return std::ranges::any_of(book.sheets, [&](const auto& sheet) { return sheet.first == name; });
}

// The texts are only read for a sheet that is there.
static bool read_globals(Workbook& book, const std::string& wanted)
{
    for (RecordReader in(book.stream, 0); in.next();) {
        switch (in.kind()) {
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
            const size_t length = std::min<size_t>(book.has_unicode ? in.u16() : in.u8(), longest_pattern);
            book.patterns[number] = in.text(book, length);
            break;
        }
        case shared_texts:
            in.skip(4);
            for (uint32_t left = has_sheet(book, wanted) ? in.u32() : 0; left > 0 && !in.at_end(); left--) {
                const size_t length = in.u16();
                book.texts.push_back(in.text(book, length));
                book.memory.take(book.texts.back());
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

static double f64(uint64_t bits)
{
    double value;
    memcpy(&value, &bits, sizeof value);
    return value;
}

// A number in 30 bits: whole or the upper part of a fraction, both perhaps to be divided by 100.
static double rk_value(uint32_t rk)
{
    const double value = rk & 2 ? static_cast<int32_t>(rk) >> 2 : f64(static_cast<uint64_t>(rk & ~3u) << 32);
    return rk & 1 ? value / 100 : value;
}

static uint64_t u64(RecordReader& in)
{
    const uint64_t low = in.u32();
    return low | static_cast<uint64_t>(in.u32()) << 32;
}

static const char* truth_text(bool value) { return value ? "WAHR" : "FALSCH"; }

static void put(ExcelSheet& sheet, size_t row, size_t column, std::string text)
{
    constexpr size_t most_columns = 256;  // that a sheet has; more are damage and could fill the memory
    if (text.empty() || column >= most_columns)
        return;
    if (row >= sheet.rows.size())
        sheet.rows.resize(row + 1);
    auto& cells = sheet.rows[row];
    if (column >= cells.size()) {
        sheet.memory.take((column + 1 - cells.size()) * sizeof text);
        cells.resize(column + 1);
    }
    sheet.memory.take(text.size());
    cells[column] = std::move(text);
}

// What a record with a single cell says. Nothing for other records, and for a formula whose text follows it.
static std::optional<std::string> cell_text(const Workbook& book, RecordReader& in)
{
    const size_t look = in.u16();
    switch (in.kind()) {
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
        return number_text(book, look, f64(u64(in)));
    case rk_number:
        return number_text(book, look, rk_value(in.u32()));
    case truth_or_error: {
        const bool value = in.u8(), is_error = in.u8();
        if (is_error)
            return std::nullopt;
        return truth_text(value);
    }
    case formula: {
        if (in.left() < 8)
            return std::nullopt;
        const uint64_t result = u64(in);
        if (result >> 48 != 0xFFFF)
            return number_text(book, look, f64(result));
        if ((result & 0xFF) == 1)
            return truth_text(result >> 16 & 0xFF);
        return std::nullopt;
    }
    default:
        return std::nullopt;
    }
}

static void read_cells(const Workbook& book, ExcelSheet& sheet, size_t start)
{
    constexpr size_t number_size = 6, end_size = 2;
    size_t formula_row = 0, formula_column = 0;
    for (RecordReader in(book.stream, start); in.next();) {
        if (in.kind() == formula_text) {  // what the formula before it gave
            const size_t length = in.u16();
            put(sheet, formula_row, formula_column, in.text(book, length));
            continue;
        }
        const size_t row = in.u16();
        size_t column = in.u16();
        if (in.kind() == rk_numbers) {
            for (; in.left() >= number_size + end_size; column++) {
                const size_t look = in.u16();
                put(sheet, row, column, number_text(book, look, rk_value(in.u32())));
            }
            continue;
        }
        if (in.kind() == formula)
            formula_row = row, formula_column = column;
        if (const auto text = cell_text(book, in))
            put(sheet, row, column, *text);
    }
}

std::optional<std::vector<ExcelSheet>> read_excel_sheets(const std::string& path, const std::string& wanted)
{
    Workbook book;
    book.stream = workbook_stream(path).value_or(Bytes());
    if (!read_globals(book, wanted))
        return std::nullopt;
    std::vector<ExcelSheet> sheets;
    for (const auto& [name, start] : book.sheets)
        sheets.push_back({name, {}, book.memory});
    const auto sheet = std::ranges::find(sheets, wanted, &ExcelSheet::name);
    if (sheet != sheets.end())
        read_cells(book, *sheet, book.sheets[sheet - sheets.begin()].second);
    return sheets;
}
