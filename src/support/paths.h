#pragma once
#include <windows.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Names of files and folders. Folders are held as their owner has them, with or without a last backslash.

std::string app_get_file_name(std::string_view path);  // what follows the last backslash
std::string app_get_folder(std::string_view path);     // up to the last backslash, without it; whole when there is none
std::string app_set_extension(std::string_view path, std::string_view extension);  // given with its dot
// Adds it unless the path has it. What else stands behind a dot belongs to the name, as in "Größe 2.5".
std::string with_extension(std::string path, std::string_view extension);
std::string file_extension(std::string_view path);  // with its dot, lower case; empty when the file name has none
std::string file_stem(std::string_view path);       // the file name without its extension
bool has_extension(std::string_view path, std::string_view extension);  // in any case; given with its dot
std::string with_backslash(std::string folder);
std::string join_path(std::string folder, std::string_view name);
bool lies_in(std::string_view path, std::string_view folder);  // folders are given with a last backslash
std::string in_backslashes(std::string path);                  // Windows and other programs also take "Fotos/Anna.jpg"
// "C:\Bilder\.\Hund.bmp" names the same file as "C:\Bilder\Hund.bmp".
constexpr std::string_view same_folder = "\\.\\";
std::string without_same_folder(std::string path);
bool is_absolute_path(std::string_view path);  // "C:\..." or "\\server\..."
constexpr std::string_view forbidden_in_file_names = "\\/:*?\"<>|";
bool is_plain_file_name(std::string_view name);  // may be typed by a user: no path, no forbidden character, no device

// Windows and the user may name files and folders with letters that the program lacks. Their paths come in with the
// short names of those; where one has none the path is empty, and who has chosen it is told.
std::string take_path(const std::wstring& path);
std::string take_chosen_path(HWND owner, const std::wstring& path);
std::wstring wide_path(const std::string& path);  // as the system reads it
std::string program_path();                       // of the running program
std::string known_folder(int kind);               // CSIDL_...; no last backslash

bool file_exists(const std::string& path);
bool folder_exists(const std::string& path);
bool create_folders(const std::string& path);  // with all above it; true when it is there afterwards
bool delete_folder(const std::string& path);   // with all in it

struct FolderEntry {
    std::string name;
    bool is_folder;
    uint64_t size;
    FILETIME written;
};
// What a pattern like "*.ds" finds in a folder, without "." and "..", by name.
std::vector<FolderEntry> list_folder(const std::string& folder, const std::string& pattern = "*");

// Free space in units of 1050 bytes; drive 1 = A.
unsigned app_get_free_space(int drive);
// Tells the user and gives false when the drive of the path has less than 500 units left.
bool app_check_free_space(HWND owner, std::string_view path);

// Tests put their own functions here.
extern UINT (*drive_type)(const std::string& root);  // as GetDriveType
extern std::optional<uint64_t> (*free_bytes)(const std::string& root);
