#include "print/adjustment_table.h"

#include <algorithm>
#include <array>
#include <vector>

#include "formats/format_record.h"
#include "print/printer.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/gdi.h"
#include "support/settings.h"
#include "support/shared_file.h"
#include "support/text.h"

constexpr size_t name_width = 65, file_width = 14, record_size = 95, most_printers = 65535;

struct PrinterRecord {
    std::string printer;
    PrinterAdjustment adjustment;
    std::array<int16_t, 4> reserved = {};
};

static std::string table_path() { return folders.user_files + "zordrgb.lib"; }

static std::vector<PrinterRecord> read_table(const Bytes& bytes)
{
    ByteReader file(bytes);
    const size_t count = file.u16();
    std::vector<PrinterRecord> table(std::min(count, file.left() / record_size));  // only whole records
    for (PrinterRecord& record : table) {
        record.printer = fmt_read_text(file, name_width, FieldShift::name);
        record.adjustment.feed_file = fmt_read_text(file, file_width, FieldShift::name);
        record.adjustment.offset.x = file.f32(), record.adjustment.offset.y = file.f32();
        for (int16_t& value : record.reserved)
            value = file.i16();
    }
    return table;
}

static bool write_table(const std::vector<PrinterRecord>& table)
{
    ByteWriter file;
    file.u16(static_cast<uint16_t>(table.size()));
    for (const PrinterRecord& record : table) {
        fmt_write_text(file, record.printer, name_width, FieldShift::name);
        fmt_write_text(file, record.adjustment.feed_file, file_width, FieldShift::name);
        file.f32(static_cast<float>(record.adjustment.offset.x));
        file.f32(static_cast<float>(record.adjustment.offset.y));
        for (const int16_t value : record.reserved)
            file.i16(value);
    }
    return write_file(table_path(), file.result());
}

static std::vector<PrinterRecord>::iterator find(std::vector<PrinterRecord>& table, const std::string& printer)
{
    return std::ranges::find(table, printer.substr(0, name_width), &PrinterRecord::printer);
}

std::optional<PrinterAdjustment> prt_lookup_printer_adjustment(const std::string& printer)
{
    std::vector<PrinterRecord> table = read_table(last_seen_file(table_path()));
    const auto record = find(table, printer);
    return record == table.end() ? std::nullopt : std::optional(record->adjustment);
}

std::vector<std::string> prt_adjusted_printers()
{
    std::vector<std::string> printers;
    for (const PrinterRecord& record : read_table(last_seen_file(table_path())))
        printers.push_back(record.printer);
    return printers;
}

bool prt_save_printer_adjustment(const std::string& printer, PointMm offset)
{
    const FileTurn turn(table_path());
    const std::optional<Bytes> bytes = turn ? read_shared_file(table_path()) : std::nullopt;
    if (!bytes)
        return false;
    std::vector<PrinterRecord> table = read_table(*bytes);
    auto record = find(table, printer);
    if (record == table.end()) {
        if (table.size() == most_printers)
            return false;
        const std::string file = "ZORVERRGB" + std::to_string(table.size()) + ".lib";
        record = table.insert(table.begin(), {printer.substr(0, name_width), {{}, file.substr(0, file_width)}});
    }
    record->adjustment.offset = offset;
    record->reserved = {};
    return write_table(table);
}

// What the driver tells
static PointMm driver_offset(const std::string& printer, const DEVMODEA* settings)
{
    const UniqueDc info(CreateICA("WINSPOOL", printer.c_str(), nullptr, settings));
    if (!info)
        return {0, 0};
    constexpr double inch = 25.4;
    return {GetDeviceCaps(info.get(), PHYSICALOFFSETX) * inch / GetDeviceCaps(info.get(), LOGPIXELSX),
            GetDeviceCaps(info.get(), PHYSICALOFFSETY) * inch / GetDeviceCaps(info.get(), LOGPIXELSY)};
}

// What the driver tells of the paper on which users measure
static PointMm offset_of_test_paper(const std::string& printer)
{
    auto opened = prt_open_printer(printer);
    if (!opened)
        return driver_offset(printer, nullptr);
    prt_set_test_paper(*opened);
    return driver_offset(printer, &opened->mode());
}

PointMm prt_measured_offset(const std::string& printer, const DEVMODEA* settings, PointMm measured)
{
    if (!settings)
        return measured;
    const PointMm expected = offset_of_test_paper(printer), told = driver_offset(printer, settings);
    const double right = measured.x - expected.x, down = measured.y - expected.y;
    if (settings->dmOrientation != DMORIENT_LANDSCAPE)
        return {told.x + right, told.y + down};
    const bool other_way = DeviceCapabilitiesA(printer.c_str(), nullptr, DC_ORIENTATION, nullptr, nullptr) == 270;
    return other_way ? PointMm{told.x + down, told.y - right} : PointMm{told.x - down, told.y + right};
}

PointMm prt_printer_offset(const std::string& printer, const DEVMODEA* settings)
{
    const auto adjustment = prt_lookup_printer_adjustment(printer);
    if (adjustment)
        return prt_measured_offset(printer, settings, adjustment->offset);
    return settings ? driver_offset(printer, settings) : offset_of_test_paper(printer);
}

static bool has_back_offset(const std::string& printer) { return !ini_read(printer, "XOffset Back").empty(); }

bool prt_is_back_adjusted(const std::string& printer)
{
    return has_back_offset(printer) || prt_lookup_printer_adjustment(printer);
}

PointMm prt_back_side_offset(const std::string& printer, const DEVMODEA* settings)
{
    if (!has_back_offset(printer))
        return prt_printer_offset(printer, settings);
    return prt_measured_offset(printer, settings,
                               {ini_read_decimal(printer, "XOffset Back"), ini_read_decimal(printer, "YOffset Back")});
}

void prt_save_back_side_offset(const std::string& printer, PointMm offset)
{
    ini_write(printer, "XOffset Back", decimal_text(offset.x, 1));
    ini_write(printer, "YOffset Back", decimal_text(offset.y, 1));
}
