#include "support/shared_file.h"

#include "support/files.h"

UniqueHandle open_lock_file(const std::string& path, DWORD disposition)
{
    return UniqueHandle(CreateFileA(path.c_str(), GENERIC_READ | GENERIC_WRITE | DELETE, 0, nullptr, disposition,
                                    FILE_ATTRIBUTE_NORMAL | FILE_FLAG_DELETE_ON_CLOSE, nullptr));
}

// A turn takes a moment. Who still has to wait after seconds goes on: it is read anew anyway.
FileTurn::FileTurn(const std::string& path)
{
    constexpr int pause_ms = 20;
    for (int patience = 150; patience > 0;) {
        lock_ = open_lock_file(path + ".lock", OPEN_ALWAYS);
        if (lock_)
            return;
        const DWORD error = GetLastError();
        if (error == ERROR_SHARING_VIOLATION)
            patience -= 1;
        else if (error == ERROR_ACCESS_DENIED)  // the lock is just going, or nobody may write here
            patience -= 15;
        else
            return;
        Sleep(pause_ms);
    }
}

// A file server that does not answer is no sign of a missing file.
static bool is_missing(const std::string& path)
{
    if (GetFileAttributesA(path.c_str()) != INVALID_FILE_ATTRIBUTES)
        return false;
    const DWORD error = GetLastError();
    return error == ERROR_FILE_NOT_FOUND || error == ERROR_PATH_NOT_FOUND;
}

std::optional<Bytes> read_shared_file(const std::string& path) { return is_missing(path) ? Bytes() : read_file(path); }
