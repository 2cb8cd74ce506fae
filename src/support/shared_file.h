#pragma once
#include <functional>
#include <optional>
#include <string>

#include "support/bytes.h"
#include "support/handles.h"

// Files that several users change: formats, catalogues, adjustments, tables, labels. Whoever changes one takes his
// turn, reads the file as it is now, whatever he has seen of it before, and writes it as a whole.

// While it lives, the programs of others wait before they read the file for a change. Without it nothing may be
// written: nobody may change files there, or the user did not want to wait for the one who is writing. Tell him so.
class FileTurn {
public:
    explicit FileTurn(const std::string& path);
    explicit operator bool() const { return static_cast<bool>(lock_); }

private:
    UniqueHandle lock_;
};
bool somebody_has_turn(const std::string& path);

// Asks again and again until the waiting is over or the user ends it. At first it is patient for some seconds; the
// program puts there what shows the user how it waits.
extern void (*wait_for_turn)(const std::string& path, const std::function<bool()>& is_over);

// Empty when there is no such file yet. Nothing when it cannot be read: then it must not be written either.
std::optional<Bytes> read_shared_file(const std::string& path);

// For what is only looked up: as this program has seen it last while its folder cannot be reached. Empty when there is
// no such file or it was never seen.
Bytes last_seen_file(const std::string& path);

// Opens a file that nobody else can open while the handle lives. It is gone afterwards, also when its owner crashes.
UniqueHandle open_lock_file(const std::string& path, DWORD disposition);
