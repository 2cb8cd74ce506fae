#include "support/path_root.h"

#include <algorithm>

#include "support/paths.h"

std::string path_root(const std::string& path)
{
    if (!is_absolute_path(path))
        return "";
    if (!path.starts_with("\\\\"))
        return path.substr(0, 3);
    const size_t server_end = path.find('\\', 2);
    if (server_end == 2 || server_end == std::string::npos)
        return "";
    const size_t share_end = std::min(path.find('\\', server_end + 1), path.size());
    return share_end > server_end + 1 ? with_backslash(path.substr(0, share_end)) : "";
}

bool is_within_reach(const std::string& path) { return folder_exists(path_root(path)); }

bool lies_on_server(const std::string& path)
{
    return path.starts_with("\\\\") || drive_type(path_root(path)) == DRIVE_REMOTE;
}

bool lies_on_medium(const std::string& path)
{
    const UINT type = drive_type(path_root(path));
    return type == DRIVE_REMOVABLE || type == DRIVE_CDROM;
}
