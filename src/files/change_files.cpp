#include "files/change_files.h"

#include <algorithm>

#include "doc/complete_elements.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "files/document_files.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/shared_file.h"
#include "ui/file_errors.h"
#include "ui/long_work.h"

std::string file_name_to_tell(const std::string& path)
{
    const std::string data_folder = with_backslash(folders.data);
    return lies_in(path, data_folder) ? path.substr(data_folder.size()) : path;
}

void FileChanges::fail(const std::string& path, const UiText& reason)
{
    failures.push_back(file_name_to_tell(path) + ": " + reason.value);
}

std::optional<Document> file_change_document(const std::string& path, const DocumentChange& change, FileChanges& noted)
{
    LabelFile file = doc_read_label_file(path);
    if (!file.whole || file.is_import) {
        noted.fail(path, txt::kann_datei_nicht_laden);
        return std::nullopt;
    }
    doc_complete_unseen(file, path);
    const Change result = change(file.document, path);
    if (!result.refusal.empty())
        noted.fail(path, result.refusal);
    noted.some_were_there |= result.was_there;
    if (!result.longer_number.empty())
        noted.longer_number = result.longer_number;
    if (result.made && result.lacks_room)
        noted.lacking_room.push_back(file_name_to_tell(path));
    return result.made ? std::optional(std::move(file.document)) : std::nullopt;
}

static bool is_open(const std::string& path) { return equal_ignoring_case(path, g_open.path); }

static void change_file(const FileToChange& file, const DocumentChange& change, FileChanges& noted)
{
    if (is_open(file.saved_as) && g_open.modified)
        return noted.fail(file.path, ui_string(txt::ist_geoeffnet_und_noch_nicht));
    bool is_saved;
    {
        const FileTurn turn(file.saved_as);
        std::optional<Document> changed = file_change_document(file.path, change, noted);
        if (!changed)
            return;
        is_saved = turn && doc_write_label_file(*changed, file.saved_as);
    }
    if (!is_saved)
        return noted.fail(file.path, ui_string(txt::kann_datei_nicht_speichern) + " " + why_not_saved(file.saved_as));
    ++noted.changed;
    if (is_open(file.saved_as))
        file_load_document(file.saved_as);
}

FileChanges file_change_each(HWND owner, const std::vector<FileToChange>& files, const DocumentChange& change)
{
    FileChanges noted;
    LongWork work(owner, txt::aendere_dateien, txt::aendern_abgebrochen);
    const int total = static_cast<int>(files.size());
    for (int i = 0; i < total && work.go_on(i, total); ++i)
        change_file(files[i], change, noted);
    return noted;
}

void file_tell_changes(HWND owner, const FileChanges& changes)
{
    const std::string count = changes.changed == 1
                                  ? ui_string(txt::eine_datei_wurde_geaendert)
                                  : fill_in(txt::dateien_wurden_geaendert, {std::to_string(changes.changed)});
    if (changes.failures.empty() && changes.lacking_room.empty()) {
        if (changes.changed == 0)
            ui_message(owner, changes.some_were_there ? txt::neuer_text_steht_schon_da : txt::nichts_gefunden,
                       txt::suche);
        else
            ui_message(owner, count);
        return;
    }
    std::string text = count;
    if (!changes.failures.empty())
        text += "\n" + ui_string(txt::diese_blieben_wie_sie_waren) + "\n" + ui_list_names(changes.failures);
    if (!changes.lacking_room.empty())
        text += "\n" + ui_string(txt::text_ragt_jetzt_ueber_den_rand) + "\n" + ui_list_names(changes.lacking_room);
    ui_message(owner, text, txt::hinweis, MB_OK | MB_ICONWARNING);
}
