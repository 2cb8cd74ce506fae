#include <algorithm>

#include "print_jobs/job_choice_page.h"
#include "print_jobs/job_contents_page.h"
#include "print_jobs/job_wizards.h"
#include "strings_main.h"
#include "ui/dialog_parts.h"
#include "ui/file_errors.h"

static constexpr DialogLook wizard_look = {.position_key = "DruckenDruckauftragDialog",
                                           .banner = txt::druckauftrag,
                                           .help_page = "Druckauftrag.htm",
                                           .movie = "IM0119.SCM"};

// False: the user was told, or does not want to go on without what is missing.
static bool open_job(HWND page, const std::string& name, LabelJob& job)
{
    const std::string job_file = prt_job_file(JobKind::labels, name);
    auto read = prt_read_job_file(name);
    if (!read) {
        ui_tell_load_error(page, job_file);
        return false;
    }
    FileFinder search;
    for (LabelJob::Row& row : read->rows) {
        prt_find_job_label(search, job_file, row.path);
        prt_find_job_label(search, job_file, row.back);
    }
    const auto is_lost = [](const LabelJob::Row& row) { return row.path.empty(); };
    if (std::ranges::all_of(read->rows, is_lost)) {
        search.tell_missing(page);
        return false;
    }
    if (!search.may_go_without(page, txt::druckauftrag_ohne_diese_dateien))
        return false;
    std::erase_if(read->rows, is_lost);
    std::vector<std::string> paths;
    for (const LabelJob::Row& row : read->rows)
        paths.insert(paths.end(), {row.path, row.back});
    prt_tell_together(page,
                      {prt_what_has_changed(JobKind::labels, name, paths), prt_old_measures(read->format, paths)});
    job = std::move(*read);
    return true;
}

// Labels that a file has gained since were not chosen: they get no copies.
static std::vector<JobLabel> labels_of_job(LabelJob job, std::vector<std::string>& unreadable)
{
    std::vector<JobLabel> labels;
    while (!job.rows.empty())
        if (const std::string path = job.rows.front().path; !prt_add_job_labels(labels, path, job, 0))
            unreadable.push_back(path);
    return labels;
}

void prt_show_job_wizard(HWND owner)
{
    LabelJob job;
    JobContents contents = {.look = wizard_look};
    contents.list = [&](std::vector<std::string>& unreadable) { return labels_of_job(job, unreadable); };
    JobChoice choice = {JobKind::labels, wizard_look, [&](HWND page, const std::string& name) {
                            if (!open_job(page, name, job))
                                return false;
                            contents.format = job.format;
                            return true;
                        }};
    const SheetPage pages[] = {prt_job_choice_page(choice),
                               prt_job_contents_page(contents, "#2109", txt::druckauftrag_auswahl_anzahl)};
    run_wizard(owner, txt::drucken_650, pages);
}
