#include "ui/file_errors.h"

#include <algorithm>

#include "strings_main.h"
#include "support/handles.h"
#include "support/instance_folder.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/shared_file.h"

bool can_write_in(const std::string& folder)
{
    // Copies of the program that start at the same moment must not be in each other's way.
    const std::string probe = folder + "probe-" + computer_name() + std::to_string(GetCurrentProcessId()) + ".tmp";
    const UniqueHandle file(CreateFileA(probe.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS,
                                        FILE_ATTRIBUTE_TEMPORARY | FILE_FLAG_DELETE_ON_CLOSE, nullptr));
    return static_cast<bool>(file);
}

static bool is_in_use(const std::string& path)
{
    const UniqueHandle file(CreateFileA(path.c_str(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr));
    return !file && GetLastError() == ERROR_SHARING_VIOLATION;
}

static bool is_disk_full(const std::string& path)
{
    constexpr uint64_t least = 16 << 20;  // a photo may have to go along
    return free_bytes(with_backslash(app_get_folder(path))).value_or(least) < least;
}

bool is_write_protected(const std::string& path)
{
    const DWORD attributes = GetFileAttributesA(path.c_str());
    return attributes != INVALID_FILE_ATTRIBUTES && attributes & FILE_ATTRIBUTE_READONLY;
}

static std::string reason_seen(const std::string& path)
{
    if (!folder_exists(with_backslash(app_get_folder(path))))
        return ui_string(txt::der_ordner_ist_nicht_zu);
    return is_in_use(path) || somebody_has_turn(path) ? ui_string(txt::die_datei_ist_gerade_in) : "";
}

static std::string why_not_loaded(const std::string& path, const std::string& advice)
{
    const std::string reason = reason_seen(path);
    if (!reason.empty() || file_exists(path))
        return reason;
    return ui_string(txt::die_datei_ist_nicht_mehr) + (advice.empty() ? "" : "\n" + advice);
}

std::string why_not_saved(const std::string& path)
{
    if (path.size() >= MAX_PATH)
        return ui_string(txt::der_dateiname_ist_zusammen_mit);
    if (const std::string reason = reason_seen(path); !reason.empty())
        return reason;
    if (is_write_protected(path))
        return ui_string(txt::die_datei_ist_schreibgeschuetzt);
    if (!can_write_in(with_backslash(app_get_folder(path))))
        return ui_string(txt::in_diesem_ordner_duerfen_sie);
    if (is_disk_full(path))
        return ui_string(txt::nicht_genuegend_platz_auf);
    constexpr size_t room_for_pictures = 16;  // which lie in a folder beside the file, with names of their own
    return path.size() + room_for_pictures >= MAX_PATH ? ui_string(txt::der_dateiname_ist_zusammen_mit) : "";
}

static void tell(HWND owner, int what, const std::string& path, const std::string& reason)
{
    ui_error(owner, ui_string(what) + "\n" + path + (reason.empty() ? "" : "\n\n" + reason));
}

void ui_tell_load_error(HWND owner, const std::string& path, const std::string& advice)
{
    if (path.find('?') != std::string::npos)  // stands in lists for letters that the program lacks
        ui_error(owner, ui_string(txt::name_hat_andere_zeichen) + "\n\n" + path);
    else
        tell(owner, txt::kann_datei_nicht_laden, path, why_not_loaded(path, advice));
}

void ui_tell_save_error(HWND owner, const std::string& path)
{
    tell(owner, txt::kann_datei_nicht_speichern, path, why_not_saved(path));
}

std::string ui_list_names(const std::vector<std::string>& names, size_t most)
{
    std::string text;
    for (size_t i = 0; i < std::min(names.size(), most); ++i)
        text += "\n" + without_same_folder(names[i]);
    if (names.size() > most)
        text += "\n" + fill_in(txt::und_prozent_d_weitere, {std::to_string(names.size() - most)});
    return text;
}
