#pragma once
#include <windows.h>

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "doc/document.h"

struct JobRow {
    std::string position;            // "+" and "*" mark labels on which a series goes on
    std::vector<std::string> texts;  // of the label's elements
};
std::vector<JobRow> prt_job_rows(const Document& document);
// What the row of that position stands for: a stored label, or one on which the series go on
Elements prt_job_label(const Document& document, const std::string& position);
struct JobPlace {
    int label = 0;  // on its sheet
    int ahead = 0;  // by so many labels its series have gone on from there
};
JobPlace prt_job_place(const Document& document, const std::string& position);
// All that a row says of its label, to compare it with others
std::string prt_row_label(const JobRow& row);

// A label of a file that may be printed
struct JobLabel {
    int design = 0;  // the same for all labels of a file
    std::string path;
    JobRow row;
    std::optional<int> copies = {};  // nothing = not told: one
    std::string back = {};           // the file that is printed behind it; empty = none
};
// Adds the labels of a file and gives what it holds. Nothing when it cannot be read.
std::optional<Document> prt_add_file_labels(std::vector<JobLabel>& labels, const std::string& path, int design);

// A grid that shows such labels, each in a row of its own. What it shows is never read back.
namespace job_column {
constexpr int file = 1, back = 2, position = 3, copies = 4, texts = 5;
}
struct JobGrid {
    HWND window = nullptr;
    bool shows_backs = false;
    std::vector<JobLabel> labels = {};
};
void prt_show_job_labels(JobGrid& grid, std::vector<JobLabel> labels);
std::vector<JobLabel> prt_marked_labels(const JobGrid& grid);
bool prt_mark_counted_labels(JobGrid& grid);  // those that have copies; false: none has, and the marks stay
void prt_change_marked_labels(JobGrid& grid, const std::function<void(JobLabel&)>& change);
void prt_set_grid_copies(JobGrid& grid, int copies);  // of the marked labels; of all when none is marked
