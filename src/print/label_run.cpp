#include "print/label_run.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "barcode/series.h"
#include "doc/document_operations.h"
#include "doc/part_table.h"
#include "geometry/centring.h"
#include "print/sheet_drawer.h"

static void note_misfits(PaperSide& page, const RunDesign& design, std::vector<Misfit> misfits)
{
    for (Misfit& misfit : misfits) {
        misfit.owner = design.name;
        page.misfits.push_back(std::move(misfit));
    }
}

struct PlacedCopy {
    int label, position;
    int before;  // copies laid before it on all sheets
};

static std::vector<int> free_places(const LabelRun& run, int sheet)
{
    std::vector<int> places;
    for (int place = 0; place < run.format.label_count(); ++place)
        if (sheet > 0 || place >= static_cast<int>(run.taken.size()) || !run.taken[place])
            places.push_back(place);
    return places;
}

static int places_before(const LabelRun& run, int sheet)
{
    return sheet == 0 ? 0 : static_cast<int>(free_places(run, 0).size()) + (sheet - 1) * run.format.label_count();
}

static std::vector<PlacedCopy> copies_on_sheet(const LabelRun& run, int sheet)
{
    const std::vector<int> places = free_places(run, sheet);
    const int start = places_before(run, sheet), end = start + static_cast<int>(places.size());
    std::vector<PlacedCopy> placed;
    int laid = 0;
    for (int label = 0; label < static_cast<int>(run.copies.size()) && laid < end; ++label) {
        const int next = laid + run.copies[label];
        for (int copy = std::max(laid, start); copy < std::min(next, end); ++copy)
            placed.push_back({label, places[copy - start], copy});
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

// Labels take the parts beside them along, such as the strips of a disc. Where a design has nothing on these, and on
// parts that go with no label, the first one that has something there shows it.
static void lay_parts(PaperSide& page, Document& sheet, const RunDesign& design, int position)
{
    const SheetFormat& format = sheet.format;
    const std::vector<Elements>& designed = design.document.parts;
    const std::vector<Elements>& before = design.designed.parts;
    const int parts = static_cast<int>(designed.size());
    for (Document& other : page.sheets)
        other.parts.resize(std::max(other.parts.size(), designed.size()));
    bool has_own = false;
    for (int part = 0; part < parts; ++part)
        has_own |= ovl_label_of_part(format, part) == design.label && !designed[part].empty();

    for (int part = 0; part < parts; ++part) {
        const int owner = ovl_label_of_part(format, part);
        const bool goes_along = has_own && owner >= 0;
        const bool is_free = std::ranges::all_of(page.sheets, [=](const Document& s) { return s.parts[part].empty(); });
        const int source = goes_along ? ovl_part_like(format, part, design.label) : part;
        if ((goes_along && owner != position) || !is_free || designed[source].empty())
            continue;
        sheet.parts[part] = designed[source];
        note_misfits(page, design,
                     prt_find_misfits(sheet, -1, part, designed[source],
                                      source < static_cast<int>(before.size()) ? before[source] : Elements()));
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
        const bool is_background_alone = !doc_is_filled(label.elements) && doc_is_printed(design->document, 0);
        Document& sheet =
            sheet_for(page, empty_sheets, design->document, run.format, is_background_alone ? copy.position : -1);
        if (run.counts_on && !is_back)
            for (ElementRecord& element : label.elements)
                ser_advance_element(element, copy.before);
        geo_settle_elements(design->document, label.elements);
        note_misfits(
            page, *design,
            prt_find_misfits(sheet, copy.position, -1, label.elements, design->designed.labels.front().elements));
        sheet.labels[copy.position] = std::move(label);
        lay_parts(page, sheet, *design, copy.position);
    }
    if (page.sheets.empty())  // for its cut marks
        page.sheets.push_back(doc_new_on_format(run.format, 0));
    return page;
}

int prt_count_labels(const LabelRun& run) { return std::accumulate(run.copies.begin(), run.copies.end(), 0); }

int prt_count_sheets(const LabelRun& run)
{
    const int labels = prt_count_labels(run);
    int sheets = 0;
    while (places_before(run, sheets) < labels)
        ++sheets;
    return sheets;
}

SheetPages prt_run_pages(LabelRun run, std::vector<int> sheets)
{
    const SheetFormat format = run.format;
    const int sides = run.back ? 2 : 1;
    const std::set<std::string> missing_files = run.missing_files;
    return {format, static_cast<int>(sheets.size()) * sides,
            [run = std::move(run), sheets, sides](int page) {
                return compose(run, sheets[page / sides], page % sides == 1);
            },
            sides == 2, missing_files};
}

SheetPages prt_run_pages(LabelRun run)
{
    std::vector<int> sheets(prt_count_sheets(run));
    std::iota(sheets.begin(), sheets.end(), 0);
    return prt_run_pages(std::move(run), std::move(sheets));
}
