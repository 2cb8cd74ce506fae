#include "support/settings.h"

#include <windows.h>

#include <cstdlib>

#include "support/files.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/servers.h"
#include "support/shared_file.h"
#include "support/text.h"

std::string ini_path(const std::string& file) { return is_absolute_path(file) ? file : folders.settings + file; }

// Paths inside the program folder are stored from there on, so that a copy of it finds its own files, not those of the
// first one. Other programs read settings files elsewhere.
constexpr std::string_view in_program_folder = ".\\";

static std::string stored_path(const std::string& value, const std::string& file)
{
    const size_t length = folders.program.size();
    const bool is_inside =
        length && value.size() != length && !is_absolute_path(file) && lies_in(value + "\\", folders.program);
    return is_inside ? std::string(in_program_folder) + value.substr(std::min(length, value.size())) : value;
}

static std::string whole_path(const std::string& value)
{
    if (value == in_program_folder)
        return folders.program.substr(0, folders.program.size() - 1);
    return value.starts_with(in_program_folder) ? folders.program + value.substr(in_program_folder.size()) : value;
}

std::string ini_read(const std::string& section, const std::string& key, const std::string& otherwise,
                     const std::string& file)
{
    const std::string path = ini_path(file);
    std::string value(256, '\0');
    for (;;) {
        const DWORD length = GetPrivateProfileStringA(section.c_str(), key.c_str(), otherwise.c_str(), value.data(),
                                                      static_cast<DWORD>(value.size()), path.c_str());
        const bool cut = length + 1 >= value.size() && value.size() < 0x10000;
        value.resize(cut ? value.size() * 4 : length);
        if (cut)
            continue;
        if (file == program_ini)  // others may come from strangers; here the user has been there when he chose it
            trust_server(value);
        return whole_path(value);
    }
}

int ini_read_int(const std::string& section, const std::string& key, int otherwise, const std::string& file)
{
    return static_cast<int>(strtol(ini_read(section, key, std::to_string(otherwise), file).c_str(), nullptr, 10));
}

double ini_read_decimal(const std::string& section, const std::string& key, double otherwise, const std::string& file)
{
    const std::string value = ini_read(section, key, "", file);
    return value.empty() ? otherwise : decimal_value(value);
}

// Reading strips blanks at both ends and then one pair of quotes.
static std::string quoted_where_needed(const std::string& value)
{
    if (value.empty())
        return value;
    const char first = value.front(), last = value.back();
    const bool in_quotes = value.size() > 1 && first == last && (first == '"' || first == '\'');
    return in_quotes || first == ' ' || last == ' ' ? '"' + value + '"' : value;
}

// The system changes a settings file in its place, and a power cut would leave a part of it. So it changes a copy.
static bool change_copy(const std::string& path, const std::function<bool(const std::string& path)>& change)
{
    if (folders.temp.empty() || !is_absolute_path(path))
        return change(path);
    const FileTurn turn(path);
    const auto before = turn ? read_shared_file(path) : std::nullopt;
    static int number = 0;  // the system may remember what a file of that name held
    const std::string copy = folders.temp + "0#ini" + std::to_string(++number);
    if (!before || (!before->empty() && !CopyFileA(path.c_str(), copy.c_str(), FALSE)))
        return false;
    const bool changed = change(copy);
    const auto after = read_file(copy);
    DeleteFileA(copy.c_str());
    return changed && after && write_file(path, *after);
}

bool ini_write(const std::string& section, const std::string& key, const std::string& value, const std::string& file)
{
    if (ini_read(section, key, value + "?", file) == value)  // as that of a dialog which closes where it was
        return true;
    const std::string text = quoted_where_needed(stored_path(value, file));
    return change_copy(ini_path(file), [&](const std::string& path) {
        return WritePrivateProfileStringA(section.c_str(), key.c_str(), text.c_str(), path.c_str()) != FALSE;
    });
}

bool ini_write(const std::string& section, const std::string& key, int value, const std::string& file)
{
    return ini_write(section, key, std::to_string(value), file);
}
