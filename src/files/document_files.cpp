#include "files/document_files.h"

#include <algorithm>
#include <utility>

#include "barcode/series.h"
#include "database/data_source.h"
#include "database/document_link.h"
#include "doc/designs.h"
#include "doc/label_file.h"
#include "doc/label_file_kinds.h"
#include "doc/linked_elements.h"
#include "doc/named_files.h"
#include "doc/open_document.h"
#include "doc/recent_files.h"
#include "doc/replace_document.h"
#include "doc/saved_state.h"
#include "formats/zoom_steps.h"
#include "kits/tables/odbc_tables.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/recycle_bin.h"
#include "support/settings.h"
#include "support/text.h"
#include "ui/file_errors.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

std::string file_home_of_document()
{
    const std::string folder = with_backslash(app_get_folder(g_open.path));
    // That another program has the file open, or the disk is nearly full, passes.
    return doc_known_stamp(g_open.path) && !is_write_protected(g_open.path) && can_write_in(folder) ? folder : "";
}

bool file_may_be_written(HWND owner, const std::string& path)
{
    const auto agreed = read_file_stamp(path);
    std::string question = ui_string(txt::den_dateinamen_gibt_es_schon_moechten_32721);
    UINT style = MB_YESNO | MB_ICONQUESTION;
    if (doc_is_changed_by_others(path)) {
        question = ui_string(txt::jemand_hat_diese_datei_geaendert) + "\n\n" + question;
        style = MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2;
    } else if (!equal_ignoring_case(path, g_open.path)) {
        style |= MB_DEFBUTTON2;  // who saves often presses Enter twice, without reading
    }
    if (agreed && ui_message(owner, question, txt::hinweis, style) != IDYES)
        return false;
    doc_note_file(path, {agreed});
    return true;
}

bool file_may_be_written_again(HWND owner, const std::string& path)
{
    return !doc_is_changed_by_others(path) || file_may_be_written(owner, path);
}

bool file_load_document(const std::string& path)
{
    const NoDrivers opening;
    if (!doc_load_file(path))
        return false;
    dbs_reattach_database();
    const char* const opened_as = label_file_kinds[label_file_kind(path, kind_sheet)].opened_as;
    const bool is_whole = !g_open.path.empty();
    if (opened_as && is_whole)
        g_open.path = doc_name_after_template(path, opened_as);
    else if (is_whole)
        doc_add_recent_file(path);
    ini_write("Path", "Load", app_get_folder(path));
    doc_show_again();
    return true;
}

bool file_open_document(const std::string& path) { return doc_may_be_replaced("") && file_load_document(path); }

static bool has_own_elements(const LabelPosition& label)
{
    return std::ranges::any_of(label.elements,
                               [](const ElementRecord& e) { return e.kind != ElementKind::memo && !ser_is_spread(e); });
}

static bool is_label_of_sheet(const std::string& path)
{
    const Document& sheet = g_open.document;
    if (!doc_is_single_label_file(path) || sheet.labels.size() == 1)
        return false;
    const auto filled = std::count_if(sheet.labels.begin(), sheet.labels.end(), has_own_elements);
    return g_open.sheet_view || filled > (has_own_elements(sheet.labels[sheet.current_label]) ? 1 : 0);
}

void file_suit_kind(Document& document, const std::string& path)
{
    if (doc_is_single_label_file(path) || g_open.sheet_view)
        return;
    ser_spread_all(document);
    // Shown whole, its label would leave no room for the overview of the sheet.
    document.zoom_percent = zoom_step_of_command(document.format.zoom_command).percent;
}

static std::string saved_label;
std::string file_take_saved_label() { return std::exchange(saved_label, ""); }

bool file_save_document(const std::string& path)
{
    Document& document = g_open.document;
    const Document before = document;
    file_suit_kind(document, path);
    if (!doc_save_file(path)) {
        document = before;
        return false;
    }
    if (is_label_of_sheet(path)) {
        document = before;  // its pictures are not those of the label
        saved_label = path;
        ui_message(GetActiveWindow(), txt::gespeichert_wurde_nur_dieses_etikett);
        return true;
    }
    g_open.path = path;
    doc_note_saved();
    doc_keep_last_change();
    doc_add_recent_file(path);
    ini_write("Path", "Load", app_get_folder(path));
    if (const bool is_sheet = doc_opens_as_sheet(document, path);
        is_sheet != g_open.sheet_view) {
        g_open.sheet_view = is_sheet;
        g_document_events.layout();
    }
    doc_show_again();
    return true;
}

// An imported label has its table there, too, and users may keep other files in such a folder.
static bool holds_pictures_alone(const std::string& folder)
{
    return std::ranges::all_of(list_folder(folder), [](const FolderEntry& entry) {
        return !entry.is_folder && dbs_names_picture(entry.name);
    });
}

// As a label does that was copied or renamed in the Explorer, until it is saved. A damaged one may be repaired.
static bool may_show_file_in(const std::string& folder, const std::string& label)
{
    const auto bytes = read_file(label);
    if (!bytes)
        return true;
    if (!contains_ignoring_case({reinterpret_cast<const char*>(bytes->data()), bytes->size()},
                                app_get_file_name(folder)))
        return false;
    LabelFile file = doc_read_label_file(label);
    return !file.whole || std::ranges::any_of(doc_named_files(file.document), [&](const NamedFile& shown) {
        return equal_ignoring_case(app_get_folder(doc_find_file(*shown.path, label)), folder);
    });
}

static bool is_shown_from(const std::string& labels, bool with_subfolders, const std::string& pictures)
{
    return std::ranges::any_of(list_folder(labels), [&](const FolderEntry& entry) {
        const std::string path = join_path(labels, entry.name);
        return entry.is_folder ? with_subfolders && is_shown_from(path, true, pictures)
                               : label_file_kind(entry.name) >= 0 && may_show_file_in(pictures, path);
    });
}

bool file_delete(HWND owner, const std::string& path)
{
    if (!recycle(owner, path))
        ui_error(owner, ui_string(txt::kann_datei_nicht_loeschen) + "\n" + path);
    if (file_exists(path))
        return false;
    const WaitCursor wait;
    if (const std::string pictures = doc_folder_beside(path);
        folder_exists(pictures) && holds_pictures_alone(pictures) &&
        !is_shown_from(app_get_folder(path), false, pictures) && !is_shown_from(folders.data, true, pictures))
        recycle(nullptr, pictures);
    return true;
}
