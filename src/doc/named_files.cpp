#include "doc/named_files.h"

#include <shlwapi.h>

#include <algorithm>
#include <functional>
#include <utility>

#include "doc/document_operations.h"
#include "doc/label_file_kinds.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/path_root.h"
#include "support/paths.h"
#include "support/servers.h"
#include "support/settings.h"
#include "support/text.h"
#include "ui/choosers.h"
#include "ui/file_errors.h"
#include "ui/questions.h"

// ---- What a document names

const std::string* doc_named_file(const ElementRecord& element)
{
    const bool is_typed = element.kind == ElementKind::pdf417 && element.has_style(style_pdf417_text);
    return element.has_trait(trait_file) && !is_typed ? &doc_content(element) : nullptr;
}

std::string* doc_named_file(ElementRecord& element)
{
    return const_cast<std::string*>(doc_named_file(std::as_const(element)));
}

bool doc_lacks_file(const ElementRecord& element)
{
    const std::string* file = doc_named_file(element);
    return file && !file->empty() && !element.bitmap;
}

std::vector<NamedFile> doc_named_files(const std::vector<Elements*>& lists)
{
    std::vector<NamedFile> files;
    for (Elements* elements : lists)
        for (ElementRecord& element : *elements)
            if (std::string* path = doc_named_file(element); path && !path->empty())
                files.push_back({path, element.kind == ElementKind::pdf417 ? nullptr : &element.bitmap});
    return files;
}

std::vector<NamedFile> doc_named_files(Document& document, bool single_label)
{
    std::vector<NamedFile> files =
        doc_named_files(single_label ? doc_element_lists_of_current_label(document) : doc_element_lists(document));
    if (LabelBackground& background = document.background; !background.picture_file.empty())
        files.push_back({&background.picture_file, &background.bitmap});
    WorkAreaPicture& below = document.work_area_picture;
    if (is_absolute_path(below.file))  // others come with the program
        files.push_back({&below.file, &below.bitmap});
    return files;
}

std::string doc_folder_beside(const std::string& document)
{
    const std::string extension = file_extension(document);
    return app_set_extension(document, "") + "_" + (extension.empty() ? "" : extension.substr(1));
}

bool doc_is_folder_beside(const std::string& folder)
{
    const size_t mark = folder.rfind('_');
    if (mark == std::string::npos)
        return false;
    const std::string document = "." + folder.substr(mark + 1, folder.find('-', mark) - mark - 1);
    return label_file_kind(document) >= 0 || has_extension(document, ".lib");
}

// ---- Where it is

namespace {
struct MovedFolder {  // both with a last backslash
    std::string from, to;
};
}  // namespace
// As the user has told, the newest last. Until the program ends, for he may be wrong: what is right is saved with
// labels.
static std::vector<MovedFolder> moved_folders;

// How much of a path stands before the part that is found in another folder; the longest such part counts.
static size_t start_of_part_in(const std::string& folder, const std::string& file)
{
    size_t start = is_absolute_path(file) ? file.find_first_not_of('\\', 2) : 0;
    while (start != std::string::npos && !file_exists(folder + file.substr(start)))
        start = file.find('\\', start) == std::string::npos ? std::string::npos : file.find('\\', start) + 1;
    return start;
}

static std::string folder_of(const std::string& document)
{
    return document.find('\\') == std::string::npos ? "" : with_backslash(app_get_folder(document));
}

std::string doc_whole_path(const std::string& named, const std::string& document)
{
    const std::string file = in_backslashes(named);
    return file.empty() || is_absolute_path(file) ? file : folder_of(document) + file;
}

static bool holds_labels(const std::string& folder)
{
    return std::ranges::any_of(list_folder(folder, "*.d*"),
                               [](const FolderEntry& entry) { return !entry.is_folder && is_label_file(entry.name); });
}

static bool may_have_come_from(const std::string& place, const std::string& folder)
{
    return holds_labels(place) || (lies_on_medium(place) && !equal_ignoring_case(path_root(place), path_root(folder)));
}

// Where a file lies beside the document; empty when it does not, or is another one that only has the same name. That
// can be told when there is one at the stored place, too: where other labels lie, or on a stick, the document has come
// from there with its folder. Else that is a place for all, such as one for logos or addresses.
static std::string find_beside(const std::string& file, const std::string& document, bool is_there)
{
    const std::string folder = folder_of(document);
    const size_t start =
        folder.empty() || (is_there && lies_in(file, folder)) ? std::string::npos : start_of_part_in(folder, file);
    const bool is_own = start != std::string::npos && (!is_there || may_have_come_from(file.substr(0, start), folder));
    return is_own ? folder + file.substr(start) : "";
}

// Before the name of a file that is meant where it lies, whatever there is beside the document
constexpr std::string_view meant_there = same_folder;
// The same only while it lies there: else one beside the document has come along with it
constexpr std::string_view meant_while_there = "\\.\\.\\";

// Labels made from a template show its pictures, which are where the program is now: the one they came with may be
// gone.
static std::string find_among_templates(const std::string& file)
{
    const std::string templates = app_get_folder(folders.templates);
    const size_t start = upper(file).rfind(upper("\\" + app_get_file_name(templates) + "\\"));
    if (start == std::string::npos)
        return "";
    const std::string place = app_get_folder(templates) + file.substr(start);
    return file_exists(place) ? place : "";
}

std::string doc_find_moved_file(const std::string& named)
{
    const std::string file = without_same_folder(named);
    for (auto moved = moved_folders.rbegin(); moved != moved_folders.rend(); ++moved)
        if (lies_in(file, moved->from))
            if (std::string place = moved->to + file.substr(moved->from.size()); file_exists(place))
                return place;
    return find_among_templates(file);
}

void doc_note_found_file(const std::string& file)
{
    if (doc_find_moved_file(file).empty())
        moved_folders.push_back({folder_of(file), folder_of(file)});
}

// "K:\Archiv\Etiketten\Karte.ds1" names "N:\Archiv\Logo.png" when the whole archive has another drive now, or was
// brought back into another folder. What lies beside the document was looked at before.
static std::string find_in_same_archive(const std::string& file, const std::string& document)
{
    const auto found = [](const std::string& place) { return file_exists(place) ? place : ""; };
    std::string folder = app_get_folder(app_get_folder(folder_of(document))), above;
    for (; folder.size() > 2 && (above = app_get_folder(folder)) != folder; folder = above) {
        const size_t start = upper(file).rfind("\\" + upper(app_get_file_name(folder)) + "\\");
        if (const std::string place = start == std::string::npos ? "" : found(above + file.substr(start));
            !place.empty())
            return place;
    }
    const bool on_drives = folder.ends_with(':') && file.substr(1, 1) == ":";
    return on_drives ? found(folder + file.substr(2)) : "";
}

// Whoever opens a label on a server knows that one.
static bool is_at_stored_place(const std::string& file, const std::string& document)
{
    if (server_of(file) == server_of(document) && !is_unknown_server(document))
        trust_server(file);
    else
        meet_server(file);
    return is_absolute_path(file) && file_exists(file);
}

static std::string find_as_named(const std::string& named, const std::string& document)
{
    const std::string file = without_same_folder(in_backslashes(named));
    const bool is_there = is_at_stored_place(file, document);
    const bool is_meant_there = named.find(meant_there) != std::string::npos &&
                                (is_there || named.find(meant_while_there) == std::string::npos);
    if (!is_meant_there)
        if (const std::string place = find_beside(file, document, is_there); !place.empty())
            return place;
    if (is_there)
        return file;
    const std::string whole = doc_whole_path(file, document), moved = doc_find_moved_file(whole);
    return moved.empty() ? find_in_same_archive(whole, document) : moved;
}

// Windows hides the extensions of pictures from those who write their names into a table.
static std::vector<std::string> possible_names(const std::string& named)
{
    std::vector<std::string> names = {named};
    if (file_extension(named).empty())
        for (const char* extension : {".jpg", ".jpeg", ".png", ".gif", ".bmp", ".tif"})
            names.push_back(named + extension);
    return names;
}

std::string doc_find_file(const std::string& named, const std::string& document)
{
    if (named.empty())
        return "";
    for (const std::string& name : possible_names(named))
        if (std::string place = find_as_named(name, document); !place.empty())
            return place;
    return "";
}

// Another one beside the document must not take the place of a file whose server does not answer for a while. A copy of
// a picture may; one of a table will soon have other records. Nor must one that is put there later take its place, as
// if the document had come from there.
std::string doc_name_to_store(const std::string& file, const std::string& document, bool is_table)
{
    if (!is_absolute_path(file) || !file_exists(file) || lies_in(file, folder_of(document)) ||
        file.find(meant_there) != std::string::npos)
        return file;
    const std::string beside = find_beside(file, document, false);
    const bool may_be_mistaken = beside.empty() ? may_have_come_from(folder_of(file), folder_of(document))
                                                : is_table || read_file(beside) != read_file(file);
    const std::string_view mark = beside.empty() ? meant_while_there : meant_there;
    return may_be_mistaken ? app_get_folder(file) + std::string(mark) + app_get_file_name(file) : file;
}

// The same picture often stands on all labels: it is looked for once.
static void find_each(const std::vector<NamedFile>& files, const std::function<std::string(const NamedFile&)>& find)
{
    std::map<std::string, std::string> places;
    for (const NamedFile& file : files) {
        const auto [place, is_new] = places.try_emplace(*file.path);
        if (is_new)
            place->second = find(file);
        if (!place->second.empty())
            *file.path = place->second;
    }
}

void doc_name_files_to_store(Document& document, const std::string& path)
{
    find_each(doc_named_files(document),
              [&](const NamedFile& file) { return doc_name_to_store(*file.path, path, false); });
    document.database.path = doc_name_to_store(document.database.path, path, true);
}

void doc_find_files(Document& document, const std::string& path)
{
    find_each(doc_named_files(document), [&](const NamedFile& file) { return doc_find_file(*file.path, path); });
    if (const std::string place = doc_find_file(document.database.path, path); !place.empty())
        document.database.path = place;
}

// ---- What the user knows

// What was above both folders and has the same name there has moved with them: whoever tells the place of
// "C:\alt\Bilder\Hund" with "D:\neu\Bilder\Hund" has told that of "C:\alt".
void doc_note_moved_folder(std::string from, std::string to)
{
    const auto last_name = [](const std::string& folder) {
        return app_get_file_name(folder.substr(0, folder.size() - 1));
    };
    while (!equal_ignoring_case(from, to) && !last_name(from).empty() &&
           equal_ignoring_case(last_name(from), last_name(to))) {
        const size_t name_size = last_name(from).size() + 1;
        from.resize(from.size() - name_size), to.resize(to.size() - name_size);
    }
    std::erase_if(moved_folders, [&](const MovedFolder& moved) { return moved.from == from && moved.to == to; });
    moved_folders.push_back({std::move(from), std::move(to)});
}

// Enter alone is no answer: it may still be meant for the label.
static bool knows_server(const std::string& server, const std::string& file)
{
    return ui_message(GetActiveWindow(), fill_in(txt::kennen_sie_diesen_server, {server, file}), txt::hinweis,
                      MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) == IDYES;
}

std::string FileFinder::look(const std::string& file, const std::string& document)
{
    std::string place = doc_find_file(file, document);
    const std::string server = server_of(file);
    if (!place.empty() || !is_unknown_server(file) || !asked_.try_emplace("\\\\" + server).second ||
        !knows_server(server, file))
        return place;
    trust_server_for_good(file);
    return doc_find_file(file, document);
}

// Most folders are renamed or moved to one beside them. Farther up it may be a folder that every computer has.
static std::string what_is_left_of_folder(const std::string& file)
{
    for (const std::string& folder : {folder_of(file), folder_of(app_get_folder(file))})
        if (is_absolute_path(folder) && folder_exists(folder))
            return folder;
    return "";
}

// Where something that was lost has been found. The next program begins there: Enter is enough, and the user sees which
// folder it is.
constexpr const char* told_folders = "Verschobene Ordner";

// Empty: he goes on without it.
static std::string ask_for_folder(const std::string& lost, const std::string& document, const std::string& kind)
{
    char shown[50] = "";  // with its folder, by which the user knows what has been moved
    PathCompactPathExA(shown, lost.c_str(), sizeof shown, 0);
    const std::string title = "Verzeichnis für " + kind + ": " + shown;
    const std::string own = document.empty() ? folders.data : folder_of(document);
    const std::string left = what_is_left_of_folder(lost), told = ini_read(told_folders, app_get_folder(lost));
    const std::string first = folder_exists(told)            ? told
                              : !left.empty() && left != own ? left
                              : !moved_folders.empty()       ? moved_folders.back().to
                                                             : own;
    const auto answer =
        run_folder_dialog(GetActiveWindow(), title + "\n" + ui_string(txt::abbrechen_macht_ohne_weiter), first);
    return answer && !answer->empty() ? with_backslash(*answer) : "";
}

// An answer tells of the old folder that was asked for alone: photos in others often have the same names. It may be
// wrong, so other labels hear of it only when something that was lost is there.
std::string FileFinder::find_or_ask(const std::string& file, const std::string& document, const char* kind,
                                    bool& goes_without)
{
    std::string place = look(file, document);
    if (!place.empty() || file.empty())
        return place;
    const std::string whole = doc_whole_path(without_same_folder(file), document), old_folder = upper(folder_of(whole));
    if (!goes_without && !is_unknown_server(file) && !asked_.contains(old_folder)) {
        asked_[old_folder] = ask_for_folder(whole, document, kind);
        goes_without = asked_[old_folder].empty();
    }
    if (const auto told = asked_.find(old_folder); told != asked_.end() && !told->second.empty())
        for (const std::string& name : possible_names(whole))
            if (const size_t start = start_of_part_in(told->second, name); start != std::string::npos) {
                doc_note_moved_folder(name.substr(0, start), told->second);
                ini_write(told_folders, app_get_folder(whole), told->second);
            }
    place = doc_find_file(file, document);
    if (place.empty())
        missing_[file] = document;
    return place;
}

std::string FileFinder::find(const std::string& file, const std::string& document, const char* kind)
{
    bool goes_without = false;  // this one; others may be elsewhere
    return find_or_ask(file, document, kind, goes_without);
}

void FileFinder::find_all(const std::vector<NamedFile>& files, const std::string& document)
{
    find_each(files, [&](const NamedFile& file) {
        return is_at_stored_place(*file.path, document)
                   ? *file.path
                   : find_or_ask(*file.path, document, file.picture ? "Bild" : "Datei", goes_without_);
    });
}

std::string FileFinder::describe_missing() const
{
    std::vector<std::string> names;
    for (const auto& [file, document] : missing_)
        if (doc_find_file(file, document).empty())  // a later answer may have told where it is
            names.push_back(file);
    if (damaged_.empty())
        return names.empty() ? "" : ui_string(txt::diese_dateien_wurden_nicht_gefunden) + ui_list_names(names);
    names.insert(names.end(), damaged_.begin(), damaged_.end());
    return ui_string(txt::diese_dateien_fehlen_oder_sind) + ui_list_names(names);
}

void FileFinder::note_damaged(const std::vector<std::string>& files) { damaged_.insert(files.begin(), files.end()); }

void FileFinder::tell_missing(HWND owner, const std::string& advice) const
{
    if (const std::string text = describe_missing(); !text.empty())
        ui_message(owner, text + (advice.empty() ? "" : "\n\n" + advice));
}

bool FileFinder::may_go_without(HWND owner, const UiText& question) const
{
    const std::string text = describe_missing();
    return text.empty() || ui_ask_yes_no(owner, text + "\n\n" + question.value, txt::hinweis);
}

void FileFinder::find_table(Document& document, const std::string& path)
{
    if (is_at_stored_place(document.database.path, path))
        return;
    if (const std::string place = find(document.database.path, path, "Datenbank"); !place.empty())
        document.database.path = place;
}
