#include "print/job_grid.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <optional>
#include <ranges>

#include "barcode/series.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/linked_elements.h"
#include "formats/label_places.h"
#include "kits/table/table.h"
#include "strings_main.h"
#include "support/paths.h"
#include "support/text.h"

// What a user recognises an element by; empty for those that say nothing
static std::string summary_of(const ElementRecord& element)
{
    return ser_is_spread(element) ? ser_shown_text(element) : doc_summary(element);
}

static std::string numbered(const char* mark, int number)
{
    return mark + std::string(number < 10 ? " " : "") + std::to_string(number);
}

// The last label with a series, after which they go on; the user may have emptied those behind it.
static int last_with_series(const Document& document)
{
    int last = static_cast<int>(document.labels.size()) - 1;
    while (last > 0 && !ser_has_series(document.labels[last]))
        --last;
    return last;
}

// Labels behind that one, one after the other
struct ContinuedLabels {
    int last = 0;
    Elements series = {};          // as they stand there
    std::vector<int> models = {};  // by place
};

static ContinuedLabels find_continued(const Document& document)
{
    ContinuedLabels found = {last_with_series(document)};
    std::ranges::copy_if(document.labels[found.last].elements, std::back_inserter(found.series), ser_is_spread);
    found.models = ser_find_models(document, found.series);
    return found;
}

static Elements continued_label(const Document& document, const ContinuedLabels& continued, int label)
{
    std::vector<SeriesGoingOn> steps;
    for (const ElementRecord& element : continued.series)
        steps.push_back({element, label - continued.last});
    return ser_continue_label(document, continued.models[label % continued.models.size()], steps);
}

static void add_continued(std::vector<JobRow>& rows, const Document& document)
{
    const ContinuedLabels continued = find_continued(document);
    const int last = continued.last;
    int still_to_come = 0;
    for (const ElementRecord& series : continued.series)
        still_to_come = std::max<int>(still_to_come, series.series_count - 1);

    for (int label = last + 1; label <= last + still_to_come; ++label) {
        JobRow row = {numbered(last > 0 ? "+" : "*", label + 1), {}};
        for (const ElementRecord& element : continued_label(document, continued, label))
            row.texts.push_back(summary_of(element));
        rows.push_back(std::move(row));
    }
}

static bool goes_on(const std::string& position) { return position.starts_with('+') || position.starts_with('*'); }

static int label_at(const std::string& position) { return atoi(position.c_str() + goes_on(position)) - 1; }

Elements prt_job_label(const Document& document, const std::string& position)
{
    const int label = label_at(position);
    if (label < 0)
        return {};
    if (goes_on(position))
        return continued_label(document, find_continued(document), label);
    return label < static_cast<int>(document.labels.size()) ? document.labels[label].elements : Elements();
}

JobPlace prt_job_place(const Document& document, const std::string& position)
{
    const int label = std::max(label_at(position), 0), place = label % static_cast<int>(document.labels.size());
    if (!goes_on(position))
        return {place};
    const int model = find_continued(document).models[place];
    return {model, label - model};
}

// Of a sheet on which only the parts beside its labels are filled, such as the strips of discs
static std::vector<JobRow> rows_of_parts(const Document& document)
{
    std::map<int, JobRow> rows;  // by label
    for (int part = 0; part < static_cast<int>(document.parts.size()); ++part) {
        const int label = std::max(ovl_label_of_part(document.format, part), 0);
        for (const ElementRecord& element : document.parts[part]) {
            rows[label].position = numbered("", label + 1);
            rows[label].texts.push_back(summary_of(element));
        }
    }
    const auto found = std::views::values(rows);
    return {found.begin(), found.end()};
}

std::vector<JobRow> prt_job_rows(const Document& document)
{
    std::vector<JobRow> rows;
    const int count = static_cast<int>(document.labels.size());
    for (int label = 0; label < count; ++label) {
        if (!doc_is_printed(document, label))
            continue;
        JobRow row = {numbered("", label + 1), {}};
        for (const ElementRecord& e : document.labels[label].elements)
            row.texts.push_back(summary_of(e));
        if (row.texts.empty())
            row.texts = {ui_string(txt::hintergrund_1200)};
        rows.push_back(std::move(row));
    }
    add_continued(rows, document);
    return rows.empty() ? rows_of_parts(document) : rows;
}

std::string prt_row_label(const JobRow& row)
{
    std::string label = row.position;
    for (const std::string& text : row.texts)
        label += "\t" + text;
    return label.substr(0, label.find_last_not_of('\t') + 1);
}

std::optional<Document> prt_add_file_labels(std::vector<JobLabel>& labels, const std::string& path, int design)
{
    LabelFile file = doc_read_label_file(path);
    if (!file)
        return std::nullopt;
    for (JobRow& row : prt_job_rows(file.document))
        labels.push_back({design, path, std::move(row)});
    return std::move(file.document);
}

// ---- The grid

static void set_up_columns(const JobGrid& grid, int most_texts)
{
    HWND window = grid.window;
    CKTBLSetSize(window, 0, 0);
    CKTBLSetSize(window, static_cast<int>(grid.labels.size()), job_column::copies + most_texts);
    CKTBLSetColumnWidth(window, 0, 25);
    CKTBLSetColumnWidth(window, job_column::file, 160);
    CKTBLSetColumnWidth(window, job_column::back, grid.shows_backs ? 90 : 0);
    CKTBLSetColumnWidth(window, job_column::position, 30);
    CKTBLSetColumnWidth(window, job_column::copies, 48);
    CKTBLSetText(window, 0, job_column::file, ui_string(txt::dateiname_32684));
    CKTBLSetText(window, 0, job_column::back, ui_string(txt::rueckseite));
    CKTBLSetText(window, 0, job_column::position, "Nr.:");
    CKTBLSetText(window, 0, job_column::copies, ui_string(txt::anzahl_32943));
    CKTBLShowTopLeft(window);
}

static void show_choice(const JobGrid& grid, int row)
{
    const JobLabel& label = grid.labels[row - 1];
    CKTBLSetText(grid.window, row, job_column::back, app_get_file_name(label.back));
    CKTBLSetText(grid.window, row, job_column::copies, label.copies ? std::to_string(*label.copies) : "");
}

void prt_show_job_labels(JobGrid& grid, std::vector<JobLabel> labels)
{
    grid.labels = std::move(labels);
    size_t most_texts = 0;
    for (const JobLabel& label : grid.labels)
        most_texts = std::max(most_texts, label.row.texts.size());
    set_up_columns(grid, static_cast<int>(most_texts));
    int row = 0;
    for (const JobLabel& label : grid.labels) {
        ++row;
        CKTBLSetText(grid.window, row, job_column::file, app_get_file_name(label.path));
        CKTBLSetText(grid.window, row, job_column::position, label.row.position);
        for (size_t i = 0; i < label.row.texts.size(); ++i)
            CKTBLSetText(grid.window, row, job_column::texts + static_cast<int>(i), label.row.texts[i]);
        show_choice(grid, row);
    }
    if (row > 0)
        CKTBLModifyRectAttr(grid.window, {job_column::copies, 1, job_column::copies, row},
                            {.background = RGB(240, 200, 240)});
}

std::vector<JobLabel> prt_marked_labels(const JobGrid& grid)
{
    std::vector<JobLabel> labels;
    for (const int row : CKTBLGetSelectedRows(grid.window))
        labels.push_back(grid.labels[row - 1]);
    return labels;
}

bool prt_mark_counted_labels(JobGrid& grid)
{
    std::vector<int> rows;
    for (int row = 1; row <= static_cast<int>(grid.labels.size()); ++row)
        if (grid.labels[row - 1].copies > 0)
            rows.push_back(row);
    if (!rows.empty())
        CKTBLSelectRows(grid.window, rows);
    return !rows.empty();
}

void prt_change_marked_labels(JobGrid& grid, const std::function<void(JobLabel&)>& change)
{
    for (const int row : CKTBLGetSelectedRows(grid.window)) {
        change(grid.labels[row - 1]);
        show_choice(grid, row);
    }
}

void prt_set_grid_copies(JobGrid& grid, int copies)
{
    std::vector<int> rows = CKTBLGetSelectedRows(grid.window);
    if (rows.empty())
        for (int row = 1; row <= static_cast<int>(grid.labels.size()); ++row)
            rows.push_back(row);
    for (const int row : rows) {
        grid.labels[row - 1].copies = copies;
        show_choice(grid, row);
    }
}
