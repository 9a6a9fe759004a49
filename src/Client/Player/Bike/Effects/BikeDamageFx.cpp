/*
 * Turns the contacts that the bike's physics reports into particles. A new contact plays the front
 * or bottom effect, while a lasting one steers the emission rates of the sides by speed. Both
 * paths use `DirectionOf` to place the contact in the bike's own axes, and disposal switches the
 * emitters off.
 */
#include "Client/Player/Bike/Effects/BikeDamageFx.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Physics/RigidBody.h"

namespace Game
{
DESCRIBE_TYPE(BikeDamageFx, Component, FIELD(_fxComposition), FIELD(_leftFx), FIELD(_rightFx), FIELD(_frontFx),
              FIELD(_bottomFx), FIELD(_unitedFx), FIELD(_dotSideThreshold), FIELD(_emissionRateCurve));

bool BikeDamageFx::IsValid() const
{
    // The front and bottom effects may be empty, as playing an effect without emitters does
    // nothing.
    return IsUnited() ? !_unitedFx.IsEmpty() : !_leftFx.IsEmpty() && !_rightFx.IsEmpty();
}

void BikeDamageFx::OnCreated()
{
    InitializableComponentBase::OnCreated();
    if (!IsEnabled())
        SwitchOff();
}

void BikeDamageFx::Init()
{
    if (!IsValid())
        return;
    for (FxParticleSystem* group : Groups())
        group->Init();

    const BikePhysics& bike = *InputParams().BikePhysics;
    bike.OnCollision().Subscribe([this](const BikeCollision& hit) { OnContactBegun(hit); }).AddTo(Disposables());
    // The end is sampled with the rest, or a contact's last report would come after it and leave the sparks on.
    bike.MainColliderCollisionStay()
        .Merge(bike.OtherColliderCollisionStay())
        .Merge(bike.CollisionExit().Map([] { return BikeCollision(); }))
        .SampleAtEndOfFrame()
        .Subscribe([this](const BikeCollision& touch) { OnContactStays(touch); })
        .AddTo(Disposables());
    bike.OnReset().Subscribe([this] { Scrape(false, false, 0); }).AddTo(Disposables());
    AtDispose([this] { SwitchOff(); });
}

std::vector<FxParticleSystem*> BikeDamageFx::Groups()
{
    if (IsUnited())
        return {&_unitedFx};
    return {&_leftFx, &_rightFx, &_frontFx, &_bottomFx};
}

void BikeDamageFx::SwitchOff()
{
    for (FxParticleSystem* group : Groups())
        group->SetActive(false);
}

void BikeDamageFx::CarryAlong()
{
    if (const Ref<BikePhysics> bike = InputParams().BikePhysics)
        for (FxParticleSystem* group : Groups())
            group->SetSourceVelocity(bike->Velocity());
}

void BikeDamageFx::Play(FxParticleSystem& side)
{
    // The velocity is set before the start, so that the first particles already have it.
    CarryAlong();
    (IsUnited() ? _unitedFx : side).Play(Disposables());
}

std::optional<Vector3> BikeDamageFx::DirectionOf(const BikeCollision& collision) const
{
    if (!collision.Collision)
        return std::nullopt;
    const RigidBody& body = InputParams().BikePhysics->Rigidbody();
    // Only the first contact point counts. Normalizing makes the axes comparable whatever the
    // distance: an offset of (0.3, 0, 0.4) gives X = 0.6 and Z = 0.8.
    return body.Rotation().Inverse() * (collision.Collision->Points().front().Point - body.Position()).Normalized();
}

void BikeDamageFx::OnContactBegun(const BikeCollision& collision)
{
    const std::optional<Vector3> direction = DirectionOf(collision);
    if (!IsEnabled() || !direction)
        return;
    // A hit ahead and below passes both checks. In the united composition the second call then
    // finds the same emitters, and ends at the first that is playing.
    if (direction->Z > 0)
        PlayFrontFx();
    if (direction->Y < 0)
        PlayBottomFx();
}

void BikeDamageFx::OnContactStays(const BikeCollision& collision)
{
    if (!IsEnabled())
        return;
    // The end of a contact arrives without a collision and so counts as X = 0, which is neither
    // side: both rates drop to 0.
    const float right = DirectionOf(collision).value_or(Vector3::Zero).X;
    const bool isLeft = right < -_dotSideThreshold;
    CarryAlong();
    Scrape(isLeft, right > _dotSideThreshold,
           _emissionRateCurve.Evaluate(InputParams().BikePhysics->SignedSpeedKilometersPerHour()));
}

void BikeDamageFx::Scrape(bool isLeft, bool isRight, float share)
{
    if (IsUnited())
        return _unitedFx.SetEmissionRate(isLeft || isRight, share);
    _leftFx.SetEmissionRate(isLeft, share);
    _rightFx.SetEmissionRate(isRight, share);
}
}
