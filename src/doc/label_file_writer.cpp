#include <algorithm>
#include <optional>

#include "doc/element_file.h"
#include "doc/label_file.h"
#include "doc/label_file_fields.h"
#include "formats/label_places.h"

static LabelFileHead head_of(const Document& d, const SaveOptions& options)
{
    LabelFileHead head;
    const bool known_zoom = d.zoom_percent != 0 && d.zoom_percent != 45;  // files have no number for 45 %
    head.zoom = static_cast<uint16_t>(known_zoom ? d.zoom_percent : d.doc_kind);
    const LabelPosition& current = d.labels[d.current_label];
    for (int i = 0; i < d.work_area_count; ++i)
        head.work_areas.push_back({d.work_areas[i], current.work_area_in_force && current.work_area_kind == i});
    for (int i = 0; i < static_cast<int>(d.labels.size()); ++i) {
        const int number = options.single_label && i == 0 ? d.current_label : i;  // alone it is the file's first
        const LabelPosition& label = d.labels[number];
        head.labels.push_back({label.work_area_kind, label.work_area_in_force});
    }
    return head;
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
        e.angle = background.angle;
        e.set_style(style_mirrored, background.mirrored);
        if (e.angle % 180 != 0)
            std::swap(e.pic_width, e.pic_height);
        e.set_picture_file(background.picture_file);
        return e;
    }
    constexpr int filled_rectangle = 4, gradient_rectangle = 152;
    const bool gradient = background.kind == LabelBackground::gradient;
    e.kind = ElementKind::shape;
    e.right = e.box_width = extent(d.format.scaled_label_width(), 1);
    e.bottom = e.box_height = extent(d.format.scaled_label_height(), 1);
    e.set_ends({0, 0}, {e.right, e.bottom});
    e.set_shape_code(gradient ? gradient_rectangle : filled_rectangle);
    e.color = background.color, e.set_pen_color(background.color);
    e.gradient_color = gradient ? background.second_color : background.color;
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

// A label alone takes the parts along that go with it, such as the strips beside a disc: there it is the first. Parts
// of the others stay behind with them.
static std::vector<Elements> parts_to_write(const Document& d, const SaveOptions& options)
{
    std::vector<Elements> parts = d.parts;
    for (int part = 0; options.single_label && part < static_cast<int>(parts.size()); ++part) {
        const int label = ovl_label_of_part(d.format, part);
        if (label < 0)
            continue;  // it is on the sheet only once
        const int taken = label == 0 ? d.current_label : label == d.current_label ? 0 : label;
        const bool stays_behind = taken != d.current_label && !d.labels[taken].elements.empty();
        parts[part] = stays_behind ? Elements() : d.parts[ovl_part_like(d.format, part, taken)];
    }
    return parts;
}

Bytes doc_build_label_file(const Document& d, const SaveOptions& options)
{
    ByteWriter bytes;
    FieldWriter file(bytes);
    file.words(label_file_version);
    const LabelFileHead head = head_of(d, options);
    head_fields(file, head, d);
    format_fields(file, d.format);
    if (d.format.is_banner() || d.format.is_own())
        measure_fields(file, d.format);
    if (d.format.is_banner())
        file.words(d.banner_kind, d.banner_pages);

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
        for (const Elements& part : parts_to_write(d, options))
            write_elements(file, part, std::nullopt, d.database);
    }
    return bytes.take();
}
