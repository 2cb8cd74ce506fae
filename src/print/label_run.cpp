#include "print/label_run.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "barcode/series.h"
#include "doc/document_operations.h"
#include "doc/part_table.h"
#include "geometry/centring.h"
#include "print/sheet_drawer.h"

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

// What the labels of a sheet have in common: background, help lines and so on. A background alone is printed on the
// label that is edited: such a label has a sheet of its own.
struct EmptySheet {
    int background_alone = -1;  // its position
    Document document;          // without labels and parts
    bool operator==(const EmptySheet&) const = default;
};

static Document& sheet_for(PaperSide& page, std::vector<EmptySheet>& empty_sheets, Document design,
                           const SheetFormat& format, int background_alone)
{
    prt_lay_onto_sheet(design, format);
    design.labels.assign(format.label_count(), {});
    design.parts.clear();
    design.current_label = std::max(background_alone, 0);
    const EmptySheet wanted = {background_alone, std::move(design)};
    const auto same = std::ranges::find(empty_sheets, wanted);
    const auto index = same - empty_sheets.begin();
    if (same == empty_sheets.end()) {
        empty_sheets.push_back(wanted);
        page.sheets.push_back(wanted.document);
    }
    return page.sheets[index];
}

// Which of the designed parts is seen at a part of the sheet when their label is printed at another position; -1 = none
static int designed_part_at(const SheetFormat& format, int part, int label, int position)
{
    const int owner = ovl_label_of_part(format, part);
    if (owner == position)
        if (const int like = ovl_part_like(format, part, label); like >= 0)
            return like;
    const bool has_moved = owner == label && label != position;
    return has_moved ? -1 : part;
}

// Labels take the parts beside them along, such as the strips of a disc. Parts that only some labels have show what was
// designed there; so do those of the labels that stay empty at the end.
static void lay_parts(PaperSide& page, Document& sheet, const RunDesign& design, int position)
{
    const SheetFormat& format = sheet.format;
    const std::vector<Elements>& designed = design.document.parts;
    const int parts = static_cast<int>(designed.size());
    for (Document& other : page.sheets)
        other.parts.resize(std::max(other.parts.size(), designed.size()));
    bool has_own = false;
    for (int part = 0; part < parts; ++part)
        has_own |= ovl_label_of_part(format, part) == design.label && !designed[part].empty();

    for (int part = 0; part < parts; ++part) {
        if (ovl_label_of_part(format, part) < position)
            continue;
        for (Document& other : page.sheets)
            other.parts[part].clear();
        const int source = has_own ? designed_part_at(format, part, design.label, position) : part;
        if (source >= 0)
            sheet.parts[part] = designed[source];
    }
}

static PaperSide compose(const LabelRun& run, int number, bool is_back)
{
    PaperSide page = {.sheets = {}, .is_back = is_back};
    std::vector<EmptySheet> empty_sheets;
    std::optional<RunDesign> design;
    int made = -1;
    for (const PlacedCopy& copy : copies_on_sheet(run, number)) {
        if (copy.label != std::exchange(made, copy.label)) {
            design = is_back ? run.back(copy.label) : run.front(copy.label);
            if (design && page.sheets.empty() && !is_back)
                page.description = prt_description_line(design->document, design->file_name);
        }
        if (!design)
            continue;
        LabelPosition label = design->document.labels.front();
        const bool is_background_alone = label.elements.empty() && doc_is_printed(design->document, 0);
        Document& sheet =
            sheet_for(page, empty_sheets, design->document, run.format, is_background_alone ? copy.position : -1);
        if (run.counts_on && !is_back) {
            for (ElementRecord& element : label.elements)
                ser_advance_element(element, copy.before);
            geo_settle_elements(design->document, label.elements);
        }
        sheet.labels[copy.position] = std::move(label);
        lay_parts(page, sheet, *design, copy.position);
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
