#pragma once
#include <string>

// A record that is to be printed
struct ChosenRecord {
    int record = 1;
    int copies = 1;
    std::string back = {};  // the label file that is printed behind it; empty = none
};
