#pragma once
#include <string>
#include <vector>

// The texts that month and register series print, one on each label.
struct TextList {
    std::string heading;
    std::vector<std::string> texts;
};

const std::vector<TextList>& ser_month_lists();     // by month, by two months, by quarter
const std::vector<TextList>& ser_register_lists();  // from 2 to 200 parts, 1 to 25, 26 to 50
