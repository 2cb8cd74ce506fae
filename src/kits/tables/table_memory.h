#pragma once
#include <new>
#include <string>

// Tables are held in memory as texts. A damaged file can name one long text a million times: what is more than any
// sound table needs is refused as if the memory had ended, and both are told like a damaged file.

class TableMemory {
public:
    void take(size_t bytes)
    {
        constexpr size_t most_bytes = 640u << 20;
        used_ += bytes;
        if (used_ > most_bytes)
            throw std::bad_alloc();
    }
    void take(const std::string& text) { take(sizeof text + text.size()); }

private:
    size_t used_ = 0;
};

template <class Work>
auto within_memory(Work work) -> decltype(work())
{
    try {
        return work();
    } catch (const std::bad_alloc&) {
        return {};
    }
}
