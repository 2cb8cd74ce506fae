#include "support/shown_path.h"

#include <windows.h>

#include <iterator>

#include "support/foreign_text.h"
#include "support/paths.h"
#include "support/servers.h"

std::string shown_path(const std::string& path)
{
    if (path.find('~') == std::string::npos || is_unknown_server(path))
        return path;
    wchar_t whole[1024];
    const DWORD length = GetLongPathNameW(wide_path(path).c_str(), whole, std::size(whole));
    return length == 0 || length >= std::size(whole) ? path : take_text(whole);
}
