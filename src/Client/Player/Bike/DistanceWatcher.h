#pragma once

#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

namespace Game
{
class IPlayer;
}

namespace Game::Bike
{
/// Counts the way that a player rides in steps of so many metres.
class DistanceWatcher
{
public:
    DistanceWatcher(float stepDistance, Ref<IPlayer> player) : _stepDistance(stepDistance), _player(player) {}

    /// The step's length, each time another is ridden. Counting begins anew at each respawn, and not before the first.
    /// The stream does not need the watcher to live.
    Observable<float> StartWatching() const;

private:
    float _stepDistance;
    Ref<IPlayer> _player;
};
}
