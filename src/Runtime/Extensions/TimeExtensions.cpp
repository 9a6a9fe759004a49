#include "Runtime/Extensions/TimeExtensions.h"

#include "Engine/Base/SimulatedClock.h"
#include "Engine/Base/SteadyClock.h"

#include <algorithm>

namespace Game
{
DateTime UtcNow()
{
    if (const std::optional<double> simulated = SimulatedClock::CurrentDate())
        return EpochTime + std::chrono::floor<Ticks>(std::chrono::duration<double>(*simulated));
    // It goes on evenly. Who sets the clock of his computer while he plays would otherwise part the game, which has
    // asked for the date once, from the realm beside it.
    static const auto startOfUptime = std::chrono::system_clock::now() - SteadyClock::now().time_since_epoch();
    return std::chrono::floor<Ticks>(startOfUptime + SteadyClock::now().time_since_epoch());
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
