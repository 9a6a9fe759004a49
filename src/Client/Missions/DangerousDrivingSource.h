#pragma once

#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

namespace Game
{
class ITimeProvider;

/// Counts near misses, for stunts, side tasks and daily tasks. A copy is as good as the original.
class DangerousDrivingSource final
{
public:
    /// Never counts one.
    DangerousDrivingSource() = default;
    /// `carsPassed` gives the id of each car that the bike comes close to. `time` must outlast every watcher.
    DangerousDrivingSource(Observable<int> carsPassed, const ITimeProvider& time, int cooldownMs);

    /// Delivers for each near miss, but for the same car only after the cooldown. Each subscriber counts by itself.
    Observable<> StartWatching() const { return _nearMisses; }

private:
    Observable<> _nearMisses;
};
}
