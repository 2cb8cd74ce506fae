#include "formats/own_formats.h"

#include <windows.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <ranges>
#include <set>
#include <span>

#include "formats/format_applier.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "formats/label_places.h"
#include "formats/recent_formats.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/settings.h"
#include "support/shared_file.h"
#include "support/text.h"
#include "ui/command_numbers.h"

static constexpr const char* names_section = "Formate";

static std::string record_name(const FormatRecord& record)
{
    return fill_in("%s %s %s x %s (%s x %s) %s", {record.brand, record.description, decimal_text(record.label_width, 1),
                                                  decimal_text(record.label_height, 1), std::to_string(record.columns),
                                                  std::to_string(record.rows), record.article_number});
}

int fmt_paper_of_size(double width_mm, double height_mm)
{
    static constexpr struct {
        double width, height;
        int code;
    } papers[] = {
        {210, 297, DMPAPER_A4}, {297, 420, DMPAPER_A3}, {148, 210, DMPAPER_A5}, {215.9, 279.4, DMPAPER_LETTER}};
    constexpr double rounding_mm = 0.05;  // files keep tenths
    for (const auto& paper : papers)
        if (std::abs(paper.width - width_mm) < rounding_mm && std::abs(paper.height - height_mm) < rounding_mm)
            return paper.code;
    return 0;
}

// Copies of fanfold formats stay on fanfold. All else follows the size: older files say A4 for all.
static void choose_paper(FormatRecord& record)
{
    if (record.paper_code != continuous_paper)
        record.paper_code = static_cast<int16_t>(fmt_paper_of_size(record.sheet_width, record.sheet_height));
}

FormatRecord fmt_own_record(const SheetFormat& format)
{
    FormatRecord record = {format};
    record.code = own_format_code;
    record.category = category_own;
    record.orientation = record.turn = record.extra_labels = 0;
    record.hide_sheet_panel = false;
    record.zoom_command = command_full_size;
    record.max_zoom = 400;
    choose_paper(record);
    record.name = record_name(record);
    return record;
}

// Files cut long names, mostly before the article number. Of several formats whose names are then alike the oldest,
// which lies behind the others, keeps its name, and the others get a number.
static void make_names_unique(OwnFormats& formats)
{
    std::set<std::string> taken;
    for (FormatRecord& format : std::views::reverse(formats)) {
        const std::string name = format.name.substr(0, own_name_length);
        format.name = name;
        for (int number = 2; !taken.insert(trimmed(format.name)).second; ++number) {
            const std::string end = " (" + std::to_string(number) + ")";
            format.name = trimmed(name.substr(0, own_name_length - end.size())) + end;
        }
    }
}

std::string fmt_number_behind_name(const FormatRecord& format)
{
    const std::string end = format.name.substr(std::min(format.name.rfind(" ("), format.name.size()));
    const bool is_number = end.find_first_not_of("0123456789", 2) == end.size() - 1;
    return is_number && !format.article_number.ends_with(end) ? end : "";
}

static OwnFormats parse_formats(std::span<const uint8_t> bytes)
{
    ByteReader file(bytes);
    const size_t count = std::min<size_t>(file.u16(), file.left() / own_record_size);
    OwnFormats formats;
    for (size_t i = 0; i < count; ++i) {
        FormatRecord record = fmt_unpack_record(file, RecordLayout::own_format);
        choose_paper(record);
        if (fmt_can_be_laid_out(record))
            formats.push_back(std::move(record));
    }
    make_names_unique(formats);
    return formats;
}

std::optional<OwnFormats> fmt_read_own_formats(const std::string& path)
{
    const std::optional<Bytes> bytes = read_file(path);
    return bytes ? std::optional(parse_formats(*bytes)) : std::nullopt;
}

bool fmt_write_own_formats(const std::string& path, const OwnFormats& formats)
{
    if (formats.size() > max_own_formats)
        return false;
    ByteWriter file;
    file.u16(static_cast<uint16_t>(formats.size()));
    uint16_t number = 0;
    for (FormatRecord record : formats) {
        record.number = ++number;
        fmt_pack_record(file, record, RecordLayout::own_format);
    }
    return write_file(path, file.result());
}

static OwnFormats library;

std::string own_library_path() { return join_path(folders.user_files, "redevuve.vur"); }
const OwnFormats& own_formats() { return library; }

bool fmt_load_own_library()
{
    const std::optional<Bytes> bytes = read_shared_file(own_library_path());
    if (bytes)
        library = parse_formats(*bytes);
    return bytes.has_value();
}

static auto find_named(const std::string& name) { return std::ranges::find(library, name, &FormatRecord::name); }

// Names are made of what users call a format and of its measures. One that a user gave a single label is in no library.
static bool is_named_after(const SheetFormat& label, const FormatRecord& own)
{
    SheetFormat named = label;
    named.brand = own.brand, named.article_number = own.article_number, named.description = own.description;
    return trimmed(fmt_own_record(named).name.substr(0, own_name_length)) == trimmed(label.name);
}

bool fmt_was_own_format(const SheetFormat& of_label, const SheetFormat& format)
{
    const auto now = find_named(format.name);
    return now != library.end() && find_named(of_label.name) == library.end() && is_named_after(of_label, *now);
}

bool fmt_has_old_measures(const SheetFormat& of_label)
{
    const auto is_as_it_was = [&](const FormatRecord& now) {
        return ovl_is_same_sheet(of_label, fmt_apply_record(now, format_group_own));
    };
    auto alike = library | std::views::filter([&](const FormatRecord& now) { return is_named_after(of_label, now); });
    return of_label.is_own() && !alike.empty() && std::ranges::none_of(alike, is_as_it_was);
}

static bool change_library(const std::function<void(OwnFormats& formats)>& change)
{
    const FileTurn turn(own_library_path());
    if (!turn || !fmt_load_own_library())
        return false;
    OwnFormats formats = library;
    change(formats);
    make_names_unique(formats);
    return fmt_write_own_formats(own_library_path(), formats) && fmt_load_own_library();
}

static auto find_seen(OwnFormats& formats, FormatRecord seen)
{
    return std::ranges::find_if(formats, [&](const FormatRecord& record) {
        seen.number = record.number;
        return record == seen;
    });
}

static void take_out(OwnFormats& formats, const FormatRecord& seen)
{
    if (const auto same = find_seen(formats, seen); same != formats.end())
        formats.erase(same);
}

bool fmt_has_own_format(FormatRecord seen)
{
    fmt_load_own_library();
    return find_seen(library, seen) != library.end();
}

void (*g_own_format_made)(const FormatCode&, const std::string&, const std::string&) = [](const auto&...) {};

static bool exchange_format(const FormatRecord* old, const SheetFormat* added)
{
    const bool changed = change_library([&](OwnFormats& formats) {
        if (old)
            take_out(formats, *old);
        if (added)
            formats.insert(formats.begin(), fmt_own_record(*added));
    });
    if (changed && added && (added->inner_diameter > 0 || added->corner_style)) {  // label files do not keep them
        SheetFormat named = *added;
        named.name = own_formats().front().name;
        fmt_write_own_format_ini(named);
    }
    if (changed && old && added) {
        const FormatRecord& made = own_formats().front();
        fmt_rename_chosen_format(fmt_settings_key(old->code, old->name), fmt_settings_key(made.code, made.name));
        g_own_format_made(old->code, old->name, made.name);
    }
    return changed;
}

bool fmt_add_own_format(const SheetFormat& format) { return exchange_format(nullptr, &format); }
bool fmt_replace_own_format(FormatRecord seen, const SheetFormat& format) { return exchange_format(&seen, &format); }
bool fmt_delete_own_format(FormatRecord seen) { return exchange_format(&seen, nullptr); }

bool fmt_add_new_own_formats(const OwnFormats& added)
{
    return change_library([&](OwnFormats& formats) {
        auto unknown =
            added | std::views::filter([known = formats](const FormatRecord& record) {
                return std::ranges::find(known, record.description, &FormatRecord::description) == known.end();
            });
        formats.insert(formats.begin(), unknown.begin(), unknown.end());
    });
}

void fmt_write_own_format_ini(const SheetFormat& format)
{
    const auto listed = [](int number) { return ini_read(names_section, std::to_string(number), "", own_formats_ini); };
    int number = 1;  // the count in the file may be anything
    while (!listed(number).empty() && listed(number) != format.name)
        ++number;
    if (listed(number).empty()) {
        ini_write(names_section, std::to_string(number), format.name, own_formats_ini);
        ini_write(names_section, "Anzahl", number, own_formats_ini);
    }

    const std::pair<const char*, double> measures[] = {{"Breite", format.label_width},
                                                       {"Höhe", format.label_height},
                                                       {"Xadd", format.pitch_x - format.label_width},
                                                       {"Yadd", format.pitch_y - format.label_height},
                                                       {"Xoff", format.left_offset},
                                                       {"Yoff", format.top_offset},
                                                       {"Blattw", format.sheet_width},
                                                       {"Blatth", format.sheet_height},
                                                       {"Innen", format.inner_diameter},
                                                       {"Loch", format.hole_diameter}};
    for (const auto& [key, value] : measures)
        ini_write(format.name, key, decimal_text(value, 1), own_formats_ini);
    ini_write(format.name, "Xanz", format.columns, own_formats_ini);
    ini_write(format.name, "Yanz", format.rows, own_formats_ini);
    ini_write(format.name, "Merk", format.shape_code, own_formats_ini);
    ini_write(format.name, "Ecken", format.corner_style, own_formats_ini);
}

// Another whole millimetre is that of a colleague who has changed the format since.
static double with_fraction(double whole_mm, const SheetFormat& format, const char* key)
{
    const double kept = ini_read_decimal(format.name, key, whole_mm, own_formats_ini);
    return static_cast<int>(kept) == static_cast<int>(whole_mm) ? kept : whole_mm;
}

void fmt_add_diameter_fractions(SheetFormat& format)
{
    format.inner_diameter = with_fraction(format.inner_diameter, format, "Innen");
    format.hole_diameter = with_fraction(format.hole_diameter, format, "Loch");
}

void fmt_read_own_shape(SheetFormat& format)
{
    auto known = find_named(format.name);
    if (known == library.end() && fmt_load_own_library())  // a colleague may have made it since
        known = find_named(format.name);
    if (known != library.end()) {
        format.corner_style = known->corner_style;
        format.inner_diameter = known->inner_diameter, format.hole_diameter = known->hole_diameter;
        fmt_add_diameter_fractions(format);
    } else {
        format.corner_style =
            static_cast<int16_t>(ini_read_int(format.name, "Ecken", format.corner_style, own_formats_ini));
        format.inner_diameter = ini_read_decimal(format.name, "Innen", format.inner_diameter, own_formats_ini);
        format.hole_diameter = ini_read_decimal(format.name, "Loch", format.hole_diameter, own_formats_ini);
    }
}
