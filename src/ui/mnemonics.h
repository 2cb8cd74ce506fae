#pragma once
#include <string>
#include <vector>

// The texts of a dialog's controls with a letter of its own behind the "&" of each: where two share one, the later text
// gets another of its letters or, when all are taken, none.
std::vector<std::string> unique_mnemonics(std::vector<std::string> texts);
