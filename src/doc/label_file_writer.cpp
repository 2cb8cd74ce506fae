#include <algorithm>
#include <optional>

#include "doc/element_file.h"
#include "doc/label_file.h"
#include "doc/label_file_fields.h"

static constexpr int newest_header_level = 6;

static void write_header(FieldWriter& file, const Document& d, const SaveOptions& options)
{
    const bool known_zoom = d.zoom_percent != 0 && d.zoom_percent != 45;  // files have no number for 45 %
    file.words(label_file_version, d.doc_kind, known_zoom ? d.zoom_percent : d.doc_kind, newest_header_level);
    file.words(d.database.index_tag);

    file.words(d.work_area_count);
    for (int i = 0; i < d.work_area_count; ++i)
        work_area_fields(file, d.work_areas[i]);

    file.words(d.labels.size());
    for (int i = 0; i < static_cast<int>(d.labels.size()); ++i) {
        const int number = options.single_label && i == 0 ? d.current_label : i;  // alone it is the file's first
        const LabelPosition& label = d.labels[number];
        file.words(label.work_area_kind,
                   number == d.current_label ? d.work_areas[label.work_area_kind].defined : label.work_area_defined);
    }

    const RegisterDivision& tabs = d.division;
    file.words(tabs.tabs, tabs.style | tabs.letters << 1 | tabs.numbers << 2 | tabs.printed << 3, d.guide_variant,
               d.guide_option);

    file.words(d.help_lines.size());
    for (const HelpLine& line : d.help_lines)
        help_line_fields(file, line);
    file.unused(4);

    description_fields(file, d.description);
    file.unused(2);
    file.words(d.orientation);
    const WorkAreaPicture& picture = d.work_area_picture;
    if (picture.file.empty()) {
        file.words(4);  // in place of a name's length: the colour follows
        file.dwords(picture.color);
    } else {
        file.text(picture.file.size() == 4 ? ".\\" + picture.file : picture.file, max_text_length);
    }
}

static void write_format(FieldWriter& file, const Document& d)
{
    const SheetFormat& format = d.format;
    if (format.surface_margin_x != 0 || format.surface_margin_y != 0) {
        file.bytes.text(margins_mark);
        file.bytes.text(format.code);
        file.reals(format.surface_margin_x, format.surface_margin_y);
        file.unused(12);
    } else {
        file.bytes.text(format.code);
    }
    if (format.is_banner()) {
        file.text(format.name, longest_banner_name);
        measure_fields(file, format);
        file.words(d.banner_kind, d.banner_pages);
    } else if (format.is_own()) {
        file.text(format.name, longest_own_name);
        measure_fields(file, format);
    }
}

// The background travels as an element in front of all others.
static std::optional<ElementRecord> background_element(const Document& d)
{
    const LabelBackground& background = d.background;
    if (background.kind == LabelBackground::none)
        return std::nullopt;
    const auto extent = [](double scaled_mm, double per_unit) {
        return static_cast<int16_t>(std::min(static_cast<int>(scaled_mm * mm_to_px_base) * per_unit, 32767.0));
    };
    ElementRecord e;
    e.state_flags = state_background;
    e.set_state(state_not_printed, !background.printed);

    if (background.kind == LabelBackground::picture) {
        e.kind = ElementKind::picture;
        e.right = e.box_width = e.pic_width = extent(d.format.scaled_label_width(), dots_per_unit);
        e.bottom = e.box_height = e.pic_height = extent(d.format.scaled_label_height(), dots_per_unit);
        e.size_kept = 1;
        e.source = background.picture_file;
        return e;
    }
    constexpr int filled_rectangle = 4, gradient_rectangle = 152;
    const bool gradient = background.kind == LabelBackground::gradient;
    e.kind = ElementKind::shape;
    e.right = e.box_width = extent(d.format.scaled_label_width(), 1);
    e.bottom = e.box_height = extent(d.format.scaled_label_height(), 1);
    e.set_ends({0, 0}, {e.right, e.bottom});
    e.strike_out = gradient ? gradient_rectangle : filled_rectangle;
    e.color = e.color2 = background.color;
    e.gradient_color = gradient ? background.color2 : background.color;
    e.gradient_dir = gradient ? background.gradient_dir : 0;
    return e;
}

static void write_elements(FieldWriter& file, const Elements& elements, const std::optional<ElementRecord>& background,
                           const DatabaseLink& database)
{
    file.words(elements.size() + background.has_value());
    if (background)
        doc_write_element(file.bytes, *background, database);
    for (const ElementRecord& element : elements)
        doc_write_element(file.bytes, element, database);
}

Bytes doc_build_label_file(const Document& d, const SaveOptions& options)
{
    ByteWriter bytes;
    FieldWriter file(bytes);
    write_header(file, d, options);
    write_format(file, d);

    const std::optional<ElementRecord> background = background_element(d);
    if (options.single_label) {
        write_elements(file, d.labels[d.current_label].elements, background, d.database);
        file.unused(2 * (d.labels.size() - 1));
    } else {
        for (const LabelPosition& label : d.labels)
            write_elements(file, label.elements, background, d.database);
    }
    if (!d.parts.empty()) {
        file.words(d.parts.size());
        for (const Elements& part : d.parts)
            write_elements(file, part, std::nullopt, d.database);
    }
    return bytes.take();
}
