#pragma once

#include <chrono>
#include <ctime>

namespace Engine
{
/// Nobody can set it, and it also counts the time that the machine sleeps. Otherwise the game would be behind its
/// servers by that when it wakes up.
struct SteadyClock
{
    using duration = std::chrono::nanoseconds;
    using rep = duration::rep;
    using period = duration::period;
    using time_point = std::chrono::time_point<SteadyClock>;
    static constexpr bool is_steady = true;

    static time_point now()
    {
        timespec time{};
        clock_gettime(CLOCK_BOOTTIME, &time);
        return time_point(std::chrono::seconds(time.tv_sec) + duration(time.tv_nsec));
    }
};
}
