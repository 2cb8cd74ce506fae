#pragma once
#include <set>
#include <string>
#include <vector>

// The settings file that tells the uninstaller what the installer made: "[Dir]" its folders and "[Datei]" its files,
// each numbered from 1 in the order made, with "Anzahl" as the last number. "[Rechte]" names the folders in which
// nothing was before: there users may write. A later installation into the same program folder goes on with its log.
class InstallLog {
public:
    explicit InstallLog(std::string path);

    // Before it is made: an installation may be cut off at any moment and is removed all the same.
    void add_folder(const std::string& folder);
    void add_file(const std::string& file) { files_.add(file); }
    void forget_changed_templates();  // saved since the installation, they are the user's own
    bool has_file(const std::string& file) const;
    bool save() const;
    void complete(const std::string& version);  // all is made
    const std::string& path() const { return path_; }

private:
    struct Section {
        const char* name;
        std::vector<std::string> entries = {};
        std::set<std::string> known = {};  // in capitals
        void add(const std::string& entry);
    };

    std::string path_;
    Section folders_ = {"Dir"}, files_ = {"Datei"}, new_folders_ = {"Rechte"};
};

std::vector<std::string> logged_folders(const std::string& log);
std::vector<std::string> logged_files(const std::string& log);
std::vector<std::string> logged_new_folders(const std::string& log);
