#include "print_jobs/job_choice_page.h"

#include <commctrl.h>

#include "strings_main.h"
#include "support/paths.h"
#include "support/recycle_bin.h"
#include "ui/controls/print.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"
#include "ui/questions.h"

static std::string chosen_job(HWND page) { return ui_chosen_text(GetDlgItem(page, id_jobs)); }

static std::string job_or_refusal(HWND page)
{
    std::string name = chosen_job(page);
    if (name.empty())
        ui_message(page, txt::bitte_markieren_sie_einen);
    return name;
}

static void show_details(HWND page, JobKind kind)
{
    const std::string name = chosen_job(page);
    JobNote note;
    if (kind == JobKind::labels) {
        note = prt_read_job_file(name).value_or(LabelJob()).note;
    } else {
        const RecordJob job = prt_read_db_job_file(name).value_or(RecordJob());
        note = job.note;
        ui_set_text(page, id_label_file, app_get_file_name(job.label_file));
        ui_set_text(page, id_job_table, app_get_file_name(job.table_file));
    }
    ui_set_text(page, id_job_date, note.date);
    ui_set_text(page, id_job_user, note.user);
    ui_set_text(page, id_job_remark, note.remark);
}

static void list_jobs(HWND page, JobKind kind)
{
    const std::string chosen = chosen_job(page);  // stays when the user comes back
    ui_list_rows(GetDlgItem(page, id_jobs), prt_list_job_files(kind));
    ui_choose_text(GetDlgItem(page, id_jobs), chosen);
    show_details(page, kind);
}

static void delete_job(HWND page, JobKind kind)
{
    const std::string name = job_or_refusal(page);
    const std::string question = ui_string(txt::wollen_sie_die_datei_wirklich_3700) + "\n\n" + name;
    if (name.empty() || !ui_may_be_lost(page, question, txt::datei_loeschen))
        return;
    if (const std::string path = prt_job_file(kind, name); !recycle(page, path))
        ui_error(page, ui_string(txt::kann_datei_nicht_loeschen) + "\n" + path);
    list_jobs(page, kind);
}

static void on_command(HWND page, int control, int notice)
{
    const JobKind kind = dialog_record<JobChoice>(page).kind;
    if (control == id_jobs && notice == LBN_SELCHANGE)
        show_details(page, kind);
    else if (control == id_jobs && notice == LBN_DBLCLK)
        PropSheet_PressButton(GetParent(page), PSBTN_NEXT);
    else if (control == id_job_delete)
        delete_job(page, kind);
}

static bool on_notice(HWND page, NMHDR& notice)
{
    const auto& choice = dialog_record<JobChoice>(page);
    if (notice.code == PSN_SETACTIVE) {
        wizard_offer(page, false, WizardStep::next);
        list_jobs(page, choice.kind);
    } else if (notice.code == PSN_WIZNEXT) {
        const std::string name = job_or_refusal(page);
        return sheet_answer(page, notice, !name.empty() && choice.open(page, name));
    }
    return false;
}

SheetPage prt_job_choice_page(JobChoice& choice)
{
    constexpr DLGPROC procedure = dialog_procedure<look_in<JobChoice>, nothing_to_set_up, on_command, on_notice>;
    if (choice.kind == JobKind::labels)
        return {"#336", txt::druckauftrag_dateiauswahl, procedure, &choice};
    return {"#337", txt::druckauftrag_datenbank_dateiauswahl, procedure, &choice};
}
