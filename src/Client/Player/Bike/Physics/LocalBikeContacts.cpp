// Contacts, crash and reset of `LocalBikePhysics`.

#include "Client/Player/Bike/Physics/LocalBikePhysics.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"

namespace Game
{
namespace
{
// Cosines of the angle between a surface's normal and the bike's up.
/// Above it, a wheel comes down on the surface.
constexpr float LandingCosine = 0.75f;
/// Below it, the surface is in the way rather than underneath.
constexpr float ObstacleCosine = 0.5f;
/// Within it of 0, an upright bike meets a plumb wall, which only stops it unless the impact turns it.
constexpr float WallCosine = 0.001f;
/// Below it, the bike is turned over by more than 120 degrees.
constexpr float TurnedOverCosine = -0.5f;

constexpr int StepsOfAnImpact = 5;

/// A bike that meets the ground at no more than this many degrees only grazes it.
constexpr float GrazingAngle = 50;
/// How far the ray for a surface's normal goes, as a multiple of the way to the contact.
constexpr float NormalRayReach = 1.5f;
/// A wall that is met within this many degrees of head-on stops the bike.
constexpr float HeadOnAngle = 35;
/// The m/s that the tyre keeps against any other: enough to stay in gear, and to shove the bike round and along it.
constexpr float WallPushSpeed = 3.5f;
/// A bike that scrapes along a wall leaves it by centimetres again and again. Only what it has not touched for this
/// many seconds can be hit anew.
constexpr double SecondsBetweenHits = 0.1;
/// Above this cosine, what is touched next faces the same way: the next piece of a wall, or the next house of a row.
constexpr float SameFrontCosine = 0.9f;
/// Metres; a bike that has covered less has only settled on its wheels.
constexpr float ShortestRide = 1;

/// The share of an impact that reaches the bike: the lighter a loose thing is, the less of it.
float ImpactShare(const RigidBody& bike, Ref<RigidBody> other)
{
    return other && !other->IsKinematic() ? other->Mass() / (other->Mass() + bike.Mass()) : 1;
}

/// One car or one house, of however many colliders.
Ref<SceneObject> ThingOf(const Contact& contact)
{
    return contact.OtherBody ? &contact.OtherBody->GetSceneObject() : &contact.OtherCollider->GetSceneObject();
}

/// None for a car or a loose thing: the wall behind it is hit anew.
Vector3 FrontOf(const Contact& contact, Vector3 normal)
{
    return contact.OtherBody ? Vector3::Zero : normal;
}
}

void LocalBikePhysics::OnContactBegun(const Contact& contact)
{
    if (_isCrashed.Value())
        return;
    _lastCollision = contact;
    const Vector3 normal = GetHitNormal(contact);
    const Vector3 otherVelocity = contact.OtherBody ? contact.OtherBody->Velocity() : Vector3::Zero;
    const float closingSpeed = std::max(Dot(otherVelocity - _velocityInPreviousFrame, normal), 0.0f);
    const float impact = closingSpeed * ImpactShare(Rigidbody(), contact.OtherBody);
    const float speedBefore = _velocityInPreviousFrame.Length() * KilometersPerHourPerMeterPerSecond;

    const float cosine = Dot(normal, _rotationBeforeImpact * Vector3::Up);
    const bool isGuard = IsWheelGuard(contact.OwnCollider);
    const bool isLanding = isGuard && cosine > LandingCosine;
    const bool isTurnedOver = normal.Y > 0 && cosine < TurnedOverCosine;
    const bool isPlumb = std::abs(cosine) < WallCosine && std::abs(Dot(normal, BikeTransform().Up())) < WallCosine;
    const bool isTooHard = impact * KilometersPerHourPerMeterPerSecond > _settings.CrashSpeed;
    if (isTooHard && cosine < ObstacleCosine)
        _impactStepsLeft = StepsOfAnImpact;

    if (isTurnedOver || (isTooHard && !isLanding && !isPlumb))
    {
        Rigidbody().SetVelocity(Velocity() - normal * impact);
        SetCrashed(true);
        _onCollision.Execute({speedBefore, contact, true});
    }
    else if (cosine < ObstacleCosine && !isGuard)
    {
        SyncRearWheelRpmWithBikeSpeed();
        StallAgainst(normal);
        TellHit({speedBefore, contact, false}, normal);
    }
    else
        OnGroundLikeContact({speedBefore, contact, false}, normal, isLanding);
}

void LocalBikePhysics::OnGroundLikeContact(const BikeCollision& collision, Vector3 normal, bool isLanding)
{
    const auto grazes = [this](Vector3 along) { return Angle(_velocityInPreviousFrame, along) <= GrazingAngle; };
    if (_isAllWheelsGrounded.Value() && grazes(Cross(BikeTransform().Right(), normal)))
        return;
    SyncRearWheelRpmWithBikeSpeed();
    if (!isLanding && !grazes(ProjectOnPlane(_velocityInPreviousFrame, normal)))
        TellHit(collision, normal);
}

void LocalBikePhysics::TellHit(const BikeCollision& collision, Vector3 normal)
{
    if (ContinuesHit(*collision.Collision, normal))
        return;
    _hits.push_back({ThingOf(*collision.Collision), FrontOf(*collision.Collision, normal), Time::Now()});
    _onCollision.Execute(collision);
}

bool LocalBikePhysics::ContinuesHit(const Contact& contact, Vector3 normal)
{
    std::erase_if(_hits, [](const Hit& hit) { return Time::Now() - hit.LastTouch > SecondsBetweenHits; });
    const Ref<SceneObject> thing = ThingOf(contact);
    const Vector3 front = FrontOf(contact, normal);
    const auto hit = std::ranges::find_if(
        _hits, [&](const Hit& hit) { return hit.Thing == thing || Dot(hit.Front, front) > SameFrontCosine; });
    if (hit == _hits.end())
        return false;
    *hit = {thing, hit->Front, Time::Now()};
    return true;
}

void LocalBikePhysics::OnContactContinuing(const Contact& contact)
{
    ContinuesHit(contact, contact.Points().front().Normal);
    if (_isCrashed.Value() || IsWheelGuard(contact.OwnCollider))
        return;
    StallAgainst(contact.Points().front().Normal);
    auto& stay = contact.OwnCollider == _parts.MainCollider ? _mainColliderCollisionStay : _otherColliderCollisionStay;
    stay.Execute({SpeedKilometersPerHour(), contact, false});
}

// The drive acts at the ground and a wall at the body's height, so a bike that drove on would rear up and climb it.
void LocalBikePhysics::StallAgainst(Vector3 normal)
{
    const Vector3 driven = BikeTransform().Forward() * Math::Sign(RearWheel().Rpm());
    if (!_isAnyWheelGrounded.Value() || normal.Y >= ObstacleCosine || Dot(normal, driven) >= 0)
        return;
    const float push = Angle(driven, -normal) > HeadOnAngle ? WallPushSpeed : 0;
    const float allowed = std::max(Dot(Velocity(), driven), push);
    if (std::abs(RearWheel().LinearSpeedMetersPerSecond()) > allowed)
        SyncRearWheelRpmWith(driven * allowed);
    Rigidbody().SetLocalAngularVelocity(Rigidbody().LocalAngularVelocity().WithX(0));
    TakeBackRearing(Math::Sign(RearWheel().Rpm()));
}

// The solver has turned a part of the push into pitch before anyone is told of the contact.
void LocalBikePhysics::TakeBackRearing(float drivenSide)
{
    const auto steepness = [](Quaternion rotation) {
        return Math::Degrees(std::asin(Math::Clamp((rotation * Vector3::Forward).Y, -1, 1)));
    };
    const Quaternion rotation = Rigidbody().Rotation();
    const float rise = steepness(rotation) - steepness(_rotationBeforeImpact);
    if (rise * drivenSide > 0)
        Rigidbody().SetPose(Rigidbody().Position(), rotation * Quaternion::FromEuler(rise, 0, 0));
}

// At an edge the contact's own normal points anywhere between the faces; a ray finds the face that was hit.
Vector3 LocalBikePhysics::GetHitNormal(const Contact& contact) const
{
    const ContactPoint& touch = contact.Points().front();
    const Vector3 origin = contact.OwnCollider->GetTransform().Position();
    const Vector3 way = touch.Point - origin;
    const std::optional<CastHit> hit =
        Physics::CastRay({origin, way.Normalized()}, way.Length() * NormalRayReach, {.Ignored = &Rigidbody()});
    return hit ? hit->Normal : touch.Normal;
}

bool LocalBikePhysics::IsWheelGuard(Ref<Collider> collider) const
{
    return collider == FrontWheel().AntiPenetrationCollider() || collider == RearWheel().AntiPenetrationCollider();
}

void LocalBikePhysics::CrushBike()
{
    Rigidbody().SetVelocity(Velocity() + Vector3::Down);
    SetCrashed(true);
    _onCollision.Execute(
        {_velocityInPreviousFrame.Length() * KilometersPerHourPerMeterPerSecond, _lastCollision, true});
}

void LocalBikePhysics::SetCrashed(bool isCrashed)
{
    Rigidbody().SetCenterOfMass(isCrashed ? _parts.CenterOfMass->LocalPosition() : Vector3::Zero);
    _parts.MainCollider->SetMaterial(isCrashed ? nullptr : _parts.RidingSurface);
    _wheeleeVisualAngle = 0;
    _airPitch = {};
    _airYaw = {};
    EndDrift();
    _isCrashed.SetValue(isCrashed);
}

void LocalBikePhysics::ResetState(Vector3 position, Quaternion rotation)
{
    _hasBeenRidden |= _totalDistance.Value() > ShortestRide;
    if (!_hasBeenRidden)
    {
        _initialPosition = position;
        _initialDirection = rotation;
    }
    _totalDistance.SetValue(0);
    Rigidbody().SetPose(position, rotation);
    Rigidbody().SetVelocity(Vector3::Zero);
    Rigidbody().SetAngularVelocity(Vector3::Zero);
    _velocityInPreviousFrame = Vector3::Zero;
    _rotationBeforeImpact = rotation;
    _impactStepsLeft = 0;
    _steerAngle = 0;
    _leanAngle = 0;
    for (BikeWheelPhysics* wheel : {&RearWheel(), &FrontWheel()})
    {
        wheel->SetRpm(0);
        wheel->UpdateMesh();
    }
    _timeOnNewGround = 0;
    Transmission().ResetState();

    SetCrashed(false);
    _onReset.Execute();
    _isOnGroundType.SetValue(GroundPhysicMaterial::None);
}
}
