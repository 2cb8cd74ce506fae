#include "print/even_labels.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <optional>
#include <set>
#include <vector>

#include "barcode/number_request.h"
#include "barcode/series.h"
#include "canvas/kept_contents.h"
#include "canvas/own_contents.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "doc/series_company.h"
#include "geometry/orientation.h"
#include "geometry/uneven_labels.h"
#include "print/page_check.h"
#include "print/sheet_pages.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/text.h"
#include "ui/file_errors.h"
#include "ui/questions.h"

static std::string lines_of(const std::vector<Standing>& uneven, std::vector<std::string> lines = {})
{
    constexpr size_t most_lines = 8;
    for (const auto& [element, labels] : uneven) {
        std::string name = doc_summary(element);
        const auto same = std::ranges::find(uneven, name, [](const Standing& e) { return doc_summary(e.element); });
        if (const int difference = &same->element == &element ? 0 : doc_find_difference(element, same->element))
            name = fill_in(difference, {name});
        lines.push_back(fill_in(txt::element_auf_nr, {name, doc_numbers_of(labels)}));
    }
    return ui_list_names(lines, most_lines);
}

// Some labels, though not most of them, have it: the user has picked them when he copied it there, or has written it on
// one. The first is where he designs the series.
static bool is_on_picked_labels(const UnevenLabels& uneven)
{
    return std::ranges::any_of(uneven.missing_elsewhere, [&](const Standing& one) {
        return one.labels != std::set{*uneven.labels.begin()} && 2 * one.labels.size() < uneven.labels.size();
    });
}

static std::vector<std::string> lines_of_looks(const UnevenLabels& uneven)
{
    std::vector<std::string> lines;
    for (const auto& [text, as_others] : uneven.looks)
        lines.push_back(fill_in(
            txt::element_auf_nr,
            {fill_in(doc_find_difference(text, as_others), {doc_summary(text)}), std::to_string(uneven.model + 1)}));
    return lines;
}

// Names keep their words. Gives those that have no room for larger letters.
static std::vector<std::string> take_looks(Document& sheet, const UnevenLabels& uneven)
{
    ChosenLabels others = {std::vector<bool>(sheet.labels.size()), {}};
    for (const int label : uneven.labels)
        others.labels[label] = label != uneven.model;
    std::vector<std::string> lacking_room;
    for (const auto& [text, as_others] : uneven.looks) {
        Document before = sheet;
        before.current_label = uneven.model, before.current_part = -1;
        Document changed = before;
        std::ranges::move(doc_adapt_kept({before, geo_unit_view(before)}, {text}, {as_others}, others,
                                         OwnContents(sheet.labels.size() + 1), changed),
                          std::back_inserter(lacking_room));
        sheet.labels = std::move(changed.labels);
    }
    return lacking_room;
}

static Answer ask(HWND owner, const Document& sheet, const std::string& file, const UnevenLabels& uneven,
                  bool comes_again)
{
    const auto& [labels, missing, on_some, model, model_and_others, looks, keep_colors] = uneven;
    std::string told = file.empty() ? "" : file + "\n\n";
    if (!on_some.empty())
        told += ui_string(txt::kommt_auf_naechstem_bogen_wieder) + lines_of(on_some) + "\n\n" +
                ui_string(txt::teilen_sie_die_serie);
    if (!uneven.has_model() && missing.empty())
        return on_some.empty() || prt_prints_anyway(owner, told) ? Answer::no : Answer::cancel;
    if (!on_some.empty())
        told += "\n\n";
    const std::string number = std::to_string(model + 1);
    std::set<int> others = labels;
    others.erase(model);
    told += uneven.has_model() ? fill_in(txt::einer_ist_anders, {number, doc_numbers_of(others),
                                                                 lines_of(model_and_others, lines_of_looks(uneven)),
                                                                 doc_numbers_of(others), number})
                               : fill_in(txt::steht_nicht_auf_allen, {lines_of(missing)});
    if (!looks.empty())
        told += " " + ui_string(txt::namen_behalten_ihre_worte);
    if (keep_colors)
        told += " " + ui_string(txt::jeder_behaelt_seine_farbe);
    if (comes_again)
        told += " " + ui_string(txt::dann_auf_jedem_bogen);
    const bool is_designed_there = model == *labels.begin();
    return ui_ask_yes_no_cancel(owner, told, txt::drucken_4100, !is_designed_there || is_on_picked_labels(uneven));
}

static bool says_number(const Document& sheet, const ElementRecord& series, const ElementRecord& box)
{
    if (box.kind != ElementKind::text_box)
        return false;
    ElementRecord words;
    words.kind = ElementKind::text, words.text = box.box_text();
    return ser_count_with(sheet, series, words).has_value();
}

// Text boxes cannot count. Where each label has its own number in them, someone has written it there.
static std::optional<std::string> find_number_in_boxes(const Document& sheet)
{
    for (int label = 0; label < static_cast<int>(sheet.labels.size()); ++label)
        for (const ElementRecord& series : sheet.labels[label].elements) {
            if (!ser_is_spread(series) || ser_find_start(sheet, series).label != label)
                continue;
            for (const ElementRecord& box : sheet.labels[label].elements) {
                const auto has_both = [&](const LabelPosition& other) {
                    return ser_find_in(other.elements, series) && ser_stands_among(other.elements, box);
                };
                if (says_number(sheet, series, box) && std::ranges::count_if(sheet.labels, has_both) > 1)
                    return series.text;
            }
        }
    return std::nullopt;
}

static bool may_stay_in_boxes(HWND owner, const Document& sheet, const std::string& file)
{
    static std::set<std::string> meant;
    const auto number = find_number_in_boxes(sheet);
    if (!number)
        return true;
    const std::string told = (file.empty() ? "" : file + "\n\n") + fill_in(txt::nummer_steht_in_textbox, {*number});
    if (!meant.contains(told) && !prt_prints_anyway(owner, told))
        return false;
    meant.insert(told);
    return true;
}

// What shows the number of the series on one label would be wrong on the others.
static bool may_count_along(HWND owner, const Document& sheet, const std::string& file,
                            const std::function<void(const SheetChange&)>& change)
{
    if (!may_stay_in_boxes(owner, sheet, file))
        return false;
    std::vector<Standing> same;
    for (const UnevenLabels& uneven : geo_find_uneven(sheet))
        for (const auto* noted : {&uneven.missing_elsewhere, &uneven.model_and_others})
            std::ranges::copy_if(*noted, std::back_inserter(same), [&](const Standing& one) {
                return ser_stands_among(ser_find_same_numbers(sheet, *one.labels.begin()), one.element);
            });
    if (same.empty())
        return true;
    const std::string question = fill_in(txt::soll_nummer_mitzaehlen, {lines_of(same)});
    const Answer answer =
        ui_ask_yes_no_cancel(owner, (file.empty() ? "" : file + "\n\n") + question, txt::drucken_4100);
    if (answer == Answer::yes)
        change([&](Document& changed) {
            for (const auto& [element, labels] : same)
                ser_count_along(changed, *labels.begin(), {element});
        });
    return answer != Answer::cancel;
}

// In the same places on the next sheet, and nowhere else there
static bool comes_again(const Document& next, const std::set<int>& labels, const Standing& one)
{
    const auto has_it = [&](int label) { return ser_stands_among(next.labels[label].elements, one.element); };
    return std::ranges::any_of(labels, has_it) &&
           std::ranges::all_of(labels, [&](int label) { return one.labels.contains(label) || !has_it(label); });
}

static std::vector<Standing> asked_about(const UnevenLabels& uneven)
{
    std::vector<Standing> asked = uneven.has_model() ? uneven.model_and_others : uneven.missing_elsewhere;
    for (const ChangedLook& look : uneven.looks)
        asked.push_back({look.text, {uneven.model}});
    return asked;
}

// What shall stay on single labels, whatever the others become
static std::vector<Standing> only_on_model(const UnevenLabels& uneven, std::vector<Standing> asked)
{
    const std::set<int> model = {uneven.model};
    if (std::ranges::count(asked, model, &Standing::labels))
        std::erase_if(asked, [&](const Standing& one) { return one.labels != model; });
    return asked;
}

bool prt_are_labels_even(HWND owner, const Document& sheet, const std::string& file, bool goes_on,
                         const std::function<void(const SheetChange&)>& change)
{
    if (!may_count_along(owner, sheet, file, change))
        return false;
    const Document next = prt_compose_page(sheet, 1);
    Elements replaced;         // on all labels, by now
    std::set<int> left_as_is;  // labels that the user wants so
    return std::ranges::all_of(geo_find_uneven(sheet), [&](UnevenLabels uneven) {
        const auto is_told = [&](const Standing& one) { return goes_on && comes_again(next, uneven.labels, one); };
        std::erase_if(uneven.on_some, std::not_fn(is_told));
        const std::vector<Standing> asked = asked_about(uneven), single = only_on_model(uneven, asked);
        const bool asked_comes_again = std::ranges::any_of(single, is_told);
        static std::vector<std::vector<Standing>> meant;
        const bool is_meant = !asked_comes_again && uneven.on_some.empty() && std::ranges::count(meant, single);
        if (is_meant || (uneven.has_model() && left_as_is.contains(uneven.model)) ||
            std::ranges::any_of(asked, std::bind_front(ser_stands_among, std::cref(replaced)), &Standing::element))
            return true;
        const Answer everywhere = ask(owner, sheet, file, uneven, asked_comes_again);
        std::vector<std::string> lacking_room;
        if (everywhere == Answer::yes) {
            change([&](Document& changed) {
                geo_make_even(changed, uneven);
                lacking_room = take_looks(changed, uneven);
            });
            for (const Standing& one : uneven.model_and_others)
                if (!one.labels.contains(uneven.model))
                    replaced.push_back(one.element);
        } else if (everywhere == Answer::no && (uneven.has_model() || is_on_picked_labels(uneven))) {
            meant.push_back(single);
            if (uneven.has_model())
                left_as_is.insert(uneven.model);
        }
        if (!lacking_room.empty())
            ui_message(owner, ui_string(txt::kein_platz_fuer_neue_schrift) + ui_list_names(lacking_room));
        return everywhere != Answer::cancel;
    });
}
