#include "files/catalogue_dialog.h"

#include <algorithm>
#include <array>
#include <climits>
#include <set>

#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/label_file_kinds.h"
#include "doc/named_files.h"
#include "doc/open_document.h"
#include "doc/undo.h"
#include "files/catalogue_fields.h"
#include "files/catalogue_printing.h"
#include "files/document_files.h"
#include "strings_main.h"
#include "support/paths.h"
#include "ui/choosers.h"
#include "ui/controls/catalogue.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

constexpr DialogLook look = {.help_page = "Suchen.htm", .movie = "IM11002.SCM"};

struct CatalogueDialog {
    std::string path;
    Catalogue entries = {};
    int current = 0;
    CatalogueEntry shown = {};  // as the fields had it before the user typed
    std::string label = {};     // the file on the work surface; empty = none
    FileFinder search = {};
    std::set<std::string> asked = {};  // for labels that have another name now
};

// ---- The entry and its label

static void show_label(CatalogueDialog& state, const std::string& path)
{
    const WaitCursor wait;
    LabelFile file = doc_read_label_file(path);
    if (file)
        doc_complete_file(file, path);
    else if (file_exists(path))
        ui_tell_load_error(GetActiveWindow(), path);
    if (!file)
        file.document = doc_new_on_format(g_open.document.format, g_open.document.doc_kind);
    state.label = file ? path : "";
    const bool sheet_view = doc_opens_as_sheet(file.document, path);
    doc_show(std::move(file.document), "", sheet_view);
}

// Its folder is there, so the file has another name now. Each entry asks once.
static std::string choose_renamed_label(HWND dialog, const std::string& before)
{
    auto& state = dialog_record<CatalogueDialog>(dialog);
    if (!state.asked.insert(before).second ||
        !ui_ask_yes_no(dialog, fill_in(txt::aufkleber_des_eintrags_ist_weg, {before}), txt::hinweis))
        return "";
    FileChoice choice;
    choice.title = ui_string(txt::datei_oeffnen);
    choice.filter = label_file_filter(std::array{label_file_kind(before, kind_label)});
    choice.folder = app_get_folder(before);
    const std::string chosen = ui_choose_open_file(dialog, choice).value_or("");
    CatalogueEntry entry = state.entries[state.current];
    entry.label_file = chosen;
    if (!chosen.empty() && cat_store_entry(state.path, &state.entries[state.current], entry))
        state.entries[state.current] = entry;
    return chosen;
}

static std::string find_label(HWND dialog, const std::string& label, const std::string& moved_to)
{
    auto& state = dialog_record<CatalogueDialog>(dialog);
    if (label.empty())
        return "";
    const bool is_renamed = doc_find_file(label, moved_to).empty() && folder_exists(app_get_folder(label));
    const std::string place =
        is_renamed ? choose_renamed_label(dialog, label) : state.search.find(label, moved_to, "Etikett");
    if (place.empty())
        ui_show_notice(fill_in(txt::die_datei_prozent_s_ist_nicht, {label}));
    return place;
}

static void show_entry(HWND dialog, int place)
{
    auto& state = dialog_record<CatalogueDialog>(dialog);
    const int count = static_cast<int>(state.entries.size());
    state.current = std::clamp(place, 0, std::max(count - 1, 0));
    state.shown = count ? state.entries[state.current] : CatalogueEntry();
    // What lies beside the catalogue is meant only if that was copied or moved: others have labels of the same names.
    const std::string moved_to = equal_ignoring_case(state.shown.catalogue, state.path) ? "" : state.path;
    if (!moved_to.empty() &&
        is_absolute_path(state.shown.catalogue))  // perhaps with the labels in the folder next to it
        doc_note_moved_folder(with_backslash(app_get_folder(state.shown.catalogue)),
                              with_backslash(app_get_folder(moved_to)));
    state.shown.catalogue = state.path;
    if (const std::string place = find_label(dialog, state.shown.label_file, moved_to); !place.empty())
        state.shown.label_file = place;
    cat_show_fields(dialog, state.shown, state.current);
    for (const int control : {id_first, id_catalogue_previous, id_catalogue_next, id_last, id_catalogue_search,
                              id_catalogue_print, id_catalogue_save, id_catalogue_delete})
        ui_enable(dialog, control, count > 0);
    show_label(state, state.shown.label_file);
}

// Reads it anew: colleagues work with the same one.
static void show_catalogue(HWND dialog, const std::string& path, int place)
{
    auto& state = dialog_record<CatalogueDialog>(dialog);
    state.path = path;
    state.entries = cat_read_or_tell(dialog, path);
    show_entry(dialog, place);
}

static bool store_entry(HWND dialog)
{
    auto& state = dialog_record<CatalogueDialog>(dialog);
    const CatalogueEntry typed = cat_typed_entry(dialog);
    if (!cat_may_store(dialog, state.path, state.entries[state.current]))
        return false;
    const auto place = cat_store_entry(state.path, &state.entries[state.current], typed);
    if (!place) {
        ui_message(dialog, txt::kann_katalogeintrag_nicht_speichern);
        return false;
    }
    state.entries = cat_read_or_tell(dialog, state.path);
    state.current = static_cast<int>(*place);
    state.shown = typed;
    return true;
}

// What was typed is not lost when another entry comes. False: the user stays with it.
static bool may_leave_entry(HWND dialog)
{
    const auto& state = dialog_record<CatalogueDialog>(dialog);
    if (state.entries.empty() || cat_typed_entry(dialog) == state.shown)
        return true;
    const Answer answer =
        ui_ask_yes_no_cancel(dialog, txt::moechten_sie_abspeichern, txt::aufkleber_katalogisieren_32977);
    return answer == Answer::no || (answer == Answer::yes && store_entry(dialog));
}

static void save_entry(HWND dialog)
{
    if (!store_entry(dialog))
        return;
    show_entry(dialog, dialog_record<CatalogueDialog>(dialog).current);
    ui_message(dialog, txt::katalogeintrag_wurde_gespeichert);
}

static void delete_entry(HWND dialog)
{
    const auto& state = dialog_record<CatalogueDialog>(dialog);
    if (!ui_may_be_lost(dialog, txt::wollen_sie_den_eintrag_wirklich_loeschen, txt::aufkleber_katalogisieren_32977))
        return;
    const CatalogueEntry entry = state.entries[state.current];
    if (cat_delete_entry(state.path, entry))
        return show_catalogue(dialog, state.path, state.current - 1);
    show_catalogue(dialog, state.path, state.current);
    if (std::ranges::count(state.entries, entry))
        ui_message(dialog, txt::kann_katalogeintrag_nicht_loeschen);
    else
        ui_error(dialog, txt::dieser_datensatz_wurde_inzwischen_an);
}

static void choose_catalogue(HWND dialog)
{
    if (const auto path = cat_choose_catalogue_file(dialog, CatalogueFile::exists))
        show_catalogue(dialog, *path, 0);
}

// ---- The dialog

static void on_command(HWND dialog, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    const auto& state = dialog_record<CatalogueDialog>(dialog);
    const bool leaves_entry = control != id_catalogue_save && control != id_catalogue_delete;
    if (leaves_entry && !may_leave_entry(dialog))
        return;
    switch (control) {
    case id_first:
        return show_catalogue(dialog, state.path, 0);
    case id_catalogue_previous:
        return show_catalogue(dialog, state.path, state.current - 1);
    case id_catalogue_next:
        return show_catalogue(dialog, state.path, state.current + 1);
    case id_last:
        return show_catalogue(dialog, state.path, INT_MAX);
    case id_catalogue_search:
        show_catalogue(dialog, state.path, state.current);
        return cat_show_search_dialog(dialog, state.entries, [=](int place) { show_entry(dialog, place); });
    case id_browse:
        return choose_catalogue(dialog);
    case id_catalogue_print:
        return cat_show_print_dialog(dialog, cat_read_or_tell(dialog, state.path));
    case id_catalogue_save:
        return save_entry(dialog);
    case id_catalogue_delete:
        return delete_entry(dialog);
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

static void set_up(HWND dialog)
{
    cat_set_up_fields(dialog);
    show_catalogue(dialog, dialog_record<CatalogueDialog>(dialog).path, 0);
    ui_focus(dialog, id_catalogue_next);
}

void cat_show_catalogue_dialog(HWND owner)
{
    CatalogueDialog state = {cat_catalogue_in_use()};
    {
        const KeptDocument before;
        const UndoPause pause;
        run_dialog(owner, "MEMOFELD_AZ", dialog_procedure<look, set_up, on_command>, &state);
        if (state.label.empty())
            doc_put_back(before);
    }
    if (!state.label.empty())
        file_load_document(state.label);
}
