/*
 * Sets the targets of a pursuit moving with the traffic's own AI, after adjusting its parameters
 * on a copy. The car's Init passes them through ModifyCarParams, a hook that the bike overrides,
 * and then starts the drive. The bike adds a visible bike at its anchor and, in every frame, hands
 * the AI's speed on to it. The pedestrian only changes the settings of its walk.
 */
#include "Client/Missions/Follow/FollowTargets.h"

#include "Client/Player/Bike/Physics/RemoteBikePhysics.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Engine/Base/Random.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(FollowMissionCarTarget, Component, FIELD(_preset), FIELD(_carSkinId), FIELD(_ai), FIELD(_followTargetFx));
DESCRIBE_TYPE(FollowMissionBikeTarget, FollowMissionCarTarget, FIELD(_bikeId), FIELD(_anchor));
DESCRIBE_TYPE(FollowMissionPedestrianTarget, Component, FIELD(_ai), FIELD(_followTargetFx), FIELD(_speed));

namespace
{
/// Seconds; longer than any pursuit.
constexpr float EndlessWalk = 9999;
}

void FollowMissionCarTarget::Init()
{
    CarAiParams carParams = InputParams().CarParams;
    // This has to come before the AI's Init, which receives the changed copy.
    ModifyCarParams(carParams);
    _ai->Init(carParams).AddTo(Disposables());
    _ai->ChangeCarSkin(_carSkinId);
    _ai->Show();
    _ai->StartDrive(*InputParams().TrafficWaypoint);
    if (_followTargetFx)
        _followTargetFx->Init(InputParams().FxParams).AddTo(Disposables());
}

void FollowMissionBikeTarget::Init()
{
    // The base goes first, because Roll reads the speed of the AI that is initialised there.
    FollowMissionCarTarget::Init();
    _bike.Init({.Factories = InputParams().Factories, .Anchor = _anchor, .HasRider = true}).AddTo(Disposables());
    _bike.Spawn(_bikeId);
    Streams::EveryFrame().Subscribe([this] { Roll(); }).AddTo(Disposables());
}

// In half of the cases the bike takes the mirrored place: 0.25 becomes 0.75, while 0.5 stays in
// the middle.
void FollowMissionBikeTarget::ModifyCarParams(CarAiParams& carParams) const
{
    // The ratio counts from the lane's left edge.
    if (Random::Shared().Chance(0.5f))
        carParams.CarPreset.LaneShiftRatio = 1 - carParams.CarPreset.LaneShiftRatio;
}

void FollowMissionBikeTarget::Roll()
{
    // Without a skin there is nothing to pose, and the bike's value is not touched.
    const Ref<PlayerBikeSkin> skin = _bike.Skin();
    if (!skin)
        return;
    // The cast is to a reference, so it throws if the bike has any other physics.
    auto& physics = dynamic_cast<RemoteBikePhysics&>(_bike.Bike().Value()->Physics());
    physics.SetVelocity(GetTransform().Forward() * Ai().Speed());
    skin->ShowPosture(
        {.FrontSpin = physics.FrontWheel().LocalRotation(), .RearSpin = physics.RearWheel().LocalRotation()});
}

void FollowMissionPedestrianTarget::Init()
{
    PedestrianAiParams walk = InputParams().PedestrianParams;
    // With the least and the greatest speed equal, no range is left between them.
    walk.Settings.MinSpeedMovement = walk.Settings.MaxSpeedMovement = _speed;
    walk.Settings.MaxTimeToStop = EndlessWalk;
    walk.Settings.DurationStop = 0;
    _ai->Init(walk).AddTo(Disposables());
    _followTargetFx->Init(InputParams().FxParams).AddTo(Disposables());
}
}
