#pragma once

#include "Runtime/Extensions/TimeExtensions.h"

namespace Game
{
/// The clock of what all riders of a room must see alike.
class ITimeProvider
{
public:
    virtual ~ITimeProvider() = default;

    /// Seconds since the start. A float would count in steps of a second once a room is some months old.
    virtual double GetCurrentTime() const = 0;
    virtual void SetTime(DateTime createTime) = 0;
};

/// Counts from the room's creation, by the device's clock in universal time.
class ClientTimeProvider final : public ITimeProvider
{
public:
    explicit ClientTimeProvider(DateTime createTime) : _createTime(createTime) {}

    double GetCurrentTime() const override { return std::chrono::duration<double>(UtcNow() - _createTime).count(); }
    void SetTime(DateTime createTime) override { _createTime = createTime; }

private:
    DateTime _createTime;
};
}
