#include "support/servers.h"

#include <set>

#include "support/paths.h"
#include "support/settings.h"
#include "support/text.h"

static std::set<std::string> trusted, unknown;

// Some spellings go round the ones that users know, such as "\\?\UNC\server" and "//server".
std::string server_of(const std::string& path)
{
    std::string name = path.size() > 2 && (path[0] == '\\' || path[0] == '/') ? upper(in_backslashes(path)) : "";
    if (name.starts_with("\\??\\"))
        name[1] = '\\';
    for (const std::string_view prefix : {"\\\\?\\", "\\\\.\\"})
        if (name.starts_with(prefix)) {
            const std::string rest = name.substr(prefix.size());
            if (rest.find(":\\") == 1)
                return "";
            if (rest.starts_with("UNC\\"))
                name = "\\\\" + rest.substr(4);
        }
    return name.starts_with("\\\\") ? name.substr(2, name.find('\\', 2) - 2) : "";
}

void trust_server(const std::string& path)
{
    if (const std::string server = server_of(path); !server.empty())
        trusted.insert(server), unknown.erase(server);
}

void trust_server_for_good(const std::string& path)
{
    trust_server(path);
    ini_write("Server", server_of(path), 1);
}

void meet_server(const std::string& path)
{
    const std::string server = server_of(path);
    if (!server.empty() && !trusted.contains(server) && !ini_read_int("Server", server))
        unknown.insert(server);
}

bool is_unknown_server(const std::string& path) { return !unknown.empty() && unknown.contains(server_of(path)); }
