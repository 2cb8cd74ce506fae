#pragma once
#include <windows.h>

#include "print/stored_labels.h"

// Prints stored labels, or shows them as they would be printed. False: not printed as a whole.
bool prt_show_job_print_dialog(HWND owner, std::vector<JobLabel> labels, const ReplacedText& replacement = {});
void prt_show_job_preview(HWND owner, std::vector<JobLabel> labels, const ReplacedText& replacement = {});
