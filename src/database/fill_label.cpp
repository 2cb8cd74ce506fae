#include "database/fill_label.h"

#include <algorithm>
#include <limits>
#include <map>
#include <span>
#include <utility>

#include "barcode/barcode_element.h"
#include "barcode/barcode_request.h"
#include "barcode/barcode_size.h"
#include "barcode/pdf417_element.h"
#include "barcode/special_fields.h"
#include "database/article_number.h"
#include "database/broken_text.h"
#include "database/data_source.h"
#include "database/field_lines.h"
#include "doc/document_operations.h"
#include "formats/label_places.h"
#include "geometry/centring.h"
#include "geometry/element_size.h"
#include "geometry/field_place.h"
#include "geometry/fitted.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "kits/imaging/dib_transform.h"
#include "picture/picture_element.h"
#include "picture/picture_loading.h"
#include "support/file_stamp.h"

void dbs_ask_for_pictures(Document label, const TableRows& table, int record, FileFinder& search)
{
    const std::vector<std::string>& values = table.records.at(record - 1);
    for (const Elements* elements : doc_element_lists(label))
        for (const ElementRecord& field : *elements)
            if (field.kind == ElementKind::db_field && field.db_table < static_cast<int>(values.size()) &&
                dbs_is_picture_field(label.database.field_name(field.db_table)))
                search.find(values[field.db_table], label.database.path);
}

struct UnreadPicture {
    std::string path;
    FileStamp stamp;
    bool is_damaged = false;  // else another program may have held it for a while: it is tried again
};

// That a picture cannot be read is told once, not for each record.
static Dib load_picture(const std::string& path)
{
    static std::vector<UnreadPicture> told;
    const FileStamp stamp = read_file_stamp(path).value_or(FileStamp());
    const auto known = std::ranges::find_if(told, [&](const auto& t) { return t.path == path && t.stamp == stamp; });
    if (known == told.end()) {
        Dib picture = pic_load_file_dib(path);
        if (!picture)
            told.push_back({path, stamp});
        return picture;
    }
    if (known->is_damaged)  // which can take long to find out
        return {};
    LoadedPicture picture = pic_load_file(path);
    known->is_damaged = picture.error == PictureError::damaged;
    return std::move(picture.dib);
}

static void turn_box(ElementRecord& element)
{
    if (element.runs_upright())
        std::swap(element.box_width, element.box_height);
}

// What cannot be loaded leaves its place empty: the user was told, and labels should not show the names of files.
static void show_picture(const Document& label, ElementRecord& field, const std::string& value)
{
    const std::string path = doc_find_file(value, label.database.path);
    Dib picture = path.empty() ? Dib() : load_picture(path);
    const uint8_t look = field.style_flags & (style_mirrored | style_transparent);
    if (picture && field.box_height == 0) {
        const View view = geo_unit_view(label);
        const ElementRecord whole = pic_make_element(picture, path, {view.label_width_px, view.label_height_px});
        field.box_width = whole.box_width, field.box_height = whole.box_height;
    }
    turn_box(field);
    pic_take_picture(field, std::move(picture), path.empty() ? doc_whole_path(value, label.database.path) : path);
    field.kind = ElementKind::db_picture;
    field.style_flags = look;
    field.text.clear();
}

// Texts turn about the point where they start, barcodes lie in their box.
static void keep_start_in_place(ElementRecord& element)
{
    const SIZE size = geo_get_label_size(element);
    if (element.angle == 90 || element.angle == 180)
        element.top -= size.cy;
    if (element.angle == 180 || element.angle == 270)
        element.left -= size.cx;
}

static bool show_pdf417(ElementRecord& field, const std::string& value)
{
    auto symbol = bc_build_pdf417({.text = value}, field);
    if (!symbol)
        return false;
    keep_start_in_place(*symbol);
    field = std::move(*symbol);
    return true;
}

static bool show_barcode(const Document& label, ElementRecord& field, Symbology symbology, const std::string& value)
{
    const bool lacks_digit = bc_row(symbology).in_pairs && value.size() % 2;
    auto barcode = bc_build_element(bc_request_for_code(symbology, lacks_digit ? "0" + value : value), field);
    if (!barcode)
        return false;
    barcode->set_usual_width(0);
    const int usual = field.usual_width();
    const double widened = usual > 0 ? double(field.box_width) / usual : 1;  // the user may want it larger or lower
    const bool had_box = field.box_height > 0;                               // on old labels fields had none
    bc_size_by_bar(*barcode, geo_get_room_along(label, barcode->angle),
                   had_box ? bc_natural_bar(*barcode) * widened : 1);
    if (had_box)
        barcode->box_height = usual > 0 ? field.box_height : std::min(barcode->box_height, field.box_height);
    keep_start_in_place(*barcode);
    field = std::move(*barcode);
    return true;
}

// Price lists have the short numbers of small packages in the same column.
static Symbology symbology_of(Symbology column, const std::string& value)
{
    const bool is_short =
        column == Symbology::ean13 && bc_is_proven(Symbology::ean8, bc_suit_text(Symbology::ean8, value));
    return is_short ? Symbology::ean8 : column;
}

static bool show_special(const Document& label, ElementRecord& field, const TableRows& table, const std::string& value)
{
    const SpecialField* special = dbs_special_field(label.database.field_name(field.db_table));
    if (!special || value.empty())
        return false;
    if (special->barcode) {
        const Symbology symbology = symbology_of(*special->barcode, value);
        const auto code = dbs_article_number(symbology, table, field.db_table, value);
        return code && show_barcode(label, field, symbology, *code);
    }
    if (special->name == pdf417_field.name)
        return show_pdf417(field, value);
    show_picture(label, field, value);
    return true;
}

bool dbs_has_fields(const Document& label)
{
    return doc_has_fields(label.labels[label.current_label].elements) ||
           std::ranges::any_of(label.parts, doc_has_fields);
}

void dbs_show_text(ElementRecord& field, const std::string& value) { field.show_value(dbs_on_one_line(value)); }

// The label itself and the parts that are filled with it: on a sheet of several labels, those beside another one wait
// for the record of that one.
static std::vector<int> surfaces_of(const Document& label)
{
    std::vector<int> surfaces = {-1};
    for (int part = 0; part < static_cast<int>(label.parts.size()); ++part) {
        const int beside = ovl_label_of_part(label.format, part);
        if (label.labels.size() == 1 || beside < 0 || beside == label.current_label)
            surfaces.push_back(part);
    }
    return surfaces;
}

template <class Change>
static void change_surfaces(Document& label, Change change)
{
    const int open_part = label.current_part;
    for (const int surface : surfaces_of(label)) {
        label.current_part = surface;
        change(label.elements());
    }
    label.current_part = open_part;
}

// Nothing when the table is away or has lost the column of the field
static std::shared_ptr<const TableRows> read_table_of(const Document& label, const ElementRecord& field)
{
    const auto table = dbs_read_table(label.database);
    return table && field.db_table < static_cast<int>(table->fields.size()) ? table : nullptr;
}

void dbs_give_barcode_box(const Document& label, ElementRecord& field)
{
    constexpr size_t enough_records = 1000;
    const auto barcode = dbs_barcode_of_field(label.database.field_name(field.db_table));
    if (!barcode || field.box_height > 0)
        return;
    ElementRecord sized = field;
    sized.box_height = std::numeric_limits<int16_t>::max();
    SIZE largest = {};
    double usual_width = 0;  // where the label has room for it
    const auto look_at = [&](const TableRows& table, const std::string& value) {
        ElementRecord code = sized;
        if (!show_special(label, code, table, value))
            return;
        largest = {std::max<LONG>(largest.cx, code.box_width), std::max<LONG>(largest.cy, code.box_height)};
        usual_width = std::max(usual_width, bc_element_symbol(code)->width * bc_natural_bar(code));
    };
    if (const auto table = read_table_of(label, field))
        for (const auto& record : std::span(table->records).first(std::min(table->records.size(), enough_records)))
            look_at(*table, record.at(field.db_table));
    if (largest.cx == 0)
        look_at({}, std::string(std::max<size_t>(bc_row(*barcode).digits + 1, 8), '0'));
    field.box_width = largest.cx, field.box_height = largest.cy;
    field.set_usual_width(rounded(usual_width));
    field.size_kept = 1;  // also in files
}

static void fill_fields(Document& label, Elements& elements, const TableRows& table, int record)
{
    const std::vector<std::string>& values = table.records[record - 1];
    const std::vector<FieldLine> lines = dbs_find_joined_lines(label);
    for (const FieldLine& line : lines)
        dbs_lay_in_line(label, line);
    std::map<int, std::string> texts;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i) {
        ElementRecord& element = elements[i];
        if (element.kind != ElementKind::db_field)
            continue;
        const bool is_there = element.db_table >= 0 && element.db_table < static_cast<int>(values.size());
        const std::string value = is_there ? values[element.db_table] : "";  // else the table has lost it
        if (show_special(label, element, table, value))
            continue;
        dbs_show_text(element, value);
        texts[i] = value;
    }
    for (const FieldLine& line : lines) {
        dbs_join_words(label, line);
        for (const FieldLine::Word& word : line.words)
            texts[word.element] = elements[word.element].text;
    }
    for (const auto& [field, value] : texts)
        dbs_break_text(label, field, value);
    geo_settle_elements(label, elements);
}

bool dbs_fill_label_from_record(Document& label, const TableRows& table, int record)
{
    if (record < 1 || record > static_cast<int>(table.records.size()))
        return false;
    if (label.database.fields.empty())
        dbs_read_fields(label.database);
    bool& is_limited = label.labels[label.current_label].work_area_in_force;
    const bool was_limited = std::exchange(is_limited, false);  // it only helps while the label is made
    change_surfaces(label, [&](Elements& elements) { fill_fields(label, elements, table, record); });
    is_limited = was_limited;
    return true;
}

// Inside its box a picture may keep its proportions; an ordinary one fills it.
static void make_ordinary_picture(ElementRecord& picture)
{
    keep_start_in_place(picture);
    if (picture.keeps_proportions() && picture.bitmap) {
        const RECT place =
            fitted({0, 0, picture.box_width, picture.box_height}, pic_rotated_size(picture.bitmap, picture.angle));
        picture.left += cut(place.left / dots_per_unit);
        picture.top += cut(place.top / dots_per_unit);
        picture.box_width = width_of(place);
        picture.box_height = height_of(place);
    }
    picture.set_keeps_proportions(false);
    picture.kind = ElementKind::picture;
}

ElementRecord dbs_fill_field(const Document& label, ElementRecord field, const std::string& value, FileFinder& search)
{
    const std::string column = label.database.field_name(field.db_table);
    if (dbs_is_picture_field(column))
        search.find(value, label.database.path);
    const auto table = dbs_barcode_of_field(column) ? read_table_of(label, field) : nullptr;  // knows its numbers
    const TableRows no_table = {};
    if (!show_special(label, field, table ? *table : no_table, value)) {
        field.text = dbs_on_one_line(value);
        field.become_text();
    }
    if (field.kind == ElementKind::db_picture)
        make_ordinary_picture(field);
    field.db_table = 0;
    return field;
}

static void make_ordinary(const Document& label, Elements& elements)
{
    std::vector<LabelPoint> places;  // of all fields first: paired ones depend on each other
    for (const ElementRecord& element : elements)
        places.push_back(element.kind == ElementKind::db_field ? geo_get_field_place(label, elements, element)
                                                               : LabelPoint{element.left, element.top});
    for (size_t i = 0; i < elements.size(); ++i) {
        ElementRecord& element = elements[i];
        if (element.kind == ElementKind::db_picture)
            make_ordinary_picture(element);
        if (element.kind == ElementKind::db_field) {
            element.left = places[i].x, element.top = places[i].y;
            element.become_text();
        }
        if (element.pair_index != 0)  // centred as one; each for itself, both would lie in the middle
            element.set_state(state_centred | state_centred_vertically, false);
        element.pair_index = element.partner = element.db_table = 0;
    }
    std::erase_if(elements, &ElementRecord::has_only_begun);
}

void dbs_make_ordinary(Document& label)
{
    change_surfaces(label, [&](Elements& elements) { make_ordinary(label, elements); });
    if (!doc_has_table_values(label) && !doc_has_edit_boxes(label))
        label.database = {};
}
