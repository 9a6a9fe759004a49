#pragma once

#include "Client/Missions/PointInCity.h"

namespace Game
{
class BikeColliderDetector;

/// Where a mass delivery hands over a pack, or gives out the next load: "templates/events/DeliveryStop". It is there
/// only while it is lit.
class EventMassDeliveryPoint final : public PointInCity<>
{
    GAME_COMPONENT(EventMassDeliveryPoint, Unit)

    void Activate() { PointInCity<>::Init({}); }
    void Deactivate() { Dispose(); }
    const ReadOnlyProperty<bool>& IsActive() const { return IsInitialized(); }
    CityPointKind Kind() const override { return CityPointKind::Event; }
    Vector3 Position() const { return GetTransform().Position(); }
    /// Fires when the own bike passes, if it has not crashed.
    Observable<> Passed() const;

private:
    void OnCreated() override;
    void Init() override;

    Ref<BikeColliderDetector> _bikeColliderDetector;
};
}
