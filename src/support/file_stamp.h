#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>

// What is kept of a file in memory counts as long as its stamp stays the same.
struct FileStamp {
    uint64_t written = 0, size = 0;
    bool operator==(const FileStamp&) const = default;
};
std::optional<FileStamp> read_file_stamp(const std::string& path);  // nothing when there is no such file

size_t hash_of_contents(std::span<const uint8_t> file);
