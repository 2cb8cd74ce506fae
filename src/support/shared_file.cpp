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

std::optional<Bytes> read_shared_file(const std::string& path) { return file_exists(path) ? read_file(path) : Bytes(); }
