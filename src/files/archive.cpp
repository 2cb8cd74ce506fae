#include "files/archive.h"

#include <algorithm>
#include <map>

#include "barcode/special_fields.h"
#include "database/open_database.h"
#include "database/table_backup.h"
#include "doc/complete_elements.h"
#include "doc/label_file.h"
#include "doc/label_file_kinds.h"
#include "doc/named_files.h"
#include "doc/taken_pictures.h"
#include "files/archive_file.h"
#include "files/copy_files.h"
#include "kits/fonts/font_files.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/message.h"
#include "support/paths.h"
#include "text/text_metrics.h"
#include "ui/file_errors.h"
#include "ui/progress_bar.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

static bool has_ending(const std::string& path, std::initializer_list<const char*> extensions)
{
    return std::ranges::any_of(extensions, [&](const char* extension) { return has_extension(path, extension); });
}

// Archives come from anywhere: a program or a link among the pictures would wait there for a double click. Windows also
// reads some files when their folder is only shown.
static bool would_run(const std::string& name)
{
    constexpr std::string_view endings =
        " .exe .com .bat .cmd .pif .scr .cpl .dll .ocx .sys .msi .msp .mst .msu .msc .msix .msixbundle .appx "
        ".appxbundle "
        ".appinstaller .appref-ms .application .appcontent-ms .gadget .xbap .vb .vbs .vbe .js .jse .ws .wsf .wsh .wsc "
        ".sct .hta .htt .ps1 .psm1 .psc1 .py .pyc .pyw .pyz .pyzw .jar .jnlp .reg .inf .ini .lnk .url .website .scf "
        ".shs .shb .rdp .chm .hlp .library-ms .search-ms .searchconnector-ms .settingcontent-ms .theme .themepack "
        ".diagcab .iso .vhd .vhdx .ade .adp .mde .accde .xla .xlam .xll .slk .iqy ";
    const std::string ending = file_extension(name);
    return !ending.empty() && endings.find(" " + ending + " ") != std::string_view::npos;
}

// ---- Packing

// The files of an archive, each once, with the path by which label or records name it.
class FilesToPack {
public:
    struct File {
        std::string path, name;
    };
    void take(const std::string& path) { take(path, path); }
    void take(const std::string& path, const std::string& name)
    {
        const auto is_same = [&](const File& other) { return equal_ignoring_case(name, other.name); };
        if (std::ranges::none_of(files_, is_same))
            files_.push_back({path, name});
    }
    const std::vector<File>& files() const { return files_; }

private:
    std::vector<File> files_;
};

static bool has_font(const ElementRecord& element)
{
    return !element.face_name.empty() && !element.has_picture() && !element.is_drawn();
}

static void take_fonts(Document& document, CopyScope scope, FilesToPack& files)
{
    for (const Elements* elements : file_copied_elements(document, scope))
        for (const ElementRecord& element : *elements)
            if (has_font(element)) {
                const std::vector<std::string> fonts = files_of_font(element.face_name);
                std::ranges::for_each(fonts, [&](const std::string& font) { files.take(font); });
                if (fonts.empty())
                    files.take(element.face_name);  // the sender hears that it is missing
            }
}

// Pictures that the records name. Where the archive is unpacked they are found beside the table.
static void take_pictures_of_records(const DatabaseLink& database, FilesToPack& files)
{
    for (const auto& [name, path] : file_pictures_of_records(database))
        files.take(path.empty() ? name : path, in_backslashes(name));
}

static void take_database(const DatabaseLink& database, FilesToPack& files)
{
    files.take(database.path);
    for (const std::string& memos : dbs_memo_files(database.path))
        files.take(memos);
    take_pictures_of_records(database, files);
}

bool xchg_write_archive(HWND owner, Document document, const ArchiveExport& wanted)
{
    const CopyScope scope = doc_is_single_label_file(wanted.label_file) ? CopyScope::label : CopyScope::sheet;
    const bool is_single = scope == CopyScope::label;
    const std::vector<NamedFile> shown = doc_named_files(document, is_single);
    doc_write_lost_pictures(shown);
    FileFinder search;
    search.find_all(shown, wanted.label_file);
    FilesToPack files;
    for (const NamedFile& file : shown)
        files.take(*file.path);
    if (wanted.with_fonts)
        take_fonts(document, scope, files);
    if (file_uses_database(document, scope) &&
        ui_ask_yes_no(owner, txt::wollen_sie_wirklich_die_datenbank_mit, txt::hinweis)) {
        search.find_table(document, wanted.label_file);
        take_database(document.database, files);
    }

    const WaitCursor wait;
    ui_start_progress(wanted.progress, files.files().size() + 1);
    ArchiveWriter archive;
    bool has_room = archive.add(wanted.label_file, doc_build_label_file(document, {is_single}));
    ui_step_progress(wanted.progress);
    std::vector<std::string> left_out;
    for (const auto& [path, name] : files.files()) {
        const auto file = would_run(path) ? std::nullopt : read_file(path);
        if (!file)
            left_out.push_back(path);
        has_room = has_room && (!file || archive.add(name, *file));
        ui_step_progress(wanted.progress);
    }
    if (!left_out.empty() &&
        !ui_ask_yes_no(owner, fill_in(txt::diese_dateien_gehen_nicht_mit, {ui_list_names(left_out)}), txt::hinweis))
        return false;
    if (!has_room)
        return ui_error(owner, txt::der_aufkleber_ist_mit_seinen), false;
    if (!write_file(wanted.archive, archive.take()))
        return ui_tell_save_error(owner, wanted.archive), false;
    return true;
}

// ---- Unpacking

// The folders in an archive are those of another computer.
constexpr const char* between_folders = "\\/:";
static std::string name_of(const ArchiveEntry& entry)
{
    return entry.name.substr(entry.name.find_last_of(between_folders) + 1);
}
static std::string extension_of(const ArchiveEntry& entry)
{
    return name_of(entry).substr(file_stem(name_of(entry)).size());
}

// What an archive holds besides its label, in a folder beside that. What is new there goes again if the label cannot be
// written.
class UnpackedFiles {
public:
    explicit UnpackedFiles(std::string folder) : folder_(std::move(folder)) {}
    ~UnpackedFiles()
    {
        if (kept_)
            return;
        for (const std::string& path : new_)
            DeleteFileA(path.c_str());
        RemoveDirectoryA(folder_.c_str());  // unless it holds something
    }
    UnpackedFiles(const UnpackedFiles&) = delete;
    UnpackedFiles& operator=(const UnpackedFiles&) = delete;

    // A file, or a table with its memos, which are read under its name. Pictures that its records name come before it.
    bool unpack(std::span<const ArchiveEntry> entries)
    {
        std::vector<Bytes> files;
        for (const ArchiveEntry& entry : entries)
            if (auto file = archive_unpack(entry))
                files.push_back(std::move(*file));
            else
                return false;
        if (has_extension(name_of(entries.front()), ".dbf"))
            name_pictures(files.front());
        const std::string place = place_for(entries, files);
        if (!create_folders(folder_))
            return false;
        for (size_t i = 0; i < entries.size(); ++i) {
            const std::string path = place + extension_of(entries[i]);
            if (!file_exists(path)) {
                if (!write_file(path, files[i]))
                    return false;
                new_.push_back(path);
            }
            paths_.push_back(path);
            places_.try_emplace(upper(entries[i].name), path);
            places_of_names_.try_emplace(upper(name_of(entries[i])), path);
        }
        return true;
    }
    // Where the file lies now that had this path when it was packed; the path as it is for others. Some labels name a
    // file with another folder.
    std::string place_of(const std::string& path) const
    {
        if (const std::string place = place_of_packed(path); !place.empty())
            return place;
        const auto place = places_of_names_.find(upper(app_get_file_name(path)));
        return place == places_of_names_.end() ? path : place->second;
    }
    const std::vector<std::string>& paths() const { return paths_; }
    bool has_named_pictures() const { return all_named_; }  // else a new name was too long for its field
    void keep() { kept_ = true; }

private:
    std::string place_of_packed(const std::string& path) const  // empty: no file was packed with it
    {
        const auto place = places_.find(upper(path));
        return place == places_.end() ? "" : place->second;
    }

    // As they lie beside the table now: this computer may have other pictures in their old places.
    void name_pictures(Bytes& table)
    {
        const RenamedPictures renamed(table, [&](const std::string& name) {
            const std::string place = place_of_packed(in_backslashes(name));
            return place.empty() ? name : app_get_file_name(place);
        });
        if (renamed.fits())
            table = read_file(renamed.path()).value_or(table);
        else
            all_named_ = false;
    }

    // Without the extension. The same file from an earlier import serves again. Another of that name stays: copies of
    // its label may show it.
    std::string place_for(std::span<const ArchiveEntry> entries, const std::vector<Bytes>& files) const
    {
        const auto is_free = [&](const std::string& place) {
            for (size_t i = 0; i < entries.size(); ++i)
                if (const std::string path = place + extension_of(entries[i]);
                    folder_exists(path) || (file_exists(path) && read_file(path) != files[i]))
                    return false;
            return true;
        };
        const std::string first = join_path(folder_, file_stem(name_of(entries.front())));
        std::string place = first;
        for (int number = 2; !is_free(place); ++number)
            place = first + "-" + std::to_string(number);
        return place;
    }

    std::string folder_;
    std::vector<std::string> paths_, new_;
    std::map<std::string, std::string> places_, places_of_names_;
    bool all_named_ = true, kept_ = false;
};

static bool is_font(const std::string& path) { return has_ending(path, {".ttf", ".ttc", ".otf"}); }

static bool is_memo_of(const ArchiveEntry& entry, const ArchiveEntry& table)
{
    return has_ending(name_of(entry), {".dbt", ".fpt"}) && dbs_has_table_ending(name_of(table)) &&
           equal_ignoring_case(file_stem(name_of(entry)), file_stem(name_of(table)));
}

static void install_missing_fonts(const std::vector<std::string>& files)
{
    std::vector<std::string> missing;  // with their bold and italic letters, which have the same face
    for (const std::string& file : files)
        if (const std::string face = is_font(file) ? GetFontNameFromTTFile(file) : "";
            !face.empty() && !text_font_exists(face))
            missing.push_back(file);
    for (const std::string& file : missing)
        InstallFontToSystem(file);
}

static bool have_good_names(const std::vector<ArchiveEntry>& entries)
{
    return is_label_file(name_of(entries.front())) &&
           std::ranges::all_of(entries, [](const ArchiveEntry& entry) { return is_plain_file_name(name_of(entry)); });
}

static LabelFile read_label(const ArchiveEntry& entry)
{
    const std::string name = name_of(entry);
    return doc_parse_label_file(archive_unpack(entry).value_or(Bytes()), name, {doc_is_single_label_file(name)});
}

static std::string reason_of(LoadError error)
{
    if (error == LoadError::unknown_version)
        return ui_string(txt::das_dateiformat_wird_von_diesem);
    if (error == LoadError::unknown_format)
        return ui_string(txt::datei_enthaelt_ein_format_das_von);
    return ui_string(txt::diese_datei_ist_beschaedigt_oder);
}

std::optional<std::string> xchg_read_archive(HWND owner, const std::string& archive, const std::string& folder,
                                             HWND progress)
{
    const WaitCursor wait;
    const auto file = read_file(archive);
    const auto entries = file ? archive_entries(*file) : std::nullopt;
    LabelFile label = entries && have_good_names(*entries) ? read_label(entries->front()) : LabelFile();
    if (!label.whole)
        return ui_message(owner, reason_of(label.error) + "\n" + archive), std::nullopt;
    const std::string path = join_path(folder, name_of(entries->front()));
    if (!ui_may_replace(owner, path, txt::importdatei))
        return std::nullopt;

    std::vector<std::span<const ArchiveEntry>> groups;
    for (auto entry = entries->begin() + 1, next = entry; entry != entries->end(); entry = next) {
        next =
            std::find_if_not(entry + 1, entries->end(), [&](const ArchiveEntry& e) { return is_memo_of(e, *entry); });
        groups.emplace_back(entry, next);
    }
    std::ranges::stable_partition(groups, [](const auto& group) { return !dbs_has_table_ending(name_of(group[0])); });
    UnpackedFiles files(doc_folder_beside(path));
    ui_start_progress(progress, groups.size() + 1);
    for (const auto& group : groups) {
        if (!would_run(name_of(group[0])) && !files.unpack(group))
            return ui_tell_save_error(owner, join_path(doc_folder_beside(path), name_of(group[0]))), std::nullopt;
        ui_step_progress(progress);
    }
    for (const NamedFile& shown : doc_named_files(label.document))
        *shown.path = files.place_of(*shown.path);
    // A table that was not packed is meant where it lies, if that is known here, and not another one of its name.
    label.document.database.path = doc_name_to_store(files.place_of(label.document.database.path), path, true);
    doc_complete_unseen(label, path);
    if (!doc_write_or_tell(owner, label.document, path, {doc_is_single_label_file(path)}))
        return std::nullopt;
    files.keep();
    if (!files.has_named_pictures())
        ui_tell_save_error(owner, label.document.database.path);
    ui_step_progress(progress);
    install_missing_fonts(files.paths());
    return path;
}
