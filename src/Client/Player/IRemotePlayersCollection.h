#pragma once

#include "Engine/Reactive/ReactiveDictionary.h"
#include "Runtime/Game.h"

namespace Game
{
class PlayerBase;

class IRemotePlayersCollection
{
public:
    using Players = ReactiveDictionary<int64_t, Ref<PlayerBase>>;

    /// All players of the room; the own one is among them.
    virtual const Players& RemotePlayersByNetId() const = 0;

protected:
    ~IRemotePlayersCollection() = default;
};
}
