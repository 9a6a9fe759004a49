#include "Client/CameraSystem/CameraReactions.h"

#include "Client/CameraSystem/CameraFieldOfViewHandler.h"
#include "Client/CameraSystem/CameraSettings.h"
#include "Client/Nitro/NitroRuntimeModel.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/CollisionPredictionHelper.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/PlayerBikeView.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Tween/Tweens.h"
#include "Runtime/Utils.h"

namespace Game
{
DESCRIBE_TYPE(CameraJumpReaction, Component, FIELD(_reactionDuration), FIELD(_timeToCollision),
              FIELD(_flightDurationMinWeight), FIELD(_flightDurationMaxWeight), FIELD(_fovIncrease),
              FIELD(_xAxisRotationOffset));
DESCRIBE_TYPE(CameraLandReaction, Component, FIELD(_behaviourSettings), FIELD(_verticalVelocityDeltaThreshold),
              FIELD(_lowestPoint), FIELD(_duration), FIELD(_customCurve));
DESCRIBE_TYPE(CameraNitroReaction, Component);

namespace
{
constexpr float NitroSmoothSeconds = 0.1f;
}

void CameraReactionBase::WatchWhileNot(const ReadOnlyProperty<bool>& isGrounded)
{
    const auto step = [this] {
        if (!ShouldReact())
            return;
        _watch.Clear();
        React();
    };
    isGrounded.SkipCurrent()
        .Filter([this] { return !Player().IsCrashed().Value(); })
        .Subscribe([this, step](bool is) {
            _release.Clear();
            if (is)
                _release = Streams::Every(Phase::PhysicsStepEnd).Skip(1).Subscribe([this] {
                    _watch.Clear();
                    _release.Clear();
                });
            else
                _watch = Streams::Every(Phase::PhysicsStepEnd).Subscribe(step);
        })
        .AddTo(Disposables());

    const auto rest = [this] {
        _watch.Clear();
        _release.Clear();
        ReturnToRest();
    };
    Streams::Merge(Player().IsCrashed().When(true), Player().Respawned()).Subscribe(rest).AddTo(Disposables());
    AtDispose(rest);
}

void CameraJumpReaction::Init()
{
    WatchWhileNot(Player().IsAllWheelsGrounded());
}

bool CameraJumpReaction::ShouldReact() const
{
    return !Player().IsAnyWheelGrounded().Value();
}

void CameraJumpReaction::React()
{
    // In a jump that follows another at once, the view is still on its way back.
    if (!_widening.IsActive())
        _initialFov = InputParams().FovHandler->CurrentFOV();
    const float weight = Utils::GetNormalizedPercentFromRange(Player().Bike().Value()->View().GetTimeInAir(),
                                                              _flightDurationMinWeight, _flightDurationMaxWeight);
    GlideTo(_initialFov + weight * _fovIncrease, weight * _xAxisRotationOffset, _reactionDuration);
    _landingPrediction = Streams::EveryPhysicsStep().Subscribe([this] { LookForLanding(); });
}

void CameraJumpReaction::LookForLanding()
{
    const Ref<BikePhysics> bike = Player().BikePhysicsProvider().Value();
    const bool isInFlight = bike && !bike->IsAllWheelsGrounded().Value();
    if (isInFlight && !CollisionPredictionHelper::WillCollide(bike->Rigidbody(), _timeToCollision))
        return;
    _landingPrediction.Clear();
    GlideTo(_initialFov, 0, _timeToCollision);
}

void CameraJumpReaction::GlideTo(float fieldOfView, float tilt, float seconds)
{
    const Ref<CameraFieldOfViewHandler> view = InputParams().FovHandler;
    _tilt = Tweens::RotateLocal(GetTransform(), {tilt, 0, 0}, seconds).SetUnscaledTime();
    _widening =
        Tweens::Between(view->CurrentFOV(), fieldOfView, seconds, [view](float degrees) { view->OverrideFOV(degrees); })
            .SetUnscaledTime()
            .SetOwner(view)
            .OnCompleted([this, view] {
                view->CompleteOverride();
                if (!_landingPrediction.IsActive())
                    _widening.Clear();
            });
}

void CameraJumpReaction::ReturnToRest()
{
    _landingPrediction.Clear();
    _tilt.Clear();
    _widening.Clear();
    GetTransform().SetLocalRotation({});
    if (const Ref<CameraFieldOfViewHandler> view = InputParams().FovHandler)
        view->CompleteOverride();
}

void CameraLandReaction::Init()
{
    WatchWhileNot(Player().IsAnyWheelGrounded());
}

bool CameraLandReaction::ShouldReact() const
{
    return Player().VelocityDelta().Y >= _verticalVelocityDeltaThreshold;
}

void CameraLandReaction::React()
{
    const float weight = Utils::GetNormalizedPercentFromRange(
        Player().BikePhysicsProvider().Value()->HorizontalSpeedKilometersPerHour(),
        _behaviourSettings->MinSpeedWeightThreshold, _behaviourSettings->MaxSpeedWeightThreshold);
    ReturnToRest();
    if (weight > 0)
        _dip = Tweens::MoveLocal(GetTransform(), _lowestPoint * weight, _duration * weight)
                   .SetEase(_customCurve)
                   .SetUnscaledTime();
}

void CameraLandReaction::ReturnToRest()
{
    _dip.Clear();
    GetTransform().SetLocalPosition({});
}

void CameraNitroReaction::Init()
{
    _running = 0;
    _smooth = 0;
    Streams::EveryFrame().Subscribe([this] { Tick(); }).AddTo(Disposables());
}

// A jump's tween runs later in the frame, and so has the last word on the field of view.
void CameraNitroReaction::Tick()
{
    const auto& [player, view, nitro] = InputParams();
    if (!nitro->IsActive().Value())
    {
        _running = 0;
        return view->CompleteOverride();
    }
    if (!player->Bike().Value() || player->IsCrashed().Value() || !player->IsAnyWheelGrounded().Value())
        return;
    _running += Time::Delta();
    // The curve begins at the narrowest view, and nitro at speed must not begin by narrowing it.
    const float speed = player->BikePhysicsProvider().Value()->SpeedKilometersPerHour();
    const CameraFOVSettings& settings = view->Settings();
    const float target = std::max(settings.NitroFieldOfViewAfter(_running), settings.FieldOfViewAt(speed));
    view->OverrideFOV(Math::SmoothDamp(view->CurrentFOV(), target, _smooth, NitroSmoothSeconds, Time::Delta()));
}
}
