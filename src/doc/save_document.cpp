#include <algorithm>
#include <map>

#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "doc/taken_pictures.h"
#include "support/file_stamp.h"
#include "support/files.h"
#include "support/text.h"
#include "ui/file_errors.h"

static bool take_pictures(Document& document, TakenPictures& pictures, const SaveOptions& options)
{
    return std::ranges::all_of(
               options.single_label ? doc_element_lists_of_current_label(document) : doc_element_lists(document),
               [&](Elements* elements) { return pictures.take_all(*elements); }) &&
           pictures.take(document.background.picture_file) && pictures.take(document.work_area_picture.file);
}

static std::map<std::string, FileStamp> known_files;

void doc_note_file(const std::string& path) { known_files[upper(path)] = read_file_stamp(path).value_or(FileStamp()); }

bool doc_is_changed_by_others(const std::string& path)
{
    const auto known = known_files.find(upper(path));
    const auto stamp = read_file_stamp(path);
    return known != known_files.end() && stamp && *stamp != known->second;
}

bool doc_write_label_file(Document& document, const std::string& path, const SaveOptions& options)
{
    TakenPictures pictures(path);
    if (!take_pictures(document, pictures, options) || !write_file(path, doc_build_label_file(document, options))) {
        pictures.give_back();
        return false;
    }
    doc_note_file(path);
    return true;
}

bool doc_save_file(const std::string& path)
{
    SaveOptions options;
    options.single_label = doc_is_single_label_file(path);
    if (doc_write_label_file(g_open.document, path, options))
        return true;
    ui_tell_save_error(GetFocus(), path);
    return false;
}
