#pragma once
#include <string>

#include "test_files.h"

// A file of the folder "samples"
inline std::string sample(const std::string& name) { return file_beside(__FILE__, "samples\\" + name); }
