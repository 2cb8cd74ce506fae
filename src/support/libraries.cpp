#include "support/libraries.h"

#include <windows.h>

// Old versions of Windows can only leave out the current folder. Later ones take the folders of the system and of the
// program, and here that of Windows, where scanners have their libraries.
void load_only_trusted_libraries()
{
    SetDllDirectoryA("");
    const HMODULE system = GetModuleHandleA("kernel32.dll");
    const auto add_folder = reinterpret_cast<void*(WINAPI*)(const wchar_t*)>(GetProcAddress(system, "AddDllDirectory"));
    const auto set_kinds = reinterpret_cast<BOOL(WINAPI*)(DWORD)>(GetProcAddress(system, "SetDefaultDllDirectories"));
    wchar_t windows[MAX_PATH];
    if (add_folder && set_kinds && GetWindowsDirectoryW(windows, MAX_PATH) && add_folder(windows))
        set_kinds(LOAD_LIBRARY_SEARCH_DEFAULT_DIRS);
}
