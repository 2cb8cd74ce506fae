#include "print/label_run.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "barcode/series.h"
#include "doc/document_operations.h"
#include "formats/label_places.h"
#include "geometry/centring.h"
#include "geometry/orientation.h"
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
using SheetPlan = std::vector<PlacedCopy>;

static std::vector<int> free_places(const LabelRun& run, size_t sheet)
{
    std::vector<int> places;
    for (int place = 0; place < run.format.label_count(); ++place)
        if (sheet > 0 || place >= static_cast<int>(run.taken.size()) || !run.taken[place])
            places.push_back(place);
    return places;
}

static std::vector<SheetPlan> plan_sheets(const LabelRun& run)
{
    std::vector<SheetPlan> sheets;
    std::vector<int> places;  // of the last sheet
    size_t used = 0;
    int laid = 0, on_single_parts = 0;
    for (int label = 0; label < static_cast<int>(run.copies.size()); ++label) {
        const int brings = run.single_parts.empty() ? 0 : run.single_parts[label];
        for (int copy = 0; copy < run.copies[label]; ++copy) {
            while (used == places.size() || (brings && on_single_parts && brings != on_single_parts)) {
                places = free_places(run, sheets.size());
                used = 0, on_single_parts = 0;
                sheets.emplace_back();
            }
            on_single_parts = brings ? brings : on_single_parts;
            sheets.back().push_back({label, places[used++], laid++});
        }
    }
    return sheets;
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

static int label_of(const Document& design, int part) { return ovl_label_of_part(design.format, part); }

std::map<int, Elements> prt_staying_parts(const Document& design, int label)
{
    std::map<int, Elements> filled;
    for (int part = 0; part < static_cast<int>(design.parts.size()); ++part)
        if (!design.parts[part].empty())
            filled[part] = design.parts[part];
    if (std::ranges::any_of(filled, [&](const auto& entry) { return label_of(design, entry.first) == label; }))
        std::erase_if(filled, [&](const auto& entry) { return label_of(design, entry.first) >= 0; });
    return filled;
}

static void lay_part(PaperSide& page, Document& sheet, const RunDesign& design, int source, int part)
{
    if (std::ranges::any_of(page.sheets, [=](const Document& other) { return !other.parts[part].empty(); }))
        return;
    sheet.parts[part] = design.document.parts[source];
    const std::vector<Elements>& before = design.designed.parts;
    note_misfits(page, design,
                 prt_find_misfits(sheet, -1, part, sheet.parts[part],
                                  source < static_cast<int>(before.size()) ? before[source] : Elements()));
}

static void lay_parts(PaperSide& page, Document& sheet, const RunDesign& design, int position, const SheetPlan& plan)
{
    const std::vector<Elements>& designed = design.document.parts;
    for (Document& other : page.sheets)
        other.parts.resize(
            std::max({other.parts.size(), designed.size(), fmt_product(other.format.code).parts.size()}));
    for (const auto& [part, elements] : prt_staying_parts(design.document, design.label))
        lay_part(page, sheet, design, part, part);
    for (int part = 0; part < static_cast<int>(designed.size()); ++part) {
        const int label = label_of(design.document, part);
        if (designed[part].empty() || label < 0)
            continue;
        if (label == design.label)
            lay_part(page, sheet, design, part, ovl_part_like(design.document.format, part, position));
        else if (!std::ranges::count(plan, label, &PlacedCopy::position))  // it lies beside a place without a label
            lay_part(page, sheet, design, part, part);
    }
}

// A card is turned like the page of a book. Where both sides were designed across in the same direction, the back would
// then stand on its head.
static std::optional<RunDesign> upright_back(const LabelRun& run, int label)
{
    std::optional<RunDesign> back = run.back(label);
    if (!back || back->document.orientation % 180 == 0 || !back->document.parts.empty())
        return back;
    const std::optional<RunDesign> front = run.front(label);
    if (!front || front->document.orientation != back->document.orientation)
        return back;
    const View half_turn = geo_unit_view(back->document, 180);
    const Scene scene = {back->document, half_turn};
    for (Document* design : {&back->document, &back->designed})
        for (ElementRecord& element : design->labels.front().elements)
            geo_turn_with_label(scene, element);
    geo_turn_with_label(scene, back->document.background);
    return back;
}

static PaperSide compose(const LabelRun& run, const SheetPlan& plan, bool is_back)
{
    PaperSide page = {.sheets = {}, .is_back = is_back};
    if (!is_back)
        page.misfits = run.left_out;
    std::vector<EmptySheet> empty_sheets;
    std::optional<RunDesign> design;
    int made = -1;
    for (const PlacedCopy& copy : plan) {
        if (copy.label != std::exchange(made, copy.label)) {
            design = is_back ? upright_back(run, copy.label) : run.front(copy.label);
            if (design && page.sheets.empty() && !is_back)
                page.description = prt_description_line(design->document, design->file_name);
        }
        if (!design)
            continue;
        LabelPosition label = design->document.labels.front();
        const bool is_background_alone = !doc_is_filled(label.elements) && doc_is_printed(design->document, 0);
        Document& sheet =
            sheet_for(page, empty_sheets, design->document, run.format, is_background_alone ? copy.position : -1);
        if (run.counts_on)
            for (ElementRecord& element : label.elements)
                ser_advance_element(design->document, element, copy.before);
        geo_settle_elements(design->document, label.elements);
        note_misfits(
            page, *design,
            prt_find_misfits(sheet, copy.position, -1, label.elements, design->designed.labels.front().elements));
        sheet.labels[copy.position] = std::move(label);
        lay_parts(page, sheet, *design, copy.position, plan);
    }
    if (page.sheets.empty())  // for its cut marks
        page.sheets.push_back(doc_new_on_format(run.format, 0));
    prt_complete_page(page);
    return page;
}

int prt_count_labels(const LabelRun& run, const std::set<int>& but_on_sheets)
{
    if (but_on_sheets.empty())
        return std::accumulate(run.copies.begin(), run.copies.end(), 0);
    const std::vector<SheetPlan> sheets = plan_sheets(run);
    size_t labels = 0;
    for (int sheet = 0; sheet < static_cast<int>(sheets.size()); ++sheet)
        labels += but_on_sheets.contains(sheet) ? 0 : sheets[sheet].size();
    return static_cast<int>(labels);
}

int prt_count_sheets(const LabelRun& run) { return static_cast<int>(plan_sheets(run).size()); }

SheetPages prt_run_pages(LabelRun run, std::vector<int> sheets)
{
    const int sides = run.back ? 2 : 1;
    SheetPages pages = {run.format, static_cast<int>(sheets.size()) * sides, {}, sides == 2};
    pages.compose = [plan = plan_sheets(run), run = std::move(run), sheets = std::move(sheets), sides](int page) {
        const int sheet = sheets[page / sides], side = page % sides;
        PaperSide composed = compose(run, plan[sheet], side == 1);
        composed.number = sheet * sides + side;
        return composed;
    };
    return pages;
}

SheetPages prt_run_pages(LabelRun run)
{
    std::vector<int> sheets(prt_count_sheets(run));
    std::iota(sheets.begin(), sheets.end(), 0);
    return prt_run_pages(std::move(run), std::move(sheets));
}

// ---- The last print

struct PrintedRun {
    int places = 0;  // on a sheet
    std::vector<int> copies = {};
    std::vector<bool> taken = {};
};
static PrintedRun g_printed;

void prt_note_printed(const LabelRun& run)
{
    const auto last_taken = std::find(run.taken.rbegin(), run.taken.rend(), true);
    g_printed = {run.format.label_count(), run.copies, {run.taken.begin(), last_taken.base()}};
}

std::vector<bool> prt_taken_when_printed(const LabelRun& run)
{
    const bool is_as_many = run.format.label_count() == g_printed.places && run.copies == g_printed.copies;
    return is_as_many ? g_printed.taken : std::vector<bool>();
}
