#include "print/job_grid.h"

#include <algorithm>

#include "barcode/series.h"
#include "doc/label_file.h"
#include "kits/table/table.h"
#include "strings_main.h"
#include "support/paths.h"
#include "support/text.h"

std::string prt_element_summary(const ElementRecord& element)
{
    if (ser_is_spread(element))
        return ser_shown_text(element);
    switch (element.kind) {
    case ElementKind::pdf417:
        return "PDF 417";
    case ElementKind::shape:
        return ui_string(txt::linie_kreis_rechteck);
    case ElementKind::polygon:
        return ui_string(txt::polygon);
    case ElementKind::text_box:
        return ui_string(txt::textbox);
    case ElementKind::text:
    case ElementKind::db_field:
    case ElementKind::year:
    case ElementKind::text_shape:
        return element.text;
    case ElementKind::old_picture:
    case ElementKind::symbol:
    case ElementKind::db_picture:
    case ElementKind::picture:
    case ElementKind::cut_picture:
    case ElementKind::polygon_picture:
    case ElementKind::barcode:
    case ElementKind::edit_box:
    case ElementKind::db_edit_box:
        return element.source;
    default:
        return "";
    }
}

static std::string numbered(const char* mark, int number)
{
    return mark + std::string(number < 10 ? " " : "") + std::to_string(number);
}

// The labels on which the series of a label go on after the last one that is stored. Between their texts stand those of
// the labels whose place it is.
static void add_continued(std::vector<JobRow>& rows, const Document& document, int label, const char* mark)
{
    const Elements& elements = document.labels[label].elements;
    int still_to_come = 0;
    for (const ElementRecord& e : elements)
        if (ser_is_spread(e))
            still_to_come = std::max<int>(still_to_come, e.series_count - 1);

    const bool goes_round = label > 0;
    for (int step = 1; step <= still_to_come; ++step) {
        const size_t place = goes_round ? (step - 1) % document.labels.size() : 0;
        const Elements& others = document.labels[place].elements;
        JobRow row = {numbered(mark, label + 1 + step), {}};
        for (size_t i = 0; i < std::max(elements.size(), others.size()); ++i) {
            if (i >= elements.size() || !ser_is_spread(elements[i])) {
                row.texts.push_back(i < others.size() ? prt_element_summary(others[i]) : "");
                continue;
            }
            ElementRecord advanced = elements[i];
            ser_advance_element(advanced, step);
            row.texts.push_back(step < elements[i].series_count ? prt_element_summary(advanced) : "");
        }
        rows.push_back(std::move(row));
    }
}

std::vector<JobRow> prt_job_rows(const Document& document)
{
    std::vector<JobRow> rows;
    const int count = static_cast<int>(document.labels.size());
    for (int label = 0; label < count; ++label) {
        if (document.labels[label].elements.empty())
            continue;
        JobRow row = {numbered("", label + 1), {}};
        for (const ElementRecord& e : document.labels[label].elements)
            row.texts.push_back(prt_element_summary(e));
        rows.push_back(std::move(row));
    }
    if (count > 1 && !document.labels.back().elements.empty())
        add_continued(rows, document, count - 1, "+");
    else if (count == 1 || document.labels[1].elements.empty())
        add_continued(rows, document, 0, "*");
    return rows;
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

void prt_fill_job_grid_from_document(HWND grid, const std::string& path, int design)
{
    const LabelFile file = doc_read_label_file(path);
    if (!file)
        return;
    const std::vector<JobRow> rows = prt_job_rows(file.document);
    size_t most_texts = 0;
    for (const JobRow& row : rows)
        most_texts = std::max(most_texts, row.texts.size());

    int at = CKTBLGetRowCount(grid);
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
    CKTBLModifyRectAttr(grid, {job_column::copies, 1, job_column::copies, at}, {.background = RGB(240, 200, 240)});
}

void prt_set_copies(HWND grid, int copies)
{
    std::vector<int> rows = CKTBLGetSelectedRows(grid);
    if (rows.empty())
        for (int row = 1; row <= CKTBLGetRowCount(grid); ++row)
            rows.push_back(row);
    for (const int row : rows)
        CKTBLSetText(grid, row, job_column::copies, std::to_string(copies));
}
