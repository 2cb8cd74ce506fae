#include "support/settings.h"

#include <windows.h>

#include <cstdlib>

#include "support/folders.h"
#include "support/paths.h"
#include "support/text.h"

std::string ini_path(const std::string& file) { return is_absolute_path(file) ? file : folders.settings + file; }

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
        if (!cut)
            return value;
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

bool ini_write(const std::string& section, const std::string& key, const std::string& value, const std::string& file)
{
    return WritePrivateProfileStringA(section.c_str(), key.c_str(), quoted_where_needed(value).c_str(),
                                      ini_path(file).c_str());
}

bool ini_write(const std::string& section, const std::string& key, int value, const std::string& file)
{
    return ini_write(section, key, std::to_string(value), file);
}
