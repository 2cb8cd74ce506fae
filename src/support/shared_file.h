#pragma once
#include <optional>
#include <string>

#include "support/bytes.h"
#include "support/handles.h"

// Files in the program folder that all workstations change: formats, catalogues, adjustments. Whoever changes one takes
// his turn, reads the file as it is now and writes it as a whole.

// While it lives, the programs of others wait before they read the file for a change.
class FileTurn {
public:
    explicit FileTurn(const std::string& path);
    explicit operator bool() const { return static_cast<bool>(lock_); }  // false: somebody else has not finished

private:
    UniqueHandle lock_;
};

// Empty when there is no such file yet. Nothing when it cannot be read: then it must not be written either.
std::optional<Bytes> read_shared_file(const std::string& path);

// Opens a file that nobody else can open while the handle lives. It is gone afterwards, also when its owner crashes.
UniqueHandle open_lock_file(const std::string& path, DWORD disposition);
