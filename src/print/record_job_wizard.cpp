#include <windows.h>

#include <commctrl.h>

#include <algorithm>

#include "database/copy_count_dialog.h"
#include "database/data_source.h"
#include "database/fill_label.h"
#include "database/record_lists.h"
#include "doc/complete_elements.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "print/job_choice_page.h"
#include "print/job_wizards.h"
#include "print/record_printing.h"
#include "strings_main.h"
#include "support/paths.h"
#include "ui/dialog_parts.h"
#include "ui/wait_cursor.h"

constexpr int id_copies = 130, id_save = 140, id_preview = 12345, id_database_label = 400, id_database = 222,
              id_first_field = 102, id_records = 1172;

static constexpr DialogControl controls[] = {{id_database_label, txt::datenbank_19000}};
static constexpr DialogLook wizard_look = {.position_key = "DruckenDatenbankDruckauftragDialog",
                                           .banner = txt::druckauftrag,
                                           .help_page = "Datenbank_Druckauftrag.htm",
                                           .movie = "IM0119.SCM",
                                           .controls = controls};

struct RecordJobWizard {
    Document label;  // its fields not filled in
    std::shared_ptr<const TableRows> table;
    std::vector<ChosenRecord> records;
    RecordList list;
};

// ---- The job is opened

// False: the user was told what is missing.
static bool open_job(HWND page, const std::string& name, RecordJobWizard& wizard)
{
    const auto job = prt_read_db_job_file(name);
    if (!job) {
        ui_message(page, txt::kann_datei_nicht_laden);
        return false;
    }
    const WaitCursor wait;
    LabelFile file = doc_read_label_file(job->label_file);
    if (!file) {
        ui_error(page, fill_in(txt::die_datei_prozent_s_ist_nicht, {job->label_file}));
        return false;
    }
    complete_elements(file.document, job->label_file);
    file.document.database.path = job->table_file;
    wizard.table = dbs_read_table(file.document.database);
    if (!wizard.table || wizard.table->records.empty()) {
        ui_message(page, txt::datenbank_nicht_vorhanden);
        return false;
    }
    wizard.label = std::move(file.document);
    wizard.records = job->records;
    const int last = static_cast<int>(wizard.table->records.size());
    if (std::erase_if(wizard.records, [=](const ChosenRecord& r) { return r.record < 1 || r.record > last; }))
        ui_message(page, "Einige Datensätze dieses Druckauftrags gibt es in der Datenbank nicht mehr.");
    doc_show(wizard.label, job->label_file, !doc_is_single_label_file(job->label_file));
    return true;
}

// ---- The records

static void show_records(HWND page, RecordJobWizard& wizard, int first_field)
{
    const WaitCursor wait;
    dbs_show_table(wizard.list, wizard.table, first_field);
    dbs_show_records(wizard.list, wizard.records);
    dbs_fill_field_choice(GetDlgItem(page, id_first_field), *wizard.table, wizard.list.first_field);
}

static void show_label_with(const RecordJobWizard& wizard, int record)
{
    Document filled = wizard.label;
    if (!dbs_fill_label_from_record(filled, *wizard.table, record))
        return;
    g_open.document.elements() = std::move(filled.elements());
    g_document_events.repaint();
}

static void ask_for_copies(HWND page, RecordList& list)
{
    const std::vector<int> rows = dbs_selected_rows(list);
    if (rows.empty())
        ui_message(page, txt::bitte_markieren_sie_einen_datensatz);
    else if (const auto copies = dbs_show_count_dialog(page, std::max(list.records[rows.front()].copies, 1)))
        dbs_set_copies(list, *copies);
}

static void on_command(HWND page, RecordJobWizard& wizard, int control)
{
    RecordList& list = wizard.list;
    switch (control) {
    case id_copies:
        return ask_for_copies(page, list);
    case id_save:
        return prt_show_db_job_save_dialog(page, wizard.label, list.records);
    case id_preview:
        return prt_show_db_preview(page, wizard.label, list.records);
    case id_first_field:
        wizard.records = list.records;
        return show_records(page, wizard,
                            static_cast<int>(SendDlgItemMessageA(page, id_first_field, CB_GETCURSEL, 0, 0)));
    }
}

static INT_PTR on_notice(HWND page, RecordJobWizard& wizard, NMHDR& notice)
{
    if (dbs_answer_list(wizard.list, notice))
        return TRUE;
    if (const auto record = dbs_newly_selected(wizard.list, notice))
        return show_label_with(wizard, *record), TRUE;
    if (notice.code == PSN_SETACTIVE) {
        wizard_let_grow(page, id_records);
        wizard_offer(page, true, WizardStep::finish);
        ui_set_text(page, id_database, wizard.label.database.path);
        show_records(page, wizard, wizard.list.first_field);
    } else if (notice.code == PSN_WIZFINISH) {
        prt_show_db_print_dialog(page, wizard.label, wizard.list.records);
        return sheet_answer(page, notice, false);  // stays open for the next print
    }
    return FALSE;
}

static INT_PTR CALLBACK DbJobContentPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(page, wizard_look, message, wparam, lparam))
        return *done;
    auto& wizard = dialog_record<RecordJobWizard>(page);
    if (message == WM_INITDIALOG)
        return dbs_set_up_record_list(wizard.list, GetDlgItem(page, id_records), true), TRUE;
    if (message == WM_NOTIFY)
        return on_notice(page, wizard, *reinterpret_cast<NMHDR*>(lparam));
    const int told = LOWORD(wparam) == id_first_field ? CBN_SELCHANGE : BN_CLICKED;
    if (message == WM_COMMAND && HIWORD(wparam) == told)
        return on_command(page, wizard, LOWORD(wparam)), TRUE;
    return FALSE;
}

void prt_show_db_job_wizard(HWND owner)
{
    const OpenDocument before = g_open;
    RecordJobWizard wizard;
    JobChoice choice = {JobKind::records, wizard_look,
                        [&](HWND page, const std::string& name) { return open_job(page, name, wizard); }};
    const SheetPage pages[] = {prt_job_choice_page(choice),
                               {"#2110", txt::druckauftrag_datenbank_auswahl_anzahl, DbJobContentPageProc}};
    run_wizard(owner, txt::drucken_650, pages, 0, &wizard);
    if (wizard.table)
        doc_put_back(before);
}
