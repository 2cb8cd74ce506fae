#include "print/stored_labels.h"

#include <algorithm>
#include <deque>
#include <memory>
#include <set>

#include "doc/complete_elements.h"
#include "doc/label_file.h"
#include "kits/table/table.h"
#include "print/job_grid.h"
#include "render/centring.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/wait_cursor.h"

struct StoredLabel {
    std::string path, position;
    std::string back_path;  // empty = no back side
    int copies;
};

static StoredLabel label_of_row(HWND grid, int row)
{
    const auto cell = [&](int column) { return trimmed(CKTBLGetText(grid, row, column)); };
    const std::string back = cell(job_column::back_file), copies = cell(job_column::copies);
    return {.path = join_path(cell(job_column::folder), cell(job_column::file)),
            .position = cell(job_column::position),
            .back_path = back.empty() ? "" : join_path(cell(job_column::back_folder), back),
            .copies = copies.empty() ? 1 : std::max(atoi(copies.c_str()), 0)};
}

// Label files with their pictures. Labels of one file mostly follow each other: the last few stay in memory.
class LabelFileShelf {
public:
    const Document& get(const std::string& path)
    {
        const auto known = std::ranges::find(files_, path, &Entry::path);
        if (known != files_.end())
            return known->document;
        constexpr size_t most_files = 4;
        if (files_.size() == most_files)
            files_.pop_front();
        LabelFile file = doc_read_label_file(path);
        complete_elements(file.document, path);
        return files_.emplace_back(path, std::move(file.document)).document;
    }

private:
    struct Entry {
        std::string path;
        Document document;
    };
    std::deque<Entry> files_;
};

static void replace_texts(const Document& document, Elements& elements, const TextReplacement& change)
{
    for (ElementRecord& element : elements) {
        const bool is_text = element.kind == ElementKind::text || element.kind == ElementKind::year;
        if (!is_text || element.text != change.search)
            continue;
        element.text = change.replacement;
        if (element.has_state(state_centred))
            geo_recentre_element(document, element);
    }
}

static RunDesign design_of(const Document& file, const std::string& path, Elements elements)
{
    RunDesign design = {file, app_get_file_name(path)};
    design.document.labels = {file.labels.front()};
    design.document.labels.front().elements = std::move(elements);
    design.document.current_label = 0;
    design.document.current_part = -1;
    return design;
}

static bool is_same_sheet(const SheetFormat& a, const SheetFormat& b)
{
    return a.code == b.code && a.columns == b.columns && a.rows == b.rows && a.label_width == b.label_width &&
           a.label_height == b.label_height && a.sheet_width == b.sheet_width && a.sheet_height == b.sheet_height;
}

// Reads each file once, without its pictures. False when one is not there or lies on another sheet.
static bool check_files(HWND owner, const std::vector<StoredLabel>& labels, std::optional<SheetFormat>& format)
{
    std::set<std::string> checked = {""};
    const auto check = [&](const std::string& path) {
        if (!checked.insert(path).second)
            return true;
        const LabelFile file = doc_read_label_file(path);
        if (!file) {
            ui_error(owner, ui_string(txt::kann_datei_nicht_laden) + "\n" + path);
            return false;
        }
        if (!format)
            format = file.document.format;
        if (is_same_sheet(*format, file.document.format))
            return true;
        ui_error(owner, "Die Aufkleber liegen auf verschiedenen Bögen. Bitte drucken Sie jedes Format für sich.\n" +
                            path + ": " + file.document.format.name);
        return false;
    };
    const WaitCursor wait;
    return std::ranges::all_of(labels,
                               [&](const StoredLabel& label) { return check(label.path) && check(label.back_path); });
}

std::optional<LabelRun> prt_run_of_grid(HWND owner, HWND grid, const TextReplacement& replacement)
{
    std::vector<StoredLabel> labels;
    for (const int row : CKTBLGetSelectedRows(grid))
        if (const StoredLabel label = label_of_row(grid, row); label.copies > 0)
            labels.push_back(label);
    if (labels.empty()) {
        ui_message(owner, txt::bitte_geben_sie_die_anzahl_der_zu);
        return std::nullopt;
    }
    std::optional<SheetFormat> format;
    if (!check_files(owner, labels, format))
        return std::nullopt;

    LabelRun run;
    run.format = *format;
    for (const StoredLabel& label : labels)
        run.copies.push_back(label.copies);
    const auto files = std::make_shared<LabelFileShelf>();
    run.front = [=](int number) -> std::optional<RunDesign> {
        const StoredLabel& label = labels[number];
        const Document& file = files->get(label.path);
        Elements elements = prt_job_label(file, label.position);
        if (!replacement.search.empty())
            replace_texts(file, elements, replacement);
        return design_of(file, label.path, std::move(elements));
    };
    if (std::ranges::any_of(labels, [](const StoredLabel& label) { return !label.back_path.empty(); }))
        run.back = [=](int number) -> std::optional<RunDesign> {
            const std::string& path = labels[number].back_path;
            if (path.empty())
                return std::nullopt;
            const Document& file = files->get(path);
            return design_of(file, path, file.labels.front().elements);
        };
    return run;
}
