#include "app/printing.h"

#include <algorithm>

#include "app/command_steps.h"
#include "app/commands.h"
#include "app/main_frame.h"
#include "barcode_dialogs/series_maker.h"
#include "database/fill_label.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "print/adjust_dialogs.h"
#include "print/banner_printing.h"
#include "print/print_dialog.h"
#include "print/print_preview.h"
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
    const bool has_first_only = labels_with_series(1) == 1 && labels_with_series(2) == 1;
    if (g_open.sheet_view || g_open.document.format.label_count() == 1 || dbs_has_fields(g_open.document))
        return true;
    if (!has_first_only) {
        ser_offer_rest_of_label(g_hwnd_main);  // what came after the series is seen on the open label alone
        return true;
    }
    if (ui_ask_yes_no(g_hwnd_main, txt::um_serien_zu_drucken_gehen_sie_bitte, txt::hinweis))
        app_run_command(command_print_stored_labels);
    return false;
}

static void print_open_document()
{
    const CommandDialog dialog;
    Document& document = g_open.document;
    if (dbs_has_fields(document))
        dbs_show_db_print_sheet(g_hwnd_main);
    else if (document.format.is_banner())
        prt_show_simple_print_dialog(g_hwnd_main, prt_document_pages(document, ""));
    else
        prt_show_print_dialog(g_hwnd_main, document, app_get_file_name(g_open.path), !g_open.sheet_view);
}

void app_print_document(int)
{
    go_to_label_for_records();
    if (can_print_series())
        print_open_document();
}

static bool show_preview()
{
    const CommandDialog dialog(CommandDialog::hidden);
    return prt_show_preview(g_hwnd_main, g_open.document, app_get_file_name(g_open.path));
}

void app_preview_document(int)
{
    go_to_label_for_records();
    if (can_print_series() && show_preview())
        print_open_document();
}

void app_adjust_printer(int)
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

void app_compose_sheet(int)
{
    const CommandDialog dialog;
    const Answer answer = means_open_document();
    if (answer == Answer::yes)
        print_open_document();
    else if (answer == Answer::no && app_confirm_discard())  // what is printed are the files
        prt_show_composition_wizard(g_hwnd_main, g_open.document.format);
}

void app_print_label_job(int)
{
    const CommandDialog dialog;
    if (app_confirm_discard())
        prt_show_job_wizard(g_hwnd_main);
}

void app_print_record_job(int)
{
    const CommandDialog dialog;
    if (app_confirm_discard())
        prt_show_db_job_wizard(g_hwnd_main);
}
