#include "support/instance_folder.h"

#include <algorithm>
#include <cstdio>

#include "support/paths.h"
#include "support/shared_file.h"

std::string computer_name()
{
    char name[256] = "";
    DWORD size = sizeof name;
    return GetComputerNameA(name, &size) ? name : "";
}

// A folder is called "COMPUTER-1a2b-0", the file beside it has ".lock" behind that.
static std::string computer_prefix() { return computer_name() + "-"; }

// Among what has this prefix: the computer may be called "PC" and another one "PC-2".
static bool is_of_this_computer(const std::string& name)
{
    const std::string prefix = computer_prefix();
    return name.starts_with(prefix) && std::count(name.begin() + prefix.size(), name.end(), '-') == 1;
}

// The lock comes before the folder, so that there is no moment in which the folder looks left behind.
InstanceFolder::InstanceFolder(const std::string& shared_folder)
{
    create_folders(shared_folder);
    for (unsigned attempt = 0; attempt < 1000; ++attempt) {
        char number[32];
        snprintf(number, sizeof number, "%lx-%x", GetCurrentProcessId(), attempt);
        const std::string folder = join_path(shared_folder, computer_prefix() + number);
        if (folder_exists(folder))
            continue;
        lock_ = open_lock_file(folder + ".lock", CREATE_NEW);
        if (lock_ && CreateDirectoryA(folder.c_str(), nullptr)) {
            path_ = with_backslash(folder);
            return;
        }
    }
}

InstanceFolder::~InstanceFolder()
{
    if (lock_ && !path_.empty())
        delete_folder(path_);
}

std::vector<InstanceFolder> InstanceFolder::left_behind(const std::string& shared_folder)
{
    std::vector<InstanceFolder> found;
    for (const FolderEntry& entry : list_folder(shared_folder, computer_prefix() + "*")) {
        if (!entry.is_folder || !is_of_this_computer(entry.name))
            continue;
        const std::string folder = join_path(shared_folder, entry.name);
        if (UniqueHandle lock = open_lock_file(folder + ".lock", OPEN_ALWAYS))
            found.push_back(InstanceFolder(with_backslash(folder), std::move(lock)));
    }
    return found;
}
