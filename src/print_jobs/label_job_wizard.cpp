#include <algorithm>

#include "print_jobs/job_choice_page.h"
#include "print_jobs/job_contents_page.h"
#include "print_jobs/job_wizards.h"
#include "strings_main.h"
#include "ui/dialog_parts.h"
#include "ui/file_errors.h"
#include "ui/wait_cursor.h"

static constexpr DialogLook wizard_look = {.position_key = "DruckenDruckauftragDialog",
                                           .banner = txt::druckauftrag,
                                           .help_page = "Druckauftrag.htm",
                                           .movie = "IM0119.SCM"};

// Labels that a file has gained since were not chosen: they get no copies.
static std::vector<JobLabel> labels_of_job(LabelJob job, std::vector<std::string>& unreadable,
                                           std::vector<std::string>& added)
{
    const WaitCursor wait;
    std::vector<JobLabel> labels;
    while (!job.rows.empty())
        if (const std::string path = job.rows.front().path; !prt_add_job_labels(labels, path, job, std::nullopt))
            unreadable.push_back(path);
    for (JobLabel& label : labels)
        if (!label.copies) {
            label.copies = 0;
            const std::string shown = prt_row_label(label.row);  // behind its number
            added.push_back(shown.substr(shown.find('\t') + 1));
            std::ranges::replace(added.back(), '\t', ' ');
        }
    return labels;
}

// False: the user was told, or does not want to go on without what is missing.
static bool open_job(HWND page, const std::string& name, JobContents& contents)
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
    std::vector<std::string> unreadable, added;
    const std::vector<JobLabel> labels = labels_of_job(*read, unreadable, added);
    prt_tell_together(page, {prt_what_has_changed(JobKind::labels, name, paths),
                             added.empty() ? "" : ui_string(txt::neue_aufkleber_mit_anzahl_0) + ui_list_names(added),
                             prt_old_measures(read->format, paths)});
    contents.format = read->format;
    contents.list = [=](std::vector<std::string>& not_listed) {
        not_listed = unreadable;
        return labels;
    };
    return true;
}

void prt_show_job_wizard(HWND owner)
{
    JobContents contents = {.look = wizard_look};
    JobChoice choice = {JobKind::labels, wizard_look,
                        [&](HWND page, const std::string& name) { return open_job(page, name, contents); }};
    const SheetPage pages[] = {prt_job_choice_page(choice),
                               prt_job_contents_page(contents, "#2109", txt::druckauftrag_auswahl_anzahl)};
    run_wizard(owner, txt::drucken_650, pages);
}
