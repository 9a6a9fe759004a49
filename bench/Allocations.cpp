#include "Allocations.h"

#include <atomic>
#include <cstdlib>

namespace
{
/// Outside a count, `new` only reads this, so that no other measurement is slowed.
std::atomic<bool> isCounting = false;
std::atomic<int64_t> count = 0;
}

int64_t Bench::CountAllocations(const std::function<void()>& work)
{
    count = 0;
    isCounting = true;
    work();
    isCounting = false;
    return count;
}

void* operator new(size_t size)
{
    if (isCounting.load(std::memory_order_relaxed))
        ++count;
    if (void* const memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept
{
    std::free(memory);
}

void operator delete(void* memory, size_t) noexcept
{
    std::free(memory);
}
