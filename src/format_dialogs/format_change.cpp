#include "format_dialogs/format_change.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <numeric>
#include <optional>
#include <ranges>
#include <utility>
#include <vector>

#include "barcode/series.h"
#include "canvas/view_aids.h"
#include "canvas/work_areas.h"
#include "doc/candidate_format.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "formats/zoom_steps.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/quarter_turn.h"
#include "geometry/resizing.h"
#include "render/cut_letters.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/text.h"

// ---- Turning

static void turn_help_line(HelpLine& line, QuarterTurn turn, const SheetFormat& format)
{
    const double width = format.label_width + format.surface_margin_x;
    const double height = format.label_height + format.surface_margin_y;
    const HelpLine before = line;
    if (turn == QuarterTurn::clockwise) {
        line.start = static_cast<float>(height - before.position - (before.vertical ? before.length : 0));
        line.position = before.start;
    } else {
        line.start = before.position;
        line.position = static_cast<float>(width - before.start - (before.vertical ? 0 : before.length));
    }
    line.vertical = !before.vertical;
}

static void turn_labels(Document& document, QuarterTurn turn)
{
    SheetFormat& format = document.format;
    geo_reorient_all_labels(document, turn);
    for (HelpLine& line : document.help_lines)
        turn_help_line(line, turn, format);
    std::swap(format.label_width, format.label_height);
    std::swap(format.surface_margin_x, format.surface_margin_y);
}

void fmt_turn_contents(Document& document, int orientation)
{
    const int ahead = (orientation - document.orientation + 360) % 360;
    for (int turns = ahead == 180 ? 2 : ahead != 0; turns > 0; --turns)
        turn_labels(document, ahead == 270 ? QuarterTurn::clockwise : QuarterTurn::counter_clockwise);
    document.orientation = orientation;
}

static bool has_to_turn(const Document& document, const Document& sheet)
{
    const SheetFormat &from = document.format, &to = sheet.format;
    const bool was_lying = from.label_width > from.label_height;
    const bool changes = was_lying ? to.label_height > to.label_width : to.label_height < to.label_width;
    return changes && (document.orientation - sheet.orientation) % 180 != 0;
}

// ---- Scaling

static void scale_help_line(HelpLine& line, LabelGrowth growth, double corner_x_mm, double corner_y_mm)
{
    line.start = static_cast<float>((line.start - corner_x_mm) * growth.x + corner_x_mm);
    line.position = static_cast<float>((line.position - corner_y_mm) * growth.y + corner_y_mm);
    line.length = static_cast<float>(line.length * (line.vertical ? growth.y : growth.x));
}

static void scale_work_area(WorkArea& area, LabelGrowth growth, LabelPoint corner)
{
    area.x = static_cast<int16_t>(cut((area.x - corner.x) * growth.x) + corner.x);
    area.y = static_cast<int16_t>(cut((area.y - corner.y) * growth.y) + corner.y);
    area.width = static_cast<int16_t>(nearest(area.width * growth.x));
    area.height = static_cast<int16_t>(nearest(area.height * growth.y));
}

// Places and letters may shrink differently. What goes on where a text ends, such as its date, does so again, with the
// blank that may lie between them. Behind a number it keeps its place, which is the same on all labels.
static void keep_lines_joined(const Document& document, const Elements& before, Elements& elements)
{
    constexpr int touching = 2;
    const View seen = geo_unit_view(document, document.orientation);
    const auto box_of = [&](const ElementRecord& element) {
        const bool is_line = element.is_text() && element.kind != ElementKind::text_box && element.arc_amount == 0 &&
                             geo_add_orientation(seen, element.angle) == 0;
        return is_line ? geo_get_element_view_box({document, seen}, element) : RECT();
    };
    std::vector<RECT> boxes;
    std::ranges::transform(before, std::back_inserter(boxes), box_of);
    const auto goes_on = [&](size_t first, size_t next) {
        const RECT &text = boxes[first], &behind = boxes[next];
        const int gap = behind.left - text.right;
        return !IsRectEmpty(&text) && !IsRectEmpty(&behind) && !before[first].is_series() && gap >= -touching &&
               gap <= height_of(text) / 3 && std::abs(behind.bottom - text.bottom) <= touching;
    };
    std::vector<size_t> from_left(before.size());
    std::iota(from_left.begin(), from_left.end(), size_t{0});
    std::ranges::sort(from_left, {}, [&](size_t i) { return boxes[i].left; });
    const auto find_text_before = [&](size_t next) {
        return std::ranges::find_if(from_left, [&](size_t first) { return goes_on(first, next); });
    };
    const auto is_in_column = [&](size_t next) {  // of prices, which is close to the longest name alone
        return std::ranges::any_of(from_left, [&](size_t other) {
            const RECT &a = boxes[other], &b = boxes[next];
            return (std::abs(a.left - b.left) <= touching || std::abs(a.right - b.right) <= touching) &&
                   find_text_before(other) == from_left.end();
        });
    };
    for (const size_t next : from_left) {
        const auto text = find_text_before(next);
        if (text == from_left.end() || is_in_column(next))
            continue;
        const RECT &old = boxes[*text], joined = box_of(elements[*text]), apart = box_of(elements[next]);
        const int gap = MulDiv(boxes[next].left - old.right, height_of(joined), height_of(old));
        const POINT way = geo_label_direction(seen, {joined.right + gap - apart.left, joined.bottom - apart.bottom});
        geo_move_element(elements[next], way.x, way.y);
    }
}

namespace {
struct Centred {
    int element;
    bool across;  // the unturned label
};
}  // namespace

// Texts and barcodes in the middle between left and right, as they are read
static std::vector<Centred> find_centred(const Document& document)
{
    const View seen = geo_unit_view(document, document.orientation);
    const Elements& elements = document.elements();
    std::vector<Centred> centred;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i) {
        const View view = geo_view_to_read(seen, elements[i]);
        if (!elements[i].is_drawn() && !geo_is_sign(elements[i]) && geo_stands_in_middle({document, view}, i))
            centred.push_back({i, view.is_upright()});
    }
    return centred;
}

// Places grow with the label, letters only by its smaller side.
static void keep_in_middle(const Scene& units, const std::vector<Centred>& centred, Elements& elements,
                           LabelGrowth growth, LabelPoint corner)
{
    const RECT room = geo_get_room(units.document, units.view);
    const auto way = [](LONG sum_before, LONG sum, double factor, int margin) {
        return (nearest((sum_before - 2 * margin) * factor) + 2 * margin - static_cast<int>(sum)) / 2;
    };
    for (const auto& [index, across] : centred) {
        const RECT box = geo_get_element_box(units, elements[index]);
        if (across)
            geo_move_element(elements[index], way(room.left + room.right, box.left + box.right, growth.x, corner.x), 0);
        else
            geo_move_element(elements[index], 0, way(room.top + room.bottom, box.top + box.bottom, growth.y, corner.y));
    }
}

static std::vector<RECT> boxes_of(const Scene& units, const Elements& elements)
{
    std::vector<RECT> boxes;
    std::ranges::transform(elements, std::back_inserter(boxes),
                           [&](const ElementRecord& element) { return geo_get_element_box(units, element); });
    return boxes;
}

// Signs that lie over each other are one drawing, with the lines across them: it follows its largest sign. Lines and
// frames that are much longer or go round or across the label belong to that.
static void keep_drawings_whole(const Scene& units, const Elements& before, Elements& elements, double factor)
{
    constexpr double much_longer = 1.5;
    const std::vector<RECT> boxes = boxes_of(units, before);
    const auto length = [&](size_t i) { return std::max(width_of(boxes[i]), height_of(boxes[i])); };
    const RECT label = geo_get_room(units.document, units.view);
    const auto belongs_to_label = [&](size_t i) {
        const auto goes_across = [&](int extent, int room) {
            return extent <= before[i].pen_width() + 2 || extent > room * 3 / 4;  // a line is thin the other way
        };
        return geo_is_stretched(before[i]) && goes_across(width_of(boxes[i]), width_of(label)) &&
               goes_across(height_of(boxes[i]), height_of(label));
    };
    const auto lies_over = [&](size_t i, size_t sign) {
        RECT box = boxes[i], common;
        InflateRect(&box, 1, 1);  // a level line has no height
        return IntersectRect(&common, &box, &boxes[sign]) && length(i) <= length(sign) * much_longer;
    };
    std::vector<size_t> largest(before.size());
    std::iota(largest.begin(), largest.end(), size_t{0});
    for (size_t sign = 0; sign < before.size(); ++sign)
        for (size_t i = 0; i < before.size(); ++i) {
            if (!geo_is_sign(before[sign]) || !(before[i].is_drawn() || before[i].has_picture()) ||
                !lies_over(i, sign) || belongs_to_label(i))
                continue;
            size_t joins = largest[i], stays = largest[sign];
            if (geo_is_sign(before[joins]) && length(joins) > length(stays))
                std::swap(joins, stays);
            std::ranges::replace(largest, joins, stays);
        }
    for (size_t i = 0; i < before.size(); ++i) {
        if (largest[i] == i)
            continue;
        const ElementRecord &old = before[largest[i]], &now = elements[largest[i]];
        elements[i] = before[i];
        geo_scale_element(units, elements[i], factor, {old.left, old.top});
        geo_move_element(elements[i], now.left - old.left, now.top - old.top);
    }
}

// A number stays in its circle, a price on its star.
static void keep_on_signs(const Scene& units, const Elements& before, Elements& elements)
{
    const std::vector<RECT> boxes = boxes_of(units, before);
    for (size_t i = 0; i < elements.size(); ++i) {
        if (!before[i].is_text() || before[i].is_arc_text())
            continue;
        const POINT middle = {(boxes[i].left + boxes[i].right) / 2, (boxes[i].top + boxes[i].bottom) / 2};
        std::optional<size_t> sign;  // the smallest
        for (size_t j = 0; j < elements.size(); ++j)
            if (geo_is_sign(before[j]) && PtInRect(&boxes[j], middle) &&
                (!sign || width_of(boxes[j]) < width_of(boxes[*sign])))
                sign = j;
        if (!sign)
            continue;
        const RECT &old = boxes[*sign], now = geo_get_element_box(units, elements[*sign]),
                   box = geo_get_element_box(units, elements[i]);
        const double factor = static_cast<double>(width_of(now)) / width_of(old);
        geo_move_element(elements[i], nearest(now.left + (middle.x - old.left) * factor - (box.left + box.right) / 2.0),
                         nearest(now.top + (middle.y - old.top) * factor - (box.top + box.bottom) / 2.0));
    }
}

// The label grows inside its work surface, whose margins stay.
static void scale_labels(Document& document, LabelGrowth growth)
{
    if (growth.x == 1 && growth.y == 1)
        return;  // what lies a little beside something else may be meant to
    const SheetFormat& format = document.format;
    const double margin_x = format.surface_margin_x / 2, margin_y = format.surface_margin_y / 2;
    const LabelPoint corner = {cut(mm_to_units(margin_x) + 0.01), cut(mm_to_units(margin_y) + 0.01)};
    const View units = geo_unit_view(document);
    const auto open_label = document.current_label;
    for (document.current_label = 0; document.current_label < std::ssize(document.labels); ++document.current_label) {
        Elements& elements = document.elements();
        const Elements before = elements;
        const std::vector<Centred> centred = find_centred(document);
        for (ElementRecord& element : elements)
            geo_scale_with_label({document, units}, element, growth, corner);
        keep_in_middle({document, units}, centred, elements, growth, corner);
        keep_drawings_whole({document, units}, before, elements, std::min(growth.x, growth.y));
        keep_on_signs({document, units}, before, elements);
        keep_lines_joined(document, before, elements);
        geo_update_group_offsets(elements);
    }
    document.current_label = open_label;
    for (HelpLine& line : document.help_lines)
        scale_help_line(line, growth, margin_x, margin_y);
    for (int i = 0; i < document.work_area_count; ++i)
        scale_work_area(document.work_areas[i], growth, corner);
}

// ---- The new sheet

void fmt_lay_on_format(Document& document, const SheetFormat& format, bool had_room)
{
    const size_t count_before = document.labels.size();
    document.format.columns = format.columns;  // labels keep their order, and so what stands beside their numbers
    doc_set_format(document, format);
    const bool is_enlarged = format.surface_margin_x > 0 || format.surface_margin_y > 0;
    if (is_enlarged && had_room && !fmt_has_room_for_surface(format))
        canvas_set_work_surface_margins(document, 0, 0, false);
    if (document.labels.size() != count_before)
        ser_spread_all(document, count_before);
}

static void lay_on_sheet(Document& document, const Document& sheet, bool had_room)
{
    document.parts.clear();  // belong to their product
    document.doc_kind = sheet.doc_kind;
    document.banner_kind = sheet.banner_kind, document.banner_pages = sheet.banner_pages;
    document.guide_variant = sheet.guide_variant;
    SheetFormat format = sheet.format;
    format.surface_margin_x = document.format.surface_margin_x;
    format.surface_margin_y = document.format.surface_margin_y;
    // The chosen sheet was looked at by a whole label, which leaves no room for the overview.
    document.zoom_percent =
        format.hide_sheet_panel ? sheet.zoom_percent : zoom_step_of_command(format.zoom_command).percent;
    fmt_lay_on_format(document, format, had_room);
}

// On how many others a text lies as a whole. None: it is in line with one or lies over its edge
static std::optional<int> count_grounds(const Scene& units, const Elements& elements, size_t index,
                                        const ElementRecord& text)
{
    const RECT box = geo_get_element_box(units, text);
    int count = 0;
    for (size_t i = 0; i < elements.size(); ++i) {
        const RECT other = geo_get_element_box(units, elements[i]);
        RECT common;
        const bool meets = IntersectRect(&common, &box, &other),
                   in_line = elements[i].has_font() &&
                             (std::abs(box.left - other.left) <= 1 || std::abs(box.top - other.top) <= 1);
        if (i != index && (in_line || (meets && !EqualRect(&common, &box))))
            return std::nullopt;
        count += i != index && meets;
    }
    return count;
}

// The new sheet may have cut corners. Single texts come in from there; before printing the user is told of others.
static void leave_cut_corners(const Scene& units, Elements& elements)
{
    for (size_t i = 0; i < elements.size(); ++i) {
        const ElementRecord& text = elements[i];
        if (!text.is_text() || text.is_arc_text() || text.has_state(state_grouped) ||
            draw_find_cut_letters(units.document, elements, text) == 0)
            continue;
        ElementRecord moved = text;
        geo_leave_cut_corner(units, {&moved, 1});
        const auto grounds = count_grounds(units, elements, i, text);
        if (grounds && count_grounds(units, elements, i, moved) == grounds)
            elements[i] = std::move(moved);
    }
}

Document fmt_convert_document(Document document, const Document& sheet)
{
    document.current_part = -1;
    const bool had_room = fmt_has_room_for_surface(document.format);  // the user may want more than there is
    if (has_to_turn(document, sheet))
        fmt_turn_contents(document, sheet.orientation);
    const SheetFormat &from = document.format, &to = sheet.format;
    scale_labels(document, {to.label_width / from.label_width, to.label_height / from.label_height});
    lay_on_sheet(document, sheet, had_room);
    const View units = geo_unit_view(document);
    for (LabelPosition& label : document.labels)
        for (ElementRecord& element : label.elements) {
            if (geo_is_special_field(document, element))  // barcodes stay wide enough for readers
                geo_bring_onto_label({document, units}, element);
            view_align_element_to_help_line(document, element);
        }
    for (LabelPosition& label : document.labels)
        leave_cut_corners({document, units}, label.elements);
    return geo_settled_sheet(std::move(document));
}

// Series go on there, with what stands beside them on the labels that stay. The catalogue's mark is no loss.
static bool comes_on_next_sheets(const Elements& elements, const Document& document, int staying_labels)
{
    const auto has_all = [&](const LabelPosition& label) {
        return ser_share_series(elements, label.elements) &&
               std::ranges::all_of(elements, [&](const ElementRecord& element) {
                   return element.kind == ElementKind::memo || ser_find_in(label.elements, element) ||
                          std::ranges::any_of(label.elements, std::bind_front(ser_is_alike, std::cref(element)));
               });
    };
    return !doc_is_filled(elements) || std::ranges::any_of(document.labels | std::views::take(staying_labels), has_all);
}

static std::string name_of(const Elements& label)
{
    const auto text = std::ranges::find_if(label, &ElementRecord::is_text);
    return doc_summary(text == label.end() ? label.back() : *text);
}

std::vector<std::string> fmt_name_lost_labels(const Document& document, const SheetFormat& format)
{
    std::vector<std::string> lost;
    for (const Elements& part : document.parts | std::views::filter(doc_is_filled))
        lost.push_back(name_of(part));
    for (size_t i = format.label_count(); i < document.labels.size(); ++i)
        if (const Elements& label = document.labels[i].elements;
            !comes_on_next_sheets(label, document, format.label_count()))
            lost.push_back(fill_in(txt::element_auf_nr, {name_of(label), std::to_string(i + 1)}));
    return lost;
}

bool fmt_has_room_for_elements(const Document& document, const SheetFormat& format)
{
    const size_t most = max_elements / std::min(format.label_count(), max_label_positions);
    return std::ranges::all_of(document.labels,
                               [=](const LabelPosition& label) { return label.elements.size() <= most; });
}
