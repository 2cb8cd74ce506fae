#include "support/files.h"

#include <cstdio>
#include <new>

#include "support/paths.h"

static bool write_all(HANDLE file, const void* bytes, size_t size)
{
    constexpr size_t largest_piece = 16 << 20;  // servers refuse larger ones
    auto next = static_cast<const char*>(bytes);
    while (size) {
        const DWORD piece = static_cast<DWORD>(std::min(size, largest_piece));
        DWORD written = 0;
        if (!WriteFile(file, next, piece, &written, nullptr) || written != piece)
            return false;
        next += piece;
        size -= piece;
    }
    return true;
}
bool (*file_write)(HANDLE, const void*, size_t) = write_all;

// Somebody may be replacing the file at this moment.
static UniqueHandle open_when_free(const std::string& path)
{
    constexpr int most_attempts = 10, pause_ms = 20;
    for (int attempt = 1;; ++attempt) {
        UniqueHandle file(CreateFileA(path.c_str(), GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                                      OPEN_EXISTING, FILE_FLAG_SEQUENTIAL_SCAN, nullptr));
        if (file || attempt == most_attempts || GetLastError() != ERROR_SHARING_VIOLATION)
            return file;
        Sleep(pause_ms);
    }
}

std::optional<Bytes> read_file(const std::string& path, size_t most_bytes)
{
    const UniqueHandle file = open_when_free(path);
    LARGE_INTEGER size;
    if (!file || !GetFileSizeEx(file.get(), &size) || static_cast<uint64_t>(size.QuadPart) > most_bytes)
        return std::nullopt;

    Bytes bytes;
    try {
        bytes.resize(static_cast<size_t>(size.QuadPart));
    } catch (const std::bad_alloc&) {
        return std::nullopt;
    }
    DWORD read = 0;
    if (!ReadFile(file.get(), bytes.data(), static_cast<DWORD>(bytes.size()), &read, nullptr) || read != bytes.size())
        return std::nullopt;
    return bytes;
}

// A new file beside the target, with a name that no other program or computer uses at this moment. It is short, since
// the path of the target may be as long as the system allows.
static UniqueHandle create_beside(const std::string& path, std::string& beside)
{
    for (unsigned attempt = 0; attempt < 1000; ++attempt) {
        char name[32];
        snprintf(name, sizeof name, "~%lx-%x.neu", GetCurrentProcessId(), attempt);
        beside = path.substr(0, path.find_last_of("\\/") + 1) + name;
        UniqueHandle file(
            CreateFileA(beside.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_NEW, FILE_ATTRIBUTE_NORMAL, nullptr));
        if (file || GetLastError() != ERROR_FILE_EXISTS)
            return file;
    }
    return UniqueHandle();
}

void delete_unfinished_files(const std::string& folder)
{
    for (const FolderEntry& entry : list_folder(folder, "~*-*.neu"))
        DeleteFileA(join_path(folder, entry.name).c_str());
}

FileReplacement::FileReplacement(std::string path) : path_(std::move(path)), file_(create_beside(path_, beside_))
{
    good_ = static_cast<bool>(file_);
}

FileReplacement::~FileReplacement()
{
    if (!file_)
        return;
    file_.reset();
    DeleteFileA(beside_.c_str());
}

bool FileReplacement::write(std::span<const uint8_t> bytes)
{
    good_ = good_ && file_write(file_.get(), bytes.data(), bytes.size());
    return good_;
}

// A file that was reached by its short name keeps the one that the user gave it.
static std::wstring full_name(const std::string& path)
{
    std::wstring name = wide_path(path);
    wchar_t whole[1024];
    const DWORD length =
        path.find('~') == std::string::npos ? 0 : GetLongPathNameW(name.c_str(), whole, std::size(whole));
    return length > 0 && length < std::size(whole) ? whole : name;
}

// Others may be reading the old file at this moment.
static bool replace_when_free(const std::string& path, const std::string& beside)
{
    constexpr int most_attempts = 10, pause_ms = 50;
    const std::wstring target = full_name(path);
    for (int attempt = 1;; ++attempt) {
        if (MoveFileExW(wide_path(beside).c_str(), target.c_str(), MOVEFILE_REPLACE_EXISTING | MOVEFILE_WRITE_THROUGH))
            return true;
        const DWORD error = GetLastError();
        if (attempt == most_attempts || (error != ERROR_ACCESS_DENIED && error != ERROR_SHARING_VIOLATION))
            return false;
        Sleep(pause_ms);
    }
}

bool FileReplacement::commit()
{
    if (!good_ || !FlushFileBuffers(file_.get()))
        return false;
    good_ = false;  // nothing more can be written
    file_.reset();
    if (replace_when_free(path_, beside_))
        return true;
    const DWORD error = GetLastError();
    DeleteFileA(beside_.c_str());
    SetLastError(error);
    return false;
}

bool write_file(const std::string& path, std::span<const uint8_t> bytes)
{
    FileReplacement file(path);
    return file.write(bytes) && file.commit();
}

bool write_file(const std::string& path, std::string_view text)
{
    return write_file(path, std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
}
