#include <algorithm>
#include <cstdio>
#include <map>

#include "doc/label_file.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/paths.h"

// Copies pictures from the folder of this running program, which is emptied at its end, into one beside the document.
class TakenPictures {
public:
    explicit TakenPictures(const std::string& document_path) : folder_(document_path)
    {
        if (const size_t dot = folder_.rfind('.'); dot != std::string::npos)
            folder_[dot] = '_';
    }

    bool take(std::string& picture)
    {
        if (folders.temp.empty() || !equal_ignoring_case(picture.substr(0, folders.temp.size()), folders.temp))
            return true;
        std::string& copy = copies_[picture];
        if (copy.empty()) {
            if (!file_exists(picture))
                return true;  // lost before: nothing can be done here
            const std::string target = free_name(file_extension(picture));
            if (!create_folders(folder_) || !CopyFileA(picture.c_str(), target.c_str(), TRUE))
                return false;
            copy = target;
        }
        renamed_.emplace_back(&picture, std::exchange(picture, copy));
        return true;
    }

    void give_back()  // the document was not saved
    {
        for (auto& [picture, name_before] : renamed_)
            *picture = std::move(name_before);
        for (const auto& [picture, copy] : copies_)
            DeleteFileA(copy.c_str());
    }

private:
    std::string free_name(const std::string& extension)
    {
        for (;;) {
            char name[16];
            snprintf(name, sizeof name, "i%03d", next_++);
            std::string path = join_path(folder_, name + extension);
            if (!file_exists(path))
                return path;
        }
    }

    std::string folder_;
    std::map<std::string, std::string> copies_;
    std::vector<std::pair<std::string*, std::string>> renamed_;
    int next_ = 0;
};

static bool take_pictures(Document& document, TakenPictures& pictures)
{
    const auto take_all = [&](Elements& elements) {
        return std::all_of(elements.begin(), elements.end(),
                           [&](ElementRecord& e) { return !e.has_picture() || pictures.take(e.source); });
    };
    return std::all_of(document.labels.begin(), document.labels.end(),
                       [&](LabelPosition& label) { return take_all(label.elements); }) &&
           std::all_of(document.parts.begin(), document.parts.end(), take_all) &&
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
    ui_error(GetFocus(), txt::kann_datei_nicht_speichern);
    return false;
}
