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

// Those of these labels that are alike, if they are more than this share; else the others that were given
static std::vector<int> find_usual(const Document& sheet, const std::vector<int>& labels, double share,
                                   const std::vector<int>& otherwise)
{
    for (const SeriesCompany& company :
         ser_find_companies(sheet, [&](int label) { return std::ranges::binary_search(labels, label); }))
        if (company.labels.size() > 1 && std::ssize(company.labels) > share * std::ssize(labels))
            return company.labels;
    return otherwise;
}

std::vector<int> ser_find_models(const Document& sheet, const Elements& series)
{
    constexpr double most = 0.5, nearly_all = 0.7;
    const int columns = std::max(sheet.format.columns, 1);
    std::vector<int> models(sheet.labels.size()), all;
    std::vector<std::vector<int>> in_columns(columns);
    for (int label = 0; label < std::ssize(models); ++label)
        if (std::ranges::all_of(series, std::bind_front(ser_find_in, std::cref(sheet.labels[label].elements)))) {
            all.push_back(label);
            in_columns[label % columns].push_back(label);
        }
    if (all.empty())  // the user has taken them apart
        all.push_back(0);
    const std::vector<int> usual = find_usual(sheet, all, most, all);
    for (std::vector<int>& column : in_columns)
        column = find_usual(sheet, column, nearly_all, usual);
    for (int label = 0; label < std::ssize(models); ++label) {
        const std::vector<int>& alike = in_columns[label % columns];
        models[label] = std::ranges::binary_search(alike, label) ? label : alike.back();
    }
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
