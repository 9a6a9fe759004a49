/*
 * Turns the rotation, wheel contacts and crashes of the player's bike into the events that a jump
 * is scored by. The rotation and flip watchers both feed the turn of each frame into running sums,
 * one to count loops and swings, the other to notice a flip. A detected flip arms the landing
 * watcher, which rates the next wheel contact and then disarms itself. The condition watcher works
 * apart from them and only keeps a flag. The rotation watcher is idle until it is reset from
 * outside; the others run from construction.
 */
#include "Client/Stunts/StuntWatchers.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/PlayerCore.h"
#include "Engine/Base/Format.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Runtime/Log.h"
#include "Shared/User/Parts/UserStunts.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
constexpr float WideTurn = 90;
constexpr float FullLoop = 360;
}

void AngleSweep::Add(float turn)
{
    // Both bounds start at 0, so the starting angle counts as visited: turns of 50 and then -100
    // leave Sum at -50, the bounds at -50 and 50, and a range of 100.
    Sum += turn;
    Lowest = std::min(Lowest, Sum);
    Highest = std::max(Highest, Sum);
}

TurnMeter::Turn TurnMeter::Step(Quaternion rotation)
{
    // The old forward direction is expressed in the bike's present axes and compared with forward.
    // Only this one direction is tracked, so a pure roll about it gives no turn.
    const Vector3 turn = Quaternion::FromTo(rotation.Inverse() * _previousDirection, Vector3::Forward).ToEuler();
    // This overwrites the old direction, so it has to follow the comparison.
    Start(rotation);
    return {.Pitch = Math::DeltaAngle(0, turn.X), .Yaw = Math::DeltaAngle(0, turn.Y)};
}

StuntConditionWatcher::StuntConditionWatcher(const UserStunts& userStunts, const Content& content,
                                             const PlayerCore& player)
    : _userStunts(userStunts), _content(content), _player(player)
{
    const auto put = player.Bike().SwitchToLatest(
        [](Ref<PlayerBike> bike) { return bike ? bike->Physics().OnReset() : Observable<>(); });
    // Each of these signals only prompts a fresh check. Nothing is polled between them, so the
    // flag keeps its value until the next one.
    _watching = Streams::Merge(player.Bike(), FollowBike(player, &BikePhysics::IsCrashed),
                               FollowBike(player, &BikePhysics::IsAnyWheelGrounded), put)
                    .Subscribe([this] { _stuntsAvailable.SetValue(IsLongFlight()); });
}

bool StuntConditionWatcher::IsLongFlight() const
{
    const Ref<PlayerBike> bike = _player.Bike().Value();
    if (!bike || bike->Physics().IsCrashed().Value() || bike->Physics().IsAnyWheelGrounded().Value())
        return false;
    // A bike that was just stood up has not found the ground yet.
    if (bike->Physics().Velocity() == Vector3::Zero || _userStunts.EquippedStunts().empty())
        return false;

    // The longest equipped stunt sets the bar: base times of 1 and 1.5 seconds need 2 seconds in
    // the air. Codes without a record are passed over.
    float requiredTime = 0;
    for (const UserStunts::EquippedStunt& equipped : _userStunts.EquippedStunts())
        if (const WebContent::Stunts* stunt = _content.Stunts.Find(equipped.Code))
            requiredTime = std::max(requiredTime, stunt->RespectTimeBase.Seconds() + TimeToSpare);
    return _player.GetTimeInAir() >= requiredTime;
}

void StuntRotationWatcher::ResetWatch()
{
    _meter.Start(_player.WorldRotation());
    _verticalRotation = 0;
    _horizontalRotation = {};
    _frames = Streams::EveryFrame().Subscribe([this] { Update(); });
}

void StuntRotationWatcher::StopWatch()
{
    // The sum survives the stop for `VerticalRange`, so without this test a second stop would
    // report the same remainder again.
    const bool wasWatching = _frames.IsActive();
    _frames.Clear();
    if (wasWatching && _verticalRotation != 0)
        _currentVerticalRotationEnded.Execute(_verticalRotation);
}

void StuntRotationWatcher::Update()
{
    const TurnMeter::Turn turn = _meter.Step(_player.WorldRotation());
    _verticalRotation += turn.Pitch;
    _horizontalRotation.Add(turn.Yaw);

    if (_horizontalRotation.Range() > WideTurn)
    {
        _horizontalRotation = {};
        _horizontalStunt.Execute();
    }
    // Unlike the yaw, the pitch is a plain signed sum, so 200 degrees one way and 200 back come to
    // 0. It is zeroed before the events go out, and the overshoot goes with the reported loop
    // instead of into the next.
    if (VerticalRange() > FullLoop)
    {
        _currentVerticalRotationEnded.Execute(std::exchange(_verticalRotation, 0));
        _verticalStunt.Execute();
    }
}

StuntFlipWatcher::StuntFlipWatcher(const PlayerCore& player, int minRotation)
    : _player(player), _minRotation(minRotation)
{
    FollowBike(player, &BikePhysics::IsAnyWheelGrounded)
        .Subscribe([this](bool isGrounded) { isGrounded ? _frames.Clear() : StartWatch(); })
        .AddTo(_disposables);
    player.IsCrashed().When(true).Subscribe([this] { _flipDetected.Execute(false); }).AddTo(_disposables);
}

void StuntFlipWatcher::Dispose()
{
    _disposables.Clear();
    _frames.Clear();
}

void StuntFlipWatcher::StartWatch()
{
    _meter.Start(_player.Bike().Value()->GetTransform().Rotation());
    _pitch = {};
    // Frames in which the player is not ready are skipped; the meter keeps its last direction, so
    // the next step spans the gap.
    _frames = Streams::EveryFrame().Filter([this] { return _player.CheckIsReady(); }).Subscribe([this] { Update(); });
}

void StuntFlipWatcher::Update()
{
    _pitch.Add(_meter.Step(_player.WorldRotation()).Pitch);
    if (_pitch.Range() <= _minRotation)
        return;
    // Ending the watch here keeps it to one detection until the next take-off.
    _frames.Clear();
    _flipDetected.Execute(true);
}

StuntLandingWatcher::StuntLandingWatcher(const StuntFlipWatcher& flips, const PlayerCore& player, float idealAngle,
                                         float goodAngle)
    : _player(player), _idealAngle(idealAngle), _goodAngle(goodAngle)
{
    // A crash arrives here as false and cancels a pending rating; a flip first drops the old
    // contacts, so that no wheel is listened to twice.
    _flips = flips.FlipDetected().Subscribe([this](bool isFlip) {
        _contacts.Clear();
        if (isFlip)
            AwaitContact();
    });
}

void StuntLandingWatcher::Dispose()
{
    _flips.Clear();
    _contacts.Clear();
}

void StuntLandingWatcher::AwaitContact()
{
    const BikePhysics& bike = _player.Bike().Value()->Physics();
    for (const BikeWheelPhysics* wheel : {&bike.FrontWheel(), &bike.RearWheel()})
        wheel->SurfaceInContact().SkipCurrent().Subscribe([this, wheel] { Rate(*wheel); }).AddTo(_contacts);
    // A bike that is put somewhere else has not landed there.
    Streams::Merge(bike.OnReset(), _player.Bike().SkipCurrent())
        .Subscribe([this] { _contacts.Clear(); })
        .AddTo(_contacts);
}

void StuntLandingWatcher::Rate(const BikeWheelPhysics& wheel)
{
    // The first contact decides; the second wheel is no longer heard.
    _contacts.Clear();
    const BikePhysics& bike = _player.Bike().Value()->Physics();
    if (bike.IsCrashed().Value())
        return;

    const Vector3 axis =
        (bike.FrontWheel().GetTransform().Position() - bike.RearWheel().GetTransform().Position()).Normalized();
    // The angle is taken against the ground's own plane, so a bike parallel to a steep slope still
    // gets 0. With limits of 10 and 25, an angle of 9 is ideal, 10 is good and 25 gets no rating.
    const float surfaceAngle = Angle(axis, ProjectOnPlane(axis, wheel.GroundNormal().Normalized()).Normalized());
    if (bike.GetGroundNormal().Y <= Math::ShortestDirection)
        Log::Info(Format("isBikeDirectionUp:False surfaceAngle:{0}", surfaceAngle));
    else if (surfaceAngle < _idealAngle)
        _landing.Execute(LandingResult::Ideal);
    else if (surfaceAngle < _goodAngle)
        _landing.Execute(LandingResult::Good);
}
}
