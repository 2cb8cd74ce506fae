#pragma once
#include <windows.h>

#include <optional>
#include <span>
#include <string>

#include "print/job_grid.h"
#include "print/label_run.h"

// Texts that say exactly that are replaced for this print alone; none when `search` is empty.
struct ReplacedText {
    std::string search, replacement;
};

// Stored labels are known by their places, where colleagues may have put others since the user saw them. False after
// telling him so.
bool prt_labels_are_as_seen(HWND owner, std::span<const JobLabel> labels);

// Stored labels as they are printed. Without a result the user was told why.
std::optional<LabelRun> prt_run_of_labels(HWND owner, std::vector<JobLabel> labels,
                                          const ReplacedText& replacement = {});
