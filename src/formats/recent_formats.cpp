#include "formats/recent_formats.h"

#include <algorithm>

#include "support/settings.h"

static constexpr const char* section = "History";

std::vector<std::string> fmt_load_recent_formats()
{
    std::vector<std::string> entries(std::clamp(ini_read_int(section, "Anz"), 0, max_recent_formats));
    for (size_t i = 0; i < entries.size(); ++i)
        entries[i] = ini_read(section, std::to_string(i));
    return entries;
}

void fmt_add_recent_format(const std::string& key)
{
    std::vector<std::string> entries = fmt_load_recent_formats();
    if (std::find(entries.begin(), entries.end(), key) != entries.end())
        return;
    entries.insert(entries.begin(), key);
    entries.resize(std::min<size_t>(entries.size(), max_recent_formats));
    ini_write(section, "Anz", static_cast<int>(entries.size()));
    for (size_t i = 0; i < entries.size(); ++i)
        ini_write(section, std::to_string(i), entries[i]);
}

void fmt_rename_chosen_format(const std::string& key, const std::string& new_key)
{
    const auto rename = [&](const char* in_section, const std::string& entry) {
        if (ini_read(in_section, entry) == key)
            ini_write(in_section, entry, new_key);
    };
    rename("Start", "ID");
    rename("Auswahl", "ID");
    for (int i = 0; i < max_recent_formats; ++i)
        rename(section, std::to_string(i));
}
