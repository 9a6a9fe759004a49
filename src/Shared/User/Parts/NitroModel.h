#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"
#include "Shared/User/UserParts.h"

namespace Game
{
class Content;

/// The nitro of one bike: how much is left, its level, and what that level gives. Amounts are units of fuel.
class NitroModel
{
public:
    static constexpr int InitialNitroLevel = 1;

    /// The bike must be in the game data.
    NitroModel(const Content& content, int bikeId, int level = InitialNitroLevel, int amount = 0);

    int BikeId() const { return _bikeId; }
    const ReadOnlyProperty<int>& Amount() const { return _amount; }
    const ReadOnlyProperty<int>& Level() const { return _level; }

    /// What the shortest burst burns.
    int NitroStartAmount() const;

    int NitroCurrentMaxAmount() const { return Current().MaxAmount; }
    float NitroMaxSpeedRatio() const { return Current().SpeedRatio; }
    float NitroMaxAccelerationRatio() const { return Current().AccelerationRatio; }

    // At the last level these are the current values.
    int NextNitroCurrentMaxAmount() const { return Next().MaxAmount; }
    float NextNitroMaxSpeedRatio() const { return Next().SpeedRatio; }
    float NextNitroMaxAccelerationRatio() const { return Next().AccelerationRatio; }

    /// The capacity at the last level.
    int NitroTotalMaxAmount() const;

private:
    friend UserNitro;

    struct Performance
    {
        int MaxAmount;
        float SpeedRatio;
        float AccelerationRatio;
    };

    Performance Current() const;
    Performance Next() const;
    Performance At(int level) const;

    const Content& _content;
    int _bikeId;
    ReactiveProperty<int> _amount;
    ReactiveProperty<int> _level;
};
}
