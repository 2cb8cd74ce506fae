#include "doc/recent_files.h"

#include <algorithm>

#include "support/settings.h"
#include "support/text.h"

static constexpr const char* section = "LoadFile";

std::array<std::string, max_recent_files> doc_recent_files()
{
    std::array<std::string, max_recent_files> files;
    for (int i = 0; i < max_recent_files; ++i)
        files[i] = ini_read(section, std::to_string(i + 1));
    return files;
}

void doc_add_recent_file(const std::string& path)
{
    auto files = doc_recent_files();
    auto place = std::find_if(files.begin(), files.end(),
                              [&](const std::string& file) { return equal_ignoring_case(file, path); });
    if (place == files.begin())
        return;
    if (place == files.end())
        --place;  // the oldest makes room
    std::move_backward(files.begin(), place, place + 1);
    files.front() = path;
    for (int i = 0; i < max_recent_files; ++i)
        ini_write(section, std::to_string(i + 1), files[i]);
}
