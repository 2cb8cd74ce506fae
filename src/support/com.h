#pragma once
#include <windows.h>

#include <memory>

// Owners for COM.

template <class Interface>
struct ReleaseInterface {
    void operator()(Interface* object) const { object->Release(); }
};
template <class Interface>
using Com = std::unique_ptr<Interface, ReleaseInterface<Interface>>;

// COM can be used in this thread while one of these lives.
class ComUse {
public:
    ComUse() : begun_(SUCCEEDED(CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED))) {}
    ~ComUse()
    {
        if (begun_)
            CoUninitialize();
    }
    ComUse(const ComUse&) = delete;
    ComUse& operator=(const ComUse&) = delete;

private:
    bool begun_;
};
