#include "formats/format_record.h"

#include <algorithm>
#include <cmath>

#include "support/file_fields.h"
#include "support/files.h"
#include "support/text.h"

namespace {
constexpr uint16_t database_version = 11;

struct TextWidths {
    size_t name, brand, article_number, description;
};
constexpr TextWidths text_widths(RecordLayout layout)
{
    return layout == RecordLayout::database
               ? TextWidths{128, 33, 33, 128}
               : TextWidths{own_name_length, own_brand_length, own_article_number_length, own_description_length};
}
constexpr size_t size_text_width = 9, extra_text_width = 33;

void text_field(FieldReader& file, std::string& text, size_t width, FieldShift shift)
{
    text = fmt_read_text(file.bytes, width, shift);
}
void text_field(FieldWriter& file, const std::string& text, size_t width, FieldShift shift)
{
    fmt_write_text(file.bytes, text, width, shift);
}

// Both characters are moved by the same amount.
FormatCode moved(FormatCode code, int amount)
{
    code.resize(2);
    for (char& letter : code)
        letter = static_cast<char>(letter + amount);
    return code;
}

template <class File, class Record>
void record_fields(File& file, Record& record, RecordLayout layout)
{
    constexpr int code_shift = static_cast<int>(FieldShift::name);
    const bool whole = layout == RecordLayout::database;
    const TextWidths width = text_widths(layout);
    FormatCode code = moved(record.code, code_shift);
    bool turned = record.turn != 0;

    file.letters(code, 2);
    file.counts(record.number);
    text_field(file, record.name, width.name, FieldShift::name);
    text_field(file, record.brand, width.brand, FieldShift::brand);
    text_field(file, record.article_number, width.article_number, FieldShift::article_number);
    text_field(file, record.description, width.description, FieldShift::description);
    file.unused(2);
    file.counts(record.category, record.paper_code, record.shape_code, record.orientation, record.corner_style,
                record.inner_diameter, record.hole_diameter, record.hide_sheet_panel, record.zoom_command,
                record.max_zoom, turned);
    file.reals(record.sheet_width, record.sheet_height);
    file.unused(2);
    file.words(record.columns, record.rows);
    if (whole)
        file.words(record.extra_labels);
    file.reals(record.label_width, record.label_height, record.left_offset, record.top_offset, record.pitch_x,
               record.pitch_y);
    if (whole) {
        file.fixed_text(record.width_text, size_text_width);
        file.fixed_text(record.height_text, size_text_width);
        text_field(file, record.extra_text, extra_text_width, FieldShift::article_number);
    }
    if constexpr (File::reading) {
        record.code = moved(code, -code_shift);
        record.turn = turned ? -90 : 0;
    }
}

bool is_measure(double mm) { return std::isfinite(mm) && mm > 0 && mm < 10000; }

std::vector<FormatRecord> read_group(ByteReader& file)
{
    std::vector<FormatRecord> group;
    const size_t count = file.checked_count(file.u16(), database_record_size);
    group.reserve(count);
    for (size_t i = 0; i < count; ++i)
        group.push_back(fmt_unpack_record(file, RecordLayout::database));
    std::erase_if(group, [](const FormatRecord& record) { return !fmt_can_be_laid_out(record); });
    return group;
}

FormatDatabase loaded_database;
}  // namespace

std::optional<FormatDatabase> fmt_parse_database(std::span<const uint8_t> bytes)
{
    ByteReader file(bytes);
    if (file.u16() != database_version)
        return {};
    FormatDatabase database;
    for (auto& group : database)
        group = read_group(file);
    return file.failed() ? std::nullopt : std::optional(std::move(database));
}

bool fmt_load_database(const std::string& path)
{
    const auto bytes = read_file(path);
    auto database = bytes ? fmt_parse_database(*bytes) : std::nullopt;
    if (!database)
        return false;
    loaded_database = std::move(*database);
    return true;
}

const std::vector<FormatRecord>& format_group(int group) { return loaded_database.at(group - 1); }

FormatRecord fmt_unpack_record(ByteReader& bytes, RecordLayout layout)
{
    FieldReader file(bytes);
    FormatRecord record;
    record_fields(file, record, layout);
    if (layout == RecordLayout::own_format) {
        record.width_text = decimal_text(record.label_width, 1);
        record.height_text = decimal_text(record.label_height, 1);
    }
    return record;
}

void fmt_pack_record(ByteWriter& bytes, const FormatRecord& record, RecordLayout layout)
{
    FieldWriter file(bytes);
    record_fields(file, record, layout);
}

bool fmt_can_be_laid_out(const FormatRecord& record)
{
    return record.columns > 0 && record.rows > 0 && record.columns * record.rows <= max_label_positions &&
           record.extra_labels >= 0 && record.orientation % 90 == 0 && record.orientation < 360 &&
           is_measure(record.sheet_width) && is_measure(record.sheet_height) && is_measure(record.label_width) &&
           is_measure(record.label_height) && is_measure(record.pitch_x) && is_measure(record.pitch_y) &&
           std::abs(record.left_offset) < 10000 && std::abs(record.top_offset) < 10000;
}

std::string fmt_read_text(ByteReader& file, size_t width, FieldShift shift)
{
    std::string text = file.text(width);
    for (size_t i = 0; i < text.size(); ++i)
        text[i] = static_cast<char>(text[i] - static_cast<uint8_t>(shift) - i);
    return text.substr(0, text.find('\0'));
}

void fmt_write_text(ByteWriter& file, std::string_view text, size_t width, FieldShift shift)
{
    for (size_t i = 0; i < width; ++i)
        file.u8(static_cast<uint8_t>((i < text.size() ? text[i] : 0) + static_cast<uint8_t>(shift) + i));
}
