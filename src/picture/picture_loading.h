#pragma once
#include <string>

#include "kits/imaging/dib.h"

// Loads a picture that a label shows; doc/named_files.h finds it. None: the user was told.
Dib pic_load_file_dib(const std::string& path);
