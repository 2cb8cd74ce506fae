#include "print/sheet_pages.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <utility>

#include "barcode/series.h"
#include "doc/complete_elements.h"
#include "doc/linked_elements.h"
#include "doc/named_files.h"
#include "formats/label_places.h"
#include "geometry/centring.h"
#include "geometry/widest_appearance.h"

void prt_lay_onto_sheet(Document& document, const SheetFormat& sheet)
{
    const double margin_x = document.format.surface_margin_x, margin_y = document.format.surface_margin_y;
    document.format = sheet;
    document.format.surface_margin_x = margin_x, document.format.surface_margin_y = margin_y;
}

using SeriesKey = std::pair<ElementKind, int16_t>;

struct SeriesOnSheet {
    ElementRecord last;       // its last element there
    std::vector<int> places;  // on each further sheet
};

static std::vector<SeriesOnSheet> find_series(const Document& sheet)
{
    std::map<SeriesKey, const ElementRecord*> last;
    for (const LabelPosition& label : sheet.labels)
        for (const ElementRecord& element : label.elements)
            if (ser_is_spread(element) && element.series_count > 0)
                last[{element.kind, element.link_number}] = &element;
    std::vector<SeriesOnSheet> found;
    for (const auto& [key, element] : last)
        found.push_back({*element, ser_find_further_places(sheet, *element)});
    return found;
}

// On how many of them each place has a label
static std::vector<int> count_further_sheets(const Document& first)
{
    std::vector<int> sheets(first.labels.size());
    for (const auto& [last, places] : find_series(first))
        for (int i = 0; i < std::ssize(places); ++i) {
            const auto numbers = last.series_count - 1 - i, all = static_cast<int>(places.size());
            sheets[places[i]] = std::max(sheets[places[i]], (numbers + all - 1) / all);
        }
    return sheets;
}

int prt_count_pages(const Document& first) { return 1 + std::ranges::max(count_further_sheets(first)); }

int prt_count_further_labels(const Document& first)
{
    const std::vector<int> sheets = count_further_sheets(first);
    return std::accumulate(sheets.begin(), sheets.end(), 0);
}

// A label on which no series goes on stays empty.
static void go_on(Document& sheet, const Document& first, int further_sheet)
{
    const std::vector<SeriesOnSheet> all = find_series(first);
    std::map<std::vector<SeriesKey>, std::vector<int>> models;
    for (int label = 0; label < std::ssize(first.labels); ++label) {
        std::vector<SeriesGoingOn> steps;
        Elements series;
        std::vector<SeriesKey> keys;
        for (const auto& [last, places] : all) {
            const auto place = std::ranges::find(places, label);
            const auto ahead = static_cast<int>(further_sheet * std::ssize(places) + (place - places.begin()) + 1);
            if (place == places.end() || ahead >= last.series_count)
                continue;
            steps.push_back({last, ahead});
            series.push_back(last);
            keys.emplace_back(last.kind, last.link_number);
        }
        Elements& elements = sheet.labels[label].elements;
        elements.clear();
        if (steps.empty())
            continue;
        std::vector<int>& known = models[keys];
        if (known.empty())
            known = ser_find_models(first, series);
        elements = ser_continue_label(first, known[label], steps);
    }
}

// Labels that stay empty on later sheets need nothing beside them.
static void leave_out_parts(Document& sheet, const Document& first)
{
    for (int part = 0; part < static_cast<int>(sheet.parts.size()); ++part)
        if (const int label = ovl_label_of_part(sheet.format, part);
            label >= 0 && sheet.labels[label].elements.empty() && !first.labels[label].elements.empty())
            sheet.parts[part].clear();
}

Document prt_compose_page(const Document& first, int page)
{
    Document sheet = first;
    if (page > 0) {
        go_on(sheet, first, page - 1);
        leave_out_parts(sheet, first);
    }
    return geo_settled_sheet(std::move(sheet));
}

Document prt_page_alone(const Document& first, int page)
{
    Document sheet = prt_compose_page(first, page);
    for (LabelPosition& label : sheet.labels)
        geo_end_series(sheet, label.elements);
    return sheet;
}

// Each series as it begins, which is how the user designed it
static std::map<SeriesKey, ElementRecord> find_first_elements(const Document& sheet)
{
    std::map<SeriesKey, ElementRecord> found;
    for (const LabelPosition& label : sheet.labels)
        for (const ElementRecord& element : label.elements)
            if (ser_is_spread(element))
                found.try_emplace({element.kind, element.link_number}, element);
    return found;
}

static std::vector<Misfit> find_misfits(const Document& sheet, const std::map<SeriesKey, ElementRecord>& first)
{
    std::vector<Misfit> all;
    const auto add = [&](int label, int part, const Elements& elements) {
        Elements designed = elements;
        for (ElementRecord& element : designed)
            if (const auto series = first.find({element.kind, element.link_number}); series != first.end())
                element = series->second;
        std::ranges::move(prt_find_misfits(sheet, label, part, elements, designed), std::back_inserter(all));
    };
    for (size_t label = 0; label < sheet.labels.size(); ++label)
        add(static_cast<int>(label), -1, sheet.labels[label].elements);
    for (size_t part = 0; part < sheet.parts.size(); ++part)
        add(-1, static_cast<int>(part), sheet.parts[part]);
    return all;
}

void prt_complete_page(PaperSide& page)
{
    const auto note_lost = [&](int label, int part, const Elements& elements) {
        for (const ElementRecord& element : elements)
            if (doc_lacks_file(element) && !element.has_state(state_not_printed))
                page.misfits.push_back({label, part, *doc_named_file(element), Lack::file});
    };
    for (Document& sheet : page.sheets) {
        doc_complete_lost(sheet);
        for (size_t label = 0; label < sheet.labels.size(); ++label)
            note_lost(static_cast<int>(label), -1, sheet.labels[label].elements);
        for (size_t part = 0; part < sheet.parts.size(); ++part)
            note_lost(-1, static_cast<int>(part), sheet.parts[part]);
    }
}

SheetPages prt_document_pages(const Document& document, const std::string& description)
{
    const auto first = find_first_elements(prt_compose_page(document, 0));
    return {document.format, prt_count_pages(document), [=](int page) {
                PaperSide side = {{prt_compose_page(document, page)}, description};
                side.misfits = find_misfits(side.sheets.front(), first);
                side.number = page;
                prt_complete_page(side);
                return side;
            }};
}
