#include "setup/shell_links.h"

#include <windows.h>
#include <shlobj.h>

#include "support/com.h"
#include "support/paths.h"
#include "support/text.h"

struct ShellLink {
    Com<IShellLinkA> link;
    Com<IPersistFile> file;
    explicit operator bool() const { return link && file; }
};

static ShellLink new_link()
{
    ShellLink made;
    IShellLinkA* link = nullptr;
    IPersistFile* file = nullptr;
    if (FAILED(CoCreateInstance(CLSID_ShellLink, nullptr, CLSCTX_INPROC_SERVER, IID_IShellLinkA,
                                reinterpret_cast<void**>(&link))))
        return made;
    made.link.reset(link);
    if (SUCCEEDED(link->QueryInterface(IID_IPersistFile, reinterpret_cast<void**>(&file))))
        made.file.reset(file);
    return made;
}

std::string (*shell_folder)(int) = known_folder;

static std::string as_file_name(std::string text)
{
    std::erase_if(text, [](char letter) { return forbidden_in_file_names.find(letter) != std::string::npos; });
    return text;
}

static std::string link_path(const std::string& folder, const std::string& title)
{
    return join_path(folder, as_file_name(title) + ".lnk");
}

std::string desktop_folder() { return shell_folder(CSIDL_COMMON_DESKTOPDIRECTORY); }

std::string program_group_folder(const std::string& group)
{
    return join_path(shell_folder(CSIDL_COMMON_PROGRAMS), as_file_name(group));
}

bool inst_create_shell_link(const std::string& folder, const std::string& title, const std::string& target,
                            const std::string& description)
{
    const ComUse com;
    const ShellLink made = new_link();
    return made && SUCCEEDED(made.link->SetPath(target.c_str())) &&
           SUCCEEDED(made.link->SetWorkingDirectory(app_get_folder(target).c_str())) &&
           SUCCEEDED(made.link->SetDescription(description.c_str())) &&
           SUCCEEDED(made.file->Save(to_wide(link_path(folder, title)).c_str(), TRUE));
}

static std::string link_target(const std::string& path)
{
    const ShellLink opened = new_link();
    char target[MAX_PATH] = "";
    if (opened && SUCCEEDED(opened.file->Load(to_wide(path).c_str(), STGM_READ)))
        opened.link->GetPath(target, sizeof target, nullptr, 0);
    return target;
}

void delete_program_links(const std::string& folder, const std::string& program_folder, const std::string& uninstaller)
{
    const ComUse com;
    const std::string ours = with_backslash(program_folder);
    for (const FolderEntry& entry : list_folder(folder, "*.lnk")) {
        const std::string path = join_path(folder, entry.name), target = link_target(path);
        const bool is_beside_program = equal_ignoring_case(with_backslash(app_get_folder(target)), ours);
        if (is_beside_program || (lies_in(target, ours) && !file_exists(target)) ||
            equal_ignoring_case(target, uninstaller))
            DeleteFileA(path.c_str());
    }
}
