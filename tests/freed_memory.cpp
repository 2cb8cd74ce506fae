// Linked into every test program: who still uses freed memory crashes there, as does who frees a block after writing
// past its end, or twice. Freed blocks are filled with addresses that do not exist and not given out for a while.
#include <atomic>
#include <cstdint>
#include <cstdlib>
#include <new>

struct alignas(16) BlockHead {
    size_t size;
    uintptr_t mark;
};

static constexpr uintptr_t in_use = 0x5AFE, freed = 0xDEAD, nowhere = uintptr_t{0xDDDD} << (sizeof(void*) * 8 - 16);
static constexpr unsigned most_kept = 4096;
static constexpr size_t largest_kept = 1 << 16;
static std::atomic<BlockHead*> kept[most_kept];
static std::atomic<unsigned> next_kept;

static uintptr_t* words(BlockHead* block) { return reinterpret_cast<uintptr_t*>(block + 1); }
static size_t count(const BlockHead* block) { return (block->size + sizeof(uintptr_t) - 1) / sizeof(uintptr_t); }

void* operator new(size_t size)
{
    const size_t room = (size + sizeof(uintptr_t) - 1) / sizeof(uintptr_t) * sizeof(uintptr_t);
    auto block =
        size < SIZE_MAX / 2 ? static_cast<BlockHead*>(malloc(sizeof(BlockHead) + room + sizeof nowhere)) : nullptr;
    if (!block)
        throw std::bad_alloc();
    *block = {size, in_use};
    words(block)[count(block)] = nowhere;
    return block + 1;
}

void operator delete(void* memory) noexcept
{
    if (!memory)
        return;
    BlockHead* block = static_cast<BlockHead*>(memory) - 1;
    if (block->mark != in_use || words(block)[count(block)] != nowhere)
        __builtin_trap();
    block->mark = freed;
    // Each word differs, so that a freed range of elements is never empty.
    for (size_t word = 0; word < count(block); ++word)
        words(block)[word] = nowhere + word * 0x1000;
    free(block->size > largest_kept ? block : kept[next_kept++ % most_kept].exchange(block));
}

void operator delete(void* memory, size_t) noexcept { operator delete(memory); }
