#include "setup/install_log.h"

#include <algorithm>

#include "support/settings.h"

void InstallLog::add(const char* section, const std::string& entry, int& count)
{
    ++count;
    ini_write(section, "Anzahl", count, path_);
    ini_write(section, std::to_string(count), entry, path_);
}

static std::vector<std::string> entries(const std::string& log, const char* section)
{
    constexpr int most_entries = 100000;  // the file may be damaged
    const int count = std::min(ini_read_int(section, "Anzahl", 0, log), most_entries);
    std::vector<std::string> found;
    for (int number = 1; number <= count; ++number)
        if (std::string entry = ini_read(section, std::to_string(number), "", log); entry.size() > 2)
            found.push_back(std::move(entry));
    return found;
}

std::vector<std::string> logged_folders(const std::string& log) { return entries(log, "Dir"); }
std::vector<std::string> logged_files(const std::string& log) { return entries(log, "Datei"); }
