#pragma once
#include <windows.h>

#include "print/label_run.h"

enum class RunOf { records, stored_labels };

// The print dialog of a run: the user picks the printer and the label with which the first sheet begins, and prints all
// sheets or some of them. False: the run as a whole was not printed.
bool prt_show_run_dialog(HWND owner, LabelRun run, RunOf what);
