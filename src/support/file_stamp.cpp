#include "support/file_stamp.h"

#include <windows.h>

#include <functional>
#include <string_view>

#include "support/servers.h"

static uint64_t joined(DWORD high, DWORD low) { return uint64_t{high} << 32 | low; }

std::optional<FileStamp> read_file_stamp(const std::string& path)
{
    WIN32_FILE_ATTRIBUTE_DATA file;
    if (is_unknown_server(path) || !GetFileAttributesExA(path.c_str(), GetFileExInfoStandard, &file))
        return std::nullopt;
    return FileStamp{joined(file.ftLastWriteTime.dwHighDateTime, file.ftLastWriteTime.dwLowDateTime),
                     joined(file.nFileSizeHigh, file.nFileSizeLow)};
}

size_t hash_of_contents(std::span<const uint8_t> file)
{
    return std::hash<std::string_view>()({reinterpret_cast<const char*>(file.data()), file.size()});
}
