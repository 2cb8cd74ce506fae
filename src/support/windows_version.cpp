#include "support/windows_version.h"

#include <windows.h>

struct VersionRow {
    unsigned major, minor, first_build;
    const char *workstation, *server;
};
static constexpr VersionRow versions[] = {
    {10, 0, 22000, "Microsoft Windows 11", "Microsoft Windows Server 2025"},
    {10, 0, 20348, "Microsoft Windows 10", "Microsoft Windows Server 2022"},
    {10, 0, 17763, "Microsoft Windows 10", "Microsoft Windows Server 2019"},
    {10, 0, 0, "Microsoft Windows 10", "Microsoft Windows Server 2016"},
    {6, 3, 0, "Microsoft Windows 8.1", "Microsoft Windows Server 2012 R2"},
    {6, 2, 0, "Microsoft Windows 8", "Microsoft Windows Server 2012"},
    {6, 1, 0, "Microsoft Windows 7", "Microsoft Windows Server 2008 R2"},
    {6, 0, 0, "Microsoft Windows Vista", "Microsoft Windows Server 2008"},
    {5, 2, 0, "Microsoft Windows XP", "Microsoft Windows Server 2003"},
    {5, 1, 0, "Microsoft Windows XP", "Microsoft Windows .NET"},
    {5, 0, 0, "Microsoft Windows 2000", "Microsoft Windows 2000"},
};

static WindowsName windows_name(unsigned major, unsigned minor, unsigned build, bool is_server, unsigned suites)
{
    const std::string number = std::to_string(major) + "." + std::to_string(minor) + "." + std::to_string(build);
    for (const VersionRow& version : versions)
        if (version.major == major && version.minor == minor && build >= version.first_build) {
            const char* edition = suites & VER_SUITE_PERSONAL     ? "Home Edition"
                                  : suites & VER_SUITE_DATACENTER ? "DataCenter Server"
                                                                  : "";
            return {is_server ? version.server : version.workstation, edition, number};
        }
    return {"Microsoft Windows", "", number};
}

// GetVersionEx tells programs an older Windows than the one that runs.
WindowsName app_get_windows_name()
{
    using GetVersion = LONG(WINAPI*)(OSVERSIONINFOEXW*);
    const auto get_version =
        reinterpret_cast<GetVersion>(GetProcAddress(GetModuleHandleA("ntdll.dll"), "RtlGetVersion"));
    OSVERSIONINFOEXW version = {};
    version.dwOSVersionInfoSize = sizeof version;
    if (!get_version || get_version(&version) != 0)
        return {};
    return windows_name(version.dwMajorVersion, version.dwMinorVersion, version.dwBuildNumber,
                        version.wProductType != VER_NT_WORKSTATION, version.wSuiteMask);
}
