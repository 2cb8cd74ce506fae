#include "support/files.h"

#include <cstdio>
#include <mutex>
#include <new>
#include <set>
#include <sstream>

#include "support/folders.h"
#include "support/paths.h"
#include "support/servers.h"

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
    if (is_unknown_server(path)) {
        SetLastError(ERROR_BAD_NETPATH);  // it is not asked, and has lost no file
        return UniqueHandle();
    }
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

constexpr const char* written_places = "0#places";

// The next start looks there if this program is cut off.
static void note_place(const std::string& folder)
{
    static std::mutex lock;
    static std::set<std::string> noted;
    const std::lock_guard guard(lock);
    if (folders.temp.empty() || folder == folders.temp || !noted.insert(folders.temp + folder).second)
        return;
    char files[32];
    snprintf(files, sizeof files, "~%lx-*.neu\n", GetCurrentProcessId());
    const std::string line = folder + files;
    const UniqueHandle list(CreateFileA((folders.temp + written_places).c_str(), FILE_APPEND_DATA, FILE_SHARE_READ,
                                        nullptr, OPEN_ALWAYS, FILE_ATTRIBUTE_NORMAL, nullptr));
    DWORD written = 0;
    WriteFile(list.get(), line.data(), static_cast<DWORD>(line.size()), &written, nullptr);
}

// A new file beside the target, with a name that no other program or computer uses at this moment. It is short, since
// the path of the target may be as long as the system allows.
static UniqueHandle create_beside(const std::string& path, std::string& beside)
{
    const std::string folder = path.substr(0, path.find_last_of("\\/") + 1);
    note_place(folder);
    for (unsigned attempt = 0; attempt < 1000; ++attempt) {
        char name[32];
        snprintf(name, sizeof name, "~%lx-%x.neu", GetCurrentProcessId(), attempt);
        beside = folder + name;
        UniqueHandle file(
            CreateFileA(beside.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_NEW, FILE_ATTRIBUTE_NORMAL, nullptr));
        if (file || GetLastError() != ERROR_FILE_EXISTS)
            return file;
    }
    return UniqueHandle();
}

static void delete_files(const std::string& folder, const std::string& pattern)
{
    for (const FolderEntry& entry : list_folder(folder, pattern))
        DeleteFileA(join_path(folder, entry.name).c_str());
}

void delete_unfinished_files(const std::string& folder) { delete_files(folder, "~*-*.neu"); }

void delete_unfinished_files_of(const std::string& temp_folder)
{
    const Bytes list = read_file(join_path(temp_folder, written_places)).value_or(Bytes());
    std::istringstream places(std::string(list.begin(), list.end()));
    for (std::string place; std::getline(places, place);)
        if (app_get_file_name(place).starts_with('~'))
            delete_files(app_get_folder(place), app_get_file_name(place));
}

FileReplacement::FileReplacement(std::string path) : path_(std::move(path)), file_(create_beside(path_, beside_))
{
    good_ = file_ && path_.size() < MAX_PATH;  // not every system refuses a name by which no file can be opened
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

// Others may be reading the old file at this moment. One that is write-protected stays: not every system sees to that.
static bool replace_when_free(const std::string& path, const std::string& beside)
{
    constexpr int most_attempts = 10, pause_ms = 50;
    const std::wstring target = full_name(path);
    const DWORD attributes = GetFileAttributesW(target.c_str());
    if (attributes != INVALID_FILE_ATTRIBUTES && attributes & FILE_ATTRIBUTE_READONLY) {
        SetLastError(ERROR_ACCESS_DENIED);
        return false;
    }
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
