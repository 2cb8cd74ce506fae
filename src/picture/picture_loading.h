#pragma once
#include <string>

#include "kits/imaging/picture_file.h"

// A large one shows how far it is and can be cancelled.
LoadedPicture pic_load_file(const std::string& path);

// Loads a picture that a label shows; doc/named_files.h finds it. None: the user was told, or has cancelled it.
Dib pic_load_file_dib(const std::string& path);
