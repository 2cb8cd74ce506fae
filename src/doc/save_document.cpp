#include <map>

#include "doc/label_file.h"
#include "doc/open_document.h"
#include "doc/taken_pictures.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/message.h"
#include "support/shared_file.h"
#include "support/text.h"
#include "ui/file_errors.h"

static std::map<std::string, std::optional<FileStamp>> known_files;

void doc_note_file(const std::string& path, const std::optional<FileStamp>& stamp) { known_files[upper(path)] = stamp; }

bool doc_is_changed_by_others(const std::string& path)
{
    const auto known = known_files.find(upper(path));
    const auto stamp = read_file_stamp(path);
    return known != known_files.end() && stamp && stamp != known->second;
}

bool doc_is_deleted(const std::string& path)
{
    const auto known = known_files.find(upper(path));
    return known != known_files.end() && known->second && !read_file_stamp(path);
}

bool doc_write_label_file(Document& document, const std::string& path, const SaveOptions& options)
{
    TakenPictures pictures(path);
    const auto build = [&] {
        Document stored = document;
        doc_name_files_to_store(stored, path);
        return doc_build_label_file(stored, options);
    };
    if (!pictures.take_all(doc_named_files(document, options.single_label)) || !write_file(path, build())) {
        pictures.give_back();
        return false;
    }
    doc_note_file(path, read_file_stamp(path));
    return true;
}

bool doc_save_file(const std::string& path)
{
    SaveOptions options;
    options.single_label = doc_is_single_label_file(path);
    std::optional<FileTurn> turn(path);
    if (*turn && doc_is_changed_by_others(path)) {
        turn.reset();  // others can go on while the user reads this
        ui_error(GetFocus(), txt::jemand_hat_diese_datei_geaendert);
        return false;
    }
    if (*turn && doc_write_label_file(g_open.document, path, options))
        return true;
    turn.reset();
    ui_tell_save_error(GetFocus(), path);
    return false;
}
