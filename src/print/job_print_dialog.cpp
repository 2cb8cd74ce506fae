#include "print/job_print_dialog.h"

#include "print/banner_printing.h"
#include "print/label_run_dialog.h"
#include "print/page_check.h"
#include "print/print_preview.h"

static bool print_banners(HWND owner, const LabelRun& run)
{
    std::vector<Document> banners;
    for (int label = 0; label < static_cast<int>(run.copies.size()); ++label)
        banners.insert(banners.end(), run.copies[label], run.front(label)->document);
    return prt_may_print(owner, prt_run_pages(run), {}) && prt_show_simple_print_dialog(owner, banners);
}

bool prt_show_job_print_dialog(HWND owner, HWND grid, const ReplacedText& replacement)
{
    auto run = prt_run_of_grid(owner, grid, RunFor::paper, replacement);
    if (!run)
        return false;
    return run->format.is_banner() ? print_banners(owner, *run)
                                   : prt_show_run_dialog(owner, std::move(*run), RunOf::stored_labels);
}

void prt_show_job_preview(HWND owner, HWND grid, const ReplacedText& replacement)
{
    if (auto run = prt_run_of_grid(owner, grid, RunFor::preview, replacement))
        prt_show_preview_of(owner, prt_run_pages(std::move(*run)));
}
