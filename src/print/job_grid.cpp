#include "print/job_grid.h"

#include <algorithm>
#include <optional>

#include "barcode/series.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/linked_elements.h"
#include "kits/table/table.h"
#include "strings_main.h"
#include "support/paths.h"
#include "support/text.h"

// What a user recognises an element by; empty for those that say nothing
static std::string prt_element_summary(const ElementRecord& element)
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
    while (last > 0 && std::ranges::none_of(document.labels[last].elements, ser_is_spread))
        --last;
    return last;
}

// The stored label whose other elements are on one (from 0) on which the series go on: that in its place, or the last
// with a series where that place is empty or not used up yet.
static int place_like(const Document& document, int label)
{
    const int stored = static_cast<int>(document.labels.size());
    return label >= stored && doc_is_filled(document.labels[label % stored].elements) ? label % stored
                                                                                      : last_with_series(document);
}

// Such a label, after the last one that is stored, or after the first where there is only that. A series that begins
// later on the sheet stays in its column; before it there may be gaps.
using LabelWithGaps = std::vector<std::optional<ElementRecord>>;

static LabelWithGaps continued_label(const Document& document, int label, bool after_last)
{
    const int place = after_last ? place_like(document, label) : 0, last = after_last ? last_with_series(document) : 0;
    const Elements &own = document.labels[place].elements, &latest = document.labels[last].elements;
    LabelWithGaps elements(own.begin(), own.end());
    for (auto& element : elements)
        ser_advance_element(document, *element, label - place);

    for (size_t i = 0; i < latest.size(); ++i) {
        const auto is_same = [&](const ElementRecord& element) { return ser_is_same_series(latest[i], element); };
        if (!ser_is_spread(latest[i]) || std::ranges::any_of(own, is_same))
            continue;
        elements.resize(std::max(elements.size(), i));
        ser_advance_element(document, elements.emplace_back(latest[i]).value(), label - last);
    }
    return elements;
}

static void add_continued(std::vector<JobRow>& rows, const Document& document, int stored, const char* mark)
{
    int still_to_come = 0;
    for (const ElementRecord& e : document.labels[stored].elements)
        if (ser_is_spread(e))
            still_to_come = std::max<int>(still_to_come, e.series_count - 1);

    for (int label = stored + 1; label <= stored + still_to_come; ++label) {
        JobRow row = {numbered(mark, label + 1), {}};
        for (const auto& element : continued_label(document, label, stored > 0))
            row.texts.push_back(element ? prt_element_summary(*element) : "");
        rows.push_back(std::move(row));
    }
}

Elements prt_job_label(const Document& document, const std::string& position)
{
    const bool after_last = position.starts_with('+'), goes_on = after_last || position.starts_with('*');
    const int label = atoi(position.c_str() + goes_on) - 1;
    if (label < 0)
        return {};
    if (!goes_on)
        return label < static_cast<int>(document.labels.size()) ? document.labels[label].elements : Elements();
    Elements elements;
    for (auto& element : continued_label(document, label, after_last))
        if (element)
            elements.push_back(std::move(*element));
    return elements;
}

int prt_job_place(const Document& document, const std::string& position)
{
    if (position.starts_with('*'))  // goes on from the first
        return 0;
    const bool goes_on = position.starts_with('+');
    const int label = std::max(atoi(position.c_str() + goes_on) - 1, 0);
    return goes_on ? place_like(document, label) : label % static_cast<int>(document.labels.size());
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
            row.texts.push_back(prt_element_summary(e));
        if (row.texts.empty())
            row.texts = {ui_string(txt::hintergrund_1200)};
        rows.push_back(std::move(row));
    }
    const int last = last_with_series(document);
    add_continued(rows, document, last, last > 0 ? "+" : "*");
    return rows;
}

std::string prt_row_label(const JobRow& row)
{
    std::string label = row.position;
    for (const std::string& text : row.texts)
        label += "\t" + text;
    return label.substr(0, label.find_last_not_of('\t') + 1);
}

std::string prt_row_label(HWND grid, int row)
{
    JobRow shown = {CKTBLGetText(grid, row, job_column::position), {}};
    for (int column = job_column::texts; column <= CKTBLGetColumnCount(grid); ++column)
        shown.texts.push_back(CKTBLGetText(grid, row, column));
    return prt_row_label(shown);
}

void prt_begin_job_grid(HWND grid)
{
    CKTBLSetSize(grid, 0, job_column::copies);
    CKTBLSetColumnWidth(grid, 0, 25);
    for (const int hidden : {job_column::design, job_column::folder, job_column::back_folder, job_column::back_file})
        CKTBLSetColumnWidth(grid, hidden, 0);
    CKTBLSetColumnWidth(grid, job_column::file, 160);
    CKTBLSetColumnWidth(grid, job_column::position, 30);
    CKTBLSetColumnWidth(grid, job_column::copies, 48);
    CKTBLSetText(grid, 0, job_column::file, ui_string(txt::dateiname_32684));
    CKTBLSetText(grid, 0, job_column::position, "Nr.:");
    CKTBLSetText(grid, 0, job_column::copies, ui_string(txt::anzahl_32943));
    CKTBLShowTopLeft(grid);
}

std::optional<Document> prt_fill_job_grid_from_document(HWND grid, const std::string& path, int design)
{
    LabelFile file = doc_read_label_file(path);
    if (!file)
        return std::nullopt;
    const std::vector<JobRow> rows = prt_job_rows(file.document);
    size_t most_texts = 0;
    for (const JobRow& row : rows)
        most_texts = std::max(most_texts, row.texts.size());

    int at = CKTBLGetRowCount(grid);
    const int first = at + 1;
    const int columns = std::max(CKTBLGetColumnCount(grid), job_column::copies + static_cast<int>(most_texts));
    CKTBLSetSize(grid, at + static_cast<int>(rows.size()), columns);
    for (const JobRow& row : rows) {
        ++at;
        CKTBLSetText(grid, at, job_column::design, std::to_string(design));
        CKTBLSetText(grid, at, job_column::folder, app_get_folder(path));
        CKTBLSetText(grid, at, job_column::file, app_get_file_name(path));
        CKTBLSetText(grid, at, job_column::position, row.position);
        for (size_t i = 0; i < row.texts.size(); ++i)
            CKTBLSetText(grid, at, job_column::texts + static_cast<int>(i), row.texts[i]);
    }
    CKTBLModifyRectAttr(grid, {job_column::copies, first, job_column::copies, at}, {.background = RGB(240, 200, 240)});
    return std::move(file.document);
}

void prt_set_grid_copies(HWND grid, int copies)
{
    std::vector<int> rows = CKTBLGetSelectedRows(grid);
    if (rows.empty())
        for (int row = 1; row <= CKTBLGetRowCount(grid); ++row)
            rows.push_back(row);
    for (const int row : rows)
        CKTBLSetText(grid, row, job_column::copies, std::to_string(copies));
}
