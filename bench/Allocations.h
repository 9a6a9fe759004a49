#pragma once

#include <cstdint>
#include <functional>

namespace Bench
{
/// How often any thread of the program calls `new` while `work` runs.
int64_t CountAllocations(const std::function<void()>& work);
}
