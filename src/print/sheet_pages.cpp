#include "print/sheet_pages.h"

#include <algorithm>
#include <map>
#include <utility>

#include "barcode/series.h"
#include "doc/complete_elements.h"
#include "doc/linked_elements.h"
#include "doc/named_files.h"
#include "formats/label_places.h"
#include "geometry/centring.h"

void prt_lay_onto_sheet(Document& document, const SheetFormat& sheet)
{
    const double margin_x = document.format.surface_margin_x, margin_y = document.format.surface_margin_y;
    document.format = sheet;
    document.format.surface_margin_x = margin_x, document.format.surface_margin_y = margin_y;
}

// The numbers that a series takes up on one sheet, from its first label there to its last
struct SeriesSpan {
    int first_left = 0, last_left = INT16_MAX;  // labels still to come, as its elements count them

    int labels() const { return first_left - last_left + 1; }
    int pages() const { return (first_left + labels() - 1) / labels(); }
};
using SeriesKey = std::pair<ElementKind, int16_t>;

static std::map<SeriesKey, SeriesSpan> find_series(const Document& sheet)
{
    std::map<SeriesKey, SeriesSpan> found;
    for (const LabelPosition& label : sheet.labels)
        for (const ElementRecord& element : label.elements)
            if (ser_is_spread(element) && element.series_count > 0) {
                SeriesSpan& span = found[{element.kind, element.link_number}];
                span.first_left = std::max<int>(span.first_left, element.series_count);
                span.last_left = std::min<int>(span.last_left, element.series_count);
            }
    return found;
}

int prt_count_pages(const Document& first)
{
    int pages = 1;
    for (const auto& [key, span] : find_series(first))
        pages = std::max(pages, span.pages());
    return pages;
}

// A label on which no series goes on stays empty.
static void count_on(const Document& sheet, Elements& elements, const std::map<SeriesKey, SeriesSpan>& series,
                     int pages)
{
    bool goes_on = false;
    for (ElementRecord& element : elements)
        if (const auto span = series.find({element.kind, element.link_number}); span != series.end()) {
            ser_advance_element(sheet, element, pages * span->second.labels());
            goes_on |= element.series_count > 0;
        }
    if (!goes_on)
        elements.clear();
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
    const auto series = find_series(first);
    if (page > 0) {
        for (LabelPosition& label : sheet.labels)
            count_on(sheet, label.elements, series, page);
        leave_out_parts(sheet, first);
    }
    return geo_settled_sheet(std::move(sheet));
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
