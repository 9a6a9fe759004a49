#include "Client/Traffic/CarSkin.h"

#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Traffic/WheelsRotation.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Visuals/Visual.h"

namespace Game
{
DESCRIBE_TYPE(CarSkin, Component, FIELD(_wheelRadius), FIELD(_wheels), FIELD(_skinContainer), FIELD(_painted),
              FIELD(_body), FIELD(_dangerousTrigger));

void CarSkin::Init()
{
    for (const Ref<Visual>& visual : _painted)
        visual->Tint = InputParams().Paint;
    ShiftVisual(Vector3::Zero);
    ShowVisual();
}

float CarSkin::Nose() const
{
    return _body->Center().Z + _body->Size().Z / 2;
}

Observable<> CarSkin::DangerousTrigger() const
{
    return _dangerousTrigger->OnBikeEnter().AsUnit();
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
