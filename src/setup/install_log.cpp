#include "setup/install_log.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>

#include "doc/label_file_kinds.h"
#include "support/file_stamp.h"
#include "support/files.h"
#include "support/paths.h"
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
            section->add(entry);
}

void InstallLog::Section::add(const std::string& entry)
{
    if (known.insert(upper(entry)).second)
        entries.push_back(entry);
}

void InstallLog::add_folder(const std::string& folder)
{
    folders_.add(folder);
    if (list_folder(folder).empty())
        new_folders_.add(folder);
}

static uint64_t time_written(const std::string& path) { return read_file_stamp(path).value_or(FileStamp()).written; }

void InstallLog::forget_changed_templates()
{
    const bool was_completed = !ini_read("Update", "Version", "", path_).empty();  // else older than its files
    const std::string since = ini_read("Update", "Stand", std::to_string(time_written(path_)), path_);
    const uint64_t installed = strtoull(since.c_str(), nullptr, 10);
    const auto is_changed = [&](const std::string& file) {
        return is_label_file(file) && time_written(file) > installed;
    };
    if (was_completed && std::erase_if(files_.entries, is_changed) > 0)
        save();
}

// The files lie perhaps on a server whose clock goes otherwise, so the newest one tells the time.
void InstallLog::complete(const std::string& version)
{
    uint64_t newest = 0;
    for (const std::string& file : files_.entries)
        newest = std::max(newest, time_written(file));
    ini_write("Anzahl", "Files", static_cast<int>(files_.entries.size()), path_);
    ini_write("Update", "Stand", std::to_string(newest), path_);
    ini_write("Update", "Version", version, path_);
}

bool InstallLog::has_file(const std::string& file) const
{
    return std::ranges::any_of(files_.entries,
                               [&](const std::string& entry) { return equal_ignoring_case(entry, file); });
}

bool InstallLog::save() const
{
    const Section* const sections[] = {&folders_, &files_, &new_folders_};
    const Bytes before = read_file(path_).value_or(Bytes());
    std::istringstream lines(std::string(before.begin(), before.end()));
    std::string text;
    bool is_kept = true;  // the settings beside the lists
    for (std::string line; std::getline(lines, line);) {
        if (line.starts_with('['))
            is_kept = std::ranges::none_of(
                sections, [&](const Section* section) { return line.starts_with(fill_in("[%s]", {section->name})); });
        if (is_kept)
            text += line + "\n";
    }
    for (const Section* section : sections) {
        text += fill_in("[%s]\r\nAnzahl=%d\r\n", {section->name, std::to_string(section->entries.size())});
        for (size_t i = 0; i < section->entries.size(); ++i)
            text += std::to_string(i + 1) + "=" + section->entries[i] + "\r\n";
    }
    return write_file(path_, text);
}

std::vector<std::string> logged_folders(const std::string& log) { return entries(log, "Dir"); }
std::vector<std::string> logged_files(const std::string& log) { return entries(log, "Datei"); }
std::vector<std::string> logged_new_folders(const std::string& log) { return entries(log, "Rechte"); }
