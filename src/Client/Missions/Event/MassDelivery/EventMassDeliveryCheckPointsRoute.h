#pragma once

#include "Client/Missions/Event/MassDelivery/EventMassDeliveryPoint.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Game
{
struct EventMassDeliveryCheckPointsRouteParams
{
    /// How many stops a load has.
    int ActiveDeliveryPointsAmount = 0;
    /// Metres from the start to the nearest stop that is used.
    float DeliveryPointMinDistance = 0;
};

/// The ground of one area's mass deliveries: a start that gives out loads, and all stops below its own object. While
/// it is initialised either the stops of the present load are lit, or the start.
class EventMassDeliveryCheckPointsRoute final : public InitializableComponent<EventMassDeliveryCheckPointsRouteParams>
{
    GAME_COMPONENT(EventMassDeliveryCheckPointsRoute, EventMassDeliveryCheckPointsRouteParams)

    using Points = std::vector<Ref<EventMassDeliveryPoint>>;

    /// Those that are lit.
    Points CurrentActiveCheckPoints() const;
    /// Fires when other stops are lit.
    Observable<> Changed() const { return _changed; }

    /// A load was taken at the start, and its stops are lit.
    Observable<> StartDeliveryPointPassed() const { return _startDeliveryPointPassed; }
    Observable<> CompleteAnyDelivery() const { return _completeAnyDelivery; }
    /// Fires after the last stop of a load.
    Observable<> CompleteAllDelivery() const { return _completeAllDelivery; }

    /// The load is lost: the next one waits at the start.
    void RestartDeliveryStartPoint();

private:
    void Init() override;
    void ActivateDeliveryPoints();
    void PassStart();
    void PassStop(EventMassDeliveryPoint& stop);
    void Light(const Points& points);
    bool IsPointInValidDistance(Vector3 position) const;

    Ref<EventMassDeliveryPoint> _startPoint;

    /// The start is the first.
    Points _points;
    ReactiveCommand<> _changed;
    ReactiveCommand<> _startDeliveryPointPassed;
    ReactiveCommand<> _completeAnyDelivery;
    ReactiveCommand<> _completeAllDelivery;
};
}
