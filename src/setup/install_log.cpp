#include "setup/install_log.h"

#include <algorithm>
#include <sstream>

#include "doc/label_file_kinds.h"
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

static FILETIME time_written(const std::string& path)
{
    const std::vector<FolderEntry> found = list_folder(app_get_folder(path), app_get_file_name(path));
    return found.empty() ? FILETIME() : found[0].written;
}

void InstallLog::forget_changed_templates()
{
    const FILETIME installed = time_written(path_);
    const bool was_completed = !ini_read("Update", "Version", "", path_).empty();  // else older than its files
    const auto is_changed = [&](const std::string& file) {
        const FILETIME written = is_label_file(file) ? time_written(file) : FILETIME();
        return CompareFileTime(&written, &installed) > 0;
    };
    if (was_completed && std::erase_if(files_.entries, is_changed) > 0)
        save();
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
