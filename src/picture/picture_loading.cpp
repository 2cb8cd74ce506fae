#include "picture/picture_loading.h"

#include <map>

#include "doc/open_document.h"
#include "kits/imaging/picture_file.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/text.h"
#include "ui/choosers.h"
#include "ui/wait_cursor.h"

// By folders, in capitals, where the user has found what was in them: the next missing file mostly lies there too.
// Files from elsewhere may have the same name and be others.
static std::map<std::string, std::string> moved_folders;
static std::string last_found_folder;

static std::string current_folder()
{
    char folder[MAX_PATH] = "";
    GetCurrentDirectoryA(sizeof folder, folder);
    return folder;
}

std::string pic_locate_missing_file(const std::string& path, const char* kind_of_file)
{
    const std::string name = app_get_file_name(path);
    std::string& moved_to = moved_folders[upper(path.substr(0, path.size() - name.size()))];
    const std::string document_folder = g_open.path.empty() ? "" : app_get_folder(g_open.path);
    for (const std::string& folder : {document_folder, moved_to, current_folder()})
        if (!folder.empty() && file_exists(join_path(folder, name)))
            return join_path(folder, name);
    const std::string title = std::string("Verzeichnis für ") + kind_of_file + ": " + name;
    const auto folder = run_folder_dialog(GetActiveWindow(), title, last_found_folder);
    if (!folder || folder->empty())
        return "";
    moved_to = last_found_folder = *folder;
    const std::string found = join_path(*folder, name);
    return file_exists(found) ? found : "";
}

Dib pic_load_file_dib(std::string& path)
{
    std::string place = path;
    if (!file_exists(place))
        place = pic_locate_missing_file(path);
    if (place.empty())
        return {};
    const WaitCursor wait;
    const LoadedPicture picture = load_picture_file(place);
    if (!picture) {
        ui_message(GetActiveWindow(), ui_string(txt::fehler_beim_lesen_der_datei) + place, txt::hinweis,
                   MB_OK | MB_ICONWARNING);
        return {};
    }
    path = place;
    return picture.dib;
}
