#pragma once
#include "setup/install_run.h"

// Where the program goes. Both change the run only when the user agrees.
void choose_program_folder(HWND owner, InstallRun& run);
void choose_group_name(HWND owner, InstallRun& run);

// A folder typed for the program, on a drive or as "\\server\share"
enum class FolderFault { none, incomplete, forbidden };
FolderFault inst_check_folder(const std::string& folder, const std::string& windows_folder);
