#pragma once
#include <string>

// A folder below the user's own data, for what belongs to him and this computer alone. It is made when it is missing
// and ends with a backslash.
std::string local_folder(const std::string& name);
