#pragma once

#include "Client/City/TrafficCity.h"
#include "Client/Missions/Follow/FollowTargetFx.h"
#include "Client/Missions/Follow/IFollowTarget.h"

namespace Engine
{
class Collider;
class RigidBody;
}

namespace Game
{
class CarSpawnSettings;
class CarView;
class TemplatePool;
class TriggerEventDetector;

struct CampaignFollowCarTargetParams
{
    /// On the ground.
    std::vector<Vector3> Route;
    TrafficCarPreset CarPreset;
    /// An index of the settings' `CarSkins`.
    int CarSkinId = 0;
    Ref<Game::CarSpawnSettings> CarSpawnSettings;
    Ref<Game::TemplatePool> TemplatePool;
    FollowTargetFxParams FxParams;
};

/// A car that is followed in a campaign. It drives along a fixed route, whatever the lights say, waits for what is
/// ahead, and stops at the route's end.
class CampaignFollowCarTarget final : public InitializableComponent<CampaignFollowCarTargetParams>, public IFollowTarget
{
    GAME_COMPONENT(CampaignFollowCarTarget, CampaignFollowCarTargetParams)

    Vector3 WorldPosition() const override { return GetTransform().Position(); }
    void Dispose() override { InitializableComponentBase::Dispose(); }

private:
    void Init() override;
    void OnSomethingAhead(const Collider& other);
    void Drive();
    /// The place that many metres farther along the route.
    Vector3 Advance(float metres);

    Ref<CarView> _view;
    Ref<RigidBody> _rigidbody;
    /// Begins at the car's nose.
    Ref<TriggerEventDetector> _aheadTrigger;
    Ref<FollowTargetFx> _followTargetFx;
    /// Seconds from the last contact ahead until the car moves again.
    float _timeToStartMove = 1;

    /// An index of the route.
    size_t _nextPoint = 0;
    float _currentSpeed = 0;
    // Game times.
    double _blockedSince = 0;
    double _blockedUntil = 0;
    double _impatientUntil = 0;
};
}
