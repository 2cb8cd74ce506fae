#include "setup/registration.h"

#include <windows.h>
#include <aclapi.h>
#include <shlobj.h>
#include <shlwapi.h>

#include <memory>
#include <vector>

#include "support/handles.h"
#include "support/paths.h"
#include "support/text.h"
#include "support/version.h"

static const std::string file_type = "Text.Document", open_command = "\\shell\\open\\command";

static std::string command_of(const std::string& program)
{
    const bool has_blank = program.find(' ') != std::string::npos;
    return (has_blank ? "\"" + program + "\"" : program) + " \"%1\"";
}

static bool write_class(const std::string& key, const std::string& value)
{
    return SHSetValueA(HKEY_CLASSES_ROOT, key.c_str(), "", REG_SZ, value.c_str(),
                       static_cast<DWORD>(value.size() + 1)) == ERROR_SUCCESS;
}

static std::string read_class(const std::string& key)
{
    char value[1024] = "";
    DWORD size = sizeof value;
    SHGetValueA(HKEY_CLASSES_ROOT, key.c_str(), "", nullptr, value, &size);
    return value;
}

static void tell_explorer() { SHChangeNotify(SHCNE_ASSOCCHANGED, SHCNF_IDLIST, nullptr, nullptr); }

static void associate_extension(const std::string& program, const std::string& extension)
{
    const std::string key = "." + extension, command = command_of(program);
    write_class(key, file_type);
    write_class(key + open_command, command);
    write_class(file_type, "");
    write_class(file_type + "\\DefaultIcon", program + ",0");
    write_class(file_type + open_command, command);
    tell_explorer();
}

static const std::string label_extension = "DS1";
constexpr const char* other_extensions[] = {"DS", "DV1", "DSV", "ZDS"};  // some may belong to another program

void associate_documents(const std::string& program)
{
    associate_extension(program, label_extension);
    for (const std::string extension : other_extensions)
        if (const std::string type = read_class("." + extension); type.empty() || type == file_type)
            associate_extension(program, extension);
}

bool remove_associations(const std::string& program)
{
    std::vector<std::string> keys = {"." + label_extension, file_type};
    for (const std::string extension : other_extensions)
        keys.push_back("." + extension);
    bool removed = false;
    for (const std::string& key : keys)
        if (equal_ignoring_case(read_class(key + open_command), command_of(program)))
            removed |= SHDeleteKeyA(HKEY_CLASSES_ROOT, key.c_str()) == ERROR_SUCCESS;
    tell_explorer();
    return removed;
}

static std::string list_key(const std::string& uninstaller)
{
    return "Software\\Microsoft\\Windows\\CurrentVersion\\Uninstall\\Quorvantel " + file_stem(uninstaller);
}

bool list_program(const std::string& title, const std::string& program, const std::string& uninstaller)
{
    const std::string key = list_key(uninstaller);
    const std::pair<const char*, std::string> values[] = {{"DisplayName", title},
                                                          {"DisplayVersion", version_text},
                                                          {"DisplayIcon", program},
                                                          {"InstallLocation", app_get_folder(program)},
                                                          {"UninstallString", '"' + uninstaller + '"'}};
    bool written = true;
    for (const auto& [name, value] : values)
        written &= SHSetValueA(HKEY_LOCAL_MACHINE, key.c_str(), name, REG_SZ, value.c_str(),
                               static_cast<DWORD>(value.size() + 1)) == ERROR_SUCCESS;
    const DWORD yes = 1;
    for (const char* name : {"NoModify", "NoRepair"})
        SHSetValueA(HKEY_LOCAL_MACHINE, key.c_str(), name, REG_DWORD, &yes, sizeof yes);
    return written;
}

void unlist_program(const std::string& uninstaller) { SHDeleteKeyA(HKEY_LOCAL_MACHINE, list_key(uninstaller).c_str()); }

static bool call_driver(const std::string& driver, const char* entry)
{
    using Entry = HRESULT(WINAPI*)();
    // Drivers find each other in their own folder.
    const UniqueLibrary library(LoadLibraryExA(driver.c_str(), nullptr, LOAD_WITH_ALTERED_SEARCH_PATH));
    const auto call = reinterpret_cast<Entry>(library ? GetProcAddress(library.get(), entry) : nullptr);
    return call && SUCCEEDED(call());
}

unsigned inst_register_dao_drivers(const std::string& folder, DriverStep step)
{
    constexpr const char* drivers[] = {"dao350.dll",   "msjet35.dll",  "msrd2x35.dll", "msxbse35.dll",
                                       "mspdox35.dll", "mstext35.dll", "msexcl35.dll", "msltus35.dll"};
    const char* entry = step == DriverStep::register_them ? "DllRegisterServer" : "DllUnregisterServer";
    const bool ole = SUCCEEDED(OleInitialize(nullptr));
    unsigned failed = 0, bit = 1;
    for (const char* driver : drivers) {
        if (!call_driver(join_path(folder, driver), entry))
            failed |= bit;
        bit <<= 1;
    }
    if (ole)
        OleUninitialize();
    return failed;
}

struct FreeLocal {
    void operator()(void* memory) const { LocalFree(memory); }
};

bool let_users_write(const std::string& folder)
{
    BYTE users[SECURITY_MAX_SID_SIZE];
    DWORD size = sizeof users;
    if (!CreateWellKnownSid(WinBuiltinUsersSid, nullptr, users, &size))
        return false;
    EXPLICIT_ACCESSA access = {};
    access.grfAccessPermissions = FILE_GENERIC_READ | FILE_GENERIC_WRITE | FILE_GENERIC_EXECUTE | DELETE;
    access.grfAccessMode = GRANT_ACCESS;
    access.grfInheritance = SUB_CONTAINERS_AND_OBJECTS_INHERIT;
    access.Trustee.TrusteeForm = TRUSTEE_IS_SID;
    access.Trustee.ptstrName = reinterpret_cast<char*>(users);

    std::string path = folder;
    PACL before = nullptr, after = nullptr;
    PSECURITY_DESCRIPTOR descriptor = nullptr;
    if (GetNamedSecurityInfoA(path.data(), SE_FILE_OBJECT, DACL_SECURITY_INFORMATION, nullptr, nullptr, &before,
                              nullptr, &descriptor) != ERROR_SUCCESS)
        return false;
    const std::unique_ptr<void, FreeLocal> free_descriptor(descriptor);
    if (SetEntriesInAclA(1, &access, before, &after) != ERROR_SUCCESS)
        return false;
    const std::unique_ptr<void, FreeLocal> free_after(after);
    return SetNamedSecurityInfoA(path.data(), SE_FILE_OBJECT, DACL_SECURITY_INFORMATION, nullptr, nullptr, after,
                                 nullptr) == ERROR_SUCCESS;
}

bool is_running(const std::string& program)
{
    const UniqueHandle file(CreateFileA(program.c_str(), GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                                        OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr));
    return !file && GetLastError() == ERROR_SHARING_VIOLATION;
}
