#include "setup/install_log.h"

#include <algorithm>

#include "support/settings.h"
#include "support/text.h"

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

InstallLog::InstallLog(std::string path) : path_(std::move(path))
{
    for (Section* section : {&folders_, &files_, &new_folders_})
        for (const std::string& entry : entries(path_, section->name))
            section->entries.insert(upper(entry));
}

void InstallLog::Section::add(const std::string& entry, const std::string& log)
{
    if (!entries.insert(upper(entry)).second)
        return;
    const auto count = static_cast<int>(entries.size());
    ini_write(name, "Anzahl", count, log);
    ini_write(name, std::to_string(count), entry, log);
}

std::vector<std::string> logged_folders(const std::string& log) { return entries(log, "Dir"); }
std::vector<std::string> logged_files(const std::string& log) { return entries(log, "Datei"); }
std::vector<std::string> logged_new_folders(const std::string& log) { return entries(log, "Rechte"); }
