#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

// The two stages before the picture: data to codewords of 0 to 928, and codewords that mend reading errors.
using Codewords = std::vector<uint16_t>;

Codewords pdf417_compact(std::string_view data, bool binary);
Codewords pdf417_error_correction(const Codewords& codewords, int level);  // 2 to the power of level + 1
