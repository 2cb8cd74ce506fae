#include "setup/registration.h"

#include <windows.h>
#include <aclapi.h>
#include <shlobj.h>
#include <shlwapi.h>

#include <memory>

#include "support/handles.h"
#include "support/paths.h"
#include "support/text.h"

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

bool inst_associate_extension(const std::string& program, const std::string& extension)
{
    const std::string key = "." + extension, command = command_of(program);
    const bool written = write_class(key, file_type) && write_class(key + open_command, command) &&
                         write_class(file_type, "") && write_class(file_type + "\\DefaultIcon", program + ",0") &&
                         write_class(file_type + open_command, command);
    tell_explorer();
    return written;
}

void remove_association(const std::string& program, const std::string& extension)
{
    for (const std::string& key : {"." + extension, file_type})
        if (equal_ignoring_case(read_class(key + open_command), command_of(program)))
            SHDeleteKeyA(HKEY_CLASSES_ROOT, key.c_str());
    tell_explorer();
}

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
