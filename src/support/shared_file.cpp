#include "support/shared_file.h"

#include "support/files.h"
#include "support/paths.h"

UniqueHandle open_lock_file(const std::string& path, DWORD disposition)
{
    return UniqueHandle(CreateFileA(path.c_str(), GENERIC_READ | GENERIC_WRITE | DELETE, 0, nullptr, disposition,
                                    FILE_ATTRIBUTE_NORMAL | FILE_FLAG_DELETE_ON_CLOSE, nullptr));
}

// A turn takes a moment. Who still has to wait after seconds goes on: it is read anew anyway.
FileTurn::FileTurn(const std::string& path)
{
    constexpr int most_attempts = 150, pause_ms = 20;
    for (int attempt = 0; attempt < most_attempts; ++attempt) {
        lock_ = open_lock_file(path + ".lock", OPEN_ALWAYS);
        const DWORD error = GetLastError();
        const bool is_taken = error == ERROR_SHARING_VIOLATION || error == ERROR_ACCESS_DENIED;  // denied: just going
        if (lock_ || !is_taken)
            return;
        Sleep(pause_ms);
    }
}

std::optional<Bytes> read_shared_file(const std::string& path) { return file_exists(path) ? read_file(path) : Bytes(); }
