#include "print/run_files.h"

#include <algorithm>
#include <set>

#include "barcode/series.h"
#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/linked_elements.h"
#include "formats/format_lookup.h"
#include "formats/label_places.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/file_errors.h"
#include "ui/wait_cursor.h"

std::shared_ptr<RunFiles> prt_read_run_files(HWND owner, std::span<const std::string> paths,
                                             std::optional<SheetFormat>& format,
                                             const std::function<void(const std::string&, const Document&)>& look_at)
{
    const WaitCursor wait;
    auto files = std::make_shared<RunFiles>();
    for (const std::string& path : std::set(paths.begin(), paths.end())) {
        if (path.empty())
            continue;
        LabelFile file = doc_read_label_file(path);
        if (!file) {
            ui_tell_load_error(owner, path);
            return nullptr;
        }
        if (!format)
            format = file.document.format;
        if (!ovl_is_same_sheet(*format, file.document.format)) {
            ui_error(owner, ui_string(txt::die_aufkleber_liegen_auf_verschiedenen) + "\n" + path + ": " +
                                fmt_shown_name(file.document.format.name));
            return nullptr;
        }
        if (look_at)
            look_at(path, file.document);
        files->add(path, std::move(file));
    }
    return files;
}

std::shared_ptr<const Document> RunFiles::get(const std::string& path)
{
    const auto known = std::ranges::find(last_, path, &Entry::path);
    if (known != last_.end())
        return known->document;
    constexpr size_t most_files = 4;
    if (last_.size() == most_files)
        last_.erase(last_.begin());
    LabelFile file = files_.at(path);
    doc_complete_file(file, path);
    last_.push_back({path, std::make_shared<const Document>(std::move(file.document))});
    return last_.back().document;
}

RunDesign prt_run_design(const Document& file, const std::string& path, Elements elements, int label)
{
    RunDesign design = {file, app_get_file_name(path), label};
    design.document.labels = {file.labels.front()};
    design.document.labels.front().elements = std::move(elements);
    design.document.current_label = 0;
    design.document.current_part = -1;
    design.name = design.file_name;
    design.designed.labels = design.document.labels;
    for (ElementRecord& element : design.designed.labels.front().elements)
        if (ser_is_spread(element))
            element = ser_find_start(file, element).element;  // the user laid that one, and later ones may be wider
    design.designed.parts = file.parts;
    for (size_t part = 0; part < file.parts.size(); ++part)
        if (const int owner = ovl_label_of_part(file.format, static_cast<int>(part));
            owner >= 0 && owner != label && !file.labels[owner].elements.empty())
            design.document.parts[part].clear();  // goes with that label
    return design;
}

void prt_make_numbers_endless(Elements& elements)
{
    for (ElementRecord& element : elements)
        if (element.kind == ElementKind::running_number && element.series_count > 0)
            element.series_count = endless_series;
}

static RunDesign design_behind(const Document& file, const std::string& path, JobPlace front)
{
    std::vector<int> printed;
    for (int label = 0; label < static_cast<int>(file.labels.size()); ++label)
        if (doc_is_printed(file, label))
            printed.push_back(label);
    const JobPlace place = printed.size() == 1  // which is for all
                               ? JobPlace{printed.front(), front.label + front.ahead}
                               : JobPlace{std::min(front.label, static_cast<int>(file.labels.size()) - 1), front.ahead};
    Elements elements = file.labels[place.label].elements;
    prt_make_numbers_endless(elements);
    for (ElementRecord& element : elements)
        ser_advance_element(file, element, place.ahead);
    return prt_run_design(file, path, std::move(elements), place.label);
}

void prt_add_back_sides(LabelRun& run, std::shared_ptr<RunFiles> files, std::vector<std::string> paths,
                        std::vector<JobPlace> places)
{
    places.resize(paths.size());
    run.labels_with_back = static_cast<int>(paths.size() - std::ranges::count(paths, ""));
    if (run.labels_with_back == 0)
        return;
    run.back = [paths = std::move(paths), places = std::move(places),
                files = std::move(files)](int label) -> std::optional<RunDesign> {
        const std::string& path = paths[label];
        return path.empty() ? std::nullopt : std::optional(design_behind(*files->get(path), path, places[label]));
    };
}
