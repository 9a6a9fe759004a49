#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
class PlayerBike;

/// A player, as cameras and controls see one.
class IPlayer
{
public:
    /// None while the player has no bike. A bike is published after it was initialised.
    virtual const ReadOnlyProperty<Ref<PlayerBike>>& Bike() const = 0;

protected:
    ~IPlayer() = default;
};
}
