#include <map>
#include <optional>
#include <string>

#include "doc/label_file.h"
#include "doc/open_document.h"
#include "doc/saved_state.h"
#include "doc/taken_pictures.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/message.h"
#include "support/shared_file.h"
#include "support/text.h"

static std::map<std::string, KnownFile> known_files;

void doc_note_file(const std::string& path, const KnownFile& file) { known_files[upper(path)] = file; }

std::optional<FileStamp> doc_known_stamp(const std::string& path)
{
    const auto known = known_files.find(upper(path));
    return known == known_files.end() ? std::nullopt : known->second.stamp;
}

bool doc_is_changed_by_others(const std::string& path)
{
    const auto known = known_files.find(upper(path));
    const auto stamp = read_file_stamp(path);
    if (known == known_files.end() || !stamp || stamp == known->second.stamp)
        return false;
    const auto file = known->second.contents ? read_file(path) : std::nullopt;
    if (!file || hash_of_contents(*file) != known->second.contents)
        return true;
    known->second.stamp = stamp;
    return false;
}

bool doc_is_deleted(const std::string& path) { return doc_known_stamp(path) && !read_file_stamp(path); }

static Outcome write(Document& document, const std::string& path, const SaveOptions& options)
{
    size_t contents = 0;
    const auto build = [&] {
        Document stored = document;
        doc_name_files_to_store(stored, path);
        Bytes file = doc_build_label_file(stored, options);
        contents = hash_of_contents(file);
        return file;
    };
    const Outcome outcome = doc_write_with_pictures(path, doc_named_files(document, options.single_label), build);
    if (outcome == Outcome::done)
        doc_note_file(path, {read_file_stamp(path), contents});
    return outcome;
}

static Outcome write(Document& document, const std::string& path)
{
    return write(document, path, {doc_is_single_label_file(path)});
}

bool doc_write_label_file(Document& document, const std::string& path)
{
    return write(document, path) == Outcome::done;
}

bool doc_write_or_tell(HWND owner, Document& document, const std::string& path, const SaveOptions& options)
{
    return doc_is_done_or_tell(owner, path, write(document, path, options));
}

bool doc_save_file(const std::string& path)
{
    std::optional<FileTurn> turn(path);
    if (*turn && doc_is_changed_by_others(path)) {
        turn.reset();  // others can go on while the user reads this
        ui_error(GetFocus(), txt::jemand_hat_diese_datei_geaendert);
        return false;
    }
    const Outcome outcome = *turn ? write(g_open.document, path) : Outcome::failed;
    turn.reset();
    return doc_is_done_or_tell(GetFocus(), path, outcome);
}
