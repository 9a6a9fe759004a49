/*
 * Ties a delivery point's object in the scene to whether the point is lit: Activate leads to Init,
 * which switches the object on, and Deactivate runs the dispose action that switches it off.
 */
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryPoint.h"

#include "Client/Player/Bike/BikeColliderDetector.h"

namespace Game
{
DESCRIBE_TYPE(EventMassDeliveryPoint, PointInCityBase, FIELD(_bikeColliderDetector));

void EventMassDeliveryPoint::OnCreated()
{
    PointInCityBase::OnCreated();
    // A point that was lit before this call keeps its object.
    if (!IsActive().Value())
        GetSceneObject().SetActive(false);
}

void EventMassDeliveryPoint::Init()
{
    GetSceneObject().SetActive(true);
    PointInCityBase::Init();
    UpdateVisual();
    AtDispose([this] { GetSceneObject().SetActive(false); });
}

Observable<> EventMassDeliveryPoint::Passed() const
{
    return _bikeColliderDetector->OnBikeEnter().AsUnit();
}
}
