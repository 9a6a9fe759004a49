#pragma once

#include <cstdint>

namespace Game
{
constexpr int64_t SecondsPerDay = 24 * 60 * 60;

/// The server's days begin at midnight UTC.
constexpr int64_t UtcDayStart(int64_t time)
{
    return time - time % SecondsPerDay;
}

/// The server's clock. All times are Unix seconds.
class IServerTimeSystem
{
public:
    virtual ~IServerTimeSystem() = default;

    virtual int64_t GetTimeSec() const = 0;
    virtual int64_t GetDayStartTime(int64_t time) const { return UtcDayStart(time); }
    virtual int64_t GetNextDayStartTime(int64_t time) const { return UtcDayStart(time) + SecondsPerDay; }
};
}
