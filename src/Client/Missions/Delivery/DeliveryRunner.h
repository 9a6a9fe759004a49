#pragma once

#include "Client/Missions/Delivery/IDeliveryRunSource.h"
#include "Shared/Missions/DeliveryTerms.h"

namespace Engine
{
class SceneObject;
}

namespace Game
{
class ActiveMissionObserver;
class CargoSystem;
class Content;
class DeliveryMission;
class DeliveryMissionPoint;
class IPlayer;
class MechanismController;
class PlayerMissionPointsInteractor;
class TemplatePool;

/// What deliveries are played with.
struct DeliveryWorld
{
    const Game::Content* Content = nullptr;
    Ref<IPlayer> Player;
    Ref<PlayerMissionPointsInteractor> Points;
    Ref<ActiveMissionObserver> Observer;
    Ref<CargoSystem> Cargo;
    Ref<MechanismController> Mechanisms;
    Ref<TemplatePool> Pool;
    Ref<DeliveryMissionPoint> PointTemplate;
    /// The parent of the points.
    Ref<SceneObject> City;
};

/// Plays deliveries in a world, one at a time, for every system that has some.
class DeliveryRunner final : public Object, public IDeliveryRunSource
{
public:
    explicit DeliveryRunner(const DeliveryWorld& world) : _world(world) {}

    const DeliveryWorld& World() const { return _world; }
    const ReadOnlyProperty<std::shared_ptr<DeliveryRun>>& CurrentRun() const override { return _currentRun; }

    /// Puts the start of a mission, or one of its ends, into the city.
    [[nodiscard]] Disposable ShowPoint(const DeliveryMission& mission, const MissionPointData& point) const;

    /// Takes the mission. Its run is the current one, and it is the active mission, until `owner` ends; `drop` is for
    /// the `ActiveMissionObserver`. It may have failed on return, so subscribe to its state afterwards.
    std::shared_ptr<DeliveryRun> Start(std::shared_ptr<DeliveryMission> mission,
                                       const std::optional<DeliveryProgress>& stored, std::function<void()> drop,
                                       DisposableGroup& owner);

private:
    DeliveryWorld _world;
    ReactiveProperty<std::shared_ptr<DeliveryRun>> _currentRun;
};
}
