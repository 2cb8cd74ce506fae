#include "files/copy_files.h"

#include <algorithm>
#include <set>

#include "barcode/special_fields.h"
#include "database/data_source.h"
#include "database/table_backup.h"
#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "strings_main.h"
#include "support/copy_file.h"
#include "support/file_stamp.h"
#include "support/files.h"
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

bool file_copy_with_disk_retry(const std::string& source, const std::string& target)
{
    for (int attempt = 1; !copy_file(source, target); ++attempt)
        if (attempt == most_attempts || !file_exists(source) || !file_ask_next_disk(target))
            return false;
    return true;
}

std::vector<Elements*> file_copied_elements(Document& document, CopyScope scope)
{
    return scope == CopyScope::sheet ? doc_element_lists(document) : doc_element_lists_of_current_label(document);
}

// Puts files into a folder, each once, and keeps apart those that share a name.
class FolderOfCopies {
public:
    explicit FolderOfCopies(std::string folder) : folder_(std::move(folder)) {}

    void take(std::string& path)
    {
        const auto [place, is_new] = copies_.try_emplace(upper(path));
        if (is_new)
            if (const std::string target = free_name(path); copy(path, target))
                place->second = target;
        if (!place->second.empty())
            path = place->second;
    }
    bool copy(const std::string& path, const std::string& target)
    {
        const bool copied = file_copy_with_disk_retry(path, target);
        if (!copied)
            failed_.push_back(path);
        return copied;
    }
    std::vector<std::string> failed() const { return failed_; }

private:
    static bool hold_the_same(const std::string& a, const std::string& b)
    {
        return equal_ignoring_case(full_path(a), full_path(b)) || read_file(a) == read_file(b);
    }
    std::string free_name(const std::string& path)
    {
        const std::string name = app_get_file_name(path);
        std::string target = join_path(folder_, name);
        for (int number = 2; file_exists(target) && !hold_the_same(path, target); ++number)
            target = join_path(folder_, file_stem(name) + "-" + std::to_string(number) + file_extension(name));
        return target;
    }

    std::string folder_;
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

static void take_database(Document& document, FolderOfCopies& copies)
{
    std::string path = document.database.path;
    copies.take(path);
    for (const std::string& memos : dbs_memo_files(document.database.path))
        copies.copy(memos, app_set_extension(path, file_extension(memos)));
    doc_move_table(document, path);
}

std::vector<std::string> file_copy_referenced_files(Document& document, CopyScope scope, const std::string& folder)
{
    FolderOfCopies copies(folder);
    for (const NamedFile& file : doc_named_files(document, scope == CopyScope::label))
        copies.take(*file.path);
    return copies.failed();
}

std::map<std::string, std::string> file_pictures_of_records(DatabaseLink table,
                                                            const std::function<bool(const std::string&)>& is_wanted)
{
    std::map<std::string, std::string> pictures;
    const auto rows = dbs_read_table(table);
    if (!rows)
        return pictures;
    dbs_read_fields(table);
    for (const std::vector<std::string>& record : rows->records)
        for (size_t field = 0; field < record.size(); ++field)
            if (!record[field].empty() && is_wanted(table.field_name(static_cast<int>(field))))
                if (const auto [picture, is_new] = pictures.try_emplace(record[field]); is_new)
                    picture->second = doc_find_file(record[field], table.path);
    return pictures;
}

// Records find their pictures below the folder of their table by the whole rest of the path.
static std::string place_below_table(const std::string& named)
{
    const std::string name = in_backslashes(named);
    const size_t start = is_absolute_path(name) ? name.find_first_not_of('\\', 2) : 0, above = name.rfind("..\\");
    return name.substr(std::min(above == std::string::npos ? start : above + 3, name.size()));
}

static std::map<std::string, std::string> shown_pictures_of_records(Document& document)
{
    std::set<std::string> shown;
    for (const Elements* elements : doc_element_lists(document))
        for (const ElementRecord& element : *elements)
            if (element.is_table_value())
                shown.insert(element.kind == ElementKind::db_field ? doc_designed_name(element) : element.source);
    return file_pictures_of_records(document.database, [&](const std::string& field) {
        return dbs_is_picture_field(field) && shown.contains(field);
    });
}

// Records of other tables may name other pictures in the same way: a table with pictures goes into a folder of its own,
// beside the first label that shows it.
static std::vector<std::string> copy_table(Document& document, const std::string& label, CopyRun& run)
{
    const auto pictures = shown_pictures_of_records(document);
    const std::string folder =
        pictures.empty()
            ? app_get_folder(label)
            : run.folders_of_tables.try_emplace(upper(document.database.path), doc_folder_beside(label)).first->second;
    create_folders(folder);
    FolderOfCopies copies(folder);
    for (const auto& [name, path] : pictures)
        if (const std::string place = join_path(folder, place_below_table(name));
            !path.empty() && run.pictures_of_records.emplace(path, place).second) {
            create_folders(app_get_folder(place));
            copies.copy(path, place);
        }
    take_database(document, copies);
    return copies.failed();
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
    std::vector<std::string> failed = file_copy_referenced_files(file.document, CopyScope::sheet, folder);
    if (has_database && *run.with_databases)
        std::ranges::move(copy_table(file.document, target, run), std::back_inserter(failed));
    const bool copied = file.document == before
                            ? file_copy_with_disk_retry(path, target)
                            : doc_write_label_file(file.document, target, {doc_is_single_label_file(target)});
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
