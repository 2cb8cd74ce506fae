#include "print/misfits.h"

#include <algorithm>
#include <array>
#include <optional>

#include "barcode/special_fields.h"
#include "doc/document_operations.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/run_together.h"
#include "geometry/text_box_layout.h"
#include "geometry/widest_appearance.h"
#include "kits/tables/cell_formula.h"
#include "picture/shapes.h"
#include "render/cut_letters.h"
#include "support/measure.h"

// How far it reaches beyond the left, top, right and bottom of the label's rectangle
using Reach = std::array<int, 4>;

static Reach reach_of(const Document& label, const Elements& elements, const ElementRecord& element)
{
    ElementRecord printed = geo_get_printed_appearance(label, elements, element);
    printed.series_count = 0;  // alone, not as wide as those still to come
    const Overhang out = geo_get_overhang({label, View()}, printed);
    return {out.left, out.top, out.right, out.bottom};
}

// The name of a column stands in the design for texts of any length: the user laid but their beginning.
static ElementRecord as_laid(const Document& label, ElementRecord element, const char* beginning)
{
    if (element.kind == ElementKind::db_field && !geo_is_special_field(label, element))
        element.show_value(beginning);
    return element;
}

static int missing_at_sides(const Reach& printed, const Reach& designed)
{
    constexpr int rounding = 1;  // places are whole units
    int missing = 0;
    for (size_t side = 0; side < printed.size(); ++side)
        if (printed[side] > std::max(designed[side], 0) + rounding)
            missing = std::max(missing, printed[side]);
    return missing;
}

// At its sides the user lays over the edge what shall be cut there. Nothing on the work surface stops him, or a change
// of the format, at an edge of other shape.
int prt_find_missing(const Document& label, const Elements& printed, const Elements& designed, size_t i)
{
    const ElementRecord& element = printed[i];
    const int missing = draw_find_cut_letters(label, printed, element);
    const bool has_design = i < designed.size();
    if (has_design && element == designed[i])
        return missing;
    const Reach reach = reach_of(label, printed, element);
    if (missing_at_sides(reach, {}) == 0)
        return missing;
    const bool may_be_so = has_design && !element.is_barcode();  // nobody can read a part of one
    const Reach before = may_be_so ? reach_of(label, designed, as_laid(label, designed[i], "")) : Reach();
    return std::max(missing, missing_at_sides(reach, before));
}

static std::optional<Lack> lack_of_value(const Document& label, const ElementRecord& field)
{
    if (field.kind != ElementKind::db_field)
        return std::nullopt;
    if (!field.shows_value())
        return Lack::record;
    if (field.db_table < 0)
        return Lack::column;
    if (is_cell_error(field.text))
        return Lack::value;
    if (!field.text.empty())
        return geo_is_special_field(label, field) ? std::optional(Lack::barcode) : std::nullopt;
    return dbs_barcode_of_field(label.database.field_name(field.db_table)) ? std::optional(Lack::code) : std::nullopt;
}

static std::string name_of_column(const ElementRecord& field)
{
    const std::string name = doc_designed_name(field);
    return name.empty() ? field.designed_text() : name;
}

// ---- Texts beside each other and beside pictures

static RECT place_beside_others(const Document& label, const Elements& elements, const ElementRecord& element)
{
    const bool is_line = element.is_text() && element.kind != ElementKind::text_box && element.arc_amount == 0 &&
                         !element.text.empty();  // as the field of a photo that a record does not have
    if ((!is_line && !element.is_picture()) || element.angle % 90 != 0 || element.has_state(state_not_printed))
        return {};
    return geo_get_exact_box({label, geo_unit_view(label)}, geo_get_printed_appearance(label, elements, element));
}

// Two words with less than a thin blank between them are read as one. Pictures hide the letters below them, not those
// above.
static bool run_together(const ElementRecord& a, RECT box, const ElementRecord& above, RECT other, SharedHeight shared)
{
    constexpr int touching = 2;
    const bool are_joined = a.has_state(state_joined) && above.has_state(state_joined);  // with the blanks they need
    if (a.is_text() && above.is_text() && (a.angle - above.angle) % 180 == 0)
        for (RECT* text : {&box, &other}) {
            if (a.runs_upright())
                *text = geo_as_if_level(*text);
            const int thin_blank = (height_of(*text) + 4) / 5;  // a whole one has a quarter of their height
            text->right += are_joined ? -touching : touching + thin_blank;
        }
    return a.is_text() && geo_run_together(a, box, above, other, shared);
}

// Nobody can read them, so they are not meant to lie there. A text below its like is a shadow; names of columns only
// keep the place of what is printed.
static bool cover_each_other(const ElementRecord& a, RECT box, const ElementRecord& b, RECT other)
{
    const auto is_printed_so = [](const ElementRecord& e) {
        return e.is_text() && (e.kind != ElementKind::db_field || e.shows_value());
    };
    if (a.runs_upright() && b.runs_upright())
        box = geo_as_if_level(box), other = geo_as_if_level(other);
    return is_printed_so(a) && is_printed_so(b) && a.text != b.text && geo_run_together(a, box, b, other);
}

static bool is_frame(const ElementRecord& element)
{
    const ShapeCode code = ShapeCode::of(element);
    return element.kind == ElementKind::shape && code.form != form_line && code.fill == fill_none &&
           !element.has_state(state_not_printed);
}

// Out of the frame in which the value begins, or into one that stands beside it
static bool runs_over_line(RECT value, RECT beginning, RECT frame, bool is_upright)
{
    constexpr int touching = 2;
    if (is_upright)
        for (RECT* box : {&value, &beginning, &frame})
            *box = geo_as_if_level(*box);
    if (2 * (std::min(value.bottom, frame.bottom) - std::max(value.top, frame.top)) < height_of(value))
        return false;
    const auto lies_in = [&](const RECT& box) {
        return box.left >= frame.left - touching && box.right <= frame.right + touching;
    };
    const auto lies_beside = [&](const RECT& box) {
        return box.left >= frame.right - touching || box.right <= frame.left + touching;
    };
    return (lies_in(beginning) && !lies_in(value)) || (lies_beside(beginning) && !lies_beside(value));
}

static std::vector<std::string> values_over_frames(const Document& label, const Elements& printed,
                                                   const Elements& designed)
{
    if (std::ranges::none_of(printed, is_frame))
        return {};  // for each of thousands of records
    std::vector<std::string> found;
    for (size_t i = 0; i < std::min(printed.size(), designed.size()); ++i) {
        if (!printed[i].shows_value() || printed[i].kind != ElementKind::db_field || printed[i].text.empty())
            continue;
        Elements laid = designed;
        laid[i] = as_laid(label, laid[i], "M");
        const RECT value = place_beside_others(label, printed, printed[i]),
                   beginning = place_beside_others(label, laid, laid[i]);
        for (const ElementRecord& frame : printed)
            if (is_frame(frame) && !IsRectEmpty(&value) &&
                runs_over_line(value, beginning, geo_get_exact_box({label, geo_unit_view(label)}, frame),
                               printed[i].runs_upright()))
                found.push_back(doc_summary(printed[i]) + " + " + doc_summary(frame));
    }
    return found;
}

// A value that is longer than its design or has more lines may run into the next one.
static std::vector<std::string> texts_run_together(const Document& label, const Elements& printed,
                                                   const Elements& designed)
{
    std::vector<std::string> found;
    std::vector<RECT> boxes;
    for (const ElementRecord& element : printed)
        boxes.push_back(place_beside_others(label, printed, element));
    const auto were_so = [&](size_t i, size_t j) {
        if (j >= designed.size())
            return false;
        if (printed[i] == designed[i] && printed[j] == designed[j])
            return true;
        Elements laid;
        for (const ElementRecord& element : designed)
            laid.push_back(as_laid(label, element, "M"));
        return run_together(laid[i], place_beside_others(label, laid, laid[i]), laid[j],
                            place_beside_others(label, laid, laid[j]), SharedHeight::as_laid);
    };
    for (size_t i = 0; i < printed.size(); ++i)
        for (size_t j = i + 1; j < printed.size(); ++j) {
            const auto shared = j < designed.size() ? SharedHeight::as_laid : SharedHeight::for_more_lines;
            if (!run_together(printed[i], boxes[i], printed[j], boxes[j], shared))
                continue;
            std::string both = doc_summary(printed[i]) + " + " + doc_summary(printed[j]);
            const bool may_be_meant =
                !cover_each_other(printed[i], boxes[i], printed[j], boxes[j]) || doc_accepted_texts.contains(both);
            if (!may_be_meant || !were_so(i, j))
                found.push_back(std::move(both));
        }
    return found;
}

std::vector<Misfit> prt_find_misfits(const Document& sheet, int label, int part, const Elements& printed,
                                     const Elements& designed)
{
    Document room;  // without a work area: that only helps while the label is made
    room.format = sheet.format, room.database = sheet.database, room.current_part = part;
    room.help_lines = sheet.help_lines;  // they hold fields
    std::vector<Misfit> misfits;
    for (size_t i = 0; i < printed.size(); ++i) {
        const ElementRecord& element = printed[i];
        if (element.has_state(state_not_printed))
            continue;
        if (const auto lack = lack_of_value(room, element))
            misfits.push_back(
                {label, part, *lack == Lack::barcode ? doc_summary(element) : name_of_column(element), *lack});
        if (element.kind == ElementKind::text_box)
            if (const std::string words = textbox_missing_words(element); !words.empty())
                misfits.push_back({label, part, words, Lack::lines});
        const std::string whole = element.whole_text();
        const bool is_cut = whole.find_last_not_of(" \n") + 1 > element.text.size();
        if (is_cut && !doc_accepted_texts.contains(whole))
            misfits.push_back({label, part, whole, Lack::letters});
        if (const int missing = prt_find_missing(room, printed, designed, i); missing > 0)
            misfits.push_back({label, part, doc_summary(geo_get_printed_appearance(room, printed, element)), Lack::room,
                               units_to_mm(missing)});
    }
    for (const auto find : {&texts_run_together, &values_over_frames})
        for (const std::string& texts : find(room, printed, designed))
            misfits.push_back({label, part, texts, Lack::gap});
    return misfits;
}
