#pragma once

// The targets of the city's pursuits. They move as the traffic does, but only this client sees them.

#include "Client/Missions/Follow/FollowTargetFx.h"
#include "Client/Missions/Follow/IFollowTarget.h"
#include "Client/Player/LobbyBikeSpawner.h"
#include "Client/Traffic/CarAi.h"
#include "Client/Traffic/PedestrianAi.h"

namespace Game
{
struct FollowMissionCarTargetParams
{
    CarAiParams CarParams;
    FollowTargetFxParams FxParams;
    const Game::TrafficWaypoint* TrafficWaypoint = nullptr;
    /// Given for a target that is a bike.
    Ref<PlayerFactories> Factories;
};

class FollowMissionCarTarget : public InitializableComponent<FollowMissionCarTargetParams>, public IFollowTarget
{
    GAME_COMPONENT(FollowMissionCarTarget, FollowMissionCarTargetParams)

    const TrafficCarPreset& Preset() const { return _preset; }
    Vector3 WorldPosition() const override { return GetTransform().Position(); }
    void Dispose() override { InitializableComponentBase::Dispose(); }

protected:
    void Init() override;
    virtual void ModifyCarParams(CarAiParams& /*carParams*/) const {}
    const CarAi& Ai() const { return *_ai; }

private:
    TrafficCarPreset _preset;
    /// An index of the traffic's `CarSkins`.
    int _carSkinId = 0;
    Ref<CarAi> _ai;
    /// May be none.
    Ref<FollowTargetFx> _followTargetFx;
};

/// Driven like a car, on either side of its lane.
class FollowMissionBikeTarget final : public FollowMissionCarTarget
{
    GAME_COMPONENT(FollowMissionBikeTarget, FollowMissionCarTargetParams)

private:
    void Init() override;
    void ModifyCarParams(CarAiParams& carParams) const override;
    void Roll();

    int _bikeId = 0;
    /// Its place on the road.
    Ref<Transform> _anchor;

    LobbyBikeSpawner _bike;
};

struct FollowMissionPedestrianTargetParams
{
    PedestrianAiParams PedestrianParams;
    FollowTargetFxParams FxParams;
};

/// Walks briskly, and never pauses.
class FollowMissionPedestrianTarget final : public InitializableComponent<FollowMissionPedestrianTargetParams>,
                                            public IFollowTarget
{
    GAME_COMPONENT(FollowMissionPedestrianTarget, FollowMissionPedestrianTargetParams)

    Vector3 WorldPosition() const override { return GetTransform().Position(); }
    void Dispose() override { InitializableComponentBase::Dispose(); }

private:
    void Init() override;

    Ref<PedestrianAi> _ai;
    Ref<FollowTargetFx> _followTargetFx;
    /// Metres a second.
    float _speed = 2;
};
}
