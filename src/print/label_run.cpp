#include "print/label_run.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "barcode/series.h"
#include "print/sheet_drawer.h"
#include "render/centring.h"

struct PlacedCopy {
    int label, position;
    int before;  // copies laid before it on all sheets
};

static std::vector<PlacedCopy> copies_on_sheet(const LabelRun& run, int sheet)
{
    const int positions = run.format.label_count();
    const int start = sheet * positions - run.first_position, end = start + positions;
    std::vector<PlacedCopy> placed;
    int laid = 0;
    for (int label = 0; label < static_cast<int>(run.copies.size()) && laid < end; ++label) {
        const int next = laid + run.copies[label];
        for (int copy = std::max(laid, start); copy < std::min(next, end); ++copy)
            placed.push_back({label, copy - start, copy});
        laid = next;
    }
    return placed;
}

// The sheet on a page for the labels of a document. Those with the same background, help lines and so on share one;
// `empty_sheets` holds what they are without labels and parts.
static Document& sheet_for(PaperSide& page, std::vector<Document>& empty_sheets, Document design,
                           const SheetFormat& format)
{
    design.format = format;
    design.labels.assign(format.label_count(), {});
    auto parts = std::exchange(design.parts, {});
    const auto same = std::ranges::find(empty_sheets, design);
    const auto index = same - empty_sheets.begin();
    if (same == empty_sheets.end()) {
        empty_sheets.push_back(design);
        if (page.sheets.empty())  // there is room for the parts of one document
            design.parts = std::move(parts);
        page.sheets.push_back(std::move(design));
    }
    return page.sheets[index];
}

static PaperSide compose(const LabelRun& run, int number, bool is_back)
{
    PaperSide page = {.sheets = {}, .is_back = is_back};
    std::vector<Document> empty_sheets;
    std::optional<RunDesign> design;
    Document* sheet = nullptr;
    int made = -1;
    for (const PlacedCopy& copy : copies_on_sheet(run, number)) {
        if (copy.label != std::exchange(made, copy.label)) {
            design = is_back ? run.back(copy.label) : run.front(copy.label);
            if (design && page.sheets.empty() && !is_back)
                page.description = prt_description_line(design->document, design->file_name);
            if (design)
                sheet = &sheet_for(page, empty_sheets, design->document, run.format);
        }
        if (!design)
            continue;
        LabelPosition label = design->document.labels.front();
        if (run.counts_on && !is_back) {
            for (ElementRecord& element : label.elements)
                ser_advance_element(element, copy.before);
            geo_settle_elements(design->document, label.elements);
        }
        sheet->labels[copy.position] = std::move(label);
    }
    return page;
}

int prt_count_labels(const LabelRun& run) { return std::accumulate(run.copies.begin(), run.copies.end(), 0); }

int prt_count_sheets(const LabelRun& run)
{
    const int positions = run.format.label_count(), labels = prt_count_labels(run);
    return labels == 0 ? 0 : (run.first_position + labels + positions - 1) / positions;
}

SheetPages prt_run_pages(LabelRun run, int first_sheet, int sheets)
{
    const SheetFormat format = run.format;
    const int sides = run.back ? 2 : 1;
    return {format, sheets * sides,
            [run = std::move(run), first_sheet, sides](int page) {
                return compose(run, first_sheet + page / sides, page % sides == 1);
            },
            sides == 2};
}

SheetPages prt_run_pages(LabelRun run)
{
    const int sheets = prt_count_sheets(run);
    return prt_run_pages(std::move(run), 0, sheets);
}
