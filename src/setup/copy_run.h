#pragma once
#include <string>

#include "setup/install_log.h"
#include "setup/install_run.h"
#include "setup/wizard_look.h"

// Copies all that the medium carries into the program folder, which it makes, and logs it; for this computer alone only
// the uninstaller. Gives the path of what could not be made; empty when all is there.
std::string inst_copy_program_files(const InstallRun& run, InstallLog& log, FileProgress& progress);

int inst_count_files(const std::string& folder);  // with those in the folders below
int files_to_copy(const InstallRun& run);

// Labels for others in the network, copied where they are missing; what lies there already stays.
struct CopiedFiles {
    int count = 0;
    std::string failed;  // the last that could not be copied
};
CopiedFiles inst_copy_data_tree(const std::string& source, const std::string& target, FileProgress& progress);
