#include "app/commands.h"

#include "app/command_steps.h"
#include "app/main_frame.h"
#include "app/status_bar.h"
#include "app/view_zoom.h"
#include "canvas/element_clipboard.h"
#include "doc/designs.h"
#include "doc/document_operations.h"
#include "doc/label_file_kinds.h"
#include "doc/open_document.h"
#include "doc/recent_files.h"
#include "files/archive_dialogs.h"
#include "files/change_sheet.h"
#include "files/copy_dialog.h"
#include "files/description_dialog.h"
#include "files/document_files.h"
#include "files/email_dialog.h"
#include "files/file_manager.h"
#include "files/file_search.h"
#include "files/format_change_wizard.h"
#include "files/label_file_dialogs.h"
#include "format_dialogs/banner_dialog.h"
#include "format_dialogs/format_change_dialog.h"
#include "format_dialogs/format_selection_dialog.h"
#include "format_dialogs/own_format_edit_dialog.h"
#include "format_dialogs/own_formats_dialog.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/command_numbers.h"
#include "ui/file_errors.h"
#include "ui/main_window.h"

static void new_document(int)
{
    if (!app_start_afresh())
        return;
    g_element_clipboard = {};
    if (g_open.sheet_view)
        app_lay_out();
    else
        app_show_whole_label();
    app_finish_command();
}

static int usual_page()
{
    const int kind = label_file_kind(g_open.path, g_open.sheet_view ? kind_sheet : kind_label);
    const bool became_sheet = g_open.sheet_view && !label_file_kinds[kind].is_sheet;
    return became_sheet ? kind_sheet : kind;
}

// While nothing is open yet, a sheet saved yesterday is looked for among the sheets.
static int page_to_open()
{
    return g_open.path.empty() ? label_file_kind(doc_recent_files().front(), usual_page()) : usual_page();
}

static void open_on_page(int page)
{
    const CommandDialog dialog;
    file_open_manager(g_hwnd_main, page);
    app_store_format_choice();
}
static void open_label_file(int) { open_on_page(page_to_open()); }

static void save_on_page(int page)
{
    const CommandDialog dialog;
    const bool was_sheet = g_open.sheet_view;
    file_save_manager(g_hwnd_main, page);
    if (g_open.sheet_view && !was_sheet)
        app_show_with_overview();
}

static void save_under_other_name(int) { save_on_page(usual_page()); }

// Asks for a name only where there is none yet, or where one label has become a sheet, or nothing can be saved there,
// or what somebody else has written there shall stay.
static void save_label_file(int command)
{
    g_document_events.leave_tool_mode();  // a text that has only been begun is not saved
    if (is_absolute_path(g_open.path) && !folder_exists(with_backslash(app_get_folder(g_open.path))))
        ui_tell_save_error(g_hwnd_main, g_open.path);
    if (label_file_kind(g_open.path) != usual_page() || !file_exists(g_open.path) ||
        !file_may_be_written_again(g_hwnd_main, g_open.path))
        return save_under_other_name(command);
    if (!file_save_document(g_open.path) && file_home_of_document().empty())
        return save_under_other_name(command);
    app_finish_command();
}

// Keys that lead straight to a page: 291 to 294 save, 295 to 298 open.
static void open_or_save_on_page(int number)
{
    constexpr int pages[] = {kind_label_template, kind_sheet_template, kind_label, kind_sheet};
    number < command_open_on_page_1 ? save_on_page(pages[number - command_save_label_template])
                                    : open_on_page(pages[number - command_open_on_page_1]);
}

static void open_recent_file(int number)
{
    const std::string path = doc_recent_files().at(number - command_recent_file_1);
    if (!path.empty() && file_open_document(path))
        app_store_format_choice();
    app_finish_command();
}

// A new document begins with its sheet; what was copied belongs to the old one.
static void begin_with_format(int number)
{
    const bool leaves_stored_label = !g_open.path.empty();
    if (!app_confirm_discard(ui_string(txt::neues_format_beginnt_leer)))
        return;
    const CommandDialog dialog;
    if (number == command_choose_own_format ? fmt_show_own_formats_dialog(g_hwnd_main)
                                            : fmt_show_selection_dialog(g_hwnd_main)) {
        g_element_clipboard = {};
        if (leaves_stored_label)
            app_hint_at_format_change();
    }
    app_store_format_choice();
}

// The label is stored with its changed sheet at once.
static void change_own_format(int)
{
    const bool changed = [] {
        const CommandDialog dialog;
        return fmt_show_own_format_edit_dialog(g_hwnd_main);
    }();
    if (changed)
        app_save_changes();
}

static void change_format(int)
{
    const bool changed = [] {
        const CommandDialog dialog;
        return fmt_show_change_format_dialog(g_hwnd_main);
    }();
    if (changed)
        g_open.sheet_view ? app_show_with_overview() : app_show_whole_label();
}

static void begin_with_sheet_template(int number)
{
    if (!app_confirm_discard())
        return;
    const CommandDialog dialog;
    doc_open_dsv_file(g_hwnd_main, number == command_open_sheet_template_with_preview);
}

// The system's own dialogs, for files that lie anywhere
static void open_by_dialog(int number)
{
    const CommandDialog dialog;
    file_open_by_dialog(g_hwnd_main, number == command_open_with_preview);
    app_store_format_choice();
}

static void change_stored_files(int)
{
    const CommandDialog dialog;
    doc_show_change_element_sheet(g_hwnd_main);
}

static void copy_to_medium(int)
{
    if (!app_may_use_file())
        return;
    const CommandDialog dialog(CommandDialog::hidden);
    file_show_copy_dialog(g_hwnd_main);
}

static void export_archive(int)
{
    g_document_events.leave_tool_mode();
    if (!doc_any_elements(g_open.document))
        app_run_command(command_open_with_preview);
    if (!doc_any_elements(g_open.document))
        return;
    file_take_saved_label();
    const std::string file = app_save_changes() ? g_open.path : file_take_saved_label();
    if (file.empty())
        return;
    const CommandDialog dialog;
    xchg_show_export_dialog(g_hwnd_main, file);
}

static void send_by_email(int number)
{
    const CommandDialog dialog;
    xchg_show_email_dialog(g_hwnd_main, number == command_send_to_support ? ini_read("Zor", "email") : "");
}

static void leave_program(int) { SendMessageA(g_hwnd_main, WM_CLOSE, 0, 0); }

static constexpr Command commands[] = {
    {command_choose_format, "Formatauswahl.htm", "IM010101.SCM", begin_with_format},
    {command_choose_banner, "Banner.htm", "IM010104.SCM", opens_in_place<fmt_show_banner_dialog>},
    {command_choose_own_format, "Eigenes_Format_auswählen.htm", "IM010101.SCM", begin_with_format},
    {command_new, "Datei_neu.htm", "IM0102.SCM", new_document},
    {command_describe, "Beschreibungsdaten.htm", "IM01017.SCM", opens<doc_show_description_dialog>},
    {command_open, "Datei_öffnen.htm", "IM0103.SCM", open_label_file},
    {command_save, "Datei_speichern.htm", "IM0104.SCM", save_label_file},
    {command_save_as, "Datei_speichern_unter.htm", "IM0104.SCM", save_under_other_name},
    {command_search_files, "Datei_suchen.htm", "IM0105.SCM", opens<file_show_search_dialog>},
    {command_change_files, "Change_Jahrgang.htm", "IM010502.SCM", change_stored_files},
    {command_change_stored_formats, "gespeichertes_Format_nachträglich_wechseln.htm", "IM0106.SCM",
     opens<fmt_show_format_change_wizard>},
    {command_import_archive, "VariableDialogbox_ALLImport.htm", "IM0117.SCM", opens<xchg_show_import_dialog>},
    {command_export_archive, "VariableDialogbox_ALLExport.htm", "IM0118.SCM", export_archive},
    {command_send_by_email, "Datei_per_E-Mail_versenden.htm", "IM0110.SCM", send_by_email},
    {command_send_to_support, "Datei_per_E-Mail_versenden.htm", "IM0110.SCM", send_by_email},
    {command_copy_to_medium, "Datei_kopieren.htm", "IM0109.SCM", copy_to_medium},
    {command_delete_file, "Datei_löschen.htm", "IM0111.SCM", opens<file_delete_label_file>},
    {command_leave, "Beenden.htm", "IM0115.SCM", leave_program},
    {command_open_by_dialog, "Datei_öffnen.htm", "IM0103.SCM", open_by_dialog},
    {command_open_with_preview, "Datei_öffnen.htm", "IM0103.SCM", open_by_dialog},
    {command_open_sheet_template, "VariableDialogbox___Vorlage_laden.htm", "IM0120.SCM", begin_with_sheet_template},
    {command_open_sheet_template_with_preview, "VariableDialogbox___Vorlage_laden.htm", "IM0120.SCM",
     begin_with_sheet_template},
    {command_save_sheet_template_by_dialog, "VariableDialogbox___Vorlage_speichern.htm", "IM0121.SCM",
     save_under_other_name},
    {command_choose_design, "Vorhandenes_Design_wählen.htm", "IM010104.SCM", opens_in_place<doc_show_design_dialog>},
    {command_save_label_template, "Datei_speichern.htm", "IM0104.SCM", open_or_save_on_page},
    {command_save_on_page_2, "Datei_speichern.htm", "IM0104.SCM", open_or_save_on_page},
    {command_save_on_page_3, "Datei_speichern.htm", "IM0104.SCM", open_or_save_on_page},
    {command_save_on_page_4, "Datei_speichern.htm", "IM0104.SCM", open_or_save_on_page},
    {command_open_on_page_1, "Datei_öffnen.htm", "IM0103.SCM", open_or_save_on_page},
    {command_open_on_page_2, "Datei_öffnen.htm", "IM0103.SCM", open_or_save_on_page},
    {command_open_on_page_3, "Datei_öffnen.htm", "IM0103.SCM", open_or_save_on_page},
    {command_open_on_page_4, "Datei_öffnen.htm", "IM0103.SCM", open_or_save_on_page},
    {command_recent_file_1, "Verlauf.htm", "IM0116.SCM", open_recent_file},
    {command_recent_file_2, "Verlauf.htm", "IM0116.SCM", open_recent_file},
    {command_recent_file_3, "Verlauf.htm", "IM0116.SCM", open_recent_file},
    {command_recent_file_4, "Verlauf.htm", "IM0116.SCM", open_recent_file},
    {command_recent_file_5, "Verlauf.htm", "IM0116.SCM", open_recent_file},
    {command_recent_file_6, "Verlauf.htm", "IM0116.SCM", open_recent_file},
    {command_recent_file_7, "Verlauf.htm", "IM0116.SCM", open_recent_file},
    {command_recent_file_8, "Verlauf.htm", "IM0116.SCM", open_recent_file},
    {command_recent_file_9, "Verlauf.htm", "IM0116.SCM", open_recent_file},
    {command_recent_file_10, "Verlauf.htm", "IM0116.SCM", open_recent_file},
    {command_change_format, "Aktuelles_Format_wechseln.htm", "IM060601.SCM", change_format},
    {command_change_own_format, "Eigenes_Format_nachträglich_ändern.htm", "IM060602.SCM", change_own_format},
};
const std::span<const Command> file_commands = commands;
