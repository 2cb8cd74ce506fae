#include "support/paths.h"

#include <shlobj.h>

#include <algorithm>

#include "strings_main.h"
#include "support/handles.h"
#include "support/message.h"
#include "support/servers.h"
#include "support/shown_path.h"
#include "support/text.h"

std::string app_get_file_name(std::string_view path) { return std::string(path.substr(path.rfind('\\') + 1)); }
std::string app_get_folder(std::string_view path) { return std::string(path.substr(0, path.rfind('\\'))); }

// Where the extension begins: the last dot of the file name, not one of a folder; the end when there is none.
static size_t extension_start(std::string_view path)
{
    const size_t dot = path.rfind('.');
    const size_t name = path.rfind('\\') + 1;
    return dot == std::string_view::npos || dot < name ? path.size() : dot;
}

std::string app_set_extension(std::string_view path, std::string_view extension)
{
    return std::string(path.substr(0, extension_start(path))) + std::string(extension);
}

std::string with_extension(std::string path, std::string_view extension)
{
    if (!has_extension(path, extension))
        path += extension;
    return path;
}

// Short names have but three letters of it, such as ".ACC".
static std::string whole_extension(std::string_view path)
{
    const std::string_view extension = path.substr(extension_start(path));
    const bool may_be_short = extension.size() == 4 && path.find('~', path.rfind('\\') + 1) != std::string_view::npos;
    if (!may_be_short)
        return std::string(extension);
    const std::string name = shown_path(std::string(path));
    return name.substr(extension_start(name));
}

std::string file_extension(std::string_view path) { return lower(whole_extension(path)); }
std::string file_stem(std::string_view path) { return app_get_file_name(path.substr(0, extension_start(path))); }

bool has_extension(std::string_view path, std::string_view extension)
{
    return equal_ignoring_case(whole_extension(path), extension);
}

std::string with_backslash(std::string folder)
{
    if (!folder.empty() && folder.back() != '\\')
        folder += '\\';
    return folder;
}

std::string join_path(std::string folder, std::string_view name)
{
    return with_backslash(std::move(folder)) + std::string(name);
}

bool lies_in(std::string_view path, std::string_view folder)
{
    return equal_ignoring_case(path.substr(0, folder.size()), folder);
}

std::string in_backslashes(std::string path)
{
    std::replace(path.begin(), path.end(), '/', '\\');
    return path;
}

std::string without_same_folder(std::string path)
{
    for (size_t at; (at = path.find(same_folder)) != std::string::npos;)
        path.erase(at, same_folder.size() - 1);
    return path;
}

bool is_absolute_path(std::string_view path)
{
    return path.starts_with("\\\\") || (path.size() > 2 && path.substr(1, 2) == ":\\");
}

bool is_plain_file_name(std::string_view name)
{
    const bool has_forbidden = std::any_of(name.begin(), name.end(), [](char letter) {
        return static_cast<unsigned char>(letter) < ' ' || forbidden_in_file_names.find(letter) != std::string::npos;
    });
    if (name.empty() || name.size() > 200 || has_forbidden || name.back() == '.' || name.back() == ' ')
        return false;

    const std::string stem = upper(trimmed(name.substr(0, name.find('.'))));  // "NUL .txt" is one, too
    for (const char* device : {"CON", "PRN", "AUX", "NUL", "CONIN$", "CONOUT$", "CLOCK$"})
        if (stem == device)
            return false;
    const bool is_port = stem.size() == 4 && (stem.starts_with("COM") || stem.starts_with("LPT"));
    return !is_port || std::string_view("0123456789¹²³").find(stem[3]) == std::string_view::npos;
}

// ---- Names with other letters

std::wstring wide_path(const std::string& path)
{
    std::wstring wide(path.size(), L'\0');
    wide.resize(MultiByteToWideChar(CP_ACP, 0, path.data(), static_cast<int>(path.size()), wide.data(),
                                    static_cast<int>(wide.size())));
    return wide;
}

static bool can_be_told(const std::wstring& name) { return wide_path(from_wide(name)) == name; }

static std::string told_name(const WIN32_FIND_DATAW& found)
{
    return from_wide(can_be_told(found.cFileName) || !*found.cAlternateFileName ? found.cFileName
                                                                                : found.cAlternateFileName);
}

std::string take_path(const std::wstring& path)
{
    std::string taken;
    for (size_t start = 0, end; start < path.size(); start = end + 1) {
        end = std::min(path.find(L'\\', start), path.size());
        std::wstring name = path.substr(start, end - start);
        if (!can_be_told(name)) {
            WIN32_FIND_DATAW found = {};
            const UniqueFind find(FindFirstFileW(path.substr(0, end).c_str(), &found));
            name = found.cAlternateFileName;
            if (name.empty())
                return "";
        }
        taken += from_wide(name) + (end < path.size() ? "\\" : "");
    }
    trust_server(taken);
    return taken;
}

std::string take_chosen_path(HWND owner, const std::wstring& path)
{
    const std::string taken = take_path(path);
    if (taken.empty() && !path.empty())
        ui_message(owner, to_wide(ui_string(txt::name_hat_andere_zeichen)) + L"\n\n" + path);
    return taken;
}

std::string program_path()
{
    wchar_t path[1024] = L"";
    GetModuleFileNameW(nullptr, path, std::size(path));
    return take_path(path);
}

std::string known_folder(int kind)
{
    wchar_t path[MAX_PATH] = L"";
    SHGetFolderPathW(nullptr, kind | CSIDL_FLAG_CREATE, nullptr, SHGFP_TYPE_CURRENT, path);
    return take_path(path);
}

// ---- Files and folders

static bool has_kind(const std::string& path, bool folder)
{
    const DWORD attributes = is_unknown_server(path) ? INVALID_FILE_ATTRIBUTES : GetFileAttributesA(path.c_str());
    return attributes != INVALID_FILE_ATTRIBUTES && folder == ((attributes & FILE_ATTRIBUTE_DIRECTORY) != 0);
}

bool file_exists(const std::string& path) { return has_kind(path, false); }
bool folder_exists(const std::string& path) { return has_kind(path, true); }

bool create_folders(const std::string& path)
{
    if (path.empty() || folder_exists(path))
        return !path.empty();
    std::string folder = path;
    while (folder.ends_with('\\'))
        folder.pop_back();
    const std::string above = app_get_folder(folder);
    if (!CreateDirectoryA(folder.c_str(), nullptr) && GetLastError() == ERROR_PATH_NOT_FOUND &&
        above.size() < folder.size() && create_folders(above))
        CreateDirectoryA(folder.c_str(), nullptr);
    return folder_exists(folder);  // perhaps another program has just made it
}

std::vector<FolderEntry> list_folder(const std::string& folder, const std::string& pattern)
{
    std::vector<FolderEntry> entries;
    if (is_unknown_server(folder))
        return entries;
    WIN32_FIND_DATAW found;
    const UniqueFind find(FindFirstFileW(wide_path(join_path(folder, pattern)).c_str(), &found));
    for (BOOL more = find.get() != INVALID_HANDLE_VALUE; more; more = FindNextFileW(find.get(), &found)) {
        const std::string name = told_name(found);
        if (name != "." && name != "..")
            entries.push_back({name, (found.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY) != 0,
                               uint64_t{found.nFileSizeHigh} << 32 | found.nFileSizeLow, found.ftLastWriteTime});
    }
    std::sort(entries.begin(), entries.end(),
              [](const FolderEntry& a, const FolderEntry& b) { return compare_ignoring_case(a.name, b.name) < 0; });
    return entries;
}

bool delete_folder(const std::string& path)
{
    const DWORD attributes = GetFileAttributesA(path.c_str());
    if (path.empty() || attributes == INVALID_FILE_ATTRIBUTES)
        return !path.empty();
    const bool is_link = attributes & FILE_ATTRIBUTE_REPARSE_POINT;  // what lies behind it is not ours
    for (const FolderEntry& entry : is_link ? std::vector<FolderEntry>() : list_folder(path)) {
        const std::string inner = join_path(path, entry.name);
        if (entry.is_folder)
            delete_folder(inner);
        else
            DeleteFileA(inner.c_str());
    }
    return RemoveDirectoryA(path.c_str());
}

static UINT system_drive_type(const std::string& root) { return GetDriveTypeA(root.c_str()); }
UINT (*drive_type)(const std::string&) = system_drive_type;

static std::optional<uint64_t> system_free_bytes(const std::string& root)
{
    ULARGE_INTEGER free;
    if (!GetDiskFreeSpaceExA(root.c_str(), &free, nullptr, nullptr))
        return std::nullopt;
    return free.QuadPart;
}
std::optional<uint64_t> (*free_bytes)(const std::string&) = system_free_bytes;

unsigned app_get_free_space(int drive)
{
    const std::string root = {static_cast<char>('A' + drive - 1), ':', '\\'};
    return static_cast<unsigned>(std::min<uint64_t>(free_bytes(root).value_or(0) / 1050, UINT32_MAX));
}

bool app_check_free_space(HWND owner, std::string_view path)
{
    constexpr unsigned least = 500;
    const bool names_drive = path.size() > 1 && path[1] == ':';  // a file server does not tell
    if (!names_drive || app_get_free_space(upper(path.front()) - 'A' + 1) >= least)
        return true;
    ui_error(owner, txt::nicht_genuegend_platz_auf);
    return false;
}
