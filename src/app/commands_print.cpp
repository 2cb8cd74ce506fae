#include "app/commands.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "app/command_steps.h"
#include "app/main_frame.h"
#include "app/view_zoom.h"
#include "canvas/label_change.h"
#include "database/fill_label.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/linked_elements.h"
#include "doc/open_document.h"
#include "formats/label_places.h"
#include "formats/own_formats.h"
#include "print/adjust_dialogs.h"
#include "print/banner_printing.h"
#include "print/even_labels.h"
#include "print/page_check.h"
#include "print/print_dialog.h"
#include "print/print_preview.h"
#include "print/sheet_pages.h"
#include "print_jobs/composition_wizard.h"
#include "print_jobs/job_wizards.h"
#include "print_jobs/record_sheet.h"
#include "strings_main.h"
#include "support/paths.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"
#include "ui/questions.h"

// Else the names of its fields would be printed.
static void go_to_label_for_records()
{
    if (const int label = doc_label_for_records(g_open.document); label != g_open.document.current_label)
        doc_switch_label(label);
}

static bool are_labels_even()
{
    g_document_events.leave_tool_mode();  // a text that has only been begun is no difference
    return prt_are_labels_even(g_hwnd_main, g_open.document, "", true, [](const SheetChange& make_even) {
        change_label(make_even);
        if (!std::exchange(g_open.sheet_view, true))  // the file of a single label would lose it
            app_show_with_overview();
    });
}

// The file of a single label holds but the first one of its series, which would be alone on its sheet. The others come
// with records or when sheets are made of stored labels. False: the user was told, and is there now if he wanted that.
static bool can_print_series()
{
    const auto labels_with_series = [](int still_to_come) {
        return std::ranges::count_if(g_open.document.labels, [=](const LabelPosition& label) {
            return std::ranges::any_of(label.elements, [=](const ElementRecord& element) {
                return ser_is_spread(element) && element.series_count >= still_to_come;
            });
        });
    };
    if (g_open.document.format.label_count() == 1 || dbs_has_fields(g_open.document))
        return true;
    const bool has_first_only = labels_with_series(1) == 1 && labels_with_series(2) == 1;
    if (g_open.sheet_view || !has_first_only)
        return are_labels_even();
    if (ui_ask_yes_no(g_hwnd_main, txt::um_serien_zu_drucken_gehen_sie_bitte, txt::hinweis))
        app_run_command(command_print_stored_labels);
    return false;
}

// A label may stay open all day while a colleague corrects it. False: the user wants to open it anew first.
static bool is_version_meant()
{
    if (!doc_is_changed_by_others(g_open.path))
        return true;
    static std::optional<FileStamp> told;  // once for each time that somebody saves it
    const auto saved = read_file_stamp(g_open.path);
    if (saved == told)
        return true;
    if (!prt_prints_anyway(g_hwnd_main, ui_string(txt::jemand_hat_diese_datei_geaendert)))
        return false;
    told = saved;
    return true;
}

// Who has corrected the sheet since he saved the label expects the new measures. False: he wants to take them first.
static bool are_measures_meant()
{
    static std::string told_label;  // once for each that lies on that sheet
    static SheetFormat told;
    const SheetFormat& format = g_open.document.format;
    if (!fmt_has_old_measures(format) || (told_label == g_open.path && ovl_is_same_sheet(format, told)))
        return true;
    if (!prt_prints_anyway(g_hwnd_main, ui_string(txt::der_offene_aufkleber_behaelt)))
        return false;
    told_label = g_open.path, told = format;
    return true;
}

static bool is_label_meant() { return is_version_meant() && are_measures_meant(); }

static void print(const Document& document)  // the open one, or a sheet of its series
{
    const CommandDialog dialog;
    if (dbs_has_fields(document))
        dbs_show_db_print_sheet(g_hwnd_main);
    else if (document.format.is_banner())
        prt_show_banner_dialog(g_hwnd_main, prt_document_pages(document, ""));
    else
        prt_show_print_dialog(g_hwnd_main, document, app_get_file_name(g_open.path));
}

// All that is asked before the dialog
static bool is_ready_to_print()
{
    go_to_label_for_records();
    return is_label_meant() && can_print_series();
}

static void print_document(int)
{
    if (is_ready_to_print())
        print(g_open.document);
}

static std::optional<Document> show_preview()
{
    const CommandDialog dialog(CommandDialog::hidden);
    return prt_show_preview(g_hwnd_main, g_open.document, app_get_file_name(g_open.path));
}

static void preview_document(int)
{
    if (!is_ready_to_print())
        return;
    // Records are chosen first, and can then be seen.
    if (const auto wanted = dbs_has_fields(g_open.document) ? g_open.document : show_preview())
        print(*wanted);
}

static void adjust_printer(int)
{
    const CommandDialog dialog;
    prt_show_adjust_print_dialog(g_hwnd_main, g_open.document);
}

// Who has a series or a mask on the screen mostly means that one.
static Answer means_open_document()
{
    const Document& document = g_open.document;
    if (document.format.is_banner())
        return Answer::yes;
    if (dbs_has_fields(document))
        return ui_ask_yes_no_cancel(g_hwnd_main, txt::moechten_sie_die_aktuelle, txt::hinweis);
    if (std::ranges::any_of(document.elements(), [](const ElementRecord& e) { return e.is_edit_box(); }))
        return ui_ask_yes_no_cancel(g_hwnd_main, txt::moechten_sie_die_aktuelle_maske, txt::hinweis);
    return Answer::no;
}

static void compose_sheet(int)
{
    const CommandDialog dialog;
    const Answer answer = means_open_document();
    if (answer == Answer::yes && is_label_meant())
        print(g_open.document);
    // What is printed are the files, and those that are saved are compared then.
    else if (answer == Answer::no && (!g_open.modified || are_labels_even()) && app_may_use_file())
        prt_show_composition_wizard(g_hwnd_main, g_open.document.format);
}

static constexpr Command commands[] = {
    {command_preview, "VariableDialogbox_DruckVorschau.htm", "IM011303.SCM", preview_document},
    {command_print_sheet, "Druckbogen_-_Gesamtbogen_gestalten.htm", "IM011302.SCM", print_document},
    {command_print_stored_labels, "Druckbogen_-_individuell_zusammenstellen.htm", "IM011301.SCM", compose_sheet},
    {command_print_label_job, "Druckauftrag.htm", "IM0119.SCM", opens_in_place<prt_show_job_wizard>},
    {command_print_record_job, "Datenbank_Druckauftrag.htm", "IM0119.SCM", opens_in_place<prt_show_db_job_wizard>},
    {command_adjust_printer, "Druckerjustierung.htm", "IM011207.SCM", adjust_printer},
};
const std::span<const Command> print_commands = commands;
