#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "print/label_run.h"

// Texts that say exactly that are replaced for this print alone; none when `search` is empty.
struct ReplacedText {
    std::string search, replacement;
};

// The rows of a grid of stored labels know them by their places, where colleagues may have put others since the user
// saw them. False after telling him so of the marked ones.
bool prt_labels_are_as_seen(HWND owner, HWND grid);

// The marked rows of a grid of stored labels (see job_grid.h) as they are printed. A row without a count is one label.
// Without a result the user was told why.
std::optional<LabelRun> prt_run_of_grid(HWND owner, HWND grid, const ReplacedText& replacement = {});
