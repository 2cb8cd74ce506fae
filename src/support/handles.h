#pragma once
#include <windows.h>

#include <cstring>
#include <memory>
#include <span>
#include <type_traits>
#include <utility>

// Owners of system handles other than those of GDI.

// A file, event, thread or process. INVALID_HANDLE_VALUE counts as none.
class UniqueHandle {
public:
    explicit UniqueHandle(HANDLE handle = nullptr) : handle_(handle == INVALID_HANDLE_VALUE ? nullptr : handle) {}
    UniqueHandle(UniqueHandle&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
    UniqueHandle& operator=(UniqueHandle&& other) noexcept
    {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~UniqueHandle() { reset(); }

    void reset()
    {
        if (handle_)
            CloseHandle(std::exchange(handle_, nullptr));
    }
    HANDLE get() const { return handle_; }
    explicit operator bool() const { return handle_ != nullptr; }

private:
    HANDLE handle_;
};

struct CloseFind {
    void operator()(HANDLE find) const
    {
        if (find != INVALID_HANDLE_VALUE)
            FindClose(find);
    }
};
using UniqueFind = std::unique_ptr<std::remove_pointer_t<HANDLE>, CloseFind>;

struct FreeModule {
    void operator()(HMODULE library) const { FreeLibrary(library); }
};
using UniqueLibrary = std::unique_ptr<std::remove_pointer_t<HMODULE>, FreeModule>;

struct FreeMenu {
    void operator()(HMENU menu) const { DestroyMenu(menu); }
};
using UniqueMenu = std::unique_ptr<std::remove_pointer_t<HMENU>, FreeMenu>;

struct FreeIcon {
    void operator()(HICON icon) const { DestroyIcon(icon); }
};
using UniqueIcon = std::unique_ptr<std::remove_pointer_t<HICON>, FreeIcon>;

// Movable global memory, as clipboard, common dialogs and DDE want it. Give it away with release().
struct FreeGlobal {
    void operator()(HGLOBAL memory) const { GlobalFree(memory); }
};
using UniqueGlobal = std::unique_ptr<std::remove_pointer_t<HGLOBAL>, FreeGlobal>;

// The bytes of global memory while they are needed; empty when it cannot be locked.
class LockedGlobal {
public:
    explicit LockedGlobal(HGLOBAL memory) : memory_(memory), data_(static_cast<BYTE*>(GlobalLock(memory))) {}
    ~LockedGlobal()
    {
        if (data_)
            GlobalUnlock(memory_);
    }
    LockedGlobal(const LockedGlobal&) = delete;
    LockedGlobal& operator=(const LockedGlobal&) = delete;
    std::span<BYTE> bytes() const { return {data_, data_ ? GlobalSize(memory_) : 0}; }

private:
    HGLOBAL memory_;
    BYTE* data_;
};

inline UniqueGlobal global_copy(std::span<const BYTE> bytes)
{
    UniqueGlobal memory(GlobalAlloc(GMEM_MOVEABLE, bytes.size()));
    if (LockedGlobal block(memory.get()); !block.bytes().empty())
        memcpy(block.bytes().data(), bytes.data(), bytes.size());
    return memory;
}
