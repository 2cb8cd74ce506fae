#include "formats/format_lookup.h"

#include <algorithm>
#include <cmath>
#include <regex>

#include "formats/format_applier.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "formats/product.h"
#include "support/text.h"

// Which number a group of the database has in `SheetFormat`
static int group_number(int database_group)
{
    return database_group == 12 ? format_group_register : database_group - 1;
}

// The record that stands nearest to the front of its group; of several such the one whose group is named first.
static std::optional<SheetFormat> find_in_groups(const FormatCode& code, std::initializer_list<int> groups)
{
    const FormatRecord* found = nullptr;
    size_t found_index = SIZE_MAX;
    int found_group = 0;
    for (const int group : groups) {
        const std::vector<FormatRecord>& records = format_group(group);
        const auto record =
            std::find_if(records.begin(), records.end(), [&](const FormatRecord& r) { return r.code == code; });
        size_t index = record - records.begin();
        const FormatRecord* match = record == records.end() ? nullptr : &*record;
        if (group == 1 && code == "vo" && records.size() > 1)  // always the second business card
            match = &records[1], index = 0;
        if (match && index < found_index)
            found = match, found_index = index, found_group = group;
    }
    if (!found)
        return std::nullopt;
    return fmt_apply_record(*found, group_number(found_group));
}

bool fmt_is_envelope(const SheetFormat& format)
{
    if (format.group != format_group_own || format.label_count() > 1)
        return format.group == format_group_envelope;
    return std::ranges::any_of(format_group(format_group_envelope + 1), [&](const FormatRecord& envelope) {
        constexpr double rounding_mm = 0.5;
        return std::abs(envelope.sheet_width - format.sheet_width) < rounding_mm &&
               std::abs(envelope.sheet_height - format.sheet_height) < rounding_mm;
    });
}

std::string fmt_shown_name(const std::string& name)
{
    static const std::regex measures("([0-9])\\.([0-9] x [0-9]+)\\.");
    return std::regex_replace(name, measures, "$1,$2,");
}

std::string fmt_settings_key(const FormatCode& code, const std::string& name)
{
    return code == own_format_code ? code + trimmed(name) : code;
}

static std::optional<SheetFormat> find_own_format(const std::string& key)
{
    for (const FormatRecord& record : own_formats())
        if (fmt_settings_key(record.code, record.name) == key)
            return fmt_apply_record(record, format_group_own);
    return std::nullopt;
}

std::optional<FoundFormat> fmt_select_by_code(const FormatCode& wanted, int doc_kind)
{
    FormatCode code = wanted.substr(0, 2);
    if (const OldCode* old = fmt_old_code(code, doc_kind)) {
        code = old->code;
        if (old->doc_kind == 1)
            doc_kind = 0;  // labels of older versions that are business cards today
    }

    std::optional<SheetFormat> format;
    switch (doc_kind) {
    case 0:
        format = find_in_groups(code, {1});
        break;
    case 1:
        format = find_in_groups(code, {1, 2, 3, 5, 7, 4, 12, 6});
        break;
    case 2:
        format = find_in_groups(code, {11, 9, 10, 12});
        break;
    case 3:
        format = find_in_groups(code, {8});
        break;
    case 4:
        format = find_in_groups(code, {4});
        break;
    }
    if (!format && code == own_format_code)
        format = find_own_format(wanted);
    if (!format)
        return std::nullopt;
    return FoundFormat{*std::move(format), doc_kind};
}

std::optional<FoundFormat> fmt_select_under_any_kind(const FormatCode& code, int doc_kind)
{
    for (const int kind : {doc_kind, 0, 1, 2, 3, 4})
        if (auto found = fmt_select_by_code(code, kind))
            return found;
    return std::nullopt;
}

std::optional<SheetFormat> fmt_find_by_code(const FormatCode& wanted, int doc_kind)
{
    const auto find = [](const FormatCode& code) {
        return find_in_groups(code, {1, 2, 3, 5, 7, 6, 8, 4, 11, 9, 10, 12});
    };
    const FormatCode code = wanted.substr(0, 2);
    if (const auto found = find(code))  // some old codes are those of other sheets today
        return found;
    const OldCode* old = fmt_old_code(code, doc_kind);
    return old && old->doc_kind != 1 ? find(FormatCode(old->code)) : std::nullopt;
}
