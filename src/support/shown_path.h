#pragma once
#include <string>

// For users to read: a name with letters that the program lacks is held as its short one, "YLDIZ~1.DS1", and shown with
// the letters next to them, "Yildiz.ds1". Such a path leads to no file.
std::string shown_path(const std::string& path);
