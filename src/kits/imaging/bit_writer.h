#pragma once
#include "support/bytes.h"

// Puts codes one behind the other, the highest bit first.
class BitWriter {
public:
    void put(uint32_t code, int length)  // at most 24 bits
    {
        waiting_ = waiting_ << length | code;
        count_ += length;
        while (count_ >= 8)
            bytes_.push_back(static_cast<uint8_t>(waiting_ >> (count_ -= 8)));
    }
    void put(const char* zeros_and_ones)
    {
        while (*zeros_and_ones)
            put(*zeros_and_ones++ - '0', 1);
    }
    void fill_byte(bool with_ones = false)
    {
        while (count_)
            put(with_ones, 1);
    }
    Bytes take()
    {
        fill_byte();
        return std::move(bytes_);
    }

private:
    Bytes bytes_;
    uint32_t waiting_ = 0;
    int count_ = 0;
};
