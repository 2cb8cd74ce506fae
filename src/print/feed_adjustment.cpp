#include "print/feed_adjustment.h"

#include <algorithm>

#include "formats/format_record.h"
#include "formats/label_places.h"
#include "print/adjustment_table.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/shared_file.h"

// Standard formats are known by their code, own ones by their name; each kind has a file of its own.
constexpr size_t code_width = 2, name_width = 65, measures_size = 28;

struct FeedRecord {
    std::string key;
    PointMm printer = {0, 0};  // its offset when this was saved
    FeedAdjustment feed = {};
    uint16_t first_mark = 1, second_mark = 0;
};

struct FeedFile {
    std::string path, printer;
    bool of_own_formats;

    std::vector<FeedRecord> read(const Bytes& bytes) const;
    bool write(const std::vector<FeedRecord>& records) const;
    std::string key(const SheetFormat& format) const
    {
        return of_own_formats ? format.name.substr(0, name_width) : format.code;
    }
};

static std::optional<FeedFile> feed_file(const std::string& printer, const SheetFormat& format)
{
    const auto adjustment = prt_lookup_printer_adjustment(printer);
    if (!adjustment || adjustment->feed_file.empty())
        return std::nullopt;
    const bool is_own = format.code.starts_with("@");
    return FeedFile{folders.user_files + (is_own ? "e" : "") + adjustment->feed_file, printer, is_own};
}

std::vector<FeedRecord> FeedFile::read(const Bytes& bytes) const
{
    ByteReader file(bytes);
    const size_t count = file.u16();
    if (of_own_formats)
        file.skip(file.u16());  // the printer's name
    const size_t record_size = (of_own_formats ? name_width : code_width) + measures_size;
    std::vector<FeedRecord> records(std::min(count, file.left() / record_size));  // only whole ones
    for (FeedRecord& record : records) {
        record.key = of_own_formats ? fmt_read_text(file, name_width, FieldShift::name) : file.text(code_width);
        for (PointMm* point : {&record.printer, &record.feed.first, &record.feed.last})
            point->x = file.f32(), point->y = file.f32();
        record.first_mark = file.u16(), record.second_mark = file.u16();
    }
    return records;
}

bool FeedFile::write(const std::vector<FeedRecord>& records) const
{
    ByteWriter file;
    file.u16(static_cast<uint16_t>(records.size()));
    if (of_own_formats) {
        file.u16(static_cast<uint16_t>(printer.size()));
        fmt_write_text(file, printer, printer.size(), FieldShift::name);
    }
    for (const FeedRecord& record : records) {
        if (of_own_formats)
            fmt_write_text(file, record.key, name_width, FieldShift::name);
        else
            file.text(record.key);
        for (const PointMm& point : {record.printer, record.feed.first, record.feed.last})
            file.f32(static_cast<float>(point.x)), file.f32(static_cast<float>(point.y));
        file.u16(record.first_mark), file.u16(record.second_mark);
    }
    return write_file(path, file.result());
}

std::optional<FeedAdjustment> prt_find_feed_adjustment(const std::string& printer, const SheetFormat& format)
{
    const auto file = feed_file(printer, format);
    if (!file)
        return std::nullopt;
    const std::vector<FeedRecord> records = file->read(last_seen_file(file->path));
    const auto record = std::ranges::find(records, file->key(format), &FeedRecord::key);
    return record == records.end() ? std::nullopt : std::optional(record->feed);
}

bool prt_save_feed_adjustment(const std::string& printer, const SheetFormat& format, const FeedAdjustment& adjustment)
{
    const auto file = feed_file(printer, format);
    if (!file || (!file->of_own_formats && format.code.size() != code_width))
        return false;
    const FileTurn turn(file->path);
    const std::optional<Bytes> bytes = turn ? read_shared_file(file->path) : std::nullopt;
    if (!bytes)
        return false;
    std::vector<FeedRecord> records = file->read(*bytes);
    auto record = std::ranges::find(records, file->key(format), &FeedRecord::key);
    if (record == records.end())
        record = records.insert(records.begin(), {.key = file->key(format)});
    record->printer = prt_printer_offset(printer);
    record->feed = adjustment;
    return records.size() <= UINT16_MAX && file->write(records);
}

void prt_keep_feed_adjustments(const FormatCode& code, const std::string& name, const std::string& own_name)
{
    SheetFormat before, now;
    before.code = code, before.name = name;
    now.code = own_format_code, now.name = own_name;
    for (const std::string& printer : prt_adjusted_printers())
        if (const auto kept = prt_find_feed_adjustment(printer, before);
            kept && !prt_find_feed_adjustment(printer, now))
            prt_save_feed_adjustment(printer, now, *kept);
}

SheetFormat prt_fit_to_feed(SheetFormat format, const std::optional<FeedAdjustment>& adjustment)
{
    if (!adjustment)
        return format;
    const PointMm first = ovl_get_label_position(format, 0),
                  last = ovl_get_label_position(format, format.label_count() - 1);
    format.left_offset += adjustment->first.x, format.top_offset += adjustment->first.y;
    if (last.x > first.x)
        format.pitch_x *= 1 + adjustment->last.x / (last.x - first.x);
    if (last.y > first.y)
        format.pitch_y *= 1 + adjustment->last.y / (last.y - first.y);
    return format;
}

std::vector<PointMm> prt_part_shifts(const SheetFormat& format, const SheetFormat& fitted)
{
    const PointMm first = {format.left_offset + format.label_width / 2, format.top_offset + format.label_height / 2},
                  growth = {format.pitch_x > 0 ? fitted.pitch_x / format.pitch_x - 1 : 0,
                            format.pitch_y > 0 ? fitted.pitch_y / format.pitch_y - 1 : 0};
    std::vector<PointMm> shifts;
    for (const PartRect& part : fmt_product(format.code).parts)
        shifts.push_back({fitted.left_offset - format.left_offset + (part.x + part.width / 2 - first.x) * growth.x,
                          fitted.top_offset - format.top_offset + (part.y + part.height / 2 - first.y) * growth.y});
    return shifts;
}
