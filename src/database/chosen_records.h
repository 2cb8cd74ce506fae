#pragma once
#include <string>

#include "support/paths.h"

// The label file that is printed on the back; empty = none
struct BackSide {
    std::string folder, file;

    std::string path() const { return file.empty() ? "" : join_path(folder, file); }
    bool operator==(const BackSide&) const = default;
};

// A record that is to be printed
struct ChosenRecord {
    int record = 1;
    int copies = 1;
    BackSide back = {};
};
