#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

#include "doc/document.h"

// The grid of stored labels that are to be printed: a row for each label, the rows of a file share a design number.

namespace job_column {
constexpr int design = 1, folder = 2, file = 3, back_folder = 4, back_file = 5, position = 6, copies = 7, texts = 8;
}

struct JobRow {
    std::string position;            // "+" and "*" mark labels on which a series goes on
    std::vector<std::string> texts;  // of the label's elements
};
std::vector<JobRow> prt_job_rows(const Document& document);
// What the row of that position stands for: a stored label, or one on which the series go on
Elements prt_job_label(const Document& document, const std::string& position);
int prt_job_place(const Document& document, const std::string& position);  // of that label on its sheet

// Empties the grid and gives its columns their titles and widths.
void prt_begin_job_grid(HWND grid);
// Adds the rows of a file and gives what it holds. Nothing when it cannot be read.
std::optional<Document> prt_fill_job_grid_from_document(HWND grid, const std::string& path, int design);
// All that a row says of its label, to compare it with others
std::string prt_row_label(const JobRow& row);
std::string prt_row_label(HWND grid, int row);
void prt_set_grid_copies(HWND grid, int copies);  // of the selected rows; of all when none is selected
