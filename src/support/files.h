#pragma once
#include <windows.h>

#include <optional>
#include <span>
#include <string>

#include "support/bytes.h"
#include "support/handles.h"

constexpr size_t usual_file_limit = 256u << 20;

// The whole file; nothing when it is missing, cannot be read or is larger than the limit.
std::optional<Bytes> read_file(const std::string& path, size_t most_bytes = usual_file_limit);

// Replaces a file as a whole. When anything fails the old file stays as it was and the result is false: tell the user.
bool write_file(const std::string& path, std::span<const uint8_t> bytes);
bool write_file(const std::string& path, std::string_view text);

// The same for what is too large for memory: writes beside the target; only commit() replaces the old file.
class FileReplacement {
public:
    explicit FileReplacement(std::string path);
    ~FileReplacement();
    FileReplacement(const FileReplacement&) = delete;
    FileReplacement& operator=(const FileReplacement&) = delete;

    bool write(std::span<const uint8_t> bytes);
    bool commit();  // false when this or any write before failed

private:
    std::string path_, beside_;
    UniqueHandle file_;
    bool good_;
};

// What was being written when a program was cut off: in a folder, or wherever the one wrote that had these temporary
// files
void delete_unfinished_files(const std::string& folder);
void delete_unfinished_files_of(const std::string& temp_folder);

// All bytes written to files go through here, so that a test can let writing fail.
extern bool (*file_write)(HANDLE file, const void* bytes, size_t size);
