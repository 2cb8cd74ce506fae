#pragma once
#include <functional>

#include "print/job_grid.h"
#include "print_jobs/job_files.h"
#include "ui/dialog_look.h"
#include "ui/property_sheet.h"

// The last page of the wizards that print stored labels: a grid of the labels, where the user says how many of each he
// wants, sees them on their sheets, keeps them as a job and prints them.
struct JobContents {
    DialogLook look;
    // Gives the labels when the page is entered and names the files that could not be read.
    std::function<std::vector<JobLabel>(std::vector<std::string>& unreadable)> list = {};
    FormatCode format = {};                // of the sheet
    JobGrid grid = {.shows_backs = true};  // when the page is entered again, with what the user said before
    std::optional<bool> only_marked = {};  // are printed, not all that have copies; nothing = the user is asked
};
SheetPage prt_job_contents_page(JobContents& contents, const char* dialog, int title);

// Adds the labels of a file. Those that the job tells get their copies and back sides, found by what stands on them and
// then by their place; new ones only copies. What it tells of the file is taken out: that may be there again. False
// when it cannot be read.
bool prt_add_job_labels(std::vector<JobLabel>& labels, const std::string& path, LabelJob& job,
                        std::optional<int> copies_of_new);
LabelJob prt_job_of(const std::vector<JobLabel>& labels);
