#include "files/label_folders.h"

#include <algorithm>

#include "doc/label_file_kinds.h"
#include "doc/named_files.h"
#include "files/document_files.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/path_root.h"
#include "support/paths.h"
#include "support/recycle_bin.h"
#include "support/settings.h"
#include "ui/controls/files.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/folder_dialogs.h"
#include "ui/questions.h"

constexpr int longest_name = 200;

bool file_look_for_data_folder(HWND owner)
{
    while (!is_within_reach(folders.data))  // it may be there again in a minute
        if (!ui_ask_yes_no(owner, fill_in(txt::prozent_s_ist_nicht_erreichbar, {folders.data}), txt::hinweis))
            return false;
    // A colleague may have moved it: all labels would seem lost in an empty one made in its place.
    while (!folder_exists(folders.data)) {
        ui_error(owner, fill_in(txt::der_ordner_ist_nicht_vorhanden, {folders.data}));
        if (!app_choose_data_folder())
            return false;
    }
    return true;
}

std::string file_first_folder(HWND owner, const std::string& last)
{
    if (folder_exists(last))
        return last;
    file_look_for_data_folder(owner);
    return folders.data;
}

// "Karte_ds" has pictures of the label "Karte.ds" (see taken_pictures.h). Among the folders of labels it would seem
// empty, and be deleted.
static bool holds_pictures(const std::string& folder)
{
    if (!doc_is_folder_beside(folder))
        return false;
    const auto is_label = [](const std::string& name) { return label_file_kind(name) >= 0; };
    const std::vector<FolderEntry> files = list_folder(join_path(folders.data, folder));
    return !files.empty() && std::ranges::none_of(files, is_label, &FolderEntry::name);
}

std::vector<std::string> file_label_folders()
{
    std::vector<std::string> names;
    for (const FolderEntry& entry : list_folder(folders.data))
        if (entry.is_folder && !entry.name.starts_with('.') && !holds_pictures(entry.name))
            names.push_back(entry.name);
    return names;
}

std::string file_last_folder()
{
    const std::string last = ini_read("Verwaltung", "Ordner"), folder = join_path(folders.data, last);
    return !last.empty() && folder_exists(folder) ? folder : folders.data;
}

std::string file_typed_name(HWND dialog, int field, const std::string& extension)
{
    std::string name = trimmed(ui_get_text(dialog, field));
    if (has_extension(name, extension))
        name = file_stem(name);
    const std::string_view until_dot(name.data(), name.size() - name.ends_with('.'));  // "Fest am 12.3."
    if (is_plain_file_name(until_dot) && name.find(',') == std::string::npos && name.find("..") == std::string::npos)
        return name;
    MessageBeep(MB_OK);
    ui_message(dialog, name.empty() ? txt::bitte_geben_sie_einen_dateinamen_an : txt::falsche_eingabe_fuer_dateinamen);
    ui_focus(dialog, field);
    return "";
}

static constexpr DialogLook look = {.position_key = "VerwaltungDialog",
                                    .title = txt::neuer_ordner_33006,
                                    .banner = txt::neuer_ordner_33006,
                                    .help_page = "Datei_speichern_neuer_Ordner.htm",
                                    .movie = "ID010401.SCM"};

static bool create_folder(HWND dialog, const std::string& name)
{
    int fault = 0;
    if (name.empty())
        fault = txt::kann_ordner_nicht_erzeugen;
    else if (!is_plain_file_name(name) || name.find(',') != std::string::npos || name.front() == '.')
        fault = txt::falsche_eingabe_fuer_ordnername;
    else if (!CreateDirectoryA(join_path(folders.data, name).c_str(), nullptr))
        fault = GetLastError() == ERROR_ALREADY_EXISTS ? txt::die_bezeichnung_gibt_es_schon
                                                       : txt::kann_ordner_nicht_erzeugen;
    if (!fault)
        return true;
    ui_message(dialog, fault);
    ui_focus(dialog, id_new_folder_name);
    return false;
}

static void set_up(HWND dialog) { SendDlgItemMessageA(dialog, id_new_folder_name, EM_LIMITTEXT, longest_name, 0); }

static void on_command(HWND dialog, int control, int)
{
    if (control == IDOK) {
        std::string name = trimmed(ui_get_text(dialog, id_new_folder_name));
        name.erase(name.find_last_not_of(". ") + 1);  // as Windows does: "Huber & Co."
        if (!create_folder(dialog, name))
            return;
        dialog_record<std::string>(dialog) = name;
    }
    if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
}

std::optional<std::string> file_show_new_folder_dialog(HWND owner)
{
    std::string name;
    if (run_dialog(owner, "VERW_NEUERORDNER", dialog_procedure<look, set_up, on_command>, &name) != IDOK)
        return std::nullopt;
    return name;
}

// Names what goes: the marked line is hard to see while the question is open.
static bool may_be_deleted(HWND owner, int question, const std::string& name)
{
    return ui_may_be_lost(owner, ui_string(question) + "\n\n" + name, txt::hinweis);
}

bool file_delete_selected_folder(HWND owner, const std::string& name)
{
    if (name.empty() || is_absolute_path(name)) {  // the data folder itself stays, and all that lies elsewhere
        ui_message(owner, txt::bitte_markieren_sie_einen_ordner);
        return false;
    }
    const std::string folder = join_path(folders.data, name);
    std::vector<std::string> held;  // the list shows but labels, and the folder may be one of "Eigene Dateien"
    for (const FolderEntry& entry : list_folder(folder))
        held.push_back(entry.name);
    if (!may_be_deleted(owner, txt::moechten_sie_wirklich_loeschen_11012,
                        name + (held.empty() ? "" : ":") + ui_list_names(held)))
        return false;
    if (!recycle(owner, folder))
        ui_message(owner, txt::kann_ordner_nicht_loeschen);
    return true;
}

bool file_delete_selected(HWND owner, const FileListEntry& file)
{
    return may_be_deleted(owner, txt::moechten_sie_wirklich_loeschen_11010, file.name) &&
           file_delete(owner, file.path());
}
