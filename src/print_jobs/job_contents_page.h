#pragma once
#include <functional>

#include "print_jobs/job_files.h"
#include "ui/dialog_look.h"
#include "ui/property_sheet.h"

// The last page of the wizards that print stored labels: a grid of the labels, where the user says how many of each he
// wants, sees them on their sheets, keeps them as a job and prints them.
struct JobContents {
    DialogLook look;
    // Fills the empty grid when the page is entered; gives the files that could not be read.
    std::function<std::vector<std::string>(HWND grid)> fill = {};
    FormatCode format = {};  // of the sheet
    LabelJob before = {};    // what the grid showed when the page was left
};
SheetPage prt_job_contents_page(JobContents& contents, const char* dialog, int title);

// Adds the labels of a file. Those that are told get their copies and back sides, found by what stands on them and then
// by their place; the others alike. False when the file cannot be read.
bool prt_add_job_labels(HWND grid, const std::string& path, std::span<const LabelJob::Row> told,
                        const LabelJob::Row& others);
