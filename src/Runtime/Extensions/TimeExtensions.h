#pragma once

#include "Runtime/Game.h"

#include <chrono>
#include <ctime>

namespace Game
{
/// 100 nanoseconds each.
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
/// A moment in universal time.
using DateTime = std::chrono::sys_time<Ticks>;

constexpr DateTime EpochTime{};
/// The last second that fits a signed 32-bit time stamp, in the year 2038.
constexpr DateTime MaxUnixDateTime = EpochTime + std::chrono::seconds(INT32_MAX);

/// By the device's clock, as it was when the program first asked.
DateTime UtcNow();
/// Whole seconds since `EpochTime`, held between that and `MaxUnixDateTime`.
int64_t ToTimestamp(DateTime date);
/// The moment as the device's calendar and clock show it.
std::tm ToLocalTime(int64_t unixSeconds);
}
