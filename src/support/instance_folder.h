#pragma once
#include <string>
#include <vector>

#include "support/handles.h"

std::string computer_name();  // of this one; empty when it has none

// A folder below a shared one that belongs to one running program on one computer. A lock file, held open as long as
// the owner runs, lies beside it and tells the others.
class InstanceFolder {
public:
    explicit InstanceFolder(const std::string& shared_folder);  // makes it; path() is empty when that failed
    InstanceFolder(InstanceFolder&&) = default;
    ~InstanceFolder();                                 // an orderly end: deletes the folder with what is left in it
    const std::string& path() const { return path_; }  // with a last backslash
    void leave() { path_.clear(); }                    // for a later run, as after a crash

    // Those that crashed runs of this computer left. Whoever gets one here owns it: move out what is worth saving.
    static std::vector<InstanceFolder> left_behind(const std::string& shared_folder);

private:
    InstanceFolder(std::string path, UniqueHandle lock) : path_(std::move(path)), lock_(std::move(lock)) {}

    std::string path_;
    UniqueHandle lock_;
};
