#include <algorithm>
#include <functional>
#include <iterator>
#include <utility>
#include <vector>

#include "barcode/series.h"
#include "doc/linked_elements.h"
#include "doc/series_company.h"

// Where series go on behind the sheet that the document holds

std::vector<int> ser_find_further_places(const Document& sheet, const ElementRecord& series)
{
    std::vector<int> places, emptied;  // those since the last number
    const ElementRecord* before = nullptr;
    for (int label = 0; label < std::ssize(sheet.labels); ++label) {
        const Elements& elements = sheet.labels[label].elements;
        const ElementRecord* element = ser_find_in(elements, series);
        if (!element) {
            if (before && (!ser_has_series(sheet.labels[label]) ||
                           ser_share_series(elements, sheet.labels[places.back()].elements)))
                emptied.push_back(label);
            continue;
        }
        const int missing = before ? before->series_count - element->series_count - 1 : 0;
        emptied.resize(std::clamp<int>(missing, 0, std::ssize(emptied)));  // others lay there before
        std::ranges::move(std::exchange(emptied, {}), std::back_inserter(places));
        places.push_back(label);
        before = element;
    }
    return places;
}

int ser_count_behind_sheet(const Document& sheet, const ElementRecord& series)
{
    const std::vector<int> places = ser_find_further_places(sheet, series);
    if (places.empty())
        return 0;
    const int left = ser_find_in(sheet.labels[places.back()].elements, series)->series_count;
    return left == endless_series ? 0 : std::max(left - 1, 0);
}

std::vector<int> ser_find_models(const Document& sheet, const Elements& series)
{
    const auto companies = ser_find_companies(sheet, [&](int label) {
        return std::ranges::all_of(series, std::bind_front(ser_find_in, std::cref(sheet.labels[label].elements)));
    });
    std::vector<int> models(sheet.labels.size(), -1);
    size_t all = 0;
    int last = 0;
    const SeriesCompany* usual = nullptr;
    for (const SeriesCompany& company : companies) {
        all += company.labels.size();
        last = std::max(last, company.labels.back());
        if (!usual || company.labels.size() > usual->labels.size())
            usual = &company;
    }
    const bool most_are_alike = usual && usual->labels.size() * 2 > all;
    for (const SeriesCompany& company : companies)
        if (company.labels.size() > 1 || !most_are_alike)
            for (const int label : company.labels)
                models[label] = label;
    std::ranges::replace(models, -1, most_are_alike ? usual->labels.back() : last);
    return models;
}

Elements ser_continue_label(const Document& sheet, int model, const std::vector<SeriesGoingOn>& steps)
{
    Elements elements = sheet.labels[model].elements;
    for (ElementRecord& element : elements) {
        const auto step =
            std::ranges::find_if(steps, std::bind_front(ser_is_same_series, std::cref(element)), &SeriesGoingOn::last);
        const int left = step == steps.end() ? 0 : step->last.series_count - step->ahead;
        ser_advance_element(sheet, element, element.series_count - left);
    }
    return elements;
}
