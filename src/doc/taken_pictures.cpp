#include "doc/taken_pictures.h"

#include <algorithm>
#include <cstdio>

#include "support/folders.h"
#include "support/paths.h"
#include "support/text.h"

TakenPictures::TakenPictures(const std::string& file) : folder_(file)
{
    if (const size_t dot = folder_.rfind('.'); dot != std::string::npos)
        folder_[dot] = '_';
}

bool TakenPictures::take(std::string& picture)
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

bool TakenPictures::take_all(Elements& elements)
{
    return std::all_of(elements.begin(), elements.end(),
                       [&](ElementRecord& element) { return !element.has_picture() || take(element.source); });
}

void TakenPictures::give_back()
{
    for (auto& [picture, name_before] : renamed_)
        *picture = std::move(name_before);
    for (const auto& [picture, copy] : copies_)
        DeleteFileA(copy.c_str());
}

std::string TakenPictures::free_name(const std::string& extension)
{
    for (;;) {
        char name[16];
        snprintf(name, sizeof name, "i%03d", next_++);
        std::string path = join_path(folder_, name + extension);
        if (!file_exists(path))
            return path;
    }
}
