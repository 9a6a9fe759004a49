#pragma once

#include "Client/DailyTask/PlayerDeeds.h"

namespace Game
{
class DailyTaskSystem;
class UserDailyTasks;

/// Has the player's deeds reported to the daily tasks.
class DailyTaskWatcher final : public Object
{
public:
    // Metres.

    /// So little is not worth a report.
    static constexpr float DistanceStep = 5;
    /// What may be lost if the game is killed in the city.
    static constexpr float LongestUnreported = 500;

    /// All but `deeds` must outlast the watcher's `Dispose`.
    DailyTaskWatcher(const PlayerDeeds& deeds, DailyTaskSystem& system, const UserDailyTasks& tasks,
                     const Content& content);
    void Dispose() { _disposables.Clear(); }

private:
    void WatchMissions(const PlayerDeeds& deeds);
    void WatchEvents(const PlayerDeeds& deeds);
    void WatchRide(const PlayerDeeds& deeds, const Content& content);

    /// The ridden way is reported in sums: when a task would be done by it, when the player enters the garage or
    /// leaves the world, and before too much has gathered.
    void IncrementDistance(float metres);
    void FlushDistanceChanges();

    DailyTaskSystem& _system;
    const UserDailyTasks& _tasks;
    /// Not reported yet.
    float _distanceTravelled = 0;
    DisposableGroup _disposables;
};
}
