#include "print/stored_labels.h"

#include <algorithm>
#include <set>

#include "canvas/view_aids.h"
#include "geometry/centring.h"
#include "kits/table/table.h"
#include "print/job_grid.h"
#include "print/run_files.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/wait_cursor.h"

namespace {
struct StoredLabel {
    std::string path, position;
    std::string back_path;  // empty = no back side
    int copies;
};
}  // namespace

static StoredLabel label_of_row(HWND grid, int row)
{
    const auto cell = [&](int column) { return trimmed(CKTBLGetText(grid, row, column)); };
    const std::string back = cell(job_column::back_file), copies = cell(job_column::copies);
    return {.path = join_path(cell(job_column::folder), cell(job_column::file)),
            .position = cell(job_column::position),
            .back_path = back.empty() ? "" : join_path(cell(job_column::back_folder), back),
            .copies = copies.empty() ? 1 : std::max(atoi(copies.c_str()), 0)};
}

static void replace_texts(Document& label, const ReplacedText& change)  // also on the parts beside it
{
    for (label.current_part = -1; label.current_part < static_cast<int>(label.parts.size()); ++label.current_part)
        for (ElementRecord& element : label.elements()) {
            if (!element.has_trait(trait_replaced_text) || element.text != change.search)
                continue;
            element.text = change.replacement;
            geo_recentre_element(label, element);
            view_align_element_to_help_line(label, element);
        }
    label.current_part = -1;
}

static void replace_texts(LabelRun& run, const ReplacedText& change)
{
    for (auto* side : {&run.front, &run.back})
        if (*side)
            *side = [unchanged = std::move(*side), change](int label) {
                auto design = unchanged(label);
                if (design)
                    replace_texts(design->document, change);
                return design;
            };
}

// What the marked rows say of their labels, by file
using SeenLabels = std::map<std::string, std::vector<std::string>>;

static SeenLabels seen_labels(HWND grid)
{
    SeenLabels seen;
    for (const int row : CKTBLGetSelectedRows(grid))
        seen[label_of_row(grid, row).path].push_back(prt_row_label(grid, row));
    return seen;
}

static bool still_holds(const Document& file, const std::vector<std::string>& labels)
{
    std::set<std::string> now;
    for (const JobRow& row : prt_job_rows(file))
        now.insert(prt_row_label(row));
    return std::ranges::all_of(labels, [&](const std::string& label) { return now.contains(label); });
}

static bool are_unchanged(HWND owner, const std::string& changed_files)
{
    if (!changed_files.empty())
        ui_error(owner, fill_in(txt::diese_dateien_wurden_inzwischen, {changed_files}));
    return changed_files.empty();
}

bool prt_labels_are_as_seen(HWND owner, HWND grid)
{
    const WaitCursor wait;
    std::string changed;
    for (const auto& [path, labels] : seen_labels(grid))
        if (const LabelFile file = doc_read_label_file(path); file && !still_holds(file.document, labels))
            changed += "\n" + path;
    return are_unchanged(owner, changed);
}

static RunDesign design_of(const StoredLabel& label, const Document& file)
{
    return prt_run_design(file, label.path, prt_job_label(file, label.position), prt_job_place(file, label.position));
}

std::optional<LabelRun> prt_run_of_grid(HWND owner, HWND grid, const ReplacedText& replacement)
{
    std::vector<StoredLabel> labels;
    for (const int row : CKTBLGetSelectedRows(grid))
        if (const StoredLabel label = label_of_row(grid, row); label.copies > 0)
            labels.push_back(label);
    if (labels.empty()) {
        ui_message(owner, txt::bitte_geben_sie_die_anzahl_der_zu);
        return std::nullopt;
    }

    LabelRun run;
    std::vector<std::string> fronts, backs;
    for (const StoredLabel& label : labels) {
        run.copies.push_back(label.copies);
        fronts.push_back(label.path);
        backs.push_back(label.back_path);
    }
    run.single_parts.resize(labels.size());
    std::vector<std::map<int, Elements>> contents = {{}};
    std::vector<int> places(labels.size());
    const SeenLabels seen = seen_labels(grid);
    std::string changed;
    const auto look_at = [&](const std::string& path, const Document& file) {
        if (!still_holds(file, seen.at(path)))
            changed += "\n" + path;
        for (size_t i = 0; i < labels.size(); ++i)
            if (labels[i].path == path)
                places[i] = prt_job_place(file, labels[i].position);
        if (std::ranges::all_of(file.parts, &Elements::empty))
            return;
        for (size_t i = 0; i < labels.size(); ++i)
            if (labels[i].path == path) {
                const RunDesign design = design_of(labels[i], file);
                contents.push_back(prt_staying_parts(design.document, design.label));
                run.single_parts[i] = static_cast<int>(std::ranges::find(contents, contents.back()) - contents.begin());
            }
    };
    std::optional<SheetFormat> format;
    const auto front_files = prt_read_run_files(owner, fronts, format, look_at);
    auto back_files = front_files && are_unchanged(owner, changed) ? prt_read_run_files(owner, backs, format) : nullptr;
    if (!back_files)
        return std::nullopt;
    run.format = *format;
    run.front = [=](int number) {
        const StoredLabel& label = labels[number];
        RunDesign design = design_of(label, front_files->get(label.path));
        design.name += ", Nr. " + label.position;
        return design;
    };
    prt_add_back_sides(run, std::move(back_files), std::move(backs), std::move(places));
    if (!replacement.search.empty())
        replace_texts(run, replacement);
    return run;
}
