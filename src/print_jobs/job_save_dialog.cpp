#include <functional>

#include "database/data_source.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "files/document_files.h"
#include "print_jobs/job_files.h"
#include "print_jobs/record_printing.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/controls/print.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/name_dialog.h"
#include "ui/questions.h"

struct JobSaveDialog {
    JobKind kind;
    std::function<bool(HWND dialog, const std::string& name, const JobNote& note)> write;
};

static DialogLook look(HWND dialog)
{
    const bool is_of_labels = dialog_record<JobSaveDialog>(dialog).kind == JobKind::labels;
    return {.position_key = is_of_labels ? "DruckauftragSaveDialog" : "DruckauftragDBSaveDialog",
            .banner = txt::druckauftrag,
            .help_page = "Druckauftrag_speichern.htm",
            .movie = "IM0119.SCM"};
}

static void set_up(HWND dialog)
{
    constexpr struct {
        int field, most_characters;
    } fields[] = {{id_new_job_name, 50}, {id_new_job_date, 10}, {id_new_job_user, 50}, {id_new_job_remark, 511}};
    for (const auto& [field, most_characters] : fields)
        SendDlgItemMessageA(dialog, field, EM_LIMITTEXT, most_characters, 0);
    ui_set_text(dialog, id_new_job_date, doc_today());
    ui_set_text(dialog, IDCANCEL, txt::schliessen);
}

// False: the user was told, or keeps an older job of that name.
static bool save(HWND dialog, const JobSaveDialog& job)
{
    const auto name = ui_read_file_name(dialog, id_new_job_name);
    if (!name)
        return false;
    const std::string path = prt_job_file(job.kind, *name);
    if (!ui_may_replace(dialog, path, txt::hinweis))
        return false;
    create_folders(app_get_folder(path));
    if (job.write(dialog, *name,
                  {ui_get_text(dialog, id_new_job_date), ui_get_text(dialog, id_new_job_user),
                   ui_get_text(dialog, id_new_job_remark)}))
        return true;
    ui_tell_save_error(dialog, path);
    return false;
}

static void on_command(HWND dialog, int control, int)
{
    if (control == IDCANCEL || (control == IDOK && save(dialog, dialog_record<JobSaveDialog>(dialog))))
        EndDialog(dialog, control);
}

static void run(HWND owner, JobSaveDialog job)
{
    run_dialog(owner, "DRUCKAUFTRAG_SAVE", dialog_procedure<look, set_up, on_command>, &job);
}

void prt_show_job_save_dialog(HWND owner, LabelJob job)
{
    run(owner, {JobKind::labels, [&](HWND, const std::string& name, const JobNote& note) {
                    job.note = note;
                    return write_file(prt_job_file(JobKind::labels, name), prt_build_job_file(job));
                }});
}

// The job names the label's own file where that holds what is open, or may do so now. Else it gets a copy beside it.
static std::optional<std::string> label_file_of_job(HWND dialog, const std::string& name, Document label)
{
    std::string path = g_open.path;
    const bool is_saved = file_exists(path);  // what is made from a template has a name before
    if (is_saved && !g_open.modified)
        return path;
    const std::string question = app_get_file_name(path) + "\n\n" + ui_string(txt::moechten_sie_abspeichern);
    if (is_saved && ui_ask_yes_no(dialog, question, txt::speichern_10800) && file_may_be_written_again(dialog, path))
        return file_save_document(path) ? std::optional(path) : std::nullopt;
    path = app_set_extension(prt_job_file(JobKind::records, name), ".dv1");
    return doc_write_label_file(label, path) ? std::optional(path) : std::nullopt;
}

// A job names its records by their numbers, which must still be those of the list that the user chose from.
static bool has_same_records(const RecordRun& wanted)
{
    const auto now = dbs_read_table(wanted.label.database);
    return now && now->records == wanted.table->records;
}

void prt_show_db_job_save_dialog(HWND owner, const RecordRun& wanted)
{
    const auto& [label, table, records] = wanted;
    run(owner, {JobKind::records, [&](HWND dialog, const std::string& name, const JobNote& note) {
                    if (!has_same_records(wanted)) {
                        ui_error(dialog, txt::die_datenbank_wurde_inzwischen_geaendert);
                        return true;  // here nothing is left to do
                    }
                    const auto label_file = label_file_of_job(dialog, name, label);
                    if (!label_file)
                        return false;
                    const int number = doc_is_single_label_file(*label_file) ? 0 : label.current_label;
                    RecordJob job = {
                        note,  label.format.code, *label_file, label.database.path, {records.begin(), records.end()},
                        number};
                    for (const ChosenRecord& chosen : records)
                        job.names.push_back(prt_record_name(label, *table, chosen.record));
                    job.table = prt_take_fingerprint(*table);
                    if (!write_file(prt_job_file(JobKind::records, name), prt_build_job_file(job)))
                        return false;
                    if (*label_file != g_open.path)
                        ui_message(dialog, txt::druckauftrag_hat_eine_kopie);
                    return true;
                }});
}
