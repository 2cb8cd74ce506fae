#include "print_jobs/job_contents_page.h"

#include <commctrl.h>

#include <algorithm>
#include <map>

#include "database/copy_count_dialog.h"
#include "doc/linked_elements.h"
#include "kits/table/table.h"
#include "print/job_print_dialog.h"
#include "print/run_files.h"
#include "print_jobs/back_side_dialog.h"
#include "strings_main.h"
#include "support/paths.h"
#include "support/text.h"
#include "ui/controls/print.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

static JobGrid& grid_of(HWND page) { return dialog_record<JobContents>(page).grid; }

// ---- The labels

static std::string told_label(const JobLabel& label) { return prt_row_label(label.row).substr(0, longest_job_text); }

static std::string whole_text(const std::string& label) { return label; }  // "12\tMeier\tUlm"
static std::string place_of(const std::string& label) { return label.substr(0, label.find('\t')); }
static std::string texts_of(const std::string& label) { return label.substr(place_of(label).size()); }

// The told row for each label, with the same texts or else for the same place; none for those that are new. With a
// series only the place tells: its numbers may begin elsewhere today. Jobs of older programs say nothing but the order.
static std::vector<const LabelJob::Row*> find_told(const std::vector<std::string>& labels,
                                                   std::span<const LabelJob::Row> told, bool has_series)
{
    std::vector<const LabelJob::Row*> found(labels.size());
    if (std::ranges::all_of(told, &std::string::empty, &LabelJob::Row::label)) {
        for (size_t i = 0; i < std::min(labels.size(), told.size()); ++i)
            found[i] = &told[i];
        return found;
    }
    const auto find_by = [&](std::string (*key)(const std::string&)) {
        std::multimap<std::string, const LabelJob::Row*> left;
        for (const LabelJob::Row& row : told)
            if (!std::ranges::count(found, &row))
                left.emplace(key(row.label), &row);
        for (size_t i = 0; i < labels.size(); ++i) {
            if (found[i])
                continue;
            if (const auto same = left.extract(key(labels[i])))
                found[i] = same.mapped();
        }
    };
    if (!has_series) {
        find_by(whole_text);
        find_by(texts_of);
    }
    find_by(place_of);
    return found;
}

// The rows of a file share their design number.
static std::vector<LabelJob::Row> take_rows(LabelJob& job, const std::string& path)
{
    const auto first =
        std::ranges::find_if(job.rows, [&](const auto& row) { return equal_ignoring_case(row.path, path); });
    const auto last = std::find_if(first, job.rows.end(), [&](const auto& row) { return row.design != first->design; });
    std::vector<LabelJob::Row> rows(first, last);
    job.rows.erase(first, last);
    return rows;
}

bool prt_add_job_labels(std::vector<JobLabel>& labels, const std::string& path, LabelJob& job,
                        std::optional<int> copies_of_new)
{
    const std::vector<LabelJob::Row> told = take_rows(job, path);
    const size_t before = labels.size();
    const auto document = prt_add_file_labels(labels, path, before ? labels.back().design + 1 : 0);
    if (!document)
        return false;
    const std::span added = std::span(labels).subspan(before);
    std::vector<std::string> now;
    std::ranges::transform(added, std::back_inserter(now), told_label);
    const auto found = find_told(now, told, std::ranges::any_of(document->labels, ser_has_series));
    for (size_t i = 0; i < added.size(); ++i) {
        added[i].copies = found[i] ? found[i]->copies : copies_of_new;
        added[i].back = found[i] ? found[i]->back : "";
    }
    return true;
}

LabelJob prt_job_of(const std::vector<JobLabel>& labels)
{
    LabelJob job;
    for (const JobLabel& label : labels)
        job.rows.push_back({label.design, label.path, label.copies.value_or(0), label.back, told_label(label)});
    return job;
}

static void list_labels(HWND page, JobContents& contents)
{
    std::vector<std::string> unreadable;
    {
        const WaitCursor wait;
        prt_show_job_labels(contents.grid, contents.list(unreadable));
    }
    if (unreadable.empty())
        return;
    std::string text = ui_string(txt::kann_datei_nicht_laden);
    for (const std::string& file : unreadable)
        text += "\n" + file;
    ui_message(page, text);
}

// ---- The grid

// One for all marked labels, or none any more
static void choose_back_side(HWND page)
{
    const std::vector<JobLabel> marked = prt_marked_labels(grid_of(page));
    if (marked.empty()) {
        ui_message(page, txt::bitte_markieren_sie_eine_datei);
        return;
    }
    const std::string& path = marked.front().path;
    std::optional<SheetFormat> format;
    if (!prt_read_run_files(page, {&path, 1}, format))
        return;
    if (const auto back = prt_show_back_side_dialog(page, *format, app_get_folder(path)))
        prt_change_marked_labels(grid_of(page), [&](JobLabel& label) { label.back = *back; });
}

static bool all_marked(HWND grid)
{
    const int rows = CKTBLGetRowCount(grid);
    return rows > 0 && static_cast<int>(CKTBLGetSelectedRows(grid).size()) == rows;
}

static void toggle_marks(HWND grid)
{
    if (all_marked(grid))
        CKTBLClearSelection(grid);
    else
        CKTBLSetSelection(grid, {0, 1, CKTBLGetColumnCount(grid), CKTBLGetRowCount(grid)});
    SetFocus(grid);  // which takes the number that is typed next
}

// The button says what it would do now.
static LRESULT CALLBACK follow_marks(HWND grid, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    if (message == table_selection_changed) {
        ui_set_text(GetParent(grid), id_job_mark_all, all_marked(grid) ? txt::keine_13900 : txt::alle);
        dialog_record<JobContents>(GetParent(grid)).only_marked.reset();
    }
    return DefSubclassProc(grid, message, wparam, lparam);
}

static auto count_labels(const std::vector<JobLabel>& labels, int least_copies)
{
    return std::ranges::count_if(labels, [=](const JobLabel& label) { return label.copies >= least_copies; });
}

// Numbers told one row after the other belong together: then not only the marked ones are meant.
static void ask_for_copies(HWND page)
{
    auto& contents = dialog_record<JobContents>(page);
    if (prt_ask_for_copies(page, contents.grid) && !contents.only_marked &&
        count_labels(prt_marked_labels(contents.grid), 2) < count_labels(contents.grid.labels, 2))
        contents.only_marked = false;
}

static bool only_marked_are_meant(HWND page)
{
    auto& contents = dialog_record<JobContents>(page);
    const auto marked = count_labels(prt_marked_labels(contents.grid), 1);
    if (marked == 0 || marked == count_labels(contents.grid.labels, 1))
        return false;
    if (!contents.only_marked)
        contents.only_marked = ui_ask_yes_no(page, txt::nur_die_markierten_drucken, txt::drucken_4100);
    return *contents.only_marked;
}

// When no label has copies, the user gives them to those that he has marked.
static bool mark_labels_to_print(HWND page)
{
    JobGrid& grid = grid_of(page);
    if (only_marked_are_meant(page))
        return true;
    if (prt_mark_counted_labels(grid))
        return true;
    if (CKTBLGetSelectionSize(grid.window) > 0)
        ask_for_copies(page);
    else
        ui_message(page, txt::bitte_geben_sie_die_anzahl_der_zu);
    return false;
}

// ---- The page

static void enable_replacement(HWND page)
{
    for (const int control : {id_search_label, id_replacement_label, id_job_search, id_replacement})
        ui_enable(page, control, ui_is_checked(page, id_replace));
}

static ReplacedText replacement(HWND page)
{
    if (!GetDlgItem(page, id_replace) || !ui_is_checked(page, id_replace))
        return {};
    return {ui_get_text(page, id_job_search), ui_get_text(page, id_replacement)};
}

static void set_up(HWND page)
{
    HWND grid = GetDlgItem(page, id_grid);
    grid_of(page).window = grid;
    SetWindowSubclass(grid, follow_marks, 1, 0);
    dbs_type_copies_into(grid, id_job_copies);
    if (!GetDlgItem(page, id_replace))
        return;
    for (const int field : {id_job_search, id_replacement})
        SendDlgItemMessageA(page, field, EM_LIMITTEXT, 200, 0);
    enable_replacement(page);
}

static void on_command(HWND page, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    switch (control) {
    case id_job_copies:
        return ask_for_copies(page);
    case id_back_side:
        return choose_back_side(page);
    case id_job_mark_all:
        return toggle_marks(grid_of(page).window);
    case id_replace:
        return enable_replacement(page);
    case id_save: {
        LabelJob job = prt_job_of(grid_of(page).labels);
        job.format = dialog_record<JobContents>(page).format;
        return prt_show_job_save_dialog(page, std::move(job));
    }
    case id_job_preview:
        if (mark_labels_to_print(page))
            prt_show_job_preview(page, prt_marked_labels(grid_of(page)), replacement(page));
    }
}

static bool on_notice(HWND page, NMHDR& notice)
{
    if (notice.code == PSN_SETACTIVE) {
        wizard_offer(page, true, WizardStep::finish);
        wizard_focus_next(page);
        list_labels(page, dialog_record<JobContents>(page));
    } else if (notice.code == PSN_WIZFINISH) {
        if (mark_labels_to_print(page) &&
            prt_show_job_print_dialog(page, prt_marked_labels(grid_of(page)), replacement(page)))
            wizard_offer_close(page);
        return sheet_answer(page, notice, false);  // stays open for the next print
    }
    return false;
}

SheetPage prt_job_contents_page(JobContents& contents, const char* dialog, int title)
{
    return {dialog, title, dialog_procedure<look_in<JobContents>, set_up, on_command, on_notice>, &contents};
}
