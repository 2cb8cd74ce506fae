#include "kits/tables/excel_workbook.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <map>
#include <optional>
#include <set>
#include <utility>

#include "kits/tables/cell_format.h"
#include "kits/tables/cell_formula.h"
#include "kits/tables/compound_file.h"
#include "kits/tables/excel_protection.h"
#include "support/bytes.h"
#include "support/files.h"
#include "support/foreign_text.h"
#include "support/text.h"

// A workbook is a list of records: kind, size, contents. What is too long for one goes on in records of its own.
enum RecordKind : uint16_t {
    begin_part = 0x809,
    end_part = 0x0A,
    usual_width = 0x55,
    column_width = 0x7D,
    row_look = 0x208,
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
    shared_formula = 0x4BC,
    formula_text = 0x207,
    rk_number = 0x27E,
    number_pattern = 0x41E,
};

struct Workbook {
    Bytes stream;
    bool has_unicode = false;  // since Excel 97
    bool is_by_excel = true;   // some others store formulas without their results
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
    if (!stream)
        return compound_stream(*file, "Book");  // before Excel 97
    lift_usual_protection(*stream);
    return stream;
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
    std::span<const uint8_t> rest() { return in_.bytes(in_.left()); }  // of the record itself
    size_t left() const { return in_.left(); }                         // of the record itself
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
constexpr size_t most_columns = 256;     // that a sheet has; more are damage and could fill the memory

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
            in.skip(6);
            book.is_by_excel = in.left() == 0 || in.u8() & 1;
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
    } usual[] = {{1, "0"},
                 {2, "0.00"},
                 {3, "#,##0"},
                 {4, "#,##0.00"},
                 {5, "#,##0 \"€\""},
                 {6, "#,##0 \"€\""},
                 {7, "#,##0.00 \"€\""},
                 {8, "#,##0.00 \"€\""},
                 {9, "0%"},
                 {10, "0.00%"},
                 {11, "0.00E+00"},
                 {12, "# ?/?"},
                 {13, "# \?\?/\?\?"},
                 {14, "dd.mm.yyyy"},
                 {15, "d. mmm yy"},
                 {16, "d. mmm"},
                 {17, "mmm yy"},
                 {18, "hh:mm"},
                 {19, "hh:mm:ss"},
                 {20, "hh:mm"},
                 {21, "hh:mm:ss"},
                 {22, "dd.mm.yyyy hh:mm"},
                 {37, "#,##0"},
                 {38, "#,##0"},
                 {39, "#,##0.00"},
                 {40, "#,##0.00"},
                 {41, "#,##0"},
                 {42, "#,##0 \"€\""},
                 {43, "#,##0.00"},
                 {44, "#,##0.00 \"€\""},
                 {45, "mm:ss"},
                 {46, "[h]:mm:ss"},
                 {47, "mm:ss.0"},
                 {48, "##0.0E+0"},
                 {49, "@"}};
    for (const auto& known : usual)
        if (known.number == number)
            return known.pattern;
    return "General";
}

// ---- Cells

struct Cell {
    size_t row = 0, column = 0, look = 0;
    CellValue value = {};
    std::span<const uint8_t> formula = {};  // only where its result seems to be missing
    bool is_calculated = false;             // a formula that the file does not call new
};

// What a sheet tells for several cells
struct SheetRules {
    std::array<int, most_columns> room;                                  // digits that a cell of the column shows
    std::map<CellPlace, std::span<const uint8_t>> shared_formulas = {};  // by the first cell that has them
    std::set<size_t> hidden_rows = {};
};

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

// Of a record with a single cell. Nothing for other records
static std::optional<CellValue> cell_value(const Workbook& book, RecordReader& in)
{
    switch (in.kind()) {
    case shared_text: {
        const size_t text = in.u32();
        return text < book.texts.size() ? std::optional(book.texts[text]) : std::nullopt;
    }
    case plain_text:
    case rich_text: {
        const size_t length = in.u16();
        return in.text(book, length);
    }
    case plain_number:
        return f64(u64(in));
    case rk_number:
        return rk_value(in.u32());
    case truth_or_error: {
        const uint8_t value = in.u8();
        const bool is_error = in.u8();
        return is_error ? CellValue(CellError(value)) : CellValue(value != 0);
    }
    default:
        return std::nullopt;
    }
}

// A text that the formula gives follows in a record of its own.
static void read_formula(const Workbook& book, RecordReader& in, Cell& cell)
{
    enum : uint8_t { truth = 1, error = 2, empty_text = 3 };
    constexpr uint8_t not_calculated = 2;
    const uint64_t result = in.left() < 8 ? 0 : u64(in);
    const bool is_number = result >> 48 != 0xFFFF;
    const auto kind = static_cast<uint8_t>(result), value = static_cast<uint8_t>(result >> 16);
    if (is_number)
        cell.value = f64(result);
    else if (kind == truth)
        cell.value = value != 0;
    else if (kind == error)
        cell.value = CellError(value);
    cell.is_calculated = !(in.u8() & not_calculated);
    const bool is_doubtful = !cell.is_calculated || !book.is_by_excel;
    if (is_doubtful && (result == 0 || (!is_number && kind == empty_text))) {
        in.skip(5);
        const size_t size = in.u16();
        const auto rest = in.rest();
        cell.formula = rest.first(std::min(size, rest.size()));
    }
}

constexpr int digit_px = 7, edges_px = 5;

// How many digits of a number without a pattern a column shows. Where hardly any has room nobody reads them.
static int digits_in(int width_px)
{
    constexpr int comma_px = 4, least = 3, most = 10;
    const int digits = (width_px - edges_px - comma_px) / digit_px;
    return digits < least ? any_room : std::min(digits, most);
}

static void read_rule(RecordReader& in, SheetRules& rules, CellPlace formula)
{
    if (in.kind() == usual_width) {
        const int width_px = in.u16() * digit_px + edges_px;
        rules.room.fill(digits_in((width_px + 7) / 8 * 8));
    } else if (in.kind() == column_width) {
        const size_t first = in.u16(), last = in.u16();
        const int width_px = in.u16() * digit_px / 256;
        for (size_t column = first; column <= std::min(last, most_columns - 1); column++)
            rules.room[column] = digits_in(width_px);
    } else if (in.kind() == row_look) {
        constexpr int hidden = 0x20;
        const size_t row = in.u16();
        in.skip(10);
        if (in.u16() & hidden)
            rules.hidden_rows.insert(row);
    } else if (in.kind() == shared_formula) {
        in.skip(8);
        const size_t size = in.u16();
        const auto rest = in.rest();
        rules.shared_formulas[formula] = rest.first(std::min(size, rest.size()));
    }
}

template <class Visit>
static void visit_cells(const Workbook& book, size_t start, SheetRules& rules, Visit visit)
{
    constexpr size_t number_size = 6, end_size = 2;
    std::optional<Cell> formula_before;  // whose text may follow
    const auto end_formula = [&] {
        if (formula_before)
            visit(*std::exchange(formula_before, std::nullopt));
    };
    for (RecordReader in(book.stream, start); in.next();) {
        Cell cell;
        switch (in.kind()) {
        case usual_width:
        case column_width:
        case row_look:
        case shared_formula:
            read_rule(in, rules, formula_before ? CellPlace(formula_before->row, formula_before->column) : CellPlace());
            break;
        case formula_text:
            if (formula_before) {
                const size_t length = in.u16();
                formula_before->value = in.text(book, length);
            }
            break;
        case formula:
            end_formula();
            cell.row = in.u16(), cell.column = in.u16(), cell.look = in.u16();
            read_formula(book, in, cell);
            formula_before = cell;
            break;
        case rk_numbers:
            end_formula();
            cell.row = in.u16(), cell.column = in.u16();
            for (; in.left() >= number_size + end_size; cell.column++) {
                cell.look = in.u16();
                cell.value = rk_value(in.u32());
                visit(cell);
            }
            break;
        default:
            cell.row = in.u16(), cell.column = in.u16(), cell.look = in.u16();
            if (auto value = cell_value(book, in)) {
                end_formula();
                cell.value = std::move(*value);
                visit(cell);
            }
        }
    }
    end_formula();
}

// Calc shows lines only for decimals that are 0: "12,-- €", but "9,50 €".
static std::string with_decimals_for_lines(std::string pattern)
{
    for (size_t place = 0; (place = pattern.find("0.-", place)) != std::string::npos;)
        for (place += 2; place < pattern.size() && pattern[place] == '-'; ++place)
            pattern[place] = '0';
    return pattern;
}

static std::string shown_text(const Workbook& book, const SheetRules& rules, ExcelSheet& sheet, const Cell& cell)
{
    const int format = cell.look < book.formats.size() ? book.formats[cell.look] : 0;
    const auto told = book.patterns.find(format);
    const std::string pattern = told != book.patterns.end() ? told->second : usual_pattern(format);
    if (const auto* text = std::get_if<std::string>(&cell.value))
        return formatted_text(*text, pattern);
    if (const auto* number = std::get_if<double>(&cell.value)) {
        const bool may_show_lines = book.is_by_excel || *number == std::trunc(*number);
        const std::string text =
            formatted_number(*number, may_show_lines ? pattern : with_decimals_for_lines(pattern), book.from_1904,
                             cell.column < most_columns ? rules.room[cell.column] : any_room);
        if (const auto day = shown_day(*number, pattern, book.from_1904))
            sheet.dates[cell.column][text] = *day;
        return text;
    }
    return cell_value_text(cell.value);
}

static void put(ExcelSheet& sheet, size_t row, size_t column, std::string text)
{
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

// ---- Results that the file lacks

class MissingResults {
public:
    MissingResults(const Workbook& book, const SheetRules& rules) : book_(book), rules_(rules) {}

    void know(const Cell& cell)
    {
        const bool is_error = std::holds_alternative<CellError>(cell.value);
        if (cell.formula.empty())
            known_[{cell.row, cell.column}] = is_error ? CellResult() : cell.value;
        else
            formulas_[{cell.row, cell.column}] = cell.formula;
    }
    CellResult at(CellPlace place)
    {
        constexpr int deepest = 100;  // each result may need another one
        if (const auto found = known_.find(place); found != known_.end())
            return found->second;
        const auto formula = formulas_.find(place);
        if (formula == formulas_.end())
            return CellValue();
        if (depth_ >= deepest)
            return std::nullopt;
        known_[place] = std::nullopt;  // for one that needs itself
        depth_++;
        CellResult result = work_out(place, formula->second);
        depth_--;
        return known_[place] = std::move(result);
    }

private:
    CellResult work_out(CellPlace place, std::span<const uint8_t> formula)
    {
        constexpr uint8_t is_shared = 1;
        ByteReader in(formula);
        if (in.u8() == is_shared) {
            const size_t row = in.u16(), column = in.u16();
            const auto shared = rules_.shared_formulas.find({row, column});
            if (shared == rules_.shared_formulas.end())
                return std::nullopt;
            formula = shared->second;
        }
        return formula_result(formula, book_.has_unicode, place, [&](CellPlace other) { return at(other); });
    }

    const Workbook& book_;
    const SheetRules& rules_;
    std::map<CellPlace, CellResult> known_;
    std::map<CellPlace, std::span<const uint8_t>> formulas_;
    int depth_ = 0;
};

// Where a result seems to be missing, the file says 0 or an empty text.
static bool is_as_stored(const CellResult& result)
{
    const std::string text = cell_value_text(result.value_or(CellValue()));
    return text.empty() || text == "0";
}

static void read_cells(const Workbook& book, ExcelSheet& sheet, size_t start)
{
    SheetRules rules;
    rules.room.fill(any_room);
    std::vector<Cell> without_result;
    visit_cells(book, start, rules, [&](const Cell& cell) {
        if (cell.formula.empty())
            put(sheet, cell.row, cell.column, shown_text(book, rules, sheet, cell));
        else
            without_result.push_back(cell);
    });
    sheet.hidden_rows = std::move(rules.hidden_rows);
    if (without_result.empty())
        return;
    MissingResults results(book, rules);
    bool has_results = false;
    visit_cells(book, start, rules, [&](const Cell& cell) {
        results.know(cell);
        has_results |= cell.is_calculated && cell.formula.empty();
    });
    std::vector<CellResult> worked_out;
    for (const Cell& cell : without_result)
        worked_out.push_back(results.at({cell.row, cell.column}));
    const bool is_right = has_results && std::ranges::all_of(worked_out, is_as_stored);
    for (size_t i = 0; i < without_result.size(); ++i) {
        Cell& cell = without_result[i];
        const bool is_missing = !worked_out[i] && !(is_right && cell.is_calculated);
        sheet.missing_results += is_missing;
        if (worked_out[i] || is_missing)
            cell.value = std::move(worked_out[i]).value_or(CellValue());
        put(sheet, cell.row, cell.column, shown_text(book, rules, sheet, cell));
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

bool excel_is_protected(const std::string& path)
{
    const auto file = read_file(path);
    if (file && compound_stream(*file, "EncryptedPackage"))  // since Excel 2007
        return true;
    const Bytes stream = workbook_stream(path).value_or(Bytes());
    for (RecordReader in(stream, 0); in.next();)
        if (in.kind() == file_pass)
            return true;
    return false;
}
