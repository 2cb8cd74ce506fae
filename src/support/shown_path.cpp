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
    if (length == 0 || length >= std::size(whole))
        return path;
    TextIntake of_path(nullptr);  // its letters are not missing in a text that comes in meanwhile
    std::string shown = take_text(whole);
    of_path.take_missing();
    return shown;
}
