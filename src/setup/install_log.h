#pragma once
#include <set>
#include <string>
#include <vector>

// The settings file that tells the uninstaller what the installer made: "[Dir]" its folders and "[Datei]" its files,
// each numbered from 1 in the order made, with "Anzahl" as the last number. "[Rechte]" names the folders that were not
// there before: in them users may write. A later installation into the same program folder goes on with its log.
class InstallLog {
public:
    explicit InstallLog(std::string path);

    void add_folder(const std::string& folder) { folders_.add(folder, path_); }
    void add_file(const std::string& file) { files_.add(file, path_); }
    void add_new_folder(const std::string& folder) { new_folders_.add(folder, path_); }
    int file_count() const { return static_cast<int>(files_.entries.size()); }
    const std::string& path() const { return path_; }

private:
    struct Section {
        const char* name;
        std::set<std::string> entries = {};
        void add(const std::string& entry, const std::string& log);
    };

    std::string path_;
    Section folders_ = {"Dir"}, files_ = {"Datei"}, new_folders_ = {"Rechte"};
};

std::vector<std::string> logged_folders(const std::string& log);
std::vector<std::string> logged_files(const std::string& log);
std::vector<std::string> logged_new_folders(const std::string& log);
