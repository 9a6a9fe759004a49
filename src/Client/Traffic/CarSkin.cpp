/*
 * Handles the looks of a car apart from its colliders, and tells when a bike has had a close pass.
 * The looks hang in one container, which can be hidden or shifted while the body and the trigger
 * stay put. The wheels roll by the way that this container covers, shifts included.
 */
#include "Client/Traffic/CarSkin.h"

#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Traffic/WheelsRotation.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Contact.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Visuals/Visual.h"

namespace Game
{
DESCRIBE_TYPE(CarSkin, Component, FIELD(_wheelRadius), FIELD(_wheels), FIELD(_skinContainer), FIELD(_painted),
              FIELD(_body), FIELD(_dangerousTrigger));

namespace
{
/// After a pass, in which a wobble into the same car still spoils it.
constexpr float SecondsToGetClear = 0.3f;
}

void CarSkin::Init()
{
    for (const Ref<Visual>& visual : _painted)
        visual->Tint = InputParams().Paint;
    // Undoes any earlier shift or hiding.
    ShiftVisual(Vector3::Zero);
    ShowVisual();
}

float CarSkin::Nose() const
{
    // A body 4 metres long whose centre lies at 0.2 has its nose at 2.2.
    return _body->Center().Z + _body->Size().Z / 2;
}

Observable<> CarSkin::NearMiss() const
{
    // A new entry replaces the wait begun by the last one, so a bike that comes back before the
    // delay is over starts again.
    return _dangerousTrigger->OnBikeEnter().SwitchToLatest([this](Ref<PlayerBike> bike) {
        const BikePhysics& physics = bike->Physics();
        const auto touched = physics.Rigidbody().OnContactBegun().Filter(
            [this](const Contact& contact) { return contact.OtherCollider == _body; });
        // The delay stands before the `TakeUntil`s, so that a touch, crash or reset can still
        // cancel an exit already seen.
        return _dangerousTrigger->OnBikeExit()
            .AsUnit()
            .First()
            .Delay(SecondsToGetClear)
            .TakeUntil(touched)
            .TakeUntil(physics.OnCrash())
            .TakeUntil(physics.OnReset());
    });
}

void CarSkin::ShiftVisual(Vector3 offset)
{
    _skinContainer->GetTransform().SetLocalPosition(GetTransform().DirectionToLocal(offset));
}

void CarSkin::OnFrame()
{
    const Vector3 position = _skinContainer->GetTransform().Position();
    RollWheels(_wheels, _wheelRadius, Distance(position, std::exchange(_prevPosition, position)));
}
}
