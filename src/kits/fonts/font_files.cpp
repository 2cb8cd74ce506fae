#include "kits/fonts/font_files.h"

#include <windows.h>
#include <shlobj.h>

#include <algorithm>

#include "support/files.h"
#include "support/paths.h"
#include "support/text.h"

static const char* const font_list = "Software\\Microsoft\\Windows NT\\CurrentVersion\\Fonts";
static const char* const name_ending = " (TrueType)";

struct CloseKey {
    void operator()(HKEY key) const { RegCloseKey(key); }
};
using UniqueKey = std::unique_ptr<std::remove_pointer_t<HKEY>, CloseKey>;

// "Cambria & Cambria Math (TrueType)" names two faces of one file, "Cambria Bold (TrueType)" the bold letters of one.
enum class Naming { none, begins_with_face, face };
static Naming naming_of(std::string entry, const std::string& face)
{
    Naming naming = Naming::none;
    entry = entry.substr(0, entry.rfind(" ("));
    for (size_t start = 0; start < entry.size();) {
        const size_t end = std::min(entry.find(" & ", start), entry.size());
        const std::string name = entry.substr(start, end - start);
        if (equal_ignoring_case(name, face))
            return Naming::face;
        if (equal_ignoring_case(name.substr(0, face.size()), face))
            naming = Naming::begins_with_face;
        start = end + 3;
    }
    return naming;
}

static void take_from_list(HKEY root, const std::string& face, std::vector<std::string>& files)
{
    HKEY opened = nullptr;
    if (RegOpenKeyExA(root, font_list, 0, KEY_READ, &opened) != ERROR_SUCCESS)
        return;
    const UniqueKey key(opened);
    char name[512], file[MAX_PATH];
    for (DWORD index = 0;; index++) {
        DWORD name_size = sizeof name, file_size = sizeof file - 1, type = 0;
        const LONG result = RegEnumValueA(key.get(), index, name, &name_size, nullptr, &type,
                                          reinterpret_cast<BYTE*>(file), &file_size);
        if (result != ERROR_SUCCESS && result != ERROR_MORE_DATA)
            return;
        const Naming naming = result == ERROR_MORE_DATA || type != REG_SZ ? Naming::none : naming_of(name, face);
        if (naming == Naming::none)
            continue;
        file[file_size] = '\0';
        const std::string path = is_absolute_path(file) ? file : join_path(known_folder(CSIDL_FONTS), file);
        if (!file_exists(path) || std::ranges::count(files, path))
            continue;
        if (naming == Naming::face)
            files.insert(files.begin(), path);
        else if (equal_ignoring_case(GetFontNameFromTTFile(path), face))
            files.push_back(path);
    }
}

std::vector<std::string> files_of_font(const std::string& face)
{
    std::vector<std::string> files;
    for (HKEY root : {HKEY_CURRENT_USER, HKEY_LOCAL_MACHINE})
        take_from_list(root, face, files);
    return files;
}

// ---- Face of a file

// Font files hold their numbers with the high byte first.
static uint32_t high_first(ByteReader& in, int bytes)
{
    uint32_t value = 0;
    while (bytes-- > 0)
        value = value << 8 | in.u8();
    return value;
}

// Where the table of names begins; 0 when there is none.
static size_t table_of_names(ByteReader& in)
{
    constexpr uint32_t collection = 0x74746366, name = 0x6E616D65;  // "ttcf", "name"
    if (high_first(in, 4) == collection) {
        in.seek(12);
        in.seek(high_first(in, 4));  // its first font
        in.skip(4);
    }
    const uint32_t tables = high_first(in, 2);
    in.skip(6);
    for (uint32_t table = 0; table < tables && !in.failed(); table++) {
        const uint32_t tag = high_first(in, 4);
        in.skip(4);
        const size_t start = high_first(in, 4);
        in.skip(4);
        if (tag == name)
            return start;
    }
    return 0;
}

constexpr uint32_t family = 1, whole_name = 4;  // "Arial" and "Arial Bold"

static std::string name_in_file(const std::string& path, uint32_t wanted)
{
    constexpr uint32_t windows = 3, english = 0x409;
    const auto file = read_file(path);
    if (!file)
        return {};
    ByteReader in(*file);
    const size_t start = table_of_names(in);
    if (start == 0)
        return {};
    in.seek(start + 2);
    const uint32_t count = high_first(in, 2);
    const size_t texts = start + high_first(in, 2);
    std::string face;
    for (uint32_t i = 0; i < count && !in.failed(); i++) {
        const uint32_t platform = high_first(in, 2);
        in.skip(2);
        const uint32_t language = high_first(in, 2), kind = high_first(in, 2), size = high_first(in, 2);
        const size_t place = texts + high_first(in, 2);
        if (platform != windows || kind != wanted || (language != english && !face.empty()))
            continue;
        ByteReader text(*file);
        text.seek(place);
        std::wstring wide;
        for (uint32_t letter = 0; letter < size / 2; letter++)
            wide += static_cast<wchar_t>(high_first(text, 2));
        if (!text.failed())
            face = from_wide(wide);
    }
    return face;
}

std::string GetFontNameFromTTFile(const std::string& path)
{
    return name_in_file(path, family).substr(0, LF_FACESIZE - 1);
}

// ---- Installing

// Under its own name, or a similar one when another font has it.
static std::string copy_to_folder(const std::string& path, const std::string& folder)
{
    for (int attempt = 0; attempt < 100; attempt++) {
        const std::string number = attempt ? "-" + std::to_string(attempt) : "";
        const std::string copy = join_path(folder, file_stem(path) + number + file_extension(path));
        if (CopyFileA(path.c_str(), copy.c_str(), TRUE))
            return copy;
        if (GetLastError() != ERROR_FILE_EXISTS)
            return {};
    }
    return {};
}

static bool install_for(HKEY root, const std::string& folder, const std::string& path, const std::string& name)
{
    HKEY opened = nullptr;
    if (!create_folders(folder) ||
        RegCreateKeyExA(root, font_list, 0, nullptr, 0, KEY_SET_VALUE, nullptr, &opened, nullptr) != ERROR_SUCCESS)
        return false;
    const UniqueKey key(opened);
    const std::string copy = copy_to_folder(path, folder);
    if (copy.empty())
        return false;
    const std::string entry = root == HKEY_LOCAL_MACHINE ? app_get_file_name(copy) : copy;
    if (AddFontResourceA(copy.c_str()) > 0) {
        if (RegSetValueExA(key.get(), (name + name_ending).c_str(), 0, REG_SZ,
                           reinterpret_cast<const BYTE*>(entry.c_str()),
                           static_cast<DWORD>(entry.size() + 1)) == ERROR_SUCCESS)
            return true;
        RemoveFontResourceA(copy.c_str());
    }
    DeleteFileA(copy.c_str());
    return false;
}

bool InstallFontToSystem(const std::string& path)
{
    std::string name = name_in_file(path, whole_name);
    if (name.empty())
        name = name_in_file(path, family);
    if (name.empty())
        return false;
    const std::string own_fonts = join_path(known_folder(CSIDL_LOCAL_APPDATA), "Microsoft\\Windows\\Fonts");
    if (!install_for(HKEY_LOCAL_MACHINE, known_folder(CSIDL_FONTS), path, name) &&
        !install_for(HKEY_CURRENT_USER, own_fonts, path, name))
        return false;
    SendNotifyMessageA(HWND_BROADCAST, WM_FONTCHANGE, 0, 0);
    return true;
}
