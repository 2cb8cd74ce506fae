#include "support/shared_file.h"

#include <map>

#include "support/files.h"
#include "support/path_root.h"
#include "support/paths.h"

UniqueHandle open_lock_file(const std::string& path, DWORD disposition)
{
    return UniqueHandle(CreateFileA(path.c_str(), GENERIC_READ | GENERIC_WRITE | DELETE, 0, nullptr, disposition,
                                    FILE_ATTRIBUTE_NORMAL | FILE_FLAG_DELETE_ON_CLOSE, nullptr));
}

// Its path may be as long as that of the file.
static std::string lock_of(const std::string& path)
{
    constexpr std::string_view extension = ".lock";
    return path.substr(0, MAX_PATH - 1 - extension.size()) + std::string(extension);
}

constexpr int pause_ms = 20;

static void wait_some_seconds(const std::string&, const std::function<bool()>& is_over)
{
    for (int patience = 250; patience > 0 && !is_over(); --patience)
        Sleep(pause_ms);
}
void (*wait_for_turn)(const std::string&, const std::function<bool()>&) = wait_some_seconds;

FileTurn::FileTurn(const std::string& path)
{
    int refusals = 0;
    wait_for_turn(path, [&] {
        constexpr int most_refusals = 15;  // the system also refuses a lock that is just going
        lock_ = open_lock_file(lock_of(path), OPEN_ALWAYS);
        const DWORD error = lock_ ? ERROR_SUCCESS : GetLastError();
        refusals = error == ERROR_ACCESS_DENIED ? refusals + 1 : 0;
        return error != ERROR_SHARING_VIOLATION && (refusals == 0 || refusals == most_refusals);
    });
}

bool somebody_has_turn(const std::string& path)
{
    const UniqueHandle lock(CreateFileA(lock_of(path).c_str(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr));
    return !lock && GetLastError() == ERROR_SHARING_VIOLATION;
}

std::optional<Bytes> read_shared_file(const std::string& path)
{
    SetLastError(ERROR_SUCCESS);
    std::optional<Bytes> file = read_file(path);
    const DWORD error = file ? ERROR_SUCCESS : GetLastError();
    const bool is_missing = error == ERROR_FILE_NOT_FOUND || error == ERROR_PATH_NOT_FOUND;
    return is_missing && is_within_reach(path) ? Bytes() : file;  // a drive that is gone has lost no file
}

Bytes last_seen_file(const std::string& path)
{
    static std::map<std::string, Bytes> seen;
    std::optional<Bytes> file = read_shared_file(path);
    if (file && (!file->empty() || folder_exists(app_get_folder(path))))  // nor has a folder that is gone
        seen[path] = std::move(*file);
    return seen[path];
}
