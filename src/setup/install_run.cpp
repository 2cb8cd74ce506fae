#include "setup/install_run.h"

#include "support/settings.h"
#include "support/text.h"

std::string InstallRun::setting(const char* section, const char* key, const std::string& otherwise) const
{
    return ini_read(section, key, otherwise, settings_file());
}

std::string InstallRun::uninstaller() const
{
    for (int number = 1;; ++number) {
        const std::string name = product.uninstaller_name + (number > 1 ? "-" + std::to_string(number) : "");
        const std::string folder = ini_read("Path", "Execute", "", windows_folder + name + ".ini");
        if (folder.empty() || equal_ignoring_case(folder, program_folder))
            return windows_folder + name + ".exe";
    }
}

std::string InstallRun::link_title(const std::string& title) const
{
    return title + file_stem(uninstaller()).substr(product.uninstaller_name.size());
}

bool InstallRun::carries(const std::string& file) const { return file_exists(setup_folder + "EXE\\" + file); }
