#include "formats/format_record.h"

#include <algorithm>
#include <cmath>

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
               : TextWidths{65, own_brand_length, own_article_number_length, own_description_length};
}
constexpr size_t size_text_width = 9, extra_text_width = 33;

// Both characters are moved by the same amount.
FormatCode read_code(ByteReader& file)
{
    FormatCode code = file.text(2);
    for (char& letter : code)
        letter = static_cast<char>(letter - static_cast<uint8_t>(FieldShift::name));
    return code;
}

void write_code(ByteWriter& file, const FormatCode& code)
{
    for (size_t i = 0; i < 2; ++i)
        file.u8(static_cast<uint8_t>((i < code.size() ? code[i] : 0) + static_cast<uint8_t>(FieldShift::name)));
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

FormatRecord fmt_unpack_record(ByteReader& file, RecordLayout layout)
{
    const bool whole = layout == RecordLayout::database;
    const TextWidths width = text_widths(layout);
    FormatRecord record;
    record.code = read_code(file);
    record.number = file.u16();
    record.name = fmt_read_text(file, width.name, FieldShift::name);
    record.brand = fmt_read_text(file, width.brand, FieldShift::brand);
    record.article_number = fmt_read_text(file, width.article_number, FieldShift::article_number);
    record.description = fmt_read_text(file, width.description, FieldShift::description);

    file.skip(2);
    record.category = file.u16();
    record.paper_code = file.u16();
    record.shape_code = file.u16();
    record.orientation = file.u16();
    record.corner_style = file.u16();
    record.inner_diameter = file.u16();
    record.hole_diameter = file.u16();
    record.hide_sheet_panel = file.u16() != 0;
    record.zoom_command = file.u16();
    record.max_zoom = file.u16();
    record.turn = file.u16() ? -90 : 0;

    record.sheet_width = file.f32();
    record.sheet_height = file.f32();
    file.skip(2);
    record.columns = file.i16();
    record.rows = file.i16();
    record.extra_labels = whole ? file.i16() : 0;
    record.label_width = file.f32();
    record.label_height = file.f32();
    record.left_offset = file.f32();
    record.top_offset = file.f32();
    record.pitch_x = file.f32();
    record.pitch_y = file.f32();

    record.width_text = whole ? file.fixed_text(size_text_width) : decimal_text(record.label_width, 1);
    record.height_text = whole ? file.fixed_text(size_text_width) : decimal_text(record.label_height, 1);
    if (whole)
        record.extra_text = fmt_read_text(file, extra_text_width, FieldShift::article_number);
    return record;
}

void fmt_pack_record(ByteWriter& file, const FormatRecord& record, RecordLayout layout)
{
    const bool whole = layout == RecordLayout::database;
    const TextWidths width = text_widths(layout);
    write_code(file, record.code);
    file.u16(record.number);
    fmt_write_text(file, record.name, width.name, FieldShift::name);
    fmt_write_text(file, record.brand, width.brand, FieldShift::brand);
    fmt_write_text(file, record.article_number, width.article_number, FieldShift::article_number);
    fmt_write_text(file, record.description, width.description, FieldShift::description);

    file.zeros(2);
    for (int value : {record.category, record.paper_code, record.shape_code, record.orientation, record.corner_style,
                      record.inner_diameter, record.hole_diameter, int(record.hide_sheet_panel), record.zoom_command,
                      record.max_zoom, int(record.turn != 0)})
        file.u16(static_cast<uint16_t>(value));

    file.f32(static_cast<float>(record.sheet_width));
    file.f32(static_cast<float>(record.sheet_height));
    file.zeros(2);
    file.i16(static_cast<int16_t>(record.columns));
    file.i16(static_cast<int16_t>(record.rows));
    if (whole)
        file.i16(static_cast<int16_t>(record.extra_labels));
    for (double mm : {record.label_width, record.label_height, record.left_offset, record.top_offset, record.pitch_x,
                      record.pitch_y})
        file.f32(static_cast<float>(mm));
    if (whole) {
        file.fixed_text(record.width_text, size_text_width);
        file.fixed_text(record.height_text, size_text_width);
        fmt_write_text(file, record.extra_text, extra_text_width, FieldShift::article_number);
    }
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
