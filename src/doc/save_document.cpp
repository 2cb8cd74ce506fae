#include <algorithm>

#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "doc/taken_pictures.h"
#include "support/files.h"
#include "ui/file_errors.h"

static bool take_pictures(Document& document, TakenPictures& pictures)
{
    return std::ranges::all_of(doc_element_lists(document),
                               [&](Elements* elements) { return pictures.take_all(*elements); }) &&
           pictures.take(document.background.picture_file) && pictures.take(document.work_area_picture.file);
}

bool doc_write_label_file(Document& document, const std::string& path, const SaveOptions& options)
{
    TakenPictures pictures(path);
    if (take_pictures(document, pictures) && write_file(path, doc_build_label_file(document, options)))
        return true;
    pictures.give_back();
    return false;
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
