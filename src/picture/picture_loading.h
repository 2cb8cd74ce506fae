#pragma once
#include <string>

#include "kits/imaging/dib.h"

// Loads a picture that a label shows. When the file has moved it is looked for beside the open document and where
// others were found, then the user is asked for its folder; the path is then that of the found file. Without a picture
// the user was told, unless he gave no folder.
Dib pic_load_file_dib(std::string& path);

// Where a file lies that is not at its place; empty when the user does not know either.
std::string pic_locate_missing_file(const std::string& path, const char* kind_of_file = "Bild");
