#include "setup/install_run.h"

#include "support/paths.h"
#include "support/settings.h"

std::string InstallRun::setting(const char* section, const char* key, const std::string& otherwise) const
{
    return ini_read(section, key, otherwise, settings_file());
}

bool InstallRun::carries(const std::string& file) const { return file_exists(setup_folder + "EXE\\" + file); }
