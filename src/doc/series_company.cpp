#include "doc/series_company.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <utility>

#include "doc/linked_elements.h"

bool ser_stands_among(const Elements& elements, const ElementRecord& element)
{
    return std::ranges::any_of(elements, std::bind_front(ser_is_alike, std::cref(element)));
}

Elements ser_without_memo(Elements elements)
{
    doc_remove_elements(elements, [](const ElementRecord& element) { return element.kind == ElementKind::memo; });
    return elements;
}

Elements ser_without_series(Elements elements)
{
    std::erase_if(elements, [](const ElementRecord& e) { return ser_is_spread(e) || e.kind == ElementKind::memo; });
    return elements;
}

std::vector<SeriesCompany> ser_find_companies(const Document& sheet, const std::function<bool(int label)>& has_series)
{
    std::vector<SeriesCompany> all;
    for (int label = 0; label < static_cast<int>(sheet.labels.size()); ++label) {
        if (!has_series(label))
            continue;
        Elements elements = ser_without_series(sheet.labels[label].elements);
        const auto known = std::ranges::find_if(all, [&](const SeriesCompany& other) {
            return std::ranges::is_permutation(other.elements, elements, ser_is_alike);
        });
        if (known == all.end())
            all.push_back({std::move(elements), {label}});
        else
            known->labels.push_back(label);
    }
    return all;
}
