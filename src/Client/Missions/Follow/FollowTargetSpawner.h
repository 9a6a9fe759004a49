#pragma once

#include "Engine/Scene/Asset.h"
#include "Shared/User/MissionData.h"

namespace Engine
{
class SceneObject;
}

namespace Game
{
class CarSpawner;
class FollowMissionCarTarget;
class FollowMissionPedestrianTarget;
class IFollowTarget;
class IServerPlayer;
class ITrafficCityProvider;
class PedestrianSpawner;
class PlayerFactories;
class TemplatePool;
struct FollowTargetFxParams;
struct PedestrianWaypoint;
struct TrafficWaypoint;

/// The templates of what can be followed, at least one of each.
class FollowTargetTemplates final : public Asset
{
    OBJECT_TYPE(FollowTargetTemplates)

    std::vector<Ref<FollowMissionCarTarget>> CarTargets;
    std::vector<Ref<FollowMissionCarTarget>> BikeTargets;
    std::vector<Ref<FollowMissionPedestrianTarget>> PedestrianTargets;
};

/// Puts the target of a pursuit on a lane or a sidewalk near the player: if it can, ahead of him, not yet too close,
/// and on its way from him.
class FollowTargetSpawner final : public Object
{
public:
    struct Params
    {
        Ref<FollowTargetTemplates> Templates;
        Ref<ITrafficCityProvider> TrafficCityProvider;
        Ref<Game::CarSpawner> CarSpawner;
        Ref<Game::PedestrianSpawner> PedestrianSpawner;
        Ref<PlayerFactories> Factories;
        Ref<TemplatePool> Pool;
        Ref<SceneObject> Parent;
    };

    explicit FollowTargetSpawner(const Params& params) : _params(params) {}

    /// The caller disposes it.
    IFollowTarget& Spawn(const FollowMissionGeneratedData& mission, const IServerPlayer& player) const;

private:
    IFollowTarget& SpawnCar(const FollowMissionCarTarget& original, const IServerPlayer& player,
                            const FollowTargetFxParams& fx) const;
    IFollowTarget& SpawnPedestrian(const IServerPlayer& player, const FollowTargetFxParams& fx) const;
    const TrafficWaypoint& FindCarWaypoint(const IServerPlayer& player, const FollowTargetFxParams& fx) const;
    const PedestrianWaypoint& FindPedestrianWaypoint(const IServerPlayer& player, const FollowTargetFxParams& fx) const;

    const Params _params;
};
}
