#include "doc/complete_elements.h"
#include "doc/designs.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/linked_elements.h"
#include "doc/named_files.h"
#include "doc/open_document.h"
#include "doc/saved_state.h"
#include "doc/undo.h"
#include "formats/format_applier.h"
#include "formats/zoom_steps.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/servers.h"
#include "ui/file_errors.h"
#include "ui/long_work.h"

static void tell_load_error(LoadError error, const std::string& path, bool is_shown)
{
    const HWND owner = GetFocus();
    switch (error) {
    case LoadError::none:
    case LoadError::cancelled:
        break;
    case LoadError::missing:
    case LoadError::unreadable:
        ui_tell_load_error(owner, path);
        break;
    case LoadError::unknown_version:
        ui_error(owner, txt::das_dateiformat_wird_von_diesem);
        break;
    case LoadError::unknown_format:
        ui_error(owner, txt::datei_enthaelt_ein_format_das_von);
        break;
    case LoadError::damaged:
        ui_message(owner,
                   ui_string(txt::fehler_beim_lesen_der_datei) + app_get_file_name(path) +
                       (is_shown ? "\n\n" + ui_string(txt::sie_sehen_danach_was_noch) : ""),
                   txt::datei_oeffnen, MB_OK | MB_ICONWARNING | MB_TASKMODAL);
        break;
    }
}

void doc_show(Document document, const std::string& path, bool sheet_view)
{
    doc_enter_label(document, doc_label_for_records(document));
    const int zoom = document.zoom_percent ? document.zoom_percent : g_open.document.zoom_percent;
    document.zoom_percent = fmt_fit_zoom(document.format, zoom);
    g_open.selection.clear();
    g_document_events.leave_tool_mode();
    for (LabelPosition& label : document.labels)
        doc_set_origins(label.elements);
    g_open.document = std::move(document);
    g_open.path = path;
    doc_set_modified(false);
    g_open.current_element = 0;
    g_open.sheet_view = sheet_view;
    g_open.view.orientation = g_open.document.orientation;
    if (g_open.document.zoom_percent != whole_page_percent)
        g_open.view.zoom = zoom_step_of_percent(g_open.document.zoom_percent).divisor;
    g_document_events.opened();
    g_document_events.layout();
    doc_show_again();
}

void doc_open(Document document, const std::string& path)
{
    undo_clear_all();
    const bool sheet_view = doc_opens_as_sheet(document, path);
    doc_show(std::move(document), path, sheet_view);
    doc_note_saved();
}

void doc_put_back(const KeptDocument& before)
{
    g_document_events.leave_tool_mode();
    g_open = before.open;
    before.show_as_before(true);
    g_document_events.layout();
    doc_show_again();
}

// What was not read whole must not be saved over its file, nor may an import.
static std::string name_after_loading(const LabelFile& file, const std::string& path)
{
    if (!file.whole)
        return "";
    if (!file.is_import)
        return path;
    return doc_name_after_template(path, has_extension(path, ".vit") ? ".LAB" : ".LMS");
}

bool doc_load_file(const std::string& path)
{
    trust_server(path);
    LabelFile file;
    {
        LongWork work(GetFocus(), txt::lade_aufkleber_karten, txt::laden_abgebrochen);
        const auto go_on = [&](int done, int total) { return work.go_on(done, total); };
        file = doc_read_label_file(path, {doc_is_single_label_file(path), 0, go_on});
    }
    const bool can_be_shown = file || (file.error == LoadError::damaged && doc_any_elements(file.document));
    FileFinder search;
    const Completion completed = can_be_shown ? doc_complete_opened(file, path, search) : Completion();
    if (completed.cancelled)
        return false;
    tell_load_error(file.error, path, can_be_shown);
    if (!can_be_shown)
        return false;

    doc_note_file(path, file.as_read);
    doc_open(std::move(file.document), name_after_loading(file, path));
    search.tell_missing(GetFocus());
    if (completed.fonts_missing)
        ui_error(GetFocus(), txt::aufkleber_karten_enthalten_eine_oder);
    return true;
}
