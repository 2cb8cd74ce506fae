#include "print/stored_labels.h"

#include <algorithm>
#include <set>

#include "canvas/view_aids.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "doc/named_files.h"
#include "geometry/orientation.h"
#include "print/even_labels.h"
#include "print/page_check.h"
#include "print/run_files.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/text.h"
#include "ui/wait_cursor.h"

static void replace_texts(Document& label, const ReplacedText& change)  // also on the parts beside it
{
    Document before = label;
    for (int part = -1; part < static_cast<int>(label.parts.size()); ++part) {
        label.current_part = before.current_part = part;
        const View view = geo_unit_view(label, label.orientation);
        Elements& elements = label.elements();
        for (int i = 0; i < static_cast<int>(elements.size()); ++i)
            if (elements[i].has_trait(trait_replaced_text) && elements[i].text == change.search) {
                elements[i].text = change.replacement;
                view_settle_text({before, view}, i, label, elements[i]);
            }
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

static bool is_on_any_label(const LabelRun& run, const std::string& text)
{
    const auto holds = [&](const auto& side, int label) {
        auto design = side ? side(label) : std::nullopt;
        return design && std::ranges::any_of(doc_element_lists(design->document), [&](const Elements* elements) {
                   return std::ranges::any_of(*elements, [&](const ElementRecord& element) {
                       return element.has_trait(trait_replaced_text) && element.text == text;
                   });
               });
    };
    for (int label = 0; label < static_cast<int>(run.copies.size()); ++label)
        if (holds(run.front, label) || holds(run.back, label))
            return true;
    return false;
}

// What the user has seen of labels, by file
using SeenLabels = std::map<std::string, std::vector<std::string>>;

static SeenLabels seen_labels(std::span<const JobLabel> labels)
{
    SeenLabels seen;
    for (const JobLabel& label : labels)
        seen[label.path].push_back(prt_row_label(label.row));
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

bool prt_labels_are_as_seen(HWND owner, std::span<const JobLabel> labels)
{
    const WaitCursor wait;
    std::string changed;
    for (const auto& [path, seen] : seen_labels(labels))
        if (const LabelFile file = doc_read_label_file(path); file && !still_holds(file.document, seen))
            changed += "\n" + path;
    return are_unchanged(owner, changed);
}

// Who has corrected the first label of a series means all of them in a stored file, too. That stays as it is.
static bool are_even(HWND owner, RunFiles& files, std::span<const JobLabel> labels,
                     const std::set<std::string>& with_series)
{
    return std::ranges::all_of(with_series, [&](const std::string& path) {
        Document sheet = *files.get(path);
        const bool goes_on = std::ranges::any_of(labels, [&](const JobLabel& label) {
            return label.path == path && prt_job_place(sheet, label.row.position).ahead > 0;
        });
        const auto change = [&](const SheetChange& make_even) {
            make_even(sheet);
            Document stored = sheet;
            doc_name_files_to_store(stored, path);  // they are looked for again
            files.add(path, {stored});
        };
        return prt_are_labels_even(owner, sheet, app_get_file_name(path), goes_on, change);
    });
}

static RunDesign design_of(const JobLabel& label, const Document& file)
{
    const std::string& position = label.row.position;
    return prt_run_design(file, label.path, prt_job_label(file, position), prt_job_place(file, position).label);
}

std::optional<LabelRun> prt_run_of_labels(HWND owner, std::vector<JobLabel> labels, const ReplacedText& replacement)
{
    std::erase_if(labels, [](const JobLabel& label) { return label.copies == 0; });
    if (labels.empty()) {
        ui_message(owner, txt::bitte_geben_sie_die_anzahl_der_zu);
        return std::nullopt;
    }

    LabelRun run;
    std::vector<std::string> fronts, backs;
    for (const JobLabel& label : labels) {
        run.copies.push_back(label.copies.value_or(1));
        fronts.push_back(label.path);
        backs.push_back(label.back);
    }
    run.single_parts.resize(labels.size());
    std::vector<std::map<int, Elements>> contents = {{}};
    std::vector<JobPlace> places(labels.size());
    const SeenLabels seen = seen_labels(labels);
    std::string changed;
    std::set<std::string> with_series;
    const auto look_at = [&](const std::string& path, const Document& file) {
        if (!still_holds(file, seen.at(path)))
            changed += "\n" + path;
        if (std::ranges::any_of(file.labels, ser_has_series))
            with_series.insert(path);
        for (size_t i = 0; i < labels.size(); ++i)
            if (labels[i].path == path)
                places[i] = prt_job_place(file, labels[i].row.position);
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
    if (!back_files || !are_even(owner, *front_files, labels, with_series))
        return std::nullopt;
    run.format = *format;
    run.front = [=](int number) {
        const JobLabel& label = labels[number];
        RunDesign design = design_of(label, *front_files->get(label.path));
        design.name += ", Nr. " + trimmed(label.row.position);
        return design;
    };
    prt_add_back_sides(run, std::move(back_files), std::move(backs), std::move(places));
    if (!replacement.search.empty()) {
        if (!is_on_any_label(run, replacement.search) &&
            !prt_prints_anyway(owner, fill_in(txt::text_steht_nirgends, {replacement.search})))
            return std::nullopt;
        replace_texts(run, replacement);
    }
    return run;
}
