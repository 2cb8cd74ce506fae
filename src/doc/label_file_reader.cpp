#include <algorithm>
#include <ranges>

#include "doc/document_operations.h"
#include "doc/element_file.h"
#include "doc/label_file.h"
#include "doc/label_file_fields.h"
#include "doc/label_file_kinds.h"
#include "formats/format_applier.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "formats/product.h"
#include "formats/zoom_steps.h"
#include "support/files.h"
#include "support/paths.h"

bool doc_is_single_label_file(std::string_view path)
{
    return !label_file_kinds[label_file_kind(path, kind_sheet)].is_sheet;
}

bool doc_is_single_label(const Document& document)
{
    return std::ranges::none_of(document.parts, doc_is_filled) &&
           std::ranges::none_of(document.labels | std::views::drop(1), doc_is_filled, &LabelPosition::elements);
}

std::optional<bool> doc_is_sheet_by_name(std::string_view path)
{
    return path.empty() || label_file_kind(path) == kind_series ? std::nullopt
                                                                : std::optional(!doc_is_single_label_file(path));
}

bool doc_opens_as_sheet(const Document& document, std::string_view path)
{
    return doc_is_sheet_by_name(path).value_or(!doc_is_single_label(document));
}

// Before it, help lines were measured from the label, and the oldest programs still wrote files of their own kinds.
constexpr int first_current_version = 20;

static void read_head(FieldReader& file, Document& d)
{
    LabelFileHead head;
    head_fields(file, head, d);

    const auto is_shown = [&](const ZoomStep& step) { return step.percent == head.zoom; };
    d.zoom_percent = head.zoom == whole_page_percent || std::ranges::any_of(zoom_steps, is_shown) ? head.zoom : 0;
    std::ranges::copy(head.work_areas, d.work_areas.begin());
    d.work_area_count = static_cast<int>(head.work_areas.size());
    d.labels.resize(std::max<size_t>(head.labels.size(), 1));
    for (size_t i = 0; i < head.labels.size(); ++i)
        if (const auto& area = head.labels[i]; area.kind >= 0 && area.kind < max_work_areas)
            d.labels[i].work_area_kind = area.kind, d.labels[i].work_area_in_force = area.in_force;
    std::erase_if(d.help_lines, [](const HelpLine& line) { return !line.is_sound(); });
    if (d.orientation != 1 && (d.orientation < 0 || d.orientation > 270 || d.orientation % 90 != 0))
        d.orientation = 0;
}

static bool read_measures(FieldReader& file, Document& d)
{
    SheetFormat& format = d.format;
    const bool is_banner = format.is_banner();
    measure_fields(file, format);
    if (file.bytes.failed() || format.name.size() > own_name_length || !fmt_can_be_laid_out(fmt_own_record(format)))
        return false;

    format.paper_code = static_cast<int16_t>(fmt_paper_of_size(format.sheet_width, format.sheet_height));
    format.hide_sheet_panel = is_banner;
    if (is_banner) {
        file.words(d.banner_kind, d.banner_pages);
        format.category = category_banner;
        format.max_zoom = 200;
    } else {
        format.code = own_format_code;
        format.category = category_own;
        format.group = format_group_own;
        fmt_read_own_shape(format);
        fmt_choose_default_zoom(format);
    }
    d.doc_kind = 1;
    return true;
}

static LoadError read_format(FieldReader& file, Document& d, int version, bool is_import)
{
    SheetFormat named;
    if (is_import)
        named.code = version == 3 ? "vo" : "iv";
    else
        format_fields(file, named);
    const auto is_margin = [](double mm) { return mm >= 0 && mm_to_units(mm) < INT16_MAX; };  // as places are kept
    if (file.bytes.failed() || !is_margin(named.surface_margin_x) || !is_margin(named.surface_margin_y))
        return LoadError::damaged;

    d.format.code = named.code;
    if (d.format.is_banner() || d.format.is_own()) {
        if (!read_measures(file, d))
            return LoadError::damaged;
    } else if (auto found = fmt_select_under_any_kind(named.code, d.doc_kind)) {
        d.format = std::move(found->format);
        d.doc_kind = static_cast<int16_t>(found->doc_kind);
    } else {
        return LoadError::unknown_format;
    }
    d.format.surface_margin_x = named.surface_margin_x;
    d.format.surface_margin_y = named.surface_margin_y;
    if (version < first_current_version)
        for (HelpLine& line : d.help_lines) {
            line.position += static_cast<float>(named.surface_margin_y / 2);
            line.start += static_cast<float>(named.surface_margin_x / 2);
        }
    d.labels.resize(d.format.label_count());
    d.parts.resize(fmt_product(d.format.code).parts.size());
    return LoadError::none;
}

static void take_background(LabelBackground& background, const ElementRecord& element)
{
    background.printed = !element.has_state(state_not_printed);
    background.color = element.color;
    background.second_color = element.gradient_color;
    background.gradient_dir = element.gradient_dir;
    background.picture_file = element.picture_file();
    background.kind = element.is_picture()         ? LabelBackground::picture
                      : element.shape_code() > 149 ? LabelBackground::gradient
                                                   : LabelBackground::colour;
    background.angle = element.is_picture() ? element.angle : 0;
    background.mirrored = element.is_picture() && element.has_style(style_mirrored);
}

struct ElementReading {
    ByteReader& file;
    LabelFile& result;
    ElementFileContext context;

    // False when a record cannot be read: what follows is lost.
    bool read(Elements& elements, size_t most)
    {
        const size_t count = file.u16();
        elements.reserve(std::min(count, most));
        for (size_t i = 0; i < count; ++i) {
            std::optional<ElementRecord> element = doc_parse_element(file, context);
            if (!element)
                return false;
            if (element->has_state(state_background))
                take_background(result.document.background, *element);
            else if (elements.size() < most)
                elements.push_back(*std::move(element));
            else
                result.whole = false;
        }
        return !file.failed();
    }

    bool read_parts()
    {
        std::vector<Elements>& parts = result.document.parts;
        if (parts.empty() || file.left() == 0)
            return true;
        const size_t count = file.u16();
        if (count > max_parts)
            return false;
        Elements surplus;
        for (size_t i = 0; i < count; ++i)
            if (!read(i < parts.size() ? parts[i] : surplus, i < parts.size() ? max_part_elements : 0))
                return false;
        return true;
    }
};

static LoadError read_labels(ElementReading& reading, const LabelFileOptions& options)
{
    std::vector<LabelPosition>& labels = reading.result.document.labels;
    const size_t capacity = max_elements / labels.size();
    const size_t limit = options.single_label ? 1 : options.most_labels > 0 ? options.most_labels : labels.size();
    for (size_t i = 0; i < std::min(limit, labels.size()); ++i) {
        if (!reading.read(labels[i].elements, capacity))
            return LoadError::damaged;
        if (options.go_on && !options.go_on(static_cast<int>(i + 1), static_cast<int>(labels.size())))
            return LoadError::cancelled;
    }
    // A single label is followed by empty ones.
    for (size_t i = limit; i < labels.size() && reading.file.left() > 0; ++i)
        if (reading.file.u16() != 0) {
            reading.result.whole = false;
            return LoadError::none;
        }
    return reading.read_parts() ? LoadError::none : LoadError::damaged;
}

// Files of the oldest programs hold one label without a format.
static LoadError read_import(ElementReading& reading, bool for_all_labels)
{
    std::vector<LabelPosition>& labels = reading.result.document.labels;
    if (!reading.read(labels[0].elements, max_elements / labels.size()))
        return LoadError::damaged;
    if (for_all_labels)
        for (LabelPosition& label : labels)
            label.elements = labels[0].elements;
    return LoadError::none;
}

static bool is_known_version(int version)
{
    return (version >= 2 && version <= 5) || (version >= 16 && version <= label_file_version);
}

LabelFile doc_parse_label_file(std::span<const uint8_t> bytes, const std::string& name, const LabelFileOptions& options)
{
    LabelFile result;
    Document& d = result.document;
    ByteReader in(bytes);
    FieldReader file(in);
    const int version = in.u16();
    if (!is_known_version(version)) {
        result.error = LoadError::unknown_version;
        return result;
    }
    const bool is_vit = has_extension(name, ".vit");
    result.is_older = version < first_current_version;
    result.is_import = result.is_older && (is_vit || has_extension(name, ".vms"));

    read_head(file, d);
    result.error = in.failed() ? LoadError::damaged : read_format(file, d, version, result.is_import);
    if (result.error != LoadError::none)
        return result;

    result.whole = true;
    const bool turned = d.orientation == 90 || d.orientation == 270;
    ElementReading reading{in, result, {version, turned, &d.database}};
    result.error = result.is_import ? read_import(reading, is_vit) : read_labels(reading, options);
    result.whole = result.whole && result.error == LoadError::none;
    doc_check_references(d);
    return result;
}

LabelFile doc_read_label_file(const std::string& path, const LabelFileOptions& options)
{
    LabelFile result;
    const std::optional<FileStamp> stamp = read_file_stamp(path);
    const std::optional<Bytes> bytes = read_file(path);
    if (bytes && !bytes->empty()) {
        result = doc_parse_label_file(*bytes, path, options);
        result.as_read = {stamp, hash_of_contents(*bytes)};
    } else {
        result.error = bytes || !file_exists(path) ? LoadError::missing : LoadError::unreadable;
    }
    return result;
}

LabelFile doc_read_label_file(const std::string& path)
{
    LabelFileOptions options;
    options.single_label = doc_is_single_label_file(path);
    return doc_read_label_file(path, options);
}
