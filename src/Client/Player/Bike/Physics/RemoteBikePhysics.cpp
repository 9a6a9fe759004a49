#include "Client/Player/Bike/Physics/RemoteBikePhysics.h"

#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"
#include "RealtimeNetwork/Sync/SyncBikePhysics.h"

namespace Game
{
namespace
{
/// In m/s; a bike that is no faster stands.
constexpr float StandingSpeed = 0.05f;
/// The network player moves in physics steps and turns at each new pose; trailing it by this long hides both.
constexpr float TrailSeconds = 0.12f;
/// Metres. Nobody rides that far in the time it is trailed.
constexpr float LongestTrail = 20;
/// In m/s; what is left of a drift that has ended is dropped below it.
constexpr float FaintestDrift = 1;
/// Metres. Ground that is higher above a bike is a roof.
constexpr float DeepestSinking = 1.2f;
}

RemoteBikePhysics::RemoteBikePhysics(const BikeSettings& settings, const BikeParts& parts)
    : BikePhysics(settings, parts)
{
    _onPhysicsUpdated.Dispose();
    _onReset.Dispose();
    Streams::EveryPhysicsStep().Subscribe([this] { FixedTick(); }).AddTo(_disposables);
}

void RemoteBikePhysics::SyncPlayerNetworkData(SyncBikePhysics& record, bool isForce)
{
    _velocity = record.Velocity();
    _isAnyWheelGrounded.SetValue(record.IsAnyWheelsGrounded());
    _isAllWheelsGrounded.SetValue(record.IsAllWheelsGrounded());
    _isRearWheelGrounded.SetValue(record.IsRearWheelGrounded());
    FollowPose(record.GetTransform(), isForce);

    const auto ease = [isForce](float value, float target) {
        return isForce ? target : Math::Lerp(value, target, Time::Delta());
    };
    _leanAngle = ease(_leanAngle, record.LeanAngle());
    _steerAngle = ease(_steerAngle, record.SteerAngle());
    _wheeleeVisualAngle = ease(_wheeleeVisualAngle, record.VisualWheeleeAngle());
    // Easing never arrives, and the least drift power would smoke and leave marks for good.
    const float drift = ease(_isDrifting.Value(), record.DriftPower());
    _isDrifting.SetValue(record.DriftPower() == 0 && drift < FaintestDrift ? 0 : drift);
}

void RemoteBikePhysics::FollowPose(const Transform& target, bool isForce)
{
    Transform& bike = BikeTransform();
    const bool jumps = isForce || Distance(_trailingPosition, target.Position()) > LongestTrail;
    const float share = jumps ? 1 : 1 - std::exp(-Time::Delta() / TrailSeconds);
    _trailingPosition = Lerp(_trailingPosition, target.Position(), share);
    if (jumps || _groundProbes.IsDue(_trailingPosition))
        ProbeGround();
    bike.SetPose(_trailingPosition + _ontoGround, Slerp(bike.Rotation(), target.Rotation(), share));
}

// No suspension works here, and the straight way between two poses cuts through a ramp's crest.
void RemoteBikePhysics::ProbeGround()
{
    const Vector3 clearance = Vector3::Up * RearWheel().RestClearance();
    // It also looks a little below the tyres, so that a bike that is said to be on the ground does not hover.
    const float reach = DeepestSinking + (_isAnyWheelGrounded.Value() ? RearWheel().Radius() / 2 : 0);
    const std::optional<CastHit> ground =
        Physics::CastRay({_trailingPosition + clearance + Vector3::Up * DeepestSinking, Vector3::Down}, reach,
                         {.Layers = _parts.GroundLayers});
    _ontoGround = ground ? ground->Point - clearance - _trailingPosition : Vector3::Zero;
    _isOnGroundType.SetValue(ground && _isRearWheelGrounded.Value() ? _groundChecker.KindOf(*ground)
                                                                    : GroundPhysicMaterial::None);
}

void RemoteBikePhysics::FixedTick()
{
    if (!_parts.Body || !Rigidbody().GetSceneObject().IsActiveInScene() || !Transmission().IsInitialized().Value())
        return;
    if (_isAnyWheelGrounded.Value())
        Transmission().Tick();
    _isMoving.SetValue(SpeedMetersPerSecond() > StandingSpeed);
    AddDistance();
    RollWheels();
}

void RemoteBikePhysics::RollWheels()
{
    for (BikeWheelPhysics* wheel : {&FrontWheel(), &RearWheel()})
    {
        wheel->SetRpm(wheel->LinearSpeedToRpm(SignedSpeedKilometersPerHour()));
        wheel->UpdateMesh();
    }
}
}
