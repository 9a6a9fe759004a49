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
class ITrafficCityProvider;
class PedestrianSpawner;
class PlayerFactories;
class TemplatePool;
struct FollowTargetFxParams;
struct PedestrianWaypoint;
struct TrafficWaypoint;

/// At least one of each.
class FollowTargetTemplates final : public Asset
{
    OBJECT_TYPE(FollowTargetTemplates)

    std::vector<Ref<FollowMissionCarTarget>> CarTargets;
    std::vector<Ref<FollowMissionCarTarget>> BikeTargets;
    std::vector<Ref<FollowMissionPedestrianTarget>> PedestrianTargets;
};

/// Puts the target of a pursuit on a lane or a sidewalk near the player.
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
    IFollowTarget& Spawn(const FollowMissionGeneratedData& mission, Vector3 playerPosition) const;

private:
    IFollowTarget& SpawnCar(const FollowMissionCarTarget& original, Vector3 playerPosition,
                            const FollowTargetFxParams& fx) const;
    IFollowTarget& SpawnPedestrian(Vector3 playerPosition, const FollowTargetFxParams& fx) const;
    const TrafficWaypoint& FindCarWaypoint(Vector3 playerPosition) const;
    const PedestrianWaypoint& FindPedestrianWaypoint(Vector3 playerPosition) const;

    const Params _params;
};
}
