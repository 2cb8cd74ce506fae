#pragma once
#include <windows.h>

#include <cstddef>
#include <memory>
#include <vector>

// A picture as a packed device-independent bitmap: header, colour table, rows. Copies share the pixels, which nobody
// changes any more; whoever edits makes a new one.
class Dib {
public:
    Dib() = default;
    explicit Dib(std::vector<std::byte> packed)
        : packed_(std::make_shared<const std::vector<std::byte>>(std::move(packed)))
    {
    }

    explicit operator bool() const { return packed_ != nullptr; }
    const BITMAPINFO* info() const { return reinterpret_cast<const BITMAPINFO*>(packed_->data()); }
    int width() const { return packed_ ? info()->bmiHeader.biWidth : 0; }
    int height() const { return packed_ ? std::abs(info()->bmiHeader.biHeight) : 0; }
    int bits_per_pixel() const { return packed_ ? info()->bmiHeader.biBitCount : 0; }
    const std::vector<std::byte>& packed() const { return *packed_; }

    bool operator==(const Dib& other) const { return packed_ == other.packed_; }

private:
    std::shared_ptr<const std::vector<std::byte>> packed_;
};
