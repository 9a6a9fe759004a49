#pragma once

#include "Client/Missions/Delivery/DeliveryMission.h"
#include "Client/Missions/IMissionsSystem.h"
#include "Client/Missions/PointInteractingStateMachine.h"
#include "Shared/Missions/DeliveryRewards.h"

namespace Game
{
class DeliveryRunner;
class MechanismModel;

/// One ride of a delivery: the cargo on the bike, the side task, the end points in the city and the stop in each. It
/// brings its mission to `Completed` or `Failed`, and takes all that out of the world again; what follows is for the
/// mission's system to do. It can be read afterwards. The `DeliveryRunner` makes it.
class DeliveryRun final
{
public:
    /// Takes the mission; with a stored progress, as far as it had come.
    DeliveryRun(DeliveryRunner& runner, std::shared_ptr<DeliveryMission> mission,
                const std::optional<DeliveryProgress>& stored);

    const std::shared_ptr<DeliveryMission>& Mission() const { return _mission; }
    /// Null without a side task.
    const std::shared_ptr<Game::MechanismModel>& MechanismModel() const { return _mechanismModel; }
    /// 0..100
    const ReadOnlyProperty<float>& CargoHealth() const { return _cargoHealth; }
    /// The side task's progress or the cargo's health has changed.
    Observable<> Progressed() const;

    DeliveryProgress Progress() const;
    /// What it would pay if it were completed now.
    DeliveryReward Reward() const;
    AnalyticsTask GetAnalyticsTask() const;
    int GetAnalyticsProgress() const;

    /// Breaks the ride off, if it has not ended.
    void Dispose() { _riding.Clear(); }

private:
    void LoadCargo();
    void StartMechanism();
    void ShowEndPoints();
    void WatchForStops();
    void FollowClosestEndPoint();
    void Restore(const DeliveryProgress& stored);

    DeliveryRunner& _runner;
    std::shared_ptr<DeliveryMission> _mission;
    std::shared_ptr<Game::MechanismModel> _mechanismModel;
    ReactiveProperty<float> _cargoHealth{100};
    PointInteractingStateMachine _stop;
    /// All that lasts only while the mission is `Taken`.
    DisposableGroup _riding;
};
}
