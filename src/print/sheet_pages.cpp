#include "print/sheet_pages.h"

#include <algorithm>
#include <map>
#include <utility>

#include "barcode/series.h"
#include "doc/linked_elements.h"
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
static void count_on(Elements& elements, const std::map<SeriesKey, SeriesSpan>& series, int pages)
{
    bool goes_on = false;
    for (ElementRecord& element : elements)
        if (const auto span = series.find({element.kind, element.link_number}); span != series.end()) {
            ser_advance_element(element, pages * span->second.labels());
            goes_on |= element.series_count > 0;
        }
    if (!goes_on)
        elements.clear();
}

Document prt_compose_page(const Document& first, int page)
{
    Document sheet = first;
    const auto series = find_series(first);
    if (page > 0)
        for (LabelPosition& label : sheet.labels)
            count_on(label.elements, series, page);
    return geo_settled_sheet(std::move(sheet));
}

SheetPages prt_document_pages(const Document& document, const std::string& description)
{
    return {document.format, prt_count_pages(document), [=](int page) {
                return PaperSide{{prt_compose_page(document, page)}, description};
            }};
}
