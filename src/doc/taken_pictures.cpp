#include "doc/taken_pictures.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <optional>
#include <set>
#include <utility>

#include "kits/imaging/picture_file.h"
#include "strings_main.h"
#include "support/clock.h"
#include "support/copy_file.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/handles.h"
#include "support/path_root.h"
#include "support/paths.h"
#include "support/text.h"
#include "ui/file_errors.h"
#include "ui/long_work.h"

// "Karte_ds" and what is in it go with "Karte.ds".
static bool lies_beside_another_label(const std::string& picture, const std::string& own_folder)
{
    for (std::string folder = app_get_folder(picture); folder.find('\\') != std::string::npos;
         folder = app_get_folder(folder)) {
        if (equal_ignoring_case(folder, own_folder))
            return false;
        if (doc_is_folder_beside(folder))
            return true;
    }
    return false;
}

// Where the document is opened next, perhaps by a colleague. Templates are there as well.
static bool will_be_out_of_reach(const std::string& picture, const std::string& document)
{
    return !equal_ignoring_case(path_root(picture), path_root(document)) && !lies_in(picture, folders.templates) &&
           (lies_on_medium(picture) || lies_on_medium(document) ||
            (lies_on_server(document) && !lies_on_server(picture)));
}

// The short names by which the program knows such files are others on each computer.
static bool has_other_letters(const std::string& picture)
{
    WIN32_FIND_DATAW found = {};
    const UniqueFind find(FindFirstFileW(wide_path(picture).c_str(), &found));
    return wide_path(from_wide(found.cFileName)) != found.cFileName;
}

// What a file that is being written takes along
class TakenPictures {
public:
    explicit TakenPictures(std::string file) : file_(std::move(file)) {}

    Outcome take_all(const std::vector<NamedFile>& files)  // all others stay where they are
    {
        const bool all = std::ranges::all_of(files, [&](const NamedFile& file) { return take(file); });
        const bool cancelled = copying_ && copying_->cancelled();
        copying_.reset();
        return all ? Outcome::done : cancelled ? Outcome::cancelled : Outcome::failed;
    }
    void give_back()  // the file was not written: the names and the folder are as before
    {
        for (auto& [picture, name_before] : renamed_)
            *picture = std::move(name_before);
        for (const auto& [picture, copy] : copies_)
            DeleteFileA(copy.c_str());
        RemoveDirectoryA(doc_folder_beside(file_).c_str());  // unless it holds something
    }

private:
    bool may_stay(const std::string& picture) const
    {
        if (app_get_file_name(picture).starts_with(temporary_picture) || will_be_out_of_reach(picture, file_) ||
            has_other_letters(picture) || lies_beside_another_label(picture, doc_folder_beside(file_)))
            return false;
        const std::string shown = doc_find_file(picture, file_);
        return equal_ignoring_case(shown, picture) || read_file(shown) == read_file(picture);
    }

    bool take(const NamedFile& file)
    {
        std::string& path = *file.path;
        if (staying_.contains(path))
            return true;
        std::string& copy = copies_[path];
        if (copy.empty()) {
            const bool is_there = file_exists(path), is_in_memory = file.picture && *file.picture;
            if (is_there ? may_stay(path) : !is_in_memory) {  // one that was lost before keeps its name
                staying_.insert(path);
                return true;
            }
            if (!copying_)  // forty photos may take a minute on their way to a server
                copying_.emplace(GetFocus(), txt::kopiere_datei);
            if (!copying_->go_on())
                return false;
            const PictureForm form = form_to_keep(path);
            const std::string target = free_name(is_there ? file_extension(path) : form.extension);
            if (target.size() >= MAX_PATH || !create_folders(app_get_folder(target)))
                return false;
            if (is_there ? !copy_file(path, target)
                         : save_picture_file(target, *file.picture, form.kind, file.picture->bits_per_pixel(),
                                             form.quality) != PictureError::none)
                return false;
            copy = target;
        }
        renamed_.emplace_back(&path, std::exchange(path, copy));
        return true;
    }

    // Labels of the same name, each with its pictures, may be moved into one folder one day: none must take the place
    // of another one.
    std::string free_name(const std::string& extension)
    {
        const SYSTEMTIME now = local_time();
        for (;;) {
            char name[64];
            snprintf(name, sizeof name, "i%04d%02d%02d%02d%02d%02d%03d", now.wYear, now.wMonth, now.wDay, now.wHour,
                     now.wMinute, now.wSecond, next_++);
            std::string path = join_path(doc_folder_beside(file_), name + extension);
            if (!file_exists(path))
                return path;
        }
    }

    std::string file_;
    std::set<std::string> staying_;
    std::map<std::string, std::string> copies_;
    std::vector<std::pair<std::string*, std::string>> renamed_;
    std::optional<LongWork> copying_;
    int next_ = 0;
};

Outcome doc_write_with_pictures(const std::string& path, const std::vector<NamedFile>& files,
                                const std::function<Bytes()>& build)
{
    TakenPictures pictures(path);
    Outcome outcome = pictures.take_all(files);
    if (outcome == Outcome::done && !write_file(path, build()))
        outcome = Outcome::failed;
    if (outcome != Outcome::done)
        pictures.give_back();
    return outcome;
}

bool doc_is_done_or_tell(HWND owner, const std::string& path, Outcome outcome)
{
    if (outcome == Outcome::failed)
        ui_tell_save_error(owner, path);
    return outcome == Outcome::done;
}

void doc_write_lost_pictures(std::vector<NamedFile> files)
{
    std::erase_if(files, [](const NamedFile& file) { return file_exists(*file.path); });
    TakenPictures(join_path(folders.temp, "0.ds")).take_all(files);
}
