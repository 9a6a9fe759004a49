#include "Runtime/Extensions/TimeExtensions.h"

#include "Engine/Base/SimulatedClock.h"

#include <algorithm>

namespace Game
{
DateTime UtcNow()
{
    if (const std::optional<double> simulated = SimulatedClock::CurrentDate())
        return EpochTime + std::chrono::floor<Ticks>(std::chrono::duration<double>(*simulated));
    return std::chrono::floor<Ticks>(std::chrono::system_clock::now());
}

int64_t ToTimestamp(DateTime date)
{
    return std::chrono::floor<std::chrono::seconds>(std::clamp(date, EpochTime, MaxUnixDateTime) - EpochTime).count();
}

std::tm ToLocalTime(int64_t unixSeconds)
{
    const std::time_t time = unixSeconds;
    std::tm local{};
    localtime_r(&time, &local);
    return local;
}
}
