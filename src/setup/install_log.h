#pragma once
#include <string>
#include <vector>

// The settings file that tells the uninstaller what the installer made: "[Dir]" its folders and "[Datei]" its files,
// each numbered from 1 in the order made, with "Anzahl" as the last number.
class InstallLog {
public:
    explicit InstallLog(std::string path) : path_(std::move(path)) {}  // begins anew with the first entry

    void add_folder(const std::string& folder) { add("Dir", folder, folder_count_); }
    void add_file(const std::string& file) { add("Datei", file, file_count_); }
    int file_count() const { return file_count_; }
    const std::string& path() const { return path_; }

private:
    void add(const char* section, const std::string& entry, int& count);

    std::string path_;
    int folder_count_ = 0, file_count_ = 0;
};

std::vector<std::string> logged_folders(const std::string& log);
std::vector<std::string> logged_files(const std::string& log);
