#include "support/local_folder.h"

#include <shlobj.h>

#include "support/paths.h"

std::string local_folder(const std::string& name)
{
    const std::string folder = known_folder(CSIDL_LOCAL_APPDATA) + "\\Quorvantel\\" + name + "\\";
    create_folders(folder);
    return folder;
}
