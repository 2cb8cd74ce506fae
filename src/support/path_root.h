#pragma once
#include <string>

// The drive or the share that a path begins with.

std::string path_root(const std::string& path);  // "C:\" or "\\server\share\"; empty when it names neither
// False while the drive or server does not answer. What lies there is not lost.
bool is_within_reach(const std::string& path);
bool lies_on_server(const std::string& path);  // with a drive letter or without
bool lies_on_medium(const std::string& path);  // a stick, memory card or disc, which is taken out again
