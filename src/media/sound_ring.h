#pragma once
#include <algorithm>
#include <cstdint>
#include <optional>

// Long sound goes to the device through a few buffers that are filled again as they come back. Says which samples go
// into which.
class SoundRing {
public:
    SoundRing(int buffers, int samples_each, int64_t first, int64_t end)
        : buffers_(buffers), samples_each_(samples_each), next_(first), end_(end)
    {
    }

    struct Portion {
        int buffer;
        int64_t first;
        int count;
    };
    std::optional<Portion> next() const  // nothing while all buffers are at the device, and at the end
    {
        if (at_device_ == buffers_ || next_ >= end_)
            return std::nullopt;
        return Portion{buffer_, next_, static_cast<int>(std::min<int64_t>(end_ - next_, samples_each_))};
    }
    void sent(int samples)  // of the portion, or fewer when the film gave no more
    {
        buffer_ = (buffer_ + 1) % buffers_;
        next_ += samples;
        ++at_device_;
    }
    void came_back() { at_device_ = std::max(at_device_ - 1, 0); }  // the one that was there longest
    bool is_over() const { return at_device_ == 0 && next_ >= end_; }

private:
    int buffers_, samples_each_;
    int buffer_ = 0, at_device_ = 0;
    int64_t next_, end_;
};
