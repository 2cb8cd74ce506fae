#include "barcode_dialogs/series_maker.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <ranges>
#include <tuple>
#include <utility>
#include <vector>

#include "barcode/barcode_size.h"
#include "barcode/series_number.h"
#include "barcode_dialogs/barcode_maker.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "canvas/whole_series.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "doc/series_company.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/label_shape.h"
#include "geometry/new_element_fit.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "geometry/widest_appearance.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/text.h"
#include "text/new_text.h"
#include "text/text_look.h"
#include "ui/file_errors.h"
#include "ui/main_window.h"
#include "ui/questions.h"

// The series begins where the element before it did. That is the place of a text, but not that of a turned barcode: its
// box lies there.
static void take_place_of(const Scene& scene, const ElementRecord& before, ElementRecord& element)
{
    if (before.is_plain_text() && element.is_plain_text())
        return ser_follow_width(scene.document, element, before);
    if (before.is_arc_text() || before.is_barcode() == element.is_barcode())
        return geo_set_seen_place(scene, element, geo_get_seen_place(scene, before));
    const ElementRecord& barcode = element.is_barcode() ? element : before;
    const SIZE size = {barcode.box_width, barcode.box_height};
    const RECT box = geo_get_bounds(geo_get_turned_corners({0, 0}, size, barcode.angle));
    const int way = element.is_barcode() ? 1 : -1;
    element.move_to({element.left + way * box.left, element.top + way * box.top});
}

// On a label that has nothing yet, or copies of what another one has, a series stands where that one has its own: what
// is copied beside it fits there as well. It looks as new texts do, and has nothing else to do with the other one.
static std::optional<ElementRecord> find_series_to_go_by(const Document& document, ElementKind kind, int type)
{
    const Elements& open = document.elements();
    const auto is_in = [](const Elements& label, const ElementRecord& e) {
        return doc_find_origin(e.origin, label) >= 0;
    };
    std::optional<ElementRecord> found;  // on the nearest one before, else behind
    for (int label = 0; label < std::ssize(document.labels) && document.current_part < 0; ++label) {
        const Elements& there = document.labels[label].elements;
        if (label == document.current_label || !std::ranges::all_of(open, std::bind_front(is_in, std::cref(there))))
            continue;
        if (found && label > document.current_label)
            break;
        const auto series = std::ranges::find_if(there, [&](const ElementRecord& element) {
            return element.kind == kind && element.series_type() == type && !is_in(open, element);
        });
        if (series != there.end()) {
            found = series->is_barcode() ? *series : text_in_look_of(text_new_element(""), *series);
            ser_take_group_of(*found, {});
            found->origin = 0;
        }
    }
    return found;
}

static bool keeps_size(HWND owner, const ElementRecord& before, const ElementRecord& element)
{
    if (!before.is_barcode())
        return false;
    return (before.series_type() == element.series_type() && before.text.size() == element.text.size()) ||
           ui_ask_yes_no(owner, txt::soll_die_groesse_beibehalten_werden, txt::hinweis);
}

static bool has_only_series_of(const Elements& elements, const Elements& sheet)
{
    return std::ranges::all_of(elements, [&](const ElementRecord& element) {
        return element.kind == ElementKind::memo || ser_find_in(sheet, element);
    });
}

// Whether the open label is the first of its series and has more than these, while others of them have nothing else and
// none has anything of its own: a shorter series may have taken the rest along before. Records fill them with it
// anyway.
static bool do_others_lack_rest(const Document& document)
{
    const Elements& open = document.elements();
    Elements others;
    bool some_lack_it = false;
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label) {
        const Elements& elements = document.labels[label].elements;
        if (label == document.current_label || !ser_share_series(elements, open))
            continue;
        if (label < document.current_label)
            return false;
        std::ranges::copy(elements, std::back_inserter(others));
        some_lack_it |= has_only_series_of(elements, open);
    }
    std::erase_if(others, [&](const ElementRecord& element) { return std::ranges::count(open, element) > 0; });
    return some_lack_it && has_only_series_of(others, open) && !has_only_series_of(open, others) &&
           !doc_has_fields(open);
}

// What stands beside the first element of a series, beside the others too. A series among it counts on there.
static void take_rest_along(Document& document)
{
    const Elements first = document.elements();
    const Elements copied = ser_without_memo(first);
    for (LabelPosition& label : document.labels) {
        if (&label.elements == &document.elements() || !ser_share_series(label.elements, first))
            continue;
        const Elements before = std::exchange(label.elements, copied);
        for (ElementRecord& element : label.elements)
            if (const ElementRecord* numbered = ser_find_in(before, element)) {
                const ElementRecord like_first = std::exchange(element, *numbered);
                ser_take_group_of(element, like_first);
            }
    }
    for (int i = 0; i < static_cast<int>(first.size()); ++i)
        if (ser_is_spread(first[i]))
            ser_spread_series(document, i);
}

// With the rest of the label one question does for both.
static Answer ask_to_count_along(HWND owner, const Elements& same, bool others_lack_rest)
{
    std::vector<std::string> names;
    std::ranges::transform(same, std::back_inserter(names), doc_summary);
    const std::string question = fill_in(txt::soll_nummer_mitzaehlen, {ui_list_names(names)});
    if (others_lack_rest)
        return ui_ask_yes_no_cancel(owner, question + "\n\n" + ui_string(txt::uebriges_kommt_mit), txt::hinweis);
    return ui_ask_yes_no(owner, question, txt::hinweis) ? Answer::yes : Answer::no;
}

// Beside a new series that stands alone comes what stands beside each number of the one before, if the user wants it.
static bool take_company_along(HWND owner)
{
    Document& document = g_open.document;
    const Elements alone = document.elements();
    const auto earlier = document.labels | std::views::take(document.current_label) | std::views::reverse;
    const auto before = std::ranges::find_if(earlier, ser_has_series);
    if (document.current_part >= 0 || alone.size() != 1 || before == earlier.end())
        return false;
    const Elements there = before->elements;
    Elements label = ser_without_memo(there);
    doc_remove_elements(label, [&](const ElementRecord& element) {
        return !ser_is_spread(element) && std::ranges::any_of(document.labels, [&](const LabelPosition& other) {
            return ser_share_series(other.elements, there) && !ser_stands_among(other.elements, element);
        });
    });
    std::vector<std::string> names;
    std::ranges::transform(ser_without_series(label), std::back_inserter(names), doc_summary);
    if (names.empty() ||
        !ui_ask_yes_no(owner, fill_in(txt::neben_der_serie_davor, {ui_list_names(names)}), txt::hinweis))
        return false;
    *std::ranges::find_if(label, ser_is_spread) = alone[0];
    doc_remove_elements(label, [&](const ElementRecord& element) {
        return ser_is_spread(element) && !ser_is_same_series(element, alone[0]);
    });
    g_open.selection = {static_cast<int>(std::ranges::find_if(label, ser_is_spread) - label.begin())};
    document.elements() = std::move(label);
    return true;
}

// The selected series has stood on the open label alone until now.
static void show_on_other_labels(HWND owner, LabelChange& change, bool with_rest)
{
    Document& document = g_open.document;
    const bool lack_rest = do_others_lack_rest(document);
    const Elements same = ser_find_same_numbers(document, document.current_label);
    Answer answer = Answer::cancel;
    if (!same.empty())
        answer = ask_to_count_along(owner, same, lack_rest);
    else if (lack_rest && (with_rest || ui_ask_yes_no(owner, txt::serie_mit_uebrigen_elementen, txt::hinweis)))
        answer = Answer::no;
    if (lack_rest && answer != Answer::cancel)
        take_rest_along(document);
    if (answer == Answer::yes)
        ser_count_along(document, document.current_label, same);
    change.keep();
    const Elements& open = document.elements();
    if (!g_open.sheet_view && ser_count_labels(document, open[g_open.selection[0]]) > 1 && !doc_has_fields(open)) {
        g_open.sheet_view = true;                      // the file of a single label would lose the others
        ui_run_command(document.format.zoom_command);  // with room for the overview: what comes next is on one
    }
}

// Others directly behind a series that needs more labels make room for it if the user wants that: their numbers may be
// those that now come.
static void spread(HWND owner, bool needs_more, const std::function<int(Document&, Others)>& spread_series)
{
    Document replaced = g_open.document;
    const int count = needs_more ? spread_series(replaced, Others::replaced) : 0;
    if (count > 0 && ui_may_be_lost(owner, fill_in(txt::andere_serie_im_weg, {std::to_string(count)}), txt::hinweis))
        g_open.document = std::move(replaced);
    else
        spread_series(g_open.document, Others::passed_over);
}

static void spread_new_series(HWND owner, LabelChange& change)
{
    const bool has_company = take_company_along(owner);
    const int index = g_open.selection[0];
    const bool lacks_room = g_open.document.elements()[index].series_count > ser_labels_left(g_open.document);
    spread(owner, lacks_room,
           [=](Document& document, Others others) { return ser_spread_series(document, index, others); });
    show_on_other_labels(owner, change, has_company);
}

static bool insert_and_spread(HWND owner, ElementRecord element)
{
    LabelChange change;
    if (!canvas_insert_element(std::move(element)))
        return false;
    spread_new_series(owner, change);
    return true;
}

// The labels that a shorter series leaves are emptied with it. What the user has written on them alone may stay.
static void keep_own_texts(HWND owner, const Document& before, Document& document)
{
    std::vector<std::string> names;
    Document kept = document;
    for (size_t label = 0; label < document.labels.size(); ++label) {
        const Elements &old = before.labels[label].elements, rest = ser_without_series(old);
        if (!document.labels[label].elements.empty() || old.size() == rest.size())
            continue;
        for (const ElementRecord& element : rest)
            if (std::ranges::none_of(document.labels, [&](const LabelPosition& other) {
                    return ser_stands_among(other.elements, element);
                })) {
                names.push_back(doc_summary(element));
                kept.labels[label].elements = rest;
            }
    }
    if (!names.empty() && !ui_may_be_lost(owner, fill_in(txt::eigenes_wird_frei, {ui_list_names(names)}), txt::hinweis))
        document = std::move(kept);
}

static const ElementRecord* find_next(const Document& document, const ElementRecord& series)
{
    const int next = document.current_label + 1;
    return next < std::ssize(document.labels) ? ser_find_in(document.labels[next].elements, series) : nullptr;
}

// Who gives a later number anew and says that it is one means it alone: those behind it go on as they are.
static void split_off(Document& document, int index, bool alone)
{
    ElementRecord& series = document.elements()[index];
    if (!alone)
        return ser_split_series(document, series);
    series.link_number = ser_free_link_number(document);
    series.series_count = 1;
}

static bool make_series(HWND owner, const NumberSeriesRequest& request, std::optional<int> replaced,
                        bool from_here = false)
{
    Document& document = g_open.document;
    if (from_here)
        split_off(document, *replaced, request.count == 1);
    const Scene scene = g_open.scene();
    const auto like = replaced ? std::optional(ser_find_start(document, document.elements()[*replaced]).element)
                               : find_series_to_go_by(document, ElementKind::running_number, request.type);
    const ElementRecord before = like.value_or(text_new_element(""));
    ElementRecord element = ser_build_number(request, before, g_open.view.orientation);
    element.link_number = ser_free_link_number(document);  // it has room where it and no other is looked at
    bool has_room = true;
    if (like && !replaced) {
        ser_follow_width(document, element, before);
    } else if (request.type == series_text) {
        if (!replaced)
            canvas_place_new_element(element);
    } else if (!replaced) {
        has_room = bc_place_new_element(scene, element, request.for_cd ? bc_magnification_for_cd(element) : 0);
    } else if (!keeps_size(owner, before, element)) {
        has_room = bc_size_element(element, geo_get_room_along(document, element.angle));
    }
    if (replaced)
        take_place_of(scene, before, element);
    const int text = ser_find_complaint(document, element);
    Document changed = document;
    if (replaced)
        changed.elements()[*replaced] = element;  // which does not stand behind what it replaces
    has_room = has_room && (replaced ? geo_bring_onto_label({changed, g_open.view}, before, element)
                                     : geo_bring_onto_label(scene, element));
    if (text || !has_room) {
        const ElementRecord widest = geo_get_widest_appearance(changed, element);
        ui_error(owner, text ? UiText(text) : doc_no_room_for(widest, txt::texte_passen_nicht_auf_die));
        return false;
    }

    if (!replaced)
        return insert_and_spread(owner, std::move(element));
    LabelChange change;
    if (before.kind != ElementKind::running_number) {
        canvas_change_element(*replaced, std::move(element));
        const ElementRecord& series = document.elements()[g_open.selection[0]];
        const int next = document.current_label + 1;
        ser_replace_copies(document, before, series, next, next + series.series_count - 1);
        spread_new_series(owner, change);
        return true;
    }
    element.link_number = before.link_number, element.origin = before.origin;
    spread(owner, element.series_count != before.series_count,
           [&](Document& sheet, Others others) { return ser_spread_changed_series(sheet, element, others); });
    keep_own_texts(owner, change.before(), document);
    canvas_select(ser_find_in(document.elements(), element) ? Selection{*replaced} : Selection{});
    change.keep();
    return true;
}

// A series is shown as it begins. From a later label on it goes on as it was where the user has changed nothing.
static NumberSeriesRequest request_for_rest(const ElementRecord& first, const ElementRecord& series,
                                            NumberSeriesRequest request)
{
    if (request.first == first.number() && !request.first_typed)
        request.first = series.number();
    if (request.count == first.series_count)
        request.count = series.series_count;
    return request;
}

// Other words or numbers, given on a later label of a series, may be meant for the labels from there on.
static Answer ask_for_whole_series(HWND owner, const ElementRecord& series, const NumberSeriesRequest& request)
{
    const SeriesStart start = ser_find_start(g_open.document, series);
    const ElementRecord whole = ser_build_number(request, start.element);
    if (start.label == g_open.document.current_label || whole.text == start.element.text)
        return Answer::yes;
    const ElementRecord rest = ser_build_number(request_for_rest(start.element, series, request), series);
    ElementRecord kept = start.element;
    kept.series_count -= series.series_count;
    Elements otherwise = {kept, rest};
    if (const ElementRecord* next = find_next(g_open.document, series); next && rest.series_count == 1)
        otherwise.push_back(*next);
    return canvas_ask_for_whole_series(owner, {whole}, otherwise);
}

namespace {
// Another series that begins with the one that is changed
struct Twin {
    ElementRecord element, first;  // on the open label, and where it begins
    NumberSeriesRequest along;     // so that both still belong together
    NumberSeriesRequest again;     // its own numbers, as far as the others if these are new
};
}  // namespace

static NumberSeriesRequest request_of(const ElementRecord& first)
{
    return {.type = first.series_type(),
            .first = first.number(),
            .prefix = first.text_before_number(),
            .suffix = first.text_behind_number(),
            .step = first.series_step,
            .count = first.series_count,
            .show_text = first.shows_barcode_text(),
            .check_digit = first.has_check_digit()};
}

// What stands beside a number belongs to it, also on labels that are printed already: where the number comes again, so
// does the other, and new ones have new ones beside them. Only with other words a smaller number is a new one, too.
static void count_along(NumberSeriesRequest& twin, const NumberSeriesRequest& before, const NumberSeriesRequest& now)
{
    if (std::max(twin.first.size(), before.first.size()) > longest_series_number)
        return;  // nobody typed that
    const auto value = [](const std::string& number) { return std::strtoll(number.c_str(), nullptr, 10); };
    const auto ahead = [&](int64_t number) {  // of the first one
        return (number - value(before.first)) * twin.step / (before.step ? before.step : 1);
    };
    int64_t start = value(now.first);
    if (now.prefix != before.prefix || now.suffix != before.suffix)
        start = std::max<int64_t>(start, value(before.first));
    const int64_t by = ahead(start), step = ahead(start + now.step) - by, first = value(twin.first) + by;
    if (step == 0 || std::min(first, first + step * (twin.count - 1)) < 0)
        return;  // there were none
    twin.first = ser_count_on(twin.first, by, ser_has_fixed_digits(twin.type));
    twin.step = static_cast<int>(step);
}

// The same numbers may stand on a label twice: as barcode and as text, or on both sides of a table sign. Each has texts
// of its own beside them; what both have, such as the year, changes on both. Those that end together still do.
static NumberSeriesRequest request_for_twin(const ElementRecord& first_twin, const ElementRecord& first,
                                            const NumberSeriesRequest& now)
{
    const NumberSeriesRequest before = request_of(first);
    NumberSeriesRequest twin = request_of(first_twin);
    const auto follow = [&](std::string& text, const std::string& text_before, const std::string& text_now) {
        if (first_twin.text == first.text || (!text.empty() && text == text_before))
            text = text_now;
    };
    follow(twin.prefix, before.prefix, now.prefix);
    follow(twin.suffix, before.suffix, now.suffix);
    if (twin.count == before.count)
        twin.count = now.count;
    if (twin.first == before.first && twin.step == before.step)
        twin.first = now.first, twin.step = now.step;
    else if (std::tie(twin.prefix, twin.first, twin.suffix) != std::tie(now.prefix, now.first, now.suffix))
        count_along(twin, before, now);  // else the user has already changed it himself
    return twin;
}

static bool changes_numbers(const ElementRecord& first, const NumberSeriesRequest& request)
{
    const ElementRecord changed = ser_build_number(request, first);
    return std::tie(changed.text, changed.series_step, changed.series_count) !=
           std::tie(first.text, first.series_step, first.series_count);
}

static std::vector<Twin> find_twins(const Document& document, const ElementRecord& series,
                                    const NumberSeriesRequest& request, bool from_here)
{
    std::vector<Twin> twins;
    if (series.kind != ElementKind::running_number)
        return twins;
    const auto find_start = [&](const ElementRecord& element) {
        return from_here ? SeriesStart{document.current_label, element} : ser_find_start(document, element);
    };
    const SeriesStart start = find_start(series);
    for (const ElementRecord& other : document.elements()) {
        const auto [label, first] = find_start(other);
        if (&other == &series || other.kind != series.kind || label != start.label)
            continue;
        Twin twin = {other, first, request_for_twin(first, start.element, request), request_of(first)};
        if (twin.along.first != twin.again.first || twin.along.step != twin.again.step)
            twin.again.count = twin.along.count;
        if (changes_numbers(first, twin.along))
            twins.push_back(std::move(twin));
    }
    return twins;
}

// Behind the barcodes of the first sheet come more when the numbers beside them need more sheets.
static std::vector<Twin> find_shorter_ones(const Document& document, int count)
{
    std::vector<Twin> twins;
    for (const ElementRecord& other : document.elements()) {
        const auto [label, first] = ser_find_start(document, other);
        if (other.kind != ElementKind::running_number || label != document.current_label || first.series_count >= count)
            continue;
        Twin twin = {other, first, request_of(first), request_of(first)};
        twin.along.count = count;
        twins.push_back(std::move(twin));
    }
    return twins;
}

static std::string list_numbers(const std::vector<Twin>& twins, NumberSeriesRequest Twin::*request)
{
    std::vector<std::string> numbers;
    for (const Twin& twin : twins)
        numbers.push_back(ser_first_and_last(g_open.document, ser_build_number(twin.*request, twin.first)));
    return ui_list_names(numbers);
}

static void change_twins(HWND owner, const std::vector<Twin>& twins, bool from_here)
{
    if (twins.empty())
        return;
    const std::string question = fill_in(txt::gleiche_nummern_mit_aendern,
                                         {list_numbers(twins, &Twin::along), list_numbers(twins, &Twin::again)});
    const auto request = ui_ask_yes_no(owner, question, txt::hinweis) ? &Twin::along : &Twin::again;
    for (const Twin& twin : twins) {
        const Elements& elements = g_open.document.elements();
        if (changes_numbers(twin.first, twin.*request))
            make_series(owner, twin.*request, static_cast<int>(ser_find_in(elements, twin.element) - elements.data()),
                        from_here);
    }
}

bool ser_make_number_series(HWND owner, NumberSeriesRequest request, std::optional<int> replaced)
{
    std::vector<Twin> twins;
    int begin = g_open.document.current_label;
    bool was_alone = false, from_here = false;
    if (replaced) {
        const ElementRecord& series = g_open.document.elements()[*replaced];
        const Answer whole = ask_for_whole_series(owner, series, request);
        if (whole == Answer::cancel)
            return false;
        from_here = whole == Answer::no;
        if (from_here)
            request = request_for_rest(ser_find_start(g_open.document, series).element, series, request);
        was_alone = ser_is_spread(series) && ser_count_labels(g_open.document, series) <= 1;
        begin = ser_find_start(g_open.document, series).label;
        twins = find_twins(g_open.document, series, request, from_here);
    } else {
        twins = find_shorter_ones(g_open.document, request.count);
    }
    LabelChange change;
    if (!make_series(owner, request, replaced, from_here))
        return false;
    const Selection selection = g_open.selection;
    change_twins(owner, twins, from_here);
    canvas_select(selection);
    if (was_alone)
        show_on_other_labels(owner, change, false);
    else
        change.keep();
    if (!doc_is_filled(g_open.document.elements()))
        doc_switch_label(begin);  // a shorter series does not reach the open label any more
    return true;
}

bool ser_make_text_series(HWND owner, ElementKind kind, int list, SeriesAlignment alignment)
{
    const Scene scene = g_open.scene();
    const TextList& texts = ser_text_list(kind, list);
    const auto like = find_series_to_go_by(g_open.document, kind, list);
    ElementRecord element = like.value_or(text_new_element(""));
    element.text = ser_build_placeholder(texts, alignment);
    element.kind = kind;
    element.set_series_type(list);
    element.series_count = texts.texts.size();
    element.link_number = ser_free_link_number(g_open.document);
    element.set_underlined(false), element.set_struck_out(false);
    element.set_alignment(alignment);
    geo_keep_centred(scene, element, alignment == series_centred);
    if (!like)
        canvas_place_new_element(element);
    if (!geo_bring_onto_label(scene, element) && !doc_fit_new_element(element))
        return false;

    ElementRecord widest = element;
    widest.text = ser_widest_text(element);
    element.set_widest_text(geo_measure_char_advances(scene, widest));
    return insert_and_spread(owner, std::move(element));
}
