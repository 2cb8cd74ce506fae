#include "support/recycle_bin.h"

#include <shellapi.h>

#include "support/paths.h"

bool recycle(HWND owner, const std::string& path)
{
    const std::wstring files = wide_path(path) + L'\0';  // a list, which ends with an empty name
    SHFILEOPSTRUCTW deletion = {};
    deletion.hwnd = owner;
    deletion.wFunc = FO_DELETE;
    deletion.pFrom = files.c_str();
    deletion.fFlags = FOF_ALLOWUNDO | FOF_NOCONFIRMATION | FOF_SILENT | FOF_NOERRORUI;
    if (owner)
        deletion.fFlags |= FOF_WANTNUKEWARNING;
    constexpr int cancelled_by_user = 0x75;
    const int result = SHFileOperationW(&deletion);
    return result == 0 || result == cancelled_by_user || result == ERROR_CANCELLED;
}
