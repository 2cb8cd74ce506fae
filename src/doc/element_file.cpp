#include "doc/element_file.h"

#include <cmath>
#include <utility>

#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/field_alignment.h"
#include "support/file_fields.h"

constexpr int newest_element_layout = 4;
constexpr int round_cut = 2, sub_kind_round_picture = 0x2000;  // an ellipse of it is shown

// Pictures that show what lies in an outline at any angle: they are kept as polygon pictures with the same mark.
template <class Element>
static bool is_outlined_picture(const Element& e)
{
    return e.kind == ElementKind::polygon_picture && (e.sub_kind & sub_kind_round_picture) != 0;
}

// Character colours and second texts came with version 19 of the label files.
static bool has_char_colors(const ElementRecord& element, int version)
{
    return version >= 19 && element.has_state(state_char_colors) && element.has_trait(trait_char_colors);
}

template <class File, class Element>
static void head_fields(File& file, Element& e)
{
    file.words(e.left, e.top, e.right, e.bottom, e.weight, e.font_width, e.font_height, e.italic);
    if (e.kind == ElementKind::shape)
        file.words(e.x2, e.y2, e.angle, e.charset, e.strike_out);
    else
        file.words(e.underline, e.strike_out, e.angle, e.charset, e.style_flags);
}

static bool is_text_series(ElementKind kind)
{
    return kind == ElementKind::register_series || kind == ElementKind::month_series;
}

static int extension_words(ElementKind kind)
{
    if (kind == ElementKind::db_field)
        return 8;
    return kind == ElementKind::db_edit_box || is_text_series(kind) ? 4 : 0;
}

template <class File, class Element, class Database>
static void extension_fields(File& file, Element& e, int words, Database& database)
{
    if (words == 0)
        return;
    if (e.kind == ElementKind::db_edit_box) {
        file.words(e.ref_a, e.db_table);
        file.dwords(e.db_value);
        return;
    }
    if (e.kind != ElementKind::db_field && !is_text_series(e.kind))
        return;
    file.words(e.ref_a, e.kind == ElementKind::db_field ? e.db_table : e.ref_b);
    if (words > 2)
        file.words(e.pair_index, e.partner);
    if (words > 4 && e.kind == ElementKind::db_field) {
        file.words(database.source_kind, database.table_pick);
        file.text(database.table, max_side_text_length);
        file.unused(2);
    }
}

template <class File, class Element>
static void arc_fields(File& file, Element& e)
{
    file.reals(e.arc_amount);
    if (e.arc_amount != 0)
        file.words(e.ref_a, e.arc_radius, e.arc_extra);
    else
        file.unused(2);
}

static void old_arc_fields(FieldReader& file, ElementRecord& e, int layout)
{
    uint8_t circle_part = 0;
    file.reals(e.arc_amount);
    file.words(circle_part);
    if (e.arc_amount != 0)
        e.ref_a = circle_part;
    if (layout == 2)
        file.unused(6);
}

template <class File, class Element>
static void style_fields(File& file, Element& e)
{
    file.dwords(e.gradient_color);
    file.words(e.state_flags, e.gradient_dir, e.letter_spacing, e.sub_kind, e.first_char_offset);
    file.dwords(e.color2, e.group_number);
    file.words(e.help_line, e.help_line_align);
    if (e.is_picture() || is_outlined_picture(e)) {
        file.words(e.pic_width, e.pic_height, e.crop[0], e.crop[1], e.crop[2], e.crop[3]);
    } else {
        file.dwords(e.box_color, e.origin, e.edition);  // older programs skip the last two and write 0
    }
}

template <class File, class Element>
static void common_fields(File& file, Element& e)
{
    file.dwords(e.color);
    file.words(e.size_kept);
    if (e.size_kept == 1) {
        if (e.is_cut_picture())
            file.words(e.orig_width, e.orig_height);
        else
            file.words(e.box_width, e.box_height);
    }
    file.text(e.face_name, max_face_length);
}

// Older programs end a text at the 0 behind it.
static void text_fields(FieldReader& file, ElementRecord& e)
{
    file.data(e.text, max_text_length);
    if (const size_t end = e.text.find('\0'); end != std::string::npos)
        e.typed = std::exchange(e.text, e.text.substr(0, end));
}

static void text_fields(FieldWriter& file, const ElementRecord& e)
{
    const bool is_cut = e.typed.size() <= max_text_length && e.whole_text() != e.text;
    file.data(is_cut ? e.typed : e.text, max_text_length);
}

template <class File, class Element, class Database>
static void kind_fields(File& file, Element& e, int version, Database& database)
{
    const auto second_text = [&] {
        if (version >= 19 && e.has_second_text())
            file.text(e.text2, max_side_text_length);
    };
    const auto char_colors = [&] {
        if (!has_char_colors(e, version))
            return;
        if constexpr (File::reading)
            for (COLORREF& color : e.char_colors.edit())
                file.dwords(color);
        else
            for (const COLORREF color : e.char_colors ? *e.char_colors : std::array<COLORREF, 256>())
                file.dwords(color);
    };

    switch (e.kind) {
    case ElementKind::old_picture:
    case ElementKind::pdf417:
    case ElementKind::symbol:
    case ElementKind::db_picture:
    case ElementKind::picture:
        file.text(e.source, max_text_length);
        if (e.kind == ElementKind::pdf417)
            file.data(e.memo, max_pdf417_length);
        second_text();
        break;
    case ElementKind::cut_picture:
        file.unused(2);
        file.words(e.cut_shape, e.box_width, e.box_height);
        file.text(e.source, max_text_length);
        break;
    case ElementKind::text:
        text_fields(file, e);
        second_text();
        char_colors();
        break;
    case ElementKind::barcode:
        file.text(e.source, max_text_length);
        file.text(e.text, max_text_length);
        second_text();
        break;
    case ElementKind::db_field:
        file.text(database.path, max_text_length);
        file.text(e.prefix.empty() ? e.text : e.prefix, max_text_length);  // the design's, also while a record is shown
        char_colors();
        break;
    case ElementKind::edit_box:
        file.text(e.text, max_text_length);
        file.text(e.source, max_text_length);
        break;
    case ElementKind::db_edit_box:
        file.text(database.path, max_text_length);
        file.text(e.source, max_text_length);
        break;
    case ElementKind::polygon:
        file.points(e.points);
        break;
    case ElementKind::polygon_picture:
        file.points(e.points);
        file.text(e.source, max_text_length);
        if (is_outlined_picture(e))
            second_text();
        break;
    case ElementKind::running_number:
    case ElementKind::register_series:
    case ElementKind::month_series:
        file.text(e.source, max_text_length);
        file.text(e.prefix, max_side_text_length);
        file.text(e.text2, max_side_text_length);
        file.text(e.text, max_text_length);
        file.words(e.sub_kind, e.series_count, e.series_step, e.link_number);
        break;
    case ElementKind::year:
        file.text(e.text, max_text_length);
        char_colors();
        break;
    case ElementKind::text_shape:
        file.text(e.text, max_text_length);
        file.points(e.points);
        file.points(e.points2);
        if constexpr (File::reading)
            file.unused(9 * file.bytes.u16());  // outline as drawn last
        else
            file.unused(2);
        break;
    case ElementKind::memo:
        file.text(e.memo, max_memo_length);
        break;
    case ElementKind::text_box:
        file.text(e.source, max_box_text_length);
        second_text();
        break;
    case ElementKind::shape:
        file.unused(2);
        break;
    }
}

static void write_fields(ByteWriter& bytes, const ElementRecord& element, const DatabaseLink& database)
{
    FieldWriter file(bytes);
    const int extension = extension_words(element.kind);
    file.words(element.kind);
    head_fields(file, element);
    file.words(extension);
    extension_fields(file, element, extension, database);
    file.words(newest_element_layout);
    arc_fields(file, element);
    style_fields(file, element);
    file.words(element.group_ref, element.group_dx, element.group_dy);
    common_fields(file, element);
    kind_fields(file, element, label_file_version, database);
}

void doc_write_element(ByteWriter& bytes, const ElementRecord& element, const DatabaseLink& database)
{
    if (element.is_series() && element.text.empty()) {  // the end of a series: nothing is counted here any more
        ElementRecord text = element;
        text.kind = ElementKind::text;
        return doc_write_element(bytes, text, database);
    }
    if (element.kind == ElementKind::picture && element.cut_shape == round_cut) {
        ElementRecord picture = element;
        picture.sub_kind |= sub_kind_round_picture, picture.cut_shape = 0;
        return doc_write_element(bytes, picture, database);
    }
    if (element.kind == ElementKind::picture && element.points) {
        ElementRecord picture = element;
        picture.kind = ElementKind::polygon_picture;
        picture.sub_kind |= sub_kind_round_picture;
        picture.orig_width = element.box_width, picture.orig_height = element.box_height;
        return doc_write_element(bytes, picture, database);
    }
    if (element.is_barcode() && g_element_engines.barcode_to_file) {
        ElementRecord barcode = element;
        g_element_engines.barcode_to_file(barcode);
        return write_fields(bytes, barcode, database);
    }
    write_fields(bytes, element, database);
}

constexpr int largest_letters = 6000;  // dots, half a metre

static void limit_pen_width(ElementRecord& e)
{
    if (e.weight < 0 || e.weight > 99)
        e.weight = e.weight < 0 ? 0 : 1;
}

// The box of a line lies round its two ends, with half the pen on each side.
static void box_from_ends(ElementRecord& e)
{
    const LabelPoint a = e.first_end(), b = e.second_end();
    const int half_pen = e.pen_width() / 2;
    e.left = std::min(a.x, b.x) - half_pen, e.right = std::max(a.x, b.x) + half_pen;
    e.top = std::min(a.y, b.y) - half_pen, e.bottom = std::max(a.y, b.y) + half_pen;
    e.box_width = e.right - e.left, e.box_height = e.bottom - e.top;
}

static void box_from_points(ElementRecord& e)
{
    LabelPoint low = {INT16_MAX, INT16_MAX}, high = {0, 0};
    for (const PointList* list : {&e.points, &e.points2})
        for (const LabelPoint& point : *list ? **list : std::vector<LabelPoint>()) {
            low = {std::min(low.x, point.x), std::min(low.y, point.y)};
            high = {std::max(high.x, point.x), std::max(high.y, point.y)};
        }
    e.ref_a = e.box_width = std::max(high.x - low.x, 0);
    e.ref_b = e.box_height = std::max(high.y - low.y, 0);
}

// What files hold in another way than the program
static void take_into_program(ElementRecord& e, const ElementFileContext& context)
{
    if (!std::isfinite(e.arc_amount))
        e.arc_amount = 0;
    if (!e.is_drawn() && !e.has_picture())  // letters far larger than any sheet would fill the memory when drawn
        for (int* size : {&e.font_height, &e.font_width})
            *size = std::clamp(*size, -largest_letters, largest_letters);
    if (context.version <= 17)
        e.color2 = e.color;
    if (!has_char_colors(e, context.version))
        e.set_state(state_char_colors, false);

    switch (e.kind) {
    case ElementKind::old_picture:
        e.kind = ElementKind::picture;
        break;
    case ElementKind::pdf417:
        e.text = "PDF 417";
        if (!e.has_style(style_pdf417_text))
            e.source = e.memo.substr(0, max_text_length);
        break;
    case ElementKind::cut_picture:
        e.ref_a = e.box_width, e.ref_b = e.box_height;
        break;
    case ElementKind::shape:
        limit_pen_width(e);
        box_from_ends(e);
        break;
    case ElementKind::barcode:
        if (context.version <= 16)
            e.face_name.clear();
        break;
    case ElementKind::polygon:
        limit_pen_width(e);
        box_from_points(e);
        break;
    case ElementKind::polygon_picture:
        if (is_outlined_picture(e)) {
            e.kind = ElementKind::picture;
            e.sub_kind &= ~sub_kind_round_picture;
            e.box_width = std::exchange(e.orig_width, 0), e.box_height = std::exchange(e.orig_height, 0);
            break;
        }
        [[fallthrough]];
    case ElementKind::text_shape:
        box_from_points(e);
        break;
    case ElementKind::running_number:
        if (e.sub_kind != 0 && e.sub_kind != sub_kind_number_as_text)
            e.size_kept = 1;
        break;
    case ElementKind::db_field:
        // Where the user has kept a field in the middle, it had an alignment of its own beside that.
        if (const std::string name = doc_designed_name(e);
            e.has_state(state_centred) && e.ref_a != field_centred && e.arc_amount == 0 && !name.empty())
            doc_align_field(e, name, field_centred);
        [[fallthrough]];
    case ElementKind::register_series: {
        // Older programs knew from the alignment alone that an element stays centred.
        const int centred = e.kind == ElementKind::db_field ? field_centred : 1;
        if (e.ref_a == centred && e.arc_amount == 0 && !e.has_state(state_centred)) {
            e.set_state(state_centred, true);
            e.set_state(state_centred_vertically, context.work_area_turned);
        }
        break;
    }
    case ElementKind::db_edit_box:
        e.db_value = std::max(e.db_value, 1);
        break;
    case ElementKind::picture:
        e.cut_shape = e.sub_kind & sub_kind_round_picture ? round_cut : 0;
        e.sub_kind &= ~sub_kind_round_picture;
        break;
    case ElementKind::symbol:
    case ElementKind::db_picture:
    case ElementKind::text:
    case ElementKind::edit_box:
    case ElementKind::year:
    case ElementKind::month_series:
    case ElementKind::memo:
    case ElementKind::text_box:
        break;
    }
}

std::optional<ElementRecord> doc_parse_element(ByteReader& bytes, const ElementFileContext& context)
{
    FieldReader file(bytes);
    ElementRecord e;
    file.words(e.kind);
    if (!doc_kind_exists(e.kind))
        return std::nullopt;
    head_fields(file, e);

    uint16_t extension = 0, layout = 0;
    DatabaseLink database = context.database ? *context.database : DatabaseLink();
    file.words(extension);
    extension_fields(file, e, extension, database);
    file.words(layout);
    if (layout >= 3) {
        arc_fields(file, e);
        style_fields(file, e);
        if (layout >= 4)
            file.words(e.group_ref, e.group_dx, e.group_dy);
    } else if (layout > 0) {
        old_arc_fields(file, e, layout);
    }
    common_fields(file, e);
    kind_fields(file, e, context.version, database);
    if (bytes.failed())
        return std::nullopt;

    take_into_program(e, context);
    if (e.is_barcode() && g_element_engines.barcode_from_file)
        g_element_engines.barcode_from_file(e);
    if (context.database && !database.path.empty())
        *context.database = std::move(database);
    return e;
}
