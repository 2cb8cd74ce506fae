#pragma once
#include <string>

#include "setup/install_log.h"

// Unpacks a zip archive into an existing folder and logs what it makes there. An empty password is for archives without
// encryption. Gives the name of the first entry that could not be unpacked, or of the archive itself; empty when all
// went well.
std::string inst_extract_archive(const std::string& archive, const std::string& folder, const std::string& password,
                                 InstallLog& log);
