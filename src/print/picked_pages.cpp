#include "print/picked_pages.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <ranges>
#include <utility>

#include "barcode/series.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "doc/series_company.h"
#include "formats/label_places.h"
#include "print/run_files.h"

// The next label goes onto the next free place.
static LabelRun run_on(const SheetFormat& format, std::vector<bool> free_places)
{
    LabelRun run;
    run.format = format;
    run.taken = std::move(free_places);
    run.taken.flip();
    return run;
}

SheetPages prt_pages_with_label(const Document& document, const std::string& file_name, const SheetPicker& picker)
{
    const int label = picker.single_label();
    LabelRun run = run_on(document.format, picker.labels());
    run.copies = {static_cast<int>(std::ranges::count(picker.labels(), true))};
    run.front = [design = prt_run_design(document, file_name, document.labels[label].elements, label)](int) {
        return design;
    };
    return prt_run_pages(std::move(run));
}

// Empty where no series has one
static std::string number_on(const LabelPosition& label)
{
    for (const ElementRecord& element : label.elements)
        if (ser_is_spread(element) && !ser_shown_text(element).empty())
            return ser_shown_text(element);
    return "";
}

// A series that has become shorter leaves labels that only say what stands beside its numbers as well.
static bool is_left_over(const Document& sheet, const LabelPosition& label)
{
    return std::ranges::any_of(sheet.labels, [&](const LabelPosition& other) {
        return !number_on(other).empty() &&
               std::ranges::all_of(label.elements, std::bind_front(ser_stands_among, std::cref(other.elements)));
    });
}

// Series that have a label in common belong together.
static void find_series_of(const LabelPosition& label, const Document& sheet, std::vector<bool>& found)
{
    for (size_t other = 0; other < found.size(); ++other)
        if (!found[other] && ser_share_series(sheet.labels[other].elements, label.elements)) {
            found[other] = true;
            find_series_of(sheet.labels[other], sheet, found);
        }
}

Document prt_with_picked_series(Document document, const SheetPicker& picker)
{
    const Document sheet = prt_compose_page(document, 0);
    const auto is_picked = [&](const LabelPosition& label) { return picker.labels()[&label - sheet.labels.data()]; };
    std::vector<bool> wanted(sheet.labels.size());
    for (const LabelPosition& label : sheet.labels | std::views::filter(is_picked))
        find_series_of(label, sheet, wanted);
    if (std::ranges::count(wanted, true) == 0 && std::ranges::any_of(sheet.labels | std::views::filter(is_picked),
                                                                     std::bind_front(is_left_over, std::cref(sheet))))
        return document;  // numbers are to come there

    const auto goes = [&](int place) {
        const LabelPosition& label = sheet.labels[place];
        return !wanted[place] && !is_picked(label) && !label.elements.empty() && is_left_over(sheet, label);
    };
    for (int label = 0; label < static_cast<int>(sheet.labels.size()); ++label)
        if (goes(label))
            document.labels[label].elements.clear();
    for (int part = 0; part < static_cast<int>(sheet.parts.size()); ++part)
        if (const int label = ovl_label_of_part(sheet.format, part); !picker.parts()[part] && label >= 0 && goes(label))
            document.parts[part].clear();
    return document;
}

LabelRun prt_run_on_free_places(const Document& document, const std::string& file_name, const SheetPicker& picker)
{
    struct Source {
        int page, label;
    };
    std::vector<Source> sources;
    for (int page = 0; page < prt_count_pages(document); ++page) {
        const Document sheet = prt_compose_page(document, page);
        for (int label = 0; label < static_cast<int>(sheet.labels.size()); ++label)
            if (!number_on(sheet.labels[label]).empty() ||
                (page == 0 && doc_is_printed(sheet, label) && !is_left_over(sheet, sheet.labels[label])))
                sources.push_back({page, label});
    }
    std::vector<bool> free_places = picker.labels();
    if (picker.is_last_picked())  // else the sheet was used from its end
        std::fill(std::ranges::find(free_places.rbegin(), free_places.rend(), true).base(), free_places.end(), true);
    LabelRun run = run_on(document.format, std::move(free_places));
    run.copies.assign(sources.size(), 1);
    run.front = [=, composed = std::make_shared<std::pair<int, Document>>(-1, Document())](int number) {
        const auto [page, label] = sources[number];
        if (std::exchange(composed->first, page) != page)
            composed->second = prt_compose_page(document, page);
        RunDesign design = prt_run_design(document, file_name, composed->second.labels[label].elements, label);
        if (!file_name.empty())
            design.name += ", Nr. " + std::to_string(page * document.format.label_count() + label + 1);
        return design;
    };
    return run;
}

std::vector<std::string> prt_numbers_left_out(const Document& document, const SheetPicker& picker)
{
    std::vector<std::string> numbers;
    const Document sheet = prt_compose_page(document, 0);
    for (size_t label = 0; label < sheet.labels.size(); ++label)
        if (std::string number = number_on(sheet.labels[label]); !picker.labels()[label] && !number.empty())
            numbers.push_back(std::move(number));
    return numbers;
}

std::string prt_picked_number(const Document& document, const SheetPicker& picker)
{
    const std::vector<bool> picked = picker.labels();
    const auto label = std::ranges::find(picked, true) - picked.begin();
    return std::ranges::count(picked, true) == 1 ? number_on(prt_compose_page(document, 0).labels[label]) : "";
}

int prt_sheets_when_moved_up(const Document& document, const SheetPicker& picker)
{
    const int sheets = prt_count_pages(document);
    const auto is_filled = [](const Document& sheet, bool with_number_only) {
        return std::ranges::all_of(sheet.labels, [&](const LabelPosition& label) {
            return !number_on(label).empty() || (with_number_only && label.elements.empty());
        });
    };
    if (sheets == 1 || !is_filled(document, true) || is_filled(prt_compose_page(document, 1), false))
        return 0;
    const int needed = prt_count_sheets(prt_run_on_free_places(document, "", picker));
    return needed < sheets ? needed : 0;
}
