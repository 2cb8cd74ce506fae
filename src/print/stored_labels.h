#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "print/label_run.h"

// Texts that say exactly that are replaced for this print alone; none when `search` is empty.
struct ReplacedText {
    std::string search, replacement;
};

// The marked rows of a grid of stored labels (see job_grid.h) as they are printed. A row without a count is one label.
// Without a result the user was told why.
std::optional<LabelRun> prt_run_of_grid(HWND owner, HWND grid, const ReplacedText& replacement = {});
