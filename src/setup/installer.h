#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "setup/install_run.h"

// The program `Setup`. It lies on the medium that it installs.
int inst_win_main();

// Looks what the medium carries. Without a result it is not complete, and the user was told.
std::optional<InstallRun> inst_find_product(const std::string& setup_folder, const std::string& windows_folder);
