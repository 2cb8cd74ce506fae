#include "files/copy_files.h"

#include <algorithm>
#include <set>

#include "barcode/special_fields.h"
#include "database/data_source.h"
#include "database/table_backup.h"
#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/taken_pictures.h"
#include "strings_main.h"
#include "support/copy_file.h"
#include "support/file_stamp.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/questions.h"

constexpr int most_attempts = 10;

static bool file_ask_next_disk(const std::string& path)
{
    return drive_type(path.substr(0, 3)) == DRIVE_REMOVABLE &&
           ui_message(GetFocus(), txt::bitte_legen_sie_eine_neue_diskette, txt::hinweis,
                      MB_OKCANCEL | MB_ICONINFORMATION) == IDOK;
}

static bool copy_with_disk_retry(const std::string& source, const std::string& target, bool& may_ask)
{
    for (int attempt = 1; !copy_file(source, target); ++attempt) {
        if (attempt == most_attempts || !file_exists(source))
            return false;
        may_ask = may_ask && file_ask_next_disk(target);
        if (!may_ask)
            return false;
    }
    return true;
}

bool file_copy_with_disk_retry(const std::string& source, const std::string& target)
{
    bool may_ask = true;
    return copy_with_disk_retry(source, target, may_ask);
}

std::vector<Elements*> file_copied_elements(Document& document, CopyScope scope)
{
    return scope == CopyScope::sheet ? doc_element_lists(document) : doc_element_lists_of_current_label(document);
}

// Puts files into a folder, each once, and keeps apart those that share a name. Who has no other disk is not asked for
// one again with each file.
class FolderOfCopies {
public:
    FolderOfCopies(std::string folder, bool& may_ask) : folder_(std::move(folder)), may_ask_(may_ask) {}

    bool take(std::string& path) { return take(path, path); }
    bool take(std::string& path, const std::string& contents)  // of another file
    {
        const auto [place, is_new] = copies_.try_emplace(upper(path));
        if (is_new)
            if (const std::string target = free_name(path, contents); copy(path, target, contents))
                place->second = target;
        if (!place->second.empty())
            path = place->second;
        return !place->second.empty();
    }
    bool copy(const std::string& path, const std::string& target) { return copy(path, target, path); }
    std::vector<std::string> failed() const { return failed_; }

private:
    static bool hold_the_same(const std::string& a, const std::string& b)
    {
        return equal_ignoring_case(full_path(a), full_path(b)) || read_file(a) == read_file(b);
    }
    bool copy(const std::string& path, const std::string& target, const std::string& contents)
    {
        const bool copied = copy_with_disk_retry(contents, target, may_ask_);
        if (!copied)
            failed_.push_back(path);
        return copied;
    }
    std::string free_name(const std::string& path, const std::string& contents)
    {
        const std::string name = app_get_file_name(path);
        std::string target = join_path(folder_, name);
        for (int number = 2; file_exists(target) && !hold_the_same(contents, target); ++number)
            target = join_path(folder_, file_stem(name) + "-" + std::to_string(number) + file_extension(name));
        return target;
    }

    std::string folder_;
    bool& may_ask_;
    std::map<std::string, std::string> copies_;
    std::vector<std::string> failed_;
};

bool file_uses_database(Document& document, CopyScope scope)
{
    const auto is_filled = [](const ElementRecord& e) { return e.is_table_value(); };
    return !document.database.path.empty() &&
           std::ranges::any_of(file_copied_elements(document, scope),
                               [&](const Elements* elements) { return std::ranges::any_of(*elements, is_filled); });
}

static std::vector<std::string> copy_named_files(const std::vector<NamedFile>& files, FolderOfCopies copies)
{
    for (const NamedFile& file : files)
        copies.take(*file.path);
    return copies.failed();
}

std::vector<std::string> file_copy_referenced_files(Document& document, CopyScope scope, const std::string& folder)
{
    bool may_ask = true;
    const std::vector<NamedFile> files = doc_named_files(document, scope == CopyScope::label);
    doc_write_lost_pictures(files);
    return copy_named_files(files, {folder, may_ask});
}

std::map<std::string, std::string> file_pictures_of_records(DatabaseLink table)
{
    std::map<std::string, std::string> pictures;
    const auto rows = dbs_read_table(table);
    if (!rows)
        return pictures;
    dbs_read_fields(table);
    for (const std::vector<std::string>& record : rows->records)
        for (size_t field = 0; field < record.size(); ++field)
            if (!record[field].empty() && dbs_is_picture_field(table.field_name(static_cast<int>(field))))
                if (const auto [picture, is_new] = pictures.try_emplace(record[field]); is_new)
                    picture->second = doc_find_file(record[field], table.path);
    return pictures;
}

static bool rename_pictures(const std::string& table, const std::function<std::string(const std::string&)>& new_name)
{
    const std::vector<DbFieldEntry> fields = dbf_get_fields(table);
    for (size_t field = 0; field < fields.size(); ++field)
        if (dbs_is_picture_field(fields[field].name) && !dbf_replace_texts(table, static_cast<int>(field), new_name))
            return false;
    return true;
}

RenamedPictures::RenamedPictures(const Bytes& table, const std::function<std::string(const std::string&)>& new_name)
    : path_(join_path(folders.temp, "0#tmprec.dbf")),
      fits_(write_file(path_, table) && rename_pictures(path_, new_name))
{
}
RenamedPictures::~RenamedPictures() { DeleteFileA(path_.c_str()); }

static bool shows_pictures_of_records(Document& document)
{
    const auto is_picture = [](const ElementRecord& element) {
        const bool is_field = element.kind == ElementKind::db_field;
        return element.is_table_value() &&
               dbs_is_picture_field(is_field ? doc_designed_name(element) : element.column_name());
    };
    return std::ranges::any_of(doc_element_lists(document),
                               [&](const Elements* elements) { return std::ranges::any_of(*elements, is_picture); });
}

// With its memos and the pictures that its records name. They then name the copies beside the table: another computer
// may have other pictures in the old places.
static std::vector<std::string> copy_table(FolderOfCopies copies, const DatabaseLink& table, bool with_pictures,
                                           std::string& place)
{
    std::map<std::string, std::string> names, pictures;
    if (with_pictures)
        pictures = file_pictures_of_records(table);
    std::vector<std::string> failed;
    for (auto [name, picture] : pictures)
        if (picture.empty())
            failed.push_back(name);
        else if (copies.take(picture))
            names[name] = app_get_file_name(picture);
    std::optional<RenamedPictures> renamed;
    if (!names.empty())
        renamed.emplace(read_file(table.path).value_or(Bytes()), [&](const std::string& name) {
            const auto copy = names.find(name);
            return copy == names.end() ? name : copy->second;
        });
    if (std::string copy = table.path; renamed && !renamed->fits())
        failed.push_back(table.path);
    else if (copies.take(copy, renamed ? renamed->path() : table.path)) {
        place = copy;
        for (const std::string& memos : dbs_memo_files(table.path))
            copies.copy(memos, app_set_extension(place, file_extension(memos)));
    }
    std::ranges::move(copies.failed(), std::back_inserter(failed));
    return failed;
}

std::vector<std::string> file_copy_label_file(HWND owner, const std::string& path, const std::string& folder,
                                              CopyRun& run)
{
    const std::string target = join_path(folder, app_get_file_name(path));
    if (equal_ignoring_case(full_path(path), full_path(target)))
        return {};
    LabelFile file = doc_read_label_file(path);
    if (!file.whole)
        return {path};
    const Document before = file.document;
    doc_complete_unseen(file, path);
    run.search.find_all(doc_named_files(file.document), path);
    const bool has_database = file_uses_database(file.document, CopyScope::sheet);
    if (has_database) {
        run.search.find_table(file.document, path);
        if (!run.with_databases)
            run.with_databases = ui_ask_yes_no(owner, txt::wollen_sie_die_datenbank_kopieren, txt::kopiere_datei);
    }
    std::vector<std::string> failed = copy_named_files(doc_named_files(file.document), {folder, run.may_ask_for_disk});
    if (has_database && *run.with_databases) {
        const bool with_pictures = shows_pictures_of_records(file.document);
        std::string& place = run.tables[{upper(file.document.database.path), with_pictures}];
        if (place.empty())
            std::ranges::move(copy_table({folder, run.may_ask_for_disk}, file.document.database, with_pictures, place),
                              std::back_inserter(failed));
        if (!place.empty())
            file.document.database.path = place;
    }
    Document stored = file.document;
    doc_name_files_to_store(stored, target);  // another table of its name may lie there
    const bool copied = stored == before ? copy_with_disk_retry(path, target, run.may_ask_for_disk)
                                         : doc_write_label_file(file.document, target);
    if (!copied)
        failed.insert(failed.begin(), path);
    return failed;
}

uint64_t file_sum_required_space(const Document& document, CopyScope scope, const std::string& label_file)
{
    std::map<std::string, std::string> files = {{upper(label_file), label_file}};  // each is copied once
    Document shown = document;
    doc_find_files(shown, label_file);
    for (const NamedFile& file : doc_named_files(shown, scope == CopyScope::label))
        files.try_emplace(upper(*file.path), *file.path);
    if (file_uses_database(shown, scope))
        files.try_emplace(upper(shown.database.path), shown.database.path);
    uint64_t sum = 0;
    for (const auto& [_, file] : files)  // some systems look long for a name in other letters
        sum += read_file_stamp(file).value_or(FileStamp()).size;
    return sum;
}

bool file_confirm_required_space(HWND owner, const Document& document, CopyScope scope, const std::string& label_file)
{
    const std::string sum = std::to_string(file_sum_required_space(document, scope, label_file));
    return ui_message(owner, fill_in(txt::benoetigter_speicherplatz_bytes_moechten_sie, {sum}), txt::hinweis,
                      MB_YESNO) == IDYES;
}
