#include "print/job_print_dialog.h"

#include "print/label_run_dialog.h"
#include "print/print_preview.h"

bool prt_show_job_print_dialog(HWND owner, std::vector<JobLabel> labels, const ReplacedText& replacement)
{
    auto run = prt_run_of_labels(owner, std::move(labels), replacement);
    return run && prt_show_run_dialog(owner, std::move(*run), RunOf::stored_labels);
}

void prt_show_job_preview(HWND owner, std::vector<JobLabel> labels, const ReplacedText& replacement)
{
    if (auto run = prt_run_of_labels(owner, std::move(labels), replacement))
        prt_show_preview_of(owner, prt_run_pages(std::move(*run)));
}
