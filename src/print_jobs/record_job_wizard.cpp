#include <windows.h>

#include <algorithm>
#include <iterator>
#include <set>

#include "database/document_link.h"
#include "database/find_records.h"
#include "doc/complete_elements.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "print_jobs/chosen_records_page.h"
#include "print_jobs/found_again.h"
#include "print_jobs/job_choice_page.h"
#include "print_jobs/job_wizards.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/file_errors.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

static constexpr DialogLook wizard_look = {.position_key = "DruckenDatenbankDruckauftragDialog",
                                           .banner = txt::druckauftrag,
                                           .help_page = "Datenbank_Druckauftrag.htm",
                                           .movie = "IM0119.SCM"};

struct RecordJobWizard {
    ShownTable table;
    ChosenRecordsPage records = {wizard_look, {table, {.for_print = true}}};
};

static std::string shortened(const std::string& name)
{
    constexpr size_t most = 60;
    return name.size() <= most ? name : name.substr(0, most) + "...";
}

// Those that have come since the job was saved
static std::vector<int> new_records(const TableRows& table, const std::vector<FoundAgain>& found)
{
    std::vector<int> records = dbs_all_records(table);
    std::set<int> known;
    for (const FoundAgain& again : found)
        known.insert(again.record);
    std::erase_if(records, [&](int record) { return known.contains(record); });
    return records;
}

// False: they stay out.
static bool take_in(HWND page, const Document& label, const TableRows& table, const std::vector<int>& added,
                    std::vector<ChosenRecord>& records)
{
    std::vector<std::string> names;
    for (const int record : added)
        names.push_back(shortened(prt_record_name(label, table, record)));
    if (!ui_ask_yes_no(page, fill_in(txt::neue_datensaetze_mitdrucken, {ui_list_names(names)}), txt::druckauftrag))
        return false;
    ChosenRecord like = records.empty() ? ChosenRecord() : records.front();  // what all have, new ones get as well
    for (const ChosenRecord& chosen : records) {
        if (chosen.copies != like.copies)
            like.copies = 1;
        if (chosen.back != like.back)
            like.back.clear();
    }
    for (const int record : added)
        records.push_back({record, like.copies, like.back});
    return true;
}

static std::string without_number(const std::string& name) { return name.substr(name.find(' ') + 1); }

// Lists the records that the table still has, where they are now. The user is told which are gone or have changed.
static void list_present(HWND page, const RecordJob& job, const std::string& name, const Document& label,
                         const TableRows& table, ChosenRecordsPage& listed)
{
    const bool is_old = job.table.fields.empty();  // then it knows only their places
    const TableFingerprint present = prt_take_fingerprint(table);
    const std::vector<FoundAgain> found = prt_find_again(is_old ? present : job.table, present);
    std::vector<ChosenRecord> records;
    std::vector<std::string> gone, changed;
    for (size_t i = 0; i < job.records.size(); ++i) {
        ChosenRecord chosen = job.records[i];
        const bool is_known = chosen.record >= 1 && chosen.record <= std::ssize(found);
        const auto [record, is_changed] = is_known ? found[chosen.record - 1] : FoundAgain();
        if (record < 0) {
            gone.push_back(shortened(job.names[i]));
            continue;
        }
        const std::string now = is_changed ? prt_record_name(label, table, record) : job.names[i];
        const std::string before = without_number(job.names[i]);
        if (without_number(now) != before) {  // else its label stays as it was
            const bool differs_later = shortened(without_number(now)) == shortened(before);
            changed.push_back(differs_later ? shortened(now)
                                            : fill_in(txt::prozent_s_bisher, {shortened(now), shortened(before)}));
        }
        chosen.record = record;
        records.push_back(std::move(chosen));
    }
    std::vector<std::string> files = {job.label_file};
    std::ranges::transform(job.records, std::back_inserter(files), &ChosenRecord::back);
    if (is_old)
        files.push_back(job.table_file);
    prt_tell_together(
        page, {gone.empty() ? "" : ui_string(txt::einige_datensaetze_dieses_druckauftrags_gibt) + ui_list_names(gone),
               prt_what_has_changed(JobKind::records, name, files, changed), prt_old_measures(job.format, files)});
    const std::vector<int> added = new_records(table, found);
    // Who has saved all records of his table means the new ones as well, and who is gone may have another name now.
    const bool may_belong = job.records.size() == job.table.records.size() || added.size() <= gone.size();
    listed.lacks_new = !added.empty() && !(may_belong && take_in(page, label, table, added, records));
    listed.records = std::move(records);
}

// A job may have a list of its own beside that of its label; or that one was replaced since, as by next year's.
static bool goes_with_its_label(HWND page, const std::string& of_label, const std::string& of_job)
{
    if (of_job.empty() || of_label.empty() || equal_ignoring_case(of_label, of_job))
        return of_job.empty();
    return !has_extension(of_job, file_extension(of_label)) ||  // it was converted
           ui_ask_yes_no(page, fill_in(txt::aufkleber_gehoert_zu_anderer_datenbank, {of_label, of_job}),
                         txt::druckauftrag);
}

// False: the user was told what is missing.
static bool open_job(HWND page, const std::string& name, RecordJobWizard& wizard)
{
    const std::string job_file = prt_job_file(JobKind::records, name);
    auto job = prt_read_db_job_file(name);
    if (!job) {
        ui_tell_load_error(page, job_file);
        return false;
    }
    const WaitCursor wait;
    FileFinder search;
    const std::string named = job->label_file;
    prt_find_job_label(search, job_file, job->label_file);
    LabelFile file = doc_read_label_file(job->label_file);
    if (!file) {
        ui_tell_load_error(page, named);
        return false;
    }
    const std::string& table = file.document.database.path;
    if (!table.empty() &&
        goes_with_its_label(page, doc_find_file(table, job->label_file), doc_find_file(job->table_file, job_file)))
        job->table_file = table;
    if (const std::string place = search.find(job->table_file, job_file, "Datenbank"); !place.empty())
        job->table_file = place;
    if (!file_exists(job->table_file)) {
        ui_message(page, ui_string(txt::datenbank_nicht_vorhanden) + "\n" + job->table_file);
        return false;
    }
    for (ChosenRecord& record : job->records)
        prt_find_job_label(search, job_file, record.back);
    if (!search.may_go_without(page, txt::druckauftrag_ohne_diese_dateien))
        return false;
    if (doc_complete_opened(file, job->label_file, search).cancelled)
        return false;
    file.document.database.path = job->table_file;
    const auto rows = dbs_read_records(page, file.document);
    if (!rows)
        return false;
    file.document.current_label = std::clamp(job->label, 0, static_cast<int>(file.document.labels.size()) - 1);
    list_present(page, *job, name, file.document, *rows, wizard.records);
    const bool sheet_view = doc_opens_as_sheet(file.document, job->label_file);
    doc_show(std::move(file.document), job->label_file, sheet_view);
    wizard.table.design = g_open.document;
    wizard.table.rows = rows;
    wizard.table.order.clear();  // the job has its own
    return true;
}

void prt_show_db_job_wizard(HWND owner)
{
    const KeptDocument before;
    RecordJobWizard wizard;
    JobChoice choice = {JobKind::records, wizard_look,
                        [&](HWND page, const std::string& name) { return open_job(page, name, wizard); }};
    const SheetPage pages[] = {
        prt_job_choice_page(choice),
        dbs_chosen_records_page(wizard.records, "#2110", txt::druckauftrag_datenbank_auswahl_anzahl)};
    run_wizard(owner, txt::drucken_650, pages);
    if (wizard.table.rows)
        doc_put_back(before);
}
